"""The generator as the build runs it: what it says about mistakes, and which files it touches."""

import os
import subprocess
import sys
import tempfile
import unittest
from pathlib import Path

from generator.model import SchemaError
from generator.resolver import load

# What follows the line "module a", with ";" for a line's end; the line of the mistake; what the error says.
MISTAKES = [
    ("mesage M 1", 2, "found 'mesage'"),
    ("message M", 2, "expected a number"),
    ("message M 1 max", 2, "expected a number"),
    ("record R max 4", 2, "expected one of script, found 'max'"),
    ("  x int32", 2, "must follow a message, record or table"),
    ("record R;  x", 3, "expected a type"),
    ("record R;  x int23", 3, "unknown type 'int23'"),
    ("record R;  x bool", 3, "unknown type 'bool'"),
    ("record R;  x map<int32>", 3, "'map' takes 2 type argument(s)"),
    ("record R;  x list<list<int32>>", 3, "expected a type"),
    ("record R;  x set<wstring>", 3, "must be an integer"),
    ("record R;  x int32 == 1", 3, "expected a check"),
    ("record R;  x int32 3..1", 3, "is empty"),
    ("record R;  x int8 < 200", 3, "200 is no value of 'int8'"),
    ("record R;  x list<int32> key > 0", 3, "does not apply to 'list<int32>'"),
    ("record R;  x wstring = 1", 3, "1 is no value of 'wstring'"),
    ("record R;  const A", 3, "expected NAME=number"),
    ("record R;  x int32;  x int64", 4, "the name 'x' is already used at"),
    ("record R;message R 1", 3, "the name 'a::R' is already used at"),
    ("message M 0x10;message N 16", 3, "the type number 0x10 is already used at"),
    ("record R;  s S;record S;  r list<R>", 2, "'a::R' holds itself"),
    ("record R;message M 1 script;  r R", 3, "scripts need 'a::R' too"),
    ("message M 1;record R;  m M", 4, "unknown type 'M'"),
    ("table T;  id int16", 3, "a table cannot hold 'int16'"),
    ("table T;  name wstring", 2, "first field must be 'id int32'"),
    ("table T index name;  id int32", 2, "the index 'name' is no field"),
]


class GeneratorTest(unittest.TestCase):
    def setUp(self):
        self.folder = Path(self.enterContext(tempfile.TemporaryDirectory()))
        self.output = self.folder / "output"

    def write(self, module, lines):
        path = self.folder / f"{module}.schema"
        path.write_text(f"module {module};{lines}".replace(";", "\n"))
        return path

    def generate(self):
        command = [sys.executable, "-B", "-m", "generator", "messages", self.output, self.folder]
        return subprocess.run(command, capture_output=True, text=True, check=False)

    def test_a_mistake_is_told_with_its_file_and_line(self):
        for lines, line, text in MISTAKES:
            with self.subTest(lines):
                path = self.write("a", lines)
                with self.assertRaises(SchemaError) as caught:
                    load(self.folder)
                self.assertIn(f"{path}:{line}: error: ", str(caught.exception))
                self.assertIn(text, str(caught.exception))

    def test_a_mistake_stops_the_build_and_nothing_is_written(self):
        self.write("a", "message M 1")
        path = self.write("b", "record R;  x Missing")
        result = self.generate()
        self.assertEqual((result.returncode, result.stderr), (1, f"{path}:3: error: unknown type 'Missing'\n"))
        self.assertFalse(self.output.exists())

    def test_the_nearest_record_of_a_name_is_meant(self):
        self.write("a", "record Pos;module;record Pos;module a::b;message M 1;  near Pos;  top ::Pos")
        [message] = load(self.folder).messages
        self.assertEqual([record.path for record in message.carried], ["a::Pos", "Pos"])

    def test_a_changed_message_touches_only_its_own_module(self):
        self.write("a", "record R;  x int32;message M 1")
        self.write("b", "message N 2;  r a::R")
        self.assertEqual(self.generate().returncode, 0)
        for path in self.output.iterdir():
            os.utime(path, (0, 0))

        self.write("a", "record R;  x int32;message M 1;  y int64")
        self.assertEqual(self.generate().returncode, 0)
        self.assertEqual({path.name for path in self.output.iterdir() if path.stat().st_mtime}, {"a.h", "a.cpp"})

    def test_what_a_module_that_has_gone_had_become_goes_too(self):
        gone = self.write("a", "message M 1")
        self.write("b", "message N 2")
        self.assertEqual(self.generate().returncode, 0)
        (self.output / "own.h").write_text("// Written by hand.")
        gone.unlink()
        self.assertEqual(self.generate().returncode, 0)
        self.assertEqual({path.name for path in self.output.iterdir()},
                         {"b.h", "b.cpp", "b_records.h", "catalogue.cpp", "own.h"})


if __name__ == "__main__":
    unittest.main()
