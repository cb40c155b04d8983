#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

#include "uilib/foundation/LifeToken.h"

/// Windows in an order. Those that are gone drop out by themselves, and a loop runs over the list as it was when the
/// loop began, so that its body may change the list or destroy windows.
template <class Kind>
class CZavuWindowList {
    using Entries = std::vector<CZavuWeakPtr<Kind>>;

public:
    class Iterator {
    public:
        explicit Iterator(Entries entries) : m_entries(std::move(entries)) { SkipGone(); }
        Kind* operator*() const { return m_pCurrent; }
        void operator++() { SkipGone(); }
        bool operator==(std::default_sentinel_t) const { return !m_pCurrent; }

    private:
        void SkipGone() {
            m_pCurrent = nullptr;
            while (!m_pCurrent && m_next < m_entries.size()) {
                m_pCurrent = m_entries[m_next++].Get();
            }
        }

        Entries m_entries;
        std::size_t m_next = 0;
        Kind* m_pCurrent = nullptr;
    };

    Iterator begin() const { return Iterator(m_entries); }
    std::default_sentinel_t end() const { return {}; }
    CZavuWindowList Reversed() const {
        CZavuWindowList reversed;
        reversed.m_entries.assign(m_entries.rbegin(), m_entries.rend());
        return reversed;
    }

    /// The first window that passes the test, or null. The test must not change the list.
    template <class Test>
    Kind* FindIf(Test test) const {
        for (const auto& entry : m_entries) {
            if (Kind* window = entry.Get(); window && test(window)) {
                return window;
            }
        }
        return nullptr;
    }
    template <class Test>
    int CountIf(Test test) const {
        return static_cast<int>(std::ranges::count_if(m_entries, [&](Kind* window) { return window && test(window); }));
    }
    Kind* GetHead() const {
        return FindIf([](Kind*) { return true; });
    }
    int GetCount() const {
        return CountIf([](Kind*) { return true; });
    }
    bool IsEmpty() const { return !GetHead(); }
    bool Contains(const CWnd* window) const { return Find(window) != m_entries.end(); }

    void AddHead(Kind* window) { m_entries.insert(m_entries.begin(), window); }
    void AddTail(Kind* window) { m_entries.push_back(window); }
    // At the tail when the neighbour is not in the list.
    void InsertBefore(const CWnd* neighbour, Kind* window) { m_entries.insert(Find(neighbour), window); }
    void InsertAfter(const CWnd* neighbour, Kind* window) {
        const auto place = Find(neighbour);
        m_entries.insert(place == m_entries.end() ? place : place + 1, window);
    }
    /// Answers whether it was there.
    bool Remove(const CWnd* window) {
        const bool wasThere = Contains(window);
        std::erase_if(m_entries, [window](const auto& entry) { return !entry || entry.Get() == window; });
        return wasThere;
    }
    void RemoveAll() { m_entries.clear(); }

private:
    typename Entries::const_iterator Find(const CWnd* window) const {
        return std::ranges::find_if(m_entries, [window](const auto& entry) { return entry && entry.Get() == window; });
    }

    Entries m_entries;
};

class CZavuBaseControlBar;
class CZavuDockingControlBar;
using CZavuBarList = CZavuWindowList<CZavuBaseControlBar>;
using CZavuPaneList = CZavuWindowList<CZavuDockingControlBar>;
