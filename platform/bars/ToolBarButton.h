#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/text/String.h"

/// One item of a bar.
class CMFCToolBarButton {
public:
    CMFCToolBarButton() = default;
    CMFCToolBarButton(UINT id, int image, LPCTSTR text = nullptr)
        : m_nID(id), m_strText(text ? text : u""), image_(image) {}
    virtual ~CMFCToolBarButton() = default;

    const CRect& Rect() const { return m_rect; }
    int GetImage() const { return image_; }

    UINT m_nID = 0;  ///< 0: a separator
    CString m_strText;
    CRect m_rect;
    BOOL m_bEnabled = TRUE;
    BOOL m_bChecked = FALSE;

private:
    int image_ = -1;
};

/// An item of a menu, as a frame gets it that draws pictures in front of its commands.
class CMFCToolBarMenuButton : public CMFCToolBarButton {
public:
    using CMFCToolBarButton::CMFCToolBarButton;
};
