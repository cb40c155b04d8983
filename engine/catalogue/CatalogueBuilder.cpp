/*
 * Rebuilds the catalogue of a database (objects, types, columns, keys, constraints, texts) and the
 * layouts of its rows from the records of its system tables, even where some of them are lost.
 * build() runs a fixed row of steps that hand each other their findings through result_, details_,
 * keyIndexes_ and expressions_, so a step can rely only on what ran before it. Records are reached
 * by walk(), which looks for the system table in the rowsets gathered so far. What depends on the
 * server's version comes from the derived builder that forLayout() chooses and from the places and
 * flags in tables_. Gaps are filled with made-up names, nameless tables and guessed layouts.
 */
#include "engine/catalogue/CatalogueBuilder.h"

#include <algorithm>
#include <optional>
#include <set>
#include <unordered_map>

#include "engine/Errors.h"
#include "engine/catalogue/CatalogueBuilder2000.h"
#include "engine/catalogue/CatalogueBuilder2005.h"
#include "engine/pages/UnitFinder.h"
#include "engine/records/UsualLayout.h"
#include "engine/values/CodePage.h"
#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"

namespace engine {

namespace {

// readObjects() sets objects of these two schemas aside as the server's own. Only system tables,
// table types and the parts of table types get into the catalogue from there.
constexpr SchemaId informationSchema = 3;
constexpr SchemaId systemSchema = 4;
// Byte offset of the collation number in the boot page. A 0 read there sends readCollation() to
// the columns of a system table instead.
constexpr std::size_t bootCollation = 488;
// Ids below this are the server's built-in types: readUserTypes() skips them, and readColumns()
// takes them as a user type of no column.
constexpr std::int32_t firstUserType = 257;
// This id itself is still not a user's: addNamelessTables() asks for a greater one, and unusedId()
// begins with 101.
constexpr ObjectId firstUserObject = 100;
constexpr std::uint8_t notNullFlag = 0x1;
// Ids of the entry that holds the table's rows. A table has either a heap or a clustered index, so
// restoreLayout() finds the one it has by asking for an id of at most 1.
constexpr std::int32_t heap = 0;
constexpr std::int32_t clusteredIndex = 1;

// Only for these does readObjects() take the settings for ANSI nulls and quoted identifiers from
// the status; other objects keep the defaults of Object.
bool hasOptions(ObjectType type) {
    return isFunction(type) || type == ObjectType::View || type == ObjectType::Procedure || type == ObjectType::Trigger;
}

/// A parent of such an object could only come from damage, and would pass it off as a part of that one.
bool standsAlone(ObjectType type) {
    return hasRows(type) || isFunction(type) || type == ObjectType::View || type == ObjectType::Procedure;
}

/// Whether its parent, if it has one, can be nothing but a table.
bool isKeyOrConstraint(ObjectType type) {
    return isKey(type) || type == ObjectType::ForeignKey || type == ObjectType::Check || type == ObjectType::Default;
}

// A flag of several bits counts only when all of them are set: status 0x2 with flags 0x6 gives
// false. Flags of 0 give true, whatever the status.
bool hasAll(std::uint32_t status, std::uint32_t flags) {
    return (status & flags) == flags;
}

// Tells whether the rowset's layout has a place for the column. readColumns() takes a computed
// column with such a place as persisted, and restoreLayouts() takes an ordinary column without one
// as lost.
bool isStored(const Rowset& rowset, std::int32_t column) {
    return std::any_of(rowset.columns.begin(), rowset.columns.end(),
                       [&](const StoredColumn& stored) { return stored.id == column; });
}

// Leaves the entries in order of id with one entry for each id. As the sort is stable, the one
// read first stays: ids 5 (a), 3, 5 (b) become 3, 5 (a). Code that searches by id with a binary
// search, as addNamelessTable() does, needs this order.
template <typename Entry>
void sortById(std::vector<Entry>& entries) {
    std::stable_sort(entries.begin(), entries.end(),
                     [](const Entry& one, const Entry& other) { return one.id < other.id; });
    entries.erase(std::unique(entries.begin(), entries.end(),
                              [](const Entry& one, const Entry& other) { return one.id == other.id; }),
                  entries.end());
}

bool isDecimal(const ColumnType& type) {
    return type.id == TypeId::Decimal || type.id == TypeId::Numeric;
}

// A decimal counts only without digits after the point: decimal(18, 0) does, decimal(18, 2) does
// not.
bool isWholeNumber(const ColumnType& type) {
    constexpr TypeId integers[] = {TypeId::TinyInt, TypeId::SmallInt, TypeId::Int, TypeId::BigInt};
    return std::ranges::count(integers, type.id) != 0 || (isDecimal(type) && type.scale == 0);
}

/// Last value, seed and increment, each as long as the column. Those of a decimal column tell their own size, precision
/// and scale first, and all have the digits of the longest decimal. Only whole numbers are counted so: of any other
/// type they would be whatever text the backup likes.
std::optional<Identity> identityOf(const ColumnType& type, std::string_view stored) {
    if (!isWholeNumber(type)) {
        return std::nullopt;
    }
    // The bytes are cut into three equal parts. For an int with 13 bytes, size is 4 and the parts
    // begin at 0, 4 and 8. For a decimal with 61 bytes, size is 20, and each part has 3 bytes of
    // head before its 17 bytes of value.
    const std::size_t head = isDecimal(type) ? 3 : 0;
    const std::size_t size = stored.size() / 3;
    // The test of the size comes first because size - head is unsigned: a part shorter than its
    // head would wrap round to a huge length. Empty or cut-off bytes fail here, too, and lead to
    // the usual identity below.
    const auto append = [&](std::string& text, std::size_t part) {
        return size > head && appendText(text, type, stored.substr(part * size + head, size - head));
    };
    Identity identity;
    // An increment of 0 is treated like bytes that can't be read, and one failing part discards
    // all three.
    if (!append(identity.last, 0) || !append(identity.seed, 1) || !append(identity.increment, 2) ||
        identity.increment == "0") {
        return Identity{"1", "1", ""};  // the usual ones: the column is an identity column all the same
    }
    constexpr char unusedFlag = 0x1;
    // The flag is in the byte after the three parts, if there is one: with 13 bytes and a size of
    // 4 that is byte 12. With exactly 12 bytes nothing is read.
    identity.isUnused = stored.size() > 3 * size && (stored[3 * size] & unusedFlag) != 0;
    return identity;
}

// For example, kind "Column" and id 7 give "Rec_Column##7". The id makes the name the same each
// time the backup is read.
std::u16string madeName(std::u16string_view kind, std::int32_t id) {
    return u"Rec_" + std::u16string(kind) + u"##" + toUtf16(std::to_string(id));
}

/// A column without a name, or with that of another, could not be created.
void nameColumns(std::vector<Column>& columns) {
    // Two passes, so that all names really stored are claimed before any is made up; in a single
    // pass a made-up name could take that of a later column. Of several columns with one name the
    // first keeps it: "a", "", "a" with ids 1 to 3 become "a", "Rec_Column##2", "Rec_Column##3".
    std::set<std::u16string> names;
    for (Column& column : columns) {
        column.hasMadeName = column.name.empty() || !names.insert(column.name).second;
    }
    for (Column& column : columns) {
        if (!column.hasMadeName) {
            continue;
        }
        column.name = madeName(u"Column", column.id);
        // A stored name can look just like a made-up one, so "#" is added until the name is free.
        while (!names.insert(column.name).second) {
            column.name += u'#';
        }
    }
}

/// No server makes a table with two, but a computed column may show the one. Where damage has parted the name of one
/// from its place in the rows, the values are with the made-up name, and stay as what they are besides.
void keepOneTimestamp(std::vector<Column>& columns) {
    const auto isOne = [](const Column& column) { return column.type.id == TypeId::Timestamp; };
    const auto named = std::ranges::find_if(
        columns, [&](const Column& column) { return isOne(column) && !column.hasMadeName && !column.isComputed; });
    // The first choice is a timestamp column with its own name that is not computed. Without one,
    // the first timestamp of any sort stays.
    const auto kept = named != columns.end() ? named : std::ranges::find_if(columns, isOne);
    for (Column& column : columns) {
        // kept can be the end when the table has no timestamp, but it is dereferenced only after
        // isOne() has held for a column, and then the search has found one.
        if (isOne(column) && &column != &*kept) {
            // A timestamp is 8 bytes long, so as binary(8) its values are still read from the same
            // bytes.
            column.type.id = TypeId::Binary;
            column.type.length = 8;
        }
    }
}

/// Things whose schemas are lost seem to stand in "dbo", also those of one name from different ones. A server would
/// take only the first. `canBeRenamed`: no text of its own has the thing's name, too.
template <typename Thing, typename Choice>
void separateNames(std::vector<Thing>& things, const Catalogue& catalogue, const Choice& canBeRenamed) {
    constexpr std::size_t longestName = 128;
    std::unordered_map<std::u16string, std::size_t> uses;
    // Things whose schema is known to be "dbo" are counted first, so the lost ones make way for
    // them and not the other way round. Within a pass the order of the list decides who keeps the
    // name.
    for (const bool isLost : {false, true}) {  // the others keep theirs
        for (Thing& thing : things) {
            if (catalogue.isSchemaLost(thing.schema) != isLost || catalogue.schemaName(thing.schema) != u"dbo") {
                continue;
            }
            std::size_t use = ++uses[thing.name];
            // Goes on until the new name is unused, too. With "Orders" and "Orders##2" in "dbo", a
            // lost "Orders" becomes "Orders##2" and then, as that is taken, "Orders##2##2". A
            // thing that may not be renamed still counts as a use of its name.
            while (use > 1 && isLost && !thing.name.empty() && canBeRenamed(thing)) {
                const std::u16string number = u"##" + toUtf16(std::to_string(use));
                // The name is shortened before the number is added, so the result stays within the
                // longest name: of 128 characters the first 125 remain before "##2".
                thing.name = thing.name.substr(0, longestName - number.size()) + number;
                use = ++uses[thing.name];
            }
        }
    }
}

/// Money and datetime have a scale too, but always the same one, which a layout leaves out.
bool hasChosenScale(TypeId type) {
    return type == TypeId::Decimal || type == TypeId::Numeric || type == TypeId::Time || type == TypeId::DateTime2 ||
           type == TypeId::DateTimeOffset;
}

/// Whether a layout puts a column where such a one can lie. The server keeps encrypted columns and CLR types as bytes,
/// and may leave a value as it was when its column gets another type of the kind, as "varchar(max)" for "text".
bool isKeptAs(const ColumnType& type, const StoredColumn& stored) {
    const auto kept = static_cast<TypeId>(stored.typeId);
    // A positive offset marks a column of fixed length. There the length and a chosen scale must
    // match as well, since other ones would shift or misread the bytes; a column of variable
    // length tells its size in each row.
    const bool isFixed = stored.offset > 0;
    const bool isSimilar = isText(type.id) && isText(kept) && isCodedText(type.id) == isCodedText(kept);
    return kept == TypeId::VarBinary || kept == TypeId::Image || (!isFixed && isSimilar) ||
           (storedId(type.id) == stored.typeId &&
            (!isFixed || (type.length == stored.length && (!hasChosenScale(type.id) || type.scale == stored.scale))));
}

}  // namespace

CatalogueBuilder::CatalogueBuilder(const SystemRecords& records, Layout layout, const BackupSet& set)
    : records_(records), layout_(layout), tables_(systemTables(layout)), set_(set) {}

// Only the layout of Server 2000 has a builder of its own. The other one serves all later layouts
// and is therefore told which of them it has.
std::unique_ptr<CatalogueBuilder> CatalogueBuilder::forLayout(Layout layout, const SystemRecords& records,
                                                              const BackupSet& set) {
    if (layout == Layout::Server2000) {
        return std::make_unique<CatalogueBuilder2000>(records, set);
    }
    return std::make_unique<CatalogueBuilder2005>(records, layout, set);
}

StoredCatalogue CatalogueBuilder::build(Progress* progress) {
    using Part = void (CatalogueBuilder::*)();
    // The order matters. Collation comes before whatever calls typeOf(). Objects come before user
    // types, which look for their tables among them, and before columns, which are dropped if
    // their object is unknown. Keys follow columns because forbidNulls() changes these, and leave
    // keyIndexes_ for restoreLayouts(). Expressions need both the columns and what readTexts() has
    // put into expressions_. Names are changed last, as makeKeys() and findTablesOfTypes() still
    // match by name.
    constexpr Part parts[] = {
        &CatalogueBuilder::readStorage,     &CatalogueBuilder::readCollation,  &CatalogueBuilder::readObjects,
        &CatalogueBuilder::readSchemas,     &CatalogueBuilder::readUserTypes,  &CatalogueBuilder::readColumns,
        &CatalogueBuilder::makeKeys,        &CatalogueBuilder::restoreLayouts, &CatalogueBuilder::makeForeignKeys,
        &CatalogueBuilder::readReferences,  &CatalogueBuilder::readTexts,      &CatalogueBuilder::readExpressions,
        &CatalogueBuilder::makeConstraints, &CatalogueBuilder::keepNamesApart,
    };
    progress_ = progress;
    if (progress_ != nullptr) {
        progress_->begin(Progress::Phase::ReadingColumns, std::size(parts));
    }
    for (const Part part : parts) {
        (this->*part)();
        ++steps_;
        tell();
    }
    // Counted after all steps because readColumns() can still give rowsets to tables. A table
    // whose count can't be told gets no entry, which is different from an entry of 0.
    for (const auto& [table, rowsets] : result_.rowsets) {
        if (const auto count = rowCountOf(rowsets)) {
            result_.catalogue.rowCounts.emplace(table, *count);
        }
    }
    // The result is moved out and the members are not reset, so a builder is good for one call of
    // build() only.
    return std::move(result_);
}

// Reports the steps done and is also the point where a build can be stopped: when advance()
// returns false, Stopped leaves build() as an exception. Calls within a step report the same
// number again, just to give that chance. Without a progress nothing is thrown.
void CatalogueBuilder::tell() const {
    if (progress_ != nullptr && !progress_->advance(steps_)) {
        throw Stopped();
    }
}

// Where no rowset is known for the system table, its usual unit is tried, so the loss of the
// entries about storage does not yet mean the loss of the catalogue.
void CatalogueBuilder::walk(ObjectId systemTable, const SystemRecords::Visit& visit) {
    const auto found = result_.rowsets.find(systemTable);
    if (found == result_.rowsets.end()) {
        walk(usualUnit(systemTable), visit);
        return;
    }
    for (const Rowset& rowset : found->second) {
        walk(rowset.rows, visit);
    }
}

// --- What the derived builders hand over

std::int64_t CatalogueBuilder::credible(std::int64_t rowCount) const {
    constexpr std::uint64_t smallestRow = 11;                          // with its slot
    constexpr std::uint64_t largestDatabase = std::uint64_t{1} << 50;  // where the set has lost what tells its files
    // Each file is limited before it is added, so that a single absurd size can't make the sum
    // overflow.
    std::uint64_t size = 0;
    for (const DatabaseFile& file : set_.files) {
        size += std::min(file.size, largestDatabase);
    }
    // A row takes at least 11 bytes, so files of 11,000,000 bytes in all can have 1,000,000 rows
    // at most: a count of 1,000,001 becomes unknownCount, as a negative one does. If no file tells
    // its size, the limit for the largest database is used.
    const std::uint64_t most = (size != 0 ? size : largestDatabase) / smallestRow;
    return rowCount >= 0 && static_cast<std::uint64_t>(rowCount) <= most ? rowCount : unknownCount;
}

void CatalogueBuilder::addRowset(ObjectId table, Rowset rowset, std::int64_t rowCount) {
    // The list made here never stays empty: nothing in a new list can have the same pages, so the
    // rowset is added. Other methods count on that and call front() without a test.
    std::vector<Rowset>& ofTable = result_.rowsets[table];
    const auto hasSamePages = [&](const Rowset& other) { return ownerOf(other.rows.id) == ownerOf(rowset.rows.id); };
    // Rowsets with id 0 are not compared, so a table can have several of them. For the others the
    // owner of the pages decides, not the id alone.
    if (rowset.rows.id != 0 && std::ranges::any_of(ofTable, hasSamePages)) {
        return;  // its rows would come twice
    }
    // A negative count means that the caller knows none, and what the rowset already says stays.
    if (rowCount >= 0) {
        rowset.rowCount = rowCount;
    }
    ofTable.push_back(std::move(rowset));
}

// For an object without an entry, such as a nameless table, this gives a shared default, so
// callers need no test. The reference stays valid only as long as the entry is not removed.
const CatalogueBuilder::Details& CatalogueBuilder::details(ObjectId object) const {
    static const Details none;
    const auto found = details_.find(object);
    return found != details_.end() ? found->second : none;
}

// --- Objects

void CatalogueBuilder::readObjects() {
    const ObjectTable& table = tables_.objects;
    std::vector<Object>& objects = result_.catalogue.objects;
    // Held back until the walk is over: a key can be read before the table type it belongs to, so
    // its parent can't be judged while records are still coming.
    std::vector<Object> serversOwn;
    walk(table.table, [&](const Record& record, RecordId) {
        Object object;
        object.id = static_cast<ObjectId>(table.id.number(record));
        const std::string_view code = table.type.bytes(record);
        // Without an id nothing could refer to the object, and without a type code nothing could
        // be made of it.
        if (object.id == 0 || code.empty()) {
            return;
        }
        object.type = objectType(code);
        object.schema = static_cast<SchemaId>(table.schema.number(record));
        if (!standsAlone(object.type)) {
            object.parent = static_cast<ObjectId>(table.parent.number(record));
        }
        const auto status = static_cast<std::uint32_t>(table.status.number(record));
        // Entered for the server's own objects as well, even those that are dropped below. Thus
        // addNamelessTables() does not take them for lost tables, and unusedId() does not give
        // their ids away.
        details_[object.id] = {status, static_cast<std::int32_t>(table.column.number(record))};
        object.isSystem = (status & table.systemFlag) != 0 || object.type == ObjectType::SystemTable;
        object.name = table.name.text(record);
        object.isDisabled = object.type == ObjectType::Trigger && (status & table.disabledTriggerFlag) != 0;
        if (hasOptions(object.type)) {
            object.hasAnsiNulls = hasAll(status, table.ansiNullsFlag);
            object.hasQuotedIdentifiers = hasAll(status, table.quotedIdentifierFlag);
        }

        // The server's own views and procedures are in every database and say nothing about this one.
        const bool isServersOwn = object.schema == informationSchema || object.schema == systemSchema;
        (!isServersOwn || object.type == ObjectType::SystemTable || object.type == ObjectType::TableType ? objects
                                                                                                         : serversOwn)
            .push_back(std::move(object));
    });
    sortById(objects);
    // The keys and constraints of table types stand among them.
    std::erase_if(serversOwn, [this](const Object& object) {
        const Object* const parent = result_.catalogue.find(object.parent);
        return parent == nullptr || parent->type != ObjectType::TableType;
    });
    objects.insert(objects.end(), serversOwn.begin(), serversOwn.end());
    // The server's objects were added at the end, so the order must be restored before
    // addNamelessTable() searches for the place of an id.
    sortById(objects);
    addNamelessTables();
}

/// Tables that still have rows, keys or constraints, but whose entry among the objects is lost.
void CatalogueBuilder::addNamelessTables() {
    // The ids are collected first because addNamelessTable() inserts into the objects, which would
    // invalidate a loop over them. The set also takes care that a table with both rows and keys is
    // added once.
    std::set<ObjectId> tables;
    for (const auto& [id, rowsets] : result_.rowsets) {
        if (!rowsets.front().isInternal) {
            tables.insert(id);
        }
    }
    for (const Object& object : result_.catalogue.objects) {
        if (object.parent != 0 && isKeyOrConstraint(object.type)) {
            tables.insert(object.parent);
        }
    }
    for (const ObjectId id : tables) {
        // An id in details_ had an entry among the objects, of whatever type, so it is not lost.
        if (id > firstUserObject && !details_.contains(id)) {
            addNamelessTable(id);
        }
    }
}

// Inserts the table at its place by id, so the objects must be sorted and stay so. Its name stays
// empty. References to objects taken before the call may no longer be valid afterwards.
ObjectId CatalogueBuilder::addNamelessTable(ObjectId id) {
    std::vector<Object>& objects = result_.catalogue.objects;
    Object& object = *objects.emplace(std::ranges::lower_bound(objects, id, {}, &Object::id));
    object.type = ObjectType::Table;
    return object.id = id;
}

// An id counts as taken as soon as it has a rowset. placeOwnerless() therefore gives each new
// table its rowset before it asks again, and gets 101, then 102, if both are free.
ObjectId CatalogueBuilder::unusedId() const {
    ObjectId id = firstUserObject + 1;
    while (details_.contains(id) || result_.rowsets.contains(id)) {
        ++id;
    }
    return id;
}

void CatalogueBuilder::readSchemas() {
    constexpr std::string_view inMemory = "FX";
    const SchemaTable& table = tables_.schemas;
    walk(table.table, [&](const Record& record, RecordId) {
        const std::int64_t kind = table.kind.number(record);
        // The system table holds things of several kinds, told apart by a number. Schemas without
        // a name are left out, as nothing could be created in them.
        if (kind == table.schemaKind && !table.name.text(record).empty()) {
            result_.catalogue.schemas.emplace(static_cast<SchemaId>(table.id.number(record)), table.name.text(record));
        } else if (kind == table.filegroupKind && table.type.bytes(record) == inMemory) {
            result_.catalogue.mayHaveTablesInMemory = true;
        }
    });
}

// --- Columns and types

/// The boot page has it as columns have it, and the backup with its locale. The names in the catalogue have it, too,
/// but those of a contained database, which are compared alike on every server.
void CatalogueBuilder::readCollation() {
    constexpr std::uint32_t rules = 0xFF03F000;  // how to compare
    Collation& own = result_.catalogue.collation;
    own = set_.collation;
    // The number in the boot page comes first. If it is 0, the columns of the system table that
    // lists columns stand in for it, since their names are stored in the database's collation.
    defaultCollation_ = numberAt<std::uint32_t>(records_.bootPage(), bootCollation);
    const auto names = result_.rowsets.find(tables_.columns.table);
    if (defaultCollation_ == 0 && names != result_.rowsets.end()) {
        for (const StoredColumn& column : names->second.front().columns) {
            // The exclusive or leaves the bits in which the two numbers differ, and the mask keeps
            // those that matter. Without a locale from the backup there is nothing to compare
            // with, and each column counts. Taking the maximum passes over columns with collation
            // 0.
            if (own.locale == 0 || ((column.collation ^ own.number) & rules) == 0) {
                defaultCollation_ = std::max(defaultCollation_, column.collation);
            }
        }
    }
    if (defaultCollation_ != 0) {
        // The flag for UTF-8 and the version are kept from the backup's collation in addition to
        // the number found. If none was found, the backup's collation stays as it is.
        own.number = defaultCollation_ | (own.number & (Collation::utf8Flag | Collation::versionMask));
        own = own.sibling(own.number);
    }
}

// Compared with the number as it was found, not with that of the catalogue's collation, to which
// readCollation() may have added bits from the backup.
Collation CatalogueBuilder::collation(std::uint32_t number) const {
    const Collation& own = result_.catalogue.collation;
    return number == defaultCollation_ ? own : own.sibling(number);
}

ColumnType CatalogueBuilder::typeOf(const Record& record, const TypePlaces& places) const {
    ColumnType type;
    type.id = static_cast<TypeId>(places.type.number(record));
    type.length = static_cast<std::int32_t>(places.length.number(record));
    type.precision = static_cast<std::uint8_t>(places.precision.number(record));
    type.scale = static_cast<std::uint8_t>(places.scale.number(record));
    // Only texts have a collation number of their own that is used; other types get the
    // database's. This is why readCollation() has to run before any type is read.
    type.setCollation(isText(type.id) ? collation(static_cast<std::uint32_t>(places.collation.number(record)))
                                      : result_.catalogue.collation);
    return type;
}

void CatalogueBuilder::readUserTypes() {
    const UserTypeTable& table = tables_.userTypes;
    std::vector<UserType>& types = result_.catalogue.userTypes;
    walk(table.table, [&](const Record& record, RecordId) {
        UserType type;
        type.id = static_cast<std::int32_t>(table.id.number(record));
        if (type.id < firstUserType) {
            return;
        }
        type.schema = static_cast<SchemaId>(table.schema.number(record));
        type.name = table.name.text(record);
        type.hasMadeName = type.name.empty();
        if (type.hasMadeName) {
            type.name = madeName(u"Type", type.id);
        }
        type.type = typeOf(record, table.type);
        // The flag says NOT NULL, so a cleared bit means that NULL is allowed.
        type.isNullable = (table.nullability.number(record) & notNullFlag) == 0;
        type.defaultId = static_cast<ObjectId>(table.defaultId.number(record));
        type.ruleId = static_cast<ObjectId>(table.ruleId.number(record));
        types.push_back(std::move(type));
    });
    sortById(types);
    findTablesOfTypes();
}

void CatalogueBuilder::findTablesOfTypes() {
    Catalogue& catalogue = result_.catalogue;
    const auto isTableType = [](const UserType& type) { return type.type.id == TypeId::TableType; };
    // Saves reading the list of tables when no type needs it.
    if (std::ranges::none_of(catalogue.userTypes, isTableType)) {
        return;
    }
    const TablesOfTypes listed = readTablesOfTypes();
    for (UserType& type : catalogue.userTypes) {
        // Where no list tells it, the name does: "TT_", that of the type, "_" and eight digits.
        constexpr std::size_t digits = 8;
        // For a type "Ids" the name must begin with "TT_Ids_" and have 15 characters. The length
        // keeps out the table of a type "Ids_More", which begins the same way.
        const std::u16string start = u"TT_" + type.name + u'_';
        const auto entry = listed.find(type.id);
        const auto isItsTable = [&](const Object& object) {
            return object.type == ObjectType::TableType &&
                   (entry != listed.end()
                        ? object.id == entry->second
                        : object.name.starts_with(start) && object.name.size() == start.size() + digits);
        };
        // With two candidates the type is left without a table rather than given the wrong one.
        if (isTableType(type) && std::ranges::count_if(catalogue.objects, isItsTable) == 1) {
            type.table = std::ranges::find_if(catalogue.objects, isItsTable)->id;
        }
    }
}

void CatalogueBuilder::readColumns() {
    const ColumnTable& table = tables_.columns;
    walk(table.table, [&](const Record& record, RecordId place) {
        const auto object = static_cast<ObjectId>(table.object.number(record));
        Column column;
        column.isDoubtful = records_.isDoubtful(place);
        column.id = static_cast<std::int32_t>(table.id.number(record));
        // Parameters stand in the same system table as columns; a number other than 0 or the
        // column id 0 tells them. Columns of a lost table are kept, as readObjects() has already
        // added a nameless one for it if its rows or keys are there.
        const bool isParameter = table.number.number(record) != 0 || column.id == 0;
        if (isParameter || result_.catalogue.find(object) == nullptr) {
            return;
        }
        column.name = table.name.text(record);
        column.type = typeOf(record, table.type);
        column.isNullable = (table.nullability.number(record) & notNullFlag) == 0;
        const auto status = static_cast<std::uint32_t>(table.status.number(record));
        column.isRowGuid = (status & table.rowGuidFlag) != 0;
        column.isSparse = (status & table.sparseFlag) != 0;
        column.isColumnSet = (status & table.columnSetFlag) != 0;
        if ((status & table.identityFlag) != 0) {
            column.identity = identityOf(column.type, table.identity.bytes(record));
        }
        if ((status & table.computedFlag) != 0) {
            column.isComputed = true;
            const auto rowsets = result_.rowsets.find(object);
            // No flag is asked here: a computed column is persisted if the first rowset of its
            // table has a place for it.
            column.isPersisted = rowsets != result_.rowsets.end() && isStored(rowsets->second.front(), column.id);
        }
        const auto userType = static_cast<std::int32_t>(table.userType.number(record));
        // A user's type is kept by its id beside the basic type. For a CLR type of the server
        // itself the lower id is the more exact one, and replaces the general type.
        if (userType >= firstUserType) {
            column.userType = userType;
        } else if (column.type.id == TypeId::Clr && isClr(static_cast<TypeId>(userType))) {
            column.type.id = static_cast<TypeId>(userType);
        }
        column.defaultId = static_cast<ObjectId>(table.defaultId.number(record));
        column.ruleId = static_cast<ObjectId>(table.ruleId.number(record));
        result_.catalogue.columns[object].push_back(std::move(column));
    });
    for (auto& [object, columns] : result_.catalogue.columns) {
        sortById(columns);
    }
    // The order matters here, too. Rowsets must have their tables before completeColumns() can
    // make columns from them, and it adds columns without names, so names are made up after it.
    // keepOneTimestamp() in turn needs to know which names are made up.
    placeOwnerless();
    completeColumns();
    doubtLayouts();
    for (auto& [object, columns] : result_.catalogue.columns) {
        nameColumns(columns);
        keepOneTimestamp(columns);
    }
}

/// Rows whose table is not told belong to the one table without rows that has their columns, or to a nameless one.
void CatalogueBuilder::placeOwnerless() {
    std::vector<ObjectId> owners;
    // All owners are looked up before any rowset is placed. tableOf() considers only tables
    // without rows, so placing one at once would hide its table from the next, and two rowsets
    // that fit the same table would go unnoticed.
    for (const Rowset& rowset : ownerless_) {
        tell();
        owners.push_back(tableOf(rowset));
    }
    for (std::size_t index = 0; index < ownerless_.size(); ++index) {
        ObjectId owner = owners[index];
        // If two rowsets claim one table, neither gets it: each goes to a nameless table of its
        // own.
        if (owner == 0 || std::count(owners.begin(), owners.end(), owner) != 1) {
            owner = addNamelessTable(unusedId());
        } else {
            ownerless_[index].isGuessed = true;
        }
        result_.rowsets[owner].push_back(std::move(ownerless_[index]));
    }
    ownerless_.clear();
}

/// The only table without rows that has the columns of this rowset; 0 when there is none or more than one.
ObjectId CatalogueBuilder::tableOf(const Rowset& rowset) const {
    const auto isOf = [&](const std::vector<Column>& columns) {
        std::size_t common = 0;
        for (const StoredColumn& stored : rowset.columns) {
            const auto column =
                std::find_if(columns.begin(), columns.end(), [&](const Column& one) { return one.id == stored.id; });
            if (column == columns.end()) {
                // Dropped columns and those with ids of 0 or less are the server's business in the
                // rows and say nothing against the table.
                if (stored.id > 0 && !stored.isDropped) {
                    return false;
                }
                continue;
            }
            // A length of -1, as for varchar(max), is 0 in the layout, which is why the negative
            // one is raised to 0. completeColumns() goes the opposite way.
            if (storedId(column->type.id) != stored.typeId || column->isComputed ||
                std::max(column->type.length, 0) != stored.length ||
                (hasChosenScale(column->type.id) && column->type.scale != stored.scale)) {
                return false;
            }
            ++common;
        }
        // The counts make the match work both ways: a table with 5 columns that are not computed
        // does not fit a rowset with 4 of them. Without the test for 0, an empty layout would fit
        // a table without known columns.
        return common != 0 &&
               common == static_cast<std::size_t>(std::count_if(
                             columns.begin(), columns.end(), [](const Column& column) { return !column.isComputed; }));
    };
    ObjectId owner = 0;
    for (const Object& object : result_.catalogue.objects) {
        if (object.type == ObjectType::Table && !result_.rowsets.contains(object.id) &&
            isOf(result_.catalogue.columnsOf(object.id))) {
            if (owner != 0) {
                return 0;
            }
            owner = object.id;
        }
    }
    return owner;
}

/// Columns whose names are lost still have their place in the rows.
void CatalogueBuilder::completeColumns() {
    for (const auto& [table, rowsets] : result_.rowsets) {
        const Object* const object = result_.catalogue.find(table);
        if (object == nullptr || object->type != ObjectType::Table) {
            continue;
        }
        std::vector<Column>& columns = result_.catalogue.columns[table];
        // Only the columns from the catalogue are searched below, not those added meanwhile;
        // should the layout name an id twice, sortById() keeps the first.
        const std::size_t known = columns.size();
        for (const StoredColumn& stored : rowsets.front().columns) {
            // Worked out anew in each round because push_back() can move the columns and
            // invalidate iterators.
            const auto end = columns.begin() + static_cast<std::ptrdiff_t>(known);
            if (stored.id <= 0 || stored.isDropped ||
                std::any_of(columns.begin(), end, [&](const Column& column) { return column.id == stored.id; })) {
                continue;
            }
            Column column;
            column.id = stored.id;
            column.type.id = static_cast<TypeId>(stored.typeId);
            column.type.length = stored.length != 0 ? stored.length : -1;
            column.type.precision = stored.precision;
            column.type.scale = stored.scale;
            column.type.setCollation(isText(column.type.id) ? collation(stored.collation)
                                                            : result_.catalogue.collation);
            columns.push_back(std::move(column));
        }
        if (columns.size() != known) {
            sortById(columns);
        }
    }
}

/// A layout that contradicts its table's columns has come with another database's page.
void CatalogueBuilder::doubtLayouts() {
    for (auto& [table, rowsets] : result_.rowsets) {
        const std::vector<Column>& columns = result_.catalogue.columnsOf(table);
        for (Rowset& rowset : rowsets) {
            // A doubt from before stays. Columns the catalogue does not know and dropped ones are
            // no contradiction; those made by completeColumns() come from the layout itself.
            rowset.isDoubtful =
                rowset.isDoubtful || std::ranges::any_of(rowset.columns, [&](const StoredColumn& stored) {
                    const auto column = std::ranges::find(columns, stored.id, &Column::id);
                    return column != columns.end() && !stored.isDropped && !isKeptAs(column->type, stored);
                });
        }
    }
}

// --- Texts and constraints

void CatalogueBuilder::readReferences() {
    const ReferenceTable& table = tables_.references;
    walk(table.table, [&](const Record& record, RecordId) {
        const auto object = static_cast<ObjectId>(table.object.number(record));
        const auto named = static_cast<ObjectId>(table.named.number(record));
        const std::int64_t kind = table.kind.number(record);
        // References to or from objects that are not in the catalogue are left out, so both ends
        // can be looked up later.
        if ((kind != 0 && kind != table.boundKind) || result_.catalogue.find(object) == nullptr ||
            result_.catalogue.find(named) == nullptr) {
            return;
        }
        std::vector<ObjectId>& all = result_.catalogue.references[object];
        if (std::find(all.begin(), all.end(), named) == all.end()) {  // each column named has an entry of its own
            all.push_back(named);
        }
    });
}

void CatalogueBuilder::readTexts() {
    struct Piece {
        std::int64_t part;  // of a numbered procedure: the first is the procedure itself
        std::int64_t number;
        RecordId record;
    };
    const TextTable& table = tables_.texts;
    std::map<std::pair<ObjectId, std::int32_t>, std::vector<Piece>> found;  // column 0: of the object itself
    walk(table.table, [&](const Record& record, RecordId id) {
        const std::int64_t kind = table.kind.number(record);
        const Object* const object = result_.catalogue.find(static_cast<ObjectId>(table.object.number(record)));
        if ((kind != table.textKind && kind != table.expressionKind) || object == nullptr) {
            return;
        }
        const std::int64_t part = table.part.number(record);
        // Where texts and expressions have different kinds, the kind decides. Where both share
        // one, the object does: a table has no text of its own, so what is stored for it belongs
        // to a column, whose id is then the part.
        const bool isExpression =
            table.textKind != table.expressionKind ? kind == table.expressionKind : object->type == ObjectType::Table;
        found[{object->id, isExpression ? static_cast<std::int32_t>(part) : 0}].push_back(
            {part, table.piece.number(record), id});
    });
    for (auto& [owner, pieces] : found) {
        // The records come in any order, but a text can be put together only in the order of its
        // pieces. Equal places also become neighbours this way, which std::unique() needs.
        std::sort(pieces.begin(), pieces.end(), [](const Piece& one, const Piece& other) {
            return std::pair(one.part, one.number) < std::pair(other.part, other.number);
        });
        // A page of the catalogue that was split while the backup ran can be there before and after that.
        const auto isSamePlace = [](const Piece& one, const Piece& other) {
            return one.part == other.part && one.number == other.number;
        };
        pieces.erase(std::unique(pieces.begin(), pieces.end(), isSamePlace), pieces.end());
        std::vector<StoredText> texts;
        for (const Piece& piece : pieces) {
            // A new text begins where the part changes: pieces (1, 1), (1, 2), (2, 1) give two
            // texts, the first with two records. The first piece is tested beforehand because it
            // has none before it.
            if (&piece == &pieces.front() || piece.part != (&piece - 1)->part) {
                texts.emplace_back();
            }
            texts.back().pieces.push_back(piece.record);
        }
        if (owner.second == 0) {
            result_.texts[owner.first] = std::move(texts);
        } else {
            // All pieces of an expression have the column's id as their part, so there is exactly
            // one text.
            expressions_[owner] = std::move(texts.front());
        }
    }
}

void CatalogueBuilder::readExpressions() {
    for (const auto& [owner, text] : expressions_) {
        const auto columns = result_.catalogue.columns.find(owner.first);
        if (columns == result_.catalogue.columns.end()) {
            continue;
        }
        for (Column& column : columns->second) {
            // An expression is read only for a column that is computed; any other is passed over.
            if (column.id == owner.second && column.isComputed) {
                column.computed = readPieces(records_, text, layout_).text;
            }
        }
    }
}

void CatalogueBuilder::makeKeys() {
    // Kept in a member because restoreLayouts() needs the indexes again to know the order of the
    // clustered key.
    keyIndexes_ = readKeyIndexes();
    for (const Object& object : result_.catalogue.objects) {
        if (!isKey(object.type)) {
            continue;
        }
        Key key;
        key.id = object.id;
        key.table = object.parent;
        key.isPrimary = object.type == ObjectType::PrimaryKey;
        if (const auto ofTable = keyIndexes_.find(object.parent); ofTable != keyIndexes_.end()) {
            // The index has the name of its key. A primary key is found without it, too: there is one at most.
            const std::vector<KeyIndex>& all = ofTable->second;
            // A heap's entry is no index, and with an empty name it could be taken for that of a
            // nameless key. A key whose index isn't found is still listed, but without columns.
            auto index = std::find_if(all.begin(), all.end(),
                                      [&](const KeyIndex& one) { return one.id != heap && one.name == object.name; });
            if (index == all.end() && key.isPrimary) {
                index = std::find_if(all.begin(), all.end(), [](const KeyIndex& one) { return one.isPrimary; });
            }
            if (index != all.end()) {
                key.isClustered = index->id == clusteredIndex;
                key.columns = index->columns;
            }
        }
        if (key.isPrimary) {
            forbidNulls(key);
        }
        result_.catalogue.keys.push_back(std::move(key));
    }
}

/// A column whose entry is lost is taken to allow NULL, but then it could not be in its primary key again.
void CatalogueBuilder::forbidNulls(const Key& key) {
    const auto columns = result_.catalogue.columns.find(key.table);
    if (columns == result_.catalogue.columns.end()) {
        return;
    }
    for (Column& column : columns->second) {
        // A column with its own entry has told whether it allows NULL, so only those with made-up
        // names are changed.
        if (column.hasMadeName && std::ranges::count(key.columns, column.id, &KeyColumn::column) != 0) {
            column.isNullable = false;
        }
    }
}

/// A table whose columns are known but not their places has them where the server usually puts them, if the places
/// still known and the rows agree.
void CatalogueBuilder::restoreLayouts() {
    // Without units there are no rows to test a guess against, so no layout is restored.
    const bool canRestore = !records_.units().empty();
    for (auto& [table, rowsets] : result_.rowsets) {
        const Object* const object = result_.catalogue.find(table);
        if (object == nullptr || object->type != ObjectType::Table) {
            continue;
        }
        const std::vector<Column>& columns = result_.catalogue.columnsOf(table);
        for (Rowset& rowset : rowsets) {
            std::vector<std::int32_t> lost;
            for (const Column& column : columns) {
                // Computed and sparse columns and column sets are not expected at a usual place in
                // the rows, so the lack of one does not make them lost.
                const bool hasPlace = !column.isComputed && !column.isSparse && !column.isColumnSet;
                if (hasPlace && !isStored(rowset, column.id)) {
                    lost.push_back(column.id);
                }
            }
            if (lost.empty() || (canRestore && restoreLayout(rowset, columns, keyIndexes_[table], lost.size()))) {
                continue;
            }
            for (StoredColumn& column : rowset.columns) {
                column.isKey = false;  // what is left of the key may be the same in many rows
            }
            if (canRestore && !rowset.columns.empty()) {
                for (const std::int32_t id : lost) {  // each row tells that this one can't be read
                    rowset.columns.emplace_back().id = id;
                }
            }
        }
    }
}

bool CatalogueBuilder::restoreLayout(Rowset& rowset, const std::vector<Column>& columns,
                                     const std::vector<KeyIndex>& indexes, std::size_t lostCount) const {
    const auto own =
        std::find_if(indexes.begin(), indexes.end(), [](const KeyIndex& index) { return index.id <= clusteredIndex; });
    // For a heap it is enough to know that it is one, as no key columns go to the front. A
    // clustered index must tell its columns.
    const bool isKeyKnown = own != indexes.end() && (own->id == heap || !own->columns.empty());
    if (rowset.rows.id == 0 || rowset.compression != Compression::None || (!isKeyKnown && lostCount > 1)) {
        return false;  // columns of one type could be taken for each other
    }
    ClusteredKey key;
    if (isKeyKnown) {
        for (const KeyColumn& column : own->columns) {
            key.columns.push_back(column.column);
        }
    }
    // The attempt is made on a copy, so that the rowset is unchanged when no layout fits.
    Rowset restored = rowset;
    const auto isPlaceOf = [&restored](const StoredColumn& known) {
        return std::any_of(restored.columns.begin(), restored.columns.end(), [&](const StoredColumn& one) {
            return one.id == known.id && one.offset == known.offset && one.nullBit == known.nullBit;
        });
    };
    for (const bool isUnique : {true, false}) {  // the rows tell: otherwise they have one column more
        key.isUnique = isUnique;
        restored.columns = usualLayout(columns, key);
        // Each place still known must come out the same, with its offset and its bit for NULL,
        // before the rows are asked. One that differs shows that this table is not laid out in the
        // usual way.
        if (std::all_of(rowset.columns.begin(), rowset.columns.end(), isPlaceOf) &&
            UnitFinder::agree(records_, restored)) {
            rowset = std::move(restored);
            rowset.isGuessed = true;
            return true;
        }
    }
    return false;
}

void CatalogueBuilder::makeForeignKeys() {
    ReferencesByKey references = readReferenceParts();
    // Cuts the bits of the mask out and moves them down: status 0x20 with mask 0x30 gives 2. A
    // mask of 0 means that the layout has no such action; it must be caught, because the shift
    // would then be by all 32 bits, which is undefined.
    const auto action = [](std::uint32_t status, std::uint32_t mask) {
        return mask != 0 ? static_cast<ForeignKey::Action>((status & mask) >> std::countr_zero(mask))
                         : ForeignKey::Action::None;
    };
    for (const Object& object : result_.catalogue.objects) {
        if (object.type != ObjectType::ForeignKey) {
            continue;
        }
        const std::uint32_t status = details(object.id).status;
        // A foreign key whose parts are lost gets empty ones here and is still listed. The columns
        // can be moved out since each object id occurs once.
        ReferenceParts& parts = references[object.id];
        ForeignKey key;
        key.id = object.id;
        key.table = object.parent;
        key.referenced = parts.referenced;
        key.columns = std::move(parts.columns);
        key.referencedColumns = std::move(parts.referencedColumns);
        key.onDelete = action(status, tables_.objects.deleteActions);
        key.onUpdate = action(status, tables_.objects.updateActions);
        key.isDisabled = (status & tables_.objects.disabledFlag) != 0;
        key.isNotTrusted = (status & tables_.objects.notTrustedFlag) != 0;
        result_.catalogue.foreignKeys.push_back(std::move(key));
    }
}

void CatalogueBuilder::makeConstraints() {
    for (const Object& object : result_.catalogue.objects) {
        const bool isCheck = object.type == ObjectType::Check;
        if (!isCheck && object.type != ObjectType::Default) {
            continue;
        }
        // The column and the status were set aside by readObjects(), as Object itself has no place
        // for them.
        const Details& own = details(object.id);
        Constraint constraint;
        constraint.id = object.id;
        constraint.table = object.parent;
        constraint.column = own.column;
        constraint.isDisabled = (own.status & tables_.objects.disabledFlag) != 0;
        constraint.isNotTrusted = (own.status & tables_.objects.notTrustedFlag) != 0;
        constraint.hasServerName = (own.status & tables_.objects.serverNameFlag) != 0;
        (isCheck ? result_.catalogue.checks : result_.catalogue.defaults).push_back(constraint);
    }
}

void CatalogueBuilder::keepNamesApart() {
    Catalogue& catalogue = result_.catalogue;
    // Names can clash only through lost schemas, so with all schemas known nothing is touched.
    if (catalogue.countWithoutSchema() == 0) {
        return;
    }
    separateNames(catalogue.objects, catalogue,
                  [](const Object& object) { return hasRows(object.type) || object.isPartOfTable(); });
    separateNames(catalogue.userTypes, catalogue, [](const UserType&) { return true; });
}

}  // namespace engine
