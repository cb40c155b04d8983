// How a toolbar paints itself, and follows the look and the system's settings.

#include <optional>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ImagePass.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"
#include "uilib/toolbars/commands/Labels.h"

namespace {

/// Looks paint the chevron beyond its rectangle, into the bar's border.
int ChevronOverhang() {
    return GlobalData().Scale(10);
}

}  // namespace

/// Paints the buttons that are due, each from its strip.
class CZavuToolBar::Painter {
public:
    Painter(CZavuToolBar& bar, CDC* dc)
        : m_bar(bar),
          m_dc(dc),
          m_pNormal(bar.ChooseStrip(kNormal)),
          m_pCold(bar.ChooseStrip(kCold)),
          m_pDisabled(bar.ChooseStrip(kDisabled)),
          m_bBarDisabled(!bar.IsWindowEnabled() && !bCustomizeMode),
          m_fading(Look()->m_bFadedInactiveImages, Look()->m_bFadedInactiveImages && m_pCold->GetCount() == 0) {
        dc->GetClipBox(&m_clip);
    }

    void Run() {
        for (int index = 0; CZavuToolbarButton* const button = m_bar.GetButton(index); ++index) {
            if (button->IsSeparator()) {
                PaintSeparator(*button);
            } else if (IsDue(button->GetInvalidateRect())) {
                PaintButton(*button, m_bar.IsButtonHighlighted(index));
            }
        }
    }

private:
    bool IsDue(const CRect& place) const { return CRect().IntersectRect(&place, &m_clip) && m_dc->RectVisible(&place); }

    void PaintSeparator(const CZavuToolbarButton& separator) const {
        const BOOL horizontal = m_bar.IsHorizontal();
        CRect place;
        m_bar.GetSeparatorRect(&separator, place, horizontal);
        if (separator.bVisible && !separator.bOverflowHidden && IsDue(place)) {
            m_bar.DrawSeparator(m_dc, place, horizontal && !separator.bWrap);
        }
    }

    void PaintButton(CZavuToolbarButton& button, BOOL highlighted) {
        // Looks go by the button's style.
        const CZavuScopedValue<UINT> style(button.nStyle, button.nStyle | (m_bBarDisabled ? TBBS_DISABLED : 0));
        const bool isDisabled = button.IsDisabled() && !bCustomizeMode;
        CZavuToolBarImages* images = ChooseImages(button, highlighted, isDisabled);
        const bool areGray = images && (images == m_pDisabled || images == m_bar.GetStrips()[kMenuDisabled]);
        m_bar.OnChooseButtonImages(&button, images);
        if (images != m_pPrepared) {
            m_pass.reset();
            m_pass.emplace(images, m_bar.GetScaledImageSize(), Look()->m_bFadedInactiveImages);
            m_pPrepared = images;
        }
        m_bar.DrawButton(m_dc, &button, images, highlighted, areGray);
        // A button may have drawn from the strip in a size of its own.
        if (images) {
            images->PrepareDrawImage(m_bar.GetScaledImageSize(), Look()->m_bFadedInactiveImages);
        }
    }

    CZavuToolBarImages* ChooseImages(const CZavuToolbarButton& button, bool highlighted, bool isDisabled) const {
        if (button.bUserImage && button.iUserImage >= 0) {
            return pUserImages;
        }
        const Strips strips = m_bar.GetStrips();
        const bool isCold = !highlighted && !(button.nStyle & TBBS_PRESSED) && !button.IsDroppedDown();
        const std::pair<bool, CZavuToolBarImages*> choices[] = {{m_bar.bMenuMode && isDisabled, strips[kMenuDisabled]},
                                                                {m_bar.bMenuMode, strips[kMenu]},
                                                                {isDisabled, m_pDisabled},
                                                                {!m_bar.bMenuMode && isCold, m_pCold},
                                                                {true, m_pNormal}};
        for (const auto& [applies, strip] : choices) {
            // Not all bars have brought a bitmap for every purpose.
            if (applies && strip->GetCount() > std::max(button.iImage, 0)) {
                return strip;
            }
        }
        return m_pNormal->GetCount() > 0 ? m_pNormal : nullptr;
    }

    CZavuToolBar& m_bar;
    CDC* const m_dc;
    CZavuToolBarImages* const m_pNormal;
    CZavuToolBarImages* const m_pCold;
    CZavuToolBarImages* const m_pDisabled;
    const bool m_bBarDisabled;
    const CZavuScopedValue<BOOL> m_fading;
    CRect m_clip;
    CZavuToolBarImages* m_pPrepared = nullptr;
    std::optional<CZavuImagePass> m_pass;
};

void CZavuToolBar::DoPaint(CDC* target) {
    CRect client;
    GetClientRect(&client);
    CRect clip;
    target->GetClipBox(&clip);
    CZavuMemDC buffer(*target, client);
    CDC* const dc = &buffer.GetDC();
    const int state = dc->SaveDC();
    if (GetStyle() & TBSTYLE_TRANSPARENT) {
        GlobalData().DrawParentBackground(this, dc, &clip);
    } else {
        Look()->OnFillBarBackground(dc, this, client, clip, FALSE);
    }
    OnAfterFillBackground(dc);
    dc->SetTextColor(GlobalData().clrBtnText);
    dc->SetBkMode(TRANSPARENT);
    SelectBarFont(*dc);
    Painter(*this, dc).Run();

    if (iSelected >= GetCount()) {
        iSelected = -1;
    }
    const CZavuToolbarButton* const selected = GetButton(iSelected);
    if ((bCustomizeMode || bAltCustomizing) && !bLocked && pSelectedToolbar == this && selected &&
        selected->CanBeStored()) {
        CRect frame = selected->rect;
        for (int line = 0; line < GlobalData().Scale(2); ++line, frame.DeflateRect(1, 1)) {
            dc->Draw3dRect(&frame, GlobalData().clrBarText, GlobalData().clrBarText);
        }
    }
    if (IsBeingCustomized() && iDragMarker >= 0) {
        DrawDragMarker(dc);
    }
    dc->RestoreDC(state);
}

