#pragma once

#include <memory>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "uilib/controls/dialogs/ControlsLayout.h"
#include "uilib/controls/dialogs/DrawnFrame.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/WindowPlacement.h"

class CZavuToolBarImages;

/// An owner of a `CZavuDlgImpl` that has a say in where it comes back.
class CZavuPlacementOwner {
public:
    /// The rectangle counts from the corner of the screen, and is one that can be seen.
    virtual BOOL SetPlacement(WINDOWPLACEMENT& placement) = 0;
    /// What its place is kept under; empty: it is not kept. Without this, the name of its class.
    virtual CString GetPlacementName() const;

protected:
    ~CZavuPlacementOwner() = default;
};

/// Marks the window that backstage pages lie in: their Escape closes it, their Home gives it the focus.
class CZavuBackstageHost {
protected:
    ~CZavuBackstageHost() = default;
};

/// What all dialog-like windows of the library share. The window, its owner here, holds one and passes its messages on.
/// Operations that answer BOOL for a message say whether they have dealt with it.
class CZavuDlgImpl {
public:
    explicit CZavuDlgImpl(CWnd& owner) : m_owner(owner), m_frame(owner) {}
    virtual ~CZavuDlgImpl();
    CZavuDlgImpl(const CZavuDlgImpl&) = delete;
    CZavuDlgImpl& operator=(const CZavuDlgImpl&) = delete;

    // ---- life ----

    /// -1: the window cannot be made.
    int OnCreate();
    /// The controls are there: does what was asked for before they were.
    void OnInitDialog();
    /// Keeps the placement, too.
    void OnDestroy();

    // ---- the look ----

    /// Draws the controls through the look, or as the system does. Before the window exists this is a wish, which the
    /// owner repeats when its controls are there. With `nonClient`, a look that draws frames draws the owner's too. The
    /// controls with the given numbers are left alone.
    void EnableVisualManagerStyle(BOOL enable, BOOL nonClient, const std::vector<UINT>* excludedIds = nullptr);
    BOOL IsVisualManagerStyle() const { return m_bVisualManagerStyle; }
    BOOL IsNonClientThemed() const { return m_bNonClient; }
    /// Fills the owner's client area. FALSE: the look leaves that to the system.
    BOOL FillBackground(CDC* dc);
    /// The ground under a control, and the colour of its text. Null: as usual.
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    /// The owner is a page of a program's backstage, which closes as a whole. This can't be taken back.
    void EnableBackstageMode();
    BOOL IsBackstageMode() const { return m_bBackstageMode; }

    // ---- a frame that the look draws ----

    BOOL IsOwnerDrawCaption() const;
    /// Takes the frame over or gives it back, as the look wants it now, and tells the controls of the look.
    void UpdateNonClientArea();
    void OnCompositionChanged();
    int GetCaptionHeight() const { return m_frame.GetCaptionHeight(); }
    /// Counted from the window's corner.
    CRect GetCaptionRect() const { return m_frame.GetCaptionRect(); }
    void LayoutCaptionButtons() { m_frame.LayoutButtons(); }
    /// Brings the buttons in line with the items of the system menu.
    void SyncCaptionButtonStates() { m_frame.LayoutButtons(); }
    CZavuFrameCaptionButton* FindCaptionButton(UINT hitCode) const { return m_frame.FindButton(hitCode); }
    void RepaintCaptionButton(const CZavuFrameCaptionButton* button) { m_frame.Repaint(button); }
    void TrackCaptionButtons(CPoint screen);
    /// For WM_CANCELMODE.
    void ReleaseCaptionButtons() { m_frame.ReleaseButtons(); }
    /// After the owner has moved.
    void UpdateShadowPosition();
    void UpdateShadowActivity(BOOL active);

