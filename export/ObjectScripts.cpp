/*
 * Builds the SQL batches that create the schemas, types, tables, constraints and modules of a
 * catalogue again. object() picks the builder by the object's type; tables get their columns
 * first, while keys, checks and defaults follow as ALTER TABLE statements that need the table to
 * exist. Stored texts of modules are kept, except for names that no longer fit the catalogue. What
 * can't be built doesn't stop anything: the Script gets a comment in place of the statement, and a
 * problem to report. lastIdentity() stands apart from table(), since its batch looks at the rows
 * that are already loaded.
 */
#include "export/ObjectScripts.h"

#include <algorithm>
#include <limits>

#include "engine/values/CodePage.h"
#include "engine/values/NumberText.h"
#include "engine/values/ValueText.h"
#include "export/Expression.h"
#include "export/SqlText.h"

namespace exporting {

using engine::Column;
using engine::Object;
using engine::ObjectType;
using engine::TypeId;

namespace {

// Ids are looked up, not used as positions. The result points into the vector and is null where
// the id is lost, which callers take as a reason to leave the statement out.
const Column* findColumn(const std::vector<Column>& columns, std::int32_t id) {
    const auto found = std::ranges::find(columns, id, &Column::id);
    return found == columns.end() ? nullptr : &*found;
}

std::u16string comment(std::u16string_view text) {
    return u"/* " + inOneLine(text) + u" */";
}

/// Nothing is created; the script says why, and so does the log.
void leaveOut(Script& script, std::u16string_view name, std::u16string why) {
    script.isLeftOut = true;
    script.batches.push_back(comment(std::u16string(name) + u": " + why));
    // The reason is moved only here, because the comment above still reads it.
    script.problems.push_back(std::move(why));
}

/// Where the name is lost, the server makes one.
std::u16string constraintName(const Object& object) {
    return object.name.empty() ? u"" : u" CONSTRAINT " + quotedName(object.name);
}

std::u16string listInLines(const std::vector<std::u16string>& parts) {
    std::u16string text = u"(";
    // The first part is told by its address, not by its text, so that two equal parts still get a
    // comma between them.
    for (const std::u16string& part : parts) {
        (text += &part == &parts.front() ? u"\r\n    " : u",\r\n    ") += part;
    }
    return text + u"\r\n)";
}

bool isKnownType(TypeId id) {
    return !engine::typeName(id).empty() && id != TypeId::TableType && id != TypeId::Clr;
}

/// Every text column names its collation. Without, it would get that of the database which it is loaded into, and lose
/// the characters which that doesn't have.
std::u16string collateClause(const engine::ColumnType& type, Script& script) {
    // Collation number 0 counts as none: the column is then written without a clause.
    if (!isText(type.id) || type.collation.number == 0) {
        return {};
    }
    std::string name = type.collation.name();
    const bool isGuess = engine::isCodedText(type.id) && !type.collation.isAlphabetKnown();
    if (name.empty() || isGuess) {
        name = name.empty() ? type.collation.standIn() : name;
        script.notes.push_back(u"Collation " + decimal(type.collation.number) +
                               u" has no known name. Its columns get " + engine::toUtf16(name) +
                               (isGuess
                                    ? u". Which characters they had is not known: letters beyond ASCII may be wrong."
                                    : u", which has the same characters but may sort and compare otherwise."));
    }
    return u" COLLATE " + engine::toUtf16(name);
}

constexpr std::int32_t longest = 8000;  // bytes that a column has room for, unless it takes any value

/// The same texts in a type that needs no code page.
engine::ColumnType inUnicode(engine::ColumnType type) {
    if (type.id == TypeId::Text) {
        type.id = TypeId::NText;
    } else if (engine::isCodedText(type.id)) {
        // The type is chosen before the length changes, since the test reads the old one. Lengths
        // are in bytes and double: char of 10 becomes nchar of 20 bytes, written as nchar(10).
        // Char of 5000 would need 10000 bytes, more than the limit, and so becomes nvarchar(max),
        // which is length -1.
        type.id = type.id == TypeId::Char && 2 * type.length <= longest ? TypeId::NChar : TypeId::NVarChar;
        type.length = type.length == -1 || 2 * type.length > longest ? -1 : 2 * type.length;
    }
    return type;
}

// Both ends belong to the range. A signed 128-bit number reaches about 1.7e38, enough for 38
// nines.
struct Range {
    __int128 smallest;
    __int128 largest;
};

/// The numbers that such an identity column takes.
Range rangeOf(const engine::ColumnType& type) {
    const auto of = [](auto number) {
        using Limits = std::numeric_limits<decltype(number)>;
        return Range{Limits::min(), Limits::max()};
    };
    switch (type.id) {
        case TypeId::TinyInt:
            return of(std::uint8_t{});
        case TypeId::SmallInt:
            return of(std::int16_t{});
        case TypeId::Int:
            return of(std::int32_t{});
        case TypeId::BigInt:
            return of(std::int64_t{});
        default: {
            // A precision of 0 is taken as the greatest one, which gives the widest range. With
            // precision 5 the range is -99999 to 99999.
            const int precision = type.precision != 0 ? type.precision : engine::maxDecimalPrecision;
            const auto power = static_cast<__int128>(engine::powerOfTen(precision));
            return {1 - power, power - 1};
        }
    }
}

/// What comes behind the last number, or that one itself where the type has no more. These are whole numbers of up to
/// 38 digits, two of which may be too much for a sum.
std::u16string nextNumber(const engine::Identity& identity, const engine::ColumnType& type) {
    // Expects decimal digits behind an optional minus sign, and checks nothing else. An empty text
    // would count as 0, but lastIdentity() passes over columns whose last number is empty.
    const auto valueOf = [](std::string_view text) {
        __int128 value = 0;
        for (const char digit : text.substr(text.starts_with('-'))) {
            value = 10 * value + (digit - '0');
        }
        return text.starts_with('-') ? -value : value;
    };
    const __int128 last = valueOf(identity.last);
    const __int128 step = valueOf(identity.increment);
    const Range range = rangeOf(type);
    // The step is taken from the limit instead of added to the number, so that nothing overflows
    // before the test. For a tinyint with step 10, 240 is within 255 - 10 and is followed by 250;
    // 250 is not, and stays as it is.
    const bool hasNext = step < 0 ? last >= range.smallest - step : last <= range.largest - step;
    const __int128 sum = hasNext ? last + step : last;
    // Has room for 38 digits and a sign.
    char text[48];
    const char* const end =
        engine::writeDecimal(text, sum < 0, static_cast<unsigned __int128>(sum < 0 ? -sum : sum), 0);
    return engine::toUtf16(std::string_view(text, end));
}

void appendShown(std::u16string& out, std::u16string_view text) {
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == u'\r' || text[i] == u'\n') {
            // A lone carriage return or line feed becomes a whole line break. Where the text
            // already has a whole one, its second unit is skipped below, or it would count as
            // another break.
            out += lineBreak;
            i += text.substr(i).starts_with(lineBreak);
        } else {
            out += text[i];
        }
    }
}

