#pragma once

#include "uilib/controls/pickers/colors/ColorBar.h"
#include "uilib/controls/pickers/popups/PickerPopup.h"

/// A popup with a colour bar. What is no toolbar button hears of the choice by `SetParentRibbonElement`, before
/// `Create`; the bar then takes the keyboard, and gives it back when the popup goes.
class CColorPopup : public CZavuPickerPopup {
    DECLARE_DYNAMIC(CColorPopup)

public:
    /// The arguments are those of `CZavuColorBar`.
    CColorPopup(CZavuColors colors, COLORREF selected, LPCTSTR automaticLabel, LPCTSTR otherLabel,
                LPCTSTR documentLabel, CZavuColors documentColors, int columns, int rowsDockedHorizontally,
                int columnsDockedVertically, COLORREF automatic, UINT command = kSubMenuId)
        : m_wndColorBar(std::move(colors), selected, automaticLabel, otherLabel, documentLabel,
                        std::move(documentColors), columns, rowsDockedHorizontally, columnsDockedVertically, automatic,
                        command) {}

    BOOL Create(CWnd* parent, int x, int y, HMENU menu, BOOL locked = FALSE, BOOL ownMessage = FALSE) override;
    CZavuColorBar* GetMenuBar() override { return &m_wndColorBar; }

protected:
    CZavuToolBar* CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) override;

    int OnCreate(LPCREATESTRUCT create) { return OnCreateUnlessCustomizing(create); }
    DECLARE_MESSAGE_MAP()

private:
    CZavuColorBar m_wndColorBar;
};
