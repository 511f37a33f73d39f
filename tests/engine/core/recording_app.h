/*
 * Turns the engine's calls to its app into one text that a test can compare whole. The app writes
 * to a Calls owned elsewhere, which must outlive it.
 */
#pragma once

#include "tests/fixture/test_app.h"

#include <utility>

namespace test {

/// The calls that the engine made, in order.
class Calls {
public:
    // note("progress", 3, 11) adds "progress 3 11; ", and without numbers just the name and "; ".
    template <class... Numbers>
    void note(const std::string& name, Numbers... numbers)
    {
        m_text += name;
        ((m_text += ' ' + std::to_string(numbers)), ...);
        m_text += "; ";
    }

    std::string take() { return std::exchange(m_text, {}); }

private:
    std::string m_text;
};

struct RecordingApp : TestApp {
    explicit RecordingApp(Calls& calls) : calls(calls) {}
    void OnInit(int step) override { calls.note("init", step); }
    void OnRenderInit(int, int progress, int total) override { calls.note("progress", progress, total); }
    void OnExit() override { calls.note("exit"); }
    void applicationDidEnterBackground() override { calls.note("background"); }
    void applicationEnterForeground() override { calls.note("foreground"); }

    Calls& calls;
};

} // namespace test