    BOOL OnNcCalcSize(BOOL calculateValid, NCCALCSIZE_PARAMS* params) const;
    BOOL OnNcPaint();
    /// HTNOWHERE: not decided here.
    LRESULT OnNcHitTest(CPoint screen) const;
    void OnNcMouseMove(CPoint screen) { TrackCaptionButtons(screen); }
    void OnMouseMove(CPoint client);
    void OnNcMouseLeave() { m_frame.OnMouseLeave(); }
    /// For presses and double clicks. TRUE: on a button of the caption.
    BOOL OnNcLButtonDown(CPoint screen);
    BOOL OnLButtonDown(CPoint client);
    void OnLButtonUp(CPoint) { m_frame.OnLButtonUp(); }
    /// A disabled owner is never active.
    void OnNcActivate(BOOL& active);
    void OnActivate(UINT state, CWnd* other);
    void OnWindowPosChanged(const WINDOWPOS* position);
    void OnSysCommand(UINT command, LPARAM parameter);
    /// After the default processing of WM_SETTEXT.
    void OnTextChanged();

    // ---- popup menus and keys ----

    /// The menu that is open over the owner, which ends with a shortcut's command; null: none is.
    void SetActiveMenu(CWnd* menu) { m_pActiveMenu = menu; }
    BOOL PreTranslateMessage(MSG* message);
    BOOL OnCommand(WPARAM wParam, LPARAM lParam);
    BOOL ProcessPopupMenuClick(CPoint screen);
    BOOL ProcessPopupMenuMouseMove(CPoint screen);

    // ---- layout ----

    /// To be asked for before the window exists. Null is `CZavuStaticLayout`; a class that is no layout answers FALSE.
    BOOL EnableLayout(BOOL enable, const CRuntimeClass* layoutClass, BOOL sizeGrip);
    CZavuControlsLayout* GetLayout() const { return m_pLayout.get(); }
    /// After a change of size.
    void AdjustControlsLayout();
    void DrawSizeGrip(CDC* dc);
    void OnGetMinMaxInfo(MINMAXINFO* limits) const;

    // ---- where the window was, kept in the user's settings from one time to the next ----

    BOOL SavePlacement(LPCTSTR profile = nullptr);
    /// For WM_SHOWWINDOW; does its work once. TRUE: a placement was found and handed to the owner.
    BOOL LoadPlacement(LPCTSTR profile = nullptr);
    /// The size only for an owner with a layout. Does nothing once the stored placement is restored.
    BOOL SetPlacement(WINDOWPLACEMENT& placement);
    /// FALSE: the owner has no name, or the program no key, to keep it under.
    BOOL GetPlacementSection(LPCTSTR profile, CString& section) const;

    std::vector<UINT> m_excludedIds;         ///< controls that are left alone
    std::vector<CString> m_excludedClasses;  ///< the same for window classes
    bool m_bTransparentStatics = true;       ///< texts let the ground shine through instead of painting it
    bool m_bWhiteBackground = false;         ///< unless the user's colours or the look stand against it
    bool m_bDragByClientArea = false;        ///< the mouse moves the owner wherever there is no control
    bool m_bRememberPlacement = false;
    CSize m_sizeMinTrack{0, 0};  ///< of an owner with a layout; a dialog's is its designed size
    /// Lies on the ground of a backstage page; not owned.
    CZavuToolBarImages* m_pPicture = nullptr;
    CRect m_rectPicture;

private:
    bool IsExcluded(HWND control) const;
    bool IsChild() const { return (m_owner.GetStyle() & WS_CHILD) != 0; }
    HBRUSH Ground() const;
    void MakeResizable();
    void UpdateShadow();
    bool OnBackstageKey(WPARAM key);

    CWnd& m_owner;
    CZavuWeakPtr<CWnd> m_pActiveMenu;
    CZavuDrawnFrame m_frame;
    std::unique_ptr<CZavuControlsLayout> m_pLayout;
    CRect m_rectSizeGrip;
    bool m_bVisualManagerStyle = false;
    bool m_bNonClient = false;
    bool m_bBackstageMode = false;
    bool m_bSizeGrip = false;
    bool m_bHasSystemShadow = false;
    bool m_bPlacementRestored = false;
    CZavuKeptPlace m_place;
    bool m_bRestoringPlacement = false;
};
