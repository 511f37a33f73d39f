#include "pfs/error.h"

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

} // namespace PFS