/// Whether a stored text begins as one of such an object does. Then its batch can do nothing but create it.
bool createsKindOf(const ModuleHeader& header, const Object& object) {
    // Procedures and replication filters may be written with either word. A type that has no entry
    // here matches no text, so appendModuleText() leaves its text out.
    static constexpr std::pair<ObjectType, std::u16string_view> words[] = {
        {ObjectType::View, u"VIEW"},
        {ObjectType::Procedure, u"PROC"},
        {ObjectType::Procedure, u"PROCEDURE"},
        {ObjectType::ReplicationFilter, u"PROC"},
        {ObjectType::ReplicationFilter, u"PROCEDURE"},
        {ObjectType::ScalarFunction, u"FUNCTION"},
        {ObjectType::InlineFunction, u"FUNCTION"},
        {ObjectType::TableFunction, u"FUNCTION"},
        {ObjectType::Trigger, u"TRIGGER"},
        {ObjectType::Default, u"DEFAULT"},
        {ObjectType::Rule, u"RULE"}};
    return std::ranges::any_of(
        words, [&](const auto& word) { return object.type == word.first && isSameWord(header.kind, word.second); });
}

/// Damage may leave a length that no server takes. Such a column gets room for any value.
engine::ColumnType withPossibleLength(engine::ColumnType type) {
    constexpr std::pair<TypeId, TypeId> kinds[] = {
        {TypeId::Char, TypeId::VarChar}, {TypeId::NChar, TypeId::NVarChar}, {TypeId::Binary, TypeId::VarBinary}};
    for (const auto& [fixed, variable] : kinds) {
        const std::int32_t shortest = fixed == TypeId::NChar ? 2 : 1;
        // Length -1, for any size, is possible only for the variable kind. A char of length 0,
        // 9000 or -1 therefore becomes varchar(max), while varchar with -1 stays. One character of
        // nchar takes two bytes, hence the other lower limit.
        const bool isPossible =
            (type.length >= shortest && type.length <= longest) || (type.length == -1 && type.id == variable);
        if ((type.id == fixed || type.id == variable) && !isPossible) {
            type.id = variable;
            type.length = -1;
        }
    }
    return type;
}

}  // namespace

