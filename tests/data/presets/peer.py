"""Another program that knows the format of preset lists, and how presets are mixed.

peer.py write FILE            writes a list of made-up presets, most of them compressed
peer.py same FILE FILE        fails unless both hold the same folders and presets
peer.py mixed LIST MIXES      fails unless MIXES holds what each "mix" element's seed makes of the list
"""
import copy
import random
import sys
import xml.etree.ElementTree as ET
import zlib


def content(preset):
    if "compressed" in preset.attrib:
        return ET.fromstring(zlib.decompress(bytes.fromhex(preset.text)))
    return copy.deepcopy(preset)


def describe(item):
    if item.tag == "preset":
        item = content(item)
    return item.tag, item.attrib, (item.text or "").strip(), [describe(child) for child in item]


def make_up(tag, depth):
    item = ET.Element(tag, {name: str(random.randrange(100)) for name in random.sample("abcdef", 4)})
    item.text = random.choice(["", "text", "<Größe & more>"])
    item.extend(make_up(random.choice("xyz"), depth - 1) for _ in range(random.randrange(4) if depth else 0))
    return item


def make_folder(name, count):
    folder = ET.Element("Directory", Name=name)
    for number in range(count):
        preset = make_up("preset", 2)
        preset.set("name", f'Bäss "{number}" <&>')
        if number % 4:
            digits = zlib.compress(ET.tostring(preset, "utf-8", xml_declaration=True), 9).hex().upper()
            preset = ET.Element("preset", name=preset.get("name"), compressed="1")
            preset.text = digits
        folder.append(preset)
    return folder


class Mixer:
    def __init__(self, seed):
        self.seed = seed

    def draw(self):
        self.seed = (self.seed * 214013 + 2531011) % 2**32
        return self.seed >> 16

    def cross(self, target, source):
        if self.draw() & 1:
            target.text = source.text
        for index, child in enumerate(target):
            match = source.find(child.tag)
            if match is not None:
                case = self.draw() & 7
                if case == 1:
                    target[index] = match
                elif case > 1:
                    self.cross(child, match)
                source.remove(match)
        for extra in source:
            if self.draw() & 1:
                ET.SubElement(target, extra.tag, extra.attrib).text = extra.text
        for name in sorted(source.attrib):
            if self.draw() & 1:
                target.set(name, source.get(name))

    def mix(self, root):
        single, multi = (root.find(f"Directory[@Name='{name}']") for name in ("Randomizer", "Randomizer Multi"))
        choices = [single] if single is not None and not self.draw() & 1 else [multi, single, root]
        folder = next(choice for choice in choices if choice is not None)
        candidates = collect(folder)
        count = len(candidates)
        crossings = min(count // 2, 8) if folder is multi else min(int(count**0.3333), 5)

        def take():
            return content(candidates.pop(self.draw() % len(candidates)))

        result = take()
        for _ in range(crossings):
            self.cross(result, take())
        ET.SubElement(result, "ActivePreset", Edit="1")
        return result, count**2 if folder is multi else count


def collect(folder):
    return folder.findall("preset") + [preset for inner in folder.findall("Directory") for preset in collect(inner)]


def write(path):
    random.seed(1)
    root = make_folder("", 5)
    root.tag, root.attrib = "presets", {}
    root.extend([make_folder("Randomizer", 20), make_folder("Randomizer Multi", 18)])
    root[-2].insert(0, make_folder("Inner", 7))
    ET.ElementTree(root).write(path, "utf-8", xml_declaration=True)


def same(*paths):
    first, second = (describe(ET.parse(path).getroot())[-1] for path in paths)
    assert first and first == second


def mixed(list_path, mixes_path):
    root = ET.parse(list_path).getroot()
    for mix in ET.parse(mixes_path).getroot():
        settings, variety = Mixer(int(mix.get("seed"))).mix(root)
        assert (describe(settings), variety) == (describe(mix[0]), int(mix.get("variety"))), mix.attrib


{"write": write, "same": same, "mixed": mixed}[sys.argv[1]](*sys.argv[2:])
