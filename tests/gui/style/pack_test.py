"""Tests the step that packs a style: pack_test.py CONVERTER FONT-FOLDER LICENCE"""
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
converter, fonts, licence = sys.argv[1:]


class PackTest(unittest.TestCase):
    def setUp(self):
        self.folder = Path(self.enterContext(tempfile.TemporaryDirectory()))
        self.sources = shutil.copytree(artwork, self.folder / "style")
        self.target = self.folder / "Test.zyrf"

    def pack(self, *options):
        return subprocess.run([sys.executable, artwork / "pack.py", self.target, "--sources", self.sources, *options,
                               "--converter", converter, "--fonts", fonts, "--licence", licence],
                              capture_output=True, text=True)

    def expect_failure(self, name):
        result = self.pack()
        self.assertNotEqual(result.returncode, 0)
        self.assertIn(name, result.stderr)
        self.assertFalse(self.target.exists())

    def read_index(self):
        data = self.target.read_bytes()
        return ElementTree.fromstring(zlib.decompress(data[12:12 + struct.unpack_from("<I", data, 4)[0]]))

    def read_picture_size(self, name):
        data = self.target.read_bytes()
        offset = int(self.read_index().find(f"resources/resource[@id='{name}']").get("offset"))
        return struct.unpack_from("<HH", data, 12 + struct.unpack_from("<I", data, 4)[0] + offset + 12)

    def test_unknown_picture_fails(self):
        definition = self.sources / "definition.xml"
        definition.write_text(definition.read_text().replace('id="button"', 'id="buton"', 1))
        self.expect_failure("buton")

    def test_missing_icon_fails(self):
        (self.sources / "icons/phone.svg").unlink()
        self.expect_failure("iconphone")

    def test_scale_doubles_lengths_only_and_a_changed_picture_is_rendered_again(self):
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

        shutil.copyfile(self.sources / "bitmaps/yes.svg", self.sources / "icons/left.svg")
        self.assertEqual(self.pack("--scale", "2").returncode, 0)
        self.assertEqual(self.read_picture_size("iconleft"), (80, 80))


unittest.main(argv=sys.argv[:1])
