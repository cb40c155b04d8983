/*
 * Types key sequences into a CZavuCalculatorLogic and compares the text it would show, without a
 * window. Type translates a line of words into calls of Press and PressDigit, and After does so on
 * a new calculator and returns the text as UTF-8. The tables pair such lines with the expected
 * text. Every test sets up a UserLocale before it makes a calculator, because decimal and grouping
 * signs depend on the user's settings.
 */
#include "uilib/controls/edits/CalculatorLogic.h"

#include <gtest/gtest.h>

#include <map>
#include <sstream>

#include "platform/base/text/HostText.h"
#include "tests/platform/base/UserLocale.h"

namespace {

using Key = CZavuCalculatorLogic::Key;

const std::map<std::string, Key> kKeys = {
    {"CE", Key::ClearEntry}, {"C", Key::Clear},        {"MC", Key::MemoryClear},  {"MR", Key::MemoryRecall},
    {"M+", Key::MemoryAdd},  {"+", Key::Add},          {"-", Key::Subtract},      {"*", Key::Multiply},
    {"/", Key::Divide},      {"+/-", Key::Negate},     {"Sqrt", Key::SquareRoot}, {"%", Key::Percent},
    {"=", Key::Equals},      {"1/x", Key::Reciprocal}, {"<-", Key::Backspace},    {"Sin", Key::Sine},
    {"Cos", Key::Cosine},    {"X^3", Key::Cube},       {"10^x", Key::PowerOfTen}, {"Ln", Key::NaturalLogarithm},
    {"Log", Key::Logarithm}, {"Pi", Key::Pi},
};

/// Keys with blanks between them; numbers are typed digit by digit.
void Type(CZavuCalculatorLogic& calculator, const std::string& keys) {
    std::istringstream words(keys);
    for (std::string word; words >> word;) {
        // The whole word is looked up first, so "10^x" and "1/x" are keys and not digits. What
        // isn't found is typed sign by sign: "2.5" becomes digit 2, the point, digit 5.
        if (const auto key = kKeys.find(word); key != kKeys.end()) {
            calculator.Press(key->second);
            continue;
        }
        for (const char sign : word) {
            // A word that is neither a key nor a number would end up here as digits outside 0 to
            // 9, so a new key needs its entry in kKeys first.
            sign == '.' ? calculator.Press(Key::Point) : calculator.PressDigit(sign - '0');
        }
    }
}

std::string After(const std::string& keys) {
    // A new calculator for each line keeps memory, errors and pending operations from reaching the
    // next case.
    CZavuCalculatorLogic calculator;
    Type(calculator, keys);
    return ToUtf8(calculator.GetText());
}

TEST(CalculatorLogicTest, KeysGiveTheRightAnswer) {
    const UserLocale american;
    // Some of the rows, traced. "10 - 3 = = =" repeats the last operation: 7, 4, 1. "5 + = ="
    // takes the shown 5 as the second number, too, and goes on adding it: 10, 15. In "10 - 3 = +/-
    // =" the result 7 becomes -7, and taking 3 away again gives -10. "200 + 10 %" turns the 10
    // into a tenth of 200, so the sum is 220. "12 M+ 5 MR 3" appends to the recalled number: 123.
    const std::pair<const char*, const char*> cases[] = {
        // One operation after the other, repeated by "=".
        {"2 + 3 +", "5"},
        {"2 + 3 + 4 =", "9"},
        {"10 - 3 =", "7"},
        {"10 - 3 = =", "4"},
        {"10 - 3 = = =", "1"},
        {"40 / 2 = =", "10"},
        {"5 + =", "10"},
        {"5 + = =", "15"},
        {"5 + * 3 =", "15"},
        {"10 - 3 = +/- =", "-10"},
        // After "=" a new number begins a new calculation.
        {"2 + 3 = 4 * 2 =", "8"},
        {"10 - 3 = 20 =", "20"},
        {"2 + 3 = + 4 =", "9"},
        {"2 + 3 = CE =", "0"},
        {"7 * 6 = Pi =", "3.14159265358979"},
        // Keys that change the number count as having put one in.
        {"10 + 5 +/- + 1 =", "6"},
        {"2 + 9 Sqrt + 1 =", "6"},
        {"200 + 10 % =", "220"},
        {"10 + 5 CE + 1 =", "11"},
        {"10 + 5 CE 7 =", "17"},
        {"8 1/x", "0.125"},
        {"3 X^3", "27"},
        {"100 Log", "2"},
        // Memory.
        {"2 + 3 M+ =", "5"},
        {"2 + 3 = M+ C MR", "5"},
        {"12 M+ 5 MR", "12"},
        {"12 M+ 5 MR 3", "123"},
        {"12 M+ + MR 3", "3"},
        {"12 M+ MC MR", "0"},
        // Typing.
        {"2.5 * 2 =", "5"},
        {". 5 0", "0.50"},
        {"1.2.3", "1.23"},
        {"007", "7"},
        {"123 <- <-", "1"},
        {"1 <- <- 4", "4"},
        {"6 * 7 = <-", "42"},
        {"6 * 7 = 7", "7"},
        {"5 +/- M+ 1 MR <- <-", "0"},
        // Fifteen digits are shown, without the noise behind them.
        {"0.1 + 0.2 =", "0.3"},
        {"51.38 - 49.66 =", "1.72"},
        {"123456789012345 - 123456789012344 =", "1"},
        {"1 / 3 =", "0.333333333333333"},
        {"2 / 3 * 1000000 =", "666666.666666667"},
        {"7 10^x 1/x", "0.0000001"},
        {"22 10^x", "10000000000000000000000"},
        {"2 * 22 10^x =", "2.000000e+22"},
        {"20 10^x 1/x", "1.000000e-20"},
        {"0 +/-", "0"},
        // Where there is no answer, only the clearing keys help.
        {"1 / 0 =", "Error"},
        {"1 / 0 = 5 + 3 =", "Error"},
        {"1 / 0 = CE", "0"},
        {"1 / 0 + C 4 + 5 =", "9"},
        {"1 / 0 = CE 5 =", "5"},
        {"0 1/x", "Error"},
        {"4 +/- Sqrt", "Error"},
        {"0 Ln", "Error"},
        {"1 +/- Log", "Error"},
        {"999 10^x", "Error"},
    };
    for (const auto& [keys, shown] : cases) {
        EXPECT_EQ(After(keys), shown) << keys;
    }
}

TEST(CalculatorLogicTest, TextsOpenAsOnePlainNumberOrAsNone) {
    const UserLocale american;
    // A comma is a decimal sign in "12,5" but groups digits in "1,234.56". Text around a number,
    // other notations and values too large for a double such as 1e999 open as 0.
    const std::pair<LPCWSTR, const char*> cases[] = {
        {u"12.3", "12.3"},   {u"12,5", "12.5"}, {u" -7 ", "-7"}, {u"", "0"},         {u"1,234.56", "1234.56"},
        {u"12 apples", "0"}, {u"nan", "0"},     {u"0x10", "0"},  {u"1.5e3", "1500"}, {u"1e999", "0"},
    };
    for (const auto& [text, shown] : cases) {
        CZavuCalculatorLogic calculator;
        calculator.Open(text);
        EXPECT_EQ(ToUtf8(calculator.GetText()), shown) << ToUtf8(CString(text));
        // With no operation pending, "=" has nothing to calculate, so an opened number must still
        // count as unchanged.
        calculator.Press(Key::Equals);
        EXPECT_FALSE(calculator.IsChanged()) << ToUtf8(CString(text));
    }
}

TEST(CalculatorLogicTest, OnlyKeysThatCalculateChangeTheNumber) {
    const UserLocale american;
    CZavuCalculatorLogic calculator;
    calculator.Open(u"12.3");
    // Adding to the memory reads the number without changing it.
    Type(calculator, "M+");
    EXPECT_TRUE(calculator.HasMemory());
    EXPECT_FALSE(calculator.IsChanged());
    // "+ =" adds the shown number to itself: 12.3 + 12.3 = 24.6.
    Type(calculator, "+ =");
    EXPECT_TRUE(calculator.IsChanged());
    EXPECT_EQ(ToUtf8(calculator.GetText()), "24.6");
}

}  // namespace
