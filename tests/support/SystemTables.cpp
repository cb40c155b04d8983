/*
 * Keeps the layouts of the system tables as text, one entry per table and range of versions, and
 * turns those that fit a database into SystemTable objects with columns but no rows.
 * systemTables() picks the entries, and the constructor cuts the column text into names, types,
 * nullability and the length of the key. A caller then fills a table with add(), which puts named
 * values into column order and supplies defaults for the rest. sortedRows() orders what was added
 * by the leading key columns.
 */
#include "tests/support/SystemTables.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <stdexcept>

namespace support {

namespace {

// Both ends of the range count, and an id may come back in a later range. Ranges of one id must
// not overlap, or a version would get two tables with that id: 3 is syscolumns up to 589 and
// sysrscols from 590.
struct Definition {
    std::int32_t id;
    std::uint16_t since;  // versions
    std::uint16_t until;
    std::string_view name;
    /// "name type" each; "?" = may be NULL; "@655-661" = only in these versions; "|" ends the clustered key.
    std::string_view columns;
};

// The largest number a version can be, so as an upper end it shuts out none.
constexpr std::uint16_t always = 0xFFFF;

// The marks after a type have a fixed order, as in "rsguid varbinary(16)?@655": the parser cuts
// off the condition first and then looks for the question mark at the end. The bar takes the place
// of a comma, so in sysrowsets the key is rowsetid alone.
constexpr std::array definitions = {
    // The first generation of system tables.
    Definition{1, 0, 589, "sysobjects",
               "id int|name sysname,xtype char(2),userstat smallint,uid smallint,info smallint,status int,"
               "base_schema_ver int,replinfo int,parent_obj int,crdate datetime,ftcatid smallint,schema_ver int,"
               "stats_schema_ver int"},
    Definition{2, 0, 589, "sysindexes",
               "id int,status int,first binary(6),indid smallint|root binary(6),minlen smallint,keycnt smallint,"
               "groupid smallint,dpages int,reserved int,used int,rowcnt bigint,rowmodctr int,reserved3 tinyint,"
               "reserved4 tinyint,xmaxlen smallint,maxirow smallint,OrigFillFactor tinyint,StatVersion tinyint,"
               "reserved2 int,FirstIAM binary(6),impid smallint,lockflags smallint,pgmodctr int,"
               "keys varbinary(1088)?,name sysname?,statblob image?"},
    Definition{3, 0, 589, "syscolumns",
               "id int|xtype tinyint,typestat tinyint,xusertype smallint,length smallint,xprec tinyint,xscale tinyint,"
               "colid smallint,xoffset smallint,bitpos tinyint,reserved tinyint,colstat smallint,cdefault int,"
               "domain int,number smallint,colorder smallint,offset smallint,collationid int,language int,"
               "name sysname?,autoval varbinary(255)?"},
    Definition{4, 0, 589, "systypes",
               "xtype tinyint,status tinyint,xusertype smallint|length smallint,xprec tinyint,xscale tinyint,"
               "tdefault int,domain int,uid smallint,reserved smallint,collationid int,name sysname"},
    Definition{6, 0, 589, "syscomments", "id int,number smallint,colid smallint|status smallint,ctext varbinary(8000)"},
    Definition{8, 0, always, "sysfiles1", "status int,fileid smallint|name nchar(128),filename nchar(260)"},
    Definition{
        10, 0, 589, "sysusers",
        "uid smallint|status smallint,name sysname,sid varbinary(85)?,roles varbinary(2048)?,createdate datetime,"
        "updatedate datetime,altuid smallint,password varbinary(256)?"},
    Definition{12, 0, 589, "sysdepends",
               "id int,depid int,number smallint,depnumber smallint|status smallint,deptype smallint"},
    Definition{14, 0, 589, "sysreferences",
               "constid int|fkeyid int,rkeyid int,rkeyindid smallint,keycnt smallint,forkeys varbinary(32),"
               "refkeys varbinary(32)"},
    // The second.
    Definition{3, 590, always, "sysrscols",
               "rsid bigint@655,rscolid int@655,hbcolid int@655|rcmodified bigint@655,ti int@655,cid int@655,"
               "ordkey smallint@655,maxinrowlen smallint@655,status int@655,offset int@655,nullbit int@655,"
               "bitpos smallint@655,colguid varbinary(16)?@655,dbfragid int@655-661"},
    Definition{4, 590, 654, "sysrowsetcolumns",
               "rowsetid bigint,rowsetcolid int|hobtcolid int,status int,rcmodified bigint,maxinrowlen smallint"},
    Definition{5, 590, always, "sysrowsets",
               "rowsetid bigint|ownertype tinyint,idmajor int,idminor int,numpart int,status int,fgidfs smallint,"
               "rcrows bigint,cmprlevel tinyint@655,fillfact tinyint@655,maxnullbit smallint@655,maxleaf int@655,"
               "maxint smallint@655,minleaf smallint@655,minint smallint@655,rsguid varbinary(16)?@655,"
               "lockres varbinary(8)?@655,dbfragid int@655-661,scope_id int?@706"},
    Definition{7, 590, always, "sysallocunits",
               "auid bigint|type tinyint,ownerid bigint,status int,fgid smallint,pgfirst binary(6),pgroot binary(6),"
               "pgfirstiam binary(6),pcused bigint,pcdata bigint,pcreserved bigint,dbfragid int@655-661"},
    Definition{9, 706, always, "sysseobjvalues",
               "valclass tinyint,id bigint,subid bigint,valnum int|value sql_variant?,imageval varbinary(max)?"},
    Definition{13, 590, 654, "syshobtcolumns",
               "hobtid bigint,hobtcolumnid int|status int,ordkey smallint,xtype tinyint,length smallint,prec tinyint,"
               "scale tinyint,collationid int,offsetleaf smallint,offsetint smallint,bitposleaf tinyint,"
               "bitposint tinyint,nullbitleaf smallint,nullbitint smallint"},
    Definition{
        27, 590, always, "sysowners",
        "id int|name sysname,type char(1),sid varbinary(85)?,password varbinary(256)?,dfltsch sysname?,status int,"
        "created datetime,modified datetime,deflanguage sysname?@706"},
    Definition{
        34, 590, always, "sysschobjs",
        "id int|name sysname,nsid int,nsclass tinyint,status int,type char(2),pid int,pclass tinyint,intprop int,"
        "created datetime,modified datetime,status2 int@706"},
    Definition{41, 590, always, "syscolpars",
               "id int,number smallint,colid int|name sysname?,xtype tinyint,utype int,length smallint,prec tinyint,"
               "scale tinyint,collationid int,status int,maxinrow smallint,xmlns int,dflt int,chk int,"
               "idtval varbinary(64)?"},
    Definition{44, 590, always, "sysnsobjs",
               "class tinyint,id int|name sysname,nsid int,status int,intprop int,created datetime,modified datetime"},
    Definition{49, 590, always, "sysxprops", "class tinyint,id int,subid int|name sysname,value sql_variant?"},
    Definition{50, 590, always, "sysscalartypes",
               "id int|schid int,name sysname,xtype tinyint,length smallint,prec tinyint,scale tinyint,collationid int,"
               "status int,created datetime,modified datetime,dflt int,chk int"},
    Definition{54, 590, always, "sysidxstats",
               "id int,indid int|name sysname?,status int,intprop int,fillfact tinyint,type tinyint,tinyprop tinyint,"
               "dataspace int,lobds int,rowset bigint"},
    Definition{55, 590, always, "sysiscols",
               "idmajor int,idminor int,subid int|status int,intprop int,tinyprop1 tinyint,tinyprop2 tinyint,"
               "tinyprop3 tinyint@706,tinyprop4 tinyint@852"},
    Definition{60, 590, always, "sysobjvalues",
               "valclass tinyint,objid int,subobjid int,valnum int|value sql_variant?,imageval varbinary(max)?"},
    Definition{64, 590, always, "sysclsobjs",
               "class tinyint,id int|name sysname,status int,type char(2),intprop int,created datetime,"
               "modified datetime"},
    Definition{74, 590, always, "syssingleobjrefs",
               "class tinyint,depid int,depsubid int|indepid int,indepsubid int,status int"},
    Definition{75, 590, always, "sysmultiobjrefs",
               "class tinyint,depid int,depsubid int,indepid int,indepsubid int|status int"},
};

// from_chars stops at the first character that is not a digit, so "655-661" gives 655. If it finds
// no number it leaves its target alone, and the caller's default comes back.
std::uint16_t versionIn(std::string_view text, std::uint16_t otherwise) {
    std::from_chars(text.data(), text.data() + text.size(), otherwise);
    return otherwise;
}

// The value for a column that add() was given nothing for. NULL is tried first, so the type only
// matters for columns that don't allow it.
Cell emptyCell(const Column& column) {
    if (column.isNullable) {
        return nullptr;
    }
    // A fixed time keeps the rows the same from one run to the next.
    if (column.type == "datetime") {
        return "2024-05-01 08:30:00.000";
    }
    // The ending covers int, bigint, smallint and tinyint at once. Of the other types, binary(6)
    // becomes "0x", but varbinary(32) becomes an empty text like sysname and char(2), because it
    // doesn't start with "binary".
    const bool isNumber = column.type.ends_with("int");
    return isNumber ? Cell(0) : column.type.starts_with("binary") ? Cell("0x") : Cell("");
}

}  // namespace

// Reads the column text once from left to right and keeps just the columns that exist in the given
// version. The order of the text becomes the order of the cells in each row.
SystemTable::SystemTable(std::int32_t id, std::string_view name, std::string_view columns, std::uint16_t version)
    : id_(id), name_(name) {
    for (std::size_t at = 0; at < columns.size();) {
        // A comma may stand inside brackets, but none of these types has two figures.
        const std::size_t end = std::min(columns.find_first_of(",|", at), columns.size());
        std::string_view field = columns.substr(at, end - at);
        // The separator is looked at before the column is judged, because a bar ends the key even
        // if the column in front of it is left out.
        const bool endsKey = end < columns.size() && columns[end] == '|';
        at = end + 1;

        const std::size_t condition = field.find('@');
        bool isPresent = true;
        if (condition != field.npos) {
            const std::string_view range = field.substr(condition + 1);
            const std::size_t dash = range.find('-');
            // Both ends count: "@655-661" lets in 655 and 661 but not 662. Without a dash, as in
            // "@706", there is no upper end.
            isPresent = version >= versionIn(range, 0) &&
                        (dash == range.npos || version <= versionIn(range.substr(dash + 1), always));
            field = field.substr(0, condition);
        }
        // The question mark is the last character only now that the condition is gone. The flag
        // then serves as the number of characters to take off, 1 or 0.
        const bool isNullable = field.ends_with('?');
        field.remove_suffix(isNullable);
        const std::size_t blank = field.find(' ');
        if (isPresent) {
            Column column;
            column.name = field.substr(0, blank);
            // The length stays part of the type, so "first binary(6)" gives the name "first" and
            // the type "binary(6)".
            column.type = field.substr(blank + 1);
            column.isNullable = isNullable;
            columns_.push_back(std::move(column));
        }
        if (endsKey) {
            // Counts the columns kept so far, not those in the text, so that the number fits the
            // cells of a row.
            keyColumns_ = columns_.size();
        }
    }
}

// Goes through the columns, not the given fields, so the fields may come in any order and each row
// gets one cell per column. A name that the table doesn't have is dropped without a word, so a
// misspelt one shows up only as a default value. If a name is given twice, the first one counts.
void SystemTable::add(std::initializer_list<Field> fields) {
    Row row;
    for (const Column& column : columns_) {
        const auto field =
            std::find_if(fields.begin(), fields.end(), [&](const Field& f) { return f.first == column.name; });
        row.push_back(field == fields.end() ? emptyCell(column) : field->second);
    }
    rows_.push_back(std::move(row));
}

// Sorts the table's own rows and returns a reference to them, not a copy. A later add() or clear()
// changes what the caller sees through it.
const std::vector<Row>& SystemTable::sortedRows() {
    // Cells of the key are compared as numbers, so a layout must have nothing but whole numbers in
    // front of its bar.
    std::stable_sort(rows_.begin(), rows_.end(), [this](const Row& a, const Row& b) {
        for (std::size_t i = 0; i < keyColumns_; ++i) {
            // The first key column that differs decides: (1, 5) comes before (2, 0).
            if (a[i].number() != b[i].number()) {
                return a[i].number() < b[i].number();
            }
        }
        // Rows with equal keys count as equal, and the stable sort leaves them in the order in
        // which they were added.
        return false;
    });
    return rows_;
}

std::vector<SystemTable> systemTables(const Database& database) {
    const std::uint16_t version = database.version;
    // True as soon as one column of one table has a laterValue that isn't NULL. Without such a
    // column sysseobjvalues is left out, even where the version would have it.
    const bool keepsValues = std::ranges::any_of(database.tables, [](const Table& table) {
        return std::ranges::any_of(table.columns, [](const Column& column) { return !column.laterValue.isNull(); });
    });
    std::vector<SystemTable> tables;
    for (const Definition& d : definitions) {
        if (version >= d.since && version <= d.until && (keepsValues || d.name != "sysseobjvalues")) {
            SystemTable table(d.id, d.name, d.columns, version);
            // The range of a table may be wider than that of its columns. For versions 590 to 654
            // sysrscols is chosen, but all its columns need 655, so nothing is left of it and it
            // is dropped here.
            if (!table.columns().empty()) {
                tables.push_back(std::move(table));
            }
        }
    }
    return tables;
}

}  // namespace support
