/*
 * Holds elements side by side in a std::vector and puts signed, checked indexes in front of it.
 * Element access passes through `Checked`, while sizes and insert positions pass through
 * `CheckIndex`, so both refuse a bad argument with the same exception before the vector changes.
 * Operations that grow the array may move its elements, which ends earlier references, pointers
 * and iterators. `Serialize` handles the count first, then hands the whole block to
 * `SerializeElements`.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "platform/base/objects/Serialize.h"

/// An array that grows. An index outside it throws a CInvalidArgException.
template <class Type, class ArgType = const Type&>
class CArray : public CObject {
public:
    CArray() = default;
    // CObject cannot be copied or moved, so its part is made afresh and only the elements change
    // hands.
    CArray(CArray&& other) noexcept : elements_(std::move(other.elements_)) {}
    CArray& operator=(CArray&& other) noexcept {
        elements_ = std::move(other.elements_);
        return *this;
    }

    INT_PTR GetSize() const { return static_cast<INT_PTR>(elements_.size()); }
    INT_PTR GetCount() const { return GetSize(); }
    INT_PTR GetUpperBound() const { return GetSize() - 1; }
    BOOL IsEmpty() const { return elements_.empty(); }
    /// New elements are made by their default constructor, numbers are 0.
    void SetSize(INT_PTR size, INT_PTR growBy = -1) {
        static_cast<void>(growBy);
        CheckIndex(size >= 0);
        elements_.resize(static_cast<std::size_t>(size));
    }
    void FreeExtra() { elements_.shrink_to_fit(); }
    void RemoveAll() { elements_.clear(); }

    const Type& GetAt(INT_PTR index) const { return elements_[Checked(index)]; }
    Type& GetAt(INT_PTR index) { return elements_[Checked(index)]; }
    Type& ElementAt(INT_PTR index) { return elements_[Checked(index)]; }
    const Type& operator[](INT_PTR index) const { return elements_[Checked(index)]; }
    Type& operator[](INT_PTR index) { return elements_[Checked(index)]; }
    void SetAt(INT_PTR index, ArgType element) { elements_[Checked(index)] = element; }
    const Type* GetData() const { return elements_.data(); }
    Type* GetData() { return elements_.data(); }

    void SetAtGrow(INT_PTR index, ArgType element) {
        CheckIndex(index >= 0);
        Type copy = element;  // which may lie in this array
        // Never shrinks: with 3 elements, index 5 makes the size 6 and fills 3 and 4 with
        // defaults, while index 1 leaves it at 3.
        SetSize(std::max(GetSize(), index + 1));
        elements_[static_cast<std::size_t>(index)] = std::move(copy);
    }
    /// Answers the new element's index.
    INT_PTR Add(ArgType element) {
        elements_.push_back(element);
        return GetUpperBound();
    }
    /// Answers the index of the first new element.
    INT_PTR Append(const CArray& other) {
        const INT_PTR first = GetSize();
        // Taken before the loop, since `other` may be this array and would grow along with it; the
        // reserved room keeps its elements in place meanwhile.
        const std::size_t count = other.elements_.size();
        elements_.reserve(elements_.size() + count);
        for (std::size_t i = 0; i < count; ++i) {
            elements_.push_back(other.elements_[i]);
        }
        return first;
    }
    void Copy(const CArray& other) { elements_ = other.elements_; }
    /// Behind the end, the array grows up to `index` first.
    void InsertAt(INT_PTR index, ArgType element, INT_PTR count = 1) {
        CheckIndex(index >= 0 && count >= 0);
        const Type copy = element;
        SetSize(std::max(GetSize(), index));
        elements_.insert(elements_.begin() + index, static_cast<std::size_t>(count), copy);
    }
    void InsertAt(INT_PTR index, const CArray* other) {
        CheckIndex(index >= 0);
        // A vector must not insert a range of its own elements, and `other` may be this array.
        const std::vector<Type> copy = other->elements_;
        SetSize(std::max(GetSize(), index));
        elements_.insert(elements_.begin() + index, copy.begin(), copy.end());
    }
    void RemoveAt(INT_PTR index, INT_PTR count = 1) {
        // Subtracting avoids the overflow that `index + count` could have. Of 5 elements, index 3
        // allows a count up to 2, index 5 only 0.
        CheckIndex(index >= 0 && count >= 0 && index <= GetSize() && count <= GetSize() - index);
        elements_.erase(elements_.begin() + index, elements_.begin() + index + count);
    }

    auto begin() { return elements_.begin(); }
    auto end() { return elements_.end(); }
    auto begin() const { return elements_.begin(); }
    auto end() const { return elements_.end(); }

    void Serialize(CArchive& archive) override {
        if (archive.IsStoring()) {
            archive.WriteCount(elements_.size());
        } else {
            // Emptied first so that each element is made anew and none keeps an old value.
            RemoveAll();
            SetSize(static_cast<INT_PTR>(archive.ReadCount()));
        }
        SerializeElements<Type>(archive, elements_.data(), GetSize());
    }

private:
    static void CheckIndex(bool isValid) {
        if (!isValid) {
            throw CInvalidArgException();
        }
    }
    std::size_t Checked(INT_PTR index) const {
        // A negative index turns into a huge unsigned number, so one comparison guards both ends.
        CheckIndex(static_cast<std::size_t>(index) < elements_.size());
        return static_cast<std::size_t>(index);
    }

    std::vector<Type> elements_;
};

using CStringArray = CArray<CString>;
using CUIntArray = CArray<UINT, UINT>;
