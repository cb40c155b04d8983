"""Finds names of anonymous namespaces that two files of a folder share: check_names.py ROOT

The release build joins a folder's files of uilib/ into one, where such names meet. Who builds file by file never sees it.
"""

import collections
import pathlib
import re
import sys

TYPE = r"(?:class|struct|enum|enum class) (\w+)"
FUNCTION = r"[\w:<>,*& ]+[ *&](\w+\(.*)"
VALUE = r"[\w:<>,*& ]+[ *&](\w+)(?:\[.*\])* ?[={;]"
DEFINITION = re.compile(f"(?!using |namespace )(?:{TYPE}|{FUNCTION}|{VALUE})")
PARAMETER = re.compile(r"(?<=[\w>&*]) ?\b\w+(?= = |[,)])")


def names(text):
    """Line and name of each definition; functions have their parameters' types, as they may be overloaded."""
    is_anonymous = False
    for number, line in enumerate(text.splitlines(), 1):
        if line == "namespace {":
            is_anonymous = True
        elif line.startswith("}  // namespace"):
            is_anonymous = False
        elif is_anonymous and re.match(r"\w", line):
            if match := DEFINITION.match(line):
                yield number, match[1] or PARAMETER.sub("", match[2] or "") or match[3]


def faults(root):
    places = collections.defaultdict(dict)
    for file in sorted((root / "uilib").rglob("*.cpp")):
        for number, name in names(file.read_text(encoding="utf-8")):
            places[file.parent, name].setdefault(file.relative_to(root).as_posix(), number)
    for (_, name), files in places.items():
        (first, _), *others = files.items()
        for file, number in others:
            yield f"{file}:{number}: {first} has {name}, too"


if __name__ == "__main__":
    sys.exit("\n".join(faults(pathlib.Path(sys.argv[1]))) or None)
