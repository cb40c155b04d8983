// The widths at which a panel looks different. A category goes through them from the widest on.

#include "platform/app/drawing/Dc.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

namespace {

constexpr int kTrialStep = 16;  ///< finer than any element is wide, at every scale
constexpr int kAnyWidth = 32767;

int WorkAreaWidth() {
    CRect area;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &area, 0);
    return area.Width();
}

}  // namespace

CSize CZavuRibbonPanel::GetCaptionSize(CDC* dc) const {
    if (bToolbarMode) {
        return {0, 0};
    }
    const CString name = GetDisplayName();
    const CSize text = dc->GetTextExtent(name.IsEmpty() ? CString(u" ") : name);
    const int height = text.cy + nVertMargin + 1;
    return {text.cx + (launchButton.nID != 0 ? height + 1 : 0), height};
}

int CZavuRibbonPanel::GetHeight(CDC* dc) {
    constexpr int kRowMargins = 6;
    constexpr int kLowestImage = 16;  // buttons keep the room for it, also those that have a text alone
    collapsedButton.OnCalcTextSize(dc);
    int rowHeight = 0;
    if (pParentCategory) {
        const int textHeight = dc->GetTextExtent(u"A").cy;
        const int imageHeight =
            std::max<int>(pParentCategory->GetImageSize(FALSE).cy, GlobalData().Scale(kLowestImage));
        rowHeight = std::max(textHeight, imageHeight) + GlobalData().Scale(kRowMargins);
    }
    int height = std::max<int>(rowHeight * nMaxRows, collapsedButton.GetRegularSize(dc).cy);
    for (const auto& element : arElements) {
        element->OnCalcTextSize(dc);
        height = std::max<int>(height, element->GetRegularSize(dc).cy);
    }
    return height + 2 * nVertMargin + GlobalData().Scale(3);
}

void CZavuRibbonPanel::RecalcWidths(CDC* dc, int height) {
    collapsedButton.OnCalcTextSize(dc);
    const int collapsedWidth = collapsedButton.GetRegularSize(dc).cx;
    arWidths.clear();
    mapTrialWidths.clear();
    nWidthIndex = 0;
    const CZavuScopedValue calculating(bInWidthCalc, TRUE);
    InsertUserTools();

    if (bColumnsAllowed && !bToolbarMode) {
        if (!FindColumnWidths(dc, height, collapsedWidth)) {
            return;
        }
    } else if (bSingleRow) {
        Reposition(dc, CRect(0, 0, WorkAreaWidth() - GlobalData().Scale(10), height));
        arWidths.push_back(nContentWidth);
    } else {
        FindRowWidths(dc, height, collapsedWidth);
    }
    if (!IsNonCollapsible()) {
        arWidths.push_back(collapsedWidth);
    }
}

/// False: the panel is so narrow that collapsing it gains nothing.
bool CZavuRibbonPanel::FindColumnWidths(CDC* dc, int height, int collapsedWidth) {
    int last = -1;
    for (CRect trial(0, 0, kAnyWidth, height); trial.right > 2 * nHorzMargin;) {
        Reposition(dc, trial);
        if (!bCaptionShown) {
            break;
        }
        if (last != -1 && nContentWidth >= last) {
            trial.right -= kTrialStep;
            continue;
        }
        last = nContentWidth;
        if (last <= collapsedWidth || (last <= collapsedWidth * 3 / 2 && GetCount() == 1)) {
            if (!arWidths.empty()) {
                break;
            }
            arWidths.push_back(last);
            return false;
        }
        arWidths.push_back(last);
        trial.right = last - kTrialStep;
    }
    return true;
}

void CZavuRibbonPanel::FindRowWidths(CDC* dc, int height, int collapsedWidth) {
    const int limit = WorkAreaWidth();
    int last = -1;
    for (int rows = 1; rows <= nMaxRows; rows++) {
        for (int trial = collapsedWidth + 1; trial < limit; trial += kTrialStep) {
            Reposition(dc, CRect(0, 0, trial, height));
            if (last != -1 && nContentWidth > last) {
                break;
            }
            if (nRowCount != rows || nContentWidth <= 0) {
                continue;
            }
            // Two rows are the widest form on a ribbon; one is for panels that have no more.
            if (rows == nMaxRows - 1 && !bToolbarMode) {
                arWidths.clear();
            }
            arWidths.push_back(nContentWidth);
            // Of steps of one width the first has the fewest rows, which need the most room.
            mapTrialWidths.emplace(nContentWidth + nHorzMargin, trial);
            last = nContentWidth;
            break;
        }
    }
    if (arWidths.empty()) {
        arWidths.push_back(kAnyWidth);
    }
}

/// The buttons of the user's tools stand behind the element that stands for all of them.
void CZavuRibbonPanel::InsertUserTools() {
    if (!g_pUserToolsManager) {
        return;
    }
    erase_if(arElements, [](const auto& element) { return IsUserToolCommand(element->nID); });
    auto place = std::ranges::find_if(arElements, [](const auto& element) { return IsUserToolsEntry(element->nID); });
    if (place == arElements.end()) {
        return;
    }
    for (const auto& tool : g_pUserToolsManager->GetTools()) {
        // An icon of its own: the tool may go first.
        auto button = std::make_unique<CZavuRibbonButton>(tool->m_nCommandId, ::CopyIcon(tool->GetIcon()),
                                                          tool->m_strLabel, TRUE);
        button->Attach(GetHosts());
        button->UpdateTooltipInfo();
        button->SetToolTipText(tool->m_strLabel);
        place = arElements.insert(place + 1, std::move(button));
    }
}

int CZavuRibbonPanel::GetMinWidth(CDC* dc) {
    if (IsNonCollapsible() && !arWidths.empty()) {
        return arWidths.back();
    }
    collapsedButton.OnCalcTextSize(dc);
    return collapsedButton.GetRegularSize(dc).cx;
}

void CZavuRibbonPanel::CleanUpSizes() {
    arWidths.clear();
    for (const auto& element : arElements) {
        element->CleanUpSizes();
    }
    collapsedButton.CleanUpSizes();
}

void CZavuRibbonPanel::RequestLayout() {
    arWidths.clear();
    // What popups show is measured when they open.
    CZavuRibbonBar* const bar = pParentCategory ? pParentCategory->pParentRibbonBar : nullptr;
    if (bar && !pParentMenuBar && !IsMainPanel()) {
        bar->RequestLayout();
    }
}

void CZavuRibbonPanel::ForceCollapse() {
    if (!IsNonCollapsible()) {
        bCollapsedMark = TRUE;
    }
    nWidthIndex = std::max<int>(0, std::ssize(arWidths) - 1);
}
