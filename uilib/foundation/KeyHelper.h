#pragma once

#include "platform/base/objects/Object.h"
#include "platform/base/text/String.h"
#include "platform/windows/input/Accelerator.h"

/// Names a keyboard shortcut as the user reads it: "Ctrl+Shift+F5".
class CZavuKeyHelper : public CObject {
public:
    /// The entry stays the caller's and is read at each `Format`. It may be null.
    explicit CZavuKeyHelper(const ACCEL* entry = nullptr) : m_pEntry(entry) {}

    /// Empty without an entry.
    void Format(CString& text) const;
    /// Appends the key's name, and "+" unless it is the last.
    static void AppendKeyName(CString& text, UINT virtualKey, BOOL last);

private:
    const ACCEL* m_pEntry;
};
