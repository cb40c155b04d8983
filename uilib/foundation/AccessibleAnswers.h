#pragma once

#include "platform/windows/accessibility/Accessible.h"
#include "uilib/foundation/AccessibilityData.h"

/// The operations by which windows and the things in them answer screen readers, with plain answers taken from a
/// record. Answers, texts and objects follow `IAccessible`.
class CZavuAccessibleAnswers {
public:
    virtual HRESULT get_accParent(IDispatch** parent);
    virtual HRESULT get_accChildCount(LONG* count);
    virtual HRESULT get_accChild(VARIANT child, IDispatch** object);
    virtual HRESULT get_accName(VARIANT child, BSTR* name);
    virtual HRESULT get_accValue(VARIANT child, BSTR* value);
    virtual HRESULT get_accDescription(VARIANT child, BSTR* description);
    virtual HRESULT get_accRole(VARIANT child, VARIANT* role);
    virtual HRESULT get_accState(VARIANT child, VARIANT* state);
    virtual HRESULT get_accHelp(VARIANT child, BSTR* help);
    virtual HRESULT get_accHelpTopic(BSTR* file, VARIANT child, LONG* topic);
    virtual HRESULT get_accKeyboardShortcut(VARIANT child, BSTR* shortcut);
    virtual HRESULT get_accFocus(VARIANT* child);
    virtual HRESULT get_accSelection(VARIANT* children);
    virtual HRESULT get_accDefaultAction(VARIANT child, BSTR* action);
    virtual HRESULT accSelect(LONG flags, VARIANT child);
    virtual HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child);
    virtual HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end);
    virtual HRESULT accHitTest(LONG left, LONG top, VARIANT* child);
    virtual HRESULT accDoDefaultAction(VARIANT child);
    virtual HRESULT put_accName(VARIANT child, BSTR name);
    virtual HRESULT put_accValue(VARIANT child, BSTR value);

    /// Fills the record for a child, counted from 1. FALSE: there is no such child.
    virtual BOOL OnSetAccData(LONG) { return FALSE; }

    /// The object that others hold; the caller gets a reference. It may outlive this one, and then answers nothing.
    IAccessible* GetAccessible();

protected:
    CZavuAccessibleAnswers() = default;
    ~CZavuAccessibleAnswers() {
        if (m_isLinked) {
            CutLink();
        }
    }
    CZavuAccessibleAnswers(const CZavuAccessibleAnswers&) = delete;
    CZavuAccessibleAnswers& operator=(const CZavuAccessibleAnswers&) = delete;

    /// Fills the record for what is asked: the thing itself, or a child. FALSE: nothing is known.
    virtual BOOL FillAccData(const VARIANT& child);
    /// The record that answers are taken from.
    virtual CZavuAccessibilityData& AccData() = 0;

private:
    class Link;

    HRESULT AnswerText(const VARIANT& child, CString CZavuAccessibilityData::*field, BSTR* text);

    void CutLink();

    /// The link itself is kept elsewhere: a grid has millions of things, and hardly any is ever asked for.
    bool m_isLinked = false;
};
