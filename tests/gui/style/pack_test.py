"""Tests the step that packs a style: pack_test.py CONVERTER FONT-FOLDER LICENCE"""
import os
import shutil
import struct
import subprocess
import sys
import tempfile
import unittest
import zlib
from pathlib import Path
from xml.etree import ElementTree

artwork = Path(__file__).resolve().parents[3] / "resources/style"
converter, inter, licence = sys.argv[1:]


class PackTest(unittest.TestCase):
    def setUp(self):
        self.folder = Path(self.enterContext(tempfile.TemporaryDirectory()))
        self.sources = shutil.copytree(artwork, self.folder / "style")
        self.target = self.folder / "Test.zyrf"

    def pack(self, *options):
        ascii_only = {"LC_ALL": "C", "PYTHONUTF8": "0", "PYTHONCOERCECLOCALE": "0"}  # The least that a locale can read.
        return subprocess.run([sys.executable, artwork / "pack.py", self.target, "--sources", self.sources,
                               "--converter", converter, "--fonts", inter, "--licence", licence, *options],
                              capture_output=True, text=True, env={**os.environ, **ascii_only})

    def expect_failure(self, name):
        result = self.pack()
        self.assertNotEqual(result.returncode, 0)
        self.assertIn(name, result.stderr)
        self.assertNotIn("Traceback", result.stderr)
        self.assertFalse(self.target.exists())

    def read_index(self):
        data = self.target.read_bytes()
        return ElementTree.fromstring(zlib.decompress(data[12:12 + struct.unpack_from("<I", data, 4)[0]]))

    def read_picture_size(self, name):
        data = self.target.read_bytes()
        offset = int(self.read_index().find(f"resources/resource[@id='{name}']").get("offset"))
        return struct.unpack_from("<HH", data, 12 + struct.unpack_from("<I", data, 4)[0] + offset + 12)

    def test_faults_of_the_definition_are_named_with_their_elements(self):
        definition = self.sources / "definition.xml"
        sound = definition.read_text()
        for part, faulty, message in [
                ('id="button"', 'id="buton"', "buton"),
                ('height="12"', 'height="12.5"', 'style/fonts/normal: height="12.5"'),
                ('borderx="6"', 'borderx="12px"', 'style/window/image: borderx="12px"'),
                ("fonts>", "letters>", 'style: There is no element "fonts"')]:
            with self.subTest(faulty):
                definition.write_text(sound.replace(part, faulty))
                self.expect_failure(message)

    def test_missing_icon_fails(self):
        (self.sources / "icons/phone.svg").unlink()
        self.expect_failure("iconphone")

    def use_other_fonts(self):
        definition = self.sources / "definition.xml"
        definition.write_text(definition.read_text().replace("Inter-", "Mine-"))
        fonts = self.folder / "fonts"
        fonts.mkdir()
        for file in Path(inter).glob("Inter-*.otf"):
            (fonts / file.name.replace("Inter", "Mine")).symlink_to(file)
        return fonts

    def test_scale_doubles_lengths_only_and_changes_are_packed_again(self):
        self.assertEqual(self.pack("--scale", "2").returncode, 0)
        index = self.read_index()
        for path, attribute, value in [(".", "deflayoutspace", "8"), (".", "alphaenabled", "230"),
                                       (".", "scale", "2"),
                                       ("fonts/normal", "height", "24"), ("minimalcontrolsizes", "buttony", "44"),
                                       ("button/image", "hcorner", "12"), ("button/image", "minimalsizebycorners", "1"),
                                       ("resources/resource[@id='cursorarrow']", "hotx", "8")]:
            self.assertEqual(index.find(path).get(attribute), value, attribute)
        self.assertEqual(self.read_picture_size("iconleft"), (32, 32))
        self.assertEqual(self.read_picture_size("iconleft@2"), (64, 64))
        self.assertIsNone(index.find("resources/resource[@id='cursorarrow@2']"), "cursors keep their size")

        shutil.copy2(self.sources / "bitmaps/yes.svg", self.sources / "icons/left.svg")  # With its old date.
        self.assertEqual(self.pack("--fonts", self.use_other_fonts()).returncode, 0)
        self.assertEqual(self.read_picture_size("iconleft"), (40, 40))
        self.assertEqual(self.read_picture_size("iconright"), (16, 16))
        self.assertIsNotNone(self.read_index().find("resources/resource[@id='Mine-Licence.txt']"))


unittest.main(argv=sys.argv[:1])
