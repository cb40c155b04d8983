"""A database that takes saved scripts as a server would, and refuses what that would refuse.

Written for tests, and on purpose without a look at the code that writes the scripts. It knows only the statements that
they are made of; the texts of stored objects are taken as they are.
"""
import functools
import pathlib
import re
import uuid
from xml.parsers import expat

from scriptreader import NAME, QUALIFIED, ValuesList, batches, bulk_rows, unqualified, unquoted

TOKEN = re.compile(
    r"(?P<space>\s+|--[^\n]*|/\*.*?\*/)|(?P<text>N?'(?:[^']|'')*')|(?P<binary>0x[0-9A-Fa-f]*)"
    rf"|(?P<number>[0-9]+(?:\.[0-9]*)?(?:e[+-]?[0-9]+)?)|(?P<name>{NAME})|(?P<word>[A-Za-z_#@][\w#@$]*)"
    r"|(?P<sign><>|<=|>=|::|.)", re.DOTALL)
CODE_PAGES = {"Cyrillic": "cp1251", "Croatian": "cp1250", "Polish": "cp1250", "Czech": "cp1250", "Greek": "cp1253",
              "Turkish": "cp1254", "Chinese_PRC": "gbk", "UTF8": "utf-8"}
INTEGERS = {"tinyint": (0, 255), "smallint": (-2 ** 15, 2 ** 15 - 1), "int": (-2 ** 31, 2 ** 31 - 1),
            "bigint": (-2 ** 63, 2 ** 63 - 1), "bit": (0, 1)}
MONEY = {"money": 2 ** 63, "smallmoney": 2 ** 31}
PLAIN = {"real", "float", "text", "ntext", "image", "xml", "sql_variant", "uniqueidentifier", "datetime", "timestamp",
         "smalldatetime", "date", "hierarchyid", "geometry", "geography", *INTEGERS, *MONEY}


class Refused(Exception):
    """The server takes no statement of this kind; what follows it in its batch is not run."""


class Quit(Exception):
    """A statement ends the loading program."""


class Cut(Exception):
    """The loading program ends, or loses its server, before the next statement."""


class Ending:
    """What cuts a load short: after so many statements, with this exit code."""

    def __init__(self, after=None, code=0):
        self.left, self.code, self.count = after, code, 0

    def next(self):
        self.count += 1
        if self.left is not None:
            self.left -= 1
            if self.left < 0:
                self.left = None
                raise Cut


class Type:
    def __init__(self, text, types):
        match = re.match(rf"({QUALIFIED}|\w+)(?:\((\w+)(?:,(\d+))?\))?", text)
        self.name, first, second = match.groups()
        if self.name.startswith("["):
            key = unqualified(self.name).lower()
            if key not in types:
                raise Refused(f"2715: no type {key}")
            self.__dict__.update(types[key].__dict__)
            return
        self.length = None if first is None else -1 if first == "max" else int(first)
        self.scale = int(second or 0)
        self.collation = next(iter(re.findall(r"COLLATE (\w+)", text)), "")
        sized = {"char": 8000, "varchar": 8000, "nchar": 4000, "nvarchar": 4000, "binary": 8000, "varbinary": 8000}
        if self.name in sized:
            hasMax = self.name.startswith(("var", "nvar"))
            if self.length is None or not (1 <= self.length <= sized[self.name] or (hasMax and self.length == -1)):
                raise Refused(f"131: length of {text!r}")
        elif self.name in ("decimal", "numeric"):
            if not 1 <= self.length <= 38 or self.scale > self.length:
                raise Refused(f"1002: precision of {text!r}")
        elif self.name in ("time", "datetime2", "datetimeoffset"):
            if not 0 <= (self.length if self.length is not None else 7) <= 7:
                raise Refused(f"1002: scale of {text!r}")
        elif self.name not in PLAIN:
            raise Refused(f"2715: no type {text!r}")

    def bytes(self):
        """Of the part of a row that has a fixed length."""
        sizes = {"char": 1, "binary": 1, "nchar": 2}
        return sizes.get(self.name, 0) * (self.length or 0)

    def check(self, value):
        """Raises when a value can't be stored. Texts are `str`, binary is `bytes`; numbers come as text or float."""
        name = self.name
        if name in ("char", "varchar", "nchar", "nvarchar"):
            size = len(value.encode("utf-16-le", "surrogatepass")) // 2
            if not name.startswith("n"):
                page = next((page for word, page in CODE_PAGES.items() if word in self.collation), "cp1252")
                size = max(len(value.encode(page, "replace")), 0)
            if self.length != -1 and size > self.length:
                raise Refused(f"8152: {size} characters in {name}({self.length})")
        elif name in ("binary", "varbinary"):
            if self.length != -1 and len(value) > self.length:
                raise Refused(f"8152: {len(value)} bytes in {name}({self.length})")
        elif name in INTEGERS:
            if not INTEGERS[name][0] <= int(value) <= INTEGERS[name][1]:
                raise Refused(f"8115: {value} in {name}")
        elif name in MONEY:
            if not -MONEY[name] <= int(value.replace(".", "") if "." in value else value + "0000") < MONEY[name]:
                raise Refused(f"8115: {value} in {name}")
        elif name in ("decimal", "numeric"):
            digits = value.lstrip("-").partition(".")[0].lstrip("0")
            if len(digits) > self.length - self.scale:
                raise Refused(f"8115: {value} in {name}({self.length},{self.scale})")
        elif name in ("datetime", "smalldatetime", "date", "datetime2", "datetimeoffset"):
            self.checkDay(value)
        elif name == "time":
            if not re.match(r"([01]\d|2[0-3]):[0-5]\d:[0-5]\d", value):
                raise Refused(f"241: {value!r} in {name}")
        elif name == "uniqueidentifier":
            uuid.UUID(value)
        elif name == "xml":
            checkXml(value)

    def checkDay(self, value):
        match = re.match(r"(\d{4})-(\d\d)-(\d\d)(?:[T ]([01]\d|2[0-3]):[0-5]\d:[0-5]\d|$)", value)
        years = {"datetime": (1753, 9999), "smalldatetime": (1900, 2079)}.get(self.name, (1, 9999))
        if not match or not years[0] <= int(match[1]) <= years[1] or not 1 <= int(match[2]) <= 12:
            raise Refused(f"241: {value!r} in {self.name}")


