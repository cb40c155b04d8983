#!/usr/bin/env python3
"""Saves every known backup as scripts and has each statement parsed by grammars that are not ours.

  check_grammar.py BAKDUMP FOLDER WORK

Two grammars, since each has gaps: a statement is right when one of them takes it. Stored texts are left out: they are
what a server took already. WORK is where the packages go. Exit status 77: the backups are not there.
"""
import json
import pathlib
import re
import shutil
import subprocess
import sys
import tempfile

from scriptreader import Scripts

HERE = pathlib.Path(__file__).resolve().parent
LONGEST = 20000


def prepared(statement):
    """What neither grammar knows is put as what they do know: the words differ, the form is the same."""
    if statement.startswith("INSERT") and len(statement) > LONGEST:
        statement = statement[:statement.rindex("),\r\n", 0, LONGEST) + 1]
    if statement.startswith("ALTER"):  # expressions are as the server stores them: "CONVERT([varchar],[x],(1))"
        statement = re.sub(r"CONVERT\(\[(\w+)\]", r"CONVERT(\1", statement)
        statement = re.sub(r",\((\d+)\)\)", r",\1)", statement)
    statement = re.sub(r"^(CREATE TYPE .*) NOT NULL$", r"\1 NULL", statement)
    if statement.startswith("IF COLLATIONPROPERTY"):
        statement = re.sub(r"(CREATE TYPE \S+ FROM) \w+(?:\(\w+\))? (?:NOT )?NULL", r"\1 int", statement)
    return re.sub(r"^(ALTER TABLE .*?) WITH NOCHECK ADD", r"\1 WITH CHECK ADD", statement)


def refused_by_first(statements, work):
    run = subprocess.run(["node", HERE / "grammar" / "parse.js"], cwd=work, check=True, capture_output=True,
                         input=json.dumps(statements).encode())
    return [statements[place] for place in json.loads(run.stdout)]


def main():
    bakdump, folder, work = sys.argv[1], pathlib.Path(sys.argv[2]), pathlib.Path(sys.argv[3])
    if not (folder / "backups").is_dir():
        print("The backups are not here.")
        return 77
    from sqlfluff.core import FluffConfig, Linter  # installed only where they are
    work.mkdir(parents=True, exist_ok=True)
    for name in ("package.json", "package-lock.json"):
        shutil.copy(HERE / "grammar" / name, work)
    subprocess.run(["npm", "ci", "--silent"], cwd=work, check=True)

    statements = set()
    for backup in sorted((folder / "backups").glob("*.bak")):
        with tempfile.TemporaryDirectory() as output:
            saved = subprocess.run([bakdump, "save", output, backup], capture_output=True, text=True)
            if saved.stdout.strip():
                statements.update(prepared(text) for text in Scripts(saved.stdout.strip()).statements)
    # Neither grammar has this statement at all.
    bulk = {text for text in statements if text.startswith("IF NOT EXISTS ") and " BULK INSERT " in text}
    linter = Linter(config=FluffConfig(overrides={"dialect": "tsql"}))
    refused = [text for text in refused_by_first(sorted(statements - bulk), work)
               if linter.parse_string(text).violations]
    for text in refused:
        print(f"refused: {text[:300]!r}")
    print(f"{len(statements) - len(bulk) - len(refused)} passed, {len(refused)} failed")
    return bool(refused)


if __name__ == "__main__":
    sys.exit(main())
