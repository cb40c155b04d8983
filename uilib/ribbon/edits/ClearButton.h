#pragma once

#include "uilib/controls/buttons/Button.h"
#include "uilib/foundation/LifeToken.h"

class CZavuRibbonEdit;

/// Empties a search box.
class CZavuClearButton : public CZavuButton {
    DECLARE_DYNAMIC(CZavuClearButton)

public:
    explicit CZavuClearButton(CZavuRibbonEdit* edit);

    CZavuWeakPtr<CZavuRibbonEdit> pEdit;

protected:
    void OnFillBackground(CDC* dc, const CRect& rect) override;
    BOOL OnClicked();
    void OnMouseLeave();
    DECLARE_MESSAGE_MAP()
};
