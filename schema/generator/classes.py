"""The C++ of one message or record: its class for a header, and its functions for a source."""

from .model import DEFAULT_MAX_SIZE, DEFAULT_PRIORITY, INTEGER_BITS, Message
from .output import doc_comment, indented

SCALARS = {**{name: f"{name}_t" for name in INTEGER_BITS}, "float": "float", "octets": "GNET::Octets",
           "wstring": "std::wstring"}


def cpp_type(field_type):
    if field_type.record:
        return field_type.record.cpp_name
    if not field_type.is_container:
        return SCALARS[field_type.name]
    arguments = [cpp_type(argument) for argument in field_type.arguments]
    if field_type.name == "array":
        arguments.append(str(field_type.length))
    return f"std::{field_type.name}<{', '.join(arguments)}>"


def has_checks(declaration):
    return any(field.checks for field in declaration.fields) or any(map(has_checks, declaration.carried))


def is_ordered(declaration):
    """Scripts compare the classes that consist of integers only."""
    return declaration.script and all(
        field.type.is_integer or field.type.record and is_ordered(field.type.record) for field in declaration.fields)


def has_field_constructor(declaration):
    """Only for scripts: native code fills fields by name, where two of one type can't be mixed up."""
    return declaration.script and declaration.fields


def base_class(declaration):
    if not isinstance(declaration, Message):
        return "Record"
    arguments = [declaration.name, f"0x{declaration.number:X}"]
    if (declaration.max_size, declaration.priority) != (DEFAULT_MAX_SIZE, DEFAULT_PRIORITY):
        arguments += [str(declaration.max_size), str(declaration.priority)]
    return f"Message<{', '.join(arguments)}>"


def parameters(declaration):
    return ", ".join(f"{cpp_type(field.type)} {field.name}" for field in declaration.fields)


def commented(line, comment):
    return f"{line} ///< {comment}" if comment else line


def field_line(field):
    default = "" if field.default is None else field.default
    return commented(f"{cpp_type(field.type)} {field.name}{{{default}}};", field.comment)


def class_lines(declaration):
    name = declaration.name
    members = [commented(f"static constexpr int32_t {constant.name} = {constant.value};", constant.comment)
               for constant in declaration.constants]
    members += map(field_line, declaration.fields)
    if members:
        members.append("")
    if has_field_constructor(declaration):
        members += [f"{name}() = default;", f"explicit {name}({parameters(declaration)});"]
    members += ["OctetsStream& marshal(OctetsStream&) const override;",
                "const OctetsStream& unmarshal(const OctetsStream&) override;"]
    if has_checks(declaration):
        members.append("bool _validator_() const;")
    if is_ordered(declaration):
        members += [f"int compareTo(const {name}&) const;",
                    f"bool operator<(const {name}& other) const {{ return compareTo(other) < 0; }}"]
    head = f"struct {name} : {base_class(declaration)} {{"
    return [*doc_comment(declaration.comment), head, *indented(members), "};"]


# Local names in the functions begin with an underscore, so that they hide no field.

def function(head, body):
    return [head, "{", *indented(body), "}"]


def function_lines(declaration):
    lines = marshal_functions(declaration)
    if has_field_constructor(declaration):
        lines += field_constructor(declaration)
    if has_checks(declaration):
        checks = [line for field in declaration.fields for line in check_statements(field)]
        lines += function(f"bool {declaration.name}::_validator_() const", [*checks, "return true;"])
    if is_ordered(declaration):
        lines += compare_function(declaration)
    return lines


def marshal_functions(declaration):
    name = declaration.name
    fields = [field.name for field in declaration.fields]
    check = ["requireValid(*this, _validator_());"] if isinstance(declaration, Message) and has_checks(declaration) else []
    write = " << ".join(["_out", *fields])
    read = [" >> ".join(["_in", *fields]) + ";"] if fields else []
    return [*function(f"GNET::OctetsStream& {name}::marshal(OctetsStream& _out) const", [*check, f"return {write};"]),
            *function(f"const GNET::OctetsStream& {name}::unmarshal(const OctetsStream& _in)",
                      [*read, *check, "return _in;"])]


def field_constructor(declaration):
    values = [field.name if field.type.is_integer else f"std::move({field.name})" for field in declaration.fields]
    initialisers = ", ".join(f"{field.name}({value})" for field, value in zip(declaration.fields, values))
    return function(f"{declaration.name}::{declaration.name}({parameters(declaration)}) : {initialisers}", [])


def check_statements(field):
    """Statements that return false when the field, or a record in it, fails a check."""
    element = "_item.second" if field.type.name == "map" else "_item"
    subjects = {"": field.name, "len": f"{field.name}.size()", "key": "_item.first", "value": element,
                "element": element}
    of_field, of_items = [], []
    for check in field.checks:
        conditions = of_field if check.subject in ("", "len") else of_items
        conditions += [f"{subjects[check.subject]} {operator} {limit}" for operator, limit in check.bounds]
    record = field.type.leaves()[-1].record
    if record and has_checks(record):
        conditions, subject = (of_items, element) if field.type.is_container else (of_field, field.name)
        conditions.append(f"{subject}._validator_()")

    def refusal(conditions):
        return f"if (!({' && '.join(conditions)})) return false;"

    statements = [refusal(of_field)] if of_field else []
    if of_items:
        statements.append(f"for (const auto& _item : {field.name}) {refusal(of_items)}")
    return statements


def compare_function(declaration):
    name = declaration.name
    steps = [f"if (const int _order = compareField({field.name}, _other.{field.name})) return _order;"
             for field in declaration.fields]
    return function(f"int {name}::compareTo([[maybe_unused]] const {name}& _other) const", [*steps, "return 0;"])
