#include "platform/app/dialogs/MessageBox.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "tools/gallery/exhibits/pickers/pickers.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/pickers/colors/ColorButton.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/controls/pickers/edits/Calculator.h"
#include "uilib/controls/pickers/fonts/FontComboBox.h"
#include "uilib/controls/pickers/fonts/ToolbarFontCombo.h"
#include "uilib/toolbars/controls/DropDownToolBar.h"
#include "uilib/toolbars/controls/DropDownToolbarButton.h"
#include "uilib/toolbars/controls/ToolbarEditBoxButton.h"

namespace gallery {

namespace {

/// The one that the texts of the page are written in.
constexpr LPCTSTR kFont = u"Liberation Sans";
constexpr DWORD kEditStyle = WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL;

class SizeDialog : public CZavuDialog {
    DECLARE_DYNCREATE(SizeDialog)

public:
    BOOL OnInitDialog() override {
        CString text;
        m_pPopupLink->GetParentText(text);
        SetDlgItemText(IDC_PICKERS_SIZE, text);
        return CZavuDialog::OnInitDialog();
    }
    void OnOK() override {
        CString text;
        GetDlgItemText(IDC_PICKERS_SIZE, text);
        if (text.IsEmpty()) {
            text = AfxMessageBox(u"A page needs a size. Take A4?", MB_YESNO) == IDYES ? u"A4" : u"";
            SetDlgItemText(IDC_PICKERS_SIZE, text);
            return;
        }
        m_pPopupLink->OnClosePopup(text, TRUE, nullptr);
    }
};

IMPLEMENT_DYNCREATE(SizeDialog, CZavuDialog)

class MonthEdit : public CZavuEdit {
    BOOL OnFillAutoCompleteList(const CString& text, CStringList& proposals) override {
        for (const CString month : {u"January", u"February", u"March", u"April", u"May", u"June", u"July", u"August",
                                    u"September", u"October", u"November", u"December"}) {
            if (month.Left(text.GetLength()).CompareNoCase(text) == 0) {
                proposals.AddTail(month);
            }
        }
        return !proposals.IsEmpty();
    }
};

void AddEdits(Page& page) {
    page.Label(u"Month", 50);
    AddThemed<MonthEdit>(page, nullptr, 140, 24, kEditStyle).SetPrompt(u"Type a J");
    page.Label(u"Amount", 56);
    CList<UINT, UINT> functions;
    for (const auto key : {CZavuCalculatorLogic::Key::Square, CZavuCalculatorLogic::Key::Pi}) {
        functions.AddTail(static_cast<UINT>(key));
    }
    AddThemed<CZavuEdit>(page, u"12.3", 140, 24, kEditStyle).EnableCalculatorMode(nullptr, &functions);
    page.Label(u"Size", 40);
    AddThemed<CZavuEdit>(page, u"A4", 140, 24, kEditStyle)
        .EnableDialogBrowseButton(RUNTIME_CLASS(SizeDialog), IDD_PICKERS_SIZES, TRUE);
}

void AddBoxes(Page& page) {
    page.Label(u"Colour", 50);
    auto& color = AddThemed<CZavuColorButton>(page, u"Ink", 80, 26);
    color.m_strAutomatic = u"Automatic";
    color.m_strOther = u"Other...";
    page.Label(u"Font", 40);
    AddThemed<CZavuFontComboBox>(page, nullptr, 220, 24,
                                 WS_TABSTOP | WS_VSCROLL | CBS_DROPDOWNLIST | CBS_OWNERDRAWFIXED | CBS_HASSTRINGS)
        .SelectString(-1, kFont);
}

void AddToolbar(Page& page, CZavuToolBar& shapes) {
    page.AddMadeBy<CZavuToolBar>(760, 24, [&](CZavuToolBar& bar, const CRect& place, UINT id) {
        bar.Create(&page, WS_CHILD | WS_VISIBLE | CBRS_TOP | CBRS_TOOLTIPS, id);
        bar.SetBarStyle(bar.GetBarStyle() & ~(CBRS_GRIPPER | CBRS_BORDER_ANY));
        bar.bRouteCommandsViaFrame = bar.bDisableIfNoHandler = FALSE;
        bar.LoadToolBar(IDR_PICKERS_FORMAT, 0, 0, TRUE);
        bar.RemoveAllButtons();

        auto font = std::make_unique<CZavuToolbarFontCombo>(ID_PICKERS_FONT, -1, CZavuFontDesc::kAllTypes,
                                                            DEFAULT_CHARSET, CBS_DROPDOWNLIST, Page::Scaled(200));
        font->SelectItem(font->FindItem(kFont));
        bar.InsertButton(std::move(font));
        auto size = std::make_unique<CZavuToolbarFontSizeCombo>(ID_PICKERS_FONT_SIZE, -1, CBS_DROPDOWN | WS_TABSTOP,
                                                                Page::Scaled(60));
        auto zoom =
            std::make_unique<CZavuToolbarComboBoxButton>(ID_PICKERS_ZOOM, -1, CBS_DROPDOWNLIST, Page::Scaled(90));
        zoom->m_strPrompt = u"Zoom";
        for (const LPCTSTR points : {u"8", u"10", u"12", u"18", u"36"}) {
            size->AddItem(points);
        }
        for (const LPCTSTR percent : {u"50 %", u"100 %", u"200 %"}) {
            zoom->AddItem(percent);
        }
        zoom->SelectItem(-1);
        bar.InsertButton(std::move(size));
        bar.InsertButton(std::move(zoom));
        auto find = std::make_unique<CZavuToolbarEditBoxButton>(ID_PICKERS_FIND, -1, ES_AUTOHSCROLL | WS_TABSTOP,
                                                                Page::Scaled(150));
        find->m_strPrompt = u"Find";
        bar.InsertButton(std::move(find));
        bar.InsertSeparator();

        auto color = std::make_unique<CZavuColorMenuButton>(ID_PICKERS_TEXT_COLOR, u"Text colour");
        color->bLocked = color->bShowImage = TRUE;
        color->bShowText = FALSE;
        color->SetImage(0);
        color->EnableAutomaticButton(u"Automatic", RGB(192, 0, 0));
        color->EnableOtherButton(u"Other...");
        bar.InsertButton(std::move(color));
        bar.InsertButton(std::make_unique<CZavuDropDownToolbarButton>(u"Shapes", &shapes));
        bar.MoveWindow(&place);
    });
}

const ShownPage dropDowns(kLibrary, u"Drop-downs", [](Page& page) {
    page.Heading(u"Proposals, a calculator and a dialog under an edit");
    AddEdits(page);
    page.Heading(u"Colour button and font box");
    AddBoxes(page);
    page.Heading(u"Two toolbars of the same commands; hold the last button down");
    auto& shapes = page.AddMadeBy<CZavuDropDownToolBar>(0, 0, [&](CZavuToolBar& bar, const CRect&, UINT id) {
        bar.Create(&page, WS_CHILD | CBRS_TOP, id);
        bar.bRouteCommandsViaFrame = bar.bDisableIfNoHandler = FALSE;
        bar.LoadToolBar(IDR_PICKERS_SHAPES);
    });
    for (int bar = 0; bar < 2; ++bar) {
        page.NextRow();
        AddToolbar(page, shapes);
    }
    page.Heading(u"A colour bar and a calculator as controls");
    page.AddMadeBy<CZavuColorBar>(160, 190, [&](CZavuColorBar& bar, const CRect& place, UINT id) {
        bar.EnableAutomaticButton(u"Automatic", RGB(0, 0, 0));
        bar.EnableOtherButton(u"Other...");
        bar.bDisableIfNoHandler = FALSE;
        bar.CreateControl(&page, place, id, 5);
        bar.ModifyStyle(0, WS_TABSTOP);
    });
    page.AddMadeBy<CZavuCalculator>(240, 220, [&](CZavuCalculator& calculator, const CRect& place, UINT id) {
        calculator.m_bDrawFrame = true;
        calculator.CreateEmbedded(&page, place, id);
    });
});

}  // namespace

}  // namespace gallery
