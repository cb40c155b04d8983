#pragma once

#include <optional>

#include "platform/app/controls/ToolTipCtrl.h"
#include "uilib/controls/DrawnControl.h"
#include "uilib/controls/tips/ToolTipSource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/foundation/ToolTipParams.h"

/// A tooltip that the library draws: a label, and if wanted a picture, a description below and a footer under a line.
/// Description, footer and place are for the next time it shows, and forgotten when it goes.
class CZavuToolTipCtrl : public CZavuDrawnControl<CToolTipCtrl>, public CZavuToolTipStyle {
    DECLARE_DYNCREATE(CZavuToolTipCtrl)

public:
    explicit CZavuToolTipCtrl(const ToolTipParams* params = nullptr) { SetParams(params); }

    /// Null: the usual ones.
    void SetParams(const ToolTipParams* params) override;
    const ToolTipParams& GetParams() const { return m_Params; }

    void SetDescription(const CString& text) override;
    void SetFooter(const CString& text) { m_strFooter = text; }
    /// The upper left corner, on the screen; -1, -1: by the mouse.
    void SetLocation(CPoint location);
    /// The tip is for an element of a ribbon. `window` shows it, and is asked for its picture if it is a
    /// `CZavuToolTipSource`. Only one with a command gets the footer.
    void SetHotRibbonButton(CWnd* window, UINT command, LPCTSTR footer = nullptr);
    /// One of the two below, by the picture that this tip has.
    int GetFixedWidth() const { return HasLargeImage() ? m_nFixedWidthLargeImage : m_nFixedWidthRegular; }

    int m_nFixedWidthRegular = 0;     ///< at least so wide with a description; 0: as it needs
    int m_nFixedWidthLargeImage = 0;  ///< the same beside a large picture

    /// Either colour may be changed to what goes with the background.
    virtual void OnFillBackground(CDC* dc, CRect rect, COLORREF& textColor, COLORREF& lineColor);

protected:
    virtual CSize GetIconSize();
    virtual CString GetLabel() const;
    virtual void OnDrawBorder(CDC* dc, CRect rect, COLORREF lineColor);
    virtual BOOL OnDrawIcon(CDC* dc, CRect rect);
    // These answer the size of what they draw, or would draw.
    virtual CSize OnDrawLabel(CDC* dc, CRect rect, BOOL calculateOnly);
    virtual CSize OnDrawDescription(CDC* dc, CRect rect, BOOL calculateOnly);
    virtual CSize OnDrawFooter(CDC* dc, CRect rect, BOOL calculateOnly);
    virtual void OnDrawSeparator(CDC* dc, int left, int right, int y);

    void OnDraw(CDC* dc) override;
    bool IsOwnerDrawn() const override { return !m_Params.isBalloon; }

    int OnCreate(LPCREATESTRUCT create);
    void OnPop(NMHDR* header, LRESULT* result);
    void OnShow(NMHDR* header, LRESULT* result);
    DECLARE_MESSAGE_MAP()

private:
    bool HasDescription() const { return m_Params.drawDescription && !m_strDescription.IsEmpty(); }
    int GetHorzMargin() const { return GlobalData().Scale(6 + m_Params.extraHorizontalMargin); }
    int GetVertMargin() const { return GlobalData().Scale(4 + m_Params.extraVerticalMargin); }
    bool HasLargeImage() const;
    /// Null: there is none, or not any more.
    CZavuToolTipSource* GetSource() const;
    CSize Measure();
    void ApplyDelayTimes();

    ToolTipParams m_Params;
    CString m_strDescription;
    CString m_strFooter;
    std::optional<CPoint> m_Location;
    HWND m_hwndParent = nullptr;
    HWND m_hwndRibbon = nullptr;
    CSize m_sizeImage{0, 0};
    bool m_bResetDelays = false;  ///< the control's own times are to hold again
};
