#!/usr/bin/env python3
"""Holds src/ against the list of rooms: a file includes its own room and those that the list gives it. What is named in quotes is there: a
screen, because its room may lie further up, the key of a text, and a sound, for which the scenes are read, too."""
import re
import sys
from pathlib import Path

def read_rooms(path):
    """Each line is a room and what it uses; the list goes from the ground up."""
    reach = {}
    for line in Path(path).read_text().splitlines():
        room, *used = line.split()
        reach[room] = {room}.union(*(reach[other] for other in used))
    return reach


def room_of(file, rooms):
    """The innermost room that the file lies in; None for what is none, such as src/game."""
    return max((room for room in rooms if file.startswith(room + "/")), key=len, default=None)


def read_text_keys(source):
    files = (Path(source).parent / "assets/texts").glob("*.txt")
    return {line.strip() for file in files for line in file.read_text(encoding="utf-8").splitlines() if line[:1].strip()}


def read_sounds(source):
    recipes = (Path(source).parent / "assets/sounds").glob("*.txt")
    return {name for file in recipes for name in re.findall(r"^sound (\w+)", file.read_text(), re.MULTILINE)}


def sounds_played(line):
    """The names in a line that plays a sound, or chooses one."""
    calls = r"GameSounds::Play|BallSound|Request3DSound|Play(Offgame)?(Sound|Music)\w*|IsPlaying(Sound|Music)|\b[sS]ound(Name)? ="
    call = re.search(f"({calls})\\W", line)
    return re.findall(r'"([a-z]\w*)"', line[call.start():]) if call else []


def missing_in_scenes(source, sounds):
    assets = Path(source).parent / "assets"
    named = r'<SoundSource clip="([^"]+)"|<land envName="\w+" clips="([^"]+)"|\b(?:shot|roll|fall)Sound="([^"]+)"'
    for path in sorted(assets.rglob("*.xml")):
        for clips in re.findall(named, path.read_text(encoding="utf-8")):
            for name in "".join(clips).split(", "):
                if name not in sounds:
                    yield f"assets/{path.relative_to(assets)}: there is no sound {name}"


def main(rooms_file, source):
    reach = read_rooms(rooms_file)
    keys = read_text_keys(source)
    sounds = read_sounds(source)
    texts = {path.relative_to(source).as_posix(): path.read_text() for path in sorted(Path(source).rglob("*"))
             if path.suffix in (".h", ".cpp")}
    screens = set().union(*(re.findall(r"REGISTER\((UI\w+)", text) for text in texts.values()))
    faults = list(missing_in_scenes(source, sounds))
    for file, text in texts.items():
        room = room_of(file, reach)
        if not room:
            continue
        for number, line in enumerate(text.splitlines(), 1):
            for screen in re.findall(r'(?:Show|ShowFlyer|Hide|FindShown|ReplaceBy|Open|Has)\("(UI\w+)"', line):
                if screen not in screens:
                    faults.append(f"src/{file}:{number}: there is no screen {screen}")
            for key in re.findall(r'(?:Translation::Text|GetLocaleString|SetKey)\(?"(\w+)"[,);}]', line):
                if key not in keys:
                    faults.append(f"src/{file}:{number}: there is no text {key}")
            for sound in sounds_played(line):
                if sound not in sounds:
                    faults.append(f"src/{file}:{number}: there is no sound {sound}")
            included = re.match(r'\s*#include "([^"]+)"', line)
            other = included and room_of(included[1], reach)
            if other and other not in reach[room]:
                faults.append(f"src/{file}:{number}: {room} may not use {other} ({included[1]})")
    print("\n".join(faults) or f"{len(reach)} rooms, and no include that points up")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:]))
