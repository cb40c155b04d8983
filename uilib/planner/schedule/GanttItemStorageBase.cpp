/*
 * Builds removal, lookup, notices and archiving on the virtual calls that a derived storage
 * answers. An archive holds the tasks in the order of iteration and then the links as pairs of
 * indexes, so iteration, `IndexOf` and `GetItem` must agree on one order. Loading first empties
 * the storage by way of `RemoveItems`, then adds the tasks, and only then the links, which need
 * both their tasks in place.
 */
#include "uilib/planner/schedule/GanttItemStorageBase.h"

#include <typeinfo>
#include <vector>

#include "uilib/planner/model/ReadOwned.h"

using Update = ZAVU_GANTT_STORAGE_UPDATE;

IMPLEMENT_SERIAL(CZavuGanttItemStorageBase, CObject, 1)

CZavuGanttItem* CZavuGanttItemStorageBase::GetItemByID(DWORD id) const {
    // Looks through the tasks in order, so of two with the same ID the first is found.
    for (POSITION position = GetFirstItemPosition(); position;) {
        if (CZavuGanttItem* const item = GetNextItem(position); item && item->m_dwID == id) {
            return item;
        }
    }
    return nullptr;
}

void CZavuGanttItemStorageBase::Notify(Update::Action action, int first, int last, CZavuGanttItem* item,
                                       DWORD flags) const {
    if (m_pOwner) {
        // The update lives on the stack. The call waits only for a window of the same thread; for
        // another thread's window it returns at once and would leave a dangling pointer.
        Update update{action, first, last, item, flags, 0};
        ::SendNotifyMessage(m_pOwner->m_hWnd, ROVA_NM_GANTT_STORAGECHANGED, 0, reinterpret_cast<LPARAM>(&update));
    }
}

void CZavuGanttItemStorageBase::NotifyItemChanged(CZavuGanttItem* item, DWORD flags) {
    const int index = IndexOf(item);
    Notify(Update::kChanged, index, index, item, flags);
}

void CZavuGanttItemStorageBase::NotifyAllItemsChanged(DWORD flags) {
    if (GetCount() > 0) {
        Notify(Update::kChanged, 0, GetCount() - 1, nullptr, flags);
    }
}

void CZavuGanttItemStorageBase::RemoveItems(int first, int last) {
    // An empty storage ends here too, as `RemoveAllItems` then asks for 0 to -1.
    if (first < 0 || first > last || last >= GetCount()) {
        return;
    }
    CZavuGanttItem* const single = first == last ? GetItem(first) : nullptr;
    Notify(Update::kAboutToRemove, first, last, single, 0);
    std::vector<std::unique_ptr<CZavuGanttItem>> removed;
    int links = 0;
    // Going from the last to the first keeps the indexes still to come valid. The tasks are
    // deleted only after the second notice, which may still point to one.
    for (int index = last; index >= first; --index) {
        CZavuGanttItem* const item = GetItem(index);
        links += RemoveItemConnections(item);
        single ? DetachItem(item) : RemoveItemAt(index);
        removed.emplace_back(item);
    }
    Notify(Update::kRemoved, first, last, single, 0);
    removed.clear();
    if (links > 0) {
        NotifyAllItemsChanged(0);
    }
}

void CZavuGanttItemStorageBase::Serialize(CArchive& archive) {
    archive.IsStoring() ? Store(archive) : Load(archive);
}

void CZavuGanttItemStorageBase::Store(CArchive& archive) const {
    std::vector<const CZavuGanttItem*> items;
    for (POSITION position = GetFirstItemPosition(); position && std::ssize(items) < GetCount();) {
        items.push_back(GetNextItem(position));
    }
    archive << static_cast<int>(items.size());
    for (const CZavuGanttItem* const item : items) {
        archive.WriteObject(item);
    }
    Connections links;
    GetConnections(links);
    archive << static_cast<int>(links.GetSize());
    for (const CZavuGanttConnection* const link : links) {
        archive << IndexOf(link->m_pSourceItem) << IndexOf(link->m_pDestItem) << link->m_nLinkType << DWORD{0};
    }
}

void CZavuGanttItemStorageBase::Load(CArchive& archive) {
    RemoveAllItems();
    int count = 0;
    for (archive >> count; count > 0; --count) {
        std::unique_ptr<CZavuGanttItem> item = ReadOwned<CZavuGanttItem>(archive);
        // This class by itself keeps nothing.
        if (item && typeid(*this) != typeid(CZavuGanttItemStorageBase)) {
            item->m_pStorage = this;
            AddItem(item.release());
        }
    }
    for (archive >> count; count > 0; --count) {
        int source = 0;
        int destination = 0;
        int type = 0;
        DWORD reserved = 0;
        archive >> source >> destination >> type >> reserved;
        // With three tasks, a link from 0 to 3 is dropped, because 3 is not below the count.
        if (source != destination && std::min(source, destination) >= 0 && std::max(source, destination) < GetCount()) {
            AddConnection(GetItem(source), GetItem(destination), type);
        }
    }
    NotifyAllItemsChanged(Update::kEverything);
}
