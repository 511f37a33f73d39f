/*
 * Notes each host call as text, such as `name(1, true)`, before passing it on to the native host,
 * and finds the notes again by their beginning.
 */
#include "tests/client/recording_host.h"

#include <algorithm>
#include <sstream>

namespace test {
namespace {

// Lets an argument without a value be written as nothing.
std::ostream& operator<<(std::ostream& out, std::monostate)
{
    return out;
}

} // namespace

std::optional<app::HostValue> RecordingHost::call(const app::HostCall& call)
{
    std::ostringstream text;
    text << std::boolalpha << call.method << '(';
    for (const app::HostValue& argument : call.arguments) {
        if (&argument != call.arguments.data())
            text << ", ";
        std::visit([&](const auto& value) { text << value; }, argument);
    }
    {
        // Held only for the note, so the forwarded call runs unlocked.
        const std::scoped_lock lock(m_mutex);
        m_calls.push_back(text.str() + ')');
    }
    return NativeHost::call(call);
}

std::vector<std::string> RecordingHost::calls(std::string_view prefix) const
{
    std::vector<std::string> found;
    const std::scoped_lock lock(m_mutex);
    std::ranges::copy_if(m_calls, std::back_inserter(found),
                         [&](const auto& call) { return call.starts_with(prefix); });
    return found;
}

} // namespace test