void appendType(std::u16string& out, const engine::ColumnType& stated) {
    // Everything below uses the corrected type, so that the name and the length in brackets fit
    // each other even when damage has changed the kind from char to varchar.
    const engine::ColumnType type = withPossibleLength(stated);
    appendAscii(out, engine::typeName(type.id));
    switch (type.id) {
        case TypeId::Char:
        case TypeId::VarChar:
        case TypeId::Binary:
        case TypeId::VarBinary:
            appendAscii(out, type.length == -1 ? "(max)" : "(" + std::to_string(type.length) + ")");
            break;
        case TypeId::NChar:
        case TypeId::NVarChar:
            // The length is in bytes but is declared in characters of two bytes: 20 is written as
            // (10).
            appendAscii(out, type.length == -1 ? "(max)" : "(" + std::to_string(type.length / 2) + ")");
            break;
        case TypeId::Decimal:
        case TypeId::Numeric:
            appendAscii(out, "(" + std::to_string(type.precision) + "," + std::to_string(type.scale) + ")");
            break;
        case TypeId::Time:
        case TypeId::DateTime2:
        case TypeId::DateTimeOffset:
            appendAscii(out, "(" + std::to_string(type.scale) + ")");
            break;
        default:
            break;
    }
}

// The names and the lookups are built from catalogue_, so the class must declare it before them:
// members are initialised in the order of their declaration, whatever the order here.
ObjectScripts::ObjectScripts(const engine::Database& database, ScriptOptions options)
    : database_(database),
      catalogue_(database.catalogue()),
      names_(catalogue_),
      keys_(catalogue_.keys),
      checks_(catalogue_.checks),
      defaults_(catalogue_.defaults),
      options_(options) {}

// Asks names_ and not the object, so that a table whose name is lost has the same made-up name in
// each statement that mentions it.
std::u16string ObjectScripts::quotedName(const Object& object) const {
    return exporting::quotedName(catalogue_.schemaName(object.schema), names_.name(object));
}

Script ObjectScripts::schema(engine::SchemaId schema) const {
    const std::u16string_view name = catalogue_.schemaName(schema);
    // Every database has this schema from the start, so there is nothing to create.
    if (name == u"dbo") {
        return {};
    }
    // A statement that creates a schema must be the first of its batch. EXEC takes texts and variables, but none of the
    // functions that some texts need.
    Script script;
    // The name is quoted twice: as an identifier inside the CREATE statement, and then the whole
    // statement as a text for the variable. The test lets the batch run where the schema is
    // already there.
    script.batches.push_back(u"IF SCHEMA_ID(" + quotedText(name) +
                             u") IS NULL\r\nBEGIN\r\n    DECLARE @create nvarchar(max)\r\n    SET @create = " +
                             quotedText(u"CREATE SCHEMA " + exporting::quotedName(name)) +
                             u"\r\n    EXEC (@create)\r\nEND");
    return script;
}

Script ObjectScripts::userType(const engine::UserType& type) const {
    // Only table types have columns of their own in the catalogue; other user types go on below as
    // another name for a built-in type.
    if (!catalogue_.columnsOf(type.table).empty()) {
        return tableType(type);
    }
    Script script;
    const std::u16string name = exporting::quotedName(catalogue_.schemaName(type.schema), type.name);
    if (!isKnownType(type.type.id)) {
        leaveOut(script, name, u"The definition of this type can't be recovered.");
        return script;
    }
    std::u16string text = u"CREATE TYPE " + name + u" FROM ";
    appendType(text, type.type);
    text += type.isNullable ? u" NULL" : u" NOT NULL";
    script.batches.push_back(std::move(text));
    // Must come after the batch above, because the batch that this may add drops the type and
    // creates it anew.
    keepCharacters(type, name, script);
    return script;
}

/// The server allows no collation on a user data type: its columns get that of the database. Where this turns out to
/// have other characters, the type becomes one of Unicode, while nothing uses it yet.
void ObjectScripts::keepCharacters(const engine::UserType& type, std::u16string_view name, Script& script) const {
    if (!engine::isCodedText(type.type.id)) {
        return;
    }
    std::u16string present;
    appendType(present, inUnicode(type.type));
    // The check runs on the server, as only there the collation of the target database is known.
    // If its code page is another one, a varchar(20) type is replaced by nvarchar(20). A type that
    // is not text in a code page never gets here.
    script.batches.push_back(
        u"IF COLLATIONPROPERTY(CONVERT(nvarchar(128), DATABASEPROPERTYEX(DB_NAME(), 'Collation')), 'CodePage') <> " +
        decimal(type.type.codePage) + u"\r\nBEGIN\r\n    PRINT " +
        quotedText(std::u16string(name) + u" becomes " + present + u", so that it keeps its characters.") +
        u"\r\n    DROP TYPE " + std::u16string(name) + u"\r\n    CREATE TYPE " + std::u16string(name) + u" FROM " +
        present + (type.isNullable ? u" NULL" : u" NOT NULL") + u"\r\nEND");
}

