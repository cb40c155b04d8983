#pragma once

#include "platform/base/resources/MenuTemplate.h"
#include "tools/rescompiler/TokenCursor.h"

/// What follows the word MENU or, with `extended`, MENUEX.
MenuTemplate ParseMenu(TokenCursor& cursor, bool extended);
