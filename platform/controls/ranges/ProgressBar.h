#pragma once

#include "platform/controls/common/AccessibleItems.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/ranges/ProgressMessages.h"

namespace controls {

/// "msctls_progress32": how far work has come, or, as a marquee, that it goes on.
class ProgressBar : public Control, public AccessibleValue {
public:
    explicit ProgressBar(HWND window) : Control(window) {}

    AccessibleItems* Items() override { return this; }

protected:
    CString ValueText() const override;
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    int SetPosition(long long position);
    void SetRange(int low, int high);
    void SetMarquee(bool runs, UINT milliseconds);
    /// The filled part along the bar, in pixels.
    int Filled(int length) const;

    int low_ = 0;
    int high_ = 100;
    int position_ = 0;
    int step_ = 10;
    int marqueePlace_ = 0;
    int shown_ = -1;  ///< what the bar showed last, so that steps too small to see cost nothing
};

}  // namespace controls
