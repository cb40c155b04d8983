/*
 * Runs a pocket calculator: keys and numbers come in, and a display text and a value come out.
 * m_dNumber is the value on the display and m_strShown its text, m_dOperand and m_nPendingOp hold
 * the other half of an unfinished calculation, and flags tell whether a digit starts a new number,
 * whether an operand has been put in since the last operation, and whether Equals repeats. Results
 * pass through SetNumber and typed text through SetTyped. Operations run in the order they are
 * pressed, without precedence: 2 + 3 * 4 gives 20.
 */
#include "uilib/controls/edits/CalculatorLogic.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <optional>
#include <string>

#include "platform/base/text/UserNumber.h"
#include "platform/base/time/Locale.h"

namespace {

/// The whole text has to be one number.
std::optional<double> Parse(const CString& text) {
    std::string plain;
    for (int index = 0; index < text.GetLength(); ++index) {
        const WCHAR sign = text[index];
        // This also keeps out "inf" and "nan", which from_chars would accept, and guarantees that
        // narrowing to char loses nothing.
        if ((sign < u'0' || sign > u'9') && sign != u'.' && sign != u'-' && sign != u'+' && sign != u'e') {
            return std::nullopt;
        }
        plain += static_cast<char>(sign);
    }
    double number = 0;
    const char* const end = plain.data() + plain.size();
    const auto [stop, error] = std::from_chars(plain.data(), end, number);
    // Empty text and values beyond the range of a double give an error, and "12-3" stops early at
    // its second sign; none of them counts as a number.
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

/// The last digits of a binary fraction are noise: 12.3 has to stay 12.3.
constexpr int kDigits = 15;
// Larger numbers are written with an exponent, and a format set through SetFormat is not applied
// to them.
constexpr double kLargestInFull = 1e22;

std::string Format(double number) {
    constexpr int kSmallestExponentInFull = -kDigits;
    constexpr int kDecimalsBesideExponent = 6;

    char buffer[32];
    const auto print = [&](int decimals) {
        const auto end =
            std::to_chars(buffer, std::end(buffer), std::abs(number), std::chars_format::scientific, decimals).ptr;
        return std::string(buffer, end);
    };
    // Taking the exponent from the rounded text lets a carry reach it: 0.9999999999999999 prints
    // as 1.00000000000000e+00 and is shown as 1.
    const std::string printed = print(kDigits - 1);  // d.ddde+xx
    const std::size_t mark = printed.find('e');
    int exponent = 0;
    // from_chars accepts a leading minus but not a leading plus.
    const char* const exponentDigits = printed.data() + mark + 1;
    std::from_chars(*exponentDigits == '+' ? exponentDigits + 1 : exponentDigits, printed.data() + printed.size(),
                    exponent);
    // The digits are those of the absolute value. Negative zero is not below 0 and so is shown
    // without a sign.
    const std::string sign = number < 0 ? "-" : "";
    if (std::abs(number) > kLargestInFull || (number != 0 && exponent < kSmallestExponentInFull)) {
        return sign + print(kDecimalsBesideExponent);
    }

    std::string digits = printed.substr(0, 1) + printed.substr(2, mark - 2);
    // For 0 this removes all the digits, and the padding further down puts a single one back.
    digits.erase(digits.find_last_not_of('0') + 1);
    // 0.05 has the digits "5" and the exponent -2, so one zero goes between the point and the
    // digits.
    if (exponent < 0) {
        return sign + "0." + std::string(static_cast<std::size_t>(-exponent - 1), '0') + digits;
    }
    // 12.3 has the digits "123" and the exponent 1, so two of them stand before the point. 1200
    // has "12" and the exponent 3, and is filled up with two zeros.
    const auto whole = static_cast<std::size_t>(exponent) + 1;
    if (digits.size() <= whole) {
        return sign + digits + std::string(whole - digits.size(), '0');
    }
    return sign + digits.substr(0, whole) + "." + digits.substr(whole);
}

/// A sum or difference is as exact as the larger of its numbers: 51.38 - 49.66 is 1.72, without the noise that comes
/// into sight where the first digits cancel out.
double AsExactAs(double result, double first, double second) {
    constexpr double kMostDecimals = 30;
    const double largest = std::max(std::abs(first), std::abs(second));
    // For 51.38 the logarithm rounds down to 1, which leaves 13 decimals. Two zeros give -1, and
    // so do numbers from 1e15 on; the result is then returned as it is.
    const double decimals = largest > 0 ? kDigits - 1 - std::floor(std::log10(largest)) : -1;
    if (!std::isfinite(result) || decimals < 0 || decimals > kMostDecimals) {
        return result;
    }
    char digits[64];
    // Printing with that many decimals and reading the text back gives the double nearest to the
    // rounded decimal number.
    const auto end =
        std::to_chars(digits, std::end(digits), result, std::chars_format::fixed, static_cast<int>(decimals)).ptr;
    std::from_chars(digits, end, result);
    return result;
}

CString FormatAs(const CString& format, double number) {
    CString text;
    text.Format(format, number);
    // Zeros at the end of an exponent count.
    if (text.Find(u'.') >= 0 && text.FindOneOf(u"eE") < 0) {
        // Zeros go before the point: "12.000" becomes "12." and then "12". The test for a point
        // keeps the zeros of "1200".
        text.TrimRight(u'0');
        text.TrimRight(u'.');
    }
    return text;
}

/// Keys that make another number of the one on the display. Where there is no answer, the result is not finite.
struct Function {
    CZavuCalculatorLogic::Key key;
    double (*calculate)(double);
};
using Key = CZavuCalculatorLogic::Key;
// Angles are in radians. The root of -1 or the reciprocal of 0 is passed on as it comes, and
// SetNumber turns it into the error state.
constexpr Function kFunctions[] = {
    {Key::Negate, [](double number) { return -number; }},
    {Key::SquareRoot, [](double number) { return std::sqrt(number); }},
    {Key::Reciprocal, [](double number) { return 1 / number; }},
    {Key::Sine, [](double number) { return std::sin(number); }},
    {Key::Cosine, [](double number) { return std::cos(number); }},
    {Key::Tangent, [](double number) { return std::tan(number); }},
    {Key::Square, [](double number) { return number * number; }},
    {Key::Cube, [](double number) { return number * number * number; }},
    {Key::Exponential, [](double number) { return std::exp(number); }},
    {Key::PowerOfTen, [](double number) { return std::pow(10, number); }},
    {Key::NaturalLogarithm, [](double number) { return std::log(number); }},
    {Key::Logarithm, [](double number) { return std::log10(number); }},
};

}  // namespace

double CZavuCalculatorLogic::ReadNumber(const CString& text) {
    if (const std::optional<double> number = ReadUserNumber<double>(text.View())) {
        return *number;
    }
    // The second attempt takes a comma for a point, so "1,5" can be read as 1.5. Text that still
    // is no number counts as 0 and not as an error.
    CString plain = text;
    plain.Trim();
    plain.Replace(u',', u'.');
    return Parse(plain).value_or(0);
}

double CZavuCalculatorLogic::ReadPlainNumber(const CString& text) {
    // The plain form goes first, so "1.234" is read with a decimal point even where the user's
    // locale groups thousands with one.
    const std::optional<double> number = Parse(CString(text).Trim());
    return number ? *number : ReadNumber(text);
}

CString CZavuCalculatorLogic::GetText() const {
    CString text = m_bError ? CString(u"Error") : m_strShown;
    // m_strShown keeps its point internally, because Parse and PressPoint look for that sign; the
    // user's decimal sign is put in only on the way out.
    text.Replace(u".", GetUserLocale().decimalSign);
    return text;
}

// Puts everything back to its initial state, the format and the memory included, so SetFormat has
// to come after it.
void CZavuCalculatorLogic::Open(double number) {
    *this = {};
    SetNumber(number);
}

void CZavuCalculatorLogic::SetFormat(const CString& format) {
    m_strFormat = format;
    SetNumber(m_dNumber);
}

void CZavuCalculatorLogic::Enter(double number) {
    BeginNumber();
    SetNumber(number);
}

void CZavuCalculatorLogic::SetNumber(double number) {
    m_dNumber = number;
    m_bNewNumber = true;
    // In the error state m_strShown keeps its old text, and GetText shows the error instead. The
    // next finite number that is set ends the state.
    m_bError = !std::isfinite(number);
    if (m_bError) {
        m_nPendingOp = Operation::None;
    } else {
        const bool isOwn = !m_strFormat.IsEmpty() && std::abs(number) <= kLargestInFull;
        m_strShown = isOwn ? FormatAs(m_strFormat, number) : CString(Format(number).c_str());
    }
}

/// What was typed stays as it is: "0.50" does not become "0.5" under the user's fingers.
void CZavuCalculatorLogic::SetTyped(const CString& text) {
    // Text that is no number is dropped, and the key then has no effect, as with a digit that
    // would take the number beyond the range of a double.
    if (const std::optional<double> number = Parse(text)) {
        m_strShown = text;
        m_dNumber = *number;
    }
}

/// The user puts in a number instead of going on with the one on the display.
void CZavuCalculatorLogic::BeginNumber() {
    // After Equals a new number starts a new calculation, so the operation kept for repeating is
    // given up.
    if (m_bRepeat) {
        m_nPendingOp = Operation::None;
        m_bRepeat = false;
    }
    m_bHasOperand = true;
    m_bChanged = true;
}

void CZavuCalculatorLogic::PressDigit(int digit) {
    if (m_bError) {
        return;
    }
    BeginNumber();
    // This is read before the flag is cleared. A lone 0 is replaced, so that 0 and 5 give "5" and
    // not "05".
    const bool isFirst = m_bNewNumber || m_strShown == u"0";
    m_bNewNumber = false;
    SetTyped((isFirst ? CString() : m_strShown) + CString(static_cast<WCHAR>(u'0' + digit)));
}

void CZavuCalculatorLogic::PressPoint() {
    BeginNumber();
    if (m_bNewNumber) {
        // The point is no longer a lone "0", so a following 5 is appended and gives "0.5".
        SetTyped(u"0.");
    } else if (m_strShown.Find(u'.') < 0) {
        SetTyped(m_strShown + u".");
    }
    m_bNewNumber = false;
}

void CZavuCalculatorLogic::PressBackspace() {
    // A result cannot be shortened, only a number that is being typed.
    if (m_bNewNumber) {
        return;
    }
    const CString rest = m_strShown.Left(m_strShown.GetLength() - 1);
    // A recalled -7 leaves only its minus sign, which is no number, and becomes 0.
    SetTyped(rest.IsEmpty() || rest == u"-" ? CString(u"0") : rest);
}

void CZavuCalculatorLogic::Press(Key key) {
    // After an error the two clearing keys are the way out; the others are ignored here.
    if (m_bError && key != Key::ClearEntry && key != Key::Clear) {
        return;
    }
    switch (key) {
        case Key::Clear:
            m_dOperand = 0;
            m_nPendingOp = Operation::None;
            [[fallthrough]];
        case Key::ClearEntry:
            // Clear also arrives here after dropping the operation. ClearEntry alone keeps it: 8 +
            // 5, ClearEntry, 3 and Equals give 11.
            Enter(0);
            return;
        case Key::MemoryClear:
            m_dMemory = 0;
            return;
        case Key::MemoryRecall:
            RecallMemory();
            return;
        case Key::MemoryAdd:
            AddToMemory();
            return;
        case Key::Add:
            Choose(Operation::Add);
            return;
        case Key::Subtract:
            Choose(Operation::Subtract);
            return;
        case Key::Multiply:
            Choose(Operation::Multiply);
            return;
        case Key::Divide:
            Choose(Operation::Divide);
            return;
        case Key::Point:
            PressPoint();
            return;
        case Key::Equals:
            PressEquals();
            return;
        case Key::Backspace:
            PressBackspace();
            return;
        case Key::Pi:
            Enter(std::numbers::pi);
            return;
        case Key::Percent:
            m_bHasOperand = m_bChanged = true;
            // The share is taken of the stored operand: 200 + 10 and Percent show 20, and Equals
            // then gives 220. Right after Clear the operand is 0, and so is the result.
            SetNumber(m_dNumber * m_dOperand / 100);
            return;
        default:
            m_bHasOperand = m_bChanged = true;
            // The search result is used without a test, so a key without a case of its own must
            // have an entry in kFunctions. The repeat flag stays: after 10 - 3 = 7, Negate and
            // Equals give -10.
            SetNumber(std::ranges::find(kFunctions, key, &Function::key)->calculate(m_dNumber));
            return;
    }
}

/// Two operations in a row only replace the first.
void CZavuCalculatorLogic::Choose(Operation operation) {
    // In 2 + 3 - the second operation first completes the sum to 5. After Equals the result is
    // only taken over as the left operand, without running the old operation again.
    if (m_bHasOperand && !m_bRepeat) {
        ApplyPendingOperation();
    }
    if (m_bError) {
        return;
    }
    m_nPendingOp = operation;
    m_dOperand = m_dNumber;
    m_bNewNumber = true;
    m_bRepeat = false;
    m_bHasOperand = false;
}

void CZavuCalculatorLogic::ApplyPendingOperation() {
    // The first time the operand is on the left, repeated it is on the right: 10 - 3 = 7, 7 - 3 = 4.
    const double left = m_bRepeat ? m_dNumber : m_dOperand;
    const double right = m_bRepeat ? m_dOperand : m_dNumber;
    switch (m_nPendingOp) {
        case Operation::None:
            // Leaves without touching m_bChanged or the text on the display.
            return;
        case Operation::Add:
            SetNumber(AsExactAs(left + right, left, right));
            break;
        case Operation::Subtract:
            SetNumber(AsExactAs(left - right, left, right));
            break;
        case Operation::Multiply:
            SetNumber(left * right);
            break;
        case Operation::Divide:
            SetNumber(left / right);
            break;
    }
    m_bChanged = true;
}

void CZavuCalculatorLogic::PressEquals() {
    // The right operand is saved first, since the calculation overwrites m_dNumber. 5 + and Equals
    // use 5 twice and show 10; the next Equals shows 15.
    const double second = m_bRepeat ? m_dOperand : m_dNumber;
    ApplyPendingOperation();
    if (m_bError) {
        return;
    }
    // Even without an operation this ends the typing and tidies the text, so "0.50" becomes "0.5".
    SetNumber(m_dNumber);
    m_dOperand = second;
    m_bRepeat = true;
}

void CZavuCalculatorLogic::Complete() {
    // After Equals the result is already complete, and running the operation again would change
    // it. The operation is kept, so Equals can still repeat it.
    if (!m_bRepeat) {
        ApplyPendingOperation();
        m_nPendingOp = Operation::None;
    }
    SetNumber(m_dNumber);
}

/// What is on the display counts, calculated to its end.
void CZavuCalculatorLogic::AddToMemory() {
    Complete();
    // 2 + 3 adds 5. If the calculation fails, the memory keeps its value.
    m_dMemory += m_bError ? 0 : m_dNumber;
}

/// In the middle of a number it stands in for what was typed, and typing goes on behind it.
void CZavuCalculatorLogic::RecallMemory() {
    BeginNumber();
    // This is read before SetNumber, which sets the flag. With 12 in memory, recalling it while
    // typing and pressing 3 gives 123.
    const bool isTyping = !m_bNewNumber;
    SetNumber(m_dMemory);
    // A digit added behind an exponent would change the exponent, so the next one starts a new
    // number.
    const bool hasExponent = m_strShown.Find(u'e') >= 0;
    m_bNewNumber = !isTyping || hasExponent;
}
