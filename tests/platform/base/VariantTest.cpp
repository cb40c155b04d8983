/*
 * Checks how values of one kind turn into another, how they compare, how they are counted and how
 * they pass through an archive. Conversions go through Converted, which makes a text of the result
 * or of the error, so one table can hold numbers, dates and failures side by side. The fixture
 * sets the default locale before and after each test, because signs and date order are shared by
 * the whole process. A test that needs other signs or a fixed clock sets them in its own body.
 */
#include "platform/base/variants/Variant.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "platform/base/files/MemoryFile.h"
#include "platform/base/text/HostText.h"

namespace {

// The fields are scale, sign, upper 32 bits and lower 64 bits; the value is the whole number
// divided by ten to the power of the scale. Here that is 1 / 10 = 0.1.
constexpr DECIMAL kTenth = {1, FALSE, 0, 1};
// All 96 bits are set, which gives 79228162514264337593543950335, the greatest whole number a
// DECIMAL holds.
constexpr DECIMAL kLargest = {0, FALSE, 0xFFFFFFFF, ~ULONGLONG{0}};
constexpr DECIMAL kSmallest = {28, TRUE, 0, 1};

std::string TextOf(const _variant_t& value) {
    return ToUtf8(static_cast<CString>(value));
}

/// The converted value as text, or the error's number.
std::string Converted(const _variant_t& value, VARTYPE type) {
    VARIANT result;
    const HRESULT error = VariantChangeType(&result, &value, 0, type);
    // Takes over whatever the conversion left in the result, so that a text in it is freed when
    // the function returns.
    _variant_t owner;
    owner.Attach(result);
    return FAILED(error) ? error == DISP_E_OVERFLOW       ? "overflow"
                           : error == DISP_E_TYPEMISMATCH ? "mismatch"
                                                          : "error"
                         : TextOf(owner);
}

class Variant : public testing::Test {
protected:
    Variant() { SetUserLocale(LocaleSettings()); }
    ~Variant() override { SetUserLocale(LocaleSettings()); }
};

}  // namespace

// Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. Currency keeps four decimals
// by the same rule, so 1234.56785 and 1234.56775 both end as 1234.5678. True is -1 as a number,
// and a date is the count of days since 30 December 1899, so noon adds 0.5.
TEST_F(Variant, ChangesIntoEveryKindOrTellsWhyNot) {
    const double huge = 1e300;
    const struct {
        _variant_t value;
        VARTYPE type;
        const char* expected;
    } cases[] = {
        {5, VT_BSTR, "5"},
        {2.5, VT_I4, "2"},
        {3.5, VT_I4, "4"},
        {-2.5, VT_I2, "-2"},
        {300, VT_UI1, "overflow"},
        {-1, VT_UI4, "overflow"},
        {-1, VT_UI8, "overflow"},
        {huge, VT_I8, "overflow"},
        {huge, VT_R4, "overflow"},
        {std::nan(""), VT_I4, "overflow"},
        {std::numeric_limits<LONGLONG>::min(), VT_DECIMAL, "-9223372036854775808"},
        {~ULONGLONG{0}, VT_UI8, "18446744073709551615"},
        {~ULONGLONG{0}, VT_I8, "overflow"},
        {0.1, VT_DECIMAL, "0.1"},
        {1e20, VT_DECIMAL, "100000000000000000000"},
        {1e20, VT_BSTR, "1E+20"},
        {0.1f, VT_BSTR, "0.1"},
        {u"1,234.56785", VT_CY, "1234.5678"},
        {u"1234.56775", VT_CY, "1234.5678"},
        {u"-0.00005", VT_CY, "0"},
        {u"922337203685477.5807", VT_CY, "922337203685477.5807"},
        {u"922337203685477.5808", VT_CY, "overflow"},
        {u"0.1000", VT_DECIMAL, "0.1"},
        {u"79228162514264337593543950335", VT_DECIMAL, "79228162514264337593543950335"},
        {u"79228162514264337593543950336", VT_DECIMAL, "overflow"},
        {u" 1.5E3 ", VT_R8, "1500"},
        {u"12abc", VT_I4, "mismatch"},
        {u"", VT_I4, "mismatch"},
        {u"", VT_CY, "mismatch"},
        {u"TRUE", VT_BOOL, "-1"},
        {u"0", VT_BOOL, "0"},
        {u"maybe", VT_BOOL, "mismatch"},
        {true, VT_I4, "-1"},
        {_variant_t(1, VT_BOOL), VT_BSTR, "-1"},
        {kTenth, VT_R8, "0.1"},
        {kSmallest, VT_BSTR, "-0.0000000000000000000000000001"},
        {kLargest, VT_I8, "overflow"},
        {CY{-12345}, VT_BSTR, "-1.2345"},
        {CY{-12345}, VT_I4, "-1"},
        {COleDateTime(2024, 5, 5, 13, 0, 0), VT_BSTR, "5/5/2024 1:00:00 PM"},
        {COleDateTime(2024, 5, 5, 12, 0, 0), VT_R8, "45417.5"},
        {u"5/6/2024", VT_DATE, "5/6/2024"},
        {1e9, VT_DATE, "overflow"},
        {_variant_t(), VT_I4, "0"},
        {_variant_t(), VT_BSTR, ""},
        {5, VT_DISPATCH, "error"},
    };
    // The message names both kinds by number, since the table rows have no names of their own.
    for (const auto& [value, type, expected] : cases) {
        EXPECT_EQ(Converted(value, type), expected) << "kind " << value.vt << " to " << type;
    }
    // Null is not empty: the empty value in the table became 0, whereas null refuses to become a
    // number.
    VARIANT null;
    null.vt = VT_NULL;
    EXPECT_EQ(Converted(null, VT_I4), "mismatch");
}

