#include "host/jni/android_log.h"

#include "base/log.h"

#include <dlfcn.h>
#include <string>

void host::useAndroidLog()
{
    // Looked up instead of linked, so that the same library loads on a PC.
    using Write = int (*)(int priority, const char* tag, const char* text);
    void* library = dlopen("liblog.so", RTLD_NOW);
    const auto write = reinterpret_cast<Write>(library ? dlsym(library, "__android_log_write") : nullptr);
    if (!write)
        return;
    base::setLogSink([write](base::LogPriority priority, std::string_view tag, std::string_view text) {
        write(static_cast<int>(priority), std::string(tag).c_str(), std::string(text).c_str());
    });
}
