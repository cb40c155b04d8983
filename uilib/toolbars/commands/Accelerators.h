#pragma once

// Questions to the shortcut tables of frames. The tables are copied once: one copy is kept of the default frame's, and
// one of the other frame that was asked last.

#include <string>

#include "platform/base/text/String.h"
#include "platform/windows/input/Accelerator.h"

class CFrameWnd;
class CMultiDocTemplate;

/// The name of the command's first shortcut. FALSE, and an empty text, when it has none.
BOOL CommandToShortcutText(UINT command, CString& text, CFrameWnd* frame, BOOL isDefaultFrame);
/// Whether the table has this key with exactly these flags.
BOOL IsAcceleratorKey(UINT key, BYTE flags, CFrameWnd* frame, BOOL isDefaultFrame);
void FreeAcceleratorCaches();

/// Makes a table of the entries and gives it to the template and its frames; without a template to the frame, or to the
/// main window. No entries are no table. TRUE: it replaced a table, which is destroyed.
BOOL SetAcceleratorTableCopy(CMultiDocTemplate* documents, const ACCEL* entries, int count, CFrameWnd* frame = nullptr);
/// Gives all whose table was replaced the entries back that they had before.
void RestoreAcceleratorTables();
/// Of the template, or without one of the frame: the table that it has, or the user has taken its last entry away.
BOOL HasShortcuts(const CMultiDocTemplate* documents, const CFrameWnd* frame);

// The tables that the user has changed, those of all templates and the frame's own. What the program's resources have
// gained or lost since then is taken over. `id` tells the frame from others. FALSE: something could not be written, or
// nothing was.
BOOL SaveAcceleratorTables(LPCTSTR profile, CFrameWnd& frame, UINT id);
BOOL LoadAcceleratorTables(LPCTSTR profile, CFrameWnd& frame, UINT id);

/// What the key types with the keyboard as it is now; 0: nothing.
WCHAR CharacterOf(UINT virtualKey);
BOOL IsCharacterKey(UINT virtualKey);
/// The letter or digit that the key is called by, whatever it types; of other keys what they type.
UINT VirtualKeyToChar(UINT virtualKey);
/// What the mnemonics of a pressed key are: what it types, in any script, and else what it is called by.
std::u16string MnemonicsMeantBy(UINT virtualKey);
