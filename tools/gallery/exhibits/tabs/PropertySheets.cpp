/*
 * Shows one set of three pages in the various looks of the library's property sheet, as modal
 * sheets and as controls within a gallery page. Restore holds the pages and takes its base class
 * as a parameter, so that Run can use it for a modal sheet and Control for a child window. Each
 * Step sets the wizard buttons by its own place in the sheet. Both the headers and the images
 * depend on the order in which the constructor adds the pages.
 */
#include <deque>

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/Library.h"
#include "tools/gallery/res/resource.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/sheets/PropertySheetCtrl.h"
#include "uilib/foundation/GlobalData.h"

namespace gallery {

namespace {

class Step : public CZavuPropertyPage {
public:
    Step(UINT id, const CString& title) : CZavuPropertyPage(id), title_(title) {
        // Points into title_, so the step must stay where it is; Restore therefore keeps its steps
        // in a deque.
        m_psp.pszTitle = title_;
        m_psp.dwFlags |= PSP_USETITLE;
    }
    BOOL OnInitDialog() override {
        CZavuPropertyPage::OnInitDialog();
        Translate(*this);
        return TRUE;
    }
    BOOL OnSetActive() override {
        CPropertySheet& sheet = *GetParentSheet();
        const int index = sheet.GetPageIndex(this);
        // Of three pages, the first gets Next, the second Back and Next, the last Back and Finish.
        sheet.SetWizardButtons((index > 0 ? PSWIZB_BACK : 0) |
                               (index + 1 < sheet.GetPageCount() ? PSWIZB_NEXT : PSWIZB_FINISH));
        return CZavuPropertyPage::OnSetActive();
    }

private:
    CString title_;
};

// As the base depends on the parameter, its members are found only through `this->` or `Base::`.
template <class Base>
class Restore : public Base {
public:
    Restore(int look, CWnd& owner, bool isThemed, int effect) : Base(u"Restore", &owner) {
        this->SetLook(look, GlobalData().Scale(look == Base::LookTree ? 130 : 100));
        this->EnableVisualManagerStyle(isThemed);
        this->m_nEffect = effect;
        TakeImages();
        const auto say = [&owner](LPCTSTR text) { return TextFor(owner, text); };
        const bool hasTabs = look == Base::LookTabs || look == Base::LookSlantedTabs || look == Base::LookLabelTabs;
        // Only labels on tabs get the ampersand that makes their first letter a shortcut: "File"
        // becomes "&File".
        const auto title = [&](LPCTSTR text) { return hasTabs ? u'&' + say(text) : say(text); };
        CZavuPropSheetCategory* const reading = this->AddTreeCategory(say(u"Reading"), kCategoryImage);
        // The last number is the page's image in the list made by TakeImages: 0 to 2 for the
        // pages, 3 for the categories.
        this->AddPageToTree(reading, &steps_.emplace_back(IDD_WELCOME, title(u"File")), 0);
        this->AddPageToTree(reading, &steps_.emplace_back(IDD_SOURCE, title(u"Method")), 1);
        this->AddPageToTree(this->AddTreeCategory(say(u"Writing"), kCategoryImage),
                            &steps_.emplace_back(IDD_READY, title(u"Start")), 2);
        // The captions divide the pages as the tree does: the first two for reading, the third for
        // writing.
        this->AddListCaption(say(u"Reading"), 0);
        this->AddListCaption(say(u"Writing"), 2);
    }
    // Closes the window while the steps still exist; members are destroyed only after this body.
    ~Restore() override { this->DestroyWindow(); }

    BOOL OnInitDialog() override {
        Invariant(*this, "only the active page shows, unless pages are changing", [this] {
            return std::ranges::all_of(steps_, [this](const Step& step) {
                const bool isShown = step.m_hWnd && (step.GetStyle() & WS_VISIBLE);
                // While a transition runs, the right side is false for every step, so all pages
                // must be hidden then. A page whose window is not yet created counts as hidden.
                return isShown == (&step == this->GetActivePage() && !this->IsPageTransitionRunning());
            });
        });
        return Base::OnInitDialog();
    }
    void OnDrawPageHeader(CDC* dc, int page, CRect rect) override {
        CFont* const former = dc->SelectObject(&GlobalData().fontBold);
        dc->SetBkMode(TRANSPARENT);
        rect.left += 8;
        // The page number serves as an index into steps_, which holds the pages in the order they
        // were added.
        dc->DrawText(CString(steps_[page].m_psp.pszTitle), &rect, DT_SINGLELINE | DT_VCENTER);
        dc->SelectObject(former);
    }

private:
    static constexpr int kCategoryImage = 3;

