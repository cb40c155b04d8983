#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/text/String.h"
#include "platform/graphics/gdi/GdiTypes.h"

class CZavuControlRenderer;
class CZavuToolBarImages;
struct CZavuControlRendererParams;
struct ToolTipParams;
struct ZAVU_GRID_COLOR_DATA;

/// Reads a style document: values between `<NAME>` and `</NAME>`, which may hold other tags. Each tag that is read
/// leaves the text. FALSE means that the tag is missing or not of that kind; the caller's value then stays.
class CZavuTagManager {
public:
    explicit CZavuTagManager(const CString& text = CString()) : m_strBuffer(text) {}

    void SetBuffer(const CString& text) { m_strBuffer = text; }
    const CString& GetBuffer() const { return m_strBuffer; }
    /// A text in UTF-8, up to its end or a zero.
    BOOL LoadFromResource(LPCTSTR name, LPCTSTR kind);

    /// The first tag of that name, without the white space around its value. With `escapes`, "\t", "\n", "\r", "\b",
    /// "LT", "GT" and "AMP" stand for their signs.
    BOOL ExcludeTag(LPCTSTR tag, CString& value, BOOL escapes = FALSE);
    BOOL ReadInt(LPCTSTR tag, int& value);
    /// Any text but "TRUE" is FALSE.
    BOOL ReadBool(LPCTSTR tag, BOOL& value);
    /// One, three or four numbers, or the tags A, R, G and B.
    BOOL ReadColor(LPCTSTR tag, COLORREF& value);
    BOOL ReadPoint(LPCTSTR tag, CPoint& value);
    BOOL ReadSize(LPCTSTR tag, CSize& value);
    BOOL ReadRect(LPCTSTR tag, CRect& value);
    BOOL ReadToolTipParams(LPCTSTR tag, ToolTipParams& params);
    /// Defined with the looks, which know the grid.
    BOOL ReadGridColors(LPCTSTR tag, ZAVU_GRID_COLOR_DATA& colors);

    // These empty the strip or the renderer first, and load the picture of that name from the resources.
    BOOL ReadToolBarImages(LPCTSTR tag, CZavuToolBarImages& images, LPCTSTR resourceName);
    BOOL ReadControlRenderer(LPCTSTR tag, CZavuControlRenderer& renderer, LPCTSTR resourceName);
    static BOOL ParseControlRenderer(const CString& record, CZavuControlRenderer& renderer, LPCTSTR resourceName);
    // These leave the name of the resource as it is. FALSE also when the frame is empty.
    BOOL ReadControlRendererParams(LPCTSTR tag, CZavuControlRendererParams& params);
    static BOOL ParseControlRendererParams(const CString& record, CZavuControlRendererParams& params);

    /// While both are set, colours of three numbers and all pictures are shifted from the one towards the other.
    static void SetRecolorPair(COLORREF base, COLORREF target);

private:
    static inline COLORREF m_clrRecolorBase = CLR_NONE;
    static inline COLORREF m_clrRecolorTarget = CLR_NONE;

    CString m_strBuffer;
};
