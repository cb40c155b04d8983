/*
 * Empties the system tables, then hands them to the writer for the server generation of the plan.
 * Both writers come back here for what they share: they find a table by its name, add rows to it,
 * and turn identities, type codes and source texts into stored form. Nothing is kept between calls
 * except the rows in the tables.
 */
#include "tests/support/SystemRows.h"

#include <algorithm>

#include "tests/support/Bytes.h"
#include "tests/support/Encoding.h"

namespace support {

// The writers only add rows, so without the clearing a second call would leave the rows of the
// first beside the new ones.
void describeDatabase(Plan& plan, std::vector<SystemTable>& tables) {
    for (SystemTable& table : tables) {
        table.clear();
    }
    (plan.isServer2000() ? describeDatabase2000 : describeDatabase2005)(plan, tables);
}

// The name has to be among the tables, because the search result is dereferenced at once.
SystemTable& tableNamed(std::vector<SystemTable>& tables, std::string_view name) {
    return *std::find_if(tables.begin(), tables.end(), [&](const SystemTable& t) { return t.name() == name; });
}

// Last value, seed and increment, then a byte that is 1 as long as there is no last value. The
// seed stands in for a missing last value, so that three numbers are present either way. Without
// an identity the cell is null.
Cell identityValue(const PlannedColumn& column) {
    const std::optional<Identity>& identity = column.column->identity;
    if (!identity) {
        return nullptr;
    }
    const bool isDecimal = column.type.id == type_id::decimal || column.type.id == type_id::numeric;
    const auto number = [&](std::int64_t value) {
        if (!isDecimal) {
            return column.type.encode(Cell(std::to_string(value)));
        }
        constexpr char size = 5;
        const std::string head{size, static_cast<char>(column.type.precision), static_cast<char>(column.type.scale)};
        return head + SqlType::parse("decimal(38)", 0).encode(Cell(std::to_string(value)));
    };
    return Cell::stored(number(identity->last.value_or(identity->seed)) + number(identity->seed) +
                        number(identity->increment) + std::string(1, identity->last ? '\0' : '\1'));
}

std::string paddedTypeCode(const std::string& type) {
    return type.size() == 1 ? type + " " : type;
}

std::vector<const char*> systemTypes(const Plan& plan) {
    std::vector<const char*> names = {"image",         "text",     "uniqueidentifier",
                                      "tinyint",       "smallint", "int",
                                      "smalldatetime", "real",     "money",
                                      "datetime",      "float",    "sql_variant",
                                      "ntext",         "bit",      "decimal",
                                      "smallmoney",    "bigint",   "varbinary",
                                      "varchar",       "binary",   "char",
                                      "timestamp",     "nvarchar", "nchar"};
    if (!plan.isServer2000()) {
        names.push_back("xml");
    }
    names.push_back("sysname");
    return names;
}

// The low bytes are gathered on trial, and a single high byte other than zero sends the whole text
// to UTF-16. U+00E9 is stored as the one byte E9, while U+20AC needs two.
StoredText storedText(const std::string& text) {
    const std::string wide = utf16(text);
    StoredText stored{.bytes = {}, .isNarrow = true};
    for (std::size_t i = 0; i < wide.size(); i += 2) {
        stored.isNarrow = stored.isNarrow && wide[i + 1] == 0;
        stored.bytes += wide[i];
    }
    if (!stored.isNarrow) {
        stored.bytes = wide;
    }
    return stored;
}

StoredText storedText(const PlannedObject& object) {
    StoredText stored = storedText(object.text);
    if (object.isEncrypted) {
        // The noise starts from the same number on each call, so a text gives the same bytes every
        // time. Length and isNarrow stay those of the plain text.
        std::uint32_t noise = 0x9E37'79B9;
        for (char& byte : stored.bytes) {
            noise = noise * 1'664'525 + 1'013'904'223;
            byte = static_cast<char>(byte ^ noise >> 24);
        }
    }
    return stored;
}

}  // namespace support
