#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/controls/views/ListViewMessages.h"
#include "platform/controls/views/SpareArray.h"

namespace controls {

/// The texts of one row, one after the other in one piece of memory: a list may have a million cells.
class RowTexts {
public:
    /// Stands for a text that the parent is asked for.
    static constexpr std::u16string_view kAsked = u"\uFFFF";

    std::u16string_view Get(int column) const;
    void Set(int column, std::u16string_view text);
    void InsertColumn(int column);
    void DeleteColumn(int column);

private:
    struct Span {
        std::size_t start;
        std::size_t length;
        bool exists;
    };
    Span Find(int column) const;

    std::u16string all_;  ///< each text but the last is followed by a zero
    // Where `Find` was last, since rows are filled and read from left to right. What changes there or behind it leaves
    // the place as it is.
    mutable int lastColumn_ = 0;
    mutable std::uint32_t lastStart_ = 0;
};

/// What a list view knows of its rows. Where the parent keeps them, only their states are here.
class ListRows {
public:
    struct Row {
        RowTexts texts;
        LPARAM data = 0;
        int image = I_IMAGECALLBACK;
        int indent = 0;
    };

    int Count() const { return static_cast<int>(states_.Size()); }
    bool IsValid(int index) const { return index >= 0 && index < Count(); }
    Row& operator[](int index) { return *rows_[static_cast<std::size_t>(index)]; }
    const Row& operator[](int index) const { return *rows_[static_cast<std::size_t>(index)]; }

    void Reserve(int count);
    /// For rows that the parent keeps.
    void SetCount(int count);
    void Insert(int index, std::unique_ptr<Row> row, UINT state);
    void Erase(int index);
    void Clear();
    // These make or remove the place for a column's text in all rows.
    void InsertColumn(int column);
    void DeleteColumn(int column);

    UINT State(int index) const { return states_[static_cast<std::size_t>(index)]; }
    void SetState(int index, UINT state);
    int SelectedCount() const { return selectedCount_; }
    int Focused() const { return focused_; }
    /// The next row, from `start` on in steps of 1 or -1, that has all these states; -1: none.
    int FindState(int start, int step, UINT states) const;

    /// Keeps rows that compare as equal in their order, and holds out against any comparison. `compare` gets positions,
    /// which stay valid until the end.
    void Sort(const std::function<bool(int first, int second)>& isBefore);

    /// For a question to the parent, who may move, sort, remove or reload the rows before he answers.
    void Follow(int index) { followed_ = rows_[static_cast<std::size_t>(index)].get(); }
    /// Where the followed row is now; -1 when it is gone.
    int EndFollowing();

private:
    SpareArray<std::unique_ptr<Row>> rows_;
    SpareArray<std::uint16_t> states_;
    int selectedCount_ = 0;
    int focused_ = -1;
    const Row* followed_ = nullptr;
};

}  // namespace controls
