/*
 * Runs the same three pages either as a wizard or as a tabbed property sheet. The source page
 * takes a name, the options page a format, and the summary page reads both from the other page
 * objects whenever it becomes active. RunSheet owns the pages and the sheet for the length of the
 * modal call, and GoToNextPage steps an open sheet forward from outside.
 */
#include "platform/app/controls/Edit.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/PropertySheet.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/res/resource.h"

namespace gallery {

namespace {

class SourcePage : public CPropertyPage {
public:
    SourcePage() : CPropertyPage(IDD_WIZARD_SOURCE) {}

    BOOL OnSetActive() override {
        // The base call comes first, so that the length is checked on a field that has been
        // filled.
        const BOOL result = CPropertyPage::OnSetActive();
        OnNameChanged();
        return result;
    }
    void DoDataExchange(CDataExchange* exchange) override { DDX_Text(exchange, IDC_NAME, name); }

    CString name = u"Orders.bak";

private:
    // Runs on each edit and on activation. In a wizard an empty name leaves no button enabled, so
    // the user cannot go on.
    void OnNameChanged() {
        SetModified();
        if (GetParentSheet()->IsWizard()) {
            GetParentSheet()->SetWizardButtons(GetDlgItem(IDC_NAME)->GetWindowTextLength() > 0 ? PSWIZB_NEXT : 0);
        }
    }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(SourcePage, CPropertyPage)
ON_EN_CHANGE(IDC_NAME, OnNameChanged)
END_MESSAGE_MAP()

class OptionsPage : public CPropertyPage {
public:
    OptionsPage() : CPropertyPage(IDD_WIZARD_OPTIONS) {}

    BOOL OnSetActive() override {
        GetParentSheet()->SetWizardButtons(PSWIZB_BACK | PSWIZB_NEXT);
        return CPropertyPage::OnSetActive();
    }
    void DoDataExchange(CDataExchange* exchange) override { DDX_Radio(exchange, IDC_PLAIN, format); }

    int format = 0;
};

class SummaryPage : public CPropertyPage {
public:
    // Keeps references and not copies, so that later edits show up; both pages must outlive this
    // one.
    SummaryPage(const SourcePage& source, const OptionsPage& options)
        : CPropertyPage(IDD_WIZARD_SUMMARY), source_(source), options_(options) {}

    BOOL OnSetActive() override {
        const BOOL result = CPropertyPage::OnSetActive();
        // Built anew on each visit, as the user may go back and change the values; "Orders.bak"
        // and format 0 give that name above "Plain files".
        SetDlgItemText(IDC_NOTES, source_.name + u"\r\n" + (options_.format == 0 ? u"Plain files" : u"Packed files"));
        GetParentSheet()->SetWizardButtons(PSWIZB_BACK | PSWIZB_FINISH);
        return result;
    }

private:
    const SourcePage& source_;
    const OptionsPage& options_;
};

void RunSheet(LPCTSTR caption, CWnd& owner, bool isWizard) {
    SourcePage source;
    OptionsPage options;
    SummaryPage summary(source, options);
    CPropertySheet sheet(caption, &owner);
    // The sheet refers to these local pages, which works because DoModal returns only after it has
    // closed.
    for (CPropertyPage* const page : std::initializer_list<CPropertyPage*>{&source, &options, &summary}) {
        sheet.AddPage(page);
    }
    if (isWizard) {
        sheet.SetWizardMode();
    }
    sheet.DoModal();
}

// window must belong to an open sheet, as the cast is not checked. With three pages, index 0 moves
// to 1; at index 2 the test 3 < 3 fails, and false comes back with the page unchanged.
bool GoToNextPage(HWND window) {
    auto& sheet = *static_cast<CPropertySheet*>(CWnd::FromHandlePermanent(window));
    return sheet.GetActiveIndex() + 1 < sheet.GetPageCount() && sheet.SetActivePage(sheet.GetActiveIndex() + 1);
}

const ShownWindow wizard(
    u"Wizard", [](CWnd& owner) { RunSheet(u"Wizard", owner, true); }, GoToNextPage);
const ShownWindow properties(
    u"Properties", [](CWnd& owner) { RunSheet(u"Properties", owner, false); }, GoToNextPage);

}  // namespace

}  // namespace gallery
