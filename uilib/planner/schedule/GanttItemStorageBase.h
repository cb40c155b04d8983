#pragma once

#include "platform/base/objects/Array.h"
#include "platform/base/objects/List.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/planner/schedule/GanttItem.h"

/// To a storage's owner. lParam: `ZAVU_GANTT_STORAGE_UPDATE*`, good during the call.
inline const UINT ROVA_NM_GANTT_STORAGECHANGED = ::RegisterWindowMessage(u"ROVA_NM_GANTT_STORAGECHANGED");
/// For storages of a program to send.
inline const UINT ROVA_NM_GANTT_LINKADDED = ::RegisterWindowMessage(u"ROVA_NM_GANTT_LINKADDED");
inline const UINT ROVA_NM_GANTT_LINKREMOVED = ::RegisterWindowMessage(u"ROVA_NM_GANTT_LINKREMOVED");

struct ZAVU_GANTT_STORAGE_UPDATE {
    enum Action : UINT { kAboutToRemove = 2, kRemoved, kChanged };
    /// The flags after loading.
    static constexpr DWORD kEverything = ~DWORD{};

    Action action;
    int firstIndex;
    int lastIndex;
    CZavuGanttItem* item;  ///< null for a range
    DWORD flags;
    DWORD reserved;
};

/// The tasks of a schedule in their order, and the links between them. This class holds none: a program derives one
/// that owns both, and gets archives, removal, lookup and notices from here.
class CZavuGanttItemStorageBase : public CObject {
    DECLARE_SERIAL(CZavuGanttItemStorageBase)

public:
    using Connections = CArray<CZavuGanttConnection*, CZavuGanttConnection*>;

    CZavuGanttItemStorageBase() = default;

    /// It gets the notices, and belongs to the thread that changes the storage.
    void SetOwner(CWnd* owner) { m_pOwner = owner; }
    CWnd* GetOwner() const { return m_pOwner; }

    // ---- for a derived storage: its tasks ----

    virtual POSITION GetFirstItemPosition() const { return nullptr; }
    virtual POSITION GetItemPosition(const CZavuGanttItem*) const { return nullptr; }
    virtual CZavuGanttItem* GetNextItem(POSITION&) const { return nullptr; }
    virtual CZavuGanttItem* GetPrevItem(POSITION&) const { return nullptr; }
    virtual BOOL Contains(const CZavuGanttItem*) const { return FALSE; }
    virtual int IndexOf(const CZavuGanttItem*) const { return -1; }
    virtual CZavuGanttItem* GetItem(int) const { return nullptr; }
    virtual int GetCount() const { return 0; }
    /// Appends it and takes it over.
    virtual void AddItem(CZavuGanttItem*) {}
    virtual void InsertItem(int, CZavuGanttItem*) {}
    virtual void SwapItems(int, int) {}
    /// These two take a task out without deleting it.
    virtual void DetachItem(CZavuGanttItem*) {}
    virtual void RemoveItemAt(int) {}
    /// Takes all out.
    virtual void DetachAllItems() {}

    // ---- for a derived storage: its links, which stay its own ----

    virtual void GetOutgoingConnections(const CZavuGanttItem*, Connections& links) const { links.RemoveAll(); }
    virtual void GetIncomingConnections(const CZavuGanttItem*, Connections& links) const { links.RemoveAll(); }
    virtual void GetConnections(Connections& links) const { links.RemoveAll(); }
    /// Answers how many there were.
    virtual int RemoveItemConnections(CZavuGanttItem*) { return 0; }
    /// From the first task to the second, of a type.
    virtual CZavuGanttConnection* AddConnection(CZavuGanttItem*, CZavuGanttItem*, int) { return nullptr; }
    virtual CZavuGanttConnection* FindConnection(const CZavuGanttItem*, const CZavuGanttItem*) const { return nullptr; }
    virtual BOOL RemoveConnection(const CZavuGanttItem*, const CZavuGanttItem*) { return FALSE; }

    // ---- what all storages share ----

    virtual CZavuGanttItem* GetItemByID(DWORD id) const;
    virtual void NotifyItemChanged(CZavuGanttItem* item, DWORD flags);
    virtual void NotifyAllItemsChanged(DWORD flags);
    /// Deletes them with their links, after the notices. A range that is not within the tasks changes nothing.
    void RemoveItems(int first, int last);
    void RemoveAllItems() { RemoveItems(0, GetCount() - 1); }
    /// Loading replaces all tasks; links to none, or from a task to itself, are dropped.
    void Serialize(CArchive& archive) override;

private:
    void Notify(ZAVU_GANTT_STORAGE_UPDATE::Action action, int first, int last, CZavuGanttItem* item, DWORD flags) const;
    void Store(CArchive& archive) const;
    void Load(CArchive& archive);

    CZavuWeakPtr<CWnd> m_pOwner;
};
