"""Writes a style file as another maker's tool would, with nothing of ours: foreign_style.py FONT TARGET

The style is light and loud: yellow windows with a blue caption, and buttons that the first main colour tints red.
"""
import struct
import sys
import zlib
from pathlib import Path

CURSORS = "arrow wait cross ibeam link no pen eraser selection move size arrowud arrowlr hollow".split()


def picture(width, height, rgba):
    red, green, blue, alpha = bytes.fromhex(rgba)
    header = struct.pack("<3B5x4H2B", 0, 0, 2, 0, 0, width, height, 32, 0x28)
    return header + bytes([blue, green, red, alpha]) * width * height


def flat(name, color, attributes=""):
    return f'<{name} {attributes}><normal color="{color}" Gradient="0"/></{name}>'


def parts(name, inside, attributes=""):
    return f"<{name} {attributes}>{''.join(flat(part, 'A0A0A0') for part in inside.split())}</{name}>"


def frame(name, color, more=""):
    captions = "".join(flat(f"{size}caption", "0000FF", 'captionheight="24" height="24"')
                       for size in ("small", "normal", "large"))
    return f"<{name}>{flat('image', color)}{captions}{more}</{name}>"


def button(name):
    return (f'<{name}><image hcorner="2" vcorner="2" changecolortomain0="255">'
            f'<normal><image id="FACE"/></normal></image></{name}>')


def definition(resources):
    fonts = "".join(f'<{name} id="font"/>' for name in "normal bold italic small large1 large2 large3".split())
    return "".join([
        '<anything iconcolor="000000" maincolor0="FF0000" deflayoutspace="3" windowbordersizex="9" windowbordersizey="9">',
        f'<defaultcontrolsizes/><minimalcontrolsizes/><fonts>{fonts}</fonts>',
        '<colors text="000000" shape="000000" highlight="0000FF" light="FFFFFF" dark="000000" '
        'red="FF0000" green="00FF00" blue="0000FF"/>',
        frame("window", "FFFF00"), frame("panel", "E0E0E0"), frame("control", "FFFFFF"), frame("edit", "FFFFFF"),
        frame("menu", "FFFFFF", flat("selector", "A0A0A0") + flat("selecteditem", "A0A0A0")),
        button("button"), button("captionbutton"), parts("checkbox", "image on off grayed"),
        parts("tracker", "image selector"), parts("progressbar", "image selector"),
        parts("hscrollbar", "image locator", 'arrowsize="8"'), parts("vscrollbar", "image locator", 'arrowsize="8"'),
        parts("tabset", "image item selecteditem"), parts("menubar", "image item selecteditem"),
        parts("listcontrol", "selector selecteditem"), parts("splitter", "vimage himage"),
        '<controlcheckbox iconon="face" iconoff="missing" icongrayed="missing"/><treecontrol/>',
        f"<resources>{resources}</resources></anything>"])


def main(font, target):
    files = [("font", Path(font).read_bytes(), 0), ("face", zlib.compress(picture(8, 8, "C8C8C8FF")), 1)]
    files += [(f"cursor{name}", picture(4, 4, "000000FF"), 0) for name in CURSORS]
    data, resources = b"", ""
    for name, content, compressed in files:
        resources += f'<resource id="{name}" offset="{len(data)}" size="{len(content)}" compressed="{compressed}"/>'
        data += content
    index = zlib.compress(definition(resources).encode(), 9)
    Path(target).write_bytes(struct.pack("<3I", 0, len(index), len(data)) + index + data)


main(*sys.argv[1:])
