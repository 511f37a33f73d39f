"""Brings the package up to date with what the build's steps have written: put_together.py <package> <list> <folder>...

The list names what it put there. What is in none of the folders any more leaves the package, but for files of others.
"""

import contextlib
import os
import shutil
import sys
from pathlib import Path


def is_same(one, other):
    return other.exists() and one.stat().st_size == other.stat().st_size and one.read_bytes() == other.read_bytes()


def main(package, listing, folders):
    if not listing.exists():
        shutil.rmtree(package, ignore_errors=True)
        package.mkdir(parents=True, exist_ok=True)
    files = {}
    for folder in folders:
        for file in filter(Path.is_file, folder.rglob("*")):
            name = str(file.relative_to(folder))
            if name in files:
                sys.exit(f"{name} is written twice: by {files[name].parents[len(Path(name).parts) - 1].name}"
                         f" and by {folder.name}")
            files[name] = file
    before = set(listing.read_text().splitlines()) if listing.exists() else set()
    listing.write_text("".join(f"{name}\n" for name in sorted(before | set(files))))  # this may be interrupted
    for name in before - set(files):
        with contextlib.suppress(OSError):  # a folder with other files stays
            (package / name).unlink(missing_ok=True)
            os.removedirs((package / name).parent)
    for name, file in files.items():
        if not is_same(file, package / name):
            (package / name).parent.mkdir(parents=True, exist_ok=True)
            shutil.copyfile(file, package / name)
    listing.write_text("".join(f"{name}\n" for name in sorted(files)))


if __name__ == "__main__":
    package, listing, *folders = map(Path, sys.argv[1:])
    main(package, listing, folders)