def checkXml(text):
    parser = expat.ParserCreate(namespace_separator="|")
    try:
        parser.Parse("<all>".encode() + text.encode("utf-8", "surrogatepass") + b"</all>", True)
    except expat.ExpatError as error:
        raise Refused(f"9400: xml {text[:60]!r}: {error}") from error


class Column:
    def __init__(self, text, table, database):
        self.name = unquoted(re.match(NAME, text)[0])
        text = text[re.match(NAME, text).end():].strip()
        self.isComputed = text.startswith("AS ")
        self.isNullable = " NOT NULL" not in text
        self.isIdentity = " IDENTITY(" in text
        self.isRowGuid = text.endswith(" ROWGUIDCOL")
        self.isSparse = " SPARSE" in text
        self.isSet = " COLUMN_SET " in text
        self.text = text
        self.type = None
        if not self.name or len(self.name.encode("utf-16-le", "surrogatepass")) > 256:
            raise Refused(f"103: name of column {self.name!r}")
        if self.isComputed:
            return
        self.type = Type(text, database.types)
        if self.isIdentity:
            isWhole = self.type.name in INTEGERS and self.type.name != "bit" or self.type.name in ("decimal", "numeric")
            if self.isNullable or not isWhole or self.type.scale or self.isSparse:
                raise Refused(f"8147: identity of {table}.{self.name}")
            for number in re.search(r"IDENTITY\((-?\d+),(-?\d+)\)", text).groups():
                self.type.check(number)
        if self.isRowGuid and self.type.name != "uniqueidentifier":
            raise Refused(f"2739: ROWGUIDCOL of {table}.{self.name}")
        if self.isSparse and (not self.isNullable or self.isIdentity or self.isRowGuid or self.type.name in
                              ("text", "ntext", "image", "timestamp", "geometry", "geography")):
            raise Refused(f"1731: sparse column {table}.{self.name}")


class Table:
    def __init__(self, name, text, database):
        self.name, self.rows = name, 0
        self.sum = 0  # of what is in them, in whatever order they came
        self.columns = [Column(part, name, database) for part in re.split(r",\r\n    (?=\[)", text.strip()[1:-1].strip())
                        if not part.startswith(("PRIMARY", "UNIQUE", "CHECK"))]
        names = [column.name.lower().rstrip() for column in self.columns]
        own = [column for column in self.columns if not column.isComputed]
        for what, isWrong in (("2705: a name twice", len(set(names)) != len(names)),
                              ("1702: too many columns", len(names) > 1024),
                              ("1779: only computed columns", not own),
                              ("2744: two identity columns", sum(column.isIdentity for column in own) > 1),
                              ("8196: two ROWGUIDCOL", sum(column.isRowGuid for column in own) > 1),
                              ("1734: two column sets", sum(column.isSet for column in own) > 1),
                              ("2738: two timestamps", sum(column.type.name == "timestamp" for column in own) > 1),
                              ("1701: rows too long", sum(column.type.bytes() for column in own) > 8053)):
            if isWrong:
                raise Refused(f"{what} in {name}")
        for column in self.columns:
            if column.isComputed:
                self.checkExpression(column, names, database)

    def checkExpression(self, column, names, database):
        for schema, name in re.findall(rf"({NAME})\.({NAME})\(", column.text):
            if unquoted(schema).lower() not in names and f"{unquoted(schema)}.{unquoted(name)}" not in database.objects:
                raise Refused(f"4121: no function {schema}.{name} for {self.name}.{column.name}")
        text = re.sub(rf"N?'(?:[^']|'')*'|{NAME}\.{NAME}\(|{NAME}\(", "", column.text)
        for name in re.findall(NAME, text):
            if unquoted(name).lower().rstrip() not in names and unquoted(name) not in PLAIN and \
                    not re.fullmatch(r"\w*(?:char|binary|decimal|numeric|time\w*|sysname)", unquoted(name)):
                raise Refused(f"207: no column {name} for {self.name}.{column.name}")


