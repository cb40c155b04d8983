#pragma once

#include <vector>

#include "platform/windows/input/KeptFocus.h"

/// For whoever is about to save or close a document: what is being typed anywhere is stored, and the user types on.
/// FALSE: he has to look after a text first. A timer's procedure saves without him, and without what is no value yet.
/// Who closes nothing may leave that out in the other windows, too. And who saves or closes no more than what shows in
/// some frames or views leaves it out in other documents.
BOOL FinishTyping(BOOL everywhere = TRUE, const std::vector<HWND>& shown = {});
