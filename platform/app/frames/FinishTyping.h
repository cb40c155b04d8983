#pragma once

#include <vector>

#include "platform/windows/input/KeptFocus.h"

/// For whoever is about to save or close a document: what is being typed anywhere is stored, and the user types on.
/// FALSE: he has to look after a text first. A timer's procedure saves without him, and without what is no value yet.
/// Who closes nothing may leave that out in the other windows, too.
BOOL FinishTyping(BOOL everywhere = TRUE);
/// Who saves or closes no more than what shows in these frames or views leaves it out in other documents as well.
BOOL FinishTypingFor(const std::vector<HWND>& shown);
