"""Cells, round numbers and files: what all scripts for tables share."""
import json
import re
import sys
from pathlib import Path

PROJECT = Path(__file__).resolve().parents[2]
FOLDER, DOCS = PROJECT / "content" / "Json", PROJECT / "docs"

# Loot, crates and tasks are drawn by a rule that gives the first entry of a list one more than its weight and the last one
# less: with a weight of 1 it would never come. So a percent is written as 100.
FINE = 100

if "--help" in sys.argv:  # of the script that reads this
    print(sys.modules["__main__"].__doc__)
    sys.exit()


def cell(*items):
    """cell((1, 500), (2, 10)) is "1|500;2|10"."""
    return ";".join("|".join(str(part) for part in item) for item in items)


def neat(number):
    """A number that reads well on a button: two digits that count."""
    return max(1, int(round(number, min(0, 2 - len(str(int(number)))))))


def text_of(name, rows):
    """One row a line, so that a changed curve shows as changed rows."""
    lines = ",\n".join(json.dumps(row, ensure_ascii=False) for row in rows)
    return f'{{"{name}": [\n{lines}\n]}}\n'


def with_figures(page, figures):
    """The text of a page with its tables as they are now. Each follows a line "<!-- NAME: written by ... -->"."""
    text = page.read_text(encoding="utf-8")
    for name, make in figures.items():
        head, *rows = ("| " + " | ".join(map(str, row)) + " |\n" for row in make())
        table = "".join((head, "|" + "---|" * (head.count("|") - 1) + "\n", *rows))
        text, found = re.subn(rf"(<!-- {name}: .*\n)(\|.*\n)*", lambda match: match[1] + table, text)
        if found != 1:
            sys.exit(f"{page.name} has {found} places for the table '{name}'")
    return text


def write_all(tables, page, figures):
    """Writes each table from its curves, and the figures of a page of docs/. With --check it only names those that differ."""
    stale = []

    def write(path, text):
        if "--check" not in sys.argv:
            path.write_text(text, encoding="utf-8")
        elif path.read_text(encoding="utf-8") != text:
            stale.append(path.name)

    for name, make in tables.items():
        write(FOLDER / f"{name}.json", text_of(name, make()))
    write(DOCS / page, with_figures(DOCS / page, figures))
    if stale:
        sys.exit(f"{', '.join(stale)}: not what the curves give. Change the curves, then run {sys.argv[0]}")


def read(name):
    """The rows of a table that another script wrote."""
    return json.loads((FOLDER / f"{name}.json").read_text(encoding="utf-8"))[name]
