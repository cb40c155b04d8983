#pragma once

#include "platform/app/drawing/Dc.h"

/// A program, document or link that the user has put into the tools menu.
class CZavuUserTool : public CObject {
    DECLARE_SERIAL(CZavuUserTool)

public:
    ~CZavuUserTool() override;

    /// What to run. The icon follows it.
    void SetCommand(LPCTSTR command);
    const CString& GetCommand() const { return m_strCommand; }
    /// No command shell takes part, and a name without a folder is looked up in the search path only.
    virtual BOOL Run();

    /// The tool's own; null before it has a command.
    HICON GetIcon() const { return m_hIcon; }
    /// A new icon for the command, or the default one.
    virtual HICON FindIcon();
    /// Shared by all tools: one for links, one for the rest.
    virtual HICON GetDefaultIcon();
    virtual void ReleaseIcon();
    /// In the middle of the rectangle.
    void DrawToolIcon(CDC* dc, const CRect& rect);
    /// Tells the user when it fails, and leaves the clipboard as it was if the picture cannot be made.
    BOOL CopyImageToClipboard();

    virtual void CopyFrom(const CZavuUserTool& source);
    void Serialize(CArchive& archive) override;

    CString m_strLabel;
    CString m_strArguments;
    CString m_strInitialDirectory;  ///< empty: none
    UINT m_nCommandId = 0;

private:
    CString m_strCommand;
    HICON m_hIcon = nullptr;
    HICON m_hGrayIcon = nullptr;
};
