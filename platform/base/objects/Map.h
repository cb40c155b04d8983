/*
 * Finds values by key through chained buckets, while a second, doubly linked chain through the
 * same entries keeps the order of insertion. Lookup, insertion and removal hash the key once and
 * pass that number on. Walking, storing and rebuilding the buckets follow the second chain, so a
 * growing table neither reorders nor moves entries, and pointers to pairs stay valid until their
 * own pair is removed. A POSITION is the address of an entry.
 */
#pragma once

#include <algorithm>
#include <bit>
#include <functional>
#include <utility>
#include <vector>

#include "platform/base/objects/List.h"

/// What a map's keys are found by. Equal keys must give the same number; a program may specialise it for types of its
/// own.
template <class ArgKey>
std::size_t HashKey(ArgKey key) {
    using Key = std::remove_cvref_t<ArgKey>;
    // Hashes the characters, as std::hash of a pointer would see only the address. The text must
    // end in a zero and must not be null.
    if constexpr (std::is_same_v<Key, LPCWSTR>) {
        return std::hash<std::u16string_view>()(key);
    } else {
        return std::hash<Key>()(key);
    }
}

/// A hash table. Walking over it gives the pairs in the order in which their keys came; the pair last given may be
/// removed meanwhile.
template <class Key, class ArgKey, class Value, class ArgValue>
class CMap : public CObject {
public:
    struct CPair {
        const Key key;
        Value value;
    };

    /// The block size is taken and not needed.
    explicit CMap(INT_PTR blockSize = 10) { static_cast<void>(blockSize); }
    ~CMap() override { RemoveAll(); }

    INT_PTR GetCount() const { return static_cast<INT_PTR>(count_); }
    INT_PTR GetSize() const { return GetCount(); }
    BOOL IsEmpty() const { return count_ == 0; }

    /// Leaves `value` alone if the key is not there.
    BOOL Lookup(ArgKey key, Value& value) const {
        const CPair* pair = PLookup(key);
        if (pair) {
            value = pair->value;
        }
        return pair != nullptr;
    }
    // `ArgKey` is named outright, so a program's own `HashKey` must be specialised for the
    // argument type and not for `Key`.
    const CPair* PLookup(ArgKey key) const { return Find(key, HashKey<ArgKey>(key)); }
    CPair* PLookup(ArgKey key) { return Find(key, HashKey<ArgKey>(key)); }

    /// The key's value, made if need be.
    Value& operator[](ArgKey key) {
        const std::size_t hash = HashKey<ArgKey>(key);
        Entry* entry = Find(key, hash);
        return (entry ? entry : Insert(key, hash))->value;
    }
    void SetAt(ArgKey key, ArgValue value) { (*this)[key] = value; }

    BOOL RemoveKey(ArgKey key) {
        Entry* entry = Find(key, HashKey<ArgKey>(key));
        if (!entry) {
            return FALSE;
        }
        // Walks the links instead of the entries, so the head of a bucket needs no special case.
        // `Find` has just met the entry in this bucket, so the loop must reach it.
        Entry** link = &BucketOf(entry->hash);
        while (*link != entry) {
            link = &(*link)->sameBucket;
        }
        *link = entry->sameBucket;
        (entry->previous ? entry->previous->next : first_) = entry->next;
        (entry->next ? entry->next->previous : last_) = entry->previous;
        --count_;
        delete entry;
        return TRUE;
    }
    void RemoveAll() {
        std::vector<Entry*>().swap(buckets_);
        Entry* entry = std::exchange(first_, nullptr);
        last_ = nullptr;
        count_ = 0;
        while (entry) {
            // `next` is read before the entry that holds it is deleted.
            delete std::exchange(entry, entry->next);
        }
    }
    /// Room for that many keys.
    void InitHashTable(UINT size) { Rehash(size); }

