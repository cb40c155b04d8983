"""Reads a folder of saved scripts back into tables, rows, keys and texts.

Written for tests, and on purpose without a look at the code that writes the scripts: it knows only what the server and
its loading program make of such files.
"""
import datetime
import pathlib
import re
import struct
import uuid

GO = re.compile(r"[ \t]*GO[ \t]*\d*[ \t]*", re.IGNORECASE)
NAME = r"\[(?:[^\]]|\]\])*\]"
QUALIFIED = rf"{NAME}\.{NAME}"
TOKEN = re.compile(
    rf"\s*(?:(?P<text>N'(?:[^']|'')*')|(?P<plain>'(?:[^']|'')*')|(?P<binary>0x[0-9A-F]*)"
    rf"|(?P<number>-?[0-9][0-9.]*(?:e[+-]?[0-9]+)?)|(?P<name>{NAME})|(?P<word>[A-Za-z_#@][\w#@]*)|(?P<sign>.))",
    re.DOTALL)


def unquoted(name):
    return name[1:-1].replace("]]", "]")


def unqualified(name):
    parts = re.findall(NAME, name)
    return ".".join(unquoted(part) for part in parts)


def batches(path):
    """What the loading program sends: whole batches, and the text between them as it is."""
    raw = path.read_bytes()
    assert raw[:2] == b"\xff\xfe", f"{path.name}: no byte-order mark"
    text = raw[2:].decode("utf-16-le", "surrogatepass")
    lines = []
    for line in text.split("\r\n"):
        if GO.fullmatch(line):
            yield "\r\n".join(lines)
            lines = []
        else:
            # A command of the loading program at the start of a line would end it in the middle of a batch.
            assert not re.match(r"\s*(?:!!|:|(?:exit|quit|reset|ed)\b)", line, re.IGNORECASE), f"{path.name}: {line!r}"
            assert all(len(part) <= 1000 for part in line.split("\n")), f"{path.name}: too long: {line[:60]!r}"
            lines.append(line)
    assert lines in ([], [""]), f"{path.name}: does not end with a whole batch"


class ValuesList:
    """Goes through the rows of a VALUES list. What derives from it reads the expressions, and says what is wrong."""

    def __init__(self, tokens):
        self.tokens = tokens
        self.next()

    def next(self):
        match = next(self.tokens, None)
        self.kind, self.value = (match.lastgroup, match.group(match.lastgroup)) if match else ("end", "")

    def rows(self):
        while True:
            self.take("(")
            row = [self.expression()]
            while self.value == ",":
                self.next()
                row.append(self.expression())
            self.take(")")
            yield row
            if self.kind == "end" or (self.kind == "sign" and not self.value.strip()):
                return
            self.take(",")


class Values(ValuesList):
    """The expressions as they stand there."""

    def __init__(self, text, start):
        # The server takes a backslash at the end of a line away, together with the line break.
        super().__init__(TOKEN.finditer(re.sub(r"\\\r?\n", "", text[start:])))

    def take(self, value):
        assert self.value.upper() == value.upper(), f"{value} expected, found {self.value[:60]!r}"
        self.next()

    def expression(self):
        kind, value = self.kind, self.value
        self.next()
        if kind == "text":
            return value[2:-1].replace("''", "'")
        if kind == "plain":
            return value[1:-1].replace("''", "'")
        if kind == "binary":
            return bytes.fromhex(value[2:])
        if kind == "number":
            return float(value) if "e" in value else value
        if kind == "word" and value == "NULL":
            return None
        if kind == "word" and value in ("CONVERT", "CAST"):
            return self.conversion(value)
        raise AssertionError(f"unknown expression at {value[:60]!r}")

    def conversion(self, function):
        self.take("(")
        if function == "CAST":
            result = self.expression()
            while self.value != ")":
                self.skip()
        else:
            isText = self.value == "nvarchar"
            while self.value != ",":
                self.skip()
            self.next()
            result = self.expression()
            if isText and isinstance(result, bytes):
                result = result.decode("utf-16-le", "surrogatepass")
            while self.value != ")":
                self.skip()
        self.take(")")
        return result

    def skip(self):
        isGroup = self.value == "("
        self.next()
        if isGroup:
            while self.value != ")":
                self.skip()
            self.next()


