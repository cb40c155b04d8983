#include "uilib/foundation/AccessibleAnswers.h"

#include <unordered_map>

#include "uilib/foundation/Answers.h"

/// Stands for the answers towards those who hold references. They may keep it longer than the answers live.
class CZavuAccessibleAnswers::Link final : public IAccessible {
public:
    /// The one of these answers, made when they have none yet.
    static Link& Of(CZavuAccessibleAnswers& answers) {
        Link*& link = All()[&answers];
        if (!link) {
            link = new Link(&answers);
            answers.m_isLinked = true;
        }
        return *link;
    }
    void Cut() {
        All().erase(m_answers);
        m_answers->m_isLinked = false;
        m_answers = nullptr;
    }

    ULONG AddRef() override { return ++m_references; }
    ULONG Release() override {
        const ULONG left = --m_references;
        if (left == 0) {
            if (m_answers) {
                Cut();
            }
            delete this;
        }
        return left;
    }

    HRESULT get_accParent(IDispatch** parent) override { return Ask(&CZavuAccessibleAnswers::get_accParent, parent); }
    HRESULT get_accChildCount(LONG* count) override { return Ask(&CZavuAccessibleAnswers::get_accChildCount, count); }
    HRESULT get_accChild(VARIANT child, IDispatch** object) override {
        return Ask(&CZavuAccessibleAnswers::get_accChild, child, object);
    }
    HRESULT get_accName(VARIANT child, BSTR* name) override {
        return Ask(&CZavuAccessibleAnswers::get_accName, child, name);
    }
    HRESULT get_accValue(VARIANT child, BSTR* value) override {
        return Ask(&CZavuAccessibleAnswers::get_accValue, child, value);
    }
    HRESULT get_accDescription(VARIANT child, BSTR* description) override {
        return Ask(&CZavuAccessibleAnswers::get_accDescription, child, description);
    }
    HRESULT get_accRole(VARIANT child, VARIANT* role) override {
        return Ask(&CZavuAccessibleAnswers::get_accRole, child, role);
    }
    HRESULT get_accState(VARIANT child, VARIANT* state) override {
        return Ask(&CZavuAccessibleAnswers::get_accState, child, state);
    }
    HRESULT get_accHelp(VARIANT child, BSTR* help) override {
        return Ask(&CZavuAccessibleAnswers::get_accHelp, child, help);
    }
    HRESULT get_accHelpTopic(BSTR* file, VARIANT child, LONG* topic) override {
        return Ask(&CZavuAccessibleAnswers::get_accHelpTopic, file, child, topic);
    }
    HRESULT get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) override {
        return Ask(&CZavuAccessibleAnswers::get_accKeyboardShortcut, child, shortcut);
    }
    HRESULT get_accFocus(VARIANT* child) override { return Ask(&CZavuAccessibleAnswers::get_accFocus, child); }
    HRESULT get_accSelection(VARIANT* children) override {
        return Ask(&CZavuAccessibleAnswers::get_accSelection, children);
    }
    HRESULT get_accDefaultAction(VARIANT child, BSTR* action) override {
        return Ask(&CZavuAccessibleAnswers::get_accDefaultAction, child, action);
    }
    HRESULT accSelect(LONG flags, VARIANT child) override {
        return Ask(&CZavuAccessibleAnswers::accSelect, flags, child);
    }
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override {
        return Ask(&CZavuAccessibleAnswers::accLocation, left, top, width, height, child);
    }
    HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) override {
        return Ask(&CZavuAccessibleAnswers::accNavigate, direction, start, end);
    }
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override {
        return Ask(&CZavuAccessibleAnswers::accHitTest, left, top, child);
    }
    HRESULT accDoDefaultAction(VARIANT child) override {
        return Ask(&CZavuAccessibleAnswers::accDoDefaultAction, child);
    }
    HRESULT put_accName(VARIANT child, BSTR name) override {
        return Ask(&CZavuAccessibleAnswers::put_accName, child, name);
    }
    HRESULT put_accValue(VARIANT child, BSTR value) override {
        return Ask(&CZavuAccessibleAnswers::put_accValue, child, value);
    }

private:
    explicit Link(CZavuAccessibleAnswers* answers) : m_answers(answers) {}

    /// Never destroyed, since global windows are still linked when the program ends.
    static std::unordered_map<const CZavuAccessibleAnswers*, Link*>& All() {
        static auto& links = *new std::unordered_map<const CZavuAccessibleAnswers*, Link*>;
        return links;
    }

    template <class... Parameters, class... Arguments>
    HRESULT Ask(HRESULT (CZavuAccessibleAnswers::*question)(Parameters...), Arguments... arguments) {
        return m_answers ? (m_answers->*question)(arguments...) : E_FAIL;
    }

    CZavuAccessibleAnswers* m_answers;
    ULONG m_references = 0;
};

namespace {

bool IsSelf(const VARIANT& child) {
    return child.vt != VT_I4 || child.lVal == CHILDID_SELF;
}

}  // namespace

