"""The command line: python3 -m generator <emitter> <output folder> <schema folder>..."""

import argparse
import importlib
import sys
from pathlib import Path

from .model import SchemaError
from .output import write_all
from .resolver import load

# Each is a module of this package whose `emit(schema)` yields (file name, lines) for every file to write.
EMITTERS = ("messages", "tables", "bindings")


def main():
    parser = argparse.ArgumentParser(prog="generator", description=sys.modules[__package__].__doc__)
    parser.add_argument("emitter", choices=EMITTERS)
    parser.add_argument("output", type=Path, help="the folder to write into")
    parser.add_argument("folders", type=Path, nargs="+", help="the folders that hold the .schema files")
    arguments = parser.parse_args()

    emitter = importlib.import_module(f".{arguments.emitter}", __package__)
    try:
        files = list(emitter.emit(load(*arguments.folders)))
    except SchemaError as error:
        sys.exit(str(error))
    write_all(arguments.output, files)


if __name__ == "__main__":
    main()
