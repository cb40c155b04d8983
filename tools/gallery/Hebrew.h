#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/base/time/DateTime.h"
#include "platform/windows/menus/Menu.h"

// Mirrored exhibits speak Hebrew: only a text that is read from right to left shows whether it stands right.

namespace gallery {

/// A mnemonic is left out, the dots or the colon at the end stay. The text itself where there is no translation.
CString InHebrew(const CString& english);

/// Such as "Wednesday 30 December", whatever the user's locale.
CString DateInHebrew(const COleDateTime& date);

/// In Hebrew while the program runs from right to left, as a mirrored frame has told it.
CString Localized(LPCTSTR english);
/// In Hebrew when the window is mirrored.
CString TextFor(const CWnd& window, LPCTSTR english);
/// The texts of all windows in this one, when it is mirrored.
void Translate(const CWnd& window);
/// The items keep their shortcuts, and have their first letters for mnemonics.
void TranslateMenu(HMENU menu);

}  // namespace gallery
