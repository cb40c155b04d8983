#pragma once

#include "platform/base/text/String.h"
#include "platform/windows/tree/Placement.h"

/// The folder in which the manual and the help file are looked for: the current one when the main window was made. Ends
/// in "\".
extern CString g_strAppFolder;

/// The manual in that folder; else the one that was installed with the program, whose path is given. Who starts the
/// program by its name may be anywhere.
CString FindManual(const CString& program);

/// Hands a file or an address to the user's viewer for it, without waiting; tells when none starts.
void OpenWithViewer(const CString& document);
/// Opens the manual with the user's viewer; tells when it is not there.
void OpenManual();
/// Whether the manual is there. Tells when it is not.
bool CheckManual();
/// Opens the help file at the page about saving; tells when it is not there.
void OpenSavingHelp();
