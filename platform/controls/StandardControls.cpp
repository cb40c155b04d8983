/*
 * Registers the window classes of the standard controls, so that windows can be created by class
 * names such as "Edit" or "Button". A table pairs each name with its window procedure, class style
 * and extra bytes, and RegisterStandardControls walks through it once. It has to run before the
 * first window of one of these classes is created.
 */
#include "platform/controls/StandardControls.h"

#include "platform/controls/boxes/ComboBox.h"
#include "platform/controls/boxes/DropList.h"
#include "platform/controls/boxes/ListBox.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/controls/edit/Edit.h"
#include "platform/controls/edit/RichEdit.h"
#include "platform/controls/ranges/ProgressBar.h"
#include "platform/controls/ranges/ScrollBar.h"
#include "platform/controls/ranges/TrackBar.h"
#include "platform/controls/ranges/UpDown.h"
#include "platform/controls/simple/Animation.h"
#include "platform/controls/simple/Button.h"
#include "platform/controls/simple/Static.h"
#include "platform/controls/simple/Tab.h"
#include "platform/controls/tips/ToolTip.h"
#include "platform/controls/views/Header.h"
#include "platform/controls/views/ListView.h"
#include "platform/controls/views/TreeView.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/mdi/Mdi.h"
#include "platform/windows/tree/Styles.h"
#include "platform/windows/tree/WindowClass.h"

namespace {

// The parts of a WNDCLASS that differ from one control to the next; the registration loop sets
// what they share.
struct ControlClass {
    LPCTSTR name;
    WNDPROC procedure;
    UINT style;
    int extraBytes;
};

using controls::Control;

// A new control needs just a row here. Without CS_DBLCLKS a second quick click arrives as another
// plain press, and CS_HREDRAW with CS_VREDRAW repaints the whole window when its size changes. The
// last two rows have procedures of their own and do not use Control, so their extra bytes differ
// too.
const ControlClass kClasses[] = {
    {u"ScrollBar", Control::Procedure<controls::ScrollBar>, CS_DBLCLKS | CS_HREDRAW | CS_VREDRAW, Control::kExtraBytes},
    {PROGRESS_CLASS, Control::Procedure<controls::ProgressBar>, CS_HREDRAW | CS_VREDRAW, Control::kExtraBytes},
    {UPDOWN_CLASS, Control::Procedure<controls::UpDown>, CS_DBLCLKS | CS_HREDRAW | CS_VREDRAW, Control::kExtraBytes},
    {ANIMATE_CLASS, Control::Procedure<controls::Animation>, 0, Control::kExtraBytes},
    {TRACKBAR_CLASS, Control::Procedure<controls::TrackBar>, CS_HREDRAW | CS_VREDRAW, Control::kExtraBytes},
    {WC_TABCONTROL, Control::Procedure<controls::Tab>, CS_DBLCLKS, Control::kExtraBytes},
    {WC_TREEVIEW, Control::Procedure<controls::TreeView>, CS_DBLCLKS, Control::kExtraBytes},
    {WC_HEADER, Control::Procedure<controls::Header>, CS_DBLCLKS, Control::kExtraBytes},
    {WC_LISTVIEW, Control::Procedure<controls::ListView>, CS_DBLCLKS, Control::kExtraBytes},
    {TOOLTIPS_CLASS, Control::Procedure<controls::ToolTip>, CS_DROPSHADOW, Control::kExtraBytes},
    {u"ListBox", Control::Procedure<controls::ListBox>, CS_DBLCLKS, Control::kExtraBytes},
    {u"ComboLBox", Control::Procedure<controls::DropList>, CS_DBLCLKS | CS_DROPSHADOW, Control::kExtraBytes},
    {u"ComboBox", Control::Procedure<controls::ComboBox>, CS_DBLCLKS | CS_HREDRAW | CS_VREDRAW, Control::kExtraBytes},
    {u"Edit", Control::Procedure<controls::Edit>, CS_DBLCLKS, Control::kExtraBytes},
    {RICHEDIT_CLASS, Control::Procedure<controls::RichEdit>, CS_DBLCLKS, Control::kExtraBytes},
    {u"Static", Control::Procedure<controls::Static>, CS_DBLCLKS | CS_PARENTDC, Control::kExtraBytes},
    {u"Button", Control::Procedure<controls::Button>, CS_DBLCLKS | CS_HREDRAW | CS_VREDRAW, Control::kExtraBytes},
    {WC_MDICLIENT, windows::MdiClientProcedure, 0, 0},
    {WC_DIALOG, DefDlgProc, CS_DBLCLKS | CS_SAVEBITS, DLGWINDOWEXTRA},
};

}  // namespace

void controls::RegisterStandardControls() {
    // The initializer of a local static runs once, even if several threads call at the same time,
    // so later calls register nothing again.
    static const bool registered = [] {
        for (const ControlClass& known : kClasses) {
            // Zeroed first, so members that are not set below, such as the background brush and
            // the icon, stay null.
            WNDCLASS look{};
            // Added for every class, so the table does not repeat it.
            look.style = known.style | CS_GLOBALCLASS;
            look.lpfnWndProc = known.procedure;
            look.cbWndExtra = known.extraBytes;
            // A null module asks for one of the system's own cursors.
            look.hCursor = ::LoadCursor(nullptr, IDC_ARROW);
            look.lpszClassName = known.name;
            ::RegisterClass(&look);
        }
        return true;
    }();
    // The variable exists only for its initializer; the cast keeps compilers from warning that it
    // is unused.
    static_cast<void>(registered);
}
