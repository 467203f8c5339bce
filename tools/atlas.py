#!/usr/bin/env python3
"""Packs the drawings of assets/sprites into the pages of a sprite atlas.

    atlas.py PALETTE OUTPUT_FOLDER DRAWING.svg...

Every <symbol id="name" viewBox="0 0 width height"> of a drawing is one sprite, in units of the 640 x 960 reference screen:

    data-borders="left top right bottom"   what keeps its size when the sprite is stretched (nine parts)
    data-opaque="true"                     every pixel hides what lies behind it: where it fills the screen, nothing else is drawn
    data-variants="blue red"               the same drawing again in these colours; its own name and colours say "green"
    data-also="name name"                  further names of the same picture
    data-scale="1.5"                       pixels per unit (2 unless said otherwise)

<image xlink:href="..."> is a photo, named from where the drawing stands.

<defs> hold gradients and shapes that all drawings share, with data-variants as above. "$name" is a colour of the palette.
What a sprite draws just outside its frame is kept around it on the page: let full-bleed sprites overlap their frame, and their edges stay clean.

Written are atlas0.png, atlas1.png ... and atlas.txt, one item a line:

    page <file> <width> <height>
    sprite <name> <page> <x> <y> <w> <h> <width> <height> <left> <top> <right> <bottom> [opaque]

x y w h are pixels, y counts from the top of the page; the rest is in units.
"""
import base64
import re
import subprocess
import sys
import xml.etree.ElementTree as ET
from pathlib import Path

SVG = "http://www.w3.org/2000/svg"
HREF = "{http://www.w3.org/1999/xlink}href"
PAGE_SIDE = 2048
BLEED = 2  # pixels around every sprite


class Sprite:
    def __init__(self, name, text, symbol):
        self.names = [name] + symbol.get("data-also", "").split()
        self.left, self.top, self.width, self.height = map(float, symbol.get("viewBox").split())
        self.scale = float(symbol.get("data-scale", "2"))
        self.borders = symbol.get("data-borders", "0 0 0 0")
        self.mark = " opaque" if symbol.get("data-opaque") == "true" else ""
        self.text = text
        # The space that the sprite takes on its page, bleed included.
        self.w = round(self.width * self.scale) + 2 * BLEED
        self.h = round(self.height * self.scale) + 2 * BLEED

    def drawing(self):
        bleed = BLEED / self.scale
        view = f"{self.left - bleed} {self.top - bleed} {self.width + 2 * bleed} {self.height + 2 * bleed}"
        return (f'<svg x="{self.x}" y="{self.y}" width="{self.w}" height="{self.h}" viewBox="{view}" '
                f'preserveAspectRatio="none">{self.text}</svg>')

    def lines(self):
        for name in self.names:
            yield (f"sprite {name} {self.page} {self.x + BLEED} {self.y + BLEED} {self.w - 2 * BLEED} {self.h - 2 * BLEED} "
                   f"{self.width:g} {self.height:g} {self.borders}{self.mark}")


def read_palette(path):
    colours = {}
    for line in Path(path).read_text().splitlines():
        words = line.split()
        if len(words) >= 2 and not line.startswith("//"):
            colours[words[0]] = words[1]
    return colours


def inner_text(element):
    return "".join(ET.tostring(child, encoding="unicode") for child in element)


def read_drawing(path):
    """The shared definitions and the sprites of one file, every colour variant written out."""
    shared, sprites = "", []
    drawing = ET.parse(path).getroot()
    for photo in drawing.iter(f"{{{SVG}}}image"):  # the renderer reads no files
        if photo.get(HREF).startswith("data:"):
            continue
        picture = base64.b64encode((Path(path).parent / photo.get(HREF)).read_bytes()).decode()
        photo.set(HREF, f"data:image/jpeg;base64,{picture}")
    for element in drawing:
        text = inner_text(element)
        kind = element.tag.removeprefix(f"{{{SVG}}}")
        for variant in ["green"] + element.get("data-variants", "").split():
            coloured = text.replace("green", variant)
            if kind == "defs":
                shared += coloured
            elif kind == "symbol":
                sprites.append(Sprite(element.get("id").replace("green", variant), coloured, element))
    return shared, sprites


def pack(sprites):
    """Fills pages row by row, the smallest sprites first: buttons, cards and what stands on them share a page and are drawn together."""
    pages, x, y, row = [], PAGE_SIDE, PAGE_SIDE, 0
    for sprite in sorted(sprites, key=lambda s: (s.scale != 2, s.h, s.w, s.names[0])):
        if max(sprite.w, sprite.h) > PAGE_SIDE:
            sys.exit(f"{sprite.names[0]} does not fit on a page")
        if x + sprite.w > PAGE_SIDE:
            x, y, row = 0, y + row, 0
        if not pages or y + sprite.h > PAGE_SIDE:
            pages.append([])
            x, y, row = 0, 0, 0
        sprite.page, sprite.x, sprite.y = len(pages) - 1, x, y
        pages[-1].append(sprite)
        x += sprite.w
        row = max(row, sprite.h)
    return pages


def main(palette_file, output, *drawings):
    ET.register_namespace("", SVG)
    palette = read_palette(palette_file)
    shared, sprites = "", []
    for path in sorted(drawings):
        more_shared, more_sprites = read_drawing(path)
        shared += more_shared
        sprites += more_sprites

    names = sorted(name.lower() for sprite in sprites for name in sprite.names)
    twice = {a for a, b in zip(names, names[1:]) if a == b}
    if twice:
        sys.exit(f"two sprites have the same name: {' '.join(sorted(twice))}")

    output = Path(output)
    output.mkdir(parents=True, exist_ok=True)
    table, renderers = [], []
    for number, page in enumerate(pack(sprites)):
        width, height = (min(PAGE_SIDE, -(-side // 4) * 4) for side in (max(s.x + s.w for s in page), max(s.y + s.h for s in page)))
        svg = (f'<svg xmlns="{SVG}" xmlns:xlink="http://www.w3.org/1999/xlink" width="{width}" height="{height}">'
               f'<defs>{shared}</defs>{"".join(s.drawing() for s in page)}</svg>')
        svg = re.sub(r"\$([a-z0-9-]+)", lambda match: palette[match[1]], svg)
        file = f"atlas{number}.png"
        table.append(f"page {file} {width} {height}")
        renderer = subprocess.Popen(["rsvg-convert", "--unlimited", "-o", output / file], stdin=subprocess.PIPE)
        renderer.stdin.write(svg.encode())
        renderer.stdin.close()
        renderers.append(renderer)
    if any([renderer.wait() for renderer in renderers]):
        sys.exit("rsvg-convert failed")
    table += sorted(line for sprite in sprites for line in sprite.lines())
    (output / "atlas.txt").write_text("\n".join(table) + "\n")


if __name__ == "__main__":
    main(*sys.argv[1:])
