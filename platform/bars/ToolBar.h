#pragma once

#include "platform/app/Ids.h"
#include "platform/bars/BaseToolBar.h"
#include "platform/bars/ToolBarImages.h"

inline constexpr DWORD TBSTYLE_FLAT = 0x0800;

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
    /// Buttons, and their size, from the toolbar resource; pictures from the bitmaps, where 0 means the resource's own
    /// number, or none for the hot ones.
    BOOL LoadToolBar(UINT resourceId, UINT coldBitmap = 0, UINT menuBitmap = 0, BOOL locked = FALSE,
                     UINT disabledBitmap = 0, UINT menuDisabledBitmap = 0, UINT hotBitmap = 0);
    /// At 100 %.
    void SetSizes(SIZE button, SIZE image);
    static void SetMenuSizes(SIZE button, SIZE image);
    static CSize GetMenuImageSize() { return s_menuImage; }
    CSize GetImageSize() const { return m_images.GetImageSize(); }

    // The user's own arrangement of bars is not offered: these keep what they are told.
    void EnableCustomizeButton(BOOL enable, UINT command, const CString& text);
    static void EnableQuickCustomization(BOOL = TRUE) {}

    int CalcHeight(int width) override;
    void OnUpdateCmdUI(CFrameWnd* frame, BOOL disableIfNoHandler) override;
    void PressButton(int index) override;

protected:
    void OnDrawBar(CDC* dc, const CRect& client) override;
    void OnHotChanged() override;

private:
    void Layout();

    CSize m_button{23, 22};
    CRect m_borders;
    CMFCToolBarImages m_images;
    CMFCToolBarImages m_hotImages;
    static CSize s_menuImage;
};
