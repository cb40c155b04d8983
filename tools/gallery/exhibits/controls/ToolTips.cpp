/*
 * Shows tooltips as still pictures, and then two that react to the mouse. For a picture a real tip
 * is created and activated by hand, printed into a bitmap that the page owns, and hidden again.
 * Labels that are cut off go the same way but also keep their tip for later, when the mouse moves
 * over them. The page owns the tips and bitmaps, except for those that are members of a label.
 */
#include "platform/app/controls/Button.h"
#include "platform/app/controls/Static.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/graphics/images/SystemIcons.h"
#include "platform/windows/display/Metrics.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "uilib/controls/tips/InplaceToolTipCtrl.h"
#include "uilib/controls/tips/ToolTipCtrl.h"

namespace gallery {

namespace {

class IconToolTip : public CZavuToolTipCtrl {
    CSize GetIconSize() override { return {::GetSystemMetrics(SM_CXICON), ::GetSystemMetrics(SM_CYICON)}; }
    BOOL OnDrawIcon(CDC* dc, CRect rect) override {
        return ::DrawIconEx(*dc, rect.left, rect.top, ::LoadIcon(nullptr, IDI_INFORMATION), rect.Width(), rect.Height(),
                            0, nullptr, DI_NORMAL);
    }
};

/// A text of the page that is cut off and shown in full while the mouse is on it.
class ClippedLabel : public CStatic {
public:
    // Creates the tip on first use, after its margin is set, and uses the same window on later
    // calls. The place is taken in screen coordinates each time, so a label that has moved still
    // gets its tip in the right spot.
    void Track() {
        if (!tip_.m_hWnd) {
            tip_.m_nMargin = 3;
            tip_.Create(this);
        }
        CRect place;
        GetWindowRect(&place);
        CString text;
        GetWindowText(text);
        tip_.Track(place, text);
    }
    CZavuInplaceToolTipCtrl& Tip() { return tip_; }

private:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_MOUSEMOVE) {
            CRect client;
            GetClientRect(&client);
            // The macros keep the sign of the coordinates. While the mouse is captured, a position
            // left of or above the label comes as a negative number and so counts as outside.
            client.PtInRect(CPoint(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam))) ? Track() : tip_.Deactivate();
        }
        return CStatic::WindowProc(message, wParam, lParam);
    }

    CZavuInplaceToolTipCtrl tip_;
};

/// How the tip looks now, as a part of the page.
void AddPicture(Page& page, CWnd& tip) {
    CRect rect;
    tip.GetClientRect(&rect);
    CClientDC shown(&page);
    auto& picture = page.Own<CBitmap>();
    // The bitmap is made to match the page and not the memory device context, which starts with a
    // bitmap of one monochrome pixel and would give a monochrome picture.
    picture.CreateCompatibleBitmap(&shown, rect.Width(), rect.Height());
    CDC dc;
    dc.CreateCompatibleDC(&shown);
    CBitmap* const former = dc.SelectObject(&picture);
    tip.SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(dc.m_hDC), PRF_CLIENT);
    // The bitmap has to leave this device context before the control shows it, as a bitmap can be
    // selected into only one at a time.
    dc.SelectObject(former);
    // The tip is measured in pixels, so its size is turned back into the units that Page::Scaled()
    // starts from. If that makes 150 of 100, a tip 300 pixels wide is added as 300 * 100 / 150 =
    // 200.
    const int percent = Page::Scaled(100);
    page.Add<CStatic>(nullptr, rect.Width() * 100 / percent, rect.Height() * 100 / percent, SS_BITMAP)
        .SetBitmap(picture);
}

// What a tip is made of. A null description or footer stands for a tip without that part.
struct Sample {
    LPCTSTR label;
    LPCTSTR description;
    LPCTSTR footer;
    ToolTipParams params;
};