class Database:
    """What outlives a session."""

    def __init__(self, codePage=1252, objects=()):
        self.codePage = codePage
        self.steps = None
        self.tables, self.types, self.schemas = {}, {}, {"dbo"}
        self.objects = set(objects)
        self.guarded = set()  # tables with triggers
        self.triggers = {}  # of the database: whether each is awake
        self.fired = []     # (trigger, what was made while it was awake)
        self.properties = set()

    def state(self):
        """All that a transaction can undo."""
        steps = None if self.steps is None else {step: list(entry) for step, entry in self.steps.items()}
        return {"steps": steps, "tables": dict(self.tables), "types": dict(self.types), "schemas": set(self.schemas),
                "objects": set(self.objects), "guarded": set(self.guarded), "triggers": dict(self.triggers),
                "fired": list(self.fired), "properties": set(self.properties)}, \
            {name: (table.rows, table.sum) for name, table in self.tables.items()}

    def restore(self, state):
        self.__dict__.update(state[0])
        for name, (rows, sum) in state[1].items():
            self.tables[name].rows, self.tables[name].sum = rows, sum

    def __eq__(self, other):
        return self.state()[1] == other.state()[1] and \
            all(self.__dict__[name] == other.__dict__[name]
                for name in ("steps", "schemas", "objects", "guarded", "triggers", "fired", "properties")) and \
            self.types.keys() == other.types.keys()

    def add(self, kind, name):
        if name in self.objects:
            raise Refused(f"2714: there is already an object named {name}")
        if max(len(part.encode("utf-16-le", "surrogatepass")) for part in name.split(".", 1)) > 256:
            raise Refused(f"103: the name {name!r} is too long")
        self.objects.add(name)
        self.fired += [(trigger, kind + " " + name) for trigger, isAwake in self.triggers.items() if isAwake]


class Session:
    """One run of the loading program."""

    UNREAD = 156  # a batch with such an error is not run at all, and leaves its transaction open

    def __init__(self, database, folder, refuses=lambda batch: False, ending=None):
        self.database, self.folder, self.refuses, self.ending = database, folder, refuses, ending or Ending()
        self.isSkipping, self.error = False, 0
        self.options = {}
        self.before = None  # of the open transaction
        self.printed, self.refused = [], []

    def load(self, path):
        """The exit code; without "-b", refused statements make no difference."""
        return self.runAll(wholeScript(path))

    def runAll(self, statements, endsAtError=False):
        try:
            for batch in statements:
                self.run(batch)
                if endsAtError and self.refused:
                    return 1
        except Quit as quit:
            self.printed.append(str(quit))
            return 50000
        except Cut:
            return self.ending.code
        finally:
            self.rollBack()
        return 0

    def rollBack(self):
        if self.before is not None:
            self.database.restore(self.before)
            self.before = None

    def run(self, batch):
        try:
            Run(self, batch).batch()
        except Refused as refused:
            self.error = int(str(refused).partition(":")[0])
            self.refused.append((str(refused), batch[:200]))
            if self.options.get("XACT_ABORT") == "ON" and self.error != self.UNREAD:
                self.rollBack()


@functools.cache
def wholeScript(path):
    return list(batches(path))


@functools.cache
def tokensOf(source):
    return [(match.lastgroup, match.group(), match.start(), match.end())
            for match in TOKEN.finditer(source) if match.lastgroup != "space"]


