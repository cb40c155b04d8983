#pragma once

#include <iterator>
#include <memory>
#include <utility>

#include "platform/base/objects/Serialize.h"

/// A place in a list or a map; null is before the first and behind the last. It stays valid until its own element is
/// removed, whatever happens to the others.
DECLARE_HANDLE(POSITION);

/// A doubly linked list.
template <class Type, class ArgType = const Type&>
class CList : public CObject {
    struct Node;

public:
    /// The block size is taken and not needed.
    explicit CList(INT_PTR blockSize = 10) { static_cast<void>(blockSize); }
    ~CList() override { RemoveAll(); }

    INT_PTR GetCount() const { return count_; }
    INT_PTR GetSize() const { return count_; }
    BOOL IsEmpty() const { return count_ == 0; }

    // An empty list has no head or tail: asking for them throws a CInvalidArgException, as a null place does.
    Type& GetHead() { return GetAt(GetHeadPosition()); }
    const Type& GetHead() const { return GetAt(GetHeadPosition()); }
    Type& GetTail() { return GetAt(GetTailPosition()); }
    const Type& GetTail() const { return GetAt(GetTailPosition()); }

    POSITION GetHeadPosition() const { return ToPosition(head_); }
    POSITION GetTailPosition() const { return ToPosition(tail_); }
    /// The element at the place, which then moves on.
    Type& GetNext(POSITION& position) { return Step(position, &Node::next); }
    const Type& GetNext(POSITION& position) const { return Step(position, &Node::next); }
    Type& GetPrev(POSITION& position) { return Step(position, &Node::previous); }
    const Type& GetPrev(POSITION& position) const { return Step(position, &Node::previous); }
    Type& GetAt(POSITION position) { return ToNode(position)->value; }
    const Type& GetAt(POSITION position) const { return ToNode(position)->value; }
    void SetAt(POSITION position, ArgType value) { ToNode(position)->value = value; }

    POSITION AddHead(ArgType value) { return Link(value, head_); }
    POSITION AddTail(ArgType value) { return Link(value, nullptr); }
    void AddHead(const CList* other) {
        Node* const oldHead = head_;
        INT_PTR count = other->count_;  // which may be this list
        for (const Node* node = other->head_; count > 0; node = node->next, --count) {
            Link(node->value, oldHead);
        }
    }
    void AddTail(const CList* other) {
        INT_PTR count = other->count_;
        for (const Node* node = other->head_; count > 0; node = node->next, --count) {
            Link(node->value, nullptr);
        }
    }
    POSITION InsertBefore(POSITION position, ArgType value) { return Link(value, position ? ToNode(position) : head_); }
    POSITION InsertAfter(POSITION position, ArgType value) {
        return Link(value, position ? ToNode(position)->next : nullptr);
    }

    Type RemoveHead() { return Unlink(ToNode(GetHeadPosition())); }
    Type RemoveTail() { return Unlink(ToNode(GetTailPosition())); }
    void RemoveAt(POSITION position) { Unlink(ToNode(position)); }
    void RemoveAll() {
        while (head_) {
            Unlink(head_);
        }
    }

    /// From the place behind `after` on.
    POSITION Find(ArgType value, POSITION after = nullptr) const {
        Node* node = after ? ToNode(after)->next : head_;
        while (node && !(node->value == value)) {
            node = node->next;
        }
        return ToPosition(node);
    }
    POSITION FindIndex(INT_PTR index) const {
        if (index < 0 || index >= count_) {
            return nullptr;
        }
        Node* node = head_;
        while (index-- > 0) {
            node = node->next;
        }
        return ToPosition(node);
    }

    void Serialize(CArchive& archive) override {
        if (archive.IsStoring()) {
            archive.WriteCount(static_cast<DWORD_PTR>(count_));
            for (Node* node = head_; node; node = node->next) {
                SerializeElements<Type>(archive, &node->value, 1);
            }
            return;
        }
        // What was there stays: a list reads behind its last element.
        for (DWORD_PTR count = archive.ReadCount(); count > 0; --count) {
            Type value{};
            SerializeElements<Type>(archive, &value, 1);
            AddTail(value);
        }
    }

    /// For range-based loops. The element that the loop stands on must stay.
    template <class Value>
    class Iterator {
    public:
        using value_type = std::remove_const_t<Value>;
        using reference = Value&;
        using pointer = Value*;
        using difference_type = std::ptrdiff_t;
        using iterator_category = std::forward_iterator_tag;

        Iterator() = default;
        explicit Iterator(typename CList::Node* node) : node_(node) {}
        Value& operator*() const { return node_->value; }
        Value* operator->() const { return &node_->value; }
        Iterator& operator++() {
            node_ = node_->next;
            return *this;
        }
        Iterator operator++(int) {
            const Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator&) const = default;

    private:
        typename CList::Node* node_ = nullptr;
    };
    Iterator<Type> begin() { return Iterator<Type>(head_); }
    Iterator<Type> end() { return {}; }
    Iterator<const Type> begin() const { return Iterator<const Type>(head_); }
    Iterator<const Type> end() const { return {}; }

private:
    struct Node {
        Type value;
        Node* previous;
        Node* next;
    };

    static POSITION ToPosition(Node* node) { return reinterpret_cast<POSITION>(node); }
    static Node* ToNode(POSITION position) {
        if (!position) {
            throw CInvalidArgException();
        }
        return reinterpret_cast<Node*>(position);
    }
    static Type& Step(POSITION& position, Node* Node::*direction) {
        Node* node = ToNode(position);
        position = ToPosition(node->*direction);
        return node->value;
    }

    /// Null: behind the last one.
    POSITION Link(const Type& value, Node* next) {
        Node* previous = next ? next->previous : tail_;
        Node* node = new Node{value, previous, next};
        (previous ? previous->next : head_) = node;
        (next ? next->previous : tail_) = node;
        ++count_;
        return ToPosition(node);
    }
    Type Unlink(Node* node) {
        (node->previous ? node->previous->next : head_) = node->next;
        (node->next ? node->next->previous : tail_) = node->previous;
        --count_;
        const std::unique_ptr<Node> removed(node);
        return std::move(removed->value);
    }

    Node* head_ = nullptr;
    Node* tail_ = nullptr;
    INT_PTR count_ = 0;
};

/// Stores its objects by their classes; who reads it owns them.
using CObList = CList<CObject*, CObject*>;
using CStringList = CList<CString>;
