"""Reads an exported grid with other people's parsers, and prints its cells in hexadecimal, a row on each line."""

import csv
import sys

import html5lib

kind, path = sys.argv[1:]
with open(path, encoding="utf-8", newline="") as file:
    if kind == "csv":
        rows = list(csv.reader(file, delimiter=";", strict=True))
    else:
        page = html5lib.parse(file.read(), namespaceHTMLElements=False)
        rows = [["".join(cell.itertext()) for cell in row] for row in page.iter("tr")]
for row in rows:
    print("".join(cell.encode().hex() + "," for cell in row))