    /// One for each page, and that of the categories.
    void TakeImages() {
        CImageList all;
        all.Create(IDB_TREE, 16, 0, RGB(255, 0, 255));
        const CSize size = all.GetImageSize();
        this->m_PageImages.Create(size.cx, size.cy, ILC_COLOR32 | ILC_MASK, 0, 4);
        // The order matters: image 21 comes fourth and so gets the index kCategoryImage.
        for (const int image : {0, 7, 14, 21}) {
            const HICON icon = all.ExtractIcon(image);
            this->m_PageImages.Add(icon);
            ::DestroyIcon(icon);
        }
    }

    std::deque<Step> steps_;
};

using Sheet = CZavuPropertySheet;

// Look, theme and effect are template arguments, so that each combination is a plain function of
// the owner and fits the table below.
template <int look, bool isThemed, int effect = PTE_NONE>
void Run(CWnd& owner) {
    Restore<Sheet> sheet(look, owner, isThemed, effect);
    sheet.EnableLayout();
    if (look == Sheet::LookGlassWizard || look == Sheet::LookList) {
        sheet.m_nHeaderHeight = GlobalData().Scale(28);
        sheet.m_bCaptionInHeader = true;
    }
    // Returns only when the sheet is closed, so the sheet can be a local variable.
    sheet.DoModal();
}

const ShownWindow sheets[] = {
    {u"Sheet with the system's tabs", Run<Sheet::LookTabs, false>},
    {u"Sheet with the look's tabs", Run<Sheet::LookTabs, true, PTE_FADE>},
    {u"Sheet with large buttons", Run<Sheet::LookOutlookBar, true, PTE_STRIP_VERT>},
    {u"Sheet with a tree", Run<Sheet::LookTree, true>},
    {u"Sheet with slanted tabs", Run<Sheet::LookSlantedTabs, true>},
    {u"Sheet with a list", Run<Sheet::LookList, true, PTE_ZOOM>},
    {u"Sheet with labels", Run<Sheet::LookLabelTabs, true, PTE_STRIP>},
    {u"Sheet as an animated wizard", Run<Sheet::LookWizard, true, PTE_SWAP>},
    {u"Sheet as a wizard with an arrow", Run<Sheet::LookGlassWizard, false>},
};

class Control : public Restore<CZavuPropertySheetCtrl> {
public:
    Control(int look, CWnd& page, const CRect& place) : Restore(look, page, look != LookTabs, PTE_SWAP) {
        // The deque in ShowControls owns the control, so it must not delete itself with its
        // window.
        m_bAutoDestroy = FALSE;
        Create(&page, WS_CHILD | WS_VISIBLE);
        const CZavuGlobalData& data = GlobalData();
        // Places are given unscaled: CRect(10, 220, 600, 420) is 590 wide and 200 high before
        // scaling.
        MoveWindow(data.Scale(place.left), data.Scale(place.top), data.Scale(place.Width()),
                   data.Scale(place.Height()));
    }
};

void ShowControls(Page& page) {
    auto& controls = page.Own<std::deque<Control>>();
    controls.emplace_back(Sheet::LookTabs, page, CRect(10, 10, 600, 210));
    controls.emplace_back(Sheet::LookSlantedTabs, page, CRect(10, 220, 600, 420));
    controls.emplace_back(Sheet::LookList, page, CRect(10, 430, 600, 630));
}

const ShownPage controls(kLibrary, u"Sheets as controls", ShowControls);
const ShownPage mirrored(kLibrary, u"Sheets as controls, mirrored", [](Page& page) {
    // Must come before the controls are created, since child windows take over the mirrored layout
    // at their creation.
    page.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    ShowControls(page);
});

}  // namespace

}  // namespace gallery