void ObjectScripts::noteCollation(const engine::UserType& type, Script& script) const {
    constexpr std::uint16_t usualCodePage = 1252;
    // Calling this has a second effect: for a collation without a known name it adds a note of its
    // own to the script.
    const std::u16string collate = engine::isCodedText(type.type.id) ? collateClause(type.type, script) : u"";
    // The usual code page together with a collation that ends in _CI_AS is passed over in silence;
    // either one being different brings the note.
    if (!collate.empty() && (type.type.codePage != usualCodePage || !collate.ends_with(u"_CI_AS"))) {
        std::u16string former;
        std::u16string present;
        appendType(former, type.type);
        appendType(present, inUnicode(type.type));
        script.notes.push_back(u"Columns of type " + type.name + u" were " + former + collate +
                               u", but can only have the collation of the database which they are loaded into. Where "
                               u"that has other characters, the type becomes " +
                               present + u'.');
    }
}

/// Such a type can't be altered, and its keys and constraints have no names: all stands in one statement.
Script ObjectScripts::tableType(const engine::UserType& type) const {
    Script script;
    // Catches what expression() reports. In the real script that would set isLeftOut and add a
    // comment batch, although the type is still created without the lost part. Only whether any
    // problem came in matters here, so a lost key adds an empty one.
    Script leftOut;
    const auto expressionOf = [&](const engine::Constraint& constraint) {
        const Object* const object = catalogue_.find(constraint.id);
        // Column ids are unique only within a table, so a default with a matching column id may
        // belong to another one. The table is compared before its text is read, and foreign
        // entries give an empty text without a problem.
        return object != nullptr && constraint.table == type.table ? expression(*object, leftOut) : u"";
    };
    std::vector<std::u16string> parts;
    for (const Column& one : catalogue_.columnsOf(type.table)) {
        // Identity is passed as allowed here whatever the options say; noIdentity is applied in
        // table() alone.
        parts.push_back(column(one, true, script));
        for (const engine::Constraint& constraint : catalogue_.defaults) {
            const std::u16string value = constraint.column == one.id ? expressionOf(constraint) : u"";
            parts.back() += value.empty() ? u"" : u" DEFAULT " + value;
        }
    }
    for (const engine::Key& key : catalogue_.keys) {
        if (key.table != type.table) {
            continue;
        }
        if (std::u16string clause = keyClause(key); !clause.empty()) {
            parts.push_back(std::move(clause));
        } else {
            leftOut.problems.emplace_back();
        }
    }
    for (const engine::Constraint& constraint : catalogue_.checks) {
        if (const std::u16string condition = expressionOf(constraint); !condition.empty()) {
            parts.push_back(u"CHECK " + condition);
        }
    }
    if (!leftOut.problems.empty()) {
        // One sentence covers everything that is missing, since these parts have no names by which
        // they could be told apart.
        script.problems.push_back(u"A key, check or default of this type can't be recovered.");
    }
    script.batches.push_back(u"CREATE TYPE " + exporting::quotedName(catalogue_.schemaName(type.schema), type.name) +
                             u" AS TABLE " + listInLines(parts));
    return script;
}

// The order matters for defaults: one with a parent belongs to a column and becomes a constraint,
// while one without a parent is an object with a CREATE DEFAULT text of its own and falls through
// to module(). Whatever no test catches is taken for a module too, and is left out there if its
// text doesn't fit its type.
Script ObjectScripts::object(const Object& object) const {
    if (hasRows(object.type)) {
        return table(object);
    }
    if (isKey(object.type)) {
        return key(object);
    }
    if (object.type == ObjectType::Check) {
        return check(object);
    }
    if (object.type == ObjectType::Default && object.parent != 0) {
        return columnDefault(object);
    }
    return module(object);
}

std::u16string ObjectScripts::shown(const Script& script) {
    std::u16string out;
    // Bindings come after the batches because they name the default or rule that these create.
    for (const auto* batches : {&script.batches, &script.bindings}) {
        for (const std::u16string& batch : *batches) {
            appendShown(out, batch);
            out += batchEnd;
        }
    }
    return out;
}

std::u16string ObjectScripts::computed(const Column& column) const {
    // The set holds addresses, so the column must be the catalogue's own and not a copy. An empty
    // result means that the column is written as an ordinary one, whether it was never computed,
    // is in the set, or has a text that is not one expression.
    return uncomputed_.contains(&column) ? std::u16string() : oneExpression(column.computed);
}

