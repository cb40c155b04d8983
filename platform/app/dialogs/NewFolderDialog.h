#pragma once

#include "platform/app/dialogs/Dialog.h"

/// Asks for the name of a new folder and makes it.
class NewFolderDialog : public CDialog {
public:
    /// `name` is proposed; names and paths that are typed are seen from `folder`.
    NewFolderDialog(const CString& folder, const CString& name, CWnd* owner);

    /// After IDOK.
    const CString& Path() const { return path_; }

protected:
    BOOL OnInitDialog() override;
    /// Stays open, and says why, when the folder can't be made.
    void OnOK() override;

private:
    CString folder_;
    CString name_;
    CString path_;
};