    POSITION GetStartPosition() const { return ToPosition(first_); }
    void GetNextAssoc(POSITION& position, Key& key, Value& value) const {
        const CPair* pair = Take(position);
        key = pair->key;
        value = pair->value;
    }
    const CPair* PGetFirstAssoc() const { return first_; }
    CPair* PGetFirstAssoc() { return first_; }
    // The pair must come from a map: the cast takes it for the `Entry` around it.
    const CPair* PGetNextAssoc(const CPair* pair) const { return static_cast<const Entry*>(pair)->next; }
    CPair* PGetNextAssoc(const CPair* pair) { return static_cast<const Entry*>(pair)->next; }

    void Serialize(CArchive& archive) override {
        if (archive.IsStoring()) {
            archive.WriteCount(count_);
            for (Entry* entry = first_; entry; entry = entry->next) {
                SerializeElements<Key>(archive, const_cast<Key*>(&entry->key), 1);
                SerializeElements<Value>(archive, &entry->value, 1);
            }
            return;
        }
        // Pairs already in the map stay, and a key that is read again only gets the new value.
        for (DWORD_PTR count = archive.ReadCount(); count > 0; --count) {
            Key key{};
            Value value{};
            SerializeElements<Key>(archive, &key, 1);
            SerializeElements<Value>(archive, &value, 1);
            SetAt(key, value);
        }
    }

private:
    struct Entry : CPair {
        std::size_t hash;
        Entry* sameBucket;
        Entry* previous;
        Entry* next;
    };

    static POSITION ToPosition(Entry* entry) { return reinterpret_cast<POSITION>(entry); }
    static const CPair* Take(POSITION& position) {
        auto* entry = reinterpret_cast<Entry*>(position);
        if (!entry) {
            throw CInvalidArgException();
        }
        position = ToPosition(entry->next);
        return entry;
    }

    /// The high bits of the product depend on all bits of the hash, which is often a plain number or an address.
    Entry*& BucketOf(std::size_t hash) {
        // With 16 buckets, `shift_` is 60 and the top 4 bits choose: hash 1 falls into bucket 9,
        // hash 2 into bucket 3. There must be buckets before this is called.
        constexpr std::size_t kGolden = 0x9E3779B97F4A7C15;
        return buckets_[(hash * kGolden) >> shift_];
    }
    Entry* Find(ArgKey key, std::size_t hash) const {
        if (buckets_.empty()) {
            return nullptr;
        }
        Entry* entry = const_cast<CMap*>(this)->BucketOf(hash);
        while (entry && !(entry->hash == hash && entry->key == key)) {
            entry = entry->sameBucket;
        }
        return entry;
    }
    Entry* Insert(ArgKey key, std::size_t hash) {
        // Keeps at most one entry per bucket on average: the first key makes 16 buckets, the 17th
        // makes 32. This comes before `BucketOf`, whose reference would not outlive a change of
        // the buckets.
        if (count_ >= buckets_.size()) {
            Rehash(count_ + 1);
        }
        Entry*& bucket = BucketOf(hash);
        Entry* entry = new Entry{{Key(key), Value()}, hash, bucket, last_, nullptr};
        bucket = entry;
        (last_ ? last_->next : first_) = entry;
        last_ = entry;
        ++count_;
        return entry;
    }
    void Rehash(std::size_t count) {
        constexpr std::size_t kFewest = 16;
        // Counting `count_` in keeps a small request from overfilling the table: 100 entries and a
        // request for 5 give 128 buckets.
        const std::size_t size = std::bit_ceil(std::max({count, count_, kFewest}));
        buckets_.assign(size, nullptr);
        shift_ = 64 - std::countr_zero(size);
        for (Entry* entry = first_; entry; entry = entry->next) {
            // The entry becomes the head of its bucket and the former head its successor.
            entry->sameBucket = std::exchange(BucketOf(entry->hash), entry);
        }
    }

    std::vector<Entry*> buckets_;
    int shift_ = 0;
    Entry* first_ = nullptr;
    Entry* last_ = nullptr;
    std::size_t count_ = 0;
};
