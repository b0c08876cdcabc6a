"""Cells, round numbers and files: what all scripts for tables share."""
import json
import sys
from pathlib import Path

FOLDER = Path(__file__).resolve().parents[2] / "content" / "Json"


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


def write_all(tables):
    """Writes each table from its curves. With --check it only names those that differ from them."""
    stale = []
    for name, make in tables.items():
        rows, path = make(), FOLDER / f"{name}.json"
        if "--check" not in sys.argv:
            path.write_text(text_of(name, rows), encoding="utf-8")
            print(f"{name}: {len(rows)} rows")
        elif path.read_text(encoding="utf-8") != text_of(name, rows):
            stale.append(name)
    if stale:
        sys.exit(f"{', '.join(stale)}: not what the curves give. Change the curves, then run {sys.argv[0]}")


def read(name):
    """The rows of a table that another script wrote."""
    return json.loads((FOLDER / f"{name}.json").read_text(encoding="utf-8"))[name]
