#include "engine/catalogue/SystemTables.h"

#include "engine/values/Unicode.h"

namespace engine {

namespace {

constexpr SystemTables server2000{
    .objects = {.table = 1,
                .id = fixedAt(4, 4),
                .schema = fixedAt(12, 2),
                .parent = fixedAt(28, 4),
                .type = fixedAt(8, 2),
                .status = fixedAt(16, 4),
                .column = fixedAt(14, 2),
                .name = variable(1),
                .systemFlag = 0x80000000,
                .disabledFlag = 0,
                .notTrustedFlag = 0,
                .serverNameFlag = 0,
                .deleteActions = 0,
                .updateActions = 0,
                .ansiNullsFlag = 0,
                .quotedIdentifierFlag = 0,
                .disabledTriggerFlag = 0x800},
    .columns = {.table = 3,
                .object = fixedAt(4, 4),
                .number = fixedAt(32, 2),
                .id = fixedAt(16, 2),
                .userType = fixedAt(10, 2),
                .nullability = fixedAt(9, 1),
                .status = fixedAt(22, 2),
                .defaultId = fixedAt(24, 4),
                .ruleId = fixedAt(28, 4),
                .name = variable(1),
                .identity = variable(2),
                .type = {.type = fixedAt(8, 1),
                         .length = fixedAt(12, 2),
                         .precision = fixedAt(14, 1),
                         .scale = fixedAt(15, 1),
                         .collation = fixedAt(38, 4)},
                .identityFlag = 0x1,
                .rowGuidFlag = 0,
                .computedFlag = 0x4,
                .sparseFlag = 0,
                .columnSetFlag = 0},
    .userTypes = {.table = 4,
                  .id = fixedAt(6, 2),
                  .schema = fixedAt(20, 2),
                  .nullability = fixedAt(5, 1),
                  .defaultId = fixedAt(12, 4),
                  .ruleId = fixedAt(16, 4),
                  .name = variable(1),
                  .type = {.type = fixedAt(4, 1),
                           .length = fixedAt(8, 2),
                           .precision = fixedAt(10, 1),
                           .scale = fixedAt(11, 1),
                           .collation = fixedAt(24, 4)}},
    .schemas = {.table = 10,
                .kind = {},
                .id = fixedAt(4, 2),
                .name = variable(1),
                .type = {},
                .schemaKind = 0,
                .filegroupKind = -1},
    .references = {.table = 12, .kind = {}, .object = fixedAt(4, 4), .named = fixedAt(8, 4), .boundKind = 0},
    .texts = {.table = 6,
              .kind = {},
              .object = fixedAt(4, 4),
              .part = fixedAt(8, 2),
              .piece = fixedAt(10, 2),
              .form = fixedAt(12, 2),
              .text = variable(1),
              .textKind = 0,
              .expressionKind = 0,
              .firstPiece = 1},
};

constexpr SystemTables server2005{
    .objects = {.table = 34,
                .id = fixedAt(4, 4),
                .schema = fixedAt(8, 4),
                .parent = fixedAt(19, 4),
                .type = fixedAt(17, 2),
                .status = fixedAt(13, 4),
                .column = fixedAt(24, 4),
                .name = variable(1),
                .systemFlag = 0x1,
                .disabledFlag = 0x100,
                .notTrustedFlag = 0x400,
                .serverNameFlag = 0x4,
                .deleteActions = 0xC000,
                .updateActions = 0x3000,
                .ansiNullsFlag = 0x40000,
                .quotedIdentifierFlag = 0x80000,
                .disabledTriggerFlag = 0x100},
    .columns = {.table = 41,
                .object = fixedAt(4, 4),
                .number = fixedAt(8, 2),
                .id = fixedAt(10, 4),
                .userType = fixedAt(15, 4),
                .nullability = fixedAt(27, 1),
                .status = fixedAt(27, 4),
                .defaultId = fixedAt(37, 4),
                .ruleId = fixedAt(41, 4),
                .name = variable(1),
                .identity = variable(2),
                .type = {.type = fixedAt(14, 1),
                         .length = fixedAt(19, 2),
                         .precision = fixedAt(21, 1),
                         .scale = fixedAt(22, 1),
                         .collation = fixedAt(23, 4)},
                .identityFlag = 0x4,
                .rowGuidFlag = 0x8,
                .computedFlag = 0x10,
                .sparseFlag = 0x1000000,
                .columnSetFlag = 0x2000000},
    .userTypes = {.table = 50,
                  .id = fixedAt(4, 4),
                  .schema = fixedAt(8, 4),
                  .nullability = fixedAt(21, 1),
                  .defaultId = fixedAt(41, 4),
                  .ruleId = fixedAt(45, 4),
                  .name = variable(1),
                  .type = {.type = fixedAt(12, 1),
                           .length = fixedAt(13, 2),
                           .precision = fixedAt(15, 1),
                           .scale = fixedAt(16, 1),
                           .collation = fixedAt(17, 4)}},
    .schemas = {.table = 64,
                .kind = fixedAt(4, 1),
                .id = fixedAt(5, 4),
                .name = variable(1),
                .type = fixedAt(13, 2),
                .schemaKind = 50,
                .filegroupKind = 31},
    .references =
        {.table = 75, .kind = fixedAt(4, 1), .object = fixedAt(5, 4), .named = fixedAt(13, 4), .boundKind = 1},
    .texts = {.table = 60,
              .kind = fixedAt(4, 1),
              .object = fixedAt(5, 4),
              .part = fixedAt(9, 4),
              .piece = fixedAt(13, 4),
              .form = variable(1),
              .text = variable(2),
              .textKind = 1,
              .expressionKind = 2,
              .firstPiece = 0},
};

}  // namespace

std::int64_t Place::number(const Record& record) const {
    switch (size) {
        case 1:
            return record.fixed<std::uint8_t>(static_cast<std::size_t>(at));
        case 2:
            return record.fixed<std::int16_t>(static_cast<std::size_t>(at));
        case 4:
            return record.fixed<std::int32_t>(static_cast<std::size_t>(at));
        case 8:
            return record.fixed<std::int64_t>(static_cast<std::size_t>(at));
        default:
            return 0;
    }
}

std::string_view Place::bytes(const Record& record) const {
    return size != 0 ? record.fixedBytes(static_cast<std::size_t>(at), size)
                     : record.variable(static_cast<std::size_t>(at)).bytes;
}

std::u16string Place::text(const Record& record) const {
    constexpr std::size_t longest = 128 * sizeof(char16_t);
    return fromStored(bytes(record).substr(0, longest));
}

const SystemTables& systemTables(Layout layout) {
    return layout == Layout::Server2000 ? server2000 : server2005;
}

}  // namespace engine
