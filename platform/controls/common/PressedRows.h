#pragma once

#include <optional>
#include <vector>

#include "platform/controls/common/AccessibleItems.h"
#include "platform/windows/input/VirtualKeys.h"

/// Asked of a list box: `controls::FollowPress`, and without a point `HasPressMoved`.
inline constexpr UINT WM_FOLLOWPRESS = 0x037A;

namespace controls {

/// For whoever handles a press in a list box before the list does: gives that the keyboard, and answers where the
/// pressed row is now, since what ends by this may move the rows. Where it has gone, the point lies beside all. None:
/// the press is over.
std::optional<POINT> FollowPress(HWND listBox, POINT point);
/// Another row than the pressed one is under the mouse now. A second click is for neither.
bool HasPressMoved(HWND listBox);

/// Rows that can be pressed. Whoever loses the keyboard by that may store a text, and the parent sorts the rows then,
/// or fills the list anew. The press is for the row that the user has seen.
class PressedRows : public AccessibleItems {
protected:
    using Texts = std::vector<CString>;
    struct Row {
        Texts texts;
        LPARAM mark = 0;  ///< what the program has noted with it, or its handle; 0: neither
        bool operator==(const Row&) const = default;
    };
    /// -1: none.
    virtual int RowUnder(POINT point) = 0;
    virtual Row ReadRow(int row) = 0;
    virtual void ShowRow(int row) = 0;
    /// A row is looked for as far as this from where it was.
    virtual int Reach() const { return ItemCount(); }

    /// On WM_MOUSEACTIVATE: by this, the keyboard may already go from where it was.
    void NotePress(HWND window, HWND taker);
    /// The same for the list itself; false: the press is over. `isOnWay`: the list will ask again.
    bool FollowPress(HWND window, HWND taker, POINT& point, int button = VK_LBUTTON, bool isOnWay = false);

    bool hasMoved_ = false;  ///< another row than the pressed one is under the mouse: nothing is dragged

    ~PressedRows() = default;

private:
    struct Seen {
        POINT point;
        int row;
        int count;
        int first;  ///< of `rows`, which are those around it
        std::vector<Row> rows;
    };
    void Note(HWND taker, POINT point);
    int FindAgain(const Seen& seen);

    std::optional<Seen> seen_;
};

}  // namespace controls
