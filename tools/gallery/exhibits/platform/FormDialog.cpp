/*
 * Shows a modal form whose name, number, notes, format and check box are copied between members
 * and controls by DoDataExchange. The members' initial values are what the form opens with, while
 * the combo box is filled and set by hand.
 */
#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/SpinButtonCtrl.h"
#include "platform/app/dialogs/DataExchange.h"
#include "platform/app/dialogs/Dialog.h"
#include "platform/app/dialogs/DialogFields.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/res/resource.h"

namespace gallery {

namespace {

/// The usual controls of a form, with their values exchanged.
class FormDialog : public CDialog {
public:
    explicit FormDialog(CWnd* parent) : CDialog(IDD_FORM, parent) {}

    BOOL OnInitDialog() override {
        // The list and the spin range are prepared before the base call, which copies the members
        // into the controls.
        auto& kind = *static_cast<CComboBox*>(GetDlgItem(IDC_KIND));
        for (const LPCTSTR name : {u"Table", u"View", u"Procedure", u"Function"}) {
            kind.AddString(name);
        }
        kind.SetCurSel(0);
        static_cast<CSpinButtonCtrl*>(GetDlgItem(IDC_NUMBER_SPIN))->SetRange32(0, 1000);
        return CDialog::OnInitDialog();
    }

private:
    void DoDataExchange(CDataExchange* exchange) override {
        DDX_Text(exchange, IDC_NAME, name_);
        DDX_Text(exchange, IDC_NUMBER, count_);
        DDX_Text(exchange, IDC_NOTES, notes_);
        // IDC_PLAIN must be the first button of its group; format_ is the index within it, so 0
        // means IDC_PLAIN.
        DDX_Radio(exchange, IDC_PLAIN, format_);
        DDX_Check(exchange, IDC_KEEP, isKept_);
    }

    CString name_ = u"Orders";
    CString notes_ = u"The first line\r\nand another one";
    int count_ = 12;
    int format_ = 0;
    int isKept_ = 1;
};

const ShownWindow dialog(u"Dialog", [](CWnd& owner) { FormDialog(&owner).DoModal(); });

}  // namespace

}  // namespace gallery
