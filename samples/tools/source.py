"""Reads the indented text files of the sample game: outlines and rows."""

import contextlib
import re
import sys
from dataclasses import dataclass, field

WORD = re.compile(r'(?:"[^"]*"|`[^`]*`|\[[^]]*]|[^\s"`])+')
COMMENT = "#"


@dataclass
class Line:
    place: str
    indent: int
    words: list
    children: list = field(default_factory=list)

    @contextlib.contextmanager
    def blamed(self):
        """A mistake in the block ends the program, with this line's place."""
        try:
            yield
        except Exception as mistake:
            sys.exit(f"{self.place}: {mistake}")


def read(path):
    """The lines that aren't indented, each with those below it."""
    open_lines = [Line("", -1, [])]
    for number, text in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
        words = WORD.findall(text)
        if words := words[:words.index(COMMENT)] if COMMENT in words else words:
            line = Line(f"{path}:{number}", len(text) - len(text.lstrip()), words)
            while open_lines[-1].indent >= line.indent:
                open_lines.pop()
            open_lines[-1].children.append(line)
            open_lines.append(line)
    return open_lines[0].children


def is_quoted(word):
    return word[0] in '"`'


def unquoted(word):
    return word[1:-1] if word and is_quoted(word) else word
