#!/usr/bin/env python3
"""Turns the drawings of ball skins into what the game wraps around its balls, and into a picture of each ball for the menus.

    balls.py DRAWINGS.svg OUTPUT_FOLDER ICONS.svg

Every <symbol id="name"> is one skin, 512 x 256 units once around the ball. Written are name.png, turned round as the mesh reads it, and ICONS.svg,
a drawing for the sprite atlas in which sp_name is the ball as it looks from the front.
A <symbol> with a viewBox is a picture by itself, for particles: it is written to name.png as it stands.
"""
import base64
import math
import struct
import subprocess
import sys
import xml.etree.ElementTree as ET
import zlib
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path

SVG = "http://www.w3.org/2000/svg"
WIDTH, HEIGHT = 512, 256
SIDE = 184  # pixels of a picture
RADIUS = 84
RIM = 5
TILT = math.radians(14)  # seen a little from above
SUN = (-0.45, 0.62, -0.64)


def read_png(data):
    """Rows of bytes of a plain 8-bit picture in colour, as rsvg-convert writes it, and the bytes of a pixel: 3, or 4 with transparency."""
    at, width, step, packed = 8, 0, 0, b""
    while at < len(data):
        length, kind = struct.unpack(">I4s", data[at:at + 8])
        body = data[at + 8:at + 8 + length]
        if kind == b"IHDR":
            width, step = struct.unpack(">I", body[:4])[0], {2: 3, 6: 4}[body[9]]
        elif kind == b"IDAT":
            packed += body
        at += length + 12
    raw, stride, rows = zlib.decompress(packed), width * step, []
    last = bytearray(stride)
    for start in range(0, len(raw), stride + 1):
        row, how = bytearray(raw[start + 1:start + 1 + stride]), raw[start]
        if how == 1:
            for i in range(step, stride):
                row[i] = (row[i] + row[i - step]) & 255
        elif how == 2:
            row = bytearray((a + b) & 255 for a, b in zip(row, last))
        elif how > 2:
            for i in range(stride):
                left, corner = (row[i - step], last[i - step]) if i >= step else (0, 0)
                up = last[i]
                if how == 3:
                    guess = (left + up) // 2
                else:
                    a, b, c = abs(up - corner), abs(left - corner), abs(left + up - 2 * corner)
                    guess = left if a <= b and a <= c else up if b <= c else corner
                row[i] = (row[i] + guess) & 255
        rows.append(row)
        last = row
    return rows, step


def write_png(rows):
    def chunk(kind, body):
        return struct.pack(">I", len(body)) + kind + body + struct.pack(">I", zlib.crc32(kind + body))
    head = struct.pack(">IIBBBBB", len(rows[0]) // 4, len(rows), 8, 6, 0, 0, 0)
    return b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", head) + chunk(b"IDAT", zlib.compress(b"".join(b"\0" + bytes(r) for r in rows), 9)) + chunk(b"IEND", b"")


def convert(body, shared, flip, scale=1):
    turn = f'<g transform="matrix(-1 0 0 1 {WIDTH} 0)">' if flip else "<g>"
    # Three times side by side: what leaves at one edge comes in at the other.
    around = "".join(f'<g transform="translate({x} 0)">{body}</g>' for x in (-WIDTH, WIDTH, 0))
    return draw(f"{turn}{around}</g>", shared, f"0 0 {WIDTH} {HEIGHT}", scale)


def draw(body, shared, view, scale=1):
    width, height = (float(part) * scale for part in view.split()[2:])
    svg = (f'<svg xmlns="{SVG}" xmlns:xlink="http://www.w3.org/1999/xlink" width="{width}" height="{height}" viewBox="{view}">'
           f"<defs>{shared}</defs>{body}</svg>")
    return subprocess.run(["rsvg-convert"], input=svg.encode(), stdout=subprocess.PIPE, check=True).stdout


def ball_picture(rows, step):
    """The ball from the front, lit, with a dark rim like everything in the menus."""
    height, width = len(rows), len(rows[0]) // step
    middle, sine, cosine = (SIDE - 1) / 2, math.sin(TILT), math.cos(TILT)
    half = [(a + b) / 2 for a, b in zip(SUN, (0, 0, -1))]
    length = math.sqrt(sum(a * a for a in half))
    half = [a / length for a in half]
    picture = []
    for py in range(SIDE):
        row = bytearray(SIDE * 4)
        for px in range(SIDE):
            dx, dy = px - middle, middle - py
            distance = math.hypot(dx, dy)
            cover = min(max(RADIUS + RIM - distance + 0.5, 0), 1)
            if not cover:
                continue
            inside = min(max(RADIUS - distance + 0.5, 0), 1)
            colour = [0.09, 0.2, 0.3]
            if inside:
                shrink = min(1, (RADIUS - 0.01) / max(distance, 0.01))
                x, y = dx * shrink / RADIUS, dy * shrink / RADIUS
                z = -math.sqrt(max(0, 1 - x * x - y * y))
                up, back = y * cosine - z * sine, y * sine + z * cosine
                u = (0.5 + math.atan2(x, -back) / (2 * math.pi)) * width
                v = math.acos(max(-1, min(1, up))) / math.pi * height
                at = int(u) % width * step
                texel = rows[min(int(v), height - 1)][at:at + 3]
                light = max(0, x * SUN[0] + y * SUN[1] + z * SUN[2])
                shade = 0.6 + 0.3 * y * 0.5 + 0.45 * light
                shine = max(0, x * half[0] + y * half[1] + z * half[2]) ** 46 * 0.85
                ball = [min(1, t / 255 * min(shade, 1.06) + shine) for t in texel]
                colour = [b * inside + c * (1 - inside) for b, c in zip(ball, colour)]
            row[px * 4:px * 4 + 4] = bytes([round(c * 255) for c in colour] + [round(cover * 255)])
        picture.append(row)
    return write_png(picture)


def draw_one(job):
    """What is wrapped around the ball or flies as a particle, and for a skin the ball as it looks from the front."""
    name, body, view, shared = job
    if view:
        return name, (draw(body, shared, view), None)
    return name, (convert(body, shared, True), ball_picture(*read_png(convert(body, shared, False, 2))))


def draw_all(drawings):
    """The pictures of a file by their names, as PNG; the second one is None for particles."""
    ET.register_namespace("", SVG)
    ET.register_namespace("xlink", "http://www.w3.org/1999/xlink")
    shared, symbols = "", []
    for element in ET.parse(drawings).getroot():
        text = "".join(ET.tostring(child, encoding="unicode") for child in element)
        if element.tag.endswith("defs"):
            shared += text
        elif element.tag.endswith("symbol"):
            symbols.append((element.get("id"), text, element.get("viewBox")))
    with ProcessPoolExecutor() as pool:
        return dict(pool.map(draw_one, [symbol + (shared,) for symbol in symbols]))


def main(drawings, output, icons):
    output = Path(output)
    output.mkdir(parents=True, exist_ok=True)
    sprites = ""
    for name, (skin, ball) in draw_all(drawings).items():
        (output / f"{name}.png").write_bytes(skin)
        if ball:
            sprites += (f'<symbol id="sp_{name}" viewBox="0 0 {SIDE // 2} {SIDE // 2}"><image width="{SIDE // 2}" height="{SIDE // 2}" '
                        f'xlink:href="data:image/png;base64,{base64.b64encode(ball).decode()}"/></symbol>')
    Path(icons).write_text(f'<svg xmlns="{SVG}" xmlns:xlink="http://www.w3.org/1999/xlink">{sprites}</svg>')


if __name__ == "__main__":
    main(*sys.argv[1:])
