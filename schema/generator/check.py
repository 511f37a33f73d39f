"""Tells the first mistake in a schema: python3 -m generator.check <schema folder>..."""

import sys
from pathlib import Path

from .model import SchemaError
from .resolver import load

if __name__ == "__main__":
    try:
        load(*map(Path, sys.argv[1:]))
    except SchemaError as error:
        sys.exit(str(error))
