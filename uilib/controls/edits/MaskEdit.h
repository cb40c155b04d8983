#pragma once

#include <vector>

#include "uilib/controls/edits/Edit.h"

/// An edit box that holds its text to a pattern, such as a phone number: signs that stay, and places for input, each of
/// which takes one kind of characters. The caret skips what stays; what does not fit is refused with a beep.
///
/// Places for input are the underscores of the template; a row of them is a group. In the same position the mask says
/// what a place takes: D digits, C letters, A both; d, c, a the same or a blank; + a sign or a blank; * anything
/// printable. Other signs, and a mask that is too short, take nothing. Who types no plus or minus in front of a number
/// gets the blank.
class CZavuMaskEdit : public CZavuEdit {
    DECLARE_DYNAMIC(CZavuMaskEdit)

public:
    /// Null is empty. Without a mask any text of valid characters will do; without valid characters all are.
    void EnableMask(LPCTSTR mask, LPCTSTR inputTemplate, WCHAR placeholder = u'_', LPCTSTR validChars = nullptr);
    void SetValidChars(LPCTSTR characters) { m_strValidChars = characters; }

    bool m_bGetFieldCharsOnly = true;   ///< the window's text is what stands in the places for input
    bool m_bSetFieldCharsOnly = false;  ///< texts that are set or pasted come without the signs that stay

    /// FALSE: the text does not fit, and the former one holds.
    BOOL SetMaskedValue(const CString& text, BOOL withLiterals);
    /// What stands in the places for input; those still free count as their placeholder or not at all.
    CString GetFieldChars(BOOL keepPlaceholders) const;
    CString GetFullValue() const { return m_strValue; }

protected:
    virtual BOOL MatchesMaskChar(WCHAR character, WCHAR maskChar) const;
    virtual BOOL IsCharAllowed(WCHAR character, int position) const;
    BOOL IsDrawPrompt() const override;

    /// The group around the position, or else the next one in that direction; `start` is -1 when there is none.
    void FindInputGroup(int& start, int& end, int position, BOOL forward) const;
    /// Takes over what the system has made of the text. FALSE: it does not fit, and with `restore` it is taken back and
    /// the selection set, unless `start` is -1.
    BOOL SyncFromWindow(BOOL restore, int start, int end);
    void TypeChar(WCHAR character);
    void EraseBackward() { Erase(true); }
    void EraseForward() { Erase(false); }

    BOOL OnChange();
    void OnChar(UINT character, UINT repeat, UINT flags);
    int OnCreate(LPCREATESTRUCT create);
    LRESULT OnCutClear(WPARAM, LPARAM);
    LRESULT OnGetText(WPARAM room, LPARAM buffer);
    LRESULT OnGetTextLength(WPARAM, LPARAM);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnLButtonUp(UINT flags, CPoint point);
    LRESULT OnPaste(WPARAM, LPARAM);
    BOOL OnSetFocusReflect();
    LRESULT OnSetText(WPARAM, LPARAM text);
    DECLARE_MESSAGE_MAP()

private:
    /// Positions from `start` to before `end`.
    struct Range {
        int start = -1;
        int end = 0;
        explicit operator bool() const { return start >= 0; }
        bool IsEmpty() const { return start == end; }
        bool operator==(const Range&) const = default;
    };

    bool HasMask() const { return !m_strMask.IsEmpty(); }
    bool IsReadOnly() const { return (GetStyle() & ES_READONLY) != 0; }
    bool IsInput(int position) const;
    WCHAR MaskAt(int position) const;
    /// The character begins a number whose plus or minus, with a place of its own here, is left out.
    bool LeavesOutSign(WCHAR character, int position) const;
    /// What is pasted there, with a blank for each plus or minus that it leaves out.
    CString WithSigns(CString pasted, int position) const;
    CString Placeholders(int count) const { return CString(m_chPlaceholder, count); }
    CString GetEmptyValue() const;

    /// The group around the position, or else the next one.
    Range GroupFrom(int position) const;
    /// The group around the position, or else the one before.
    Range GroupBefore(int position) const;
    /// How far from the position on the places of a group take the same characters.
    Range FindRun(int position) const;

    Range GetSelection() const;
    void Select(Range range) { SetSel(range.start, range.end); }
    void PutCaret(int position) { SetSel(position, position); }
    void Beep() const { ::MessageBeep(0xFFFFFFFF); }

    // The window's own text, which the messages for it do not show.
    CString ReadWindow();
    void ShowValue();
    /// The system's own editing, whose result is still to be looked at.
    void DefaultUnheard() {
        m_bUpdating = true;
        Default();
        m_bUpdating = false;
    }

    /// People type a number as it is written: a sign that stays leads on from the group that was begun, and one that
    /// the caret has just skipped is there already. False: it is neither.
    bool TypeSign(WCHAR character);
    void TypeIntoGroup(WCHAR character);
    bool EraseSign();
    /// FALSE: the parent has destroyed this window.
    bool FillWithZeros(Range group, int caret);
    void EndTyping();
    void MoveLeft(bool extends, bool byGroups);
    void MoveRight(bool extends, bool byGroups);
    void SelectOther(Range group);
    void TypeOver(Range selection, WCHAR character);
    void Erase(bool backward);
    void ReplaceInRun(Range selection, const CString& text);
    /// FALSE: the parent has destroyed this window.
    bool Write(int position, const CString& text);

    /// A sign of the mask that the user has typed. It is there already, so at most the caret has moved.
    struct TypedSign {
        Range selectionBefore;
        int caret;
        CString rest;    ///< the signs between the caret and the group before that may still be typed
        CString former;  ///< what the group held that the sign has ended
    };

    CString m_strValue;  ///< with a mask as long as the template
    CString m_strMask;
    CString m_strTemplate;
    CString m_strValidChars;
    WCHAR m_chPlaceholder = u'_';
    bool m_bTyping = false;  ///< it was typing that has brought the caret where it is
    int m_nNewGroup = -1;    ///< where the group begins that is typed anew, and not only corrected; -1: none
    std::vector<TypedSign> m_typedSigns;
    Range m_selectionBefore;   ///< the selection before the last key, which comes back when that is refused
    bool m_bUpdating = false;  ///< changes are not for the parent yet
};
