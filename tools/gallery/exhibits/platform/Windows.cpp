/*
 * Builds a page with a button for each entry of Windows(), four to a row; a click shows that
 * window and passes it the page's top-level parent.
 */
#include "platform/app/controls/Button.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

const ShownPage windows(u"Windows", u"Dialogs and frames", [](Page& page) {
    constexpr int kColumns = 4;
    page.Heading(u"Open");
    for (int count = 0; const ShownWindow& window : Windows()) {
        const auto& button = page.Add<CButton>(window.name, 191, 24);
        page.OnClick(button, [&page, &window] { window.Show(*page.GetTopLevelParent()); });
        if (++count % kColumns == 0) {
            page.NextRow();
        }
    }
});

}  // namespace

}  // namespace gallery