class Run:
    """One batch."""

    # All else is one statement that fills its batch.
    COMPOSED = re.compile(r"(?:IF|DECLARE|SET|EXEC|DELETE|DROP|BULK|DISABLE|ENABLE|CREATE TABLE|CREATE TYPE) ")

    def __init__(self, session, text):
        self.session, self.database = session, session.database
        self.source = re.sub(r"\\\r?\n", "", text)
        # Run from its bytes, a statement has to set this for itself.
        self.source = re.sub(rf"^SET IDENTITY_INSERT {QUALIFIED} ON\r\n(?=INSERT )", "", self.source)
        self.tokens = tokensOf(self.source) if self.COMPOSED.match(self.source) else []
        self.at = 0
        self.variables = {}

    # --- Tokens

    def peek(self, ahead=0):
        return self.tokens[self.at + ahead][1].upper() if self.at + ahead < len(self.tokens) else ""

    def next(self):
        self.at += 1
        return self.tokens[self.at - 1][1]

    def take(self, *expected):
        for one in expected:
            assert self.peek() == one, f"{one} expected, found {self.peek()!r} in {self.source[:300]!r}"
            self.at += 1

    def takes(self, expected):
        if self.peek() == expected:
            self.at += 1
            return True
        return False

    def group(self):
        """The source of what stands in parentheses here, with them."""
        start, depth = self.tokens[self.at][2], 0
        while True:
            sign = self.next()
            depth += (sign == "(") - (sign == ")")
            if depth == 0:
                return self.source[start:self.tokens[self.at - 1][3]]

    # --- Statements

    def batch(self):
        session = self.session
        if "WHILE @step" in self.source:
            self.report()
            return
        if not self.tokens:
            if self.source.strip() and not session.isSkipping:
                session.ending.next()
                self.single(self.source)
                session.error = 0
            return
        while self.at < len(self.tokens):
            self.statement(True)

    def report(self):
        """The only batch with a loop: it is taken for what it should do."""
        self.session.ending.next()
        lost = [(step, entry) for step, entry in sorted(self.database.steps.items()) if not entry[0] or entry[2] > 0]
        for _, (isDone, name, rows) in lost:
            self.session.printed.append(("Not complete: " if isDone else "Not created: ") + name +
                                        (f" ({rows} rows are not loaded)" if rows > 0 else ""))
        if lost:
            raise Quit("Not everything could be loaded.")

    def statement(self, isRun):
        word = self.peek()
        if word == "IF":
            self.next()
            # Both sides are read; only one is run.
            isTrue = self.either(isRun and not self.session.isSkipping)
            if isRun and not self.session.isSkipping:
                self.session.error = 0
            self.statement(isRun and bool(isTrue))
            if self.takes("ELSE"):
                self.statement(isRun and not isTrue)
            return
        if word == "BEGIN" and self.peek(1) != "TRANSACTION":
            self.next()
            while not self.takes("END"):
                self.statement(isRun)
            return
        if word == "SET" and self.peek(1) == "NOEXEC":
            self.at += 2
            isOn = self.next().upper() == "ON"
            if isRun and (not self.session.isSkipping or not isOn):
                self.session.ending.next()
                self.session.isSkipping, self.session.error = isOn, 0
            return
        isRun = isRun and not self.session.isSkipping
        if isRun:
            self.session.ending.next()
        getattr(self, "run" + word.title(), self.runOther)(isRun)
        self.takes(";")
        if isRun:
            self.session.error = 0

    def runOther(self, isRun):
        raise AssertionError(f"unknown statement {self.source[self.tokens[self.at][2]:][:300]!r}")

    def runBegin(self, isRun):
        self.take("BEGIN", "TRANSACTION")
        if isRun:
            assert self.session.before is None, "a transaction within another"
            self.session.before = self.database.state()

    def runCommit(self, isRun):
        self.take("COMMIT", "TRANSACTION")
        if isRun:
            assert self.session.before is not None, "no transaction to commit"
            self.session.before = None

    def runRollback(self, isRun):
        self.take("ROLLBACK", "TRANSACTION")
        if isRun:
            assert self.session.before is not None, "no transaction to roll back"
            self.session.rollBack()

    def runSet(self, isRun):
        self.next()
        if self.peek().startswith("@"):
            variable = self.next()
            self.take("=")
            self.variables[variable] = self.value(isRun)
        elif self.takes("IDENTITY_INSERT"):
            table = self.qualified()
            self.next()
            if isRun:
                self.table(table)
        else:
            option, state = self.next(), self.next()
            if isRun:
                self.session.options[option] = state

    def runDeclare(self, _):
        self.next()
        while True:
            self.next()
            self.next()
            if self.peek() == "(":
                self.group()
            if not self.takes(","):
                return

    def runSelect(self, isRun):
        """Gives values to variables."""
        self.next()
        start, hasRow = self.at, True
        if isRun and "FROM" in [token[1] for token in self.tokens[start:]] and "RecoverySteps" in self.source:
            where = self.source.rindex("[step] = ")
            entry = self.database.steps.get(int(self.source[where + 9:].split()[0]))
            hasRow = entry is not None
            self.variables["[name]"] = entry and entry[1]
        while True:
            variable = self.next()
            self.take("=")
            value = self.value(isRun)
            if hasRow:  # else it stays as it is
                self.variables[variable] = value
            if not self.takes(","):
                break
        if self.takes("FROM"):
            self.qualified()
            self.take("WHERE")
            self.either(False)

    def runPrint(self, isRun):
        self.next()
        text = self.value(isRun)
        if isRun:
            self.session.printed.append(text)

    def runRaiserror(self, isRun):
        self.next()
        arguments = self.group()
        if isRun:
            raise Quit(arguments) if arguments.endswith("127)") else Refused("50000: " + arguments)

    def runExec(self, isRun):
        self.next()
        if self.takes("("):
            statement = self.variables.get(self.next()) or ""
            self.take(")")
            if isRun:
                Run(self.session, statement).batch()
                self.session.isSkipping = False  # what a text sets ends with it
            return
        result = self.next() if self.peek().startswith("@") else ""
        self.takes("=")
        procedure = self.next()
        if procedure == "sp_addextendedproperty":
            name = self.value(isRun)
            self.take(",", "@TITLE", ",", "N'SCHEMA'", ",", "N'DBO'")
            self.variables[result] = "0"
            if isRun:
                self.database.properties.add(name)
            return
        if procedure == "sp_dropextendedproperty":
            self.take("@NAME", "=")
            name = self.value(isRun)
            self.take(",", "@LEVEL0TYPE", "=", "N'SCHEMA'", ",", "@LEVEL0NAME", "=", "N'DBO'")
            if isRun:
                self.database.properties.remove(name)
            return
        assert procedure in ("sp_bindrule", "sp_bindefault"), procedure
        object = self.variables[self.next()]
        self.take(",")
        self.next()
        if isRun and unqualified(object) not in self.database.objects:
            raise Refused(f"15016: no {object}")
        if isRun:
            self.variables[result] = "1" if self.session.refuses(procedure) else "0"

    def runDbcc(self, _):
        self.at += 2
        self.group()
        self.take("WITH", "NO_INFOMSGS")

    def runCreate(self, isRun):
        self.next()
        if self.takes("TABLE"):
            name = self.next() if self.peek().startswith("#") else self.qualified()
            columns = self.group()
            if isRun:
                self.createTable(name, columns)
            return
        self.take("TYPE")
        name = self.qualified()
        if self.takes("AS"):
            self.take("TABLE")
            columns = self.group()
            if isRun:
                self.addType(name, Table(name, columns, self.database))
            return
        self.take("FROM")
        start = self.tokens[self.at][2]
        self.next()
        if self.peek() == "(":
            self.group()
        text = self.source[start:self.tokens[self.at - 1][3]]
        self.takes("NOT")
        self.take("NULL")
        if isRun:
            self.addType(name, Type(text, self.database.types))

    def addType(self, name, type):
        key = unqualified(name)
        if self.session.refuses(self.source):
            raise Refused("50000: not today")
        self.schema(key)
        if key.lower() in self.database.types:
            raise Refused(f"219: the type {key} already exists")
        self.database.types[key.lower()] = type

    def createTable(self, name, columns):
        if name.startswith("#"):
            return
        key = unqualified(name)
        if key == "dbo.RecoverySteps":
            self.database.steps = {}
            return
        if self.session.refuses(self.source):
            raise Refused("50000: not today")
        self.schema(key)
        table = Table(key, columns, self.database)
        self.database.add("table", key)
        self.database.tables[key.lower()] = table

    def runDrop(self, isRun):
        self.next()
        kind, name = self.next(), self.peek()
        name = self.next() if name.startswith("#") else self.qualified()
        if not isRun:
            return
        if kind == "TYPE":
            del self.database.types[unqualified(name).lower()]
        elif "RecoverySteps" in name:
            self.database.steps = None
            self.database.fired += [(trigger, name) for trigger, isAwake in self.database.triggers.items() if isAwake]

    def switch(self, isRun, isAwake):
        self.at += 2
        names = [self.name()]
        while self.takes(","):
            names.append(self.name())
        self.take("ON")
        if not self.takes("DATABASE"):
            self.qualified()
        elif isRun:
            for name in names:
                self.database.triggers[name] = isAwake

    def runEnable(self, isRun):
        self.switch(isRun, True)

    def runDisable(self, isRun):
        self.switch(isRun, False)

    # Only those of the table of steps: statements that bring rows are the only ones in their batches.

    def runInsert(self, isRun):
        start = self.tokens[self.at][2]
        self.next()
        self.take("INTO")
        self.qualified()
        self.take("VALUES", "(")
        values = [self.value(True)]
        while self.takes(","):
            values.append(self.value(True))
        self.take(")")
        if isRun:
            if self.session.refuses(self.source[start:]):
                raise Refused("9002: the log is full")
            if int(values[0]) in self.database.steps:
                raise Refused(f"2627: step {values[0]} is there already")
            self.database.steps[int(values[0])] = [int(values[1]), values[2], int(values[3])]

    def runDelete(self, isRun):
        self.next()
        self.take("FROM")
        self.qualified()
        self.take("WHERE", "[STEP]")
        first = last = int(self.value(True)) if self.next() == "=" else int(self.value(True))
        if self.takes("AND"):
            last = int(self.value(True))
        for step in range(first, last + 1) if isRun else ():
            self.database.steps.pop(step, None)

    def runUpdate(self, isRun):
        self.next()
        self.qualified()
        self.take("SET")
        place = {"[isDone]": 0, "[lostRows]": 2}[self.next()]
        self.take("=")
        value = int(self.value(True))
        if self.takes("-"):
            table = re.search(QUALIFIED, self.group())[0]
            value -= self.table(table).rows if isRun else 0
        self.take("WHERE", "[STEP]", "=")
        step = int(self.value(True))
        if isRun and step in self.database.steps:
            self.database.steps[step][place] = value

    def runBulk(self, isRun):
        statement = self.source[self.tokens[self.at][2]:]
        match = re.fullmatch(rf"BULK INSERT (?P<table>{QUALIFIED}) FROM '(?P<file>.*)\.dat' WITH \(FORMATFILE = "
                             rf"'(?P=file)\.fmt'(?:, KEEPIDENTITY)?, KEEPNULLS, MAXERRORS = 1000000, TABLOCK\)", statement)
        self.at = len(self.tokens)
        if not isRun:
            return
        file = pathlib.PureWindowsPath(match["file"].replace("''", "'")).name
        if self.session.refuses(statement):
            raise Refused("4860: the file can't be opened")
        table = self.table(match["table"])
        places = [int(line.split("\t")[5]) for line in
                  (self.session.folder / f"{file}.fmt").read_text().splitlines()[2:]]
        self.addRows(table, [table.columns[place - 1] for place in places],
                     lambda: bulk_rows(self.session.folder, file), self.session.folder / file)

    # --- Whole batches that are one statement

    def single(self, text):
        if refusal := self.session.refuses(text):
            raise Refused(f"{50000 if refusal is True else refusal}: not today")
        match = re.match(rf"INSERT INTO ({QUALIFIED}) \(((?:{NAME}(?:,\s+)?)+)\)(\s+VALUES\s+|\s+SELECT )", text)
        if match:
            self.insertRows(match, text)
            return
        match = re.match(rf"ALTER TABLE ({QUALIFIED})", text)
        if match:
            self.table(match[1])
            return
        match = re.match(r"(?:\s|--[^\n]*\n|/\*.*?\*/)*CREATE\s+(?:OR\s+ALTER\s+)?(\w+)\s+"
                         rf"((?:{NAME}|\"[^\"]*\"|[\w#$@]+)(?:\s*\.\s*(?:{NAME}|[\w#$@]+))?)", text, re.DOTALL | re.IGNORECASE)
        if not match:
            return
        kind = match[1].lower()
        parts = [part.strip().strip('[]"') for part in match[2].split(".")]
        if kind == "schema":
            self.database.schemas.add(parts[-1])
        elif kind == "trigger" and re.search(r"\bON\s+DATABASE\b", text, re.IGNORECASE):
            self.database.add(kind, parts[-1])
            self.database.triggers[parts[-1]] = True
        elif kind == "trigger":
            table = re.search(r"\bON\s+((?:\[[^]]*\]|\w+)(?:\s*\.\s*(?:\[[^]]*\]|\w+))?)", text[match.end():], re.IGNORECASE)
            name = [part.strip().strip("[]") for part in table[1].split(".")]
            self.database.guarded.add(".".join(name if len(name) > 1 else ["dbo", *name]).lower())
            self.database.add(kind, ".".join(parts if len(parts) > 1 else ["dbo", *parts]))
        else:
            self.database.add(kind, ".".join(parts if len(parts) > 1 else ["dbo", *parts]))

    def insertRows(self, match, text):
        table = self.table(match[1])
        byName = {column.name: column for column in table.columns}
        names = [unquoted(name) for name in re.findall(NAME, match[2])]
        if missing := [name for name in names if name not in byName]:
            raise Refused(f"207: no column {missing}")
        if "SELECT" in match[3]:  # a row with a large value
            table.rows += 1
            table.sum += hash(text)
            return
        self.addRows(table, [byName[name] for name in names], lambda: Values(text, match.end()).rows(), text, 1000)

    checked = {}  # by what holds the rows, since the same ones are loaded again and again

    def addRows(self, table, columns, rows, source, most=None):
        key = (source, *(column.text for column in columns))
        if key not in self.checked:
            self.checked[key] = self.check(table, columns, rows())
        count, sum = self.checked[key]
        if most and count > most:
            raise Refused("10738: too many rows")
        table.rows += count
        table.sum += sum

    def check(self, table, columns, rows):
        """How many rows there are, and the sum of what is in them."""
        count = sum = 0
        for row in rows:
            count += 1
            sum += hash(repr([None if value is ANY else value for value in row]))
            if len(row) != len(columns):
                raise Refused(f"110: {len(row)} values for {len(columns)} columns of {table.name}")
            for column, value in zip(columns, row):
                if column.isComputed or column.type.name == "timestamp":
                    raise Refused(f"271: column {column.name} takes no value")
                if value is None:
                    if not column.isNullable:
                        raise Refused(f"515: NULL in {table.name}.{column.name}")
                elif value is not ANY:
                    try:
                        column.type.check(value)
                    except (ValueError, AttributeError, TypeError) as error:
                        raise Refused(f"245: {value!r} in {table.name}.{column.name}: {error}") from error
        return count, sum

    # --- Names and values

    def schema(self, key):
        if key.partition(".")[0] not in self.database.schemas and \
                not any(key.startswith(schema + ".") for schema in self.database.schemas):
            raise Refused(f"2760: no schema for {key}")

    def table(self, name):
        key = unqualified(name).lower()
        if key not in self.database.tables:
            raise Refused(f"208: no table {name}")
        return self.database.tables[key]

    def name(self):
        return unquoted(self.next())

    def qualified(self):
        name = self.next()
        while self.takes("."):
            name += "." + self.next()
        return name

    def either(self, isRun):
        result = self.both(isRun)
        while self.takes("OR"):
            result = self.both(isRun and not result) or result
        return result

    def both(self, isRun):
        result = self.condition(isRun)
        while self.takes("AND"):
            result = self.condition(isRun and result) and result
        return result

    def condition(self, isRun):
        if self.takes("NOT"):
            return not self.condition(isRun)
        if self.takes("EXISTS"):
            text = self.group()
            return isRun and self.exists(text)
        left = self.value(isRun)
        if self.takes("IS"):
            isNot = self.takes("NOT")
            self.take("NULL")
            return (left is None) != isNot
        sign = self.next()
        right = self.value(isRun)
        if not isRun:
            return False
        return {"=": left == right, "<>": left != right, "<": float(left) < float(right) if sign == "<" else 0,
                ">": float(left) > float(right) if sign == ">" else 0}[sign]

    def exists(self, text):
        loaded = re.fullmatch(r"\(SELECT \* FROM sys\.extended_properties WHERE \[name\] = N'(.*)'\)", text)
        if loaded:
            return loaded[1] in self.database.properties
        steps = re.fullmatch(r"\(SELECT \* FROM \[dbo\]\.\[RecoverySteps\] WHERE \[step\] = (-?\d+)( AND \[isDone\] = 1)?\)",
                             text)
        if steps:
            if self.database.steps is None:
                raise Refused("208: no table of steps")
            entry = self.database.steps.get(int(steps[1]))
            return entry is not None and (entry[0] == 1 or not steps[2])
        owner = re.fullmatch(r"\(SELECT \* FROM \[dbo\]\.\[RecoverySteps\] WHERE \[step\] = -2 AND \[name\] = N'(.*)'\)", text)
        if owner:
            return self.database.steps.get(-2, [0, ""])[1] == owner[1].replace("''", "'")
        if "sys.objects" in text or "sys.types" in text:
            return bool(self.database.objects if "objects" in text else self.database.types)
        if "sys.triggers" in text:
            if stored := re.search("0x([0-9A-F]+)", text):  # letters that don't survive as text
                text = bytes.fromhex(stored[1]).decode("utf-16-le", "surrogatepass")
            return unqualified(re.search(QUALIFIED, text)[0]).lower() in self.database.guarded
        if "RecoverySteps" in text:
            assert "([isDone] = 0 OR [lostRows] > 0)" in text, text
            return any(not isDone or lost > 0 for isDone, _, lost in self.database.steps.values())
        return self.table(re.search(QUALIFIED, text)[0]).rows != 0

    def value(self, isRun):
        result = self.operand(isRun)
        while self.takes("+"):
            other = self.operand(isRun)
            result = (result or "") + (other or "")
        return result

    def operand(self, isRun):
        kind, text = self.tokens[self.at][:2]
        self.at += 1
        if kind == "text":
            return text[text.index("'") + 1:-1].replace("''", "'")
        if kind == "number":
            return text
        if text == "-":
            return "-" + self.next()
        if text == "@@TRANCOUNT":
            return str(int(self.session.before is not None))
        if text == "@@LANGUAGE":
            return "Deutsch"  # the login's
        if text == "@@ERROR":
            return str(self.session.error)
        if text.startswith(("@", "[")):
            return self.variables.get(text)
        return self.call(text, isRun)

    def call(self, function, isRun):
        if function == "CONVERT":
            self.take("(")
            self.next()
            if self.peek() == "(":
                self.group()
            self.take(",")
            isBinary = self.tokens[self.at][0] == "binary"
            value = bytes.fromhex(self.next()[2:]).decode("utf-16-le", "surrogatepass") if isBinary else self.value(isRun)
            self.take(")")
            return value
        self.take("(")
        arguments = []
        while not self.takes(")"):
            arguments.append(self.value(isRun))
            self.takes(",")
        if function == "OBJECT_ID":
            name = arguments[0]
            isThere = self.database.steps is not None if "RecoverySteps" in name else False
            return "1" if isThere else None
        if function == "TYPE_ID":
            return "1" if unqualified(arguments[0]).lower() in self.database.types else None
        if function == "SCHEMA_ID":
            return "1" if arguments[0] in self.database.schemas else None
        if function == "REPLACE":
            return arguments[0].replace(arguments[1], arguments[2]) if arguments[0] else ""
        return {"COLLATIONPROPERTY": str(self.database.codePage), "DATABASEPROPERTYEX": "", "DB_NAME": "",
                "IDENT_CURRENT": "1"}[function]


