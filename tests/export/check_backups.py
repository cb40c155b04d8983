#!/usr/bin/env python3
"""Saves backups as scripts, reads the scripts back and compares them with what is known to be in the backups.

  check_backups.py BAKDUMP FOLDER           known ones; exit status 77 when they are not there
  check_backups.py BAKDUMP --made BAKMAKE   made ones of several versions, compared with what the engine reads
"""
import hashlib
import json
import pathlib
import re
import struct
import subprocess
import sys
import tempfile

from scriptreader import Scripts

SIZES = {"tinyint": (1, 3, 0), "smallint": (2, 5, 0), "int": (4, 10, 0), "bigint": (8, 19, 0), "bit": (1, 1, 0),
         "money": (8, 19, 4), "smallmoney": (4, 10, 4), "real": (4, 24, 0), "float": (8, 53, 0),
         "datetime": (8, 23, 3), "smalldatetime": (4, 16, 0), "date": (3, 10, 0), "datetime2": (8, 27, 7),
         "time": (5, 16, 7), "datetimeoffset": (10, 34, 7), "timestamp": (8, 0, 0), "sql_variant": (8016, 0, 0),
         "uniqueidentifier": (16, 0, 0), "text": (16, 0, 0),
         "ntext": (16, 0, 0), "image": (16, 0, 0), "xml": (-1, 0, 0)}
CLR_TYPES = ("hierarchyid", "geometry", "geography")


def column(entry, types):
    """A column as the known contents have it."""
    declaration = entry["declaration"]
    if declaration.startswith("AS "):
        return {"name": entry["name"], "computed": re.sub(r" PERSISTED.*", "", declaration[3:])}
    found = {"name": entry["name"], "nullable": " NOT NULL" not in declaration,
             "identity": " IDENTITY(" in declaration}
    alias = re.match(r"\[(.*?)\]\.\[(.*?)\]", declaration)
    if alias:
        found["alias"] = f"{alias[1]}.{alias[2]}"
        declaration = types[found["alias"]]
    name, arguments = re.match(r"(\w+)(?:\(([^)]*)\))?", declaration).groups()
    found["type"] = "clr" if name in CLR_TYPES else name
    if name in ("decimal", "numeric"):
        found["precision"], found["scale"] = (int(number) for number in arguments.split(","))
    elif name in SIZES:
        found["length"], found["precision"], found["scale"] = SIZES[name]
    elif name not in CLR_TYPES:
        length = -1 if arguments == "max" else int(arguments)
        found["length"] = length * 2 if name in ("nchar", "nvarchar") and length > 0 else length
    return found


def canonical(value, kind):
    if value is None:
        return "\\N"
    if isinstance(value, bytes):
        return "0x" + value.hex().upper()
    if isinstance(value, float):
        # A server rounds what a script has for a real.
        return "%.9g" % struct.unpack("f", struct.pack("f", value)) if kind == "real" else "%.17g" % value
    if kind in ("datetime", "smalldatetime", "datetime2", "datetimeoffset"):
        value = re.sub(r"(?<=\d)([+-]\d\d:\d\d)$", r" \1", value.replace("T", " "))
    return value.replace("\\", "\\\\").replace("\t", "\\t").replace("\n", "\\n").replace("\r", "\\r")


def checksum(texts):
    return hashlib.sha256(b"".join(texts)).hexdigest()


