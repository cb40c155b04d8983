#pragma once

#include <climits>
#include <vector>

#include "platform/app/dialogs/Dialog.h"
#include "platform/graphics/printing/Printing.h"

// Which pages: in and out.
inline constexpr DWORD PD_ALLPAGES = 0x0000;
inline constexpr DWORD PD_SELECTION = 0x0001;
inline constexpr DWORD PD_PAGENUMS = 0x0002;
// Which of those choices the user does not have.
inline constexpr DWORD PD_NOSELECTION = 0x0004;
inline constexpr DWORD PD_NOPAGENUMS = 0x0008;
/// Only printer, paper and margins.
inline constexpr DWORD PD_PRINTSETUP = 0x0040;
/// Both always hold: the printing system makes the copies, and a file is one of the printers.
inline constexpr DWORD PD_USEDEVMODECOPIES = 0x00040000;
inline constexpr DWORD PD_HIDEPRINTTOFILE = 0x00100000;

struct PRINTDLG {
    /// As `nMaxPage`: nobody knows how many pages there are.
    static constexpr UINT kUnknownPage = 0xFFFF;
    /// There is no page beyond it.
    UINT GetLastPage() const { return nMaxPage == kUnknownPage ? UINT_MAX : nMaxPage; }

    DWORD Flags = 0;
    UINT nFromPage = 0;
    UINT nToPage = 0;
    UINT nMinPage = 0;
    UINT nMaxPage = 0;
    HDC hDC = nullptr;  ///< made by `CreatePrinterDC`; whoever asked for it deletes it
    PrinterSettings settings;
};

/// Lets the user choose the printer or a PDF file, paper, margins, pages and copies. It begins with `m_pd`, and changes
/// that only for OK.
class CPrintDialog : public CDialog {
    DECLARE_DYNAMIC(CPrintDialog)

public:
    enum Control {
        kPrinter = 100,
        kPaper,
        kPortrait,
        kLandscape,
        kLeft,
        kTop,
        kRight,
        kBottom,
        kAll,
        kPages,
        kSelection,
        kFrom,
        kTo,
        kCopies
    };

    explicit CPrintDialog(BOOL setupOnly,
                          DWORD flags = PD_ALLPAGES | PD_USEDEVMODECOPIES | PD_NOPAGENUMS | PD_HIDEPRINTTOFILE |
                                        PD_NOSELECTION,
                          CWnd* parent = nullptr);
    /// For `DoModal`: without a window, the program's main one.
    void OpenOver(CWnd* owner) { m_pParentWnd = owner; }

    INT_PTR DoModal() override;
    /// For a PDF file: asks under which name. FALSE: the user has cancelled.
    BOOL ChooseFile(CWnd* owner);

    HDC CreatePrinterDC() { return m_pd.hDC = ::CreatePrinterDC(m_pd.settings); }
    HDC GetPrinterDC() const { return m_pd.hDC; }
    CString GetDeviceName() const { return m_pd.settings.printer; }
    int GetCopies() const { return m_pd.settings.copies; }
    BOOL PrintAll() const { return !PrintRange() && !PrintSelection(); }
    BOOL PrintRange() const { return (m_pd.Flags & PD_PAGENUMS) != 0; }
    BOOL PrintSelection() const { return (m_pd.Flags & PD_SELECTION) != 0; }
    /// -1 unless the user chose a range.
    int GetFromPage() const { return PrintRange() ? m_pd.nFromPage : -1; }
    int GetToPage() const { return PrintRange() ? m_pd.nToPage : -1; }

    PRINTDLG m_pd;

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;

    void OnPrinterChosen();
    void OnRangeTyped(UINT id);
    DECLARE_MESSAGE_MAP()

private:
    bool IsSetup() const { return (m_pd.Flags & PD_PRINTSETUP) != 0; }
    void ListPaperSizes();
    void ExchangePaper(CDataExchange* exchange);
    void ExchangePages(CDataExchange* exchange);

    PRINTDLG edited_;
    std::vector<CString> printers_;  ///< as listed; the last one, without a name, is the PDF file
    std::vector<PaperSize> sizes_;
};
