// Part of each test program that is built with sanitizers. One that has options of its own defines them itself.

// g++ 12's leak check reads a bogus length before each thread-local block that starts 16 bytes into a page, as if an
// older C library had made it, and crashes there. Unless it watches these blocks itself, it finds them by the loader.
// Nobody sees the installed libraries use freed memory. What they find there must not look sound to them.
extern "C" [[gnu::weak]] const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0:max_free_fill_size=4096:free_fill_byte=165";
}
