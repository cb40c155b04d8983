/*
 * Shows two modal message boxes on the owner window, a short notice and a longer question with
 * three buttons whose text has to wrap; the answer is not used.
 */
#include "platform/app/dialogs/MessageBox.h"

#include "platform/app/core/Wnd.h"
#include "tools/gallery/Exhibits.h"

namespace gallery {

namespace {

const ShownWindow told(u"Message", [](CWnd& owner) {
    ::MessageBox(owner, u"Process completed successfully.", u"Gallery", MB_OK | MB_ICONINFORMATION);
});

const ShownWindow asked(u"Question", [](CWnd& owner) {
    ::MessageBox(owner,
                 u"There are unsaved changes.\r\n\r\nDo you want to save them before the program closes? A long second "
                 u"paragraph shows how the text is broken into lines, and how wide a box becomes.",
                 u"Gallery", MB_YESNOCANCEL | MB_ICONWARNING);
});

}  // namespace

}  // namespace gallery
