#!/usr/bin/env python3
"""Does what docs/first-change.md says, in a copy of the built project: its edits, its commands as they
stand, and what ./check would find fault with afterwards.

    tests/first_change.py FOLDER      # where the copy goes
"""
import re
import shutil
import subprocess
import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
PAGE = (ROOT / "docs/first-change.md").read_text()
# Whatever else the change could upset: the tours fight among zombies that are now faster.
CHECKS = "^(content-format|combat-curves)$|^GrandTour[.].*/International1[0-4]..( |$)"


def run(command, where):
    print("$", command, flush=True)
    subprocess.run(["bash", "-ec", command], cwd=where, check=True)


def copy_project(to):
    shutil.rmtree(to, ignore_errors=True)
    files = subprocess.run(["git", "ls-files", "-z", "-co", "--exclude-standard"], cwd=ROOT, check=True,
                           stdout=subprocess.PIPE, text=True).stdout.split("\0")
    for name in [*filter(None, files), "build/CMakeCache.txt", "build/build.ninja"]:
        if (ROOT / name).exists():
            (to / name).parent.mkdir(parents=True, exist_ok=True)
            shutil.copy2(ROOT / name, to / name)
    run("git init -q && git add -A && git -c user.name=New -c user.email=new@example.com commit -qm Copy", to)


def edit(file, find, change):
    """`find` has to be there once, as the page says."""
    text = file.read_text()
    changed, times = re.subn(find, change, text, flags=re.DOTALL)
    if times != 1:
        sys.exit(f"{file} has {times} times what the page wants to change: {find}")
    file.write_text(changed)


def blocks(language):
    return re.findall(rf"```{language}\n(.*?)```", PAGE, re.DOTALL)


def main(copy):
    copy_project(copy)
    _, look, tables, test, *_ = blocks("sh")  # the first one clones
    line, example = blocks("cpp")

    edit(copy / "content/world/models/zombies.xml",
         r'(name="zombie_runner".*?<slot name="body".*?color=)"\w+"', r'\1"lime"')
    run("tools/setup help >/dev/null", copy)
    run(look, copy)

    row = re.search(r"begins with `(.*?)`", PAGE)[1]
    old, new = re.search(r"Change the (\d+) to (\d+)", PAGE).groups()
    edit(copy / "tools/tables/combat_monsters.py", re.escape(row), re.sub(rf"\b{old},$", f"{new},", row))
    run(tables, copy)

    edit(copy / "game/monsters/CommonMonsterBase_Hurt.cpp",
         r"(void CommonMonsterBase::MonsterBeHit\(.*?\n)}\n", lambda found: f"{found[1]}{line}}}\n")
    with open(copy / "tests/game/monsters/life_test.cpp", "a") as tests:
        tests.write("\n" + example)
    run(test, copy)
    run("git diff --name-only | grep -E '[.](cpp|h)$' | xargs clang-format --dry-run -Werror", copy)
    run(f"ctest --test-dir build -j4 --output-on-failure -R '{CHECKS}'", copy)


if __name__ == "__main__":
    main(Path(sys.argv[1]).resolve())
