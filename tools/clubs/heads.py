#!/usr/bin/env python3
"""Cuts the heads of the clubs out of their drawings, for make_clubs.

    heads.py PALETTE CLUBS.svg OUTPUT_FOLDER SHARED.svg...

Each <symbol id="sp_club_..."> becomes club_....png: the head alone, without shaft, glow and sparkles. clubs.txt names for each of them the
colour of its grip.
"""
import re
import subprocess
import sys
import xml.etree.ElementTree as ET
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent.parent))
sys.dont_write_bytecode = True  # the source folder stays as it is
import atlas

HREF = "{http://www.w3.org/1999/xlink}href"
PIXELS = 280  # a side, twice as many as the drawings have units
SHAFT, AROUND = "#club-shaft", ("#club-glow", "#club-spark")


def without(element, names):
    """Takes away everything that uses one of these shapes."""
    for child in list(element):
        if child.get(HREF) in names:
            element.remove(child)
        else:
            without(child, names)


def main(palette_file, drawings, output, *shared_files):
    ET.register_namespace("", atlas.SVG)
    ET.register_namespace("xlink", "http://www.w3.org/1999/xlink")
    palette = atlas.read_palette(palette_file)
    defs = "".join(atlas.read_drawing(path)[0] for path in (drawings, *shared_files))
    output = Path(output)
    output.mkdir(parents=True, exist_ok=True)

    def colours(text):
        return re.sub(r"\$([a-z0-9-]+)", lambda match: palette[match[1]], text)

    def draw(symbol):
        name = symbol.get("id").removeprefix("sp_")
        grip = next(use.get("color") for use in symbol.iter() if use.get(HREF) == SHAFT)
        without(symbol, (SHAFT, *AROUND))
        svg = (f'<svg xmlns="{atlas.SVG}" xmlns:xlink="http://www.w3.org/1999/xlink" width="{PIXELS}" height="{PIXELS}" '
               f'viewBox="{symbol.get("viewBox")}"><defs>{defs}</defs>{atlas.inner_text(symbol)}</svg>')
        subprocess.run(["rsvg-convert", "-o", output / f"{name}.png"], input=colours(svg).encode(), check=True)
        return f"{name} {colours(grip)}\n"

    clubs = [element for element in ET.parse(drawings).getroot() if element.get("id", "").startswith("sp_club_")]
    with ThreadPoolExecutor() as pool:
        (output / "clubs.txt").write_text("".join(pool.map(draw, clubs)))


main(*sys.argv[1:])
