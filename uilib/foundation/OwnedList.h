#pragma once

#include <algorithm>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

/// Objects that belong to the list. Whatever goes out of it is gone from it before it ends: an object that ends may
/// close its popup or tell somebody, and those may look through the list.
template <class Object>
class CZavuOwnedList : private std::vector<std::unique_ptr<Object>> {
    using Base = std::vector<std::unique_ptr<Object>>;

public:
    using typename Base::const_iterator;
    using typename Base::const_reference;
    using typename Base::difference_type;
    using typename Base::iterator;
    using typename Base::reference;
    using typename Base::size_type;
    using typename Base::value_type;

    CZavuOwnedList() = default;
    CZavuOwnedList(CZavuOwnedList&&) = default;
    CZavuOwnedList& operator=(CZavuOwnedList&& other) {
        const Base gone = std::exchange(static_cast<Base&>(*this), std::move(static_cast<Base&>(other)));
        return *this;
    }
    ~CZavuOwnedList() { clear(); }

    using Base::back;
    using Base::begin;
    using Base::cbegin;
    using Base::cend;
    using Base::emplace_back;
    using Base::empty;
    using Base::end;
    using Base::front;
    using Base::insert;
    using Base::operator[];
    using Base::push_back;
    using Base::rbegin;
    using Base::rend;
    using Base::reserve;
    using Base::size;

    void clear() { erase(begin(), end()); }
    void erase(const_iterator place) { erase(place, std::next(place)); }
    void erase(const_iterator first, const_iterator last) {
        const auto place = begin() + (first - cbegin());
        const auto placeAfter = begin() + (last - cbegin());
        const Base gone(std::make_move_iterator(place), std::make_move_iterator(placeAfter));
        Base::erase(first, last);
    }
    template <class Predicate>
    friend void erase_if(CZavuOwnedList& list, Predicate predicate) {
        const auto gone = std::stable_partition(list.begin(), list.end(), std::not_fn(predicate));
        list.erase(gone, list.end());
    }
};

/// What is in a list now, for a loop that tells others something. It goes on safely while they change the list: what
/// they remove stays in memory until the loop has ended.
template <class Object>
class PointersTo {
public:
    explicit PointersTo(const CZavuOwnedList<Object>& list) {
        m_pointers.reserve(list.size());
        for (const auto& object : list) {
            m_pointers.push_back(object.get());
        }
    }

    auto begin() const { return m_pointers.begin(); }
    auto end() const { return m_pointers.end(); }

private:
    std::vector<Object*> m_pointers;
};
