#pragma once

#include "platform/base/objects/Object.h"
#include "platform/base/text/String.h"
#include "platform/graphics/gdi/GdiTypes.h"

/// One family of fonts, as the system lists it.
class CZavuFontDesc : public CObject {
public:
    static constexpr int kAllTypes = RASTER_FONTTYPE | DEVICE_FONTTYPE | TRUETYPE_FONTTYPE;
    // Further bits of a type.
    static constexpr int kPostScriptOpenType = 0x10000;
    static constexpr int kTrueTypeOpenType = 0x20000;
    static constexpr int kType1 = 0x40000;

    CZavuFontDesc(const LOGFONT& font, LPCTSTR script, int type)
        : m_strName(font.lfFaceName),
          m_strScript(script),
          m_nCharSet(font.lfCharSet),
          m_nPitchAndFamily(font.lfPitchAndFamily),
          m_nType(type & kAllTypes),
          m_nOpenTypeBits(type & (kPostScriptOpenType | kTrueTypeOpenType | kType1)) {}
    CZavuFontDesc(const CZavuFontDesc& other)
        : CObject(),
          m_strName(other.m_strName),
          m_strScript(other.m_strScript),
          m_nCharSet(other.m_nCharSet),
          m_nPitchAndFamily(other.m_nPitchAndFamily),
          m_nType(other.m_nType),
          m_nOpenTypeBits(other.m_nOpenTypeBits) {}

    CString GetFullName() const { return m_strScript.IsEmpty() ? m_strName : m_strName + u" (" + m_strScript + u")"; }
    /// Among the pictures of the types; -1: it has none.
    int GetImageIndex() const {
        if (m_nType & DEVICE_FONTTYPE) {
            return 0;
        }
        if (!(m_nType & TRUETYPE_FONTTYPE)) {
            return -1;
        }
        return m_nOpenTypeBits & kPostScriptOpenType ? 2
               : m_nOpenTypeBits & kTrueTypeOpenType ? 3
               : m_nOpenTypeBits & kType1            ? 4
                                                     : 1;
    }

    CString m_strName;
    CString m_strScript;
    BYTE m_nCharSet;
    BYTE m_nPitchAndFamily;
    int m_nType;
    int m_nOpenTypeBits;
};