bool ObjectScripts::isInserted(const Column& column) const {
    // The server fills computed and timestamp columns itself, and a column set only presents the
    // sparse columns. A computed column whose expression can't be used does count as inserted,
    // since column() then makes it an ordinary one.
    return computed(column).empty() && !column.isColumnSet && column.type.id != TypeId::Timestamp;
}

Script ObjectScripts::table(const Object& table) const {
    Script script;
    const std::vector<Column>& columns = catalogue_.columnsOf(table.id);
    if (columns.empty()) {
        leaveOut(script, quotedName(table), u"The columns of this table are lost.");
        return script;
    }
    if (table.name.empty()) {
        script.problems.push_back(u"The name of this table is lost: this one is made up.");
    }
    std::vector<std::u16string> parts;
    std::vector<std::u16string> plainParts;
    // The plain form is built from the same columns and would report the same problems again. They
    // go into this script, which is dropped.
    Script told;
    std::u16string madeNames;
    for (const Column& one : columns) {
        parts.push_back(column(one, !options_.noIdentity, script));
        plainParts.push_back(column(one, !options_.noIdentity, told, Form::Plain));
        if (one.hasMadeName) {
            appendToList(madeNames, one.name);
        }
    }
    if (!madeNames.empty()) {
        script.problems.push_back(u"Names of columns are lost, and these are made up: " + madeNames + u'.');
    }
    const std::u16string create = u"CREATE TABLE " + quotedName(table) + u' ';
    script.batches.push_back(create + listInLines(parts));
    // Only a table for which the two forms differ gets a second statement. One with nothing but
    // ordinary columns has no plainForm.
    if (plainParts != parts) {
        script.plainForm = create + listInLines(plainParts);
        script.lostByPlainForm = u"computed columns or data types. These columns are ordinary ones now.";
    }
    return script;
}

std::u16string ObjectScripts::column(const Column& column, bool mayHaveIdentity, Script& script, Form form) const {
    std::u16string out = exporting::quotedName(column.name);
    const std::u16string computed = this->computed(column);
    // In the usual form a computed column ends here: its type follows from the expression, so
    // neither type nor identity is written. The server accepts NOT NULL on it only together with
    // PERSISTED.
    if (!computed.empty() && form == Form::Usual) {
        out += u" AS " + computed;
        if (column.isPersisted) {
            out += column.isNullable ? u" PERSISTED" : u" PERSISTED NOT NULL";
        }
        return out;
    }
    // Reached when the expression can't be used, and for each computed column in the plain form.
    // In that form table() passes a script that it drops, so this problem is reported only for the
    // usual form.
    if (column.isComputed) {
        script.problems.push_back(
            u"What column " + column.name + u" is computed from is " +
            (column.computed.empty()         ? u"lost"
             : uncomputed_.contains(&column) ? u"not there"
                                             : u"not one expression") +
            (column.isPersisted ? u": it is an ordinary column now." : u": it is an empty column now."));
    }
    if (column.isColumnSet && form == Form::Usual) {
        return out + u" xml COLUMN_SET FOR ALL_SPARSE_COLUMNS";
    }
    out += u' ';
    appendColumnType(out, column, script, form);
    if (column.isSparse && form == Form::Usual) {
        out += u" SPARSE";
    }
    if (column.identity && mayHaveIdentity) {
        out += u" IDENTITY(" + engine::toUtf16(column.identity->seed + ',' + column.identity->increment) + u')';
        // An empty last number is the sign that the identity's data is lost; lastIdentity() passes
        // over the same columns.
        if (column.identity->last.empty()) {
            script.problems.push_back(u"Seed and step of column " + column.name + u" are lost: it counts from 1 by 1.");
        }
    }
    // A computed column that was not persisted has no stored values, so it must accept NULL as an
    // ordinary one. The same holds in the plain form when the expression is good, because
    // isInserted() then keeps the column out of the inserts. A persisted column without a usable
    // expression keeps its values and its own nullability.
    const bool isEmpty = column.isComputed && (!column.isPersisted || !computed.empty());
    out += column.isNullable || isEmpty ? u" NULL" : u" NOT NULL";
    if (column.isRowGuid) {
        out += u" ROWGUIDCOL";
    }
    return out;
}

// Gives the user type only if a column declared with it comes out the same. If the type is
// varchar(20) but the column holds varchar(30), the result is null and appendColumnType() writes
// the built-in type instead. Null also stands for no user type, one that is not in the catalogue
// and one of unknown kind.
const engine::UserType* ObjectScripts::aliasOf(const Column& column) const {
    const engine::UserType* const type = column.userType == 0 ? nullptr : catalogue_.userType(column.userType);
    // Where the two differ, the column's own is the one that its values have.
    const auto isOwn = [&](const engine::ColumnType& other) {
        return other.id == column.type.id && other.length == column.type.length &&
               other.precision == column.type.precision && other.scale == column.type.scale &&
               (!engine::isCodedText(other.id) || other.codePage == column.type.codePage);
    };
    return type != nullptr && isKnownType(type->type.id) && isOwn(type->type) ? type : nullptr;
}

