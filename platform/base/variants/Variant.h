#pragma once

#include <concepts>
#include <utility>

#include "platform/base/time/DateTime.h"
#include "platform/base/variants/ComError.h"
#include "platform/base/variants/Decimal.h"
#include "platform/base/variants/Unknown.h"

// ---- texts of interfaces ----

/// Text with its length before it. Null is an empty one.
using BSTR = WCHAR*;
BSTR SysAllocString(LPCWSTR text);
BSTR SysAllocStringLen(LPCWSTR text, UINT length);
void SysFreeString(BSTR text);
UINT SysStringLen(BSTR text);

/// Its users need no more than any text can do.
using _bstr_t = CString;

// ---- values of any kind ----

using VARTYPE = WORD;
using VARIANT_BOOL = SHORT;
inline constexpr VARIANT_BOOL VARIANT_TRUE = -1;
inline constexpr VARIANT_BOOL VARIANT_FALSE = 0;

enum : VARTYPE {
    VT_EMPTY = 0,
    VT_NULL = 1,
    VT_I2 = 2,
    VT_I4 = 3,
    VT_R4 = 4,
    VT_R8 = 5,
    VT_CY = 6,
    VT_DATE = 7,
    VT_BSTR = 8,
    VT_DISPATCH = 9,
    VT_ERROR = 10,
    VT_BOOL = 11,
    VT_DECIMAL = 14,
    VT_I1 = 16,
    VT_UI1 = 17,
    VT_UI2 = 18,
    VT_UI4 = 19,
    VT_I8 = 20,
    VT_UI8 = 21,
    VT_INT = 22,
    VT_UINT = 23
};

/// Small, since a grid holds millions: a decimal keeps its upper parts beside the kind.
struct VARIANT {
    DECIMAL GetDecimal() const { return {decScale, decNegative, decHi32, ullVal}; }
    /// Leaves the kind as it is.
    void SetDecimal(const DECIMAL& value) {
        decScale = value.scale;
        decNegative = value.negative != FALSE;
        decHi32 = value.Hi32;
        ullVal = value.Lo64;
    }

    VARTYPE vt = VT_EMPTY;
    BYTE decScale = 0;
    bool decNegative = false;
    ULONG decHi32 = 0;
    union {
        LONGLONG llVal = 0;
        ULONGLONG ullVal;
        signed char cVal;
        BYTE bVal;
        SHORT iVal;
        USHORT uiVal;
        LONG lVal;
        ULONG ulVal;
        INT intVal;
        UINT uintVal;
        float fltVal;
        double dblVal;
        VARIANT_BOOL boolVal;
        HRESULT scode;
        CY cyVal;
        DATE date;
        BSTR bstrVal;
        IDispatch* pdispVal;
    };
};
static_assert(sizeof(VARIANT) == 16);

void VariantInit(VARIANT* value);
/// Frees what the value owns and leaves it empty.
HRESULT VariantClear(VARIANT* value);
/// Clears `target` first; a value may be copied to itself.
HRESULT VariantCopy(VARIANT* target, const VARIANT* source);
/// Numbers, texts, dates and truth values into each other, texts as the user writes them. The two may be the same. On
/// failure `target` stays as it is.
HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, WORD flags, VARTYPE type);

inline constexpr HRESULT VARCMP_LT = 0;
inline constexpr HRESULT VARCMP_EQ = 1;
inline constexpr HRESULT VARCMP_GT = 2;
/// As a dictionary sorts.
HRESULT VarBstrCmp(BSTR left, BSTR right, LCID locale, ULONG flags);

/// A value that looks after itself. Failures throw a _com_error.
class _variant_t : public VARIANT {
public:
    _variant_t() = default;
    _variant_t(const VARIANT& value) { CheckResult(VariantCopy(this, &value)); }
    _variant_t(const _variant_t& other) : _variant_t(static_cast<const VARIANT&>(other)) {}
    _variant_t(_variant_t&& other) noexcept { TakeFrom(other); }
    _variant_t(LPCWSTR text);
    _variant_t(const CString& text) : _variant_t(text.GetString()) {}
    _variant_t(const COleDateTime& date);
    _variant_t(CY value);
    _variant_t(const DECIMAL& value);
    /// A whole number as VT_I4 and so on, by its size and sign; a real one as VT_R4 or VT_R8; a `bool` as VT_BOOL.
    template <class Number>
    requires std::is_arithmetic_v<Number> _variant_t(Number value) {
        vt = TypeOf<Number>();
        // Written as a whole, low bytes first, for whoever reads it as a whole next.
        if constexpr (std::same_as<Number, bool>) {
            ullVal = value ? static_cast<USHORT>(VARIANT_TRUE) : 0;
        } else if constexpr (std::integral<Number>) {
            ullVal = static_cast<std::make_unsigned_t<Number>>(value);
        } else {
            Field<Number>(*this) = value;
        }
    }
    /// Of a kind that the number alone does not tell, such as a truth value given as BOOL.
    template <class Number>
    requires std::is_arithmetic_v<Number> _variant_t(Number value, VARTYPE type) : _variant_t(value) {
        ChangeType(type);
    }
    ~_variant_t() {
        if (IsOwner()) {
            VariantClear(this);
        }
    }

