"""Names the test programs that hold a test of such a name, by what their sources say; CTest only knows those that are
built: programs_with.py <regular expression>
"""

import re
import sys
from pathlib import Path

PROGRAM = re.compile(r"^add_tests\((\w+)", re.M)
TEST = re.compile(r"^TEST\w*\((\w+), (\w+)", re.M)
INSTANCES = re.compile(r"^INSTANTIATE_TEST_SUITE_P\((\w*), (\w+),(.*?)\);$", re.M | re.S)


def names(code, wanted):
    """All that the tests of a file may be called, without the program's name."""
    tests = TEST.findall(code)
    yield from (f"{suite}.{test}" for suite, test in tests)
    for prefix, parametrised, values in INSTANCES.findall(code):
        # The last part is a number or a word of the list, as a rule. Else what is wanted may be right.
        ends = [*"0123456789", *re.findall(r"\w+", values), *wanted.split("/")[1:]]
        yield from (f"{prefix}/{suite}.{test}/{end}".lstrip("/")
                    for suite, test in tests if suite == parametrised for end in ends)


def main(wanted):
    for file in Path(__file__).parent.rglob("CMakeLists.txt"):
        for program in PROGRAM.findall(file.read_text()):
            if any(re.search(wanted, f"{program}.{name}")
                   for source in file.parent.rglob("[!.]*.cpp")
                   for name in names(source.read_text(encoding="utf-8"), wanted)):
                print(program)


if __name__ == "__main__":
    main(sys.argv[1])
