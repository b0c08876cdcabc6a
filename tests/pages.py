#!/usr/bin/env python3
"""Types what the pages of docs/ tell to type for a picture or a sound of the game. Each command has to bring its file and to
complain of nothing. The recipes that change the game first are first_change.py's.

    tests/pages.py BUILD JOBS
"""
import re
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

DOCS = Path(__file__).resolve().parent.parent / "docs"
RECIPES = ("adding.md", "first-change.md")
MADE_BY_THE_READER = "UIPrefab/Try|gear 15201"


def commands():
    for page in sorted(DOCS.glob("*.md")):
        text = page.read_text(encoding="utf-8").replace("\\\n", "")
        for command in re.findall(r"(?:^ *|`)(build/[^`\n#]+)", text, re.MULTILINE) if page.name not in RECIPES else ():
            if files := re.findall(r"\S+[.](?:png|ogg)\b", command):
                if not re.search(MADE_BY_THE_READER, command):
                    yield page.name, command, files


def works(build, page, command, files):
    with tempfile.TemporaryDirectory() as folder:
        (Path(folder) / "build").symlink_to(build)
        run = subprocess.run(["bash", "-c", command], cwd=folder, stdout=subprocess.DEVNULL, stderr=subprocess.PIPE, text=True)
        faults = run.stderr.splitlines()
        faults += [f"it leaves no {file}" for file in files if not (Path(folder) / file).exists()]
    if run.returncode or faults:
        print(f"{page}: {command}\n  status {run.returncode}", *faults, sep="\n  ", flush=True)
    return not run.returncode and not faults


def tells_help(build, tool):
    """Whoever asks a tool how it works gets an answer, and no file."""
    things = {"hear": ["door_creaks"], "picture": ["icon", "chest"]}
    with tempfile.TemporaryDirectory() as folder:
        run = subprocess.run([build / tool, *things.get(tool, []), "--help"], cwd=folder, capture_output=True)
        left = [file.name for file in Path(folder).iterdir()]
    if not run.stdout or left:
        print(f"{tool} --help says {run.stdout} and leaves {left}", flush=True)
    return bool(run.stdout) and not left


def main(build, jobs):
    tools = [source.stem for source in (DOCS.parent / "tools").glob("*.cpp")]
    with ThreadPoolExecutor(jobs) as workers:
        helped = workers.map(lambda tool: tells_help(build, tool), tools)
        return all([*helped, *workers.map(lambda job: works(build, *job), commands())])


if __name__ == "__main__":
    sys.exit(not main(Path(sys.argv[1]).resolve(), int(sys.argv[2])))
