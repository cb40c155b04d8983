#pragma once

#include "platform/app/frames/MiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/toolbars/ToolBar.h"

class CZavuDropDownFrame;
class CZavuDropDownToolbarButton;

/// The commands of a `CZavuDropDownToolbarButton`. The program loads one and keeps it hidden; a copy of it drops down.
class CZavuDropDownToolBar : public CZavuToolBar {
    DECLARE_SERIAL(CZavuDropDownToolBar)

public:
    CZavuDropDownToolBar() { bLocked = TRUE; }

    /// It is locked whatever is asked for.
    BOOL LoadToolBarEx(UINT resource, CZavuToolBarLoadParams bitmaps, BOOL = TRUE) override {
        return CZavuToolBar::LoadToolBarEx(resource, bitmaps, TRUE);
    }
    BOOL LoadBitmapEx(const CZavuToolBarLoadParams& bitmaps, BOOL = TRUE) override {
        return CZavuToolBar::LoadBitmapEx(bitmaps, TRUE);
    }
    BOOL IsInControlBarMenu() const override { return FALSE; }
    void OnUpdateCmdUI(CFrameWnd*, BOOL disableIfNoHandler) override {
        UpdateButtons(GetCommandTarget(), disableIfNoHandler);
    }
    BOOL OnClick(CZavuToolbarButton* button) override;
    /// The press on the button above goes on here.
    void TakeMouse() { mousePress.Begin(*this); }
    BOOL SizesItsFrame() const override { return GetFrame() != nullptr; }
    void OnGlobalSizesChanged() override;
    /// While it has dropped down: the arrows go from button to button, and Enter runs one.
    BOOL OnKey(UINT key) override;

protected:
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCaptureChanged(CWnd* next);
    DECLARE_MESSAGE_MAP()

private:
    void PressButton(int index);
    /// Null unless it has dropped down.
    CZavuDropDownFrame* GetFrame() const;
};

/// The popup of a `CZavuDropDownToolbarButton`, for as long as the mouse button is held. It deletes itself with its
/// window, and when `Create` fails.
class CZavuDropDownFrame : public CMiniFrameWnd {
    DECLARE_DYNCREATE(CZavuDropDownFrame)

public:
    /// At a point of the screen; at -1, -1 in the parent's corner.
    virtual BOOL Create(CWnd* parent, int x, int y, CZavuToolBar* source);
    void RecalcLayout(BOOL notify = TRUE) override;

    CZavuDropDownToolbarButton* m_pOwnerButton = nullptr;
    CZavuDropDownToolBar m_wndToolbar;
    CString m_strCaption;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnPaint();
    void OnActivateApp(BOOL active, DWORD thread);
    int OnMouseActivate(CWnd*, UINT, UINT) { return MA_NOACTIVATE; }
    DECLARE_MESSAGE_MAP()

private:
    static int GetBorder() { return GlobalData().Scale(2); }

    static BOOL TakeKey(const MSG& message);
    static inline CZavuDropDownFrame* m_pOpen = nullptr;

    CZavuToolBar* GetOwnerBar() const;
    bool IsUpright() const { return !GetOwnerBar() || GetOwnerBar()->IsHorizontal(); }
    void CopySource();

    CZavuWeakPtr<CZavuToolBar> m_pSource;
    CPoint m_ptAnchor;
};
