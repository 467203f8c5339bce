#!/usr/bin/env python3
"""Turns the drawings of content packs into the pictures that go into them.

    pictures.py PALETTE PACKS_FOLDER OUTPUT_FOLDER SHARED.svg...

Each drawing <category>/<pack>.svg is written like those of the sprite atlas (see atlas.py); every sprite in it becomes
<category>/<pack>/<name>.png, without any space around it. The drawings may use what the shared ones define.
"""
import re
import subprocess
import sys
import xml.etree.ElementTree as ET
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent.parent))
sys.dont_write_bytecode = True  # the source folder stays as it is
import atlas


def main(palette_file, source, output, *shared_files):
    ET.register_namespace("", atlas.SVG)
    palette = atlas.read_palette(palette_file)
    shared = "".join(atlas.read_drawing(path)[0] for path in shared_files)
    renderers = []
    for path in sorted(Path(source).glob("*/*.svg")):
        more_shared, sprites = atlas.read_drawing(path)
        folder = Path(output) / path.parent.name / path.stem
        folder.mkdir(parents=True, exist_ok=True)
        for sprite in sprites:
            width, height = round(sprite.width * sprite.scale), round(sprite.height * sprite.scale)
            svg = (f'<svg xmlns="{atlas.SVG}" xmlns:xlink="http://www.w3.org/1999/xlink" width="{width}" height="{height}" '
                   f'viewBox="{sprite.left} {sprite.top} {sprite.width} {sprite.height}">'
                   f'<defs>{shared}{more_shared}</defs>{sprite.text}</svg>')
            svg = re.sub(r"\$([a-z0-9-]+)", lambda match: palette[match[1]], svg)
            for name in sprite.names:
                renderer = subprocess.Popen(["rsvg-convert", "-o", folder / f"{name}.png"], stdin=subprocess.PIPE)
                renderer.stdin.write(svg.encode())
                renderer.stdin.close()
                renderers.append(renderer)
    if any([renderer.wait() for renderer in renderers]):
        sys.exit("rsvg-convert failed")


main(*sys.argv[1:])
