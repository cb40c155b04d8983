#pragma once

#include <vector>

#include "platform/controls/common/AccessibleItems.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/views/HeaderMessages.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "SysHeader32": the titles above the columns of a list. They can be clicked, and pulled to other widths.
class Header : public Control, public AccessibleItems {
public:
    explicit Header(HWND window) : Control(window) {}

    AccessibleItems* Items() override { return this; }
    int ItemCount() const override { return Count(); }
    AccessibleItem DescribeItem(int item) override;
    void FocusItem(int) override {}
    void ActOnItem(int item) override;

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    struct Item {
        int width = 0;
        int format = 0;
        int image = 0;
        HBITMAP bitmap = nullptr;
        LPARAM data = 0;
        CString text;
    };

    int Count() const { return static_cast<int>(items_.size()); }
    bool IsValid(int index) const { return index >= 0 && index < Count(); }

    static void Store(const HDITEM& from, Item& item);
    static void Load(const Item& item, HDITEM& to);
    int Insert(int index, const HDITEM& from);
    bool Set(int index, const HDITEM& from);
    void Layout(const HDLAYOUT& layout) const;
    int Height() const;

    RECT ItemRect(int index) const;
    void HitTest(HDHITTESTINFO& hit) const;
    bool Tell(int code, int index, HDITEM* item = nullptr) const;

    void OnMouseDown(POINT point);
    void OnMouseMove(POINT point);
    void OnMouseUp(POINT point);
    void SetHot(int index);

    void PaintItem(HDC context, int index, const RECT& rect);
    /// Takes its place away from the text.
    void PaintPicture(HDC context, const Item& item, RECT& area) const;

    std::vector<Item> items_;
    int scrolled_ = 0;  ///< how much of them is out of sight on the left
    HIMAGELIST images_ = nullptr;
    int hot_ = -1;
    int pressed_ = -1;
    MousePress<int> press_;
    int pulled_ = -1;  ///< the item whose right edge the mouse pulls; -1: none
    /// Where the pointer would make the pulled item's width 0. A list that is scrolled to its end moves its columns
    /// when one shrinks.
    int pullStart_ = 0;
};

}  // namespace controls
