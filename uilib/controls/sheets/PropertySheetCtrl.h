#pragma once

#include "uilib/controls/sheets/PropertySheet.h"

/// A property sheet as a control in another window: it is made by `Create` with WS_CHILD, has no buttons, and its tabs
/// and pages fill it at any size.
class CZavuPropertySheetCtrl : public CZavuPropertySheet {
    DECLARE_DYNAMIC(CZavuPropertySheetCtrl)

public:
    explicit CZavuPropertySheetCtrl(LPCTSTR caption = u"", CWnd* parent = nullptr, UINT firstPage = 0)
        : CZavuPropertySheet(caption, parent, firstPage) {}
    ~CZavuPropertySheetCtrl() override;

    void AdjustLayout();

    BOOL OnInitDialog() override;
    BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    BOOL PreTranslateMessage(MSG* message) override;

    BOOL m_bAutoDestroy = TRUE;  ///< the object goes with its window
    HACCEL m_hAccel = nullptr;   ///< gets the keys before anybody else; not owned

protected:
    void PostNcDestroy() override;
    void OnSize(UINT kind, int width, int height);
    void OnNcLButtonDown(UINT hitCode, CPoint screen);
    DECLARE_MESSAGE_MAP()
};
