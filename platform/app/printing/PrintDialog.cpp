/*
 * Builds the print and page setup dialogs from tables of controls, and lets the user change a copy
 * of the settings. DoModal makes the template; OnInitDialog fills the copy and the printer list,
 * and each choice of a printer lists its papers anew. The exchange methods move values both ways
 * and check them. OnOK takes the copy over into m_pd, and asks for a file name when printing
 * without a printer. Positions in the two lists are indexes into printers_ and sizes_, so they
 * must be filled in step.
 */
#include "platform/app/printing/PrintDialog.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/FileDialog.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/simple/ButtonMessages.h"

IMPLEMENT_DYNAMIC(CPrintDialog, CDialog)

BEGIN_MESSAGE_MAP(CPrintDialog, CDialog)
ON_CBN_SELCHANGE(kPrinter, OnPrinterChosen)
ON_CONTROL_RANGE(EN_CHANGE, kFrom, kTo, OnRangeTyped)
END_MESSAGE_MAP()

namespace {

using enum CPrintDialog::Control;

constexpr DWORD kLabel = 0xFFFF;
// Each such tab stop also begins a group. A radio button without this style joins the group of the
// one before it, and DDX_Radio counts through that group.
constexpr DWORD kStop = WS_TABSTOP | WS_GROUP;
constexpr DWORD kList = kStop | WS_VSCROLL | CBS_DROPDOWNLIST;
constexpr DWORD kField = kStop | WS_BORDER | ES_AUTOHSCROLL;
constexpr DWORD kBox = WS_GROUP | BS_GROUPBOX;
constexpr int kMostCopies = 999;
// Paper sizes and margins are kept in hundredths of a millimetre: 21000 is 210 mm.
constexpr double kLengthsPerMillimetre = 100;

struct Field {
    LPCTSTR className;
    DWORD id;
    LPCTSTR text;
    DWORD style;
    SHORT x, y, width, height;
};

// In dialog units, in the order of the Tab key.
constexpr Field kPageFields[] = {
    {u"Static", kLabel, u"Pri&nter:", 0, 7, 9, 36, 9},
    {u"ComboBox", kPrinter, u"", kList, 45, 7, 208, 100},
    {u"Static", kLabel, u"Pap&er:", 0, 7, 27, 36, 9},
    {u"ComboBox", kPaper, u"", kList, 45, 25, 208, 100},
    {u"Button", kLabel, u"Orientation", kBox, 7, 44, 76, 48},
    {u"Button", kPortrait, u"P&ortrait", kStop | BS_AUTORADIOBUTTON, 14, 58, 62, 11},
    {u"Button", kLandscape, u"Lan&dscape", BS_AUTORADIOBUTTON, 14, 74, 62, 11},
    {u"Button", kLabel, u"Margins (millimetres)", kBox, 90, 44, 163, 48},
    {u"Static", kLabel, u"&Left:", 0, 97, 59, 26, 9},
    {u"Edit", kLeft, u"", kField, 125, 57, 36, 13},
    {u"Static", kLabel, u"&Right:", 0, 174, 59, 32, 9},
    {u"Edit", kRight, u"", kField, 208, 57, 36, 13},
    {u"Static", kLabel, u"&Top:", 0, 97, 75, 26, 9},
    {u"Edit", kTop, u"", kField, 125, 73, 36, 13},
    {u"Static", kLabel, u"&Bottom:", 0, 174, 75, 32, 9},
    {u"Edit", kBottom, u"", kField, 208, 73, 36, 13},
};
// The "from" label begins a new group and so ends that of the three radio buttons.
constexpr Field kJobFields[] = {
    {u"Button", kLabel, u"Print range", kBox, 7, 97, 170, 60},
    {u"Button", kAll, u"&All", kStop | BS_AUTORADIOBUTTON, 14, 110, 40, 11},
    {u"Button", kPages, u"Pa&ges", BS_AUTORADIOBUTTON, 14, 125, 40, 11},
    {u"Button", kSelection, u"&Selection", BS_AUTORADIOBUTTON, 14, 140, 60, 11},
    {u"Static", kLabel, u"&from:", WS_GROUP, 58, 126, 20, 9},
    {u"Edit", kFrom, u"", kField | ES_NUMBER, 80, 124, 34, 13},
    {u"Static", kLabel, u"to:", 0, 120, 126, 12, 9},
    {u"Edit", kTo, u"", kField | ES_NUMBER, 134, 124, 34, 13},
    {u"Static", kLabel, u"&Copies:", 0, 184, 103, 30, 9},
    {u"Edit", kCopies, u"", kField | ES_NUMBER, 217, 101, 36, 13},
};

DialogTemplate MakeTemplate(bool isSetup) {
    DialogTemplate dialog;
    dialog.title = isSetup ? u"Page Setup" : u"Print";
    dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
    const auto add = [&dialog](const Field& field) {
        dialog.controls.push_back({field.className,
                                   field.id,
                                   {field.text},
                                   field.style | WS_VISIBLE,
                                   0,
                                   0,
                                   field.x,
                                   field.y,
                                   field.width,
                                   field.height});
    };
    std::ranges::for_each(kPageFields, add);
    if (!isSetup) {
        std::ranges::for_each(kJobFields, add);
    }
    // Seven units below the boxes above: 44 + 48 + 7 = 99 for setup, 97 + 60 + 7 = 164 with the
    // print range. A button's 14 units and a margin of 7 then make the dialog 120 or 185 high.
    const SHORT buttons = isSetup ? 99 : 164;
    add({u"Button", IDOK, isSetup ? u"OK" : u"&Print", kStop | BS_DEFPUSHBUTTON, 149, buttons, 50, 14});
    add({u"Button", IDCANCEL, u"Cancel", kStop, 203, buttons, 50, 14});
    dialog.width = 260;
    dialog.height = static_cast<SHORT>(buttons + 21);
    return dialog;
}

}  // namespace