void ObjectScripts::appendColumnType(std::u16string& out, const Column& column, Script& script, Form form) const {
    if (!isKnownType(column.type.id)) {
        script.problems.push_back(u"The type of column " + column.name +
                                  (column.type.id == TypeId::Clr
                                       ? u" runs code that is not in the backup's tables: its bytes are kept as binary."
                                       : u" is not known."));
        // Takes bytes of any length, so the column can be created even though its type can't be
        // named.
        out += u"varbinary(max)";
    } else if (const engine::UserType* const type = aliasOf(column); type != nullptr && form == Form::Usual) {
        out += exporting::quotedName(catalogue_.schemaName(type->schema), type->name);
        noteCollation(*type, script);
    } else {
        // Servers before 2019 know no UTF-8.
        const bool isNew = column.type.codePage == engine::CodePage::utf8 && form == Form::Plain;
        appendType(out, isNew ? inUnicode(column.type) : column.type);
        // A column that was turned into Unicode goes without its collation, because a server that
        // knows no UTF-8 would refuse that name as well. Other columns keep theirs.
        out += isNew && engine::isCodedText(column.type.id) ? u"" : collateClause(column.type, script);
    }
}

/// "PRIMARY KEY CLUSTERED ([a] ASC)"; empty when a column is lost.
std::u16string ObjectScripts::keyClause(const engine::Key& key) const {
    std::u16string text = key.isPrimary ? u"PRIMARY KEY" : u"UNIQUE";
    text += key.isClustered ? u" CLUSTERED (" : u" NONCLUSTERED (";
    for (const engine::KeyColumn& part : key.columns) {
        const Column* column = findColumn(catalogue_.columnsOf(key.table), part.column);
        // One lost column drops the whole clause. A unique key on (a, b) that came back as one on
        // (a) would refuse rows that differ only in b.
        if (column == nullptr) {
            return {};
        }
        if (&part != &key.columns.front()) {
            text += u", ";
        }
        appendName(text, column->name);
        text += part.isDescending ? u" DESC" : u" ASC";
    }
    return key.columns.empty() ? u"" : text + u')';
}

Script ObjectScripts::lastIdentity(const Object& table) const {
    Script script;
    for (const Column& column : catalogue_.columnsOf(table.id)) {
        // Nothing is set for a column that never gave out a number, or whose last one is lost: it
        // starts from its seed.
        if (!isIdentityKept(column) || column.identity->last.empty() || column.identity->isUnused) {
            continue;
        }
        const engine::Identity& identity = *column.identity;
        const std::u16string last = engine::toUtf16(identity.last);
        const auto reseed = [](const std::u16string& number) {
            return u"DBCC CHECKIDENT (@table, RESEED, " + number + u") WITH NO_INFOMSGS";
        };
        // An empty table gives out the very number that it is told.
        script.batches.push_back(u"DECLARE @table nvarchar(600)\r\nSET @table = " + quotedText(quotedName(table)) +
                                 u"\r\nIF NOT EXISTS (SELECT * FROM " + quotedName(table) + u")\r\n    " +
                                 reseed(nextNumber(identity, column.type)) + u"\r\nELSE IF IDENT_CURRENT(@table) " +
                                 (identity.increment.starts_with('-') ? u"> " : u"< ") + last + u"\r\n    " +
                                 reseed(last));
    }
    return script;
}

Script ObjectScripts::key(const Object& object) const {
    Script script;
    const engine::Key* key = keys_.find(object.id);
    const Object* table = catalogue_.find(object.parent);
    // Both the key's entry and its table are needed for the statement. If either is missing, the
    // clause stays empty and the branch below, which follows no pointer, is taken.
    const std::u16string clause = key && table ? keyClause(*key) : u"";
    if (clause.empty()) {
        leaveOut(script, object.name, u"The columns of this key are lost.");
    } else {
        script.batches.push_back(u"ALTER TABLE " + quotedName(*table) + u" ADD" + constraintName(object) + u' ' +
                                 clause);
    }
    return script;
}

// Returns the checked expression, or an empty text after it has marked the script as left out and
// given the reason. Callers therefore only need to stop on an empty result, and must not report it
// again. The text goes into the middle of a larger statement, which is why anything but one single
// expression is refused.
std::u16string ObjectScripts::expression(const Object& object, Script& script) const {
    using State = engine::ObjectText::State;
    const engine::ObjectText text = database_.text(object.id);
    // A readable but empty text is treated as lost.
    const bool isThere = text.state == State::Readable && !text.text.empty();
    std::u16string checked = isThere ? oneExpression(text.text) : u"";
    if (checked.empty()) {
        leaveOut(script, quotedName(object),
                 isThere                          ? u"The text is not one expression, and is left out."
                 : text.state == State::Encrypted ? u"The text is encrypted."
                                                  : u"The text is lost.");
    }
    return checked;
}

