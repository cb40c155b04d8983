#pragma once

#include "platform/controls/common/Control.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/controls/edit/EditLines.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/edit/EditText.h"
#include "platform/controls/tips/BalloonTip.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "Edit": text of one or many lines to read, select and type. Texts set by the program have no length limit.
class Edit : public Control {
public:
    explicit Edit(HWND window) : Control(window) {}

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;
    /// Sets the context's colours, and answers the background.
    virtual HBRUSH ChooseColors(HDC context) const;
    /// EN_UPDATE or EN_CHANGE.
    virtual void TellOfChange(int code) const { Notify(code); }
    /// As the text around the caret does, whatever the window does.
    bool ReadsToTheLeft() const override { return lines_.ReadsToTheLeft(text_.Text(), text_.Caret()); }

private:
    bool IsMultiLine() const { return HasStyle(ES_MULTILINE); }
    bool IsPassword() const { return HasStyle(ES_PASSWORD) && !IsMultiLine(); }
    bool IsReadOnly() const { return HasStyle(ES_READONLY); }
    UINT DialogCode(const MSG* message) const;
    bool IsForComboBox(UINT message, WPARAM key) const;
    void SwitchStyle(DWORD style, bool on);
    void SetMargins(WPARAM which, DWORD widths);

    // Messages by topic; each passes on to the next what is not its own.
    LRESULT HandleMouse(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT HandleText(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT HandleCommands(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT HandleLines(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT HandleSettings(UINT message, WPARAM wParam, LPARAM lParam);

    // Text.
    /// Also as the answer, both in one, where they fit; else -1.
    LRESULT TellSelection(DWORD* start, DWORD* end) const;
    LRESULT LineStart(std::size_t line) const;
    /// The buffer begins with its size.
    LRESULT GetLine(std::size_t index, char16_t* buffer) const;
    void TakeText(LPCTSTR text);
    /// The same, and tells the parent.
    void SetText(LPCTSTR text);
    LRESULT GetText(int room, LPTSTR buffer) const;
    void SetSelection(WPARAM start, LPARAM end);
    /// Replaces the selection as far as style and length limit allow, and tells the parent.
    void Insert(std::u16string_view text, bool isTyped, bool canUndo = true);
    void Remove(std::size_t start, std::size_t end);
    void Apply(const EditText::Change& change);
    std::u16string InCaseOfStyle(std::u16string_view text) const;

    // Input.
    void OnKey(WPARAM key);
    void OnCharacter(char16_t character);
    void OnMouseDown(POINT point, bool extends);
    void OnDoubleClick(POINT point);
    void OnMouseMove(POINT point);
    void FollowPointer();
    /// False: not for this control.
    bool OnWheel(WPARAM wheel);
    static bool OnSetCursor(int hitCode);
    void OnFocus(bool hasFocus);
    void MakeCaret();
    void OnContextMenu(LPARAM place);
    /// A place at which a word is broken can be seen in two lines: it is shown in `line`, if that is given.
    void MoveTo(std::size_t place, bool extends, std::size_t line = kAnyLine);
    void MoveByLines(int lines, bool extends);
    void Copy() const;
    void Cut();
    void Paste();
    void Undo();
    void Redo();

    // Places on the screen.
    RECT TextArea() const;
    int LinesShown() const;
    int LineLeft(const EditLines::Line& line) const;
    POINT PointOf(std::size_t place) const { return PointOf(place, lines_.LineOf(place)); }
    POINT PointOf(std::size_t place, std::size_t line) const;
    std::size_t CaretLine() const;
    POINT CaretPoint() const { return PointOf(text_.Caret(), CaretLine()); }
    std::size_t LineAt(POINT point) const;
    std::size_t PlaceAt(POINT point) const;
    void Rebuild();
    void Rearrange();
    void ShowCaretPlace();
    void UpdateCaret();
    void UpdateScrollBars();
    void ScrollTo(int firstLine, int left);
    void OnScroll(int bar, WPARAM message);

    bool ShowBalloon(const EDITBALLOONTIP& contents);

    void PaintLine(HDC context, std::size_t index, const RECT& area, COLORREF color);

    EditText text_;
    EditLines lines_;
    std::size_t limit_ = kTypingLimit;
    std::u16string prompt_;
    char16_t mask_ = 0x25CF;
    int leftMargin_ = 0;
    int rightMargin_ = 0;
    int firstLine_ = 0;
    int scrollX_ = 0;
    DWORD bars_ = 0;            ///< WS_HSCROLL and WS_VSCROLL, as created: their state is kept while they are hidden
    bool wraps_ = false;        ///< decided at creation, too
    int wantedX_ = -1;          ///< column that moving up and down keeps to
    bool isAtLineEnd_ = false;  ///< the caret is behind a line that breaks a word, not before the next one
    BalloonTip balloon_;
    std::pair<std::size_t, std::size_t> announced_;  ///< anchor and caret, as screen readers know them
    bool isModified_ = false;
    MousePress<int> press_;
    WheelSteps wheel_;

    static constexpr UINT_PTR kScrollTimer = 1;
    static constexpr std::size_t kAnyLine = static_cast<std::size_t>(-1);
    /// So much can be typed where the program sets no limit.
    static constexpr std::size_t kTypingLimit = 0x7FFFFFFE;
};

}  // namespace controls
