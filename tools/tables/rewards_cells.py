"""Cells, round numbers and files: what the table scripts for rewards share."""
import json
from pathlib import Path

FOLDER = Path(__file__).resolve().parents[2] / "content" / "Json"


def cell(*items):
    """cell((1, 500), (2, 10)) is "1|500;2|10"."""
    return ";".join("|".join(str(part) for part in item) for item in items)


def neat(number):
    """A number that reads well on a button: two digits that count."""
    return max(1, int(round(number, min(0, 2 - len(str(int(number)))))))


def write(name, rows):
    """One row a line, so that a changed curve shows as changed rows."""
    lines = ",\n".join(json.dumps(row, ensure_ascii=False) for row in rows)
    (FOLDER / f"{name}.json").write_text(f'{{"{name}": [\n{lines}\n]}}\n', encoding="utf-8")
    return len(rows)


def read(name):
    """The rows of a table that another script wrote."""
    return json.loads((FOLDER / f"{name}.json").read_text(encoding="utf-8"))[name]
