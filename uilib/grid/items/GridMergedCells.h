#pragma once

#include "platform/base/Geometry.h"
#include "uilib/grid/GridTypes.h"

/// What the items of one merged range share. They count their references to it.
class CZavuGridMergedCells {
public:
    /// With `autoDelete` the record goes with its last reference.
    explicit CZavuGridMergedCells(const CZavuGridRange& range, bool autoDelete = true)
        : m_Range(range.Normalized()), m_bAutoDelete(autoDelete) {
        ++m_nLiving;
    }
    virtual ~CZavuGridMergedCells() { --m_nLiving; }
    CZavuGridMergedCells(const CZavuGridMergedCells&) = delete;
    CZavuGridMergedCells& operator=(const CZavuGridMergedCells&) = delete;

    /// Without any record in the program, no grid has to search its items for one.
    static bool AnyExists() { return m_nLiving > 0; }

    void AddRef() { ++m_nReferences; }
    void Release() {
        if (--m_nReferences < 1 && m_bAutoDelete) {
            delete this;
        }
    }

    bool IsShared() const { return m_nReferences > 1; }

    const CZavuGridRange& GetRange() const { return m_Range; }
    /// The rows and columns that it covers have other places now.
    void SetRange(const CZavuGridRange& range) { m_Range = range; }
    CZavuGridItemID GetMainItemID() const { return CZavuGridItemID(m_Range.m_nTop, m_Range.m_nLeft); }
    /// Other columns were moved between those of the range. Until they are gone again, each item stands for itself.
    bool IsApart() const { return m_bApart; }
    void SetApart(bool apart) { m_bApart = apart; }
    /// As of the last time that the range was on the screen or on a page.
    const CRect& GetRect() const { return m_Rect; }
    void SetRect(const CRect& rect) { m_Rect = rect; }
    void SetRectEmpty() { m_Rect.SetRectEmpty(); }

    /// An item of the range was met by the layout. The first one stays until `ResetFirstDrawn`.
    void MarkDrawn(const CRect& rect, CZavuGridItemID id) {
        if (rect.IsRectEmpty() || id.IsNull()) {
            return;
        }
        if (!m_bHasFirstDrawn) {
            m_idFirstDrawn = id;
        }
        m_bHasFirstDrawn = m_bToDraw = true;
    }
    bool HasFirstDrawn() const { return m_bHasFirstDrawn; }
    CZavuGridItemID GetFirstDrawnID() const { return m_idFirstDrawn; }
    void ResetFirstDrawn() { m_bHasFirstDrawn = false; }
    bool IsToDraw() const { return m_bToDraw; }
    void SetToDraw(bool toDraw) { m_bToDraw = toDraw; }

private:
    static inline int m_nLiving = 0;

    CRect m_Rect;
    CZavuGridRange m_Range;
    CZavuGridItemID m_idFirstDrawn;
    bool m_bApart = false;
    bool m_bHasFirstDrawn = false;
    bool m_bToDraw = false;
    int m_nReferences = 0;
    bool m_bAutoDelete;
};
