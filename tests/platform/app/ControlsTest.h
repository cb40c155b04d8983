#pragma once

#include <gtest/gtest.h>

#include "platform/app/core/Wnd.h"
#include "platform/controls/StandardControls.h"

/// A window for controls.
class ControlsTest : public testing::Test {
protected:
    void SetUp() override {
        controls::RegisterStandardControls();
        ASSERT_TRUE(parent.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 300, 200, nullptr,
                                    nullptr));
    }
    CWnd parent;
};