CPrintDialog::CPrintDialog(BOOL setupOnly, DWORD flags, CWnd* parent) {
    m_pParentWnd = parent;
    m_pd.Flags = flags | (setupOnly ? PD_PRINTSETUP : 0);
}

INT_PTR CPrintDialog::DoModal() {
    // Made only now, since flags and parent can still change after construction.
    InitModalIndirect(MakeTemplate(IsSetup()), m_pParentWnd);
    return CDialog::DoModal();
}

// Reads and writes m_pd, not edited_; when the user cancels, the file name stays as it was.
BOOL CPrintDialog::ChooseFile(CWnd* owner) {
    CFileDialog dialog(FALSE, u"pdf", m_pd.settings.file, OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT,
                       u"PDF files (*.pdf)|*.pdf||", owner);
    dialog.m_ofn.lpstrTitle = u"Print to PDF File";
    if (dialog.DoModal() != IDOK) {
        return FALSE;
    }
    m_pd.settings.file = dialog.GetPathName();
    return TRUE;
}

BOOL CPrintDialog::OnInitDialog() {
    edited_ = m_pd;
    printers_ = ::GetPrinterNames();
    printers_.emplace_back();
    for (const CString& name : printers_) {
        SendDlgItemMessage(kPrinter, CB_ADDSTRING, 0,
                           reinterpret_cast<LPARAM>(name.IsEmpty() ? u"PDF file" : name.GetString()));
    }
    // A printer that is gone gives way to the file.
    const auto chosen = std::find(printers_.begin(), printers_.end() - 1, edited_.settings.printer);
    // The search leaves out the nameless last entry, and its end is just that entry: with two
    // printers and the file, an unknown name gives index 2, the file.
    SendDlgItemMessage(kPrinter, CB_SETCURSEL, static_cast<WPARAM>(chosen - printers_.begin()));
    // Setting the selection sends no notification, so the paper list is filled by hand. It has to
    // be there before the base class exchanges the data, which reads the chosen paper.
    OnPrinterChosen();
    for (const int id : {kPages, kFrom, kTo, kSelection}) {
        ::EnableWindow(::GetDlgItem(m_hWnd, id), !(m_pd.Flags & (id == kSelection ? PD_NOSELECTION : PD_NOPAGENUMS)));
    }
    return CDialog::OnInitDialog();
}

// The paper shown is saved before the list changes, so that the next printer can offer the same
// one. While the list is still empty, CB_GETCURSEL gives -1, which as an unsigned number is beyond
// any size, and the paper from the settings stays.
void CPrintDialog::OnPrinterChosen() {
    if (const auto shown = static_cast<std::size_t>(SendDlgItemMessage(kPaper, CB_GETCURSEL)); shown < sizes_.size()) {
        edited_.settings.paper = sizes_[shown];
    }
    edited_.settings.printer = printers_[static_cast<std::size_t>(SendDlgItemMessage(kPrinter, CB_GETCURSEL))];
    ListPaperSizes();
    ::EnableWindow(::GetDlgItem(m_hWnd, kCopies), !edited_.settings.printer.IsEmpty());
}

