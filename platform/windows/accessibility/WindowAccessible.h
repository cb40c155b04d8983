#pragma once

#include "platform/windows/accessibility/Accessible.h"

namespace windows {

/// Whether it is an edit field that shows no letters, or one that takes none.
bool IsPassword(HWND window);
bool IsReadOnly(HWND window);
/// The letter that its text underlines, in upper case; 0 when there is none, as in a text that shows each "&".
WCHAR MnemonicOf(HWND window);

}  // namespace windows

/// What any window can say of itself from its class, styles and text. Controls derive from it, answer for what only
/// they know, and give the object out in WM_GETOBJECT. Lives by its references, the first one being the maker's.
class WindowAccessible : public IAccessible {
public:
    explicit WindowAccessible(HWND window) : window_(window) {}

    HWND Window() const { return window_; }

    ULONG AddRef() override { return ++references_; }
    ULONG Release() override;

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accChild(VARIANT child, IDispatch** object) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accValue(VARIANT child, BSTR* value) override;
    HRESULT get_accDescription(VARIANT child, BSTR* description) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT get_accHelp(VARIANT child, BSTR* help) override;
    HRESULT get_accHelpTopic(BSTR* file, VARIANT child, LONG* topic) override;
    HRESULT get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) override;
    HRESULT get_accFocus(VARIANT* child) override;
    HRESULT get_accSelection(VARIANT* children) override;
    HRESULT get_accDefaultAction(VARIANT child, BSTR* action) override;
    HRESULT accSelect(LONG flags, VARIANT child) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;
    HRESULT put_accName(VARIANT child, BSTR name) override;
    HRESULT put_accValue(VARIANT child, BSTR value) override;

protected:
    virtual ~WindowAccessible() = default;

    static VARIANT ChildNumber(LONG number);
    static bool IsSelf(const VARIANT& child) { return child.vt == VT_I4 && child.lVal == CHILDID_SELF; }

private:
    HWND window_;
    ULONG references_ = 1;
};
