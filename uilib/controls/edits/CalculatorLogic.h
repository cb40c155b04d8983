#pragma once

#include "platform/base/text/String.h"

/// A pocket calculator without its window: keys go in, the text of the display comes out.
///
/// Operations are done one after the other, without precedence. "=" pressed again repeats the last operation with its
/// second number. Numbers are read and shown as the user writes them.
class CZavuCalculatorLogic {
public:
    /// Digits are keys of their own, see `PressDigit`.
    enum class Key {
        ClearEntry = 1,
        Clear,
        MemoryClear,
        MemoryRecall,
        MemoryAdd,
        Add,
        Subtract,
        Multiply,
        Divide,
        Negate,
        Point,
        SquareRoot,
        Percent,  ///< of the first number
        Equals,
        Reciprocal,
        Backspace,
        Sine = 50,  ///< angles are in radians
        Cosine,
        Tangent,
        Square,
        Cube,
        Exponential,
        PowerOfTen,
        NaturalLogarithm,
        Logarithm,
        Pi,
    };

    /// A text that is not exactly one number counts as 0. Where a point or comma can't stand between thousands, it is a
    /// decimal sign in every language: nobody can be asked.
    static double ReadNumber(const CString& text);
    /// The same for the text of a program, where a single point is the decimal sign.
    static double ReadPlainNumber(const CString& text);
    /// Begins anew with this number.
    void Open(double number);
    void Open(const CString& text) { Open(ReadNumber(text)); }
    /// A printf format for results; empty: 15 digits.
    void SetFormat(const CString& format);

    void PressDigit(int digit);
    void Press(Key key);
    /// As if a key had given this number.
    void Enter(double number);
    /// Calculates to the end, like "=", but leaves nothing to repeat.
    void Complete();

    double GetNumber() const { return m_dNumber; }
    /// What the display shows.
    CString GetText() const;
    /// Only the two clearing keys lead out of it.
    bool IsError() const { return m_bError; }
    bool HasMemory() const { return m_dMemory != 0; }
    /// The number comes from keys, not only from the text it was opened with: worth writing back.
    bool IsChanged() const { return m_bChanged; }

private:
    enum class Operation { None, Add, Subtract, Multiply, Divide };

    void BeginNumber();
    void SetNumber(double number);
    void SetTyped(const CString& text);
    void Clear();
    void Choose(Operation operation);
    void ApplyPendingOperation();
    void PressEquals();
    void AddToMemory();
    void RecallMemory();
    void PressPoint();
    void PressBackspace();

    double m_dNumber = 0;
    double m_dOperand = 0;  ///< the first number; after "=" the second one, for repeating
    double m_dMemory = 0;
    CString m_strFormat;
    CString m_strShown = u"0";  ///< with a decimal point
    Operation m_nPendingOp = Operation::None;
    bool m_bNewNumber = true;  ///< the next digit starts a number
    bool m_bError = false;
    bool m_bRepeat = false;      ///< the pending operation was done once; only "=" does it again
    bool m_bHasOperand = false;  ///< there is a number since the last operation was chosen
    bool m_bChanged = false;
};