void CPrintDialog::ListPaperSizes() {
    const CWaitCursor wait;
    sizes_ = ::GetPaperSizes(edited_.settings.printer);
    SendDlgItemMessage(kPaper, CB_RESETCONTENT);
    for (const PaperSize& paper : sizes_) {
        CString text;
        text.Format(u"%s (%.0f \u00D7 %.0f mm)", paper.title.GetString(), paper.size.cx / kLengthsPerMillimetre,
                    paper.size.cy / kLengthsPerMillimetre);
        SendDlgItemMessage(kPaper, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.GetString()));
    }
    const auto same = std::ranges::find(sizes_, edited_.settings.paper.keyword, &PaperSize::keyword);
    SendDlgItemMessage(kPaper, CB_SETCURSEL, static_cast<WPARAM>(same != sizes_.end() ? same - sizes_.begin() : 0));
}

void CPrintDialog::OnRangeTyped(UINT) {
    CheckRadioButton(kAll, kSelection, kPages);
}

void CPrintDialog::DoDataExchange(CDataExchange* exchange) {
    ExchangePaper(exchange);
    // Page setup has no controls for range and copies, so there is nothing to exchange.
    if (!IsSetup()) {
        ExchangePages(exchange);
    }
}

void CPrintDialog::ExchangePaper(CDataExchange* exchange) {
    PrinterSettings& settings = edited_.settings;
    // Read in both directions, because the limits of the margins below depend on the paper.
    settings.paper = sizes_[static_cast<std::size_t>(SendDlgItemMessage(kPaper, CB_GETCURSEL))];
    int orientation = settings.isLandscape;
    DDX_Radio(exchange, kPortrait, orientation);
    settings.isLandscape = orientation == 1;

    constexpr std::pair<int, LONG RECT::*> kSides[] = {
        {kLeft, &RECT::left}, {kRight, &RECT::right}, {kTop, &RECT::top}, {kBottom, &RECT::bottom}};
    // The paper's size stays upright, so in landscape left and right are measured along its
    // height. For 21000 by 29700, the left margin may take 0.4 * 210 = 84 mm in portrait, and 0.4
    // * 297 = 118.8, cut to 118, in landscape.
    for (const auto& [id, side] : kSides) {
        // Two opposite margins leave at least a fifth of the sheet.
        const bool isAcross = (id == kLeft || id == kRight) != settings.isLandscape;
        const double most =
            std::floor((isAcross ? settings.paper.size.cx : settings.paper.size.cy) * 0.4 / kLengthsPerMillimetre);
        double millimetres = settings.margins.*side / kLengthsPerMillimetre;
        DDX_Text(exchange, id, millimetres);
        DDV_MinMaxDouble(exchange, millimetres, 0, most);
        settings.margins.*side = static_cast<LONG>(std::lround(millimetres * kLengthsPerMillimetre));
    }
}

void CPrintDialog::ExchangePages(CDataExchange* exchange) {
    constexpr DWORD kRanges[] = {PD_ALLPAGES, PD_PAGENUMS, PD_SELECTION};
    int range = edited_.Flags & PD_PAGENUMS ? 1 : edited_.Flags & PD_SELECTION ? 2 : 0;
    DDX_Radio(exchange, kAll, range);
    // With no button checked the index is -1 and counts as all pages.
    edited_.Flags = (edited_.Flags & ~(PD_PAGENUMS | PD_SELECTION)) | kRanges[std::max(range, 0)];

    // When the dialog is read, the two fields matter only for a page range; otherwise an empty or
    // wrong number there would keep OK from working.
    if (!exchange->m_bSaveAndValidate || (edited_.Flags & PD_PAGENUMS)) {
        UINT from = edited_.nFromPage;
        // Where the number of pages is unknown, a range that reaches the largest number would only puzzle.
        UINT to = edited_.nToPage == PRINTDLG::kUnknownPage ? from : edited_.nToPage;
        DDX_Text(exchange, kFrom, from);
        DDV_MinMaxUInt(exchange, from, edited_.nMinPage, edited_.GetLastPage());
        DDX_Text(exchange, kTo, to);
        DDV_MinMaxUInt(exchange, to, from, edited_.GetLastPage());
        // Filling the dialog must not store the end shown, which differs from nToPage when that is
        // unknown.
        if (exchange->m_bSaveAndValidate) {
            edited_.nFromPage = from;
            edited_.nToPage = to;
        }
    }
    DDX_Text(exchange, kCopies, edited_.settings.copies);
    DDV_MinMaxInt(exchange, edited_.settings.copies, 1, kMostCopies);
}

void CPrintDialog::OnOK() {
    if (!UpdateData(TRUE)) {
        return;
    }
    // Taken over before the file dialog, which works on m_pd. If the user cancels that, the old
    // values return and this dialog stays open with the choices made.
    const PRINTDLG before = std::exchange(m_pd, edited_);
    if (IsSetup() || !m_pd.settings.printer.IsEmpty() || ChooseFile(this)) {
        EndDialog(IDOK);
    } else {
        m_pd = before;
    }
}