class Comparison:
    def __init__(self, bakdump, backup, known, scripts):
        self.bakdump, self.backup, self.known, self.scripts = bakdump, backup, known, scripts
        self.differences = []

    def expect(self, what, found, expected):
        if found != expected:
            self.differences.append(f"{what}: {str(found)[:150]!r}, expected {str(expected)[:150]!r}")

    def run(self):
        tables = {table["name"]: table for table in self.known["tables"] if not table["name"].endswith(".dtproperties")}
        self.expect("tables", sorted(self.scripts.tables), sorted(tables))
        for name in tables.keys() & self.scripts.tables.keys():
            self.table(name, tables[name], self.scripts.tables[name])
        for kind in ("keys", "checks", "defaults"):
            order = lambda entry: (entry["table"], entry["name"])
            expected = [entry for entry in self.known[kind] if entry["table"] in tables]
            self.expect(kind, sorted(getattr(self.scripts, kind), key=order), sorted(expected, key=order))
        self.modules()
        return self.differences

    def table(self, name, expected, found):
        columns = [column(entry, self.scripts.types) for entry in found["columns"]]
        self.expect(f"{name}: names of columns", [one["name"] for one in columns],
                    [one["name"] for one in expected["columns"]])
        for one, other in zip(columns, expected["columns"]):
            self.expect(f"{name}.{one['name']}", one, {key: value for key, value in other.items() if key in one})
        rows = found["rows"]
        self.expect(f"{name}: number of rows", len(rows), expected["rows"])
        stored = [other for other in expected["columns"] if "computed" not in other]
        # Row versions can't be written; the server makes new ones. The old ones come from the reader of backups, so
        # that the checksum still covers everything else.
        versions = [one["name"] for one in stored if one["type"] == "timestamp"]
        if versions and rows:
            output = subprocess.run([self.bakdump, "rows", self.backup, "-t", name], capture_output=True, check=True)
            for row, line in zip(rows, output.stdout.splitlines()):
                row.update({version: json.loads(line)[version] for version in versions})
        lines = sorted("\t".join(canonical(row[one["name"]], one["type"]) for one in stored)
                       .encode("utf-8", "surrogatepass") + b"\n" for row in rows)
        self.expect(f"{name}: checksum of the rows", checksum(lines), expected["sha256"])

    def modules(self):
        known = {entry["sha256"]: entry["name"] for entries in self.known["objects"].values() for entry in entries}
        for text in self.scripts.modules:
            for candidate in self.candidates(text):
                if known.pop(checksum([candidate.encode("utf-8", "surrogatepass")]), None):
                    break
            else:
                self.differences.append(f"unknown text {text[:100]!r}")
        # Views that a server of 2000 makes in each database itself.
        self.expect("texts not found", sorted(set(known.values()) - {"dbo.sysconstraints", "dbo.syssegments"}), [])

    def candidates(self, text):
        """The text, and what it may have been before its object was renamed."""
        yield text
        match = re.search(r"\[dbo\]\.\[(\w+)\]", text)
        if match:
            for length in range(len(match[1]), 0, -1):
                name = match[1][:length]
                for form in (name, f"[{name}]", f"dbo.{name}", f"[dbo].[{name}]"):
                    yield text[:match.start()] + form + text[match.end():]


def check(bakdump, backup, known, name):
    """True when the scripts give everything back."""
    with tempfile.TemporaryDirectory() as output:
        saved = subprocess.run([bakdump, "save", output, backup], capture_output=True, text=True)
        scripts = Scripts(saved.stdout.strip())
        differences = saved.stderr.splitlines() + Comparison(bakdump, backup, known, scripts).run()
    print(f"{name}: {'as known' if not differences else 'differs'}, {len(scripts.statements)} statements")
    for line in differences[:10]:
        print(f"    {line}")
    return not differences


def known_backups(bakdump, folder):
    for file in sorted((folder / "expected").glob("*.json")):
        document = json.loads(file.read_text(encoding="utf-8"))
        known = document.get("databases", [{"refused": True}])[-1]
        if "refused" not in document and "refused" not in known:
            yield check(bakdump, folder / "backups" / document["files"][0], known, file.stem)


def made_backups(bakdump, bakmake):
    with tempfile.TemporaryDirectory() as folder:
        for version in (539, 611, 904):
            backup = pathlib.Path(folder) / f"shop-{version}.bak"
            subprocess.run([bakmake, "shop", backup, "--version", str(version)], check=True)
            output = subprocess.run([bakdump, "expect", backup], capture_output=True, check=True).stdout
            yield check(bakdump, backup, json.loads(output)["databases"][-1], backup.stem)


def main():
    if sys.argv[2] == "--made":
        results = list(made_backups(sys.argv[1], sys.argv[3]))
    elif pathlib.Path(sys.argv[2], "expected").is_dir():
        folder = pathlib.Path(sys.argv[2])
        results = [*known_backups(sys.argv[1], folder), *known_backups(sys.argv[1], folder / "pending")]
    else:
        print("The backups are not here.")
        return 77
    print(f"{results.count(True)} passed, {results.count(False)} failed")
    return not all(results) or not results


if __name__ == "__main__":
    sys.exit(main())
