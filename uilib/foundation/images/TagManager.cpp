#include "uilib/foundation/images/TagManager.h"

#include <algorithm>
#include <charconv>
#include <initializer_list>
#include <string>
#include <vector>

#include "platform/base/resources/Resource.h"
#include "platform/base/text/HostText.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/ToolTipParams.h"
#include "uilib/foundation/images/ControlRenderer.h"

namespace {

/// Of the digits that the text starts with; 0 without any. Colours may be written with or without a sign.
int NumberOf(const CString& text) {
    const std::string digits = ToUtf8(text);
    long long number = 0;
    std::from_chars(digits.data() + (digits.starts_with('+') ? 1 : 0), digits.data() + digits.size(), number);
    return static_cast<int>(number);
}

/// From the tags of these names when all are there, else from a list with commas.
std::vector<int> NumbersOf(const CString& value, std::initializer_list<LPCTSTR> names) {
    std::vector<int> numbers;
    CZavuTagManager parts(value);
    for (const LPCTSTR name : names) {
        if (CString part; parts.ExcludeTag(name, part) && !part.IsEmpty()) {
            numbers.push_back(NumberOf(part));
        }
    }
    if (numbers.size() == names.size()) {
        return numbers;
    }
    numbers.clear();
    for (int start = 0; start < value.GetLength() && value.Find(u'<') < 0;) {
        const int comma = value.Find(u',', start);
        const int end = comma < 0 ? value.GetLength() : comma;
        CString item = value.Mid(start, end - start);
        item.Trim();
        if (!item.IsEmpty()) {
            numbers.push_back(NumberOf(item));
        }
        start = end + 1;
    }
    return numbers;
}

bool ReadPair(CZavuTagManager& reader, LPCTSTR tag, std::initializer_list<LPCTSTR> names, LONG& first, LONG& second) {
    CString text;
    reader.ExcludeTag(tag, text);
    const std::vector<int> numbers = NumbersOf(text, names);
    if (numbers.size() != 2) {
        return false;
    }
    first = numbers[0];
    second = numbers[1];
    return true;
}

}  // namespace

void CZavuTagManager::SetRecolorPair(COLORREF base, COLORREF target) {
    const bool isSet = base != CLR_NONE && target != CLR_NONE;
    m_clrRecolorBase = isSet ? base : CLR_NONE;
    m_clrRecolorTarget = isSet ? target : CLR_NONE;
}

BOOL CZavuTagManager::LoadFromResource(LPCTSTR name, LPCTSTR kind) {
    if (!name || !kind) {
        return FALSE;
    }
    const auto data = FindResourceData(AfxFindResourceHandle(name, kind), name, kind);
    if (data.empty()) {
        return FALSE;
    }
    const std::string_view text(reinterpret_cast<const char*>(data.data()), data.size());
    m_strBuffer = FromUtf8(text.substr(0, text.find('\0')));
    return TRUE;
}

BOOL CZavuTagManager::ExcludeTag(LPCTSTR tag, CString& value, BOOL escapes) {
    const CString opening = u"<" + CString(tag) + u">";
    const CString closing = u"</" + CString(tag) + u">";
    const int start = m_strBuffer.Find(opening);
    if (start < 0) {
        return FALSE;
    }
    // Each inner tag of the same name uses up one closing tag.
    const int first = start + opening.GetLength();
    int end = m_strBuffer.Find(closing, first);
    for (int inner = m_strBuffer.Find(opening, first); end >= 0 && inner >= 0 && inner < end;
         inner = m_strBuffer.Find(opening, inner + 1)) {
        end = m_strBuffer.Find(closing, end + 1);
    }
    if (end < 0) {
        return FALSE;
    }
    CString found = m_strBuffer.Mid(first, end - first);
    found.Trim();
    m_strBuffer.Delete(start, end + closing.GetLength() - start);
    if (escapes) {
        constexpr std::pair<LPCTSTR, LPCTSTR> kEscapes[] = {{u"\\t", u"\t"}, {u"\\n", u"\n"}, {u"\\r", u"\r"},
                                                            {u"\\b", u"\b"}, {u"LT", u"<"},   {u"GT", u">"},
                                                            {u"AMP", u"&"}};
        for (const auto& [written, sign] : kEscapes) {
            found.Replace(written, sign);
        }
    }
    value = found;
    return TRUE;
}

BOOL CZavuTagManager::ReadInt(LPCTSTR tag, int& value) {
    CString text;
    if (!ExcludeTag(tag, text)) {
        return FALSE;
    }
    value = NumberOf(text);
    return TRUE;
}

BOOL CZavuTagManager::ReadBool(LPCTSTR tag, BOOL& value) {
    CString text;
    if (!ExcludeTag(tag, text)) {
        return FALSE;
    }
    value = text == u"TRUE";
    return TRUE;
}

BOOL CZavuTagManager::ReadColor(LPCTSTR tag, COLORREF& value) {
    CString text;
    ExcludeTag(tag, text);
    std::vector<int> numbers = NumbersOf(text, {u"R", u"G", u"B", u"A"});
    if (numbers.empty()) {
        numbers = NumbersOf(text, {u"R", u"G", u"B"});
    }
    switch (numbers.size()) {
        case 1:
            value = static_cast<COLORREF>(numbers[0]);
            return TRUE;
        case 3:
            value = RGB(numbers[0], numbers[1], numbers[2]);
            if (m_clrRecolorBase != CLR_NONE) {
                value = CZavuDrawManager::ShiftColor(value, m_clrRecolorBase, m_clrRecolorTarget);
            }
            return TRUE;
        case 4:
            value = RGB(numbers[0], numbers[1], numbers[2]) | static_cast<COLORREF>(numbers[3]) << 24;
            return TRUE;
        default:
            return FALSE;
    }
}

