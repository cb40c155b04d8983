/*
 * Looks after what a VARIANT owns and moves values to and from archives. A VARIANT is plain data,
 * so assigning one copies just the pointer in it; VariantCopy makes a fresh text or adds a
 * reference, and VariantClear gives it back. An archive gets the kind first and then the fields
 * that WithStoredField picks, in the same order for writing and reading, so a change there changes
 * the stored format.
 */
#include "platform/base/variants/Variant.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "platform/base/text/Characters.h"

namespace {

/// Stands directly before an interface text, which needs no more than the alignment of a number.
struct TextHeader {
    // Counts WCHAR units, not bytes, and leaves out the closing zero.
    alignas(ULONGLONG) UINT length;
};

// Steps back from the first unit to the header, so it must get a text made by SysAllocStringLen,
// and never null.
TextHeader* HeaderOf(BSTR text) {
    return reinterpret_cast<TextHeader*>(text) - 1;
}

std::u16string_view ViewOf(BSTR text) {
    return {text ? text : u"", SysStringLen(text)};
}

}  // namespace

// Null stays null, while "" gets an allocation of length 0.
BSTR SysAllocString(LPCWSTR text) {
    return text ? SysAllocStringLen(text, static_cast<UINT>(lstrlen(text))) : nullptr;
}

BSTR SysAllocStringLen(LPCWSTR text, UINT length) {
    const std::size_t size = std::size_t{length} * sizeof(WCHAR);
    // One block for header, units and closing zero: with an 8-byte header and 2-byte units, a text
    // of three takes 8 + 6 + 2 = 16 bytes.
    auto* header = static_cast<TextHeader*>(std::malloc(sizeof(TextHeader) + size + sizeof(WCHAR)));
    if (!header) {
        return nullptr;
    }
    header->length = length;
    auto* units = reinterpret_cast<WCHAR*>(header + 1);
    // Without a text the units stay unset, for the caller to fill in.
    if (text) {
        std::memcpy(units, text, size);
    }
    units[length] = 0;
    return units;
}

void SysFreeString(BSTR text) {
    if (text) {
        std::free(HeaderOf(text));
    }
}

UINT SysStringLen(BSTR text) {
    return text ? HeaderOf(text)->length : 0;
}

void VariantInit(VARIANT* value) {
    *value = VARIANT();
}

HRESULT VariantClear(VARIANT* value) {
    // The value is already empty when its reference is released, so code that runs within Release
    // does not find the old pointer here.
    const VARIANT old = std::exchange(*value, VARIANT());
    if (old.vt == VT_BSTR) {
        SysFreeString(old.bstrVal);
    } else if (old.vt == VT_DISPATCH && old.pdispVal) {
        old.pdispVal->Release();
    }
    return S_OK;
}

HRESULT VariantCopy(VARIANT* target, const VARIANT* source) {
    // The new text or reference is obtained before the target is cleared. This lets a value be
    // copied to itself, and leaves the target as it was when memory runs out.
    VARIANT copy = *source;
    if (copy.vt == VT_BSTR && copy.bstrVal) {
        copy.bstrVal = SysAllocStringLen(source->bstrVal, SysStringLen(source->bstrVal));
        if (!copy.bstrVal) {
            return E_OUTOFMEMORY;
        }
    } else if (copy.vt == VT_DISPATCH && copy.pdispVal) {
        copy.pdispVal->AddRef();
    }
    VariantClear(target);
    *target = copy;
    return S_OK;
}

HRESULT VarBstrCmp(BSTR left, BSTR right, LCID, ULONG) {
    // Moves -1, 0 and 1 to VARCMP_LT, VARCMP_EQ and VARCMP_GT. Locale and flags are not used.
    return CompareAsDictionary(ViewOf(left), ViewOf(right)) + VARCMP_EQ;
}

_variant_t::_variant_t(LPCWSTR text) {
    vt = VT_BSTR;
    bstrVal = SysAllocString(text ? text : u"");
    if (!bstrVal) {
        throw _com_error(E_OUTOFMEMORY);
    }
}

_variant_t::_variant_t(const COleDateTime& value) {
    vt = VT_DATE;
    date = value.m_dt;
}

_variant_t::_variant_t(CY value) {
    vt = VT_CY;
    cyVal = value;
}

_variant_t::_variant_t(const DECIMAL& value) {
    vt = VT_DECIMAL;
    SetDecimal(value);
}

_variant_t::operator CString() const {
    // Works on a copy, so this value keeps its kind. ChangeType throws for a value without a text
    // form, such as VT_NULL.
    _variant_t text(*this);
    text.ChangeType(VT_BSTR);
    return CString(ViewOf(text.bstrVal));
}

_variant_t::operator COleDateTime() const {
    _variant_t converted(*this);
    converted.ChangeType(VT_DATE);
    return COleDateTime(converted.date);
}

namespace {

/// Calls `use` with the field that holds a value of the kind. False for kinds that are not stored.
template <class Use>
bool WithStoredField(VARIANT& value, Use use) {
    // Signed and unsigned kinds of one size share a field, since their bytes are the same.
    switch (value.vt) {
        case VT_EMPTY:
        case VT_NULL:
            return true;
        case VT_I1:
        case VT_UI1:
            return use(value.bVal), true;
        case VT_I2:
        case VT_UI2:
        case VT_BOOL:
            return use(value.iVal), true;
        case VT_I4:
        case VT_UI4:
        case VT_INT:
        case VT_UINT:
        case VT_ERROR:
            return use(value.lVal), true;
        case VT_I8:
        case VT_UI8:
            return use(value.llVal), true;
        case VT_CY:
            return use(value.cyVal.int64), true;
        case VT_R4:
            return use(value.fltVal), true;
        case VT_R8:
            return use(value.dblVal), true;
        case VT_DATE:
            return use(value.date), true;
        case VT_DECIMAL: {
            // The parts go through a local DECIMAL and back, so that whatever `use` has read into
            // them reaches the value.
            DECIMAL decimal = value.GetDecimal();
            use(decimal.scale);
            use(decimal.negative);
            use(decimal.Hi32);
            use(decimal.Lo64);
            value.SetDecimal(decimal);
            return true;
        }
        default:
            return false;
    }
}

}  // namespace

CArchive& operator<<(CArchive& archive, const VARIANT& value) {
    if (value.vt == VT_BSTR) {
        return archive << value.vt << CString(ViewOf(value.bstrVal));
    }
    VARIANT copy = value;
    // A first pass that does nothing tells whether the kind can be stored, before anything is
    // written.
    if (!WithStoredField(copy, [](auto&) {})) {
        throw CNotSupportedException();
    }
    archive << value.vt;
    WithStoredField(copy, [&](auto& field) { archive << field; });
    return archive;
}

CArchive& operator>>(CArchive& archive, _variant_t& value) {
    // Read into a separate VARIANT, so `value` keeps its content if reading throws.
    VARIANT read;
    archive >> read.vt;
    if (read.vt == VT_BSTR) {
        CString text;
        archive >> text;
        read.bstrVal = SysAllocStringLen(text, static_cast<UINT>(text.GetLength()));
    } else if (!WithStoredField(read, [&](auto& field) { archive >> field; })) {
        throw CArchiveException(CArchiveException::badClass);
    }
    // Hands the new text over without copying it; the old content is freed.
    value.Attach(read);
    return archive;
}
