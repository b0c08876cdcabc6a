#!/usr/bin/env python3
"""Brings every XML file of content/ and of the tests into one shape, so that a change is a few lines:
one element a line, its attributes wrapped at 120 characters.

    tools/format_content.py            # writes
    tools/format_content.py --check    # only names the files that are not in shape

Comments, the order of attributes, single empty lines and texts in elements stay. The table of
texts has a shape of its own: tools/tables/texts.py.
"""
import re
import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
FOLDERS = ["content", "tests/fixtures"]
OTHERS = {"文本表.xml"}
WIDTH = 120
TOKEN = re.compile(r"""<!--.*?-->|<\?.*?\?>|<(?:[^<>"']|"[^"]*"|'[^']*')*>|[^<]+""", re.DOTALL)
ATTRIBUTE = re.compile(r"""[^\s=]+\s*=\s*(?:"[^"]*"|'[^']*')""")


def tag_lines(tag, indent):
    """An opening tag with its attributes, in as few lines as its width allows."""
    name = re.match(r"<[^\s/>]+", tag)[0]
    end = "/>" if tag.endswith("/>") else ">"
    words = [re.sub(r"\s*=\s*", "=", a, count=1) for a in ATTRIBUTE.findall(tag[len(name):])]
    lines = [indent + name]
    for i, word in enumerate(words):
        last = len(end) if i == len(words) - 1 else 0
        if i > 0 and len(lines[-1]) + 1 + len(word) + last > WIDTH:
            lines.append(indent + "    " + word)
        else:
            lines[-1] += " " + word
    lines[-1] += end
    return lines


def moved(text, by):
    """The further lines of a comment or text keep their place under the first one."""
    first, *others = text.split("\n")
    return [first] + [(" " * (len(l) - len(l.lstrip()) + by) + l.lstrip()).rstrip() for l in others]


def formatted(text):
    tokens = [(t.start(), t[0]) for t in TOKEN.finditer(text)]
    if "".join(t for _, t in tokens) != text:
        raise ValueError("this is no XML")
    lines, depth, breaks, i = [], 0, 0, 0
    is_first = True  # below its parent
    while i < len(tokens):
        start, token = tokens[i]
        i += 1
        if not token.strip():
            breaks = token.count("\n")
            continue
        closes = token.startswith("</")
        depth -= closes
        indent = "  " * depth
        if breaks > 1 and not is_first and not closes:
            lines.append("")
        if token.startswith("<!--"):
            column = start - (text.rfind("\n", 0, start) + 1)
            if breaks == 0 and lines:  # it belongs to what stands before it
                first, *others = moved(token, len(lines[-1]) + 1 - column)
                lines[-1] += " " + first
            else:
                first, *others = moved(token, len(indent) - column)
                lines.append(indent + first)
            lines += others
        elif closes or token.startswith("<?"):
            lines.append(indent + token)
        elif not token.startswith("<"):
            raise ValueError(f"a text between elements: {token.strip()[:40]}")
        else:
            following = tokens[i][1] if i < len(tokens) else ""
            after = tokens[i + 1][1] if i + 1 < len(tokens) else ""
            opens = not token.endswith("/>")
            if opens and following.strip() and not following.startswith("<"):
                if not after.startswith("</"):
                    raise ValueError(f"an element within a text: {following.strip()[:40]}")
                *head, last = tag_lines(token, indent)
                column = tokens[i][0] - (text.rfind("\n", 0, tokens[i][0]) + 1)
                first, *others = moved(following + after, len(last) - column)
                lines += head + [last + first] + others
                i += 2
                opens = False
            elif opens and (following if following.strip() else after).startswith("</"):
                lines += tag_lines(token[:-1] + "/>", indent)
                i += 1 if following.strip() else 2
                opens = False
            else:
                lines += tag_lines(token, indent)
            depth += opens
            is_first, breaks = opens, 0
            continue
        is_first, breaks = False, 0
    return "\n".join(lines) + "\n"


def main():
    if "--help" in sys.argv:
        return print(__doc__)
    check = "--check" in sys.argv
    wrong = 0
    for path in sorted(p for folder in FOLDERS for p in (ROOT / folder).rglob("*.xml") if p.name not in OTHERS):
        old = path.read_text(encoding="utf-8")
        try:
            new = formatted(old)
        except ValueError as error:
            print(f"{path.relative_to(ROOT)}: {error}")
            wrong += 1
            continue
        if new == old:
            continue
        if check:
            print(f"{path.relative_to(ROOT)} is not in shape: run tools/format_content.py")
            wrong += 1
        else:
            path.write_text(new, encoding="utf-8")
    return wrong > 0


if __name__ == "__main__":
    sys.exit(main())
