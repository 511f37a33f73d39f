"""Emits the catalogue of messages: for each module a header of records, a header of messages and a source.

Records have a header of their own because modules carry each other's.
"""

from .classes import class_lines, function_lines
from .output import in_namespaces, indented, notice


def emit(schema):
    for module in schema.modules:
        yield f"{module.name}_records.h", header(module, in_carrying_order(module.records), ["protocol/record.h"])
        yield f"{module.name}.h", header(module, module.messages, ["protocol/message.h", records_header(module)])
        yield f"{module.name}.cpp", source(module)
    yield "catalogue.cpp", catalogue([module for module in schema.modules if module.messages])


def records_header(module):
    return f"protocol/{module.name}_records.h"


def in_carrying_order(records):
    """The records in their order, except that each comes after those it carries."""
    ordered = {}

    def place(record):
        for carried in record.carried:
            if carried in records:
                place(carried)
        ordered.setdefault(record)

    for record in records:
        place(record)
    return list(ordered)


def header(module, declarations, own_includes):
    others = {records_header(record.module) for declaration in declarations for record in declaration.carried
              if record.module is not module}
    containers = {field.type.name for declaration in declarations for field in declaration.fields
                  if field.type.is_container}
    return [notice(module), "#pragma once", "",
            *(f'#include "{name}"' for name in sorted({*own_includes, *others})),
            *(f"#include <{name}>" for name in sorted(containers)),
            *in_namespaces(declarations, class_lines)]


def source(module):
    lines = [notice(module), f'#include "protocol/{module.name}.h"', "",
             '#include "protocol/catalogue.h"', '#include "protocol/fields.h"',
             *in_namespaces(module.declarations, function_lines)]
    if module.messages:
        stubs = [f"aio::Protocol::TStub<{message.path}>," for message in module.messages]
        body = ["static constexpr aio::Protocol::Stub stubs[] = {", *indented(stubs), "};", "return stubs;"]
        lines += in_catalogue_namespace([f"ModuleStubs {stubs_call(module)}", "{", *indented(body), "}"])
    return lines


def catalogue(modules):
    calls = [stubs_call(module) for module in modules]
    body = ["static const ModuleStubs modules[] = {", *indented(f"{call}," for call in calls), "};", "return modules;"]
    return [notice(), '#include "protocol/catalogue.h"',
            *in_catalogue_namespace([*(f"ModuleStubs {call};" for call in calls), "",
                                     "std::span<const ModuleStubs> catalogue()", "{", *indented(body), "}"])]


def stubs_call(module):
    return f"{module.name}Stubs()"


def in_catalogue_namespace(lines):
    return ["", "namespace kestal::gsp {", "", *lines, "", "} // namespace kestal::gsp"]