Script ObjectScripts::check(const Object& object) const {
    Script script;
    const Object* table = catalogue_.find(object.parent);
    if (!table) {
        leaveOut(script, object.name, u"The table of this check is lost.");
        return script;
    }
    const std::u16string condition = expression(object, script);
    if (condition.empty()) {
        return script;
    }
    const engine::Constraint* check = checks_.find(object.id);
    const std::u16string alter = u"ALTER TABLE " + quotedName(*table);
    // WITH CHECK lets the server test the rows that are already there. A check that was disabled
    // or not trusted may have rows that break it, and adding it that way would fail. Without an
    // entry in the catalogue it counts as trusted.
    const bool isTrusted = !check || (!check->isNotTrusted && !check->isDisabled);
    script.batches.push_back(alter + (isTrusted ? u" WITH CHECK" : u" WITH NOCHECK") + u" ADD" +
                             constraintName(object) + u" CHECK " + condition);
    if (check && check->isDisabled) {
        // A constraint can't be added in a disabled state, so it is switched off in a batch of its
        // own once it exists.
        script.batches.push_back(alter + u" NOCHECK CONSTRAINT " + exporting::quotedName(object.name));
    }
    return script;
}

Script ObjectScripts::columnDefault(const Object& object) const {
    Script script;
    const Object* table = catalogue_.find(object.parent);
    const engine::Constraint* entry = defaults_.find(object.id);
    const Column* column = table && entry ? findColumn(catalogue_.columnsOf(table->id), entry->column) : nullptr;
    // Read before the column is looked at, so that a default that lacks both its text and its
    // column is reported once, for its text.
    const std::u16string value = expression(object, script);
    if (value.empty()) {
        return script;
    }
    if (!column) {
        leaveOut(script, object.name, u"The column of this default is lost.");
        return script;
    }
    script.batches.push_back(u"ALTER TABLE " + quotedName(*table) + u" ADD" + constraintName(object) + u" DEFAULT " +
                             value + u" FOR " + exporting::quotedName(column->name));
    return script;
}

Script ObjectScripts::module(const Object& object) const {
    Script script;
    const engine::ObjectText text = database_.text(object.id);
    if (text.state != engine::ObjectText::State::Readable) {
        leaveOut(script, quotedName(object),
                 text.state == engine::ObjectText::State::Encrypted
                     ? u"This object is encrypted: its text can't be read."
                     : u"The text of this object is lost.");
        return script;
    }
    // The server stores both settings with a module when it is created, so they must be in force
    // before the CREATE batch. They need a batch of their own, as CREATE must be the first
    // statement of its batch. Only the settings that the object was without are touched: called
    // with OFF ahead of the text and with ON at the end, this switches back exactly what it
    // changed.
    const auto setOptions = [&](std::u16string_view state) {
        std::u16string statement;
        if (!object.hasAnsiNulls) {
            (statement += u"SET ANSI_NULLS ") += state;
        }
        if (!object.hasQuotedIdentifiers) {
            ((statement += statement.empty() ? u"" : lineBreak) += u"SET QUOTED_IDENTIFIER ") += state;
        }
        if (!statement.empty()) {
            script.batches.push_back(std::move(statement));
            script.restoresOptions = true;
        }
    };
    setOptions(u"OFF");
    appendModuleText(script, text.text, object);
    for (const engine::ObjectText& numbered : text.numbered) {
        if (numbered.state == engine::ObjectText::State::Readable) {
            // The flag tells about the object itself. A numbered procedure that is refused adds
            // its comment and problem, but must not make the first one, which may have been
            // created, count as left out.
            const bool isLeftOut = script.isLeftOut;
            appendModuleText(script, numbered.text, object);
            script.isLeftOut = isLeftOut;
        } else {
            script.problems.push_back(u"The text of a procedure that shares this name can't be read.");
        }
    }
    if (object.isDisabled) {
        const Object* const table = catalogue_.find(object.parent);
        // A trigger without a table in the catalogue is switched off on the database.
        script.batches.push_back(table ? u"DISABLE TRIGGER " + quotedName(object) + u" ON " + quotedName(*table)
                                       : switchTriggers(u"DISABLE", {&object}));
    }
    appendBindings(script, object);
    setOptions(u"ON");
    return script;
}

