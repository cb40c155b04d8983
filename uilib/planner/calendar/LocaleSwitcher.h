#pragma once

#include "platform/base/text/String.h"

/// While it lives, `COleDateTime::Format` names months and days in the user's language.
class CZavuLocaleSwitcher {
public:
    /// With `keep`, the run-time locale stays the one that the program has set.
    explicit CZavuLocaleSwitcher(BOOL keep);
    ~CZavuLocaleSwitcher();
    CZavuLocaleSwitcher(const CZavuLocaleSwitcher&) = delete;
    CZavuLocaleSwitcher& operator=(const CZavuLocaleSwitcher&) = delete;

private:
    CString m_strFormer;  ///< empty when nothing was switched
};
