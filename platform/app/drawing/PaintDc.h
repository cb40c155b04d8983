#pragma once

#include "platform/app/drawing/Dc.h"
#include "platform/windows/painting/Paint.h"

/// Answers a WM_PAINT: clipped to what needs painting, which counts as painted at the end.
class CPaintDC : public CDC {
    DECLARE_DYNAMIC(CPaintDC)

public:
    explicit CPaintDC(CWnd* window);
    ~CPaintDC() override;

    PAINTSTRUCT m_ps{};

protected:
    HWND m_hWnd;
};
