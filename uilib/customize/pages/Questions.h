#pragma once

#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/MessageBox.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/commands/Labels.h"

// What the customization pages ask before they take changes back.

/// True: the user has answered Yes.
inline bool IsConfirmed(CWnd& page, const CString& question, UINT icon = MB_ICONQUESTION) {
    return page.MessageBox(question, AfxGetAppName(), MB_YESNO | icon) == IDYES;
}

/// The same with a question of the library's, in which "%s" stands for the name.
inline bool IsConfirmedFor(CWnd& page, UINT question, const CString& name) {
    CString text;
    text.Format(LibraryString(question), name.GetString());
    return IsConfirmed(page, text);
}

/// What the platform plays for a refusal.
inline void BeepSimply() {
    ::MessageBeep(static_cast<UINT>(-1));
}
