/*
 * Feeds recorded payloads to the message classes and checks what they accept, refuse and write
 * back. The samples come from a text file in the build folder, which must be there before the
 * tests run. Most tests pick the samples of one verdict, create a message by type number and read
 * into it through the helpers in namespace test. Protocol::Create depends on a shared registry, so
 * the fixture fills it before each test and empties it afterwards.
 */
#include "protocol/catalogue.h"

#include "net/protocol/handlers.h"
#include "protocol/common.h"
#include "tests/protocol/payloads.h"
#include "tests/support/damage.h"

#include <gmock/gmock.h>

#include <fstream>
#include <set>

namespace {

using aio::Protocol;
using namespace kestal::gsp;

struct Sample {
    uint32_t type = 0;
    std::string name;
    base::Bytes payload;
};

/// What sample_payloads.py wrote under this verdict.
std::vector<Sample> samples(std::string_view wanted)
{
    std::ifstream file(test::buildFolder() / "tests/protocol/sample_payloads.txt");
    std::vector<Sample> found;
    Sample sample;
    // The hex is the rest of the line, so it may hold blanks or be empty for a message without
    // fields; verdict and name may hold no blanks.
    for (std::string verdict, hex; std::getline(file >> verdict >> sample.type >> sample.name, hex);) {
        sample.payload = test::fromHex(hex);
        if (verdict == wanted)
            found.push_back(sample);
    }
    return found;
}

class Catalogue : public testing::Test {
protected:
    Catalogue() { ProtocolDef::RegisterProtocols(); }
    ~Catalogue() override { ProtocolDef::UnregisterProtocols(); }
};

TEST_F(Catalogue, EveryMessageWritesWhatItReadAndSoDoesItsClone)
{
    // Gathers the types that have a sample, so that the loop at the end can name the catalogue
    // entries that have none.
    std::set<uint32_t> types;
    for (const Sample& sample : samples("sound")) {
        SCOPED_TRACE(sample.name);
        types.insert(sample.type);
        auto message = Protocol::Create(sample.type);
        ASSERT_TRUE(message);
        ASSERT_TRUE(test::decodes(*message, sample.payload));
        // Reading again replaces the contents of containers.
        ASSERT_TRUE(test::decodes(*message, sample.payload));
        EXPECT_EQ(test::payloadHex(*message), test::toHex(sample.payload));

        message = message->Clone();
        EXPECT_EQ(message->getType(), sample.type);
        EXPECT_EQ(test::payloadHex(*message), test::toHex(sample.payload));
    }
    ASSERT_THAT(types, testing::Not(testing::IsEmpty()));
    for (const ModuleStubs stubs : catalogue()) {
        for (const Protocol::Stub& stub : stubs)
            EXPECT_TRUE(types.contains(stub.type)) << "no sample of type " << stub.type;
    }
}

TEST_F(Catalogue, AValueJustBeyondAnyBoundIsNeitherAcceptedNorSent)
{
    const std::vector<Sample> unsound = samples("unsound");
    ASSERT_THAT(unsound, testing::Not(testing::IsEmpty()));
    for (const Sample& sample : unsound) {
        SCOPED_TRACE(sample.name);
        const auto message = Protocol::Create(sample.type);
        const GNET::OctetsStream in{GNET::Octets(base::ByteView(sample.payload))};
        EXPECT_THROW(message->unmarshal(in), GNET::Marshal::Exception);
        // The exception must come only once the whole payload has been read.
        EXPECT_TRUE(in.eos());

        // The refused value stays in the message, so writing it must throw too, and must leave no
        // partial output behind.
        GNET::OctetsStream out;
        EXPECT_THROW(message->marshal(out), GNET::Marshal::Exception);
        EXPECT_TRUE(out.empty());
    }
}

TEST_F(Catalogue, APayloadThatLacksItsLastByteIsRefused)
{
    for (const Sample& sample : samples("sound")) {
        if (sample.payload.empty())
            continue;
        // Without the check for an empty payload, size() - 1 would wrap round to a huge length.
        const base::ByteView cut(sample.payload.data(), sample.payload.size() - 1);
        EXPECT_FALSE(test::decodes(*Protocol::Create(sample.type), cut)) << sample.name;
    }
}

TEST_F(Catalogue, ADamagedPayloadIsRefusedOrGivesASoundMessage)
{
    const std::set<std::string> deeplyNested = {"SEnterWorld/random", "battle::SSendRoundScript/random",
                                                "move::SAddUserScreen/random"};
    size_t tried = 0;
    for (const Sample& sample : samples("sound")) {
        if (!deeplyNested.contains(sample.name))
            continue;
        ++tried;
        // Damage may still give a valid message, so acceptance is no failure. payloadHex gives two
        // digits a byte, so the limit means that the message may not be written longer than it
        // came: 100 bytes allow 200 digits.
        const auto read = [&](base::ByteView damaged) {
            const auto message = Protocol::Create(sample.type);
            if (test::decodes(*message, damaged)) {
                EXPECT_LE(test::payloadHex(*message).size(), 2 * damaged.size());
            }
        };
        test::forEachDamaged(sample.payload, read, {.places = 256});
    }
    // Fails when a name in the list matches no sample, which would otherwise go unnoticed.
    EXPECT_EQ(tried, deeplyNested.size());
}

TEST_F(Catalogue, CanBeTakenOutOfTheRegistryAndPutBack)
{
    ProtocolDef::UnregisterProtocols();
    for (const Sample& sample : samples("sound"))
        EXPECT_FALSE(Protocol::Create(sample.type)) << sample.name;

    ProtocolDef::RegisterProtocols();
    EXPECT_TRUE(dynamic_cast<CEnterWorld*>(Protocol::Create(786437).get()));
}

TEST_F(Catalogue, AReceivedMessageReachesTheHandlerOfItsType)
{
    int32_t hp = 0;
    ProtocolHandlers::instance().on<SRefreshHp>([&](const SRefreshHp& message) { hp = message.hp; });
    const auto message = Protocol::Create(786446);
    ASSERT_TRUE(test::decodes(*message, test::fromHex("00 00 01 2C")));

    // This test sets no handler for SLevelUp; processing it must do no harm.
    Protocol::Create(SLevelUp::PROTOCOL_TYPE)->Process(nullptr, 1);
    message->Process(nullptr, 1);
    EXPECT_EQ(hp, 300);
    ProtocolHandlers::instance().clear();
}

} // namespace
