#pragma once

#include <memory>
#include <vector>

#include "uilib/foundation/ToolBarImages.h"

class CZavuControlRenderer;

/// One skin, drawn beforehand in the sizes that were asked for, so that painting only copies it.
class CZavuBitmapCache {
public:
    /// All states of the skin in one size.
    class CBitmapCacheItem {
    public:
        virtual ~CBitmapCacheItem() = default;

        /// It stays empty when the renderer has no picture, or there is no room.
        void Cache(CSize size, const CZavuControlRenderer& renderer);
        void AddImage(HBITMAP bitmap) { m_images.AddImage(bitmap); }
        BOOL IsValid() const { return m_images.IsValid(); }

        /// In its own size, from the upper left corner on.
        void Draw(CDC* dc, CRect rect, int index = 0, BYTE alpha = 255) const;
        /// As wide as the rectangle; what lies between the margins is stretched.
        void DrawY(CDC* dc, CRect rect, int leftMargin, int rightMargin, int index = 0, BYTE alpha = 255) const;

    private:
        CZavuToolBarImages m_images;
        bool m_bMirror = false;  ///< the renderer was mirrored; the pictures here never are
    };

    /// When there are more, the oldest goes, and the indexes of the others move.
    static constexpr int kMostSizes = 16;

    virtual ~CZavuBitmapCache() = default;

    /// -1 when that size is not there.
    int FindIndex(CSize size) const;
    /// The new index. -1 when the size is there already, or no picture could be made: the caller then draws directly.
    int Cache(CSize size, const CZavuControlRenderer& renderer);
    /// In the renderer's own width.
    int CacheY(int height, const CZavuControlRenderer& renderer);
    /// Null when there is no such item.
    CBitmapCacheItem* Get(int index) const;
    void Clear() { m_entries.clear(); }

private:
    struct Entry {
        CSize size;
        std::unique_ptr<CBitmapCacheItem> item;
    };
    std::vector<Entry> m_entries;
};
