#pragma once

#include "platform/base/resources/DialogTemplate.h"
#include "tools/rescompiler/TokenCursor.h"

/// What follows the word DIALOG or, with `extended`, DIALOGEX.
DialogTemplate ParseDialog(TokenCursor& cursor, bool extended);
