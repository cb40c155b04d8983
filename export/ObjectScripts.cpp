#include "export/ObjectScripts.h"

#include <algorithm>

#include "engine/values/ValueText.h"
#include "export/Collation.h"
#include "export/ModuleHeader.h"
#include "export/SqlText.h"

namespace exporting {

using engine::Column;
using engine::Object;
using engine::TypeId;

namespace {

template <class Entry>
const Entry* findById(const std::vector<Entry>& entries, engine::ObjectId id) {
    const auto found = std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.id == id; });
    return found == entries.end() ? nullptr : &*found;
}

const Column* findColumn(const std::vector<Column>& columns, std::int32_t id) {
    return findById(columns, id);
}

std::u16string comment(std::u16string_view text) {
    return u"/* " + inOneLine(text) + u" */";
}

}  // namespace

void appendType(std::u16string& out, const engine::ColumnType& type) {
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

std::u16string_view systemClrType(std::int32_t userType) {
    switch (userType) {
        case 128:
            return u"hierarchyid";
        case 129:
            return u"geometry";
        case 130:
            return u"geography";
        default:
            return {};
    }
}

ObjectScripts::ObjectScripts(const engine::Database& database, ScriptOptions options)
    : database_(database), catalogue_(database.catalogue()), names_(catalogue_), options_(options) {}

std::u16string ObjectScripts::quotedName(const Object& object) const {
    return exporting::quotedName(catalogue_.schemaName(object.schema), names_.name(object));
}

Script ObjectScripts::schema(engine::SchemaId schema) const {
    const std::u16string_view name = catalogue_.schemaName(schema);
    if (name == u"dbo") {
        return {};
    }
    // A statement that creates a schema must be the first of its batch.
    const std::u16string create = u"CREATE SCHEMA " + exporting::quotedName(name);
    Script script;
    script.batches.push_back(u"IF SCHEMA_ID(" + quotedText(name) + u") IS NULL\r\n    EXEC (" + quotedText(create) +
                             u")");
    return script;
}

Script ObjectScripts::userType(const engine::UserType& type) const {
    Script script;
    const std::u16string name = exporting::quotedName(catalogue_.schemaName(type.schema), type.name);
    if (type.type.id == TypeId::TableType || type.type.id == TypeId::Clr) {
        script.problems.push_back(u"The definition of this type can't be recovered.");
        script.batches.push_back(comment(name + u": " + script.problems.back()));
        return script;
    }
    std::u16string text = u"CREATE TYPE " + name + u" FROM ";
    appendType(text, type.type);
    text += type.isNullable ? u" NULL" : u" NOT NULL";
    script.batches.push_back(std::move(text));
    return script;
}

Script ObjectScripts::object(const Object& object) const {
    if (object.is("U ") || object.is("S ")) {
        return table(object);
    }
    if (object.is("PK") || object.is("UQ")) {
        return key(object);
    }
    if (object.is("C ")) {
        return check(object);
    }
    if (object.is("D ") && object.parent != 0) {
        return columnDefault(object);
    }
    return module(object);
}

std::u16string ObjectScripts::shown(const Script& script) {
    std::u16string out;
    for (const std::u16string& batch : script.batches) {
        for (std::size_t i = 0; i < batch.size(); ++i) {
            if (batch[i] == u'\r' || batch[i] == u'\n') {
                out += lineBreak;
                if (batch[i] == u'\r' && i + 1 < batch.size() && batch[i + 1] == u'\n') {
                    ++i;
                }
            } else {
                out += batch[i];
            }
        }
        out += batchEnd;
    }
    return out;
}

bool ObjectScripts::isInserted(const Column& column) {
    return column.computed.empty() && !column.isColumnSet && column.type.id != TypeId::Timestamp;
}

Script ObjectScripts::table(const Object& table) const {
    Script script;
    const std::vector<Column>& columns = catalogue_.columnsOf(table.id);
    if (columns.empty()) {
        script.problems.push_back(u"The columns of this table are lost.");
        script.batches.push_back(comment(quotedName(table) + u": " + script.problems.back()));
        return script;
    }
    std::u16string text = u"CREATE TABLE " + quotedName(table) + u" (";
    for (const Column& one : columns) {
        text += &one == &columns.front() ? u"\r\n    " : u",\r\n    ";
        text += column(one, script);
    }
    text += u"\r\n)";
    script.batches.push_back(std::move(text));
    return script;
}

std::u16string ObjectScripts::column(const Column& column, Script& script) const {
    std::u16string out = exporting::quotedName(column.name);
    if (!column.computed.empty()) {
        out += u" AS " + column.computed;
        if (column.isPersisted) {
            out += column.isNullable ? u" PERSISTED" : u" PERSISTED NOT NULL";
        }
        return out;
    }
    if (column.isColumnSet) {
        return out + u" xml COLUMN_SET FOR ALL_SPARSE_COLUMNS";
    }
    out += u' ';
    appendColumnType(out, column, script);
    if (column.hasOwnCollation && isText(column.type.id) && column.userType == 0) {
        const Collation collation = collationOf(column.type.collation, column.type.codePage);
        if (!collation.name.empty()) {
            out += u" COLLATE ";
            appendAscii(out, collation.name);
        }
        if (!collation.isExact) {
            script.problems.push_back(u"The collation of column " + column.name +
                                      u" has no known name: another one with the same characters is used.");
        }
    }
    if (column.isSparse) {
        out += u" SPARSE";
    }
    if (isIdentityKept(column)) {
        out += u" IDENTITY(";
        appendAscii(out, column.identity->seed + "," + column.identity->increment);
        out += u')';
    }
    out += column.isNullable ? u" NULL" : u" NOT NULL";
    if (column.isRowGuid) {
        out += u" ROWGUIDCOL";
    }
    return out;
}

void ObjectScripts::appendColumnType(std::u16string& out, const Column& column, Script& script) const {
    if (column.type.id == TypeId::Clr) {
        const std::u16string_view name = systemClrType(column.userType);
        if (name.empty()) {
            script.problems.push_back(u"The type of column " + column.name +
                                      u" runs code that is not in the backup's tables: its bytes are kept as binary.");
        }
        out += name.empty() ? u"varbinary(max)" : name;
        return;
    }
    if (const engine::UserType* type = column.userType == 0 ? nullptr : catalogue_.userType(column.userType)) {
        out += exporting::quotedName(catalogue_.schemaName(type->schema), type->name);
        return;
    }
    appendType(out, column.type);
}

Script ObjectScripts::key(const Object& object) const {
    Script script;
    const engine::Key* key = findById(catalogue_.keys, object.id);
    const Object* table = catalogue_.find(object.parent);
    if (!key || !table || key->columns.empty()) {
        script.problems.push_back(u"The columns of this key are lost.");
        script.batches.push_back(comment(object.name + u": " + script.problems.back()));
        return script;
    }
    std::u16string text = u"ALTER TABLE " + quotedName(*table) + u" ADD CONSTRAINT ";
    appendName(text, object.name);
    text += key->isPrimary ? u" PRIMARY KEY" : u" UNIQUE";
    text += key->isClustered ? u" CLUSTERED (" : u" NONCLUSTERED (";
    for (const engine::KeyColumn& part : key->columns) {
        const Column* column = findColumn(catalogue_.columnsOf(table->id), part.column);
        if (&part != &key->columns.front()) {
            text += u", ";
        }
        appendName(text, column ? column->name : u"?");
        text += part.isDescending ? u" DESC" : u" ASC";
    }
    text += u')';
    script.batches.push_back(std::move(text));
    return script;
}

std::u16string ObjectScripts::expression(const Object& object, Script& script) const {
    const engine::ObjectText text = database_.text(object.id);
    if (text.state == engine::ObjectText::State::Readable && !text.text.empty()) {
        return text.text.front() == u'(' ? text.text : u"(" + text.text + u")";
    }
    script.problems.push_back(text.state == engine::ObjectText::State::Encrypted ? u"The text is encrypted."
                                                                                 : u"The text is lost.");
    script.batches.push_back(comment(quotedName(object) + u": " + script.problems.back()));
    return {};
}

Script ObjectScripts::check(const Object& object) const {
    Script script;
    const Object* table = catalogue_.find(object.parent);
    const std::u16string condition = expression(object, script);
    if (!table || condition.empty()) {
        return script;
    }
    const engine::Constraint* check = findById(catalogue_.checks, object.id);
    const std::u16string alter = u"ALTER TABLE " + quotedName(*table);
    const bool isTrusted = !check || (!check->isNotTrusted && !check->isDisabled);
    script.batches.push_back(alter + (isTrusted ? u" WITH CHECK" : u" WITH NOCHECK") + u" ADD CONSTRAINT " +
                             exporting::quotedName(object.name) + u" CHECK " + condition);
    if (check && check->isDisabled) {
        script.batches.push_back(alter + u" NOCHECK CONSTRAINT " + exporting::quotedName(object.name));
    }
    return script;
}

Script ObjectScripts::columnDefault(const Object& object) const {
    Script script;
    const Object* table = catalogue_.find(object.parent);
    const engine::Constraint* entry = findById(catalogue_.defaults, object.id);
    const Column* column = table && entry ? findColumn(catalogue_.columnsOf(table->id), entry->column) : nullptr;
    const std::u16string value = expression(object, script);
    if (value.empty()) {
        return script;
    }
    if (!column) {
        script.problems.push_back(u"The column of this default is lost.");
        script.batches.push_back(comment(object.name + u": " + script.problems.back()));
        return script;
    }
    script.batches.push_back(u"ALTER TABLE " + quotedName(*table) + u" ADD CONSTRAINT " +
                             exporting::quotedName(object.name) + u" DEFAULT " + value + u" FOR " +
                             exporting::quotedName(column->name));
    return script;
}

Script ObjectScripts::module(const Object& object) const {
    Script script;
    const engine::ObjectText text = database_.text(object.id);
    if (text.state != engine::ObjectText::State::Readable) {
        script.problems.push_back(text.state == engine::ObjectText::State::Encrypted
                                      ? u"This object is encrypted: its text can't be read."
                                      : u"The text of this object is lost.");
        script.batches.push_back(comment(quotedName(object) + u": " + script.problems.back()));
        return script;
    }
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
    script.batches.push_back(withRealName(text.text, object));
    for (const engine::ObjectText& numbered : text.numbered) {
        if (numbered.state == engine::ObjectText::State::Readable) {
            script.batches.push_back(withRealName(numbered.text, object));
        } else {
            script.problems.push_back(u"The text of a procedure that shares this name can't be read.");
        }
    }
    setOptions(u"ON");
    appendBindings(script, object);
    return script;
}

/// An object that was renamed, or made by a user with a schema of his own, would otherwise come back elsewhere.
std::u16string ObjectScripts::withRealName(std::u16string text, const Object& object) const {
    const CreatedName created = createdName(text);
    const std::u16string_view schema = catalogue_.schemaName(object.schema);
    // Triggers follow their table.
    const bool isAtHome = created.schema.empty() ? schema == u"dbo" || object.is("TR") : created.schema == schema;
    if (!created.name.empty() && (created.name != names_.name(object) || !isAtHome)) {
        text.replace(created.start, created.end - created.start, quotedName(object));
    }
    return text;
}

void ObjectScripts::appendBindings(Script& script, const Object& object) const {
    const bool isDefault = object.is("D ");
    if (!isDefault && !object.is("R ")) {
        return;
    }
    const std::u16string bind =
        (isDefault ? u"EXEC sp_bindefault " : u"EXEC sp_bindrule ") + quotedText(quotedName(object)) + u", ";
    const auto isBound = [&](const auto& entry) { return (isDefault ? entry.defaultId : entry.ruleId) == object.id; };
    for (const engine::UserType& type : catalogue_.userTypes) {
        if (isBound(type)) {
            script.batches.push_back(bind + quotedText(exporting::quotedName(type.name)));
        }
    }
    for (const Object& table : catalogue_.objects) {
        if (!table.is("U ")) {
            continue;
        }
        for (const Column& column : catalogue_.columnsOf(table.id)) {
            const engine::UserType* type = column.userType == 0 ? nullptr : catalogue_.userType(column.userType);
            const bool comesWithType = type && isBound(*type);
            if (isBound(column) && !comesWithType) {
                script.batches.push_back(bind +
                                         quotedText(quotedName(table) + u'.' + exporting::quotedName(column.name)));
            }
        }
    }
}

}  // namespace exporting
