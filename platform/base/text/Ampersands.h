#pragma once

// In a label "&" marks the mnemonic, and "&&" is an ampersand.

#include "platform/base/text/String.h"

/// As the user reads it.
CString WithoutMnemonics(const CString& label);
/// Still a label, but none with a mnemonic.
CString WithoutCues(const CString& label);
