#include "uilib/controls/edits/MaskEdit.h"

#include <algorithm>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/base/text/Characters.h"

IMPLEMENT_DYNAMIC(CZavuMaskEdit, CZavuEdit)

BEGIN_MESSAGE_MAP(CZavuMaskEdit, CZavuEdit)
ON_WM_CHAR()
ON_WM_CREATE()
ON_WM_KEYDOWN()
ON_WM_LBUTTONUP()
ON_CONTROL_REFLECT_EX(EN_CHANGE, OnChange)
ON_CONTROL_REFLECT_EX(EN_SETFOCUS, OnSetFocusReflect)
ON_MESSAGE(WM_SETTEXT, OnSetText)
ON_MESSAGE(WM_GETTEXT, OnGetText)
ON_MESSAGE(WM_GETTEXTLENGTH, OnGetTextLength)
ON_MESSAGE(WM_PASTE, OnPaste)
ON_MESSAGE(WM_CUT, OnCutClear)
ON_MESSAGE(WM_CLEAR, OnCutClear)
END_MESSAGE_MAP()

// ---- the pattern ----

void CZavuMaskEdit::EnableMask(LPCTSTR mask, LPCTSTR inputTemplate, WCHAR placeholder, LPCTSTR validChars) {
    m_strMask = mask;
    m_strTemplate = inputTemplate;
    m_chPlaceholder = placeholder;
    m_strValidChars = validChars;
    m_strValue = GetEmptyValue();
    if (m_hWnd) {
        ShowValue();
    }
}

bool CZavuMaskEdit::IsInput(int position) const {
    return position >= 0 && position < m_strTemplate.GetLength() && m_strTemplate[position] == u'_';
}

WCHAR CZavuMaskEdit::MaskAt(int position) const {
    return position < m_strMask.GetLength() ? m_strMask[position] : u'\0';
}

bool CZavuMaskEdit::LeavesOutSign(WCHAR character, int position) const {
    return IsInput(position) && MaskAt(position) == u'+' && !IsCharAllowed(character, position) &&
           IsCharAllowed(character, position + 1);
}

CString CZavuMaskEdit::WithSigns(CString pasted, int position) const {
    for (int index = 0; index < pasted.GetLength(); ++index, ++position) {
        while (m_bSetFieldCharsOnly && position < m_strTemplate.GetLength() && !IsInput(position)) {
            ++position;
        }
        if (LeavesOutSign(pasted[index], position)) {
            pasted.Insert(index, u' ');
        }
    }
    return pasted;
}

CString CZavuMaskEdit::GetEmptyValue() const {
    CString value = HasMask() ? m_strTemplate : CString();
    value.Replace(u'_', m_chPlaceholder);
    return value;
}

BOOL CZavuMaskEdit::MatchesMaskChar(WCHAR character, WCHAR maskChar) const {
    switch (maskChar) {
        case u'D':
            return IsCharDigit(character);
        case u'd':
            return IsCharDigit(character) || IsCharSpace(character);
        case u'C':
            return IsCharAlpha(character);
        case u'c':
            return IsCharAlpha(character) || IsCharSpace(character);
        case u'A':
            return IsCharAlphaNumeric(character);
        case u'a':
            return IsCharAlphaNumeric(character) || IsCharSpace(character);
        case u'+':
            return character == u'+' || character == u'-' || IsCharSpace(character);
        case u'*':
            return IsCharPrintable(character);
        default:
            return FALSE;
    }
}

BOOL CZavuMaskEdit::IsCharAllowed(WCHAR character, int position) const {
    if (HasMask() && (!IsInput(position) || !MatchesMaskChar(character, MaskAt(position)))) {
        return FALSE;
    }
    const bool isNoSign = HasMask() && MaskAt(position) == u'+' && IsCharSpace(character);
    return m_strValidChars.IsEmpty() || m_strValidChars.Find(character) >= 0 || isNoSign;
}

BOOL CZavuMaskEdit::SetMaskedValue(const CString& text, BOOL withLiterals) {
    if (!HasMask()) {
        for (int index = 0; index < text.GetLength(); ++index) {
            if (!IsCharAllowed(text[index], index)) {
                return FALSE;
            }
        }
        m_strValue = text;
        return TRUE;
    }
    CString value = GetEmptyValue();
    int taken = 0;
    for (int position = 0; position < value.GetLength() && taken < text.GetLength(); ++position) {
        const WCHAR character = text[taken];
        if (IsInput(position)) {
            if (character != m_chPlaceholder && !IsCharAllowed(character, position)) {
                return FALSE;
            }
            value.SetAt(position, character);
            ++taken;
        } else if (withLiterals) {
            if (character != value[position]) {
                return FALSE;
            }
            ++taken;
        }
    }
    if (taken < text.GetLength()) {
        return FALSE;
    }
    m_strValue = value;
    return TRUE;
}

CString CZavuMaskEdit::GetFieldChars(BOOL keepPlaceholders) const {
    if (!HasMask()) {
        return m_strValue;
    }
    CString characters;
    for (int position = 0; position < m_strValue.GetLength(); ++position) {
        if (IsInput(position) && (keepPlaceholders || m_strValue[position] != m_chPlaceholder)) {
            characters += m_strValue[position];
        }
    }
    return characters;
}

CZavuMaskEdit::Range CZavuMaskEdit::GroupFrom(int position) const {
    int start = position;
    while (IsInput(start - 1)) {
        --start;
    }
    start = m_strTemplate.Find(u'_', start);
    if (start < 0) {
        return {};
    }
    int end = start;
    while (IsInput(end)) {
        ++end;
    }
    return {start, end};
}

