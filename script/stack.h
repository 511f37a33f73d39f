#pragma once

namespace script {

// Scripts and native code call each other further and further down the thread's own stack. LuaJIT sets no limit to
// that, and a Java thread's stack is small.

/// Whether too little is left of this thread's stack for a script to call a native function.
bool isStackShort();

/// While one exists, calls may go a little deeper than otherwise: the error that is being shown may be that the stack
/// was short.
struct Headroom {
    Headroom();
    Headroom(const Headroom&) = delete;
    ~Headroom();
};

} // namespace script