ANY = object()  # a value of a type that runs code


class Values(ValuesList):
    """The expressions, each with what the server checks in it."""

    TOKEN = re.compile(rf"\s*(?:(?P<text>N?'(?:[^']|'')*')|(?P<binary>0x[0-9A-F]*)"
                       rf"|(?P<number>-?[0-9][0-9.]*(?:e[+-]?[0-9]+)?)|(?P<word>\w+)|(?P<sign>::|.))", re.DOTALL)

    def __init__(self, text, start):
        super().__init__(self.TOKEN.finditer(text, start))

    def take(self, value):
        if self.value.upper() != value:
            raise Refused(f"102: {value} expected, found {self.value[:60]!r}")
        self.next()

    def expression(self):
        kind, value = self.kind, self.value
        self.next()
        if kind == "text":
            return value[value.index("'") + 1:-1].replace("''", "'")
        if kind == "binary":
            return bytes.fromhex(value[2:])
        if kind == "number":
            return value
        if value == "NULL":
            return None
        if value in ("CAST", "CONVERT"):
            return self.conversion(value)
        if value in ("geometry", "geography"):
            while self.value != ")":
                self.next()
            self.next()
            return ANY
        raise Refused(f"102: {value[:60]!r}")

    def collation(self):
        if self.value != "COLLATE":
            return ""
        self.next()
        name = self.value
        self.next()
        return " COLLATE " + name

    def type(self):
        text = self.value
        self.next()
        if self.value == "(":
            while self.value != ")":
                text += self.value
                self.next()
            text += ")"
            self.next()
        return text

    def conversion(self, function):
        self.take("(")
        if function == "CONVERT":
            type = self.type()
            self.take(",")
            value = self.expression()
            while self.value != ")":
                self.next()
            self.next()
            return value.decode("utf-16-le", "surrogatepass") if isinstance(value, bytes) else value
        value = self.expression()
        collation = self.collation()
        self.take("AS")
        type = self.type()
        self.take(")")
        collation = self.collation() or collation
        if type != "sql_variant":
            target = Type(type + collation, {})
            if target.name in ("hierarchyid", "geometry", "geography"):
                return ANY
            if value is not None and value is not ANY:
                target.check(value)
            return ANY if target.name in ("binary", "varbinary") else value
        return ANY


