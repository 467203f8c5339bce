#!/usr/bin/env python3
"""Draws portraits for the players of the practice server, put together from a few parts.

    faces.py PALETTE OUTPUT_FOLDER SHARED.svg...

Written is <number>_<pixels>.png for every portrait and size that the game asks for: women have even numbers, men odd ones.
default_<pixels>.png stands for players without a picture. The drawings use what the shared ones define.
"""
import re
import subprocess
import sys
import xml.etree.ElementTree as ET
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
sys.dont_write_bytecode = True  # the source folder stays as it is
import atlas

FACES = 48
SIZES = 128, 320, 480

GROUNDS = "blue", "green", "yellow", "purple", "red", "grey"
SHIRTS = "red", "green", "blue", "yellow", "purple"
SKINS = "#ffdcc0", "#f6c79b", "#e2a877", "#c07f52", "#8d5a3b", "#6a4129"
HAIRS = "#3a2418", "#6b3d1b", "#a8642b", "#e0b04a", "#c9682c", "#24242c", "#b9c2cc"

# Behind the head, and over it; "{hair}" and "{shirt}" are colours.
WOMENS_HAIR = (
    ('<path d="M20 84q-4-60 28-60t28 60q-8 6-14 2V48H34v38q-6 4-14-2z" fill="{hair}"/>',
     '<path d="M26 48q-2-24 22-24t22 24q-12-2-18-12-8 12-26 12z" fill="{hair}"/>'),
    ('<path d="M21 66q-4-42 27-42t27 42q-6 6-13 3V46H34v23q-7 3-13-3z" fill="{hair}"/>',
     '<path d="M26 50q-3-26 22-26t22 26l-4-10q-18 2-30-4-4 8-10 14z" fill="{hair}"/>'),
    ('<circle cx="48" cy="19" r="11" fill="{hair}"/>',
     '<path d="M25 48q-2-25 23-25t23 25q-6-13-23-13T25 48z" fill="{hair}"/>'),
    ('<path d="M66 30q22 0 18 34-2 12-10 14 2-26-8-40z" fill="{hair}"/>',
     '<path d="M25 48q-2-25 23-25t23 25q-8-4-12-14-12 10-34 14z" fill="{hair}"/>'),
    ('<g fill="{hair}"><circle cx="28" cy="38" r="12"/><circle cx="68" cy="38" r="12"/><circle cx="24" cy="54" r="10"/>'
     '<circle cx="72" cy="54" r="10"/><circle cx="48" cy="28" r="16"/></g>',
     '<g fill="{hair}"><circle cx="36" cy="32" r="9"/><circle cx="48" cy="29" r="9"/><circle cx="60" cy="32" r="9"/></g>'),
    ('<g fill="{hair}"><path d="M24 46q-10 16-4 40l9-2q-4-20 3-34z"/><path d="M72 46q10 16 4 40l-9-2q4-20-3-34z"/></g>',
     '<path d="M25 49q-2-26 23-26t23 26q-8-2-23-16-15 14-23 16z" fill="{hair}"/>'),
)
MENS_HAIR = (
    ("", '<path d="M26 47q-2-25 22-25t22 25l-5 1-2-9q-15 3-29-2l-3 11z" fill="{hair}"/>'),
    ("", '<path d="M26 46q-3-20 8-22 4-8 20-6 18 2 16 28l-5 1-3-11q-16 0-26-5-4 5-5 16z" fill="{hair}"/>'),
    ("", '<path d="M27 44q1-19 21-19t21 19l-4-5q-17-6-34 0z" fill="{hair}" opacity=".85"/>'),
    ('<g fill="{hair}"><circle cx="29" cy="36" r="9"/><circle cx="67" cy="36" r="9"/></g>',
     '<g fill="{hair}"><circle cx="34" cy="31" r="8"/><circle cx="43" cy="27" r="8"/><circle cx="53" cy="27" r="8"/><circle cx="62" cy="31" r="8"/></g>'),
    ("", '<g fill="{hair}"><path d="M25 52q-3-8 2-14l4 3-1 11z"/><path d="M71 52q3-8-2-14l-4 3 1 11z"/></g>'),
    ('<path d="M23 62q-4-38 25-38t25 38l-8 3V46H31v19z" fill="{hair}"/>',
     '<path d="M26 47q-2-24 22-24t22 24q-14-1-22-11-8 10-22 11z" fill="{hair}"/>'),
)
BEARDS = (
    "", "", "",
    '<path d="M27 52q3 6 8 6 13-4 26 0 5 0 8-6 1 24-21 24T27 52z" fill="{hair}"/><path d="M41 62q7 5 14 0z" fill="#fff"/>',
    '<path d="M37 60q5-5 11-2 6-3 11 2-5 2-11 1-6 1-11-1z" fill="{hair}"/>',
)
HATS = (
    "", "", "",
    '<path d="M25 38q0-22 23-22t23 22q-23-8-46 0z" fill="url(#{shirt})"/><path d="M24 37q24-10 54 2 2 5-6 5-24-8-46-1z" fill="url(#{shirt}-low)"/>',
    '<path d="M25 36q23-9 46 0v6q-23-8-46 0z" fill="#fff"/><path d="M25 41q23-9 46 0l4 6q-27-9-54 0z" fill="url(#{shirt})"/>',
    '<path d="M26 36q22-10 44 0l-1 7q-21-9-42 0z" fill="url(#{shirt})"/>',
)
GLASSES = (
    "", "", "", "",
    '<g fill="#fff" fill-opacity=".35" stroke="$ink" stroke-width="2.500"><circle cx="39" cy="51" r="7"/><circle cx="57" cy="51" r="7"/>'
    '<path d="M46 50h4" fill="none"/></g>',
    '<path d="M30 46h36l-2 9q-7 5-14-2h-4q-7 7-14 2z" fill="$ink"/><path d="M34 48l5 0-5 5z" fill="#fff" opacity=".5"/>',
)
MOUTHS = (
    '<path d="M41 61q7 6 14 0" fill="none" stroke="$ink" stroke-width="3" stroke-linecap="round"/>',
    '<path d="M40 60h16q-1 9-8 9t-8-9z" fill="$ink"/><path d="M41.500 61h13v3h-13z" fill="#fff"/>',
    '<path d="M42 62q8 3 12-2" fill="none" stroke="$ink" stroke-width="3" stroke-linecap="round"/>',
)

