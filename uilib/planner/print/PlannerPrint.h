#pragma once

#include <span>

#include "uilib/planner/model/QueriedAppointments.h"
#include "uilib/planner/views/PlannerLayout.h"

class CZavuPlannerManagerCtrl;
struct CPrintInfo;

/// Puts a planner's days on one page, between a header and a footer. This class has what all layouts share; a planner
/// makes one object for each job.
///
/// Sizes are the printer's own; `m_szScale` is one pixel of the screen in them.
class CZavuPlannerPrint : public CObject {
    DECLARE_DYNCREATE(CZavuPlannerPrint)

public:
    CZavuPlannerPrint() = default;
    ~CZavuPlannerPrint() override;

    // ---- options, before the first page ----

    virtual void SetCompressWeekend(BOOL) {}
    virtual BOOL IsCompressWeekend() const { return FALSE; }
    virtual void SetDrawTimeFinish(BOOL) {}
    virtual BOOL IsDrawTimeFinish() const { return TRUE; }
    virtual void SetDrawPageHeader(BOOL draw) { m_bDrawPageHeader = draw; }
    virtual void SetDrawPageFooter(BOOL draw) { m_bDrawPageFooter = draw; }

    // ---- a job ----

    /// One page; neither a selection nor a range.
    virtual void OnPreparePrinting(CPrintInfo* info);
    /// Takes dates, appointments, flags and font from the planner.
    virtual void OnBeginPrinting(CDC* dc, CPrintInfo* info, CZavuPlannerManagerCtrl* planner);
    /// Lays the page out the first time. Here, only header and footer are drawn.
    virtual void OnPrint(CDC* dc, CPrintInfo* info);
    int GetViewDuration() const;
    /// Places the appointments anew; they keep only one layout for paper.
    virtual void AdjustAppointments() {}
    /// One piece, as a line in a list; the appointment calls this.
    virtual void OnDrawAppointment(CDC* dc, CZavuAppointment* appointment, CZavuAppointmentDrawStruct* piece);

protected:
    /// Sets the range for the view's current date; it is the view's before.
    virtual void CalculateDates(const COleDateTime&) {}
    virtual CString GetPageHeaderText() const { return {}; }
    /// Date pictures, the longest first.
    virtual void GetCaptionFormatStrings(CStringArray&) const {}

    // The layout, in the order of its steps.
    virtual void AdjustLayout(CDC* dc, CPrintInfo* info);
    virtual void CalculatePageHeader(CDC* dc);
    virtual void CalculatePageFooter(CDC* dc);
    /// Takes bars and rows of captions off `m_rectApps`.
    virtual void AdjustLayoutRect(CDC*, const CRect&) {}
    /// Fills `m_arDayRects`.
    virtual void AdjustRects() {}
    virtual void AdjustCaptionFormat(CDC* dc);
    virtual void CheckVisibleAppointments(const COleDateTime& date, const CRect& area, BOOL fullVisible);

    // Drawing.
    virtual void OnDrawPageHeader(CDC* dc);
    virtual void OnDrawPageFooter(CDC* dc);
    virtual void OnDrawClient(CDC*) {}
    /// Answers where appointments of the date are hidden.
    virtual BYTE OnDrawAppointments(CDC* dc, const CRect& area, const COleDateTime& date);
    virtual void OnDrawHeader(CDC* dc, const CRect& rect, int cellWidth);
    /// Without a brush nothing is filled.
    virtual void OnDrawCaptionDate(CDC* dc, const CRect& rect, const COleDateTime& date, BOOL center, BOOL underline,
                                   CBrush* brush);
    virtual void OnDrawCaptionText(CDC* dc, const CRect& rect, const CString& text, BOOL center, BOOL underline,
                                   CBrush* brush);

    static constexpr int kTextIndent = 4;
    static constexpr COLORREF kPaper = RGB(255, 255, 255);

    // Days are numbers as in Dates.h.
    int FirstDay() const;
    void SetRange(int firstDay, int days);
    CZavuPlannerLayout Layout() const { return {ZavuMedium::Paper, m_nRowHeight, m_szScale}; }
    bool HasDayRects() const { return std::ssize(m_arDayRects) == GetViewDuration(); }
    /// The queried ones, without their places on paper.
    CZavuAppointments ResetAppointments();
    /// For layouts whose days are cells with lists.
    void PlaceInCells();
    void DrawCells(CDC* dc);

    /// By pixels of the screen.
    CRect Deflated(CRect rect, int x, int y) const;
    void DrawRule(CDC* dc, int left, int right, int y) const;
    void DrawUpright(CDC* dc, int x, int top, int bottom) const;
    /// Inside the rectangle; a piece's is open where the appointment goes on.
    void DrawFrame(CDC* dc, const CRect& rect, DWORD ends = CZavuAppointmentDrawStruct::kBothEnds) const;
    /// A long appointment.
    void DrawBar(CDC* dc, const CZavuAppointment& appointment, const CZavuAppointmentDrawStruct& piece,
                 int inset) const;
    /// "+n" in the lower right corner, for those of the day that `counts` and that were not printed.
    void DrawHiddenCount(CDC* dc, const CRect& rect, int day, bool (*counts)(const CZavuAppointment&) = nullptr);
    COLORREF TextColorOf(const CZavuAppointment& appointment) const;
    /// Makes `font` like `m_fontRegular`, but so many thirds as high.
    void DeriveFont(CFont& font, int thirds, int weight, int escapement = 0) const;
    static int LineHeight(CDC* dc, const CFont& font);

    CZavuQueriedAppointments m_arQueryApps;
    COleDateTime m_dtDate;
    COleDateTime m_dtDateStart;
    COleDateTime m_dtDateEnd;
    COleDateTime m_dtPrintTime;
    int m_nFirstHour = 0;
    int m_nLastHour = 23;
    int m_nCurrentPage = 0;
    DWORD m_dwDrawFlags = 0;
    BOOL m_bDrawPageHeader = TRUE;
    BOOL m_bDrawPageFooter = TRUE;

    BOOL m_bAdjustLayout = TRUE;
    CSize m_szScale{1, 1};
    CRect m_rectPageHeader;
    CRect m_rectPageFooter;
    CRect m_rectApps;  ///< what is left for the days
    int m_nRowHeight = 1;
    std::vector<CRect> m_arDayRects;
    CString m_strCaptionFormat;

    COLORREF m_clrPen = RGB(0, 0, 0);
    COLORREF m_clrText = RGB(0, 0, 0);
    CBrush m_brWhite{RGB(255, 255, 255)};
    CBrush m_brGray{RGB(228, 228, 228)};
    CBrush m_brDarkGray{RGB(192, 192, 192)};
    CFont m_fontRegular;
    CFont m_fontBold;
    CFont m_fontVertical;
    CFont m_fontPageHeader;
    CFont m_fontPageFooter;

private:
    /// Lines are thinner than a pixel of the screen, but not as thin as the printer could.
    CSize LineSize() const { return {(m_szScale.cx + 2) / 3, (m_szScale.cy + 2) / 3}; }
};
