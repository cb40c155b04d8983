#pragma once

#include "uilib/foundation/ToolBarImages.h"
#include "uilib/ribbon/elements/RibbonButton.h"

class CZavuRibbonMainPanel;

/// The application button at the start of the ribbon. It opens the application menu or the backstage view. On a bar
/// that wants it so, it looks and behaves like a tab.
class CZavuRibbonMainButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonMainButton)

public:
    /// Its picture, from the resources, at 100 %.
    void SetImage(UINT id, HINSTANCE module = nullptr);
    /// What the button shows in place of that picture while it looks like a tab: a text or another picture.
    void SetTabText(LPCTSTR text) { strTabText = text; }
    void SetTabStyleImage(UINT id, HINSTANCE module = nullptr);

    /// FALSE: nothing was opened.
    BOOL ShowMainMenu();
    /// Its bar wants it to look like a tab.
    BOOL IsTabStyle() const;

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;

    CSize GetImageSize(ImageKind kind) const override;
    void DrawImage(CDC* dc, ImageKind kind, CRect place) override;
    BOOL CanBeAddedToQuickAccessToolbar() const override { return FALSE; }
    int AddToListBox(CZavuRibbonCommandsListBox*, BOOL) override { return -1; }
    CZavuGridRow* AddToGrid(CZavuGridCtrl*, CZavuGridRow*) override { return nullptr; }
    void OnCalcTextSize(CDC* dc) override;
    BOOL OnKeyTip(BOOL menu) override;
    BOOL IsDetachedFromRibbonBar() const override { return FALSE; }
    void OnLButtonDown(CPoint point) override;
    void OnLButtonDblClk(CPoint point) override;
    BOOL IsMainButton() const override { return TRUE; }
    BOOL CanShowImage() const override { return FALSE; }

    CZavuToolBarImages imagesMain;
    CZavuToolBarImages imagesTabStyle;
    CString strTabText;

private:
    /// Null: it is a button like any other now.
    CZavuRibbonMainPanel* FindPanel() const;
    bool HasMainMenu() const;
    void PreparePanel(CZavuRibbonMainPanel& panel);
    BOOL OpenBackstage(CZavuRibbonMainPanel& panel);
    BOOL OpenMenu(CZavuRibbonMainPanel& panel);
    void DrawTabText(CDC* dc, const CRect& place);
    void DrawTabImage(CDC* dc, CRect place);
};
