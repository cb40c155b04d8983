/*
 * Shows a recent file as a menu button and opens it by its path, with an optional pin where a
 * menu's arrow would be. The mouse handlers part at IsOnPin: on the pin a release flips bPinned
 * and tells the workspace, elsewhere the base button takes over. NotifyCommand hands the path to
 * OpenFile, which acts later. With bHasPin set, background and border come from the visual manager
 * instead of the base class.
 */
#include "uilib/ribbon/menu/RecentFileButton.h"

#include "platform/app/core/WinApp.h"
#include "platform/windows/queue/RunLater.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/ribbon/menu/res/resource.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRecentFileButton, CZavuRibbonButton)

void CZavuRecentFileButton::OpenFile(const CString& path) {
    // The lambda holds its own copy of the path, so it needs nothing of the button when it runs.
    windows::RunLater([path] {
        if (CWinApp* const program = AfxGetApp()) {
            program->OpenDocumentFile(path);
        }
    });
}

CString CZavuRecentFileButton::GetToolTipText() const {
    // Over the pin, the tip names what a click would do there, not the present state: a pinned
    // file offers to unpin it.
    if (!bHasPin || !IsMenuAreaHighlighted()) {
        return CZavuRibbonButton::GetToolTipText();
    }
    return LibraryString(bPinned ? IDS_ZAVU_UNPIN_FILE : IDS_ZAVU_PIN_FILE);
}

CSize CZavuRecentFileButton::GetRegularSize(CDC* dc) {
    constexpr int kBackstageHeight = 100;
    constexpr int kMargins = 7;
    // Only the width comes from the base. The height is fixed by the mode: 100 before scaling in
    // the backstage view, elsewhere one line of text and its margins.
    return {CZavuRibbonButton::GetRegularSize(dc).cx,
            IsBackstageMode() ? GlobalData().Scale(kBackstageHeight) : GlobalData().nTextHeightHorz + Scaled(kMargins)};
}

void CZavuRecentFileButton::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButton::CopyFrom(source);
    // The cast is unchecked: the source has to be a button of this class.
    const auto& button = static_cast<const CZavuRecentFileButton&>(source);
    bHasPin = button.bHasPin;
    bPinned = button.bPinned;
}

// ---- the mouse ----

void CZavuRecentFileButton::OnLButtonDown(CPoint point) {
    // The base never sees a press on the pin.
    if (!IsOnPin(point)) {
        CZavuRibbonButton::OnLButtonDown(point);
    }
}

void CZavuRecentFileButton::OnLButtonUp(CPoint point) {
    if (!IsOnPin(point)) {
        CZavuRibbonButton::OnLButtonUp(point);
        return;
    }
    // On the pin, a release counts if the button is pressed. In a menu outside the backstage view
    // it counts even without that.
    if (!IsPressed() && !(IsMenuMode() && !IsBackstageMode())) {
        return;
    }
    // Flipped first, since both the redraw and the workspace take the new state.
    bPinned = !bPinned;
    Redraw();
    if (CZavuAppWorkspace* const workspace = GetAppWorkspace()) {
        workspace->PinItem(TRUE, GetPath(), bPinned);
    }
}

BOOL CZavuRecentFileButton::NotifyCommand(BOOL delayed) {
    if (nID != kOpenByPath || !AfxGetApp()) {
        return CZavuRibbonButton::NotifyCommand(delayed);
    }
    // TRUE is returned before the file is opened, because OpenFile only queues the work.
    OpenFile(GetPath());
    return TRUE;
}

// ---- drawing ----

void CZavuRecentFileButton::OnDraw(CDC* dc) {
    CRect inner = rect;
    inner.DeflateRect(1, 1);
    // The rectangle is smaller by one pixel on each side only until this method returns; layout
    // and hit tests keep the full one.
    const CZavuScopedValue drawn(rect, inner);
    CZavuRibbonButton::OnDraw(dc);
}

int CZavuRecentFileButton::GetTextOffset() const {
    constexpr int kGap = 8;
    // Measured for the pinned picture whatever the state, so the text does not shift when the pin
    // is flipped.
    return CZavuVisualManager::GetInstance()->GetMenuImageSize(TRUE).cx + Scaled(kGap);
}

int CZavuRecentFileButton::DoDrawText(CDC* dc, const CString& text, CRect place, UINT format, COLORREF color) {
    constexpr int kMargin = 7;
    place.DeflateRect(Scaled(kMargin), 0);
    // Files of one folder differ at the end of their paths.
    return CZavuRibbonButton::DoDrawText(dc, text, place, format | DT_PATH_ELLIPSIS, color);
}

COLORREF CZavuRecentFileButton::OnFillBackground(CDC* dc) {
    return bHasPin ? CZavuVisualManager::GetInstance()->OnFillRecentFileButton(dc, this, bPinOnDark)
                   : CZavuRibbonButton::OnFillBackground(dc);
}

void CZavuRecentFileButton::OnDrawBorder(CDC* dc) {
    if (bHasPin) {
        CZavuVisualManager::GetInstance()->OnDrawRecentFileButtonBorder(dc, this);
    } else {
        CZavuRibbonButton::OnDrawBorder(dc);
    }
}

void CZavuRecentFileButton::OnDrawMenuArrow(CDC* dc, CRect place) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const CSize size = look->GetMenuImageSize(bPinned);
    // Centred: a picture 16 wide in a place 20 wide starts 2 from its left.
    const CPoint corner(place.left + (place.Width() - size.cx) / 2, place.top + (place.Height() - size.cy) / 2);
    look->OnDrawMenuArrow(dc, CRect(corner, size), bPinned, bPinOnDark, IsHighlighted(), IsPressed(), IsDisabled());
}
