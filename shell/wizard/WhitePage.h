#pragma once

#include "uilib/controls/dialogs/PropertyPage.h"

class CWSBKPZedaduvo;

/// What the wizard's pages share: a white ground, below labels and buttons too.
class CWhitePage : public CZavuPropertyPage {
    DECLARE_DYNAMIC(CWhitePage)

protected:
    explicit CWhitePage(UINT id);

    CWSBKPZedaduvo& Wizard() const;
    void OnPaint();
    BOOL OnEraseBkgnd(CDC* dc);
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    DECLARE_MESSAGE_MAP()
};
