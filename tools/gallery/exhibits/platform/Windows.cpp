#include "platform/app/controls/Button.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

const ShownPage windows(u"Windows", u"Dialogs and frames", [](Page& page) {
    page.Heading(u"Open");
    for (const ShownWindow& window : Windows()) {
        const auto& button = page.Add<CButton>(window.name, 180, 26);
        page.OnClick(button, [&page, open = window.open] { open(*page.GetTopLevelParent()); });
        page.NextRow();
    }
});

}  // namespace

}  // namespace gallery
