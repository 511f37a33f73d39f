#include "app/log/survive.h"

#include "app/log/logger.h"
#include "base/type_name.h"

void app::survive(const std::function<void()>& call)
{
    try {
        call();
    } catch (const std::exception& exception) {
        logError("uncaught exception: " + base::reasonOf(exception));
    } catch (...) {
        logError("uncaught exception of an unknown type");
    }
}
