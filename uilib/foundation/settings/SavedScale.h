#pragma once

#include "platform/base/Geometry.h"

class CZavuRegistry;

/// Sizes are stored in pixels. Beside them stands the scale that they were taken at, so that a screen with another one
/// shows them as large as they were.
class CZavuSavedScale {
public:
    /// What is stored stays as it is.
    CZavuSavedScale() = default;
    /// From a section of the settings; one that does not tell its scale is taken as it is.
    explicit CZavuSavedScale(const CZavuRegistry& section, LPCTSTR name = kUsualName);
    /// The section gets the present scale. Another `name` is for a scale that isn't stored each time.
    static BOOL Store(CZavuRegistry& section, LPCTSTR name = kUsualName);

    /// The section has told its scale.
    bool IsKnown() const { return m_isKnown; }
    bool Enlarges() const { return m_growth > 1; }
    bool IsPresent() const { return m_growth == 1; }
    int Convert(int length) const;
    /// Place and size, for what lies in a window that has grown by the same factor.
    CRect Convert(const CRect& rect) const;
    /// The size only: the screen has kept its pixels.
    CRect ConvertSize(const CRect& rect) const;

private:
    static constexpr LPCTSTR kUsualName = u"ScalePercent";

    bool m_isKnown = false;
    double m_growth = 1;
};
