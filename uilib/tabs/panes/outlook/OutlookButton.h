#pragma once

#include "uilib/toolbars/buttons/ToolbarButton.h"

class CZavuOutlookBarPane;

/// A button on a page of an Outlook bar: a large image above a wrapped label.
class CZavuOutlookButton : public CZavuToolbarButton {
    DECLARE_SERIAL(CZavuOutlookButton)

public:
    CZavuOutlookButton() { bLocked = TRUE; }

    /// Only the pages of Outlook bars take it.
    BOOL CanBeDropped(CZavuToolBar* bar) override;
    /// The index is one among the page's images, of which no command knows.
    void SetImage(int image) override { iImage = image; }
    void OnChangeParentWnd(CWnd* parent) override;
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                BOOL grayDisabled = TRUE) override;

    CSize m_sizeImage;  ///< given by the page before each layout

private:
    bool ShowsLabel() const { return (bTextBelow || !HasImage()) && !strText.IsEmpty(); }
    /// Leaves what is left for the label in `text`.
    CRect PlaceImage(CDC* dc, const CRect& inner, CRect& text, BOOL horizontal) const;
    void DrawLabel(CDC* dc, CRect text);

    CZavuOutlookBarPane* m_pPage = nullptr;
    bool m_bTextFits = true;
};
