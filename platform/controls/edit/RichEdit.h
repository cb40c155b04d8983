#pragma once

#include <optional>

#include "platform/controls/edit/Edit.h"
#include "platform/controls/edit/RichEditMessages.h"

namespace controls {

/// "RichEdit20W" in its plain-text mode: an edit that keeps its own colours, where others ask their parent.
class RichEdit : public Edit {
public:
    using Edit::Edit;

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    HBRUSH ChooseColors(HDC context) const override;
    void TellOfChange(int code) const override;

private:
    COLORREF Ground() const { return ground_.value_or(::GetSysColor(COLOR_WINDOW)); }
    COLORREF Ink() const { return ink_.value_or(::GetSysColor(COLOR_WINDOWTEXT)); }
    COLORREF SetGround(std::optional<COLORREF> color);
    void SetFormat(const CHARFORMAT& format);

    std::optional<COLORREF> ground_;  ///< none: the system's
    std::optional<COLORREF> ink_;
    DWORD events_ = ENM_NONE;
};

}  // namespace controls
