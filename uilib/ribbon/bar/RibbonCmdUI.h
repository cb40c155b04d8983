#pragma once

#include "platform/app/core/CmdTarget.h"

class CZavuBaseRibbonElement;

/// Brings the answer of a command's update handler to an element of the ribbon. `m_pOther` is the window that shows the
/// element.
class CZavuRibbonCmdUI : public CCmdUI {
public:
    void Enable(BOOL on = TRUE) override;
    void SetCheck(int check = 1) override;
    void SetRadio(BOOL on = TRUE) override;
    void SetText(LPCTSTR text) override;

    CZavuBaseRibbonElement* pUpdated = nullptr;  ///< while it is being updated

private:
    void Repaint() const;
};
