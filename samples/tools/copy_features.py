"""Copies what the features bring ready-made: copy_features.py <package> <folder of the features>"""

import sys
from pathlib import Path

from drawing import write


def main(package, features):
    files = [(file, file.relative_to(folder))
             for folder in features.glob("*/package") for file in folder.rglob("*") if file.is_file()]
    files += [(script, "video" / script.relative_to(features)) for script in features.glob("*/[!.]*.lua")]
    brought = {}
    for file, name in files:
        if brought.setdefault(name, file) != file:
            sys.exit(f"{name} is brought twice: by {brought[name]} and by {file}")
        write(package / name, file.read_bytes())
    names = "".join(sorted(f'    "{script.parent.name}",\n' for script in features.glob("*/init.lua")))
    write(package / "video/features.lua", f"-- Written by the build.\nreturn {{\n{names}}}\n".encode())


if __name__ == "__main__":
    main(Path(sys.argv[1]), Path(sys.argv[2]))
