#pragma once

#include <algorithm>

#include "platform/base/text/String.h"

/// How much of something is done, whatever numbers it is given: never less than nothing or more than all of it.
class ProgressShare {
public:
    ProgressShare(LONGLONG current, LONGLONG total)
        : current_(total > 0 ? std::clamp<LONGLONG>(current, 0, total) : 0), total_(std::max<LONGLONG>(total, 1)) {}

    int Of(int length) const { return static_cast<int>(current_ * length / total_); }
    CString Text() const {
        CString text;
        text.Format(u"%d%%", Of(100));
        return text;
    }

private:
    LONGLONG current_;
    LONGLONG total_;
};