// Reading and writing must use the same signs. "1.234,5" is read as 1234.5 and written without the
// thousands sign. "05.06.2024" comes back unchanged only if the day is taken first, as the short
// date has it, and the missing seconds become 0.
TEST_F(Variant, TextsFollowTheUsersSigns) {
    LocaleSettings settings;
    settings.decimalSign = u",";
    settings.thousandsSign = u".";
    settings.shortDate = u"dd.MM.yyyy";
    settings.time = u"HH:mm:ss";
    SetUserLocale(settings);
    EXPECT_EQ(TextOf(1.5), "1,5");
    // Currency is stored in ten-thousandths: 15000 / 10000 = 1.5.
    EXPECT_EQ(TextOf(CY{15000}), "1,5");
    EXPECT_EQ(Converted(u"1.234,5", VT_R8), "1234,5");
    EXPECT_EQ(Converted(u"1,5E2", VT_R8), "150");
    EXPECT_EQ(Converted(u"05.06.2024 13:07", VT_DATE), "05.06.2024 13:07:00");
}

TEST_F(Variant, KeepsItsValueWhenAChangeFails) {
    _variant_t value(u"text");
    EXPECT_THROW(value.ChangeType(VT_I4), _com_error);
    EXPECT_EQ(TextOf(value), "text");
    // Copying a value onto itself must not free the text before it is read.
    EXPECT_EQ(VariantCopy(&value, &value), S_OK);
    EXPECT_EQ(TextOf(value), "text");
    try {
        static_cast<void>(static_cast<int>(value));
    } catch (const _com_error& error) {
        EXPECT_EQ(error.Error(), DISP_E_TYPEMISMATCH);
        EXPECT_STREQ(error.what(), "Type mismatch.");
    }
    EXPECT_EQ(static_cast<double>(_variant_t(7)), 7.0);
}

TEST_F(Variant, ObjectsAreCounted) {
    struct Counted final : IDispatch {
        ULONG AddRef() override { return ++count; }
        ULONG Release() override { return --count; }
        // Starts at 1 for the test's own hold. The object lives on the stack, so Release only
        // counts and deletes nothing.
        ULONG count = 1;
    } object;
    {
        VARIANT value;
        value.vt = VT_DISPATCH;
        value.pdispVal = &object;
        _variant_t first(value);
        _variant_t second = first;
        EXPECT_EQ(object.count, 3u);
        // The move gives up the reference that second held and takes over the one of first without
        // a new AddRef, so the count falls from 3 to 2. At the end of the block the last counted
        // holder lets go and 1 remains.
        second = std::move(first);
        EXPECT_EQ(object.count, 2u);
    }
    EXPECT_EQ(object.count, 1u);
}

