#!/usr/bin/env python3
"""Puts the settings of a release into a package and prints its version.

    packaging/settings.py FOLDER release.json      # the package's content; update-key.pem lies beside release.json
    packaging/settings.py FOLDER                   # a trial package: it keeps the development keys
    packaging/settings.py                          # only checks what the project has, as ./check does

Refuses settings that the game would not understand, with which players would lose their progress, or could get no
further update.
"""
import base64
import difflib
import json
import re
import shutil
import subprocess
import sys
from pathlib import Path


PROJECT = Path(__file__).resolve().parents[1]
CODE = "".join(file.read_text("utf-8") for folder in ("engine", "game") for file in (PROJECT / folder).rglob("*.[ch]*"))
# What the game asks for, and of which kind: Build::Flag("online").
SETTINGS = {name: kind for kind, name in re.findall(r'Build::(Text|Int|Flag)\("(\w+)"\)', CODE)}
KINDS = {"Text": (str, 'a text in quotes, such as "1.0"'), "Int": (int, "a number without quotes, such as 1"),
         "Flag": (bool, "true or false, without quotes")}


def read(file):
    try:
        settings = dict(json.loads(file.read_text("utf-8")))
    except (OSError, TypeError, ValueError) as problem:
        sys.exit(f"{file} cannot be read: {getattr(problem, 'strerror', None) or problem}")
    for name, value in settings.items():
        if name not in SETTINGS:
            near = difflib.get_close_matches(name, SETTINGS, 1)
            sys.exit(f'{file}: "{name}" is no setting of the game: ' + (f'write "{near[0]}"' if near else "take it out"))
        kind, example = KINDS[SETTINGS[name]]
        if type(value) is not kind:
            sys.exit(f'{file}: "{name}" has to be {example}')
    return settings


def what_is_wrong_with(key):
    if len(key) != 32:
        return f"has {len(key)} characters instead of 32"
    if not re.fullmatch("[!-~]*", key):
        return "has a blank or a letter that is not ASCII"


def public_half(private):
    made = subprocess.run(["openssl", "pkey", "-in", private, "-pubout", "-outform", "DER"], capture_output=True)
    return base64.b64encode(made.stdout).decode() or "none"


def faults(settings, usual, private):
    if not re.fullmatch(r"\d+(\.\d+)*", settings["version"]):
        yield f'"version" is "{settings["version"]}", not numbers with points between them'
    for name, keys in ("saveKey", [settings["saveKey"]]), ("earlierSaveKeys", settings["earlierSaveKeys"].split()):
        yield from (f'"{name}" {wrong}' for wrong in map(what_is_wrong_with, keys) if wrong)
    if not private:
        return
    if settings["saveKey"] == usual["saveKey"]:
        yield '"saveKey" has to be one of its own: everybody knows the development key'
    if not private.exists():
        yield f"{private} is missing: without it no update can be signed"
    elif settings["updateKey"] != public_half(private):
        yield f'"updateKey" is not the public half of {private}: the game would refuse every update'


def merged(build, release=None, private=None):
    """The settings of a build with those of its release. Ends when something is wrong with them."""
    usual = read(build)
    if missing := SETTINGS.keys() - usual:
        sys.exit(f'{build} has no "{min(missing)}", which the game asks for')
    settings = usual | (read(release) if release else {})
    found = list(faults(settings, usual, private))
    if found:
        sys.exit("\n".join(f"{release or build}: {fault}" for fault in found))
    return settings


def main(folder=None, release=None):
    if not folder:
        for file in (None, *PROJECT.glob("release*.json")):
            merged(PROJECT / "content/build.json", file)
        return
    settings = merged(folder / "build.json", release, release and release.with_name("update-key.pem"))
    if release:
        shutil.copy(release, folder / "release.json")
    print(settings["version"])


if __name__ == "__main__":
    main(*map(Path, sys.argv[1:]))
