#pragma once

#include "platform/app/drawing/Dc.h"
#include "uilib/grid/GridTypes.h"

struct CPrintInfo;

struct CZavuGridPrintColors {
    COLORREF spare = CLR_NONE;  ///< for derived grids
    COLORREF headerLines = CLR_NONE;
    COLORREF headerFill = CLR_NONE;
    COLORREF groupUnderline = CLR_NONE;
    COLORREF reportGroupFill = CLR_NONE;
    COLORREF indentFill = CLR_NONE;
    COLORREF captionFill = CLR_NONE;  ///< of rows without items
    COLORREF gridLines = CLR_NONE;
    COLORREF text = CLR_NONE;
};

/// One printed page: a band of rows and, of those, a band of columns.
struct CZavuGridPage {
    int m_nFirstRow = 0;
    int m_nNormalRows = 0;
    int m_nLargeRows = 0;
    int m_nRows = 0;    ///< hidden ones too
    int m_nOffset = 0;  ///< of the band from the left edge of the first column
    int m_nWidth = 0;
    // Positions.
    int m_nFirstColumn = 0;
    int m_nLastColumn = 0;
};

/// What is being printed; the job's user data points to it. Lengths are in the printer's pixels.
struct ZAVU_GRID_PRINT_INFO {
    CZavuGridRange range;  ///< with positions in the place of columns
    int pageNumber = 1;
    CZavuGridPage page;
    LONGLONG top = 0;   ///< of the page's first row, counted from that of all rows
    CRect clip;         ///< what the page's rows cover
    CSize scale{1, 1};  ///< whole printer pixels to one of the screen
};

/// The part of a grid that prints it as it is laid out on the screen. Pages run through the bands of columns first.
///
/// A host, such as `CZavuGridView`, calls `OnPreparePrinting`, `SetPrinterDC`, `OnBeginPrinting`, `CalcPrintPages`,
/// `OnPrint` for each page, `OnEndPrinting`, `SetPrinterDC` with null, and the grid's `AdjustLayout`.
class CZavuGridPrinting {
public:
    // ---- a job ----

    virtual void OnPreparePrinting(CPrintInfo* job, int firstRow, int lastRow);
    /// While there is one, all rectangles of the grid are those on the page.
    void SetPrinterDC(CDC* dc);
    bool IsPrinting() const { return m_pPrinter != nullptr; }
    /// They stay the caller's. For a null one the grid makes its own.
    void SetPrinterFonts(HFONT normal, HFONT bold);
    virtual void OnBeginPrinting(CDC* dc, CPrintInfo* job);
    virtual void SetPrintColors();
    virtual CRect GetPrintMargins(CDC* dc);
    virtual void OnEndPrinting(CDC* dc, CPrintInfo* job);
    const ZAVU_GRID_PRINT_INFO& GetPrintInfo() const { return m_Info; }

    CZavuGridPrintColors m_PrintColors;

    // ---- dividing it into pages ----

    /// For the job's drawing area. Both answer the number of pages.
    virtual int CalcPrintPages(CDC* dc, CPrintInfo* job);
    /// A row that is taller than a page gets one for itself, and is cut.
    virtual int CreatePrintPages(CDC* dc, CPrintInfo* job);
    /// Appends a page for each band of columns, and answers how many.
    virtual int CalcPrintPageColumns(CZavuGridPage page, CRect area);
    virtual BOOL IsPrintPageBreakBefore(int column) const;
    virtual BOOL CanSplitColumnOnPrint(int column) const;
    const std::vector<CZavuGridPage>& GetPrintPages() const { return m_Pages; }

    // ---- a page ----

    virtual void OnPrint(CDC* dc, CPrintInfo* job);
    virtual void SetupPrintPage(CDC* dc, CPrintInfo* job);
    // TRUE: the page has such a band, and the rectangle is its place.
    virtual BOOL OnGetPageHeaderRect(CDC* dc, CPrintInfo* job, CRect& rect);
    virtual BOOL OnGetPageFooterRect(CDC* dc, CPrintInfo* job, CRect& rect);
    // These take the band off the job's drawing area.
    virtual void PrintPageHeader(CDC* dc, CPrintInfo* job);
    virtual void PrintPageFooter(CDC* dc, CPrintInfo* job);
    virtual void OnPrintHeader(CDC* dc, CPrintInfo* job);
    virtual void OnPrintSelectAllArea(CDC* dc, CPrintInfo* job);
    virtual void OnPrintList(CDC* dc, CPrintInfo* job);
    /// FALSE: the row lies below the page.
    virtual BOOL OnPrintRow(CDC* dc, CZavuGridRow* row);
    virtual void OnPrintRowHeader(CDC* dc, CZavuGridRow* row);
    virtual void OnPrintLineNumber(CDC* dc, CZavuGridRow* row, CRect rect);

    // ---- among the parts of the grid ----

    // From pixels of the screen to those of what the grid is laid out for.
    int ToDeviceX(int pixels) const { return m_pPrinter ? ::MulDiv(pixels, m_PrinterDpi.cx, m_ScreenDpi.cx) : pixels; }
    int ToDeviceY(int pixels) const { return m_pPrinter ? ::MulDiv(pixels, m_PrinterDpi.cy, m_ScreenDpi.cy) : pixels; }
    int GetDeviceTextHeight() const;
    /// Null unless the grid is printing.
    HFONT GetPrinterFont(bool bold) const;
    const CRect& GetPrintClipRect() const { return m_Info.clip; }
    void PrintItem(CDC* dc, CZavuGridItem& item, const CRect& rect) const;
    /// The place of a colour or a tick in the square.
    CRect GetPrintedSwatch(CRect square) const;
    /// One line, at the left and in the middle of the height.
    static void PrintCentered(CDC* dc, const CString& text, const CRect& rect, const CRect& clip);

protected:
    explicit CZavuGridPrinting(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridPrinting() = default;

private:
    struct PrinterFont {
        HFONT given = nullptr;
        CFont own;
    };

    CZavuGridPage FillPage(int firstRow, int lastRow) const;
    int GetBandRight() const;
    void PrintHeaderCell(CDC* dc, const CRect& rect) const;
    void PrintRowGround(CDC* dc, const CZavuGridRow& row, const CRect& rect, int left) const;

    CZavuGridCtrl& m_Grid;
    CDC* m_pPrinter = nullptr;
    CSize m_PrinterDpi{1, 1};
    CSize m_ScreenDpi{1, 1};
    PrinterFont m_Font;
    PrinterFont m_BoldFont;
    ZAVU_GRID_PRINT_INFO m_Info;
    std::vector<CZavuGridPage> m_Pages;
};
