"""Writes a source that puts a counter before every GL function: count_gl_calls.py <GLES2/gl2.h> <source>"""

import re
import sys
from pathlib import Path

PROTOTYPE = re.compile(r"^(GL_APICALL .*?(\w+) \((.*)\));$", re.M)
PARAMETER = re.compile(r"(\w+)(?=,|$)")

print('#include "bench/support/gl_calls.h"', "#include <GLES2/gl2.h>", "#include <dlfcn.h>",
      'static void* const driver = dlopen("libGLESv2.so.2", RTLD_LAZY);', "static uint64_t calls = 0;", "uint64_t bench::glCalls() { return calls; }",
      *(f"""{head}
{{
    static const auto next = reinterpret_cast<decltype(&{name})>(dlsym(driver, "{name}"));
    ++calls;
    return next({", ".join(PARAMETER.findall(parameters)) if parameters != "void" else ""});
}}""" for head, name, parameters in PROTOTYPE.findall(Path(sys.argv[1]).read_text())),
      sep="\n", file=open(sys.argv[2], "w"))
