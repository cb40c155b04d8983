#include <list>

#include "tests/uilib/planner/Planner.h"
#include "uilib/planner/schedule/GanttItemStorageBase.h"

namespace {

/// The least that a program has to supply.
class Schedule : public CZavuGanttItemStorageBase {
public:
    ~Schedule() override { RemoveAllItems(); }

    POSITION GetFirstItemPosition() const override { return items.GetHeadPosition(); }
    CZavuGanttItem* GetNextItem(POSITION& position) const override { return items.GetNext(position); }
    int IndexOf(const CZavuGanttItem* item) const override {
        return static_cast<int>(std::distance(items.begin(), std::ranges::find(items, item)));
    }
    CZavuGanttItem* GetItem(int index) const override { return items.GetAt(items.FindIndex(index)); }
    int GetCount() const override { return static_cast<int>(items.GetCount()); }
    void AddItem(CZavuGanttItem* item) override { items.AddTail(item); }
    void DetachItem(CZavuGanttItem* item) override { RemoveItemAt(IndexOf(item)); }
    void RemoveItemAt(int index) override { items.RemoveAt(items.FindIndex(index)); }
    void GetConnections(Connections& all) const override {
        std::ranges::for_each(links, [&](CZavuGanttConnection& link) { all.Add(&link); });
    }
    int RemoveItemConnections(CZavuGanttItem* item) override {
        return static_cast<int>(
            links.remove_if([&](auto& link) { return link.m_pSourceItem == item || link.m_pDestItem == item; }));
    }
    CZavuGanttConnection* AddConnection(CZavuGanttItem* source, CZavuGanttItem* destination, int type) override {
        CZavuGanttConnection& link = links.emplace_back();
        std::tie(link.m_pSourceItem, link.m_pDestItem, link.m_nLinkType) = std::tuple(source, destination, type);
        return &link;
    }

    CList<CZavuGanttItem*, CZavuGanttItem*> items;
    mutable std::list<CZavuGanttConnection> links;
};

TEST(GanttStorage, LoadsTasksWithTheirSoundLinksAndTellsOfRemovals) {
    Schedule written;
    for (DWORD id = 10; id < 13; ++id) {
        written.AddItem(new CZavuGanttItem);
        written.items.GetTail()->m_dwID = id;
    }
    written.GetItem(1)->m_strName = u"Build";
    written.AddConnection(written.GetItem(0), written.GetItem(1), 3);
    written.AddConnection(written.GetItem(2), written.GetItem(2), 1);
    CMemFile file;
    CArchive storing(&file, CArchive::store);
    written.Serialize(storing);
    storing.Close();

    using Update = ZAVU_GANTT_STORAGE_UPDATE;
    std::vector<std::tuple<UINT, int, int>> notices;
    Owner owner;
    owner.answers[ROVA_NM_GANTT_STORAGECHANGED] = [&](void* sent) {
        const Update& update = *static_cast<Update*>(sent);
        notices.emplace_back(update.action, update.firstIndex, update.lastIndex);
        return 0;
    };
    Schedule read;
    read.SetOwner(&owner);
    file.SeekToBegin();
    CArchive loading(&file, CArchive::load);
    read.Serialize(loading);
    ASSERT_EQ(read.links.size(), 1u);
    EXPECT_EQ(read.links.front().m_pDestItem, read.GetItemByID(11));
    EXPECT_EQ(read.GetItemByID(11)->m_strName, u"Build");

    read.GetItemByID(12)->NotifyChanged();
    read.RemoveItems(2, 3);
    read.RemoveItems(1, 1);
    EXPECT_TRUE(read.links.empty());
    EXPECT_EQ(notices, (decltype(notices){{Update::kChanged, 0, 2},
                                          {Update::kChanged, 2, 2},
                                          {Update::kAboutToRemove, 1, 1},
                                          {Update::kRemoved, 1, 1},
                                          {Update::kChanged, 0, 1}}));
}

TEST(GanttStorage, WithoutAProgramsOwnItKeepsNothing) {
    Schedule written;
    for (int item = 0; item < 2; ++item) {
        written.AddItem(new CZavuGanttItem);
    }
    written.AddConnection(written.GetItem(0), written.GetItem(1), 1);
    CMemFile file;
    CArchive storing(&file, CArchive::store);
    written.Serialize(storing);
    storing.Close();

    CZavuGanttItemStorageBase none;
    file.SeekToBegin();
    CArchive loading(&file, CArchive::load);
    none.Serialize(loading);
    none.RemoveAllItems();
    EXPECT_EQ(none.GetItemByID(0), nullptr);
    CMemFile empty;
    CArchive again(&empty, CArchive::store);
    none.Serialize(again);
    again.Close();
    EXPECT_EQ(ContentOf(empty), Bytes(2 * sizeof(int))) << "no tasks, no links";
}

}  // namespace
