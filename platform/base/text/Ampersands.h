#pragma once

// In a label "&" marks the mnemonic, and "&&" is an ampersand.

#include <string_view>

#include "platform/base/text/String.h"

/// As the user reads it.
CString WithoutMnemonics(const CString& label);
/// Still a label, but none with a mnemonic.
CString WithoutCues(const CString& label);
/// The letter behind the mark, in upper case; 0 when there is none.
WCHAR UnderlinedIn(std::u16string_view label);
