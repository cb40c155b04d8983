#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "tests/support/Description.h"

namespace support {

/// A system table of one server version and the rows that a backup shall have in it.
class SystemTable {
public:
    using Field = std::pair<std::string_view, Cell>;

    SystemTable(std::int32_t id, std::string_view name, std::string_view columns, std::uint16_t version);

    std::int32_t id() const { return id_; }
    const std::string& name() const { return name_; }
    const std::vector<Column>& columns() const { return columns_; }

    /// Columns not named are NULL, or 0 where the table does not allow that. Columns that this version of the table
    /// does not have are left out.
    void add(std::initializer_list<Field> fields);

    /// In the order of the clustered key, which is what stands in front: the leading whole numbers.
    const std::vector<Row>& sortedRows();
    void clear() { rows_.clear(); }

private:
    std::int32_t id_;
    std::string name_;
    std::vector<Column> columns_;
    std::size_t keyColumns_ = 0;
    std::vector<Row> rows_;
};

/// The tables of a version, in the order of their ids.
std::vector<SystemTable> systemTables(const Database& database);

}  // namespace support
