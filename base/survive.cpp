/*
 * Sorts a caught exception by its kind: a Missing logs itself, and others become a line for the
 * installed failure log or, without one, for the counted log. inTurn sends its steps through
 * survive, so that a failed one doesn't stop the next.
 */
#include "base/survive.h"

#include "base/maybe.h"
#include "base/repeats.h"

#include <atomic>
#include <cxxabi.h>

namespace base {
namespace {

constinit std::atomic<FailureLog> failureLog = nullptr;

void tell(const std::string& culprit, const std::exception& failure)
{
    std::string name = culprit;
    for (const char* lambda : {"::{lambda", "::'lambda", "::$_"}) // by compiler; it is named after its function
        name = name.substr(0, name.find(lambda));
    const std::string text = "uncaught exception in " + name + ": " + reasonOf(failure);
    // Read once, so that the pointer tested is the one called, even if another thread replaces it
    // meanwhile.
    if (const FailureLog log = failureLog)
        log(failure, text);
    else
        logCounted(LogPriority::Error, "main", text);
}

} // namespace

void reportFailure(const std::string& culprit)
{
    if (!std::current_exception())
        throw; // a script's error, on its way to the script that called us
    try {
        // Thrown again only to choose by type, which needs the caller's handler to be still
        // active.
        throw;
    } catch (const Missing& missing) {
        missing.log();
    } catch (const std::exception& failure) {
        tell(culprit, failure);
    } catch (...) {
        tell(culprit, std::runtime_error("a value of type " + nameOf(*abi::__cxa_current_exception_type())));
    }
}

void inTurn(std::initializer_list<std::function<void()>> steps)
{
    for (const auto& step : steps)
        survive(step);
}

void setFailureLog(FailureLog log)
{
    failureLog = log;
}

} // namespace base
