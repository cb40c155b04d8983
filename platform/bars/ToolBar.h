#pragma once

#include <memory>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/app/core/Ids.h"
#include "platform/bars/BaseToolBar.h"
#include "platform/bars/ToolBarImages.h"

/// A row of picture buttons for commands.
class CMFCToolBar : public CMFCBaseToolBar {
    DECLARE_DYNAMIC(CMFCToolBar)

public:
    BOOL Create(CWnd* parent, DWORD style = WS_CHILD | WS_VISIBLE | CBRS_TOP | CBRS_TOOLTIPS | CBRS_FLYBY,
                UINT id = AFX_IDW_TOOLBAR) {
        return CreateEx(parent, TBSTYLE_FLAT, style, CRect(1, 1, 1, 1), id);
    }
    BOOL CreateEx(CWnd* parent, DWORD controlStyle = TBSTYLE_FLAT,
                  DWORD style = WS_CHILD | WS_VISIBLE | CBRS_TOP | CBRS_TOOLTIPS | CBRS_FLYBY,
                  CRect borders = CRect(1, 1, 1, 1), UINT id = AFX_IDW_TOOLBAR);
    /// Buttons and their size come from the toolbar resource. Of the bitmaps, 0 stands for the resource's own number
    /// or, for hot ones, for none. Menus have the frame's pictures and greyed ones are made here, so that those bitmaps
    /// are not needed.
    BOOL LoadToolBar(UINT resourceId, UINT coldBitmap = 0, UINT menuBitmap = 0, BOOL locked = FALSE,
                     UINT disabledBitmap = 0, UINT menuDisabledBitmap = 0, UINT hotBitmap = 0);
    /// The size of pictures in menus, at 100 %.
    static void SetMenuSizes(SIZE button, SIZE image);
    static CSize GetMenuImageSize() { return s_menuImage; }

    // Users don't rearrange this bar.
    void EnableCustomizeButton(BOOL, UINT, const CString&) {}
    static void EnableQuickCustomization(BOOL = TRUE) {}

    int CalcHeight(int width) override;
    void OnUpdateCmdUI(CFrameWnd* frame, BOOL disableIfNoHandler) override;
    void PressButton(int index) override;
    LONG SelfRole() const override { return ROLE_SYSTEM_TOOLBAR; }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnDrawBar(CDC* dc, const CRect& client) override;
    void OnHotChanged() override;
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    void MakeTips();

    /// Around the picture, at 100 %.
    static constexpr int kPadding = 4;

    CRect m_borders;
    CMFCToolBarImages m_images;
    CMFCToolBarImages m_hotImages;
    std::unique_ptr<CToolTipCtrl> m_tip;
    inline static CSize s_menuImage{16, 16};
};
