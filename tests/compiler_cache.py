#!/usr/bin/env python3
"""Compiles through tools/compile. A strict build has to stop at a warning also when the cache knows the object, and a
cache that fails must stop no build.

    tests/compiler_cache.py COMPILER
"""
import os
import subprocess
import sys
import tempfile
from pathlib import Path

COMPILE = Path(__file__).resolve().parent.parent / "tools/compile"
FILES = {"warns": "static int nobody_calls() { return 1; }", "tells": '#pragma message("no fault")'}
STRICT, COLOURS, BROKEN = ["-Werror"], ["-fdiagnostics-color=always"], {"CCACHE_DIR": "/dev/null/none"}
CASES = [  # in this order: the cache knows most of them from the case before
    ("warns", [], {}, True),
    ("warns", STRICT, {}, False),
    ("warns", COLOURS, {}, True),
    ("warns", COLOURS + STRICT, {}, False),
    ("tells", [], {}, True),
    ("tells", STRICT, {}, True),
    ("warns", [], BROKEN, True),
    ("warns", STRICT, BROKEN, False),
]


def compiles(folder, compiler, file, options, settings):
    (folder / f"{file}.cpp").write_text(FILES[file] + "\n")
    run = subprocess.run([COMPILE, compiler, "-Wall", *options, "-c", f"{file}.cpp", "-o", f"{file}.o"], cwd=folder,
                         env={**os.environ, "CCACHE_DIR": str(folder / "cache"), **settings}, stderr=subprocess.DEVNULL)
    return run.returncode == 0


def main(compiler):
    with tempfile.TemporaryDirectory() as folder:
        wrong = [case for case in CASES if compiles(Path(folder), compiler, *case[:3]) != case[3]]
    for file, options, settings, expected in wrong:
        print(f"{file}.cpp with {options} {settings} should {'' if expected else 'not '}compile")
    return bool(wrong)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1]))
