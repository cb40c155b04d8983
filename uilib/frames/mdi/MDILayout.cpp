/*
 * Moves a frame's arrangement of documents to or from an archive, with one set of functions for
 * both directions, so that the order of the fields cannot differ between them. Exchange passes
 * plain fields whichever way the archive goes; the helpers for lists do the same for elements, and
 * append them when reading. The options and flags come first and choose one of three bodies: the
 * single group of tabs, a counted list of groups, or the child windows. Ranges are tested after
 * the values have been passed, and a failed test throws.
 */
#include "uilib/frames/mdi/MDILayout.h"

#include "platform/base/Exception.h"
#include "platform/base/objects/Archive.h"
#include "uilib/docking/Places.h"
#include "uilib/tabs/TabWnd.h"

namespace {

constexpr int kFormat = 1;
constexpr int kLargestLength = 4096;

// Runs while storing too, so a layout with a value out of range throws then as well, not only when
// it is read back.
void Require(bool isSound) {
    if (!isSound) {
        throw CArchiveException(CArchiveException::badIndex);
    }
}

bool IsWithin(int value, int lowest, int highest) {
    return lowest <= value && value <= highest;
}

template <class... Fields>
void Exchange(CArchive& archive, Fields&... fields) {
    if (archive.IsStoring()) {
        (archive << ... << fields);
    } else {
        (archive >> ... >> fields);
    }
}

/// The elements are made as they are read, so that a false count ends with the bytes, and takes no memory.
template <class Element, class Each>
void ExchangeElements(CArchive& archive, std::vector<Element>& elements, int count, Each each) {
    Require(count >= 0);
    for (int index = 0; index < count; ++index) {
        each(archive.IsStoring() ? elements[index] : elements.emplace_back());
    }
}

// Reading appends behind what the vector already holds, so it has to be empty before a load.
template <class Element, class Each>
void ExchangeList(CArchive& archive, std::vector<Element>& elements, Each each) {
    int count = static_cast<int>(elements.size());
    Exchange(archive, count);
    ExchangeElements(archive, elements, count, each);
}

void ExchangeDocument(CArchive& archive, CZavuMDILayout::Content& content) {
    // The flag goes ahead of the object, so that a reader knows whether one follows.
    BOOL hasObject = content.object != nullptr;
    Exchange(archive, content.document, hasObject);
    if (hasObject && archive.IsStoring()) {
        archive.WriteObject(content.object.get());
    } else if (hasObject) {
        content.object.reset(archive.ReadUnsharedObject(nullptr));
    }
}

}  // namespace

void CZavuMDILayout::Serialize(CArchive& archive) {
    int format = kFormat;
    Exchange(archive, format);
    // Checked before more is read: fields of another format would be taken for these.
    Require(format == kFormat);
    options.Serialize(archive);
    Exchange(archive, hasTabs, hasGroups, areTabsShown, groupAlign, minGroupSize, newGroupZone);
    Require(IsWithin(options.nLocation, CZavuTabWnd::LocationBottom, CZavuTabWnd::LocationTop) &&
            IsWithin(options.nStyle, CZavuTabWnd::Style3D, CZavuTabWnd::StyleLabelOnly) &&
            IsWithin(options.nBorderSize, -1, kLargestLength) &&
            IsWithin(groupAlign, CZavuTabWnd::ResizeNone, CZavuTabWnd::ResizeBottomEdge) &&
            IsWithin(minGroupSize, 0, kLargestLength) && IsWithin(newGroupZone, 0, kLargestLength));

    const auto exchangeGroup = [&](Group& group) { SerializeGroup(archive, group); };
    if (hasTabs) {
        // No count is stored for the one group. When storing, it must already be there, as it is
        // reached by index.
        ExchangeElements(archive, groups, 1, exchangeGroup);
    } else if (hasGroups) {
        ExchangeList(archive, groups, exchangeGroup);
        // Two groups or more need a direction in which they lie; a single one may have none.
        Require(groups.size() < 2 || groupAlign != CZavuTabWnd::ResizeNone);
    } else {
        SerializeChildWindows(archive, windows);
    }
}

void CZavuMDILayout::SerializeGroup(CArchive& archive, Group& group) {
    // The count stands apart from the tabs, with two fields of the group between them, hence no
    // ExchangeList here.
    int count = static_cast<int>(group.tabs.size());
    Exchange(archive, count, group.activeTab, group.isActive);
    ExchangeElements(archive, group.tabs, count, [&](Tab& tab) {
        ExchangeDocument(archive, tab.content);
        // The group's resize mode is repeated with each tab: three tabs store it three times, and
        // the last one read stays. A group without tabs keeps the default of 0.
        Exchange(archive, tab.label, group.resizeMode, tab.color, tab.content.paneId);
    });
    Exchange(archive, group.hasAutoColors);
    ExchangeList(archive, group.autoColors, [&](COLORREF& color) { Exchange(archive, color); });
    Exchange(archive, group.hasTabsMenu, group.canDragTabs, group.borderSize, group.rect);
    Require(IsWithin(group.resizeMode, CZavuTabWnd::ResizeNone, CZavuTabWnd::ResizeBottomEdge) &&
            IsWithin(group.borderSize, -1, kLargestLength) && IsSaneRect(group.rect));
}

void CZavuMDILayout::SerializeChildWindows(CArchive& archive, std::vector<Window>& windows) {
    ExchangeList(archive, windows, [&](Window& window) {
        WINDOWPLACEMENT& place = window.placement;
        ExchangeDocument(archive, window.content);
        Exchange(archive, place.flags, place.length, place.ptMaxPosition, place.ptMinPosition, place.rcNormalPosition,
                 place.showCmd, window.isActive, window.content.paneId);
        // Only normal, minimized and maximized pass, which are 1 to 3; a hidden window, 0, is
        // refused.
        Require(IsSaneRect(place.rcNormalPosition) &&
                IsWithin(static_cast<int>(place.showCmd), SW_SHOWNORMAL, SW_SHOWMAXIMIZED));
    });
}
