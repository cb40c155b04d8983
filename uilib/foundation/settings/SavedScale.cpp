#include "uilib/foundation/settings/SavedScale.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Registry.h"

namespace {

// What lies outside is damaged.
constexpr int kLeastPercent = 50;
constexpr int kMostPercent = 1000;

int PresentPercent() {
    return static_cast<int>(std::lround(100 * GlobalData().GetDPIScale()));
}

}  // namespace

CZavuSavedScale::CZavuSavedScale(const CZavuRegistry& section, LPCTSTR name) {
    int percent = 0;
    m_isKnown = section.ReadInt(name, percent) && kLeastPercent <= percent && percent <= kMostPercent;
    if (m_isKnown) {
        m_growth = static_cast<double>(PresentPercent()) / percent;
    }
}

BOOL CZavuSavedScale::Store(CZavuRegistry& section, LPCTSTR name) {
    return section.WriteInt(name, PresentPercent());
}

int CZavuSavedScale::Convert(int length) const {
    // A damaged length must not turn into one that looks sound.
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::lround(std::clamp<double>(length * m_growth, Limits::min(), Limits::max())));
}

CRect CZavuSavedScale::Convert(const CRect& rect) const {
    return {Convert(rect.left), Convert(rect.top), Convert(rect.right), Convert(rect.bottom)};
}

CRect CZavuSavedScale::ConvertSize(const CRect& rect) const {
    return {rect.TopLeft(), CSize(Convert(rect.Width()), Convert(rect.Height()))};
}
