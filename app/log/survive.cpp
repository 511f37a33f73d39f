#include "app/log/survive.h"

#include "app/log/logger.h"

#include <utility>

namespace app {
namespace {

void logFailure(const std::string& what)
{
    static std::string last;
    if (std::exchange(last, what) != what)
        logError("uncaught exception: " + what);
}

} // namespace

void survive(const std::function<void()>& call)
{
    try {
        call();
    } catch (const std::exception& exception) {
        logFailure(exception.what());
    } catch (...) {
        logFailure("of an unknown type");
    }
}

} // namespace app
