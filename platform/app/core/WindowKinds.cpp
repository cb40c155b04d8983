/*
 * Makes the C++ object that fits an existing window, chosen by the name of its window class. A
 * table pairs class names with small factory functions, and the first pair that matches decides; a
 * window of another class gets a plain CWnd. The runtime class data of many controls is defined
 * here too.
 */
#include "platform/app/core/WindowKinds.h"

#include "platform/app/controls/AnimateCtrl.h"
#include "platform/app/controls/Button.h"
#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/controls/HeaderCtrl.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/ProgressCtrl.h"
#include "platform/app/controls/RichEditCtrl.h"
#include "platform/app/controls/ScrollBar.h"
#include "platform/app/controls/SliderCtrl.h"
#include "platform/app/controls/SpinButtonCtrl.h"
#include "platform/app/controls/Static.h"
#include "platform/app/controls/TabCtrl.h"
#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/app/frames/ReBar.h"
#include "platform/base/text/String.h"
#include "platform/controls/tips/ToolTipMessages.h"

IMPLEMENT_DYNAMIC(CAnimateCtrl, CWnd)
IMPLEMENT_DYNAMIC(CButton, CWnd)
IMPLEMENT_DYNAMIC(CComboBox, CWnd)
IMPLEMENT_DYNAMIC(CEdit, CWnd)
IMPLEMENT_DYNAMIC(CHeaderCtrl, CWnd)
IMPLEMENT_DYNAMIC(CListBox, CWnd)
IMPLEMENT_DYNAMIC(CListCtrl, CWnd)
IMPLEMENT_DYNAMIC(CProgressCtrl, CWnd)
IMPLEMENT_DYNAMIC(CReBar, CWnd)
IMPLEMENT_DYNAMIC(CRichEditCtrl, CEdit)
IMPLEMENT_DYNAMIC(CScrollBar, CWnd)
IMPLEMENT_DYNAMIC(CSliderCtrl, CWnd)
IMPLEMENT_DYNAMIC(CSpinButtonCtrl, CWnd)
IMPLEMENT_DYNAMIC(CStatic, CWnd)
IMPLEMENT_DYNAMIC(CTabCtrl, CWnd)

namespace {

// Gives all factories the same signature, so that the table can hold them as plain function
// pointers.
template <class Kind>
std::unique_ptr<CWnd> Make() {
    return std::make_unique<Kind>();
}

struct WindowKind {
    LPCTSTR className;
    std::unique_ptr<CWnd> (*make)();
};

// Searched from the top. A new kind of control needs a row here, or its windows get a plain CWnd
// and a cast to the control's class would be wrong.
constexpr WindowKind kKinds[] = {
    {u"Button", Make<CButton>},
    {u"Static", Make<CStatic>},
    {u"Edit", Make<CEdit>},
    {RICHEDIT_CLASS, Make<CRichEditCtrl>},
    {u"ComboBox", Make<CComboBox>},
    {u"ListBox", Make<CListBox>},
    {WC_HEADER, Make<CHeaderCtrl>},
    {WC_LISTVIEW, Make<CListCtrl>},
    {u"ScrollBar", Make<CScrollBar>},
    {PROGRESS_CLASS, Make<CProgressCtrl>},
    {UPDOWN_CLASS, Make<CSpinButtonCtrl>},
    {TRACKBAR_CLASS, Make<CSliderCtrl>},
    {ANIMATE_CLASS, Make<CAnimateCtrl>},
    {WC_TABCONTROL, Make<CTabCtrl>},
    {WC_TREEVIEW, Make<CTreeCtrl>},
    {TOOLTIPS_CLASS, Make<CToolTipCtrl>},
};

}  // namespace

std::unique_ptr<CWnd> MakeWindowObject(HWND window) {
    constexpr int kLongestName = 64;
    // The buffer holds 64 characters and the closing null, hence the count of 65 in the call.
    CString name;
    ::GetClassName(window, name.GetBuffer(kLongestName), kLongestName + 1);
    name.ReleaseBuffer();
    for (const WindowKind& kind : kKinds) {
        // Window class names do not depend on case, so "BUTTON" finds the row of "Button".
        if (name.CompareNoCase(kind.className) == 0) {
            return kind.make();
        }
    }
    return std::make_unique<CWnd>();
}