def bulk_rows(folder, name):
    """The rows of a bulk file, by its format file."""
    lines = (folder / f"{name}.fmt").read_text().splitlines()
    assert lines[0] == "9.0" and int(lines[1]) == len(lines) - 2
    fields = [line.split("\t") for line in lines[2:]]
    data = (folder / f"{name}.dat").read_bytes()
    at = 0
    while at < len(data):
        row = []
        for _, kind, prefix, _, terminator, *_ in fields:
            size = int(prefix)
            length = int.from_bytes(data[at:at + size], "little")
            at += size
            if length == (1 << 8 * size) - 1:
                row.append(None)
                continue
            row.append(native(kind, data[at:at + length]))
            at += length
        yield row
    assert at == len(data)


def native(kind, data):
    numbers = {"SQLTINYINT": "<B", "SQLSMALLINT": "<h", "SQLINT": "<i", "SQLBIGINT": "<q", "SQLBIT": "<B"}
    if kind in numbers:
        return str(struct.unpack(numbers[kind], data)[0])
    if kind in ("SQLFLT4", "SQLFLT8"):
        return struct.unpack("<f" if kind == "SQLFLT4" else "<d", data)[0]
    if kind == "SQLNCHAR":
        return data.decode("utf-16-le", "surrogatepass")
    if kind == "SQLBINARY":
        return data
    if kind == "SQLMONEY":
        high, low = struct.unpack("<iI", data)
        number = (high << 32) + low
        return f"{'-' if number < 0 else ''}{abs(number) // 10000}.{abs(number) % 10000:04}"
    if kind == "SQLMONEY4":
        number = struct.unpack("<i", data)[0]
        return f"{'-' if number < 0 else ''}{abs(number) // 10000}.{abs(number) % 10000:04}"
    if kind == "SQLUNIQUEID":
        return str(uuid.UUID(bytes_le=data)).upper()
    if kind == "SQLDATETIM4":
        days, minutes = struct.unpack("<HH", data)
        return (datetime.datetime(1900, 1, 1) + datetime.timedelta(days=days, minutes=minutes)).isoformat()
    if kind == "SQLDATETIME":
        days, ticks = struct.unpack("<iI", data)
        day = datetime.date(1900, 1, 1) + datetime.timedelta(days=days)
        seconds, rest = divmod(ticks, 300)
        return f"{day}T{seconds // 3600:02}:{seconds // 60 % 60:02}:{seconds % 60:02}.{(rest * 10 + 1) // 3:03}"
    raise AssertionError(f"unknown type of field {kind}")