CZavuMaskEdit::Range CZavuMaskEdit::GroupBefore(int position) const {
    int end = position;
    while (IsInput(end)) {
        ++end;
    }
    while (end > 0 && !IsInput(end - 1)) {
        --end;
    }
    return end > 0 ? GroupFrom(end) : Range();
}

void CZavuMaskEdit::FindInputGroup(int& start, int& end, int position, BOOL forward) const {
    if (m_strTemplate.IsEmpty()) {
        // All of the text is one group.
        start = 0;
        end = m_strValue.GetLength();
        return;
    }
    const Range group = forward ? GroupFrom(position) : GroupBefore(position);
    start = group.start;
    end = group.end;
}

CZavuMaskEdit::Range CZavuMaskEdit::FindRun(int position) const {
    int end = position + 1;
    while (IsInput(end) && MaskAt(end) == MaskAt(position)) {
        ++end;
    }
    return {position, end};
}

// ---- the text: the window shows all of the value, whatever it answers when asked ----

CString CZavuMaskEdit::ReadWindow() {
    const auto length = static_cast<int>(DefWindowProc(WM_GETTEXTLENGTH, 0, 0));
    CString text;
    DefWindowProc(WM_GETTEXT, static_cast<WPARAM>(length) + 1, reinterpret_cast<LPARAM>(text.GetBuffer(length)));
    text.ReleaseBuffer();
    return text;
}

void CZavuMaskEdit::ShowValue() {
    DefWindowProc(WM_SETTEXT, 0, reinterpret_cast<LPARAM>(m_strValue.GetString()));
}

BOOL CZavuMaskEdit::SyncFromWindow(BOOL restore, int start, int end) {
    if (SetMaskedValue(ReadWindow(), TRUE)) {
        return TRUE;
    }
    Beep();
    if (restore) {
        ShowValue();
        if (start != -1) {
            SetSel(start, end);
        }
    }
    return FALSE;
}

/// Every change comes by here before the parent hears of it, also those by undoing and by other programs.
BOOL CZavuMaskEdit::OnChange() {
    return m_bUpdating || !SyncFromWindow(TRUE, m_selectionBefore.start, m_selectionBefore.end) ||
           CZavuEdit::OnChange();
}

int CZavuMaskEdit::OnCreate(LPCREATESTRUCT create) {
    // The system's control begins by setting its own first text.
    const CString value = m_strValue;
    const int result = CZavuEdit::OnCreate(create);
    if (value != GetEmptyValue()) {
        m_strValue = value;
    }
    if (result != -1 && !m_strValue.IsEmpty()) {
        ShowValue();
    }
    return result;
}

LRESULT CZavuMaskEdit::OnSetText(WPARAM, LPARAM text) {
    if (!SetMaskedValue(reinterpret_cast<LPCTSTR>(text), !m_bSetFieldCharsOnly)) {
        return FALSE;
    }
    EndTyping();
    ShowValue();
    return TRUE;
}

LRESULT CZavuMaskEdit::OnGetText(WPARAM room, LPARAM buffer) {
    if (room == 0 || !buffer) {
        return 0;
    }
    const CString text = m_bGetFieldCharsOnly ? GetFieldChars(TRUE) : m_strValue;
    const int length = std::min(text.GetLength(), static_cast<int>(room) - 1);
    auto* const target = reinterpret_cast<LPTSTR>(buffer);
    std::copy_n(text.GetString(), length, target);
    target[length] = u'\0';
    return length;
}

LRESULT CZavuMaskEdit::OnGetTextLength(WPARAM, LPARAM) {
    return (m_bGetFieldCharsOnly ? GetFieldChars(TRUE) : m_strValue).GetLength();
}

BOOL CZavuMaskEdit::IsDrawPrompt() const {
    return HasCueOrError() && ::GetFocus() != m_hWnd && GetFieldChars(FALSE).IsEmpty();
}

// ---- clipboard ----

/// Pasted characters take the places of those that were there; a whole value with its literals does so from wherever
/// the caret is.
LRESULT CZavuMaskEdit::OnPaste(WPARAM, LPARAM) {
    const Range selection = m_selectionBefore = GetSelection();
    if (!HasMask() || IsReadOnly()) {
        return Default();
    }
    EndTyping();
    DefaultUnheard();
    const CString pasted = ReadWindow().Mid(selection.start, GetSelection().end - selection.start);

    const CString text = m_bSetFieldCharsOnly ? GetFieldChars(TRUE) : m_strValue;
    int place = selection.start;
    for (int position = 0; m_bSetFieldCharsOnly && position < selection.start; ++position) {
        place -= !IsInput(position);
    }
    const CString whole = WithSigns(pasted, 0);
    const CString part = WithSigns(pasted, selection.start);
    const bool fitsThere =
        pasted.GetLength() != text.GetLength() &&
        SetMaskedValue(text.Left(place) + part + text.Mid(place + part.GetLength()), !m_bSetFieldCharsOnly);
    const bool fits =
        fitsThere || (whole.GetLength() == text.GetLength() && SetMaskedValue(whole, !m_bSetFieldCharsOnly));
    ShowValue();
    if (fits) {
        PutCaret(GroupFrom(selection.start).start);
    } else {
        Beep();
        Select(selection);
    }
    return 0;
}

/// With a mask only the end of the text can go: what stays must not move.
LRESULT CZavuMaskEdit::OnCutClear(WPARAM, LPARAM) {
    const Range selection = m_selectionBefore = GetSelection();
    if (!HasMask() || IsReadOnly()) {
        return Default();
    }
    EndTyping();
    DefaultUnheard();
    if (!SetMaskedValue(ReadWindow(), TRUE)) {
        Beep();
    }
    ShowValue();
    PutCaret(std::max(0, GroupFrom(selection.start).start));
    return 0;
}