BOOL CZavuToolBar::IsButtonHighlighted(int index) const {
    if (IsBeingCustomized()) {
        return FALSE;
    }
    return index == (bMenuMode || iPressed < 0 ? iHighlighted : iPressed);
}

BOOL CZavuToolBar::DrawButton(CDC* dc, CZavuToolbarButton* button, CZavuToolBarImages* images, BOOL highlighted,
                              BOOL disabledImages) {
    if (button->bVisible && !button->bOverflowHidden) {
        button->OnDraw(dc, button->rect, images, IsHorizontal(), IsBeingCustomized() && !bAltCustomizing, highlighted,
                       bDrawButtonBorders, bGrayDisabledButtons && !disabledImages);
    }
    return TRUE;
}

void CZavuToolBar::GetSeparatorRect(const CZavuToolbarButton* button, CRect& place, BOOL horizontal) const {
    place = button->rect;
    if (button->bWrap && horizontal) {
        GetClientRect(&place);
        place.top = button->rect.bottom;
        place.bottom = place.top + GetRowGap();
    }
}

void CZavuToolBar::DrawSeparator(CDC* dc, const CRect& place, BOOL horizontal) {
    Look()->OnDrawSeparator(dc, this, place, horizontal);
}

void CZavuToolBar::DrawDragMarker(CDC* dc) {
    DrawMarkerBeam(dc, IsHorizontal());
}

void CZavuToolBar::DrawMarkerBeam(CDC* dc, bool upright) const {
    const CRect& marker = rectDragMarker;
    const CRect beam = upright ? marker : CRect(marker.top, marker.left, marker.bottom, marker.right);
    const auto fill = [&](int x, int y, int width, int height) {
        if (!upright) {
            std::swap(x, y);
            std::swap(width, height);
        }
        dc->FillSolidRect(x, y, width, height, GlobalData().clrBarText);
    };
    const int thickness = GlobalData().Scale(2);
    fill(beam.CenterPoint().x - thickness / 2, beam.top, thickness, beam.Height());
    for (int line = 0; line < thickness; ++line) {
        fill(beam.left + line, beam.top + line, beam.Width() - 2 * line, 1);
        fill(beam.left + line, beam.bottom - line - 1, beam.Width() - 2 * line, 1);
    }
}

// ---- asking for paints ----

CZavuToolbarButton* CZavuToolBar::InvalidateButton(int index) {
    CZavuToolbarButton* const button = GetButton(index);
    if (!button || !m_hWnd) {
        return button;
    }
    CRect place = button->GetInvalidateRect();
    if (button == pChevron) {
        const CSize extra = pChevron->GetExtraSize();
        place.InflateRect(0, 0, ChevronOverhang(), ChevronOverhang());
        place.InflateRect(extra);
        RedrawWindow(&place, nullptr, RDW_INVALIDATE | RDW_ERASE | (extra == CSize(0, 0) ? 0 : RDW_FRAME));
    } else {
        InvalidateRect(&place);
    }
    return button;
}

void CZavuToolBar::RedrawButton(int index) {
    if (InvalidateButton(index) && m_hWnd) {
        UpdateWindow();
    }
}

void CZavuToolBar::RedrawChevron() {
    RedrawButton(ButtonToIndex(pChevron));
}

void CZavuToolBar::HideKeyboardCues() {
    ForEachToolbar([](CZavuToolBar& bar) {
        for (int index = 0; const CZavuToolbarButton* const button = bar.GetButton(index); ++index) {
            if (button->bShowText && FindMnemonic(button->strText) >= 0) {
                bar.InvalidateButton(index);
            }
        }
        bar.UpdateWindow();
    });
}

// ---- the look and the system ----

HBRUSH CZavuToolBar::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH usual = CZavuBaseToolBar::OnCtlColor(dc, control, kind);
    if (!Look()->IsToolbarCtlColorHandled() && !IsBeingCustomized()) {
        return usual;
    }
    for (const auto& button : buttons) {
        if (button->IsOwnerOf(control->m_hWnd)) {
            const HBRUSH own = button->OnCtlColor(dc, kind);
            return own ? own : usual;
        }
    }
    return usual;
}

void CZavuToolBar::OnChangeVisualManager() {
    bRoundShape = Look()->IsToolbarRoundShape(this);
    SetRoundedRgn();
    if (!bLocked && !IsTabbed()) {
        AdjustSizeToLayout();
    }
    // The bar may keep its size although its buttons change theirs.
    AdjustLocations();
    RemapImages();
}

void CZavuToolBar::OnGlobalFontsChanged() {
    for (const auto& button : buttons) {
        button->OnGlobalFontsChanged();
    }
}

void CZavuToolBar::OnSysColorChange() {
    UpdateSystemColors();
    RemapImages();
    RedrawAll();
}

void CZavuToolBar::OnSettingChange(UINT flags, LPCTSTR section) {
    CZavuBaseToolBar::OnSettingChange(flags, section);
    if (flags == SPI_SETICONTITLELOGFONT || flags == SPI_SETNONCLIENTMETRICS || flags == SPI_SETWORKAREA) {
        GlobalData().UpdateFonts();
        RecalcLayout();
    }
}