class Recovered:
    """What a database holds after the batches that were run."""

    def __init__(self, folder=None):
        self.folder = folder  # of bulk files
        self.types, self.tables, self.modules = {}, {}, []
        self.keys, self.checks, self.defaults = [], [], []
        self.statements = []  # all but the stored texts

    def run(self, batch):
        wrapped = re.fullmatch(r"DECLARE @statement nvarchar\(max\);\r\nSET @statement = CONVERT\(nvarchar\(max\),"
                               r"\s*0x([0-9A-F]*)\);\r\nEXEC \(@statement\);", batch.replace("\\\r\n", ""))
        if wrapped:
            batch = bytes.fromhex(wrapped[1]).decode("utf-16-le", "surrogatepass")
        for pattern, action in (
                (rf"INSERT INTO (?P<table>{QUALIFIED}) \((?P<columns>(?:{NAME}(?:,\s+)?)+)\) VALUES\r\n", self.insert),
                (rf"CREATE TABLE (?P<table>{QUALIFIED}) \(\r\n(?P<columns>.*)\r\n\)$", self.create_table),
                (rf"CREATE TYPE (?P<type>{QUALIFIED}) FROM (?P<base>.*?) (?P<null>NOT NULL|NULL)$", self.create_type),
                (rf"ALTER TABLE (?P<table>{QUALIFIED}) ADD CONSTRAINT (?P<name>{NAME}) (?P<kind>PRIMARY KEY|UNIQUE) "
                 rf"(?P<clustered>CLUSTERED|NONCLUSTERED) \((?P<columns>.*)\)$", self.add_key),
                (rf"ALTER TABLE (?P<table>{QUALIFIED}) WITH (?:NOCHECK|CHECK) ADD CONSTRAINT (?P<name>{NAME}) CHECK "
                 rf"(?P<text>.*)$", self.add_check),
                (rf"ALTER TABLE (?P<table>{QUALIFIED}) ADD CONSTRAINT (?P<name>{NAME}) DEFAULT (?P<text>.*) FOR "
                 rf"(?P<column>{NAME})$", self.add_default),
                (r"DECLARE @load nvarchar\(max\)\r\nSELECT @load = ", self.load_bulk),
                (r"SET |IF |DECLARE @|ALTER TABLE \S+ NOCHECK|DISABLE TRIGGER|ENABLE TRIGGER|CREATE TYPE |DROP TABLE "
                 r"|/\* [^\r]* \*/$",
                 lambda match, text: None)):
            match = re.match(pattern, batch, re.DOTALL)
            if match:
                self.statements.append(batch)
                action(match, batch)
                return
        self.modules.append(batch)

    def create_type(self, match, _):
        self.types[unqualified(match["type"])] = match["base"]

    def create_table(self, match, _):
        columns = []
        for line in re.split(r",\r\n    (?=\[)", match["columns"][4:]):
            name = re.match(NAME, line)[0]
            columns.append({"name": unquoted(name), "declaration": line[len(name) + 1:]})
        self.tables[unqualified(match["table"])] = {"columns": columns, "rows": []}

    def insert(self, match, batch):
        names = [unquoted(name) for name in re.findall(NAME, match["columns"])]
        rows = list(Values(batch, match.end()).rows())
        assert len(rows) <= 1000 and all(len(row) == len(names) for row in rows)
        self.tables[unqualified(match["table"])]["rows"] += [dict(zip(names, row)) for row in rows]

    def load_bulk(self, _, batch):
        text = batch.replace("REPLACE([name], N'''', N'''''')", "")
        statement = "".join(part.replace("''", "'") for part in re.findall(r"N'((?:[^']|'')*)'", text))
        self.statements.append(statement)
        match = re.fullmatch(rf"IF NOT EXISTS \(SELECT \* FROM (?P<table>{QUALIFIED})\) BULK INSERT (?P=table) "
                             r"FROM '(?P<file>Bulk\d+)\.dat' WITH \(FORMATFILE = "
                             rf"'(?P=file)\.fmt'(?:, KEEPIDENTITY)?, KEEPNULLS, MAXERRORS = 1000000, TABLOCK\)", statement)
        table = self.tables[unqualified(match["table"])]
        places = [int(line.split("\t")[5]) for line in
                  (self.folder / f"{match['file']}.fmt").read_text().splitlines()[2:]]
        names = [table["columns"][place - 1]["name"] for place in places]
        table["rows"] += [dict(zip(names, row)) for row in bulk_rows(self.folder, match["file"])]

    def add_key(self, match, _):
        self.keys.append({"name": unquoted(match["name"]), "table": unqualified(match["table"]),
                          "clustered": match["clustered"] == "CLUSTERED",
                          "kind": "primary" if match["kind"] == "PRIMARY KEY" else "unique",
                          "columns": [unquoted(name) for name in re.findall(NAME, match["columns"])]})

    def add_check(self, match, _):
        self.checks.append({"name": unquoted(match["name"]), "table": unqualified(match["table"]),
                            "text": match["text"]})

    def add_default(self, match, _):
        self.defaults.append({"name": unquoted(match["name"]), "table": unqualified(match["table"]),
                              "column": unquoted(match["column"]), "text": match["text"]})


class Scripts(Recovered):
    """Everything that a folder of scripts brings back."""

    def __init__(self, folder):
        super().__init__(pathlib.Path(folder))
        commands = (self.folder / "commit.bat").read_text()
        for name in re.findall(r'-i "([^"]+)"', commands):
            for batch in batches(self.folder / name):
                self.run(batch)
        unfinished = [path.name for path in self.folder.iterdir() if path.suffix == ".unfinished"]
        assert not unfinished, unfinished
