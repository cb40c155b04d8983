#include "platform/controls/views/ListRows.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace controls {

// ---- texts ----

RowTexts::Span RowTexts::Find(int column) const {
    if (column < lastColumn_) {
        lastColumn_ = 0;
        lastStart_ = 0;
    }
    for (; lastColumn_ < column; ++lastColumn_) {
        const std::size_t end = all_.find(u'\0', lastStart_);
        if (end == all_.npos) {
            return {all_.size(), static_cast<std::size_t>(column - lastColumn_), false};
        }
        lastStart_ = static_cast<std::uint32_t>(end + 1);
    }
    const std::size_t start = lastStart_;
    const std::size_t end = std::min(all_.find(u'\0', start), all_.size());
    return {start, end - start, true};
}

std::u16string_view RowTexts::Get(int column) const {
    const Span span = Find(column);
    return span.exists ? std::u16string_view(all_).substr(span.start, span.length) : std::u16string_view();
}

void RowTexts::Set(int column, std::u16string_view text) {
    const Span span = Find(column);
    if (span.exists) {
        all_.replace(span.start, span.length, text);
        return;
    }
    // The row ends before this column: `length` separators are missing.
    if (!text.empty()) {
        all_.append(span.length, u'\0').append(text);
    }
}

void RowTexts::InsertColumn(int column) {
    const Span span = Find(column);
    if (span.exists) {
        all_.insert(span.start, 1, u'\0');
    }
}

void RowTexts::DeleteColumn(int column) {
    const Span span = Find(column);
    if (!span.exists) {
        return;
    }
    const bool isLast = span.start + span.length == all_.size();
    const std::size_t start = isLast && span.start > 0 ? span.start - 1 : span.start;
    all_.erase(start, span.length + 1);
    lastColumn_ = 0;
    lastStart_ = 0;
}

// ---- rows ----

void ListRows::Reserve(int count) {
    rows_.Reserve(static_cast<std::size_t>(std::max(0, count)));
    states_.Reserve(static_cast<std::size_t>(std::max(0, count)));
}

void ListRows::SetCount(int count) {
    states_.Resize(static_cast<std::size_t>(std::max(0, count)));
    selectedCount_ = 0;
    for (int index = 0; index < Count(); ++index) {
        selectedCount_ += (State(index) & LVIS_SELECTED) != 0;
    }
    focused_ = focused_ < Count() ? focused_ : -1;
}

void ListRows::Insert(int index, std::unique_ptr<Row> row, UINT state) {
    rows_.Insert(static_cast<std::size_t>(index), std::move(row));
    states_.Insert(static_cast<std::size_t>(index), 0);
    focused_ += focused_ >= index;
    SetState(index, state);
}

void ListRows::Erase(int index) {
    SetState(index, 0);
    followed_ = &(*this)[index] == followed_ ? nullptr : followed_;
    rows_.Erase(static_cast<std::size_t>(index));
    states_.Erase(static_cast<std::size_t>(index));
    focused_ -= focused_ > index;
}

void ListRows::Clear() {
    rows_ = {};
    states_ = {};
    selectedCount_ = 0;
    focused_ = -1;
    followed_ = nullptr;
}

void ListRows::InsertColumn(int column) {
    for (std::size_t row = 0; row < rows_.Size(); ++row) {
        rows_[row]->texts.InsertColumn(column);
    }
}

void ListRows::DeleteColumn(int column) {
    for (std::size_t row = 0; row < rows_.Size(); ++row) {
        rows_[row]->texts.DeleteColumn(column);
    }
}

void ListRows::SetState(int index, UINT state) {
    std::uint16_t& kept = states_[static_cast<std::size_t>(index)];
    selectedCount_ += static_cast<int>((state & LVIS_SELECTED) != 0) - static_cast<int>((kept & LVIS_SELECTED) != 0);
    kept = static_cast<std::uint16_t>(state);
    if (state & LVIS_FOCUSED) {
        if (IsValid(focused_) && focused_ != index) {
            states_[static_cast<std::size_t>(focused_)] &= static_cast<std::uint16_t>(~LVIS_FOCUSED);
        }
        focused_ = index;
    } else if (focused_ == index) {
        focused_ = -1;
    }
}

int ListRows::FindState(int start, int step, UINT states) const {
    if ((states & LVIS_SELECTED) && selectedCount_ == 0) {
        return -1;  // which a key in a long list would find out row by row
    }
    for (int index = start; IsValid(index); index += step) {
        if ((State(index) & states) == states) {
            return index;
        }
    }
    return -1;
}

int ListRows::EndFollowing() {
    const Row* const row = std::exchange(followed_, nullptr);
    int index = row ? Count() - 1 : -1;
    while (index >= 0 && &(*this)[index] != row) {
        --index;
    }
    return index;
}

void ListRows::Sort(const std::function<bool(int, int)>& isBefore) {
    std::vector<int> order(states_.Size());
    std::iota(order.begin(), order.end(), 0);
    std::vector<int> merged(order.size());
    // std::sort runs out of its range where a comparison contradicts itself, as programs' ones may.
    for (std::size_t width = 1; width < order.size(); width *= 2) {
        for (std::size_t start = 0; start < order.size(); start += 2 * width) {
            const auto at = [&](std::size_t place) {
                return order.begin() + static_cast<std::ptrdiff_t>(std::min(place, order.size()));
            };
            std::merge(at(start), at(start + width), at(start + width), at(start + 2 * width),
                       merged.begin() + static_cast<std::ptrdiff_t>(start), isBefore);
        }
        order.swap(merged);
    }
    std::vector<std::unique_ptr<Row>> rows;
    std::vector<std::uint16_t> states;
    rows.reserve(order.size());
    states.reserve(order.size());
    int focused = -1;
    for (const int from : order) {
        focused = from == focused_ ? static_cast<int>(states.size()) : focused;
        rows.push_back(std::move(rows_[static_cast<std::size_t>(from)]));
        states.push_back(states_[static_cast<std::size_t>(from)]);
    }
    rows_ = SpareArray(std::move(rows));
    states_ = SpareArray(std::move(states));
    focused_ = focused;
}

}  // namespace controls