BOOL CZavuTagManager::ReadPoint(LPCTSTR tag, CPoint& value) {
    return ReadPair(*this, tag, {u"X", u"Y"}, value.x, value.y);
}

BOOL CZavuTagManager::ReadSize(LPCTSTR tag, CSize& value) {
    return ReadPair(*this, tag, {u"WIDTH", u"HEIGHT"}, value.cx, value.cy);
}

BOOL CZavuTagManager::ReadRect(LPCTSTR tag, CRect& value) {
    CString text;
    ExcludeTag(tag, text);
    CZavuTagManager parts(text);
    CPoint first;
    if (CSize size; parts.ReadPoint(u"OFFSET", first) && parts.ReadSize(u"SIZE", size)) {
        value = CRect(first, size);
    } else if (CPoint last; parts.ReadPoint(u"LEFTTOP", first) && parts.ReadPoint(u"RIGHTBOTTOM", last)) {
        value = CRect(first.x, first.y, last.x, last.y);
    } else if (const auto sides = NumbersOf(text, {u"LEFT", u"TOP", u"RIGHT", u"BOTTOM"}); sides.size() == 4) {
        value = CRect(sides[0], sides[1], sides[2], sides[3]);
    } else {
        return FALSE;
    }
    return TRUE;
}

BOOL CZavuTagManager::ReadToolTipParams(LPCTSTR tag, ToolTipParams& params) {
    CString text;
    if (!ExcludeTag(tag, text)) {
        return FALSE;
    }
    CZavuTagManager record(text);
    record.ReadBool(u"BALLON", params.isBalloon);
    record.ReadBool(u"DRAW_ICON", params.drawIcon);
    record.ReadBool(u"DRAW_DESCRIPTION", params.drawDescription);
    record.ReadInt(u"MAX_DESC_WIDTH", params.maxDescriptionWidth);
    record.ReadBool(u"ROUNDED_CORNERS", params.roundedCorners);
    record.ReadBool(u"BOLD_LABEL", params.boldLabel);
    record.ReadColor(u"COLOR_FILL", params.fillColor);
    record.ReadColor(u"COLOR_FILLGRADIENT", params.gradientColor);
    record.ReadInt(u"GRADIENT_ANGLE", params.gradientAngle);
    record.ReadColor(u"COLOR_TEXT", params.textColor);
    record.ReadColor(u"COLOR_BORDER", params.borderColor);
    record.ReadBool(u"DRAW_SEPARATOR", params.drawSeparator);
    return TRUE;
}

BOOL CZavuTagManager::ReadToolBarImages(LPCTSTR tag, CZavuToolBarImages& images, LPCTSTR resourceName) {
    images.Clear();
    CString text;
    if (!ExcludeTag(tag, text)) {
        return FALSE;
    }
    // "PREMLTCHECK" needs no reading: pictures of the resources are premultiplied as they are decoded.
    CZavuTagManager record(text);
    CSize size = images.GetImageSize();
    BOOL mapTo3D = TRUE;
    COLORREF transparent = CLR_NONE;
    record.ReadSize(u"SIZE", size);
    record.ReadBool(u"MAPTO3D", mapTo3D);
    record.ReadColor(u"TRANSPARENT", transparent);
    images.SetImageSize(size);
    images.SetMapTo3DColors(mapTo3D);
    images.SetTransparentColor(transparent);
    if (images.LoadFromResource(resourceName) && m_clrRecolorBase != CLR_NONE) {
        images.Recolor(m_clrRecolorBase, m_clrRecolorTarget);
    }
    return TRUE;
}

BOOL CZavuTagManager::ReadControlRenderer(LPCTSTR tag, CZavuControlRenderer& renderer, LPCTSTR resourceName) {
    CString text;
    ExcludeTag(tag, text);
    return ParseControlRenderer(text, renderer, resourceName);
}

BOOL CZavuTagManager::ParseControlRenderer(const CString& record, CZavuControlRenderer& renderer,
                                           LPCTSTR resourceName) {
    renderer.CleanUp();
    CZavuControlRendererParams params;
    params.m_strResourceName = resourceName;
    return ParseControlRendererParams(record, params) && renderer.Create(params);
}

BOOL CZavuTagManager::ReadControlRendererParams(LPCTSTR tag, CZavuControlRendererParams& params) {
    CString text;
    return ExcludeTag(tag, text) && ParseControlRendererParams(text, params);
}

BOOL CZavuTagManager::ParseControlRendererParams(const CString& record, CZavuControlRendererParams& params) {
    CZavuControlRendererParams found;
    found.m_strResourceName = params.m_strResourceName;
    found.m_uResourceID = params.m_uResourceID;
    found.m_clrRecolorBase = m_clrRecolorBase;
    found.m_clrRecolorTarget = m_clrRecolorTarget;
    // The rectangles go first: each may have a "SIZE" of its own inside.
    CZavuTagManager parts(record);
    parts.ReadRect(u"RECT", found.m_rectImage);
    parts.ReadRect(u"CORNERS", found.m_rectCorners);
    parts.ReadRect(u"SIDES", found.m_rectSides);
    parts.ReadRect(u"INTERIOR", found.m_rectInterior);
    if (CSize size; found.m_rectImage.IsRectEmpty() && parts.ReadSize(u"SIZE", size)) {
        found.m_rectImage = CRect(CPoint(0, 0), size);
    }
    parts.ReadColor(u"TRANSPARENT", found.m_clrTransparent);
    parts.ReadBool(u"PREMLTCHECK", found.m_bPreMultiplyCheck);
    parts.ReadBool(u"MAPTO3D", found.m_bMapTo3DColors);
    if (found.m_rectImage.IsRectEmpty()) {
        return FALSE;
    }
    params = found;
    return TRUE;
}
