#pragma once

#include "platform/app/dialogs/Dialog.h"

inline constexpr DWORD OFN_READONLY = 0x00000001;
inline constexpr DWORD OFN_OVERWRITEPROMPT = 0x00000002;
inline constexpr DWORD OFN_HIDEREADONLY = 0x00000004;
inline constexpr DWORD OFN_NOCHANGEDIR = 0x00000008;
inline constexpr DWORD OFN_ALLOWMULTISELECT = 0x00000200;
inline constexpr DWORD OFN_PATHMUSTEXIST = 0x00000800;
inline constexpr DWORD OFN_FILEMUSTEXIST = 0x00001000;
inline constexpr DWORD OFN_EXPLORER = 0x00080000;

struct OPENFILENAME {
    DWORD lStructSize;
    LPCTSTR lpstrInitialDir;
    LPCTSTR lpstrTitle;
    DWORD Flags;         ///< OFN_ bits
    DWORD nFilterIndex;  ///< from 1
};

/// Lets the user choose a file to open, or a name to save under.
class CFileDialog : public CDialog {
    DECLARE_DYNAMIC(CFileDialog)

public:
    /// `filter`: names and patterns in turn, "Texts (*.txt)|*.txt|All files (*.*)|*.*||". `extension` is added to a
    /// name that has none.
    explicit CFileDialog(BOOL open, LPCTSTR extension = nullptr, LPCTSTR fileName = nullptr,
                         DWORD flags = OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, LPCTSTR filter = nullptr,
                         CWnd* parent = nullptr);
    ~CFileDialog() override;

    INT_PTR DoModal() override;

    // After IDOK.
    CString GetPathName() const { return m_strPath; }
    CString GetFileName() const;
    CString GetFileExt() const;
    CString GetFileTitle() const;
    CString GetFolderPath() const;

    OPENFILENAME m_ofn{};

private:
    BOOL m_bOpenFileDialog;
    CString m_strPath;
    CString m_strExtension;
    CString m_strFilter;
};
