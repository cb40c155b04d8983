#pragma once

#include "platform/base/variants/Variant.h"

/// Between the values of items and their texts. Truth values are not its business: their texts are each grid's own.
class CZavuGridValueText {
public:
    // The formats of all items. A change shows in the texts that are made afterwards.
    static inline CString m_strFormatShort = u"%d";
    static inline CString m_strFormatLong = u"%ld";
    static inline CString m_strFormatUShort = u"%u";
    static inline CString m_strFormatULong = u"%u";
    static inline CString m_strFormatFloat = u"%.2f";
    static inline CString m_strFormatDouble = u"%.2lf";
    /// Text before the "%" may stand before the number, as may what the formats above put around it.
    static inline CString m_strScanFloat = u"%f";
    static inline CString m_strScanDouble = u"%lf";

    static constexpr int kFirstYear = 1601;  ///< earlier dates have no text

    /// Empty for a type that has no text. `text` keeps its room, so that one string serves many values.
    static void Format(const VARIANT& value, CString& text);
    /// A text as a value of the same type, with numbers and dates as the user writes them. It is taken whole: false,
    /// and the value stays, when anything is left over, when a number does not fit, and for a type that has no text.
    static bool Parse(const CString& text, _variant_t& value);
    /// Counts a number on, also one in a text, but not past the limits: one that lies beyond them only comes nearer.
    /// False: it is none.
    static bool Step(_variant_t& value, int steps, int low, int high);
    /// What is edited by typing: all that `Parse` knows.
    static bool IsTyped(VARTYPE type);
    static std::u16string_view ViewOf(BSTR text) { return {text ? text : u"", ::SysStringLen(text)}; }
};
