#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/app/core/WndItems.h"

/// Says, for as long as a table is shown, that its rows are not all there or may be wrong. It asks for no answer.
class CLossNotice : public CWnd, private WndItems {
public:
    void Create(CWnd* parent, UINT id);

    /// An empty text hides it. Screen readers hear a new one.
    void Tell(const CString& text);
    const CString& Text() const { return m_strText; }
    /// For the whole text; 0 without one.
    int HeightAt(int width);

protected:
    void OnPaint();
    LRESULT OnGetObject(WPARAM, LPARAM object);
    DECLARE_MESSAGE_MAP()

private:
    /// Answers the text's place in the client area. With DT_CALCRECT it only measures.
    CRect DrawWords(CDC& dc, int width, UINT format) const;

    LONG SelfRole() const override { return ROLE_SYSTEM_ALERT; }
    int ItemCount() const override { return 0; }
    controls::AccessibleItem DescribeItem(int) override { return {}; }
    void FocusItem(int) override {}
    void ActOnItem(int) override {}

    CString m_strText;
};
