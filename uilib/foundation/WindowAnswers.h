#pragma once

#include "uilib/foundation/AccessibleAnswers.h"

/// The answers of a window. What the system knows of it holds for it as a whole; the things in it are the class's own
/// business.
class CZavuWindowAnswers : public CZavuAccessibleAnswers {
public:
    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accValue(VARIANT child, BSTR* value) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) override;
    HRESULT get_accDefaultAction(VARIANT child, BSTR* action) override;
    HRESULT accSelect(LONG flags, VARIANT child) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;
    HRESULT put_accValue(VARIANT child, BSTR value) override;

protected:
    ~CZavuWindowAnswers() = default;

    static bool IsNumbered(const VARIANT& child) { return child.vt == VT_I4 && child.lVal != CHILDID_SELF; }
    /// The answer to WM_GETOBJECT; 0: the system's object answers.
    LRESULT AnswerGetObject(LPARAM objectId);
    CZavuAccessibilityData& AccData() override { return m_AccData; }

    CZavuAccessibilityData m_AccData;

private:
    virtual HWND GetAnsweringWindow() const = 0;
    template <class... Parameters, class... Arguments>
    HRESULT AskSystem(HRESULT (IAccessible::*question)(Parameters...), Arguments... arguments) const;
};
