#pragma once

#include <memory>
#include <vector>

#include "platform/app/controls/Button.h"
#include "platform/app/core/WndItems.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/pickers/colors/CellObj.h"
#include "uilib/foundation/LifeToken.h"

/// One of six surfaces on which a colour is shown or chosen, by mouse or arrow keys. The parent hears of each change as
/// of a click, and of a double click on any but the first two as such. Hue, lightness and saturation go from 0 to 1.
class CZavuColorPickerCtrl : public CButton, public WndItems {
    DECLARE_DYNAMIC(CZavuColorPickerCtrl)

public:
    enum Type {
        PREVIEW,        ///< the colour above the initial one
        LUMINANCE_BAR,  ///< the lightness
        SPECTRUM,       ///< hue and saturation; Ctrl keeps the first and Shift the second
        HEXAGON,
        GREY_HEXAGONS,
        HUE_STRIP
    };

    void SetType(int type);
    /// Stays the owner's. Screens here have all colours, and need none.
    void SetPalette(CPalette* palette);
    CPalette* GetPalette() const { return m_pPalette; }
    /// At most three quarters of the window.
    void SetLuminanceBarWidth(int width);
    /// The arrow keys lead from the colour hexagons down to the greys, and back.
    static void LinkHexagons(CZavuColorPickerCtrl& colors, CZavuColorPickerCtrl& greys);

    void SetInitialColor(COLORREF color) { m_clrInitial = color; }
    void SetColor(COLORREF color);
    /// These two repaint at once.
    void ApplyColor(COLORREF color);
    void SetRGB(BYTE red, BYTE green, BYTE blue) { ApplyColor(RGB(red, green, blue)); }
    /// -1 keeps a value.
    void SetHLS(double hue, double lightness, double saturation, BOOL redraw = TRUE);
    void GetHLS(double* hue, double* lightness, double* saturation) const;
    COLORREF GetColor() const { return m_color; }

    /// Takes the colour of the hexagon there; FALSE: there is none. Nobody is told.
    BOOL SelectCellAt(int x, int y);
    CPoint GetMarkerPos() const;
    CRect GetMarkerRect() const;
    virtual void DrawMarker(CDC* dc, const CRect& rect);

    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    void PreSubclassWindow() override;
    void DrawItem(LPDRAWITEMSTRUCT item) override;

    LONG SelfRole() const override;
    int ItemCount() const override { return static_cast<int>(Cells().size()); }
    controls::AccessibleItem DescribeItem(int item) override;
    int FocusedItem() const override { return FirstCellOfColor(); }
    void FocusItem(int item) override;
    void ActOnItem(int item) override { FocusItem(item); }

protected:
    /// The parent may destroy the picker in answer.
    void NotifyParent(int code = BN_CLICKED) const;

    void OnSize(UINT kind, int width, int height);
    void OnSetFocus(CWnd* former);
    void OnKillFocus(CWnd* next);
    UINT OnGetDlgCode();
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    LRESULT OnGetObject(WPARAM, LPARAM object);
    DECLARE_MESSAGE_MAP()

private:
    using CellList = std::vector<std::unique_ptr<CZavuCellObj>>;

    bool HasCells() const { return m_nType == HEXAGON || m_nType == GREY_HEXAGONS; }
    /// Made when they are first needed; a later change of size does not move them.
    const CellList& Cells() const;
    /// -1: the colour is that of no cell.
    int FirstCellOfColor() const;
    CRect Client() const;
    bool IsMirrored() const { return (GetExStyle() & WS_EX_LAYOUTRTL) != 0; }
    CRect LuminanceRange() const;
    double LuminanceFromY(int y) const;
    int YFromLuminance(double lightness) const;

    void StoreColor(COLORREF color);
    /// As the user's change: repaints the marker and tells the parent.
    void MoveMarker(double hue, double lightness, double saturation);
    void StepMarker(UINT key);
    void StepInHexagon(UINT key);
    void StepInGreys(UINT key);
    void ChooseNearestCell();
    void ChooseCell(const CZavuCellObj& cell);
    void CrossToNeighbour(std::size_t cell);

    void DrawPreview(CDC& dc, const CRect& client) const;
    void DrawLuminanceBar(CDC& dc) const;
    void DrawSpectrum(CDC& dc, CSize size);
    void DrawCells(CDC& dc) const;

    int m_nType = SPECTRUM;
    double m_dblHue = 0;
    double m_dblLightness = 0.5;
    double m_dblSaturation = 0;
    COLORREF m_color = 0;
    COLORREF m_clrInitial = 0;
    int m_nLuminanceBarWidth = -1;  ///< -1: the usual one
    CPalette* m_pPalette = nullptr;
    CZavuWeakPtr<CWnd> m_pNeighbour;
    MousePress<int> m_press;
    CBitmap m_spectrum;
    mutable CellList m_cells;
};
