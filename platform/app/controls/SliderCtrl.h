#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/controls/ranges/TrackBarMessages.h"

/// A thumb on a channel that chooses a number.
class CSliderCtrl : public CWnd {
    DECLARE_DYNAMIC(CSliderCtrl)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(TRACKBAR_CLASS, nullptr, style, rect, parent, id);
    }

    int GetPos() const { return Ask(TBM_GETPOS); }
    void SetPos(int position) { Tell(TBM_SETPOS, TRUE, position); }
    int GetRangeMin() const { return Ask(TBM_GETRANGEMIN); }
    int GetRangeMax() const { return Ask(TBM_GETRANGEMAX); }
    void GetRange(int& lower, int& upper) const {
        lower = GetRangeMin();
        upper = GetRangeMax();
    }
    void SetRangeMin(int lower, BOOL redraw = FALSE) { Tell(TBM_SETRANGEMIN, redraw, lower); }
    void SetRangeMax(int upper, BOOL redraw = FALSE) { Tell(TBM_SETRANGEMAX, redraw, upper); }
    void SetRange(int lower, int upper, BOOL redraw = FALSE) {
        SetRangeMin(lower, FALSE);
        SetRangeMax(upper, redraw);
    }
    void GetSelection(int& first, int& last) const {
        first = Ask(TBM_GETSELSTART);
        last = Ask(TBM_GETSELEND);
    }
    void SetSelection(int first, int last) {
        Tell(TBM_SETSELSTART, FALSE, first);
        Tell(TBM_SETSELEND, TRUE, last);
    }
    void ClearSel(BOOL redraw = FALSE) { Tell(TBM_CLEARSEL, redraw, 0); }

    // These answer the former value.
    int SetLineSize(int size) { return Ask(TBM_SETLINESIZE, 0, size); }
    int SetPageSize(int size) { return Ask(TBM_SETPAGESIZE, 0, size); }
    int GetLineSize() const { return Ask(TBM_GETLINESIZE); }
    int GetPageSize() const { return Ask(TBM_GETPAGESIZE); }

    UINT GetNumTics() const { return static_cast<UINT>(Ask(TBM_GETNUMTICS)); }
    /// Value and place of an inner tick; -1 when there is no such tick.
    int GetTic(int index) const { return Ask(TBM_GETTIC, index); }
    int GetTicPos(int index) const { return Ask(TBM_GETTICPOS, index); }
    BOOL SetTic(int value) { return Ask(TBM_SETTIC, 0, value); }
    void SetTicFreq(int every) { Ask(TBM_SETTICFREQ, every); }
    void ClearTics(BOOL redraw = FALSE) { Ask(TBM_CLEARTICS, redraw); }

    /// Always as if the bar lay.
    void GetChannelRect(RECT* rect) const { SendMessage(TBM_GETCHANNELRECT, 0, reinterpret_cast<LPARAM>(rect)); }
    void GetThumbRect(RECT* rect) const { SendMessage(TBM_GETTHUMBRECT, 0, reinterpret_cast<LPARAM>(rect)); }

private:
    int Ask(UINT message, int wParam = 0, int lParam = 0) const {
        return static_cast<int>(SendMessage(message, static_cast<WPARAM>(wParam), lParam));
    }
    void Tell(UINT message, BOOL redraw, int value) { SendMessage(message, static_cast<WPARAM>(redraw), value); }
};
