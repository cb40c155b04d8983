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

    /// An arrow behind the buttons, whose menu offers the command.
    void EnableCustomizeButton(BOOL enable, UINT command, const CString& label);
    /// With Alt held, the user can drag a button to another place on its bar, or off it, until the program ends.
    static void EnableQuickCustomization(BOOL enable = TRUE) { s_isQuickCustomizing = enable; }

    int CalcHeight(int width) override;
    void OnUpdateCmdUI(CFrameWnd* frame, BOOL disableIfNoHandler) override;
    void PressButton(int index) override;
    LONG SelfRole() const override { return ROLE_SYSTEM_TOOLBAR; }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    /// Asks the target how each button is to look.
    void UpdateButtons(CCmdTarget* target, BOOL disableIfNoHandler);
    void OnDrawBar(CDC* dc, const CRect& client) override;
    void OnHotChanged() override;
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    void MakeTips();
    void ShowChangedButtons();
    bool IsCustomizeButton(int index) const { return m_hasCustomizeButton && index == GetCount() - 1; }
    void DropButton(int index, CPoint point);

    /// Around the picture, at 100 %.
    static constexpr int kPadding = 4;

    CRect m_borders;
    CMFCToolBarImages m_images;
    CMFCToolBarImages m_hotImages;
    std::unique_ptr<CToolTipCtrl> m_tip;
    bool m_hasCustomizeButton = false;  ///< it is the last one
    bool m_isDragging = false;          ///< the pressed button
    inline static bool s_isQuickCustomizing = false;
    inline static CSize s_menuImage{16, 16};
};
