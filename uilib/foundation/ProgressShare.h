#pragma once

#include <algorithm>

#include "platform/base/text/String.h"

/// How much of something is done, whatever numbers it is given: never less than nothing or more than all of it.
class ProgressShare {
public:
    ProgressShare(LONGLONG current, LONGLONG total)
        : m_current(total > 0 ? std::clamp<LONGLONG>(current, 0, total) : 0), m_total(std::max<LONGLONG>(total, 1)) {}

    int Of(int length) const { return static_cast<int>(m_current * length / m_total); }
    CString Text() const {
        CString text;
        text.Format(u"%d%%", Of(100));
        return text;
    }

private:
    LONGLONG m_current;
    LONGLONG m_total;
};