void CZavuAccessibleAnswers::CutLink() {
    Link::Of(*this).Cut();
}

IAccessible* CZavuAccessibleAnswers::GetAccessible() {
    Link& link = Link::Of(*this);
    link.AddRef();
    return &link;
}

BOOL CZavuAccessibleAnswers::FillAccData(const VARIANT& child) {
    AccData().Clear();
    return !IsSelf(child) && OnSetAccData(child.lVal);
}

HRESULT CZavuAccessibleAnswers::AnswerText(const VARIANT& child, CString CZavuAccessibilityData::*field, BSTR* text) {
    if (!text) {
        return E_INVALIDARG;
    }
    *text = nullptr;
    if (!FillAccData(child) || (AccData().*field).IsEmpty()) {
        return S_FALSE;
    }
    *text = ::SysAllocString((AccData().*field).GetString());
    return S_OK;
}

HRESULT CZavuAccessibleAnswers::get_accParent(IDispatch** parent) {
    if (!parent) {
        return E_INVALIDARG;
    }
    *parent = nullptr;
    return S_FALSE;
}

HRESULT CZavuAccessibleAnswers::get_accChildCount(LONG* count) {
    if (!count) {
        return E_INVALIDARG;
    }
    *count = 0;
    return S_OK;
}

HRESULT CZavuAccessibleAnswers::get_accChild(VARIANT, IDispatch** object) {
    if (!object) {
        return E_INVALIDARG;
    }
    // Children are told of by their numbers.
    *object = nullptr;
    return S_FALSE;
}

HRESULT CZavuAccessibleAnswers::get_accName(VARIANT child, BSTR* name) {
    return AnswerText(child, &CZavuAccessibilityData::name, name);
}

HRESULT CZavuAccessibleAnswers::get_accValue(VARIANT child, BSTR* value) {
    return AnswerText(child, &CZavuAccessibilityData::value, value);
}

HRESULT CZavuAccessibleAnswers::get_accDescription(VARIANT child, BSTR* description) {
    return AnswerText(child, &CZavuAccessibilityData::description, description);
}

HRESULT CZavuAccessibleAnswers::get_accRole(VARIANT child, VARIANT* role) {
    if (!role) {
        return E_INVALIDARG;
    }
    return FillAccData(child) ? AnswerNumber(AccData().role, role) : S_FALSE;
}

HRESULT CZavuAccessibleAnswers::get_accState(VARIANT child, VARIANT* state) {
    if (!state) {
        return E_INVALIDARG;
    }
    return FillAccData(child) ? AnswerNumber(AccData().state, state) : S_FALSE;
}

HRESULT CZavuAccessibleAnswers::get_accHelp(VARIANT child, BSTR* help) {
    return AnswerText(child, &CZavuAccessibilityData::help, help);
}

HRESULT CZavuAccessibleAnswers::get_accHelpTopic(BSTR* file, VARIANT, LONG* topic) {
    return file && topic ? E_NOTIMPL : E_INVALIDARG;
}

HRESULT CZavuAccessibleAnswers::get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) {
    return AnswerText(child, &CZavuAccessibilityData::keyboardShortcut, shortcut);
}

HRESULT CZavuAccessibleAnswers::get_accFocus(VARIANT* child) {
    return child ? E_NOTIMPL : E_INVALIDARG;
}

HRESULT CZavuAccessibleAnswers::get_accSelection(VARIANT* children) {
    return children ? E_NOTIMPL : E_INVALIDARG;
}

HRESULT CZavuAccessibleAnswers::get_accDefaultAction(VARIANT child, BSTR* action) {
    return AnswerText(child, &CZavuAccessibilityData::defaultAction, action);
}

HRESULT CZavuAccessibleAnswers::accSelect(LONG, VARIANT) {
    return S_FALSE;
}

HRESULT CZavuAccessibleAnswers::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    if (!left || !top || !width || !height) {
        return E_INVALIDARG;
    }
    if (!FillAccData(child)) {
        return S_FALSE;
    }
    *left = AccData().location.left;
    *top = AccData().location.top;
    *width = AccData().location.Width();
    *height = AccData().location.Height();
    return S_OK;
}

HRESULT CZavuAccessibleAnswers::accNavigate(LONG, VARIANT, VARIANT*) {
    return S_FALSE;
}

HRESULT CZavuAccessibleAnswers::accHitTest(LONG, LONG, VARIANT* child) {
    return child ? AnswerNumber(CHILDID_SELF, child) : E_INVALIDARG;
}

HRESULT CZavuAccessibleAnswers::accDoDefaultAction(VARIANT) {
    return S_FALSE;
}

HRESULT CZavuAccessibleAnswers::put_accName(VARIANT, BSTR) {
    return S_FALSE;
}

HRESULT CZavuAccessibleAnswers::put_accValue(VARIANT, BSTR) {
    return S_FALSE;
}
