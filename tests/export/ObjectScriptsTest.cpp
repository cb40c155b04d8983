/*
 * Checks how appendType writes a column type with its length: sound lengths are stated, while
 * impossible ones give the varying type with max, which can hold whatever the rows contain.
 */
#include "export/ObjectScripts.h"

#include <gtest/gtest.h>

using engine::ColumnType;
using engine::TypeId;

namespace {

/// A type that the server refuses would cost the table, and with it all of its rows.
TEST(ObjectScripts, StateNoLengthThatIsDamage) {
    struct Case {
        ColumnType type;
        std::u16string text;
    };
    // Lengths are in bytes, so 20 gives nvarchar(10). Length 1 is half a character of nchar, and
    // 8001 is one over the limit; -1 means max for varying types only.
    for (const Case& one : {Case{{TypeId::NVarChar, 20}, u"nvarchar(10)"},
                            {{TypeId::NVarChar, -1}, u"nvarchar(max)"},
                            {{TypeId::Binary, 8000}, u"binary(8000)"},
                            {{TypeId::NVarChar, 0}, u"nvarchar(max)"},
                            {{TypeId::NChar, 1}, u"nvarchar(max)"},
                            {{TypeId::Char, -1}, u"varchar(max)"},
                            {{TypeId::Binary, 0}, u"varbinary(max)"},
                            {{TypeId::VarChar, 8001}, u"varchar(max)"}}) {
        std::u16string text;
        exporting::appendType(text, one.type);
        EXPECT_EQ(text, one.text);
    }
}

}  // namespace
