#pragma once

#include <memory>
#include <optional>

#include "platform/app/core/Wnd.h"

namespace windows {
class Interruption;
}

/// A dialog made from a template. Modal ones live during `DoModal`; modeless ones are made with `Create`.
class CDialog : public CWnd {
    DECLARE_DYNAMIC(CDialog)

public:
    CDialog() = default;
    explicit CDialog(UINT id, CWnd* parent = nullptr) : CDialog(MAKEINTRESOURCE(id), parent) { m_nIDHelp = id; }
    explicit CDialog(LPCTSTR name, CWnd* parent = nullptr) : m_lpszTemplateName(name), m_pParentWnd(parent) {}
    ~CDialog() override;

    virtual BOOL Create(LPCTSTR name, CWnd* parent = nullptr);
    virtual BOOL Create(UINT id, CWnd* parent = nullptr) { return Create(MAKEINTRESOURCE(id), parent); }
    BOOL CreateIndirect(const DialogTemplate& dialog, CWnd* parent = nullptr, HINSTANCE module = nullptr);
    BOOL InitModalIndirect(const DialogTemplate& dialog, CWnd* parent = nullptr);

    /// Answers what the dialog was ended with; -1 when it can't be made.
    virtual INT_PTR DoModal();
    /// Before `DoModal`, for a dialog that comes by itself, while the user may be typing or clicking for something
    /// else. What he has pressed before it came doesn't answer it; nor does the second half of a double click, nor what
    /// he types on without a pause: that goes into the text below. What a timer shows comes so by itself,
    /// unless the user has just given a command by a key, and the timer was set since.
    void ComeUnasked() { comesUnasked_ = true; }
    /// Hides a modeless dialog, which can be shown again.
    void EndDialog(int result);

    /// The controls are there, with the members' values once the base has been called. FALSE: the focus is set.
    virtual BOOL OnInitDialog();
    virtual void OnOK();
    virtual void OnCancel();
    int RunModalLoop(DWORD flags = 0) override;
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;

    void MapDialogRect(RECT* rect) const { ::MapDialogRect(m_hWnd, rect); }
    void NextDlgCtrl() const { SendMessage(WM_NEXTDLGCTL, FALSE); }
    void PrevDlgCtrl() const { SendMessage(WM_NEXTDLGCTL, TRUE); }
    void GotoDlgCtrl(CWnd* control) { SendMessage(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(control->m_hWnd), TRUE); }
    void SetDefID(UINT id) { SendMessage(DM_SETDEFID, id); }
    DWORD GetDefID() const { return static_cast<DWORD>(SendMessage(DM_GETDEFID)); }

protected:
    /// Before any of the dialog's own start.
    virtual void PreInitDialog() {}

    LRESULT HandleInitDialog(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    LPCTSTR m_lpszTemplateName = nullptr;
    CWnd* m_pParentWnd = nullptr;
    UINT m_nIDHelp = 0;

private:
    std::unique_ptr<DialogTemplate> template_;  ///< of `InitModalIndirect`
    bool centers_ = false;
    bool comesUnasked_ = false;                      ///< whoever calls it
    windows::Interruption* interruption_ = nullptr;  ///< while it is open, if it has come by itself
};
