#pragma once

namespace PFS {

/// Why an operation failed. Codes travel as `int`: positive ones are the system's `errno` numbers.
enum ErrorCode : int {
    EC_SUCCESS = 0,

    EC_META_VERSION = -966,
    EC_META_DAMAGED = -967,
    EC_FILE_TOO_LARGE = -968,
    EC_BUFFER_TOO_SMALL = -969,
    EC_NOT_READABLE = -970,
    EC_NOT_OPEN = -971,
    EC_DESTROY_FAILED = -974,
    EC_CANNOT_REMOVE_FILE = -975,
    EC_DIRECTORY_NOT_EMPTY = -977,
    EC_DIRECTORY_EXISTS = -978,
    EC_CANNOT_REMOVE_DIRECTORY = -979,
    EC_EMPTY_PATH = -980,
    EC_BAD_FILE_PATH = -981,
    EC_XML_FAILED = -982,
    EC_ACCESS_DENIED = -984,
    EC_DAMAGED_DATA = -985,
    EC_NAME_NOT_CONVERTED = -986,
    EC_FILE_EXISTS = -987,
    EC_NO_SUCH_DIRECTORY = -988,
    EC_ENTRY_IN_USE = -989,
    EC_READ_ONLY = -990,
    EC_NO_SUCH_FILE = -991,
    EC_NO_FILE_SYSTEM = -992,
    EC_BUSY = -993,
    EC_NOT_MOUNTED = -995,
    EC_UNKNOWN_TYPE = -996,
    EC_BAD_DIRECTORY_PATH = -997,
    EC_BAD_DEVICE = -998,
    EC_BAD_PACKAGE = -999,
    EC_ALREADY_MOUNTED = -1000,

    EC_NO_FILTER = -1097,
    EC_BAD_FILTER = -1098,
    EC_BAD_FILTER_MOUNT = -1099,
    EC_BAD_OPTION_VALUE = -1197,
    EC_UNKNOWN_OPTION = -1198,
    EC_UNKNOWN_OPTION_GROUP = -1199,

    EC_NO_DEVICE = -1293,
    EC_DEVICE_MOUNTED = -1295,
    EC_DEVICE_NOT_MOUNTED = -1296,
    EC_NO_SUCH_DEVICE = -1297,
    EC_EMPTY_DEVICE_NAME = -1300,

    EC_NO_TEMP_FILE = -1997,
    ECX_BADFORMAT = -1998, ///< a size or hash differs from what it should be
    EC_TRANSLATION_FAILED = -1999,
    EC_NO_TRANSLATOR = -2000,

    EC_XML_NATIVE_FILE = -2995,
    EC_XML_TOO_SHORT = -2998,
    EC_XML_MALFORMED = -2999,
};

/// The code that this thread's latest operation left.
int lastError();
void setLastError(int code);

/// Leaves `code` as the last error and tells whether it means success.
inline bool report(int code)
{
    setLastError(code);
    return code == EC_SUCCESS;
}

/// For a step that is known to have failed: the last error, or `fallback` if the step left none.
inline int lastErrorOr(int fallback)
{
    const int code = lastError();
    return code == EC_SUCCESS ? fallback : code;
}

/// A step's outcome as a code; never 0 for a failure.
int codeOf(bool succeeded);

} // namespace PFS
