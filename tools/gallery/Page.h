#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/app/core/Wnd.h"

namespace gallery {

/// Where the controls of one page stand: in rows, from left to right. All sizes are those at 100 %.
class Page : public CWnd {
public:
    static constexpr CSize kSize{820, 660};

    /// The windows go before what their handlers use.
    ~Page() override { DestroyWindow(); }

    BOOL Create(CWnd* parent, const CRect& place, UINT id);

    /// A title over the rows that follow.
    void Heading(LPCTSTR text);
    void NextRow();
    /// Room that stays free in the row.
    void Skip(int width) { column_ += width + kGap; }
    /// A text as high as a line of edits, so that it stands well before one.
    void Label(LPCTSTR text, int width);
    /// The control gets the next number from `kFirstId` on.
    template <class Control>
    Control& Add(LPCTSTR text, int width, int height, DWORD style = WS_TABSTOP) {
        auto made = std::make_unique<Control>();
        Control& control = *made;
        const CRect place = Place(width, height);
        style |= WS_CHILD | WS_VISIBLE;
        if constexpr (requires { control.Create(text, style, place, this, nextId_); }) {
            control.Create(text, style, place, this, nextId_);
        } else {
            control.Create(style, place, this, nextId_);
            if (text) {
                control.SetWindowText(text);
            }
        }
        Keep(std::move(made));
        return control;
    }
    /// For a control that is made in a way of its own: by `create(control, place, id)`.
    template <class Control, class Maker>
    Control& AddMadeBy(int width, int height, Maker create) {
        auto made = std::make_unique<Control>();
        Control& control = *made;
        create(control, Place(width, height), nextId_);
        Keep(std::move(made));
        return control;
    }
    /// What a click on the control does.
    void OnClick(const CWnd& control, std::function<void()> action);
    /// Anything else that must live as long as the page.
    template <class Object, class... Arguments>
    Object& Own(Arguments&&... arguments) {
        const auto object = std::make_shared<Object>(std::forward<Arguments>(arguments)...);
        belongings_.push_back(object);
        return *object;
    }

    static int Scaled(int size);
    static constexpr UINT kFirstId = 1000;

protected:
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;

private:
    static constexpr int kMargin = 16;
    static constexpr int kGap = 8;

    /// In pixels; begins a new row when this one is full.
    CRect Place(int width, int height);
    void Keep(std::unique_ptr<CWnd> control);

    std::vector<std::shared_ptr<void>> belongings_;
    std::vector<std::unique_ptr<CWnd>> controls_;  ///< gone before what they use
    std::vector<std::pair<UINT, std::function<void()>>> actions_;
    UINT nextId_ = kFirstId;
    int column_ = kMargin;
    int row_ = kMargin;
    int rowHeight_ = 0;
};

}  // namespace gallery
