#pragma once

#include "platform/base/resources/ClipFile.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/simple/AnimateMessages.h"

namespace controls {

/// "SysAnimate32": plays a clip from the resources on the parent's ground.
class Animation : public Control {
public:
    explicit Animation(HWND window) : Control(window) {}
    ~Animation() override;

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    bool Open(HINSTANCE module, LPCTSTR name);
    void Close();
    bool Play(int times, int first, int last);
    bool Stop();
    void OnTimer();
    SIZE FrameSize() const;

    Clip clip_;
    HBITMAP strip_ = nullptr;
    bool isPlaying_ = false;
    int first_ = 0;
    int last_ = 0;
    int times_ = 0;  ///< below 0: for ever
    int frame_ = 0;
    DWORD start_ = 0;
    bool isTicking_ = false;  ///< only while it can be seen
};

}  // namespace controls
