#!/usr/bin/env python3
"""Turns the drawings of content packs into the pictures that go into them.

    pictures.py PALETTE PACKS_FOLDER OUTPUT_FOLDER SHARED.svg...

Each drawing <category>/<pack>.svg is written like those of the sprite atlas (see atlas.py); every sprite in it becomes
<category>/<pack>/pictures/<name>.png, without any space around it. The drawings may use what the shared ones define, and what
<category>/shared.svg defines for its category. <category>/<pack>/balls.svg has ball skins and pictures for particles (see balls.py): they
become skins/<name>.png, and each skin has the picture sp_<name> besides.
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
import balls


def draw(sprite, defs, palette):
    """The picture of a sprite, as PNG."""
    width, height = round(sprite.width * sprite.scale), round(sprite.height * sprite.scale)
    svg = (f'<svg xmlns="{atlas.SVG}" xmlns:xlink="http://www.w3.org/1999/xlink" width="{width}" height="{height}" '
           f'viewBox="{sprite.left} {sprite.top} {sprite.width} {sprite.height}"><defs>{defs}</defs>{sprite.text}</svg>')
    svg = re.sub(r"\$([a-z0-9-]+)", lambda match: palette[match[1]], svg)
    return subprocess.run(["rsvg-convert"], input=svg.encode(), stdout=subprocess.PIPE, check=True).stdout


def draw_sprites(drawing, pack, shared, palette):
    defs, sprites = atlas.read_drawing(drawing)
    folder = pack / "pictures"
    folder.mkdir(parents=True, exist_ok=True)
    for sprite in sprites:
        picture = draw(sprite, shared + defs, palette)
        for name in sprite.names:
            (folder / f"{name}.png").write_bytes(picture)


def draw_balls(drawing, pack):
    for folder in ("skins", "pictures"):
        (pack / folder).mkdir(parents=True, exist_ok=True)
    for name, (skin, ball) in balls.draw_all(drawing).items():
        (pack / "skins" / f"{name}.png").write_bytes(skin)
        if ball:
            (pack / "pictures" / f"sp_{name}.png").write_bytes(ball)


def main(palette_file, source, output, *shared_files):
    ET.register_namespace("", atlas.SVG)
    ET.register_namespace("xlink", "http://www.w3.org/1999/xlink")
    palette = atlas.read_palette(palette_file)
    for_all = "".join(atlas.read_drawing(path)[0] for path in shared_files)
    with ThreadPoolExecutor() as pool:
        made = []
        for category in sorted(Path(source).iterdir()):
            own, target = category / "shared.svg", Path(output) / category.name
            shared = for_all + (atlas.read_drawing(own)[0] if own.exists() else "")
            made += [pool.submit(draw_sprites, drawing, target / drawing.stem, shared, palette)
                     for drawing in category.glob("*.svg") if drawing != own]
            made += [pool.submit(draw_balls, drawing, target / drawing.parent.name) for drawing in category.glob("*/balls.svg")]
        for one in made:
            one.result()


main(*sys.argv[1:])
