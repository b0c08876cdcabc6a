#!/usr/bin/env python3
"""Compiles each source file of engine/ and game/ by itself, without making an object of it. The build compiles several
together (CMakeLists.txt), where a file that forgets an include finds it in its neighbours. The compiler cache remembers
what did not change.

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


def compiles(unit, file):
    words = shlex.split(unit["command"])
    words[words.index("-o"):] = ["-fsyntax-only", "-c", ROOT / file]
    run = subprocess.run([ROOT / "tools/compile", *words], cwd=unit["directory"], stderr=subprocess.PIPE, text=True)
    if run.returncode:
        print(f"{file} does not compile by itself:\n{run.stderr}", flush=True)
    return run.returncode == 0


def main(build, jobs):
    units = json.loads((build / "compile_commands.json").read_text())
    files = [(unit, file) for unit in units if Path(unit["file"]).is_relative_to(build / "together")
             for file in re.findall('#include "((?:engine|game)/.+)"', Path(unit["file"]).read_text())]
    with ThreadPoolExecutor(jobs) as workers:
        return all(list(workers.map(lambda job: compiles(*job), files)))


if __name__ == "__main__":
    sys.exit(not main(Path(sys.argv[1]).resolve(), int(sys.argv[2])))
