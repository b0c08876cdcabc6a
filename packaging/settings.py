#!/usr/bin/env python3
"""Puts the settings of a release into a package and prints its version.

    packaging/settings.py FOLDER release.json      # the package's content; update-key.pem lies beside release.json
    packaging/settings.py FOLDER                   # a trial package: it keeps the development keys

Refuses settings with which players would lose their progress, or could get no further update.
"""
import base64
import json
import re
import shutil
import subprocess
import sys
from pathlib import Path


def read(file, usual=None):
    try:
        settings = dict(json.loads(file.read_text("utf-8")))
    except (OSError, TypeError, ValueError) as problem:
        sys.exit(f"{file} cannot be read: {getattr(problem, 'strerror', None) or problem}")
    for name, value in settings.items():
        if usual and name not in usual:
            sys.exit(f'{file}: "{name}" is no setting, content/build.json has them all')
        if usual and type(value) is not type(usual[name]):
            sys.exit(f'{file}: "{name}" has to be written like {json.dumps(usual[name])}')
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


def main(folder, release=None):
    usual = read(folder / "build.json")
    settings = usual | (read(release, usual) if release else {})
    found = list(faults(settings, usual, release and release.with_name("update-key.pem")))
    if found:
        sys.exit("\n".join(f"{release or 'content/build.json'}: {fault}" for fault in found))
    if release:
        shutil.copy(release, folder / "release.json")
    print(settings["version"])


if __name__ == "__main__":
    main(*map(Path, sys.argv[1:]))
