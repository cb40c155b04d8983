#pragma once

#include <vector>

#include "uilib/docking/bars/ControlBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ToolBarImages.h"

class CToolTipCtrl;

/// To the owner of a caption bar. wParam: the number of the link.
inline const UINT ROVA_ON_CLICK_CAPTIONBAR_HYPERLINK = ::RegisterWindowMessage(u"ROVA_ON_CLICK_CAPTIONBAR_HYPERLINK");

/// A band across a frame with an image, a text and a button, in one row. As a message bar it can be closed.
class CZavuCaptionBar : public CZavuControlBar {
    DECLARE_DYNCREATE(CZavuCaptionBar)

public:
    enum Alignment { AlignLeft = 1, AlignRight = 2, AlignCentre = 3 };

    ~CZavuCaptionBar() override { DestroyOwnWindow(); }
    using CZavuControlBar::Create;
    /// It takes its place at the top of a frame. A height of -1 is what its content needs.
    BOOL Create(DWORD style, CWnd* parent, UINT id, int height = -1, BOOL isMessageBar = FALSE);

    /// What stands between two '\b' is bold, between two '\a' a link.
    void SetText(const CString& text, Alignment alignment = AlignLeft);
    /// The icon stays the caller's. It is shown in place of the bitmap.
    void SetImage(HICON icon, Alignment alignment = AlignLeft);
    void SetImage(UINT bitmapId, COLORREF transparent, BOOL stretch = FALSE, Alignment alignment = AlignLeft);
    void SetImageToolTip(const CString& tip, const CString& description = {});
    /// With the arrow the command is sent when the button goes down.
    void SetButton(const CString& label, UINT command, Alignment alignment = AlignLeft, BOOL hasArrow = TRUE);
    void SetButtonToolTip(const CString& tip, const CString& description = {});
    void EnableButton(BOOL enable = TRUE);

    BOOL IsMessageBarMode() const { return m_bMessageBar; }
    CSize GetImageSize() const;
    /// -1: none.
    int HitTestLink(CPoint point) const;
    virtual BOOL CanHideOnClose() const { return TRUE; }

    BOOL AllowsInsertBefore() const override { return FALSE; }
    BOOL ShowBarOptionsMenu(CPoint) override { return FALSE; }
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    /// The frame makes room when the height has changed.
    void RecalcLayout() override;
    void AdjustLayout() override;
    void DoPaint(CDC* dc) override;
    void DoNcPaint(CDC* dc) override;
    BOOL PreTranslateMessage(MSG* message) override;

    // CLR_NONE is the look's.
    COLORREF m_clrText = CLR_NONE;
    COLORREF m_clrBackground = CLR_NONE;
    COLORREF m_clrBorder = CLR_NONE;
    bool m_bFlatBorder = false;
    int m_nBorderSize = GlobalData().Scale(4);
    int m_nMargin = GlobalData().Scale(4);
    int m_nSpacing = GlobalData().Scale(4);

protected:
    virtual void OnDrawBackground(CDC* dc, CRect rect);
    virtual void OnDrawBorder(CDC* dc, CRect rect);
    virtual void OnDrawText(CDC* dc, CRect rect, const CString& text);
    virtual void OnDrawImage(CDC* dc, CRect rect);
    virtual void OnDrawButton(CDC* dc, CRect rect, const CString& label, BOOL enabled);
    virtual CSize GetTextSize(CDC* dc, const CString& text);
    void UpdateToolRects();

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnNcCalcSize(BOOL validRects, NCCALCSIZE_PARAMS* parameters);
    void OnNcPaint();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point) { OnLButtonDown(keys, point); }
    void OnLButtonUp(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    BOOL OnSetCursor(CWnd* window, UINT hit, UINT message);
    LRESULT OnSetFont(WPARAM font, LPARAM);
    LRESULT OnGetFont(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(m_hFont); }
    LRESULT OnUpdateToolTips(WPARAM types, LPARAM);
    BOOL OnNeedTipText(UINT id, NMHDR* header, LRESULT* result);
    DECLARE_MESSAGE_MAP()

    CRect m_rectImage;
    CRect m_rectText;
    CRect m_rectButton;
    CRect m_rectClose;

private:
    struct Piece {
        CString text;
        TCHAR mark;  ///< 0 for plain text
    };
    /// What the mouse is on: a link by its number, or one of these.
    enum { kNothing = -1, kButton = -2, kClose = -3 };

    void OnContentChanged();
    int GetBorder() const { return m_bMessageBar ? 0 : m_nBorderSize; }
    void DrawArrow(CDC* dc, const CRect& rect) const;
    bool HasArrow() const { return m_nCommand != 0 && m_bButtonEnabled && m_bArrow; }
    bool IsDown(int part) const { return m_press.IsOn(part) && m_nHot == part; }
    void PlaceElements(CRect area, CSize text, int buttonWidth);
    CFont* GetFontOf(const Piece& piece, CDC* dc) const;
    void SetHot(int part);
    void Track(CPoint point);

    bool m_bMessageBar = false;
    int m_nFixedHeight = -1;
    int m_nHeight = 0;
    HFONT m_hFont = nullptr;
    CToolTipCtrl* m_pToolTip = nullptr;

    HICON m_hIcon = nullptr;
    CZavuToolBarImages m_bitmap;
    bool m_bStretchImage = false;
    Alignment m_imageAlignment = AlignLeft;
    CString m_strImageTip;
    CString m_strImageDescription;

    CString m_strText;  ///< without the marks
    std::vector<Piece> m_pieces;
    std::vector<CRect> m_links;
    Alignment m_textAlignment = AlignLeft;
    bool m_bTextCut = false;

    CString m_strButton;
    CString m_strButtonTip;
    CString m_strButtonDescription;
    UINT m_nCommand = 0;
    Alignment m_buttonAlignment = AlignLeft;
    bool m_bButtonEnabled = true;
    bool m_bArrow = true;

    int m_nHot = kNothing;
    MousePress<int> m_press;
};
