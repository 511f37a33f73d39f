/*
 * Keeps the last error in a thread-local variable, so one thread's failure never overwrites
 * another's code.
 */
#include "pfs/error.h"

#include <cerrno>

namespace PFS {
namespace {

thread_local int latestCode = EC_SUCCESS;

} // namespace

int lastError()
{
    return latestCode;
}

void setLastError(int code)
{
    latestCode = code;
}

int codeOf(bool succeeded)
{
    return succeeded ? EC_SUCCESS : lastErrorOr(EIO);
}

} // namespace PFS
