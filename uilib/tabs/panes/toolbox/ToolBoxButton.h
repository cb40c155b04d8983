#pragma once

#include "platform/app/drawing/Dc.h"

class CZavuToolBoxPage;

/// One tool on a page of a toolbox.
class CZavuToolBoxButton : public CObject {
public:
    CZavuToolBoxButton(CZavuToolBoxPage& page, LPCTSTR label, int image, int id)
        : m_strLabel(label), m_nImage(image), m_nID(id), m_page(page) {}

    /// As the look draws a toolbar's button. The page's images are prepared.
    virtual void OnDraw(CDC* dc);

    CString m_strLabel;
    int m_nImage;
    int m_nID;  ///< of its tooltip
    bool m_bHot = false;
    bool m_bSelected = false;
    CRect m_rect;  ///< empty while it is out of view

private:
    CZavuToolBoxPage& m_page;
};
