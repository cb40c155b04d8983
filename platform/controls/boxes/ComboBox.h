#pragma once

#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/common/AccessibleItems.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/common/Scrolling.h"

namespace controls {

/// "ComboBox": a field with a list that drops down from it or, of the simple kind, stands below it. The field is an
/// "Edit", or shows the selected row. The border is drawn inside the client area.
class ComboBox : public Control, public AccessibleItems {
public:
    explicit ComboBox(HWND window) : Control(window) {}

    /// The items belong to the list, which is a window.
    AccessibleItems* Items() override { return this; }
    int ItemCount() const override { return 0; }
    AccessibleItem DescribeItem(int item) override;
    void FocusItem(int) override {}
    void ActOnItem(int item) override;

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    DWORD Kind() const { return Style() & CBS_DROPDOWNLIST; }
    bool IsSimple() const { return Kind() == CBS_SIMPLE; }
    bool HasEdit() const { return Kind() != CBS_DROPDOWNLIST; }
    bool IsOwnerDrawn() const { return (Style() & (CBS_OWNERDRAWFIXED | CBS_OWNERDRAWVARIABLE)) != 0; }
    bool HasKeyboard() const { return HasFocus() || (edit_ && ::GetFocus() == edit_); }
    LRESULT ToList(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
        return ::SendMessage(list_, message, wParam, lParam);
    }
    int Current() const;
    CString ItemText(int index) const;

    void Create(const CREATESTRUCT& create);
    void FitHeight(WINDOWPOS& place);
    LRESULT OnComboMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT OnText(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT Select(int index);

    // The list.
    void DropDown();
    enum class Ending {
        Chosen,
        Cancelled,  ///< what was selected before is selected again
        Left        ///< the keyboard went elsewhere: what the user reached by keys stays
    };
    void CloseUp(Ending ending);
    /// As a click on the row that is marked: by the mouse, or by the keys.
    void TakeMarked();
    RECT ListPlace() const;
    void OnListNotice(int code);
    void OnEditNotice(int code);
    void ShowSelectionInEdit();
    void ShowInEdit(const CString& text);
    /// Rows and marks in the list what the edit says.
    void FollowEdit(bool selects);

    // Input.
    LRESULT OnKey(UINT message, WPARAM key, LPARAM lParam);
    void OnMouseDown();
    void OnFocus(bool hasFocus);
    void OnWheel(WPARAM wParam, LPARAM lParam);
    void SetHot(bool isHot);

    // Places.
    void OnFont(WPARAM font);
    int ClosedHeight() const;
    RECT FieldRect() const;
    RECT ButtonRect() const;
    void Arrange();

    void PaintField(HDC context, RECT field);
    void PaintOwn(HDC context, const RECT& field, int index);

    HWND edit_ = nullptr;
    HWND list_ = nullptr;
    int fieldHeight_ = 1;
    int droppedHeight_ = 0;  ///< with the field, as the program gave it
    int droppedWidth_ = 0;
    int mostRows_ = 30;
    int selectionBefore_ = -1;  ///< when the list opened
    CString textBefore_;        ///< of the edit, which need not be an item
    bool isDropped_ = false;
    bool isHot_ = false;
    bool isKeying_ = false;       ///< the list changes by keys, and stays open
    bool isSettingText_ = false;  ///< the combo box changes the edit's text itself, which is no typing
    CString prompt_;
    WheelSteps wheel_;
};

}  // namespace controls
