"""What the build makes of slips, and that the sample game's package is whole again once they are mended."""

import os
import re
import shutil
import subprocess
import sys
import tempfile
import unittest
from pathlib import Path

import copy_features
import make_layouts
import make_server_rows
import make_tables

ROOT = Path(__file__).parents[2]
PROJECT = f"""
cmake_minimum_required(VERSION 3.25)
project(game LANGUAGES NONE)
set(PROJECT_SOURCE_DIR "{ROOT}")
set(PYTHON "{sys.executable}")
include("{ROOT}/cmake/inputs.cmake")
include("{ROOT}/cmake/samples.cmake")
find_inputs(outlines *.outline)
find_inputs(files RECURSE files/*)
add_sample_step(layouts COMMAND ${{PYTHON}} "{make_layouts.__file__}" ${{SAMPLE_PACKAGE}}/ui ${{outlines}}
                DEPENDS ${{outlines}})
add_sample_step(files COMMAND cp -r files/. ${{SAMPLE_PACKAGE}} DEPENDS ${{files}})
put_sample_game_together()
"""
OUTLINE = """Bag.layout
  panel Bag 200x200
    button Bag/use 100x40
    button Bag/drop 100x40
Shop.layout
  panel Shop 200x200
"""


class Slips(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.folder = Path(folder.name)
        self.outline = self.write("all.outline", OUTLINE)

    def write(self, name, text):
        (self.folder / name).parent.mkdir(parents=True, exist_ok=True)
        (self.folder / name).write_text(text)
        return self.folder / name

    def run_cmake(self, *arguments):
        """Whether it succeeds, and the package's files without their list."""
        result = subprocess.run(["cmake", *arguments], cwd=self.folder, capture_output=True)
        package = self.folder / "build/sample/artres"
        files = {str(file.relative_to(package)) for file in package.rglob("*") if file.is_file()}
        return result.returncode == 0, files - {"package.files"}

    def configure(self):
        self.write("CMakeLists.txt", PROJECT)
        self.run_cmake("-G", "Ninja", "-B", "build")

    def test_marks_of_a_merge_are_refused_at_their_line(self):
        lines = OUTLINE.splitlines()
        for at, line in enumerate(lines):
            merged = [*lines[:at], "<<<<<<< HEAD", line, "=======", line, ">>>>>>> theirs", *lines[at + 1:]]
            self.outline.write_text("\n".join(merged))
            with self.assertRaisesRegex(SystemExit, re.escape(f"{self.outline}:")):
                make_layouts.main(self.folder, [self.outline])

    def test_two_features_with_the_same_file_are_refused(self):
        for feature in ("fight", "race"):
            self.write(f"features/{feature}/package/map/a", feature)
        with self.assertRaisesRegex(SystemExit, "map/a is brought twice"):
            copy_features.main(self.folder / "package", self.folder / "features")

    def test_the_package_is_whole_after_a_mended_slip(self):
        self.write("files/map/a", "")
        self.configure()
        self.assertEqual(self.run_cmake("--build", "build"), (True, {"map/a", "ui/bag.layout", "ui/shop.layout"}))

        times = self.outline.stat()
        self.outline.write_text("a slip\n" + OUTLINE)
        self.assertFalse(self.run_cmake("--build", "build")[0])
        self.outline.write_text(OUTLINE)
        os.utime(self.outline, ns=(times.st_atime_ns, times.st_mtime_ns))  # it comes back from a copy

        shutil.rmtree(self.folder / "files/map")
        self.write("files/map", "now a file")
        self.assertEqual(self.run_cmake("--build", "build"), (True, {"map", "ui/bag.layout", "ui/shop.layout"}))

    def test_a_deleted_package_comes_back(self):
        self.write("files/map", "")
        self.configure()
        self.run_cmake("--build", "build")
        settings = self.write("build/sample/settings", "the player's own")
        for deleted in ("build/sample/artres", "build/sample"):
            self.assertTrue(settings.exists())
            shutil.rmtree(self.folder / deleted)
            self.assertEqual(self.run_cmake("--build", "build"), (True, {"map", "ui/bag.layout", "ui/shop.layout"}))

    def test_an_editors_locks_are_no_files_of_the_game(self):
        self.write("files/map", "")
        for lock in (".#all.outline", "files/.#map"):
            (self.folder / lock).symlink_to("somebody@somewhere.1:2")
        self.configure()
        self.assertEqual(self.run_cmake("--build", "build"), (True, {"map", "ui/bag.layout", "ui/shop.layout"}))

    def test_a_flag_is_true_or_false(self):
        for value in ("1", "yes", "{id>0}"):
            rows = self.write("all.rows", f"map.CMapConfig\n  1..2 bShowInWorld={value}\n")
            with self.assertRaisesRegex(SystemExit, re.escape(f"{rows}:2: 'bShowInWorld'")):
                make_tables.main(self.folder, ROOT, [rows])

    def test_a_list_with_a_slip_is_refused_at_its_line(self):
        schemas = make_tables.read_schemas(ROOT)
        for row in ("3 items=[36067,]", "3..4 items=[{id/0}]"):
            rows = self.write("all.rows", f"item.NpcSellItem\n  {row}\n")
            with self.assertRaisesRegex(SystemExit, re.escape(f"{rows}:2: ")):
                make_server_rows.constant(make_tables.read_rows(schemas, [rows]), "item.NpcSellItem", "items")

    def test_bindings_of_one_name_are_refused_by_their_places(self):
        self.write("CMakeLists.txt", f"""
cmake_minimum_required(VERSION 3.25)
project(game LANGUAGES NONE)
include("{ROOT}/cmake/bindings.cmake")
add_custom_target(game)
add_script_bindings(game openGameBindings bag/list.pkg shop/list.pkg)
""")
        result = subprocess.run(["cmake", "-B", "build"], cwd=self.folder, capture_output=True, text=True)
        self.assertNotEqual(result.returncode, 0)
        for binding in ("bag/list.pkg", "shop/list.pkg"):
            self.assertIn(str(self.folder / binding), result.stderr)

    def test_a_binding_with_a_slip_is_refused_by_name(self):
        for text in ("class CPet {", "class CPet { int level(; };", "CPet pets[3];"):
            binding = self.write("pet.pkg", text)
            result = subprocess.run(["tolua++5.1", "-L", "binding_rules.lua", "-E", "types=binding_types.lua", "-o",
                                     self.folder / "pet.cpp", binding], cwd=ROOT / "script", capture_output=True, text=True)
            self.assertNotEqual(result.returncode, 0, text)
            self.assertIn(f"{binding}: ", result.stderr)


if __name__ == "__main__":
    unittest.main()
