#!/usr/bin/env python3
"""Compiles each source file of engine/ and game/ by itself, and each folder as a whole, that of tests too, without
making objects. The build compiles eight files of a folder together (CMakeLists.txt): there a file that forgets an
include finds it in its neighbours, and a new file gives others new neighbours, with whose names theirs may clash. The
compiler cache remembers what did not change.

    tests/compile_alone.py BUILD JOBS
"""
import json
import re
import shlex
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent


def compiles(unit, files, mistake):
    *neighbours, last = [ROOT / file for file in files]
    words = shlex.split(unit["command"])
    words[words.index("-o"):] = ["-fsyntax-only", *(f"-include{file}" for file in neighbours), "-c", last]
    run = subprocess.run([ROOT / "tools/compile", *words], cwd=unit["directory"], stderr=subprocess.PIPE, text=True)
    if run.returncode:
        print(f"{mistake}:\n{run.stderr}", flush=True)
    return run.returncode == 0


def main(build, jobs):
    together, folders = build / "together", {}
    for unit in json.loads((build / "compile_commands.json").read_text()):
        folder = Path(unit["file"]).parent
        if folder.is_relative_to(together):
            folders.setdefault(folder.relative_to(together), []).append(unit)
    work = []
    for folder, units in folders.items():
        files = [file for unit in units for file in re.findall('#include "(.+)"', Path(unit["file"]).read_text())]
        if len(units) > 1:  # else the build compiles it as a whole
            work.append((units[0], files, f"The files of {folder} do not compile together: rename what clashes"))
        if folder.parts[0] != "tests":
            work += [(units[0], [file], f"{file} does not compile by itself") for file in files]
    with ThreadPoolExecutor(jobs) as workers:
        return all(list(workers.map(lambda job: compiles(*job), work)))


if __name__ == "__main__":
    sys.exit(not main(Path(sys.argv[1]).resolve(), int(sys.argv[2])))
