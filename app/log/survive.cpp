#include "app/log/survive.h"

#include "app/log/logger.h"

void app::survive(const std::function<void()>& call)
{
    try {
        call();
    } catch (const std::exception& exception) {
        logErrorOnce(std::string("uncaught exception: ") + exception.what());
    } catch (...) {
        logErrorOnce("uncaught exception of an unknown type");
    }
}
