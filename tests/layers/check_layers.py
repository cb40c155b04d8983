"""Holds every #include of the product against uilib/layers.txt: check_layers.py ROOT

The linker can't do it: an include of a header without code, or one that is inherited, links.
"""

import pathlib
import re
import sys

INCLUDE = re.compile(r'\s*#\s*include\s*([<"])(.+?)[>"]')
TOOLKIT = re.compile(r"Q[A-Zt]|qpa/")
LOOK = "uilib/themes/VisualManager.h"


def read_table(text):
    """Each row's folder with the set of rows that it may include."""
    allowed = {}
    for line in text.splitlines():
        row, _, names = line.partition("#")[0].partition(":")
        if row.strip():
            allowed[row] = {row}
            for name in names.split():
                earlier = allowed[name.rstrip("+")]
                allowed[row] |= earlier if name.endswith("+") else {name}
    return allowed


def row_of(path, table):
    return max((row for row in table if path.startswith(row + "/")), key=len, default=None)


def objection(path, bracket, included, table):
    """Why the file must not include that, or None."""
    if bracket == "<" and TOOLKIT.match(included):
        is_inside = path.startswith("platform/desktop/qt/")
        is_source = path.startswith("platform/desktop/") and path.endswith(".cpp")
        return None if is_inside or is_source else "only the sources of platform/desktop name Qt"
    row, other = row_of(path, table), row_of(included, table)
    if bracket == "<" and other is None:
        return None
    if other is None or ".." in included:
        return "includes are written from the root and stay inside the product"
    if other not in table[row]:
        return f"{row} may not include {other}"
    if included.startswith("platform/desktop/qt/") and row != "platform/desktop":
        return "platform/desktop/qt is for platform/desktop alone"
    if included == LOOK and path.endswith(".h") and row != "uilib/themes/looks":
        return "no header but a look's includes the look"
    return None


def faults(root):
    table = read_table((root / "uilib/layers.txt").read_text())
    for top in sorted({row.split("/")[0] for row in table}):
        for file in sorted(file for file in (root / top).rglob("*") if file.suffix in (".h", ".cpp")):
            path = file.relative_to(root).as_posix()
            if row_of(path, table) is None:
                yield f"{path}:1: its folder has no row"
                continue
            for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
                match = INCLUDE.match(line)
                why = match and objection(path, match[1], match[2], table)
                if why:
                    yield f"{path}:{number}: {match[2]}: {why}"


if __name__ == "__main__":
    sys.exit("\n".join(faults(pathlib.Path(sys.argv[1]))) or None)