TEST_F(Variant, StoresPlainValuesOnly) {
    const _variant_t values[] = {_variant_t(), 5,         -5.5,  u"te\xD800xt",     true,
                                 kLargest,     kSmallest, CY{7}, COleDateTime(2.5), BYTE{9}};
    CMemFile file;
    CArchive writing(&file, CArchive::store);
    for (const _variant_t& value : values) {
        writing << value;
    }
    VARIANT object;
    object.vt = VT_DISPATCH;
    EXPECT_THROW(writing << object, CNotSupportedException);
    // Writes by hand the kind that was just refused, so that the last read below meets a kind it
    // cannot load.
    writing << WORD{VT_DISPATCH};
    // Closing flushes what the archive still buffers; the file must be complete before it is
    // rewound and read.
    writing.Close();
    file.SeekToBegin();
    CArchive reading(&file, CArchive::load);
    // One variable receives all the values in the order they were written, so each load also has
    // to replace a value of another kind.
    _variant_t read;
    for (const _variant_t& value : values) {
        reading >> read;
        EXPECT_EQ(read.vt, value.vt);
        EXPECT_EQ(TextOf(read), TextOf(value));
    }
    EXPECT_THROW(reading >> read, CArchiveException);
}

// By character codes "B" (66) would come before "a" (97); a dictionary puts a first. A null text
// counts as equal to an empty one.
TEST_F(Variant, TextsCompareAsADictionary) {
    const _variant_t a(u"a"), b(u"B");
    EXPECT_EQ(VarBstrCmp(a.bstrVal, b.bstrVal, LOCALE_USER_DEFAULT, 0), VARCMP_LT);
    EXPECT_EQ(VarBstrCmp(b.bstrVal, a.bstrVal, LOCALE_USER_DEFAULT, 0), VARCMP_GT);
    EXPECT_EQ(VarBstrCmp(nullptr, _variant_t(u"").bstrVal, LOCALE_USER_DEFAULT, 0), VARCMP_EQ);
}

TEST_F(Variant, DatesAreReadAsTheUserWritesThem) {
    const SYSTEMTIME now{2024, 7, 0, 1, 0, 0, 0, 0};
    // Fixes today as 1 July 2024, because "5/6" names no year and takes the current one. A time
    // without a date falls on day zero, 30 December 1899.
    SetFixedLocalTime(&now);
    const struct {
        LPCWSTR text;
        COleDateTime date;
    } cases[] = {
        {u"5/6/2024", {2024, 5, 6, 0, 0, 0}},
        {u"2024-05-06 7:08:09", {2024, 5, 6, 7, 8, 9}},
        {u"May 6, 99 12:30 am", {1999, 5, 6, 0, 30, 0}},
        {u"Monday, 5/6/24 1 PM", {2024, 5, 6, 13, 0, 0}},
        {u"5/6", {2024, 5, 6, 0, 0, 0}},
        {u"23:59", {1899, 12, 30, 23, 59, 0}},
    };
    for (const auto& [text, expected] : cases) {
        COleDateTime date;
        EXPECT_TRUE(date.ParseDateTime(text)) << ToUtf8(std::u16string_view(text));
        EXPECT_EQ(date.m_dt, expected.m_dt) << ToUtf8(std::u16string_view(text));
    }
    // A refused text must also leave the date marked invalid. Among them are a lone number, days
    // that do not exist, such as 2/30, and an hour of 13 together with PM.
    for (const LPCWSTR text : {u"", u"5", u"13/13/2024", u"2/30/2024", u"1/2/3/4", u"25:00", u"13:00 PM", u"soon",
                               u"5?6", u"1:2:3:4", u"PM", u"123456/1/1"}) {
        COleDateTime date;
        EXPECT_FALSE(date.ParseDateTime(text)) << ToUtf8(std::u16string_view(text));
        EXPECT_EQ(date.GetStatus(), COleDateTime::invalid);
    }
    // Ends the fixed date, which would otherwise still hold for the tests that run later in this
    // process.
    SetFixedLocalTime(nullptr);
}
