/*
 * Hands the typed text and the navigation keys to the main panel around the box; elsewhere both
 * handlers just return FALSE.
 */
#include "uilib/ribbon/menu/RibbonSearchBox.h"

#include "uilib/ribbon/menu/RibbonMainPanel.h"

IMPLEMENT_DYNCREATE(CZavuRibbonSearchBox, CZavuRibbonEdit)

CZavuRibbonSearchBox::CZavuRibbonSearchBox() {
    bSearchMode = TRUE;
    // It is as wide as the commands above it.
    bDontScaleWidth = TRUE;
}

BOOL CZavuRibbonSearchBox::OnNavigateKey(UINT key) {
    auto* const panel = dynamic_cast<CZavuRibbonMainPanel*>(GetParentPanel());
    // Without a main panel this is the box itself, so `panel` isn't used below. With nothing
    // highlighted it is null and the panel gets the key.
    const CZavuBaseRibbonElement* const chosen = panel ? panel->GetHighlighted() : this;
    if (chosen == this || (chosen && chosen->IsDroppedDown())) {
        return FALSE;
    }
    return panel->OnSearchNavigateKey(key);
}

BOOL CZavuRibbonSearchBox::OnEditChange() {
    if (auto* const panel = dynamic_cast<CZavuRibbonMainPanel*>(GetParentPanel())) {
        panel->ShowSearchResults(GetEditText());
    }
    return FALSE;
}
