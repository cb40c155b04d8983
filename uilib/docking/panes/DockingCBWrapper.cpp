#include "uilib/docking/panes/DockingCBWrapper.h"

#include "platform/app/core/Handlers.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/BaseToolBar.h"
#include "uilib/foundation/settings/SettingsSection.h"

using namespace docking;

namespace {

constexpr CZavuStateNames kState{u"VADControlBars", u"ZAVUDockingCBWrapper"};
constexpr LPCTSTR kNameValue = u"BarName";

}  // namespace

IMPLEMENT_SERIAL(CZavuDockingCBWrapper, CZavuDockingControlBar, VERSIONABLE_SCHEMA | 2)

BEGIN_MESSAGE_MAP(CZavuDockingCBWrapper, CZavuDockingControlBar)
ON_WM_SIZE()
END_MESSAGE_MAP()

void CZavuDockingCBWrapper::PostNcDestroy() {
    if (m_bAutoDelete) {
        delete this;
    }
}

BOOL CZavuDockingCBWrapper::SetWrappedWnd(CWnd* window) {
    window->SetParent(this);
    m_pWrapped = window;
    const auto* const bar = dynamic_cast<CZavuBaseControlBar*>(window);
    EnableDocking(bar ? bar->GetEnabledAlignment() : m_dwAlignmentOfPlainWindows);
    if (bar) {
        bRecentVisibleState = bar->GetRecentVisibleState();
        SetStateLoaded(bar->IsStateLoaded());
    }
    if (const auto* const placed = dynamic_cast<CZavuControlBar*>(window)) {
        rectRecentDockedLoaded = placed->rectRecentDockedLoaded;
    }
    FitWrappedWnd();
    return TRUE;
}

CWnd* CZavuDockingCBWrapper::GetWrappedWnd() const {
    return m_pWrapped;
}

void CZavuDockingCBWrapper::FitWrappedWnd() {
    if (CWnd* const window = GetWrappedWnd()) {
        const CSize size = ClientRectOf(this).Size();
        window->SetWindowPos(nullptr, 0, 0, size.cx, size.cy, kPlaceOnly);
    }
}

void CZavuDockingCBWrapper::OnSize(UINT kind, int width, int height) {
    CZavuDockingControlBar::OnSize(kind, width, height);
    FitWrappedWnd();
}

CZavuBaseToolBar* CZavuDockingCBWrapper::GetWrappedToolBar() const {
    auto* const bar = dynamic_cast<CZavuBaseToolBar*>(GetWrappedWnd());
    return bar && bar->CanBeCustomized() && bar->GetDlgCtrlID() != -1 ? bar : nullptr;
}

void CZavuDockingCBWrapper::LoadWrappedToolBar(LPCTSTR profile) {
    if (CZavuBaseToolBar* const bar = GetWrappedToolBar()) {
        bar->LoadState(profile, bar->GetDlgCtrlID(), static_cast<UINT>(bar->GetDlgCtrlID()));
    }
}

BOOL CZavuDockingCBWrapper::LoadState(LPCTSTR profile, int index, UINT extraId) {
    LoadWrappedToolBar(profile);
    const BOOL isLoaded = CZavuDockingControlBar::LoadState(profile, index, extraId);
    const CZavuSettingsSection store(GetStateSection(kState, profile, index, extraId), CZavuSettingsSection::kRead);
    if (CString name; !IsNameLoaded() && store->ReadString(kNameValue, name)) {
        LoadName(name);
    }
    return store && isLoaded;
}

BOOL CZavuDockingCBWrapper::SaveState(LPCTSTR profile, int index, UINT extraId) {
    CZavuBaseToolBar* const bar = GetWrappedToolBar();
    const bool isBarSaved =
        !bar || bar->SaveState(profile, bar->GetDlgCtrlID(), static_cast<UINT>(bar->GetDlgCtrlID()));
    const CZavuSettingsSection store(GetStateSection(kState, profile, index, extraId), CZavuSettingsSection::kWrite);
    const bool written = store && store->WriteString(kNameValue, TextOf(this));
    return CZavuDockingControlBar::SaveState(profile, index, extraId) && written && isBarSaved;
}
