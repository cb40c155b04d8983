#pragma once

#include <memory>

#include "platform/app/controls/ToolTipCtrl.h"

/// Kinds of windows that have tips.
inline constexpr UINT AFX_TOOLTIP_TYPE_ALL = 0xFFFF;

/// How the program's tips look. Colours are the system's, so that the look's own theme has nothing to add.
struct CMFCToolTipInfo {
    BOOL m_bVislManagerTheme = FALSE;
    int m_nMaxDescrWidth = 200;  ///< at 100 %
};

class CMFCToolTipCtrl : public CToolTipCtrl {
    DECLARE_DYNCREATE(CMFCToolTipCtrl)
};

/// Makes the tips of bars and buttons.
class CTooltipManager {
public:
    /// All kinds of windows share these.
    void SetTooltipParams(UINT kinds, CRuntimeClass* tipClass = RUNTIME_CLASS(CMFCToolTipCtrl),
                          const CMFCToolTipInfo* info = nullptr);

    static std::unique_ptr<CToolTipCtrl> CreateToolTip(CWnd* parent);

private:
    inline static CRuntimeClass* s_tipClass = RUNTIME_CLASS(CMFCToolTipCtrl);
    inline static CMFCToolTipInfo s_info;
};