    _variant_t& operator=(const _variant_t& other) { return *this = _variant_t(other); }
    _variant_t& operator=(_variant_t&& other) noexcept {
        if (IsOwner()) {
            const _variant_t old(std::move(*this));
            TakeFrom(other);
        } else {
            TakeFrom(other);
        }
        return *this;
    }

    void Clear() { CheckResult(VariantClear(this)); }
    void ChangeType(VARTYPE type) { CheckResult(VariantChangeType(this, this, 0, type)); }
    /// Takes the value over.
    void Attach(VARIANT& value) { *this = _variant_t(std::exchange(value, VARIANT()), Owned()); }
    VARIANT Detach() { return std::exchange(static_cast<VARIANT&>(*this), VARIANT()); }

    template <class Number>
    requires std::is_arithmetic_v<Number>
    explicit operator Number() const {
        _variant_t converted(*this);
        converted.ChangeType(TypeOf<Number>());
        return static_cast<Number>(Field<Number>(converted));
    }
    explicit operator CString() const;
    explicit operator COleDateTime() const;

private:
    struct Owned {};
    _variant_t(const VARIANT& value, Owned) : VARIANT(value) {}

    bool IsOwner() const { return vt == VT_BSTR || vt == VT_DISPATCH; }
    /// The kind and the value by themselves, as they are written: the processor waits when two fresh words are read as
    /// one.
    void TakeFrom(VARIANT& other) {
        vt = std::exchange(other.vt, VT_EMPTY);
        ullVal = other.ullVal;
        if (vt == VT_DECIMAL) {
            decScale = other.decScale;
            decNegative = other.decNegative;
            decHi32 = other.decHi32;
        }
    }

    template <class Number>
    static constexpr VARTYPE TypeOf() {
        if constexpr (std::same_as<Number, bool>) {
            return VT_BOOL;
        } else if constexpr (std::floating_point<Number>) {
            return sizeof(Number) == sizeof(float) ? VT_R4 : VT_R8;
        } else if constexpr (std::is_signed_v<Number>) {
            return sizeof(Number) == 1 ? VT_I1 : sizeof(Number) == 2 ? VT_I2 : sizeof(Number) == 4 ? VT_I4 : VT_I8;
        } else {
            return sizeof(Number) == 1 ? VT_UI1 : sizeof(Number) == 2 ? VT_UI2 : sizeof(Number) == 4 ? VT_UI4 : VT_UI8;
        }
    }
    template <class Number>
    static auto& Field(VARIANT& value) {
        constexpr VARTYPE kType = TypeOf<Number>();
        if constexpr (kType == VT_BOOL) {
            return value.boolVal;
        } else if constexpr (kType == VT_R4) {
            return value.fltVal;
        } else if constexpr (kType == VT_R8) {
            return value.dblVal;
        } else if constexpr (kType == VT_I1) {
            return value.cVal;
        } else if constexpr (kType == VT_UI1) {
            return value.bVal;
        } else if constexpr (kType == VT_I2) {
            return value.iVal;
        } else if constexpr (kType == VT_UI2) {
            return value.uiVal;
        } else if constexpr (kType == VT_I4) {
            return value.lVal;
        } else if constexpr (kType == VT_UI4) {
            return value.ulVal;
        } else if constexpr (kType == VT_I8) {
            return value.llVal;
        } else {
            return value.ullVal;
        }
    }
};

/// One class serves under both names.
using COleVariant = _variant_t;

/// The kind, then the value. Only numbers, truth values, dates and texts are stored and read; interfaces never.
CArchive& operator<<(CArchive& archive, const VARIANT& value);
CArchive& operator>>(CArchive& archive, _variant_t& value);
