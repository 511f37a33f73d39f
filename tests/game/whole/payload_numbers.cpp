/*
 * Finds the numbers in the payload of a message by walking through it along a layout string, and
 * writes wild values over them. Reader notes position and size of each number and moves its stream
 * past it. The size never changes when a value is replaced, so places found once stay right for
 * further replacements.
 */
#include "tests/game/whole/payload_numbers.h"

#include "net/marshal/marshal.h"
#include "net/protocol/protocol.h"

namespace test {
namespace {

class Reader {
public:
    explicit Reader(base::ByteView payload) : m_stream(GNET::Octets(payload)) {}

    // A digit is a number of that many bytes. The layout "4(1f)" with a list of two gives numbers
    // of 4, 1, 4, 1 and 4 bytes; the count of the list is read but not reported.
    void read(std::string_view layout)
    {
        for (size_t at = 0; at < layout.size(); ++at) {
            switch (layout[at]) {
            case '(': at = readList(layout, at + 1); break;
            case 't': m_stream.take(readCount()); break;
            case 'o': readBytes(); break;
            case 'f': add(sizeof(float), true); break;
            default: add(layout[at] - '0');
            }
        }
    }

    std::vector<PayloadNumber> numbers;

private:
    void add(size_t size, bool isFraction = false)
    {
        numbers.push_back({m_stream.position(), size, isFraction});
        m_stream.take(size);
    }

    uint32_t readCount()
    {
        uint32_t count = 0;
        m_stream.uncompact_uint32(count);
        return count;
    }

    /// Answers where the bracket closes.
    size_t readList(std::string_view layout, size_t first)
    {
        // In "4(1f)t" `first` is 2 and `end` stops at 5, one past the bracket. The part "1f" is
        // read once for each element, and the answer 4 lets the caller's loop go on at the "t". An
        // empty list skips the part in the same way.
        size_t end = first;
        for (int depth = 1; depth > 0; ++end)
            depth += (layout[end] == '(') - (layout[end] == ')');
        for (uint32_t left = readCount(); left > 0; --left)
            read(layout.substr(first, end - 1 - first));
        return end - 1;
    }

    /// Most of what is in them has four bytes.
    void readBytes()
    {
        // Ten bytes give two numbers, and the last two bytes are skipped.
        uint32_t left = readCount();
        for (; left >= sizeof(int32_t); left -= sizeof(int32_t))
            add(sizeof(int32_t));
        m_stream.take(left);
    }

    GNET::OctetsStream m_stream;
};

} // namespace

std::vector<PayloadNumber> numbersIn(base::ByteView payload, std::string_view layout)
{
    Reader reader(payload);
    reader.read(layout);
    return std::move(reader.numbers);
}

base::Bytes withWildValue(base::Bytes payload, const PayloadNumber& number, size_t index)
{
    // Widening keeps the sign, so -1 fills a number of any size with ones. The highest byte is
    // written first, and what doesn't fit is cut off: 1'000'000 is 0x0F4240 and leaves 0x4240 in
    // two bytes.
    const uint64_t bits = number.isFraction ? std::bit_cast<uint32_t>(kWildFractions[index]) : kWildNumbers[index];
    for (size_t byte = 0; byte < number.size; ++byte)
        payload[number.offset + byte] = static_cast<uint8_t>(bits >> 8 * (number.size - 1 - byte));
    return payload;
}

bool isSound(uint32_t type, const base::Bytes& payload)
{
    // A type that can't be created gives null and counts as unsound. Exceptions other than the one
    // of Marshal go on to the caller.
    const auto message = aio::Protocol::Create(type);
    try {
        return message && (message->unmarshal(GNET::OctetsStream(GNET::Octets(base::ByteView(payload)))), true);
    } catch (const GNET::Marshal::Exception&) {
        return false;
    }
}

} // namespace test