NOBODY = ('<g clip-path="url(#portrait)"><path fill="url(#blue-side)" d="M-4-4h104v104H-4z"/><circle cx="48" cy="40" r="19" fill="#fff" opacity=".92"/>'
          '<path d="M10 100q0-36 38-36t38 36z" fill="#fff" opacity=".92"/></g>')


def pick(parts, number, step):
    """Steps that share no divisor with each other keep any two portraits apart."""
    return parts[number * step % len(parts)]


def portrait(number):
    is_man, person = number % 2, number // 2
    behind, over = pick(MENS_HAIR if is_man else WOMENS_HAIR, person, 1)
    hat = pick(HATS, person + person // 6 + 2 * is_man, 1)
    shirt, skin = pick(SHIRTS, person + is_man, 2), pick(SKINS, person + person // 6, 5)
    cheeks = '<g fill="#ff7a6b" opacity=".28"><circle cx="33" cy="58" r="4"/><circle cx="63" cy="58" r="4"/></g>'
    lashes = '' if is_man else '<path d="M34 47l-3-2M62 47l3-2" stroke="$ink" stroke-width="2" stroke-linecap="round"/>'
    text = (f'<g clip-path="url(#portrait)"><path fill="url(#{pick(GROUNDS, number + number // 12, 5)}-side)" d="M-4-4h104v104H-4z"/>{behind}'
            f'<path d="M12 104q0-28 36-28t36 28z" fill="url(#{{shirt}})"/><path d="M40 64h16v14q-8 8-16 0z" fill="{skin}"/>'
            '<path d="M40 70q8 6 16 0v4q-8 7-16 0z" fill="#000" opacity=".12"/><path d="M38 76l10 9 10-9 5 4-15 14-15-14z" fill="#fff"/>'
            f'<circle cx="27" cy="50" r="5" fill="{skin}"/><circle cx="69" cy="50" r="5" fill="{skin}"/>'
            f'<path d="M27 40h42v12q0 20-21 20T27 52z" fill="{skin}"/><path d="M28 41q2-15 20-15t20 15z" fill="{skin}"/>{cheeks}'
            f'<circle cx="39" cy="51" r="3.200" fill="$ink"/><circle cx="57" cy="51" r="3.200" fill="$ink"/>{lashes}{pick(MOUTHS, person, 1)}'
            f'{pick(BEARDS, person, 3) if is_man else ""}{over}{pick(GLASSES, person + person // 5, 5)}{hat}</g>')
    return text.replace("{hair}", pick(HAIRS, person, 3)).replace("{shirt}", shirt)


def draw(name, text, shared, palette, output):
    for size in SIZES:
        svg = (f'<svg xmlns="{atlas.SVG}" xmlns:xlink="http://www.w3.org/1999/xlink" width="{size}" height="{size}" viewBox="0 0 96 96">'
               f'<defs>{shared}</defs>{text}</svg>')
        svg = re.sub(r"\$([a-z0-9-]+)", lambda match: palette[match[1]], svg)
        subprocess.run(["rsvg-convert", "-o", output / f"{name}_{size}.png"], input=svg.encode(), check=True)


def main(palette_file, output, *shared_files):
    ET.register_namespace("", atlas.SVG)
    palette, output = atlas.read_palette(palette_file), Path(output)
    output.mkdir(parents=True, exist_ok=True)
    shared = "".join(atlas.read_drawing(path)[0] for path in shared_files)
    with ThreadPoolExecutor() as pool:
        made = [pool.submit(draw, number, portrait(number), shared, palette, output) for number in range(FACES)]
        made.append(pool.submit(draw, "default", NOBODY, shared, palette, output))
        for one in made:
            one.result()


main(*sys.argv[1:])