template <class ToolTip>
void AddSample(Page& page, const Sample& sample) {
    auto& tip = page.Own<ToolTip>();
    tip.SetParams(&sample.params);
    tip.Create(&page, TTS_ALWAYSTIP | TTS_NOPREFIX);
    // With TTF_TRACK the tip appears when told to and not when the mouse rests somewhere. The page
    // and the number 1 identify the tool, and the messages below have to name the same pair.
    TOOLINFO tool{sizeof tool, TTF_TRACK | TTF_ABSOLUTE, page, 1, {}, nullptr, const_cast<LPTSTR>(sample.label), 0};
    tip.SendMessage(TTM_ADDTOOL, 0, reinterpret_cast<LPARAM>(&tool));
    // Description and footer are set before the tip is activated, so that the picture is taken of
    // a tip that already holds them.
    tip.SetDescription(sample.description);
    tip.SetFooter(sample.footer);
    tip.SendMessage(TTM_TRACKACTIVATE, TRUE, reinterpret_cast<LPARAM>(&tool));
    AddPicture(page, tip);
    tip.SendMessage(TTM_TRACKACTIVATE, FALSE, reinterpret_cast<LPARAM>(&tool));
}

constexpr LPCTSTR kDescription = u"Reads the backup again from its beginning. What was found before stays in the tree.";

const ShownPage toolTips(kLibrary, u"Library tooltips", [](Page& page) {
    page.Heading(u"What tooltips can hold");
    AddSample<CZavuToolTipCtrl>(page, {u"Open a backup", nullptr, nullptr, {}});
    AddSample<CZavuToolTipCtrl>(page, {u"Two lines\nof a label", nullptr, nullptr, {}});
    AddSample<CZavuToolTipCtrl>(page, {u"Scan again", kDescription, nullptr, {}});
    AddSample<CZavuToolTipCtrl>(page, {u"Scan again", kDescription, nullptr, {.drawSeparator = TRUE}});
    page.NextRow();
    AddSample<IconToolTip>(page, {u"Scan again", nullptr, nullptr, {}});
    AddSample<IconToolTip>(page, {u"Scan again", kDescription, nullptr, {}});
    AddSample<IconToolTip>(page, {u"Scan again", kDescription, u"Press F1 for more help", {}});
    page.NextRow();
    AddSample<CZavuToolTipCtrl>(page, {u"Flat, with wide margins",
                                       nullptr,
                                       nullptr,
                                       {.fillColor = RGB(220, 235, 250),
                                        .textColor = RGB(0, 51, 102),
                                        .borderColor = RGB(0, 102, 204),
                                        .extraHorizontalMargin = 10,
                                        .extraVerticalMargin = 6}});
    AddSample<CZavuToolTipCtrl>(page, {u"Scan again",
                                       kDescription,
                                       nullptr,
                                       {.fillColor = RGB(201, 217, 239),
                                        .gradientColor = RGB(255, 255, 255),
                                        .textColor = RGB(76, 76, 76),
                                        .borderColor = RGB(118, 118, 118)}});

    page.Heading(u"Over what is cut off");
    for (const LPCTSTR text : {u"A text that is longer than its place", u"A text of\ntwo lines"}) {
        // Without SS_NOTIFY a static control lets the mouse through to its parent, and
        // WindowProc() would see no movement. SS_LEFTNOWORDWRAP cuts the text off at the edge
        // instead of wrapping it.
        auto& label = page.Add<ClippedLabel>(text, 90, 20, SS_NOTIFY | SS_LEFTNOWORDWRAP);
        label.Track();
        AddPicture(page, label.Tip());
        // This only hides the tip. Its window remains, and Track() finds it again when the mouse
        // moves over the label.
        label.Tip().Deactivate();
    }

    page.Heading(u"Under the mouse");
    auto& hovered = page.Own<CZavuToolTipCtrl>();
    hovered.Create(&page, TTS_ALWAYSTIP | TTS_NOPREFIX);
    const std::pair<LPCTSTR, LPCTSTR> tools[] = {{u"&Here", u"The library's own tooltip"},
                                                 {u"&There", u"It keeps to the screen,\nwherever the window stands"}};
    for (const auto& [button, text] : tools) {
        const HWND window = page.Add<CButton>(button, 100, 26);
        // TTF_IDISHWND makes the button's window the tool itself, so no rectangle is needed. With
        // TTF_SUBCLASS the tip watches the mouse messages of the button, and the page need not
        // relay them.
        TOOLINFO tool{sizeof tool, TTF_IDISHWND | TTF_SUBCLASS, page, reinterpret_cast<UINT_PTR>(window), {},
                      nullptr,     const_cast<LPTSTR>(text),    0};
        hovered.SendMessage(TTM_ADDTOOL, 0, reinterpret_cast<LPARAM>(&tool));
    }
});

}  // namespace

}  // namespace gallery
