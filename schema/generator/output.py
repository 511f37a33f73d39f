"""What the emitters share for putting text together and onto the disk."""

from itertools import groupby
from pathlib import Path

INDENT = "    "
NOTICE = "// Generated from schema/"


def notice(module=None):
    """The first line of a generated file."""
    source = f"{module.path.parent.name}/{module.path.name}" if module else ""
    return f"{NOTICE}{source}; changes made here are lost."


def indented(lines):
    return [INDENT + line if line else "" for line in lines]


def doc_comment(text):
    return [f"/// {text}"] if text else []


def in_namespaces(declarations, lines_of):
    """The lines that `lines_of` gives for each declaration, inside the declarations' namespaces."""
    lines = []
    for namespace, group in groupby(declarations, lambda declaration: declaration.namespace):
        name = "::".join(("kestal", "gsp", *namespace))
        lines += ["", f"namespace {name} {{"]
        for declaration in group:
            lines += ["", *lines_of(declaration)]
        lines += ["", f"}} // namespace {name}"]
    return lines


def write_if_changed(path: Path, lines):
    """Leaves a file that already has this text untouched, so that nothing is compiled again for it."""
    text = "".join(line + "\n" for line in lines)
    if path.exists() and path.read_text(encoding="utf-8") == text:
        return
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(text, encoding="utf-8")


def write_all(folder: Path, files):
    """Writes the files, given as (name, lines), and removes what was once generated beside them: code that still
    includes it would build here alone."""
    names = {folder / name for name, _ in files}
    for name, lines in files:
        write_if_changed(folder / name, lines)
    for path in folder.iterdir():
        if path not in names and path.is_file() and path.read_bytes().startswith(NOTICE.encode()):
            path.unlink()
