"""Writes a header that names every single-instance class of ui/ and game/: list_dialogs.py <root> <header>"""

import re
import sys
from pathlib import Path

SINGLE = re.compile(r"^class (\w+)(?: final)?\s*: public (?!CSingleton<)[\w:]+<[^;{]*?\b\1\b", re.M)

root = Path(sys.argv[1])
found = {header.relative_to(root): names
         for folder in ("ui", "game") for header in sorted((root / folder).rglob("[!.]*.h"))
         if (names := SINGLE.findall(header.read_text(encoding="utf-8")))}
Path(sys.argv[2]).write_text(
    "".join(f'#include "{header}"\n' for header in found) + "\nvoid forEveryDialog(auto&& visit)\n{\n"
    + "".join(f'    visit.template operator()<{name}>("{name}");\n' for names in found.values() for name in names) + "}\n")
