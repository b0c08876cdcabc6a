#!/usr/bin/env python3
"""Cuts the letters that the game needs out of Noto Sans CJK: 16 MB instead of 305.

    packaging/fonts.py FOLDER

Four fonts in both weights, with what the texts of content/ use and the more common half of the
language's own character set, for what servers may say. engine/ui/Letters.cpp reads them.
"""
import pathlib
import subprocess
import sys

NOTO = "/usr/share/fonts/opentype/noto/NotoSansCJK-{}.ttc"
# In the order of Noto's files: name, character set, last row of its common letters
REGIONS = [("jp", "euc_jp", 0xCF), ("kr", "euc_kr", 0xC8), ("sc", "gb2312", 0xD7), ("tc", "big5", 0xC6)]
CONTENT = pathlib.Path(__file__).parent.parent / "content"


def common(charset, last):
    pairs = (bytes([row, cell]) for row in range(0xA1, last + 1) for cell in range(0x40, 0xFF))
    return {letter for pair in pairs for letter in pair.decode(charset, "ignore")}


def main(folder):
    folder.mkdir(parents=True, exist_ok=True)
    used = set(map(chr, range(0x20, 0x180)))  # Latin
    for file in CONTENT.rglob("*.*"):
        if file.suffix in (".xml", ".json"):
            used |= set(file.read_text("utf-8"))
    for place, (region, charset, last) in enumerate(REGIONS):
        letters = ",".join(f"{ord(letter):x}" for letter in sorted(used | common(charset, last)))
        for weight in ("Black", "Bold"):
            subprocess.run(
                ["hb-subset", f"--face-index={place}", "--unicodes-file=-", "--no-hinting",
                 "--layout-features=ccmp,liga,clig,calt,rlig,locl,kern,mark,mkmk,ljmo,vjmo,tjmo",
                 "--drop-tables=vhea,vmtx,VORG,BASE",
                 f"--output-file={folder}/NotoSansCJK{region}-{weight}.otf", NOTO.format(weight)],
                input=letters, text=True, check=True)


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1]))
