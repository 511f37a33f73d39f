"""Lists what native code calls of the scripts: script_calls.py <root> <list>

A line is the name of a function, or the expression of an event to which scripts can subscribe.
"""

import re
import sys
from pathlib import Path

CALLED = re.compile(r'"([A-Z]\w*(?:\.(?!layout")\w+)+)"|(?:CallScriptFunction|call_script)\(\s*"(\w+)"')
CLASS = re.compile(r"^class (\w+)[^;{]*\{(.*?)^\}", re.M | re.S)
EVENT = re.compile(r"^    (?:CBroadcastEvent|CEvent<\w+>) (\w+);", re.M)

root = Path(sys.argv[1])
found = set()
for folder in ("app", "engine", "ui", "game"):
    for source in (root / folder).rglob("[!.]*.cpp"):
        text = source.read_text(encoding="utf-8")
        if "CallScriptFunction" in text or "call_script" in text:
            found.update(dotted or plain for dotted, plain in CALLED.findall(text))
    for bindings in (root / folder).rglob("[!.]*.pkg"):
        text = bindings.read_text(encoding="utf-8")
        for owner, members in CLASS.findall(text):
            getter = re.search(rf"^{owner}\* (\w+)\(\);", text, re.M)
            found.update(f"{getter[1]}().{event}" for event in EVENT.findall(members) if getter)
Path(sys.argv[2]).write_text("".join(name + "\n" for name in sorted(found)))
