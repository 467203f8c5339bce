#!/usr/bin/env python3
"""Joins what each feature says and sets into the two files that the game loads.

    join.py TEXTS_FOLDER translations.xml SHEETS_FOLDER GameConfiguration.json

TEXTS_FOLDER/*.txt: a key, and below it the text in each language. "\\n" begins a new line; a space at an end of a text is written "\\s".
SHEETS_FOLDER/*.json: {"sheet": [{"column": value, ...}, ...], ...}. A value that depends on an A/B test is an object: {"name": test, "default": ...}.
A key or a sheet that is there twice, and a language that a text lacks, ends the build.
"""
import json
import re
import sys
from pathlib import Path

LANGUAGES = ("en", "de", "ru")


def fail(path, line, what):
    sys.exit(f"{path}:{line}: {what}")


def read_texts(folder):
    """Language, then key, to text."""
    texts = {language: {} for language in LANGUAGES}
    for path in sorted(Path(folder).glob("*.txt")):
        key, missing = None, ()
        for number, line in enumerate(path.read_text(encoding="utf-8").splitlines() + ["end_of_file"], 1):
            if not line.strip() or line.startswith("//"):
                continue
            if not line.startswith(" "):
                if missing:
                    fail(path, number - 1, f"{key} has no text in {', '.join(missing)}")
                key, missing = line.strip(), LANGUAGES
                if not re.fullmatch(r"[A-Za-z_]\w*", key):
                    fail(path, number, f"{key} is no key")
                if key in texts[LANGUAGES[0]]:
                    fail(path, number, f"{key} is there already")
                continue
            language, _, text = line.strip().partition(" ")
            if language not in missing:
                fail(path, number, f"{key} has {language} twice, or that is no language")
            missing = tuple(other for other in missing if other != language)
            texts[language][key] = text.replace("\\n", "\n").replace("\\s", " ")
    return texts


def write_texts(texts, path):
    with open(path, "w", encoding="utf-8") as file:
        file.write('<?xml version="1.0" encoding="utf-8"?>\n<translations>\n')
        for language, entries in texts.items():
            file.write(f'<language id="{language}">\n')
            for key, text in entries.items():
                file.write(f"    <{key}><![CDATA[{text.replace(']]>', ']]]]><![CDATA[>')}]]></{key}>\n")
            file.write("</language>\n")
        file.write("</translations>\n")


def join_sheets(folder, out):
    """The game, as its servers do, keeps each cell in an object of its own."""
    joined, owners = {}, {}
    for path in sorted(Path(folder).glob("*.json")):
        try:
            sheets = json.loads(path.read_text(encoding="utf-8"))
        except json.JSONDecodeError as error:
            fail(path, error.lineno, error.msg)
        for sheet, rows in sheets.items():
            if sheet in owners:
                sys.exit(f"{path}: the sheet {sheet} is in {owners[sheet]} already")
            owners[sheet] = path
            joined[sheet] = [{column: {"_value": value} for column, value in row.items()} for row in rows]
    Path(out).write_text(json.dumps({"gameConfig": joined}, ensure_ascii=False), encoding="utf-8")


if __name__ == "__main__":
    texts_folder, texts_file, sheets_folder, sheets_file = sys.argv[1:]
    write_texts(read_texts(texts_folder), texts_file)
    join_sheets(sheets_folder, sheets_file)
