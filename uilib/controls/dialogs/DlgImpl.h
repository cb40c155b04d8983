#pragma once

#include <memory>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "uilib/controls/dialogs/ControlsLayout.h"
#include "uilib/controls/dialogs/DrawnFrame.h"

class CZavuToolBarImages;

/// What all dialog-like windows of the library share. The window, its owner here, holds one and passes its messages on.
class CZavuDlgImpl {
    CWnd& m_owner;

public:
    explicit CZavuDlgImpl(CWnd& owner) : m_owner(owner) {}
    CZavuDlgImpl(const CZavuDlgImpl&) = delete;
    CZavuDlgImpl& operator=(const CZavuDlgImpl&) = delete;

    // ---- the look ----

    /// Draws the controls through the look, or as the system does. Before the window exists this is a wish, which the
    /// owner repeats when its controls are there. With `nonClient`, a look that draws frames draws the owner's too. The
    /// controls with the given numbers are left alone.
    void EnableVisualManagerStyle(BOOL enable, BOOL nonClient, const std::vector<UINT>* excludedIds = nullptr);
    BOOL IsVisualManagerStyle() const { return m_bVisualManagerStyle; }
    /// Fills the owner's client area. FALSE: the look leaves that to the system.
    BOOL FillBackground(CDC* dc);
    /// The ground under a control, and the colour of its text. Null: as usual.
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    /// The owner is a page of a program's backstage, which closes as a whole. This can't be taken back.
    void EnableBackstageMode();
    BOOL IsBackstageMode() const { return m_bBackstageMode; }
    /// The look is another one now.
    void OnChangeVisualManager();

    // ---- layout ----

    /// To be asked for before the window exists. Null is `CZavuStaticLayout`; a class that is no layout answers FALSE.
    BOOL EnableLayout(BOOL enable, const CRuntimeClass* layoutClass, BOOL sizeGrip);
    CZavuControlsLayout* GetLayout() const { return m_layout.get(); }
    /// After a change of size.
    void AdjustControlsLayout();
    void DrawSizeGrip(CDC* dc);
    /// HTNOWHERE: not decided here.
    LRESULT OnNcHitTest(CPoint screen) const;
    void OnGetMinMaxInfo(MINMAXINFO* limits) const;

    // ---- life ----

    /// -1: the window cannot be made.
    int OnCreate();
    /// The controls are there: wishes of before come true.
    void OnInitDialog();
    void OnDestroy();

    // Where the window was, kept in the user's settings from one time to the next. Both answer whether that worked.
    BOOL SavePlacement(const CString& windowName) const;
    BOOL LoadPlacement(const CString& windowName);

    CZavuDrawnFrame m_frame{m_owner};
    std::vector<CString> m_excludedClasses;  ///< window classes that are left alone
    BOOL m_bTransparentStatics = TRUE;       ///< texts let the ground shine through instead of painting it
    BOOL m_bWhiteBackground = FALSE;         ///< unless the user's colours or the look stand against it
    BOOL m_bDragByClientArea = FALSE;        ///< the mouse moves the owner wherever there is no control
    BOOL m_bRememberPlacement = FALSE;
    CZavuToolBarImages* m_pPicture = nullptr;  ///< lies on the ground of a backstage page
    CRect m_rectPicture;

private:
    bool IsExcluded(HWND control) const;
    bool IsChild() const { return (m_owner.GetStyle() & WS_CHILD) != 0; }
    BOOL IsOwnerDrawCaption() const;
    HBRUSH Ground() const;
    void MakeResizable();

    BOOL m_bVisualManagerStyle = FALSE;
    BOOL m_bNonClient = FALSE;
    BOOL m_bBackstageMode = FALSE;
    std::vector<UINT> m_excludedIds;
    std::unique_ptr<CZavuControlsLayout> m_layout;
    BOOL m_bSizeGrip = FALSE;
    CRect m_rectSizeGrip;
    CSize m_sizeMinTrack;
};
