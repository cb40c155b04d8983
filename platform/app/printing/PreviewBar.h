#pragma once

#include "platform/app/core/Wnd.h"

/// In the place of a template's number: the usual buttons.
inline constexpr UINT AFX_IDD_PREVIEW_TOOLBAR = 30723;

/// The strip above a print preview. Its controls' commands go to the frame, and so to the preview.
class CPreviewBar : public CWnd {
    DECLARE_DYNAMIC(CPreviewBar)

public:
    /// With the controls of this dialog template; 0: empty and without height, for a program's own toolbar.
    BOOL Create(CWnd* frame, UINT templateId);
    void UpdateButtons() { UpdateDialogControls(GetParent(), TRUE); }
    /// A click lends the keyboard to a button; the pages get it back.
    BOOL PreTranslateMessage(MSG* message) override;

    /// Its height is what the bar takes from the frame.
    CSize m_sizeDefault;

protected:
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    LRESULT OnSizeParent(WPARAM, LPARAM layout);
    LRESULT OnIdleUpdateCmdUI(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()
};
