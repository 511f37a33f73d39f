#pragma once

namespace PFS {

enum FS_TYPE : unsigned {
    FST_NATIVE = 0,             ///< a folder of the device, or a folder inside another mount
    FST_ZIP = 1,                ///< a package that can be written
    FST_BRIEF_DIRECTORY = 2,    ///< reserved
    FST_RUN_ZIP = 3,            ///< a read-only package
    FST_INTERNET_DIRECTORY = 4, ///< reserved
};

enum MountFlags : unsigned {
    MT_WRITABLE = 0x1,
    MT_NO_META = 0x2,       ///< "/.files.meta" is neither read nor written
    MT_CACHE_ENTRIES = 0x4, ///< a read-only package decodes each entry once and keeps it
    MT_OWN_FORMAT = 0x8,    ///< a writable package is written with our own record signatures
    MT_OPTIONAL = 0x10,     ///< the mount description passes over a failure
    MT_RECREATE = 0x1000,   ///< a writable folder or package starts empty
    MT_AS_FOLDER = 0x2000,  ///< a device object that has to be created is a folder, whatever its name
};

} // namespace PFS
