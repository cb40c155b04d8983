#pragma once

#include <vector>

#include "platform/app/core/Ids.h"
#include "platform/app/frames/ReBar.h"
#include "uilib/docking/WindowList.h"
#include "uilib/docking/bars/ControlBar.h"

/// A strip across the top of a frame with bands, each of which holds a bar or any other child window. Bands of a row
/// lie side by side, and the last one takes the rest. It answers the RB_ messages.
class CZavuReBar : public CZavuControlBar {
    DECLARE_DYNCREATE(CZavuReBar)

public:
    ~CZavuReBar() override { DestroyOwnWindow(); }

    using CZavuControlBar::Create;
    /// It takes its place at the top of the frame.
    BOOL Create(CWnd* parent, DWORD style = WS_CHILD | WS_VISIBLE, UINT id = AFX_IDW_REBAR);
    /// The window becomes the rebar's child in a new band at the end; it stays the caller's.
    BOOL AddBar(CWnd* bar, UINT style = 0);

    /// Appends the bars of all bands; with a class only those of exactly that class.
    void GetControlBarList(CZavuBarList& bars, const CRuntimeClass* barClass = nullptr) const;
    /// Null when no band holds it.
    CZavuControlBar* FindBarByID(UINT id) const;

    BOOL AllowsInsertBefore() const override { return FALSE; }
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    /// Places the bands; the frame makes room when the height has changed.
    void RecalcLayout() override;
    void DoPaint(CDC* dc) override;

protected:
    void OnSize(UINT kind, int width, int height);
    void OnSetFocus(CWnd* former);
    LRESULT OnInsertBand(WPARAM index, LPARAM info);
    LRESULT OnDeleteBand(WPARAM index, LPARAM);
    LRESULT OnGetBandCount(WPARAM, LPARAM) { return static_cast<LRESULT>(m_bands.size()); }
    LRESULT OnGetRowCount(WPARAM, LPARAM);
    LRESULT OnIdToIndex(WPARAM id, LPARAM);
    LRESULT OnGetBandInfo(WPARAM index, LPARAM info);
    LRESULT OnSetBandInfo(WPARAM index, LPARAM info);
    LRESULT OnShowBand(WPARAM index, LPARAM show);
    LRESULT OnGetBarHeight(WPARAM, LPARAM) { return m_nHeight; }
    DECLARE_MESSAGE_MAP()

private:
    struct Band {
        REBARBANDINFO info{};
        CRect gripper;
    };

    static void Take(REBARBANDINFO& band, const REBARBANDINFO& changes);
    static bool BeginsRow(const Band& band) { return (band.info.fStyle & RBBS_BREAK) != 0; }
    Band* GetBand(WPARAM index) { return index < m_bands.size() ? &m_bands[index] : nullptr; }
    /// Answers the height of all rows.
    int PlaceBands();
    void PlaceRow(std::vector<Band*>& row, int top, int height, int width);

    std::vector<Band> m_bands;
    int m_nHeight = 0;
};

/// The library's rebar or the platform's.
bool IsReBar(const CWnd* window);
/// In a rebar: the bar's band comes and goes with it.
void ShowBandOfReBar(const CWnd& bar, BOOL show);
/// In a rebar: tells the bar's band what the bar needs. FALSE: it lies in none.
BOOL FitBandOfReBar(const CWnd& bar, CSize needed, int leastWidth);
