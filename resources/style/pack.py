#!/usr/bin/env python3
"""Renders the artwork beside this file and packs it with the definition and the fonts into a style file."""
import argparse
import functools
import hashlib
import re
import struct
import subprocess
import sys
import zlib
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from xml.etree import ElementTree

# The folders of pictures, and what a resource's name has before the name of its file.
prefixes = {"icons": "icon", "bitmaps": "bitmap", "cursors": "cursor", "marks": "", "textures": ""}

# Twice as large, all but the cursors are also there under their name and this, for users who enlarge the style.
detailed = "@2"

# The attributes that count pixels.
lengths = re.compile(
    r"[xy]|width|height|min[wh]|[hv]corner|.*(space|size|offset|border|move)[xy]?|.*height|.*inzycontent", re.IGNORECASE)


repository = Path(__file__).resolve().parents[2]


class StyleError(Exception):
    pass


def find_element(definition, name):
    if (element := definition.find(name)) is None:
        raise StyleError(f"{definition.tag}: There is no element \"{name}\".")
    return element


def walk(element, outer=""):
    """Each element with its place, such as "style/button/image"."""
    place = outer + element.tag
    yield place, element
    for inner in element:
        yield from walk(inner, place + "/")


def find_pictures(sources):
    return {prefix + file.stem: file
            for folder, prefix in prefixes.items() for file in sorted((sources / folder).glob("*.svg"))}


def read_enumeration(code, name):
    """The values of a C++ enumeration, as styles name them."""
    values = re.search(rf"enum class {name}\b[^{{;]*{{(.*?)}}", code, re.DOTALL).group(1)
    return re.findall(r"\w+", re.sub(r"//.*", "", values).lower())


def get_needed_pictures(definition, headers):
    """Those that the definition names, and those that the toolkit asks every style for."""
    names = {image.get("id") for image in definition.iter("image") if "id" in image.attrib}
    names |= {name for attribute, name in find_element(definition, "controlcheckbox").items() if attribute.startswith("icon")}
    code = "".join(file.read_text("utf-8") for room in ("drawing", "gui/base") for file in (headers / room).rglob("*.h"))
    for prefix in "icon", "bitmap", "cursor":
        names |= {prefix + value for value in read_enumeration(code, "ZyStd" + prefix.title())}
    return names


def check_pictures(needed, present):
    """The loader takes a missing picture for a transparent one, so a mistake would go unseen."""
    if unknown := needed - present:
        raise StyleError("There is no picture for: " + ", ".join(sorted(unknown)))
    if unused := present - needed:
        raise StyleError("Nothing uses the pictures: " + ", ".join(sorted(unused)))


def read_length(place, element, name):
    try:
        return int(element.get(name))
    except ValueError:
        raise StyleError(f"{place}: {name}=\"{element.get(name)}\" is no whole number of pixels.") from None


def scale_lengths(definition, scale):
    """Also lists them in the root, so that the loader can do the same."""
    names = {name for element in definition.iter() for name in element.keys()
             if element.tag.endswith("controlsizes") or lengths.fullmatch(name)}
    for place, element in walk(definition):
        for name in names & set(element.keys()):
            element.set(name, str(read_length(place, element, name) * scale))
    definition.set("lengths", " ".join(sorted(names)))
    definition.set("scale", str(scale))


@functools.cache
def read_makers(converter):
    """What makes the pictures."""
    return hashlib.sha256(Path(__file__).read_bytes() + converter.read_bytes()).digest()


def render(source, target, scale, options):
    """Gives the TGA file of an SVG file. It is kept, with a digest of all that it was made of at its end."""
    digest = hashlib.sha256(b"%d" % scale + read_makers(options.converter) + source.read_bytes()).digest()
    data = target.read_bytes() if target.exists() else b""
    if not data.endswith(digest):
        png = target.with_suffix(".png")
        subprocess.run(["rsvg-convert", "--zoom", str(scale), "--output", png, source], check=True)
        subprocess.run([options.converter, png, target], check=True)
        data = target.read_bytes() + digest
        target.write_bytes(data)
    return data.removesuffix(digest)


def get_cursor_attributes(source, scale):
    try:
        x, y = map(int, ElementTree.parse(source).getroot().get("data-hot-spot", "").split())
    except ValueError:
        raise StyleError(f"{source}: data-hot-spot must be two whole numbers, such as \"4 2\".") from None
    return {"hotx": x * scale, "hoty": y * scale, "minalpha": 128}


def get_resources(definition, pictures, options):
    """The name, the data and the further attributes of each."""
    folder = options.target.with_suffix(".pictures")
    folder.mkdir(parents=True, exist_ok=True)
    sizes = [(name, source, options.scale) for name, source in pictures.items()]
    sizes += [(name + detailed, source, 2 * options.scale) for name, source in pictures.items()
              if source.parent.name != "cursors"]
    with ThreadPoolExecutor(4) as pool:
        rendered = pool.map(lambda size: render(size[1], folder / f"{size[0]}.tga", size[2], options), sizes)
    for (name, source, _), data in zip(sizes, rendered):
        yield name, data, get_cursor_attributes(source, options.scale) if source.parent.name == "cursors" else {}
    fonts = sorted({font.get("id") for font in find_element(definition, "fonts") if "id" in font.attrib})
    for name in fonts:
        yield name, (options.fonts / name).read_bytes(), {}
    if fonts:
        families = sorted({Path(name).stem.split("-")[0] for name in fonts})
        yield "-".join(families) + "-Licence.txt", options.licence.read_bytes(), {}


def pack(definition, resources):
    entries, block = ElementTree.SubElement(definition, "resources"), bytearray()
    for name, data, further in resources:
        attributes = {"id": name, "offset": len(block), "size": len(data), **further}
        ElementTree.SubElement(entries, "resource", {key: str(value) for key, value in attributes.items()})
        block += data
    index = zlib.compress(ElementTree.tostring(definition, encoding="utf-8"), 9)
    return struct.pack("<III", 0, len(index), len(block)) + index + block


def parse_options():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("target", type=Path, help="the style file to write")
    parser.add_argument("--scale", type=int, default=1, help="how many times as large as drawn")
    parser.add_argument("--sources", type=Path, default=Path(__file__).parent, help="the folder of definition.xml")
    parser.add_argument("--converter", type=Path, help="the program convert-picture",
                        default=repository / "build/release/tools/convert-picture/convert-picture")
    parser.add_argument("--fonts", type=Path, help="the folder of the fonts' files; without it, Inter's",
                        default=Path("/usr/share/fonts/opentype/inter"))
    parser.add_argument("--licence", type=Path, help="the file with the fonts' licence; without it, Inter's",
                        default=Path("/usr/share/doc/fonts-inter/copyright"))
    return parser.parse_args()


def main():
    options = parse_options()
    definition = ElementTree.parse(options.sources / "definition.xml").getroot()
    pictures = find_pictures(options.sources)
    check_pictures(get_needed_pictures(definition, repository / "src"), set(pictures))
    scale_lengths(definition, options.scale)
    options.target.write_bytes(pack(definition, get_resources(definition, pictures, options)))


if __name__ == "__main__":
    try:
        main()
    except (StyleError, OSError, ElementTree.ParseError, subprocess.CalledProcessError) as error:
        sys.exit(f"The style can't be packed. {error}")
