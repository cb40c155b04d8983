#pragma once

#include "platform/app/controls/ToolTipCtrl.h"

struct ToolTipParams;

/// A tooltip whose looks can be set.
class CZavuToolTipStyle {
public:
    /// Null: the usual ones.
    virtual void SetParams(const ToolTipParams* params) = 0;
    /// For the next time it shows.
    virtual void SetDescription(const CString& text) = 0;

protected:
    ~CZavuToolTipStyle() = default;
};

/// Makes the tooltips of the library's windows, and has them made anew when they are to look different.
class CZavuToolTipManager {
public:
    /// `type` is one bit that stands for a kind of window, and comes back in ROVA_UPDATETOOLTIPS. A tooltip that is
    /// there already is replaced. FALSE, and null, when none was made. While nobody has set a class for the type, the
    /// usual one counts, in the look's colours; null: the system's.
    static BOOL CreateToolTip(CToolTipCtrl*& toolTip, CWnd* owner, UINT type, CRuntimeClass* usualClass = nullptr);
    /// Null is nothing to delete.
    static void DeleteToolTip(CToolTipCtrl*& toolTip);
    /// From now on tooltips of these types (a mask) are of the class, a CToolTipCtrl; null: the system's. Those that
    /// are there are made anew.
    static void SetToolTipClass(UINT types, CRuntimeClass* toolTipClass, const ToolTipParams* params = nullptr);
    /// Gives the tool a copy of the text, which whoever asked for the tool frees with `free`. The description is for
    /// the library's own tooltips; others do without.
    static void SetToolTipText(TOOLINFO* tool, CToolTipCtrl* toolTip, UINT type, const CString& text,
                               LPCTSTR description = nullptr);
    /// Sends ROVA_UPDATETOOLTIPS to all owners.
    static void UpdateToolTips();
};
