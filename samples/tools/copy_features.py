"""Copies what the features bring ready-made: copy_features.py <package> <folder of the features>"""

import shutil
import sys
from pathlib import Path

from drawing import write


def main(package, features):
    for files in features.glob("*/package"):
        shutil.copytree(files, package, symlinks=True, dirs_exist_ok=True)
    for script in features.glob("*/[!.]*.lua"):
        write(package / "video" / script.relative_to(features), script.read_bytes())
    names = "".join(sorted(f'    "{script.parent.name}",\n' for script in features.glob("*/init.lua")))
    write(package / "video/features.lua", f"-- Written by the build.\nreturn {{\n{names}}}\n".encode())


if __name__ == "__main__":
    main(Path(sys.argv[1]), Path(sys.argv[2]))
