/*
 * Paints a page that sums up the sketch of the editor around it: a heading, the drawing at half
 * size, and three counts below. The Editor is looked up and read afresh at each paint, so the page
 * holds no data of its own. One rectangle moves down the page as texts are written; the picture
 * takes its place from it and then sets it below itself.
 */
#include "tools/gallery/exhibits/ribbon/InfoPage.h"

#include <set>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/exhibits/ribbon/Editor.h"
#include "tools/gallery/exhibits/ribbon/resource.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"

namespace gallery {

IMPLEMENT_DYNCREATE(InfoPage, CZavuDialog)

BEGIN_MESSAGE_MAP(InfoPage, CZavuDialog)
ON_WM_PAINT()
END_MESSAGE_MAP()

InfoPage::InfoPage() : CZavuDialog(IDD_SKETCH_INFO) {
    EnableVisualManagerStyle(TRUE);
}

void InfoPage::OnPaint() {
    CPaintDC dc(this);
    const auto* const editor = dynamic_cast<const Editor*>(GetTopLevelFrame());
    // Leaving here is fine for painting: the CPaintDC has already validated the window, so no
    // further WM_PAINT follows from this one.
    if (!editor) {
        return;
    }
    const CZavuGlobalData& data = GlobalData();
    const Drawing& drawing = editor->GetSketch().Get();
    // A set, so that a colour counts once however many shapes share it, and whether as fill or
    // outline.
    std::set<COLORREF> colors;
    for (const Shape& shape : drawing.shapes) {
        colors.insert({shape.style.fill, shape.style.outline});
    }
    // CLR_NONE stands for a missing fill or outline. A single blue shape without an outline thus
    // gives 1 colour, not 2.
    colors.erase(CLR_NONE);
    const int steps = static_cast<int>(editor->GetSketch().GetUndoNames().size());

    const int margin = data.ScaleRounded(16);
    CRect line(margin, margin, data.ScaleRounded(600), data.ScaleRounded(44));
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(data.clrWindowText);
    // Writes one line and moves the rectangle down by its own height, so the order of calls is the
    // order on the page.
    const auto write = [&](CFont& font, const CString& text) {
        CFont* const former = dc.SelectObject(&font);
        dc.DrawText(text, &line, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        dc.SelectObject(former);
        line.OffsetRect(0, line.Height());
    };
    write(const_cast<CFont&>(data.fontLarge), TextFor(*this, u"Information about this sketch"));

    // At a DPI scale of 1.5 the zoom is 0.75.
    const double zoom = 0.5 * data.GetDPIScale();
    const CRect page(line.TopLeft(),
                     CSize(static_cast<int>(Drawing::kPage.cx * zoom), static_cast<int>(Drawing::kPage.cy * zoom)));
    CZavuDrawManager(dc).DrawShadow(page, data.ScaleRounded(5), 100, 75);
    drawing.Draw(dc, page.TopLeft(), zoom);
    CZavuDrawManager(dc).DrawRect(page, CLR_NONE, RGB(190, 200, 212));

    // Keeps the right edge of the heading, but makes the lines lower for the smaller font.
    line = CRect(page.left, page.bottom + margin, line.right, page.bottom + margin + data.ScaleRounded(22));
    const std::pair<LPCTSTR, int> facts[] = {{u"Shapes: %d", static_cast<int>(drawing.shapes.size())},
                                             {u"Colors: %d", static_cast<int>(colors.size())},
                                             {u"Steps that can be undone: %d", steps}};
    for (const auto& [format, number] : facts) {
        CString text;
        text.Format(TextFor(*this, format), number);
        write(const_cast<CFont&>(data.fontRegular), text);
    }
}

}  // namespace gallery
