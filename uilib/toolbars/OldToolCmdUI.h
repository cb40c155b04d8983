#pragma once

#include "platform/app/core/CmdTarget.h"

class CZavuToolBar;

/// Stands for one button of a toolbar while the program's update handler decides how it looks.
class COldToolCmdUI : public CCmdUI {
public:
    COldToolCmdUI(CZavuToolBar& bar, int index);

    void Enable(BOOL on = TRUE) override;
    /// The button is a check box from then on.
    void SetCheck(int check = 1) override;
    void SetRadio(BOOL on = TRUE) override;
    /// Up to the first tab.
    void SetText(LPCTSTR text) override;

private:
    int GetIndex() const { return static_cast<int>(m_nIndex); }

    CZavuToolBar& m_bar;
};
