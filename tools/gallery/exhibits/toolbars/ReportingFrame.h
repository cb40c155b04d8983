#pragma once

#include <memory>

#include "platform/app/controls/Static.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/OnPaper.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/MenuBar.h"

namespace gallery {

/// A frame around a text that says which of its commands came last.
class ReportingFrame : public CZavuFrameWnd {
public:
    explicit ReportingFrame(DWORD exStyle) : m_exStyle(exStyle) {}

    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        if (CZavuFrameWnd::OnCmdMsg(id, code, extra, info)) {
            return TRUE;
        }
        const bool isReported = code == CN_COMMAND && IsOwnCommand(id);
        if (isReported && !info) {
            OnReport(id);
            CString text;
            text.Format(TextFor(*this, u"Command %d: %s"), ++m_nCommands, TextFor(*this, CommandTip(id)));
            m_report.SetWindowText(text);
        }
        return isReported;
    }

    // What tips say, and the status bar.
    void GetMessageString(UINT id, CString& text) const override {
        CZavuFrameWnd::GetMessageString(id, text);
        text = TextFor(*this, text);
    }
    BOOL GetToolbarButtonToolTipText(CZavuToolbarButton* button, CString& text) override {
        text = m_exStyle != 0 ? InHebrew(CommandTip(button->nCommandId)) : CString();
        return !text.IsEmpty();
    }

protected:
    virtual bool IsOwnCommand(UINT id) const = 0;
    virtual void OnReport(UINT) {}

    BOOL PreCreateWindow(CREATESTRUCT& create) override {
        create.dwExStyle |= m_exStyle;
        return CZavuFrameWnd::PreCreateWindow(create);
    }
    int OnCreate(LPCREATESTRUCT create) {
        if (CZavuFrameWnd::OnCreate(create) == -1) {
            return -1;
        }
        if (m_exStyle != 0) {
            CString title;
            GetWindowText(title);
            SetWindowText(InHebrew(title));
            TranslateMenu(::GetMenu(m_hWnd));
        }
        m_report.Create(TextFor(*this, u"No command yet"),
                        WS_CHILD | WS_VISIBLE | SS_CENTER | SS_CENTERIMAGE | SS_SUNKEN | SS_NOTIFY, CRect(), this,
                        AFX_IDW_PANE_FIRST);
        m_report.SetFont(&CZavuMenuBar::GetMenuFont());
        EnableDocking(CBRS_ALIGN_ANY);
        return 0;
    }
    /// The caller owns it.
    HMENU TakeMenu(UINT resource, int index) const {
        CMenu menus;
        menus.LoadMenu(resource);
        const HMENU menu = ::GetSubMenu(menus.m_hMenu, index);
        menus.RemoveMenu(static_cast<UINT>(index), MF_BYPOSITION);
        if (m_exStyle != 0) {
            TranslateMenu(menu);
        }
        return menu;
    }
    /// The bar has its buttons.
    void Name(CZavuToolBar& bar, LPCTSTR title) const {
        bar.SetWindowText(TextFor(*this, title));
        for (int index = 0; m_exStyle != 0 && index < bar.GetCount(); ++index) {
            const CString text = bar.GetButtonText(index);
            bar.SetButtonText(index, InHebrew(text.IsEmpty() ? CommandTip(bar.GetButtonID(index)) : text));
        }
    }
    // Commands that a derived frame may put into its menu.
    void OnCustomize() {
        auto sheet = std::make_unique<CZavuToolbarCustomize>(this, TRUE);
        if (sheet->Create()) {
            static_cast<void>(sheet.release());  // it deletes itself
        }
    }
    void OnCloseFrame() { PostMessage(WM_CLOSE); }

    OnPaper<CStatic> m_report;

private:
    const DWORD m_exStyle;
    int m_nCommands = 0;
};

}  // namespace gallery