def load(database, folder, refuses=lambda batch: False, isResumed=False):
    """Runs commit.bat. Answers its sessions, the last one that of its result, and whether it came to that."""
    run = CommitBatch(database, folder, refuses)
    run.run(["/bulk"] * isResumed + ["SERVER", "DATABASE"])
    return run.sessions, run.scripts[-1] == "Result.sql"


class CommitBatch:
    """Runs commit.bat as the command interpreter does, with a loading program of our own."""

    def __init__(self, database, folder, refuses=lambda batch: False, ending=None):
        self.database, self.folder, self.refuses, self.ending = database, folder, refuses, ending or Ending()
        self.sessions, self.scripts = [], []  # of the scripts
        self.shown = []

    def run(self, arguments):
        """Answers the exit code."""
        lines = (self.folder / "commit.bat").read_text(encoding="utf-8").splitlines()
        labels = {line[1:].lower(): at for at, line in enumerate(lines) if line.startswith(":")}
        self.arguments, self.variables, self.code, at = arguments, {}, 0, 0
        while at < len(lines):
            command = self.ofIf(self.expanded(lines[at]))
            at += 1
            word, _, rest = command.partition(" ")
            if word == "goto":
                at = labels[rest.lower()]
            elif word == "exit":
                return int(rest.split()[-1])
            elif word == "echo":
                self.shown.append(rest)
            elif word == "shift":
                self.arguments = self.arguments[1:]
            elif word == "set":
                name, value = re.fullmatch(r'"?(\w+)=(.*?)"?', rest).groups()
                self.variables[name] = value
            elif word == "osql":
                self.code = self.osql(rest)
            else:
                assert word in ("@echo", "rem", "setlocal", "pushd", "popd", "pause", "") or word[0] == ":", command
        return self.code

    def expanded(self, line):
        line = line.replace("%~dp0", "C:\\it's\\")
        line = re.sub(r"%~(\d)", lambda match: (self.arguments + [""] * 9)[int(match[1]) - 1], line)
        value = lambda name: str(self.code) if name == "errorlevel" else self.variables.get(name, "")
        return re.sub(r"%(\w+)(?::([^=%]*)=([^%]*))?%", lambda match: value(match[1]).replace(match[2], match[3])
                      if match[2] else value(match[1]), line)

    def ofIf(self, line):
        """What is left of the line when its conditions are true."""
        while match := re.match(r'if (/i )?(not )?(?:defined (\w+)|errorlevel (\d+)|(".*?"|\S+)==(".*?"|\S+)) (.*)', line):
            ignoresCase, isNot, name, code, left, right, line = match.groups()
            isTrue = bool(self.variables.get(name)) if name else self.code >= int(code) if code else \
                left.lower() == right.lower() if ignoresCase else left == right
            if isTrue == bool(isNot):
                return ""
        return line

    def osql(self, options):
        session = Session(self.database, self.folder, self.refuses, self.ending)
        script = re.search(r' -i "([^"]+)"', options)
        if script:
            self.sessions.append(session)
            self.scripts.append(script[1])
            return session.load(self.folder / script[1])
        assert " -b " in options, options
        return session.runAll([re.search(r' -Q "(.*)"', options)[1]], endsAtError=True)
