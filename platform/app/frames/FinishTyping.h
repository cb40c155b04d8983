#pragma once

#include "platform/windows/input/TypingMessage.h"

/// For whoever is about to save or close a document. FALSE: the user has to look after the text first.
BOOL FinishTyping();
