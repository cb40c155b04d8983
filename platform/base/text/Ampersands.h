#pragma once

// In a label "&" marks the mnemonic, and "&&" is an ampersand.

#include "platform/base/text/String.h"

/// As the user reads it.
CString WithoutMnemonics(const CString& label);
/// Still a label, but none with a mnemonic.
CString WithoutCues(const CString& label);
/// A label that reads like the text.
CString AsLabel(CString text);

/// Where the "&" of the mnemonic stands; -1 when there is none. Of several, keys follow the first.
int FindMnemonic(const CString& label);
/// In upper case; 0 when there is none.
WCHAR MnemonicOf(const CString& label);