// Writes one statement for the whole list, such as "DISABLE TRIGGER [a], [b] ON DATABASE". The
// names stand without a schema, since triggers of a database have none.
std::u16string ObjectScripts::switchTriggers(std::u16string_view action, const std::vector<const Object*>& triggers) {
    std::u16string text(action);
    for (const Object* trigger : triggers) {
        text += trigger == triggers.front() ? u" TRIGGER " : u", ";
        appendName(text, trigger->name);
    }
    return text + u" ON DATABASE";
}

/// An object that was renamed, or made by a user with a schema of his own, would otherwise come back elsewhere, and a
/// trigger would look for its table under the name which that had once.
void ObjectScripts::appendModuleText(Script& script, std::u16string text, const Object& object) const {
    const ModuleHeader header = moduleHeader(text);
    if (!createsKindOf(header, object)) {
        leaveOut(script, quotedName(object), u"The text does not create such an object, and is left out.");
        return;
    }
    const Object* const table = catalogue_.find(object.parent);
    // The table's name is replaced before the trigger's. Both places are offsets into the text as
    // it was read, and the table stands behind: in "CREATE TRIGGER t ON old" they are 15 to 16 and
    // 20 to 23. Putting [dbo].[t2] in place of t first would move the table by 9, and its offsets
    // would no longer fit.
    if (table != nullptr && !header.table.name.empty()) {
        const std::u16string_view schema =
            header.table.schema.empty() ? std::u16string_view(u"dbo") : header.table.schema;
        // Where names are told apart by their case, that alone may have been changed.
        if (header.table.name != names_.name(*table) || schema != catalogue_.schemaName(table->schema)) {
            rename(text, header.table, *table);
        }
    }
    const NameInText& created = header.created;
    const std::u16string_view schema = catalogue_.schemaName(object.schema);
    // Triggers follow their table.
    const bool isAtHome =
        created.schema.empty() ? schema == u"dbo" || object.type == ObjectType::Trigger : created.schema == schema;
    if (!created.name.empty() && (created.name != names_.name(object) || !isAtHome)) {
        rename(text, created, object);
    }
    // Where the names fit, the text goes in exactly as it was stored, with its comments and
    // blanks.
    script.batches.push_back(std::move(text));
}

void ObjectScripts::rename(std::u16string& text, const NameInText& place, const Object& object) const {
    // Triggers of the whole database belong to no schema.
    const bool hasSchema = object.type != ObjectType::Trigger || object.parent != 0;
    // The place runs from the first part of the name to its last, so a schema or database written
    // in front is replaced along with it.
    text.replace(place.start, place.end - place.start,
                 hasSchema ? quotedName(object) : exporting::quotedName(names_.name(object)));
}

void ObjectScripts::appendBindings(Script& script, const Object& object) const {
    const bool isDefault = object.type == ObjectType::Default;
    if (!isDefault && object.type != ObjectType::Rule) {
        return;
    }
    // Variables take what an argument can't. A refusal may show in nothing but the code that comes back, and there is
    // none when the procedure can't be run.
    const auto bindTo = [&](const std::u16string& name) {
        // Goes into bindings and not into batches, so that these statements can run after the
        // creating ones. @error starts at 1, and a call that returns nothing is thus taken for a
        // failure.
        script.bindings.push_back(
            u"DECLARE @object nvarchar(600), @to nvarchar(900), @error int\r\nSELECT @object = " +
            quotedText(quotedName(object)) + u", @to = " + quotedText(name) + u", @error = 1\r\nEXEC @error = " +
            (isDefault ? u"sp_bindefault" : u"sp_bindrule") +
            u" @object, @to\r\nIF @error <> 0 RAISERROR (N'The server has not bound it to %s.', 16, 1, @to)");
    };
    const auto isBound = [&](const auto& entry) { return (isDefault ? entry.defaultId : entry.ruleId) == object.id; };
    for (const engine::UserType& type : catalogue_.userTypes) {
        if (isBound(type)) {
            bindTo(exporting::quotedName(catalogue_.schemaName(type.schema), type.name));
        }
    }
    for (const Object& table : catalogue_.objects) {
        if (table.type != ObjectType::Table) {
            continue;
        }
        for (const Column& column : catalogue_.columnsOf(table.id)) {
            // Binding to a user type reaches the columns of that type as well, so such a column
            // needs no call of its own. It does need one if aliasOf() gives null, because the
            // column was then created with a built-in type, or if the type itself is not bound to
            // this object.
            const engine::UserType* type = isBound(column) ? aliasOf(column) : nullptr;
            const bool comesWithType = type && isBound(*type);
            if (isBound(column) && !comesWithType) {
                bindTo(quotedName(table) + u'.' + exporting::quotedName(column.name));
            }
        }
    }
}

}  // namespace exporting
