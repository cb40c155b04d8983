#pragma once

#include "uilib/ribbon/galleries/RibbonPaletteButton.h"

/// The line below a list of actions, which tells how many are chosen. A click on it closes the list.
class CZavuRibbonUndoLabel : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonUndoLabel)

public:
    CZavuRibbonUndoLabel() = default;
    explicit CZavuRibbonUndoLabel(LPCTSTR text);

    BOOL IsTabStop() const override { return FALSE; }
    void OnDraw(CDC* dc) override;
};

/// A button that undoes one action, with a list of all that can be undone: the user chooses them from the first to the
/// one under the mouse. A program fills the list when ROVA_ON_BEFORE_SHOW_RIBBON_ITEM_MENU comes.
class CZavuRibbonUndoButton : public CZavuRibbonPaletteButton {
    DECLARE_DYNCREATE(CZavuRibbonUndoButton)

public:
    CZavuRibbonUndoButton();
    CZavuRibbonUndoButton(UINT id, LPCTSTR text, int smallImage = -1, int largeImage = -1);

    /// Below those that are there: the latest action comes first.
    void AddUndoAction(LPCTSTR text);
    void ClearUndoActions();
    /// For the handler of the command: how many the user has chosen in the list; -1: he has given it in another way.
    int GetActionNumber() const { return nActionNumber; }

    BOOL HasMenu() const override { return TRUE; }
    void OnShowPopupMenu() override;
    void OnClickPaletteIcon(CZavuRibbonPaletteIcon* icon) override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    LRESULT NotifyHighlightListItem(int index) override;
    void OnClick(CPoint point) override;
    BOOL NotifyCommand(BOOL delayed) override;
    CSize GetIconSize() const override { return sizeItem; }
    BOOL OnClickPaletteSubItem(CZavuBaseRibbonElement* element, CZavuRibbonPanelMenuBar* menuBar) override;
    void OnDrawPalette(CDC* dc, CRect rect, int image, CZavuRibbonPaletteIcon* icon, COLORREF textColor) override;

    CString strCancel;
    CString strUndoOne;
    CString strUndoMany;  ///< with a place for the number
    int nActionNumber = -1;
    std::vector<CString> arActions;
    CSize sizeItem{0, 0};

private:
    void Initialize();
    void MeasureActions();
    /// All buttons of the command know it, so that its handler may ask any.
    void SetActionNumber(int number);
};
