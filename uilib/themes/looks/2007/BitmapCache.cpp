/*
 * Draws a renderer's skin once for a size into 32-bit bitmaps, one for each state, and later
 * copies them to the screen. A caller looks for the size with FindIndex, fills the gap with Cache
 * or CacheY, then takes the item from Get and paints with it. An index is a position in m_entries,
 * so one obtained earlier may mean another size after a later Cache.
 */
#include "uilib/themes/looks/2007/BitmapCache.h"

#include <algorithm>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/images/BitmapContext.h"
#include "uilib/foundation/images/ControlRenderer.h"

void CZavuBitmapCache::CBitmapCacheItem::Cache(CSize size, const CZavuControlRenderer& renderer) {
    m_images.Clear();
    if (size.cx <= 0 || size.cy <= 0) {
        return;
    }
    m_images.SetImageSize(size);
    m_bMirror = renderer.IsMirrored();
    CZavuControlRenderer plain;
    // Pictures are kept unmirrored, so a mirrored renderer is copied and the copy turned back.
    // DrawY makes up for it through m_bMirror.
    if (m_bMirror) {
        renderer.CopyTo(plain);
        plain.Mirror();
    }
    for (int index = 0; index < renderer.GetImageCount(); ++index) {
        CBitmap bitmap;
        if (!bitmap.Attach(CZavuDrawManager::CreateBitmap32(size))) {
            return;
        }
        {
            // The context has a block of its own so that it is gone before AddImage takes the
            // bitmap.
            CZavuBitmapContext context(bitmap);
            (m_bMirror ? plain : renderer).Draw(&context, CRect(CPoint(0, 0), size), index);
        }
        AddImage(bitmap);
    }
}

void CZavuBitmapCache::CBitmapCacheItem::Draw(CDC* dc, CRect rect, int index, BYTE alpha) const {
    DrawY(dc, CRect(rect.TopLeft(), m_images.GetImageSize()), 0, 0, index, alpha);
}

void CZavuBitmapCache::CBitmapCacheItem::DrawY(CDC* dc, CRect rect, int leftMargin, int rightMargin, int index,
                                               BYTE alpha) const {
    const CSize size = m_images.GetImageSize();
    // An index without a picture falls back to picture 0.
    const int image = index >= 0 && index < m_images.GetCount() ? index : 0;
    const auto draw = [&](int left, int right, int from, int to) {
        // Mirrored, the piece from 0 to 4 of a picture 20 wide is read from 16 to 20.
        const CRect source(m_bMirror ? size.cx - to : from, 0, m_bMirror ? size.cx - from : to, size.cy);
        if (from < to) {
            m_images.DrawPiece(dc, CRect(left, rect.top, right, rect.top + size.cy), image, source, alpha);
        }
    };
    // The left margin wins when both do not fit: 8 and 6 in a width of 10 become 8 and 2, which
    // leaves an empty middle that is skipped.
    leftMargin = std::clamp<int>(leftMargin, 0, size.cx);
    rightMargin = std::clamp<int>(rightMargin, 0, size.cx - leftMargin);
    draw(rect.left, rect.left + leftMargin, 0, leftMargin);
    draw(rect.right - rightMargin, rect.right, size.cx - rightMargin, size.cx);
    draw(rect.left + leftMargin, rect.right - rightMargin, leftMargin, size.cx - rightMargin);
}

int CZavuBitmapCache::FindIndex(CSize size) const {
    const auto found = std::ranges::find_if(m_entries, [size](const Entry& entry) { return entry.size == size; });
    return found == m_entries.end() ? -1 : static_cast<int>(found - m_entries.begin());
}

int CZavuBitmapCache::Cache(CSize size, const CZavuControlRenderer& renderer) {
    if (FindIndex(size) != -1) {
        return -1;
    }
    auto item = std::make_unique<CBitmapCacheItem>();
    item->Cache(size, renderer);
    if (!item->IsValid()) {
        return -1;
    }
    if (std::ssize(m_entries) == kMostSizes) {
        m_entries.erase(m_entries.begin());
    }
    m_entries.push_back({size, std::move(item)});
    return static_cast<int>(m_entries.size()) - 1;
}

int CZavuBitmapCache::CacheY(int height, const CZavuControlRenderer& renderer) {
    return Cache(CSize(renderer.GetParams().m_rectImage.Width(), height), renderer);
}

CZavuBitmapCache::CBitmapCacheItem* CZavuBitmapCache::Get(int index) const {
    return index >= 0 && index < std::ssize(m_entries) ? m_entries[static_cast<std::size_t>(index)].item.get()
                                                       : nullptr;
}
