/*
 * Holds the single look object that the rest of the library draws with, makes it on first demand
 * and replaces it at run time. GetInstance creates an object of lookClass, or a classic look, and
 * keeps it in current; SetManagerClass changes the class, deletes the old object, then tells the
 * known windows and the toolbars to adapt and repaint. Windows take part through a list of handles
 * that they join and leave by AddWindow and RemoveWindow. System colours must reach the global
 * data first, because OnUpdateSystemColors copies them from there into the look.
 */
#include "uilib/docking/autohide/AutoHideButton.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/TabbedControlBar.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/app/core/WinThread.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/toolbars/ToolBar.h"

namespace {

// Set by the first look that is not temporary, cleared by that look's destructor, and deleted by
// SetManagerClass.
CZavuVisualManager* current = nullptr;
/// What to make when a look is needed; null is the classic look.
CRuntimeClass* lookClass = nullptr;
// Holds no duplicates, since AddWindow searches before it appends.
std::vector<HWND> knownWindows;

constexpr UINT kRedrawWithFrame = RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME;

/// Handlers may close windows, and open others, meanwhile.
template <class Action>
void ForEachWindow(Action action) {
    // The copy keeps the loop valid when an action adds or removes a handle; a window added
    // meanwhile is not visited.
    for (const HWND handle : std::vector<HWND>(knownWindows)) {
        // An earlier action may have destroyed this window, and then the lookup gives null.
        if (CWnd* window = CWnd::FromHandlePermanent(handle)) {
            action(window);
        }
    }
}

// Takes no argument so that it fits pfnReapplyLook; passing the class already set rebuilds the
// look from scratch.
void ReapplyLook() {
    CZavuVisualManager::SetManagerClass(lookClass);
}

// Asks for the look at each call, so the registered pointer stays right after the look is
// replaced.
CZavuToolBarImages::LookOptions GetImageOptions() {
    CZavuVisualManager* look = CZavuVisualManager::GetInstance();
    return {look->m_bEmbossedDisabledImages != FALSE, look->GetToolbarImageShadowColor()};
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuVisualManager, CObject)

CZavuVisualManager::CZavuVisualManager(BOOL temporary) : m_bTemporary(temporary) {
    m_nMenuShadowDepth = GlobalData().Scale(m_nMenuShadowDepth);
    if (!temporary) {
        // A second permanent look does not displace the first.
        if (!current) {
            current = this;
        }
        // These settings are shared by the program. A derived look may change them in its own
        // constructor, which runs after this one.
        CZavuToolBarImages::pfnGetLookOptions = &GetImageOptions;
        CZavuDockManager::RenewMarkers();
        CZavuDockingControlBar::bCaptionMenuButton = FALSE;
        CZavuAutoHideButton::bOverlappedTabs = TRUE;
        GlobalData().UpdateSysColors();
    }
    // An override cannot run from a base constructor, so GetInstance repeats the call on the
    // finished object.
    CZavuVisualManager::OnUpdateSystemColors();
}

CZavuVisualManager::~CZavuVisualManager() {
    // A temporary look must not unset the one in use.
    if (current == this) {
        current = nullptr;
    }
}

CZavuVisualManager* CZavuVisualManager::GetInstance() {
    if (!current) {
        // The cast below relies on SetManagerClass having refused classes that do not derive from
        // this one.
        CObject* made = lookClass ? lookClass->CreateObject() : nullptr;
        // A class that cannot be created must not leave the windows without a look.
        current = made ? static_cast<CZavuVisualManager*>(made) : new CZavuVisualManager;
        current->OnUpdateSystemColors();
    }
    return current;
}

CZavuVisualManager* Look() {
    return CZavuVisualManager::GetInstance();
}

void UpdateSystemColors() {
    GlobalData().UpdateSysColors();
    Look()->OnUpdateSystemColors();
    CZavuDockManager::RenewMarkers();
}

// Null goes back to the classic look, which is then made at the next request. An unrelated class
// is ignored and the present look stays.
void CZavuVisualManager::SetManagerClass(CRuntimeClass* look) {
    if (look && !look->IsDerivedFrom(RUNTIME_CLASS(CZavuVisualManager))) {
        return;
    }
    lookClass = look;
    GlobalData().pfnReapplyLook = look ? &ReapplyLook : nullptr;
    // Pointers taken earlier from GetInstance dangle from here on. lookClass is already the new
    // one, so the next request makes the right look.
    delete std::exchange(current, nullptr);
    GlobalData().UpdateSysColors();
    // A look may change the global colours, which windows read without asking for it.
    if (look) {
        GetInstance();
    }

    CZavuDockManager::SetDockingMode(kDockStandard);
    CZavuTabbedControlBar::ResetTabs();
    ForEachWindow([](CWnd* window) { window->SendMessage(ROVA_CHANGEVISUALMANAGER); });
    CZavuToolBar::ForEachToolbar([](CZavuToolBar& bar) { bar.OnChangeVisualManager(); });
    RedrawAll();
    CZavuToolTipManager::UpdateToolTips();
}

void CZavuVisualManager::AddWindow(HWND window) {
    if (std::find(knownWindows.begin(), knownWindows.end(), window) == knownWindows.end()) {
        knownWindows.push_back(window);
    }
}

void CZavuVisualManager::RemoveWindow(HWND window) {
    std::erase(knownWindows, window);
}

void CZavuVisualManager::SetBarLookFlag(BOOL on) {
    m_bBarLook = on;
    RedrawAll();
}

void CZavuVisualManager::RedrawAll() {
    CWnd* main = AfxGetMainWnd();
    // A listed main window is painted by the loop below, so it is painted here only when it is not
    // in the list.
    const bool isMainKnown =
        main && std::find(knownWindows.begin(), knownWindows.end(), main->m_hWnd) != knownWindows.end();
    if (main && !isMainKnown && CWnd::FromHandlePermanent(main->m_hWnd)) {
        main->RedrawWindow(nullptr, nullptr, kRedrawWithFrame);
    }
    ForEachWindow([](CWnd* window) { window->RedrawWindow(nullptr, nullptr, kRedrawWithFrame); });
    CZavuToolBar::ForEachToolbar([](CZavuToolBar& bar) { bar.RedrawWindow(nullptr, nullptr, kRedrawWithFrame); });
    CZavuMiniFrameWnd::RedrawAll();
}

void CZavuVisualManager::OnUpdateSystemColors() {
    const CZavuGlobalData& data = GlobalData();
    m_clrPlannerToday = RGB(255, 255, 0);
    m_clrPlannerLine = RGB(128, 128, 128);
    m_clrReportRowHighlight = m_clrHighlightFill = m_clrHighlightFillAlt = data.clrHilite;
    m_clrHighlightFillText = m_clrHighlightFillTextAlt = data.clrTextHilite;
    // With fewer colours the alternate highlight stays equal to the plain one.
    if (data.HasFullColors()) {
        constexpr double kLighter = 0.1;
        constexpr int kLighterText = 110;
        m_clrHighlightFillAlt = CZavuDrawManager::MakeColorLighter(data.clrHilite, kLighter);
        m_clrHighlightFillTextAlt = CZavuDrawManager::ScaleColor(data.clrTextHilite, kLighterText);
    }
    // This method runs more than once per object, and a brush must be released before it can be
    // created again.
    m_brBarShadow.DeleteObject();
    m_brBarShadow.CreateSolidBrush(data.clrBarShadow);
    m_clrBarShadow = data.clrBarShadow;
    m_clrBarText = data.clrBarText;
}

BOOL CZavuVisualManager::IsExtendedLookEnabled() {
    return m_bExtendedLook;
}

BOOL CZavuVisualManager::IsDefaultWinXPColors() {
    return TRUE;
}

BOOL CZavuVisualManager::IsWinXPThemeInUse() {
    return FALSE;
}

BOOL CZavuVisualManager::IsDwmCompositionEnabled() {
    return FALSE;
}

BOOL CZavuVisualManager::IsCustomFrameBorders() {
    return FALSE;
}

BOOL CZavuVisualManager::IsOwnerDrawFrameBorder() {
    return FALSE;
}

BOOL CZavuVisualManager::IsOwnerDrawDialogBackground() {
    return FALSE;
}
