#include "platform/controls/edit/RichEdit.h"

#include <utility>

namespace controls {

LRESULT RichEdit::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    auto* const range = reinterpret_cast<CHARRANGE*>(lParam);
    auto* const format = reinterpret_cast<CHARFORMAT*>(lParam);
    switch (message) {
        case EM_SETTEXTMODE:
            return !(wParam & TM_PLAINTEXT);
        case EM_GETEVENTMASK:
            return events_;
        case EM_SETEVENTMASK:
            return std::exchange(events_, static_cast<DWORD>(lParam));
        case EM_SETBKGNDCOLOR:
            return SetGround(wParam ? std::nullopt : std::optional(static_cast<COLORREF>(lParam)));
        case EM_GETCHARFORMAT:
            *format = {sizeof *format, CFM_COLOR, ink_ ? 0 : CFE_AUTOCOLOR, Ink()};
            return CFM_COLOR;
        case EM_SETCHARFORMAT:
            SetFormat(*format);
            return TRUE;
        case EM_EXGETSEL:
            return Edit::Handle(EM_GETSEL, reinterpret_cast<WPARAM>(&range->cpMin),
                                reinterpret_cast<LPARAM>(&range->cpMax));
        case EM_EXSETSEL:
            return Edit::Handle(EM_SETSEL, static_cast<WPARAM>(range->cpMin), range->cpMax);
        default:
            return Edit::Handle(message, wParam, lParam);
    }
}

COLORREF RichEdit::SetGround(std::optional<COLORREF> color) {
    const COLORREF former = Ground();
    // Programs set it on every paint of what surrounds the control.
    if (std::exchange(ground_, color) != color) {
        Invalidate();
    }
    return former;
}

void RichEdit::SetFormat(const CHARFORMAT& format) {
    const auto color = format.dwEffects & CFE_AUTOCOLOR ? std::nullopt : std::optional(format.crTextColor);
    if ((format.dwMask & CFM_COLOR) && std::exchange(ink_, color) != color) {
        Invalidate();
    }
}

HBRUSH RichEdit::ChooseColors(HDC context) const {
    ::SetTextColor(context, Ink());
    ::SetBkColor(context, Ground());
    ::SetDCBrushColor(context, Ground());
    return static_cast<HBRUSH>(::GetStockObject(DC_BRUSH));
}

void RichEdit::TellOfChange(int code) const {
    if (events_ & (code == EN_CHANGE ? ENM_CHANGE : ENM_UPDATE)) {
        Edit::TellOfChange(code);
    }
}

}  // namespace controls
