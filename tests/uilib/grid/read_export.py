"""Reads an exported grid with other people's parsers, and prints its cells in hexadecimal, a row on each line."""

import csv
import re
import sys

import html5lib


def shown(cell):
    """As a page shows it: blanks beside each other are one, and those at the ends are none."""
    text = "".join(cell.itertext())
    return text if cell.find("pre") is not None else re.sub(" +", " ", text).strip(" ")


kind, path = sys.argv[1:]
with open(path, encoding="utf-8", newline="") as file:
    if kind == "csv":
        rows = list(csv.reader(file, delimiter=";", strict=True))
    else:
        page = html5lib.parse(file.read(), namespaceHTMLElements=False)
        rows = [[shown(cell) for cell in row] for row in page.iter("tr")]
for row in rows:
    print("".join(cell.encode().hex() + "," for cell in row))
