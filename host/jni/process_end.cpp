// A phone's process may end by `exit` on one thread while the others still draw, read and answer. This library's
// statics have to outlive them. So what registers their destructors is led here, and ends here.

extern "C" {

int __cxa_atexit(void (*)(void*), void*, void*)
{
    return 0;
}

/// What compilers for ARM call.
int __aeabi_atexit(void*, void (*)(void*), void*)
{
    return 0;
}

} // extern "C"
