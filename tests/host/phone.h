#pragma once

#include "tests/support/files.h"

#include <jni.h>

#include <functional>

namespace test {

/// A real Java virtual machine, with stand-ins for the application's classes, that has loaded the library.
/// A process can have only one, ever.
class Phone {
public:
    /// `storage` gets a copy of the sample game.
    explicit Phone(const std::filesystem::path& storage);

    /// Runs a step of standin/Phone.java. Throws when Java does.
    std::string step(const char* name, const std::string& argument = {}) const;
    void onGlThread(const std::function<void()>& work) const;

    /// Gives the GL thread a new context, and tells the library.
    void createSurface() const;
    /// Renders until `done`; false after five minutes.
    bool renderUntil(const std::function<bool()>& done) const;
    bool renderUntilCalled(const std::string& call) const;

    /// Has the game evaluate Lua expressions in a later frame, and answers their values with ", " between.
    std::string evaluate(const std::string& expressions) const;

    /// A function that the library exports.
    void* symbol(const char* name) const;

private:
    jstring toJava(const std::string& text) const;
    void check() const;

    JNIEnv* m_env = nullptr;
    jclass m_phone = nullptr;
};

} // namespace test
