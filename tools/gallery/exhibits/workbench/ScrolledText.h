#pragma once

#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/ranges/ScrollBar.h"

namespace gallery {

/// A text of several lines. The scroll bar beside it is the library's, so it follows the look.
class ScrolledText : public CWnd {
public:
    ~ScrolledText() override { DestroyWindow(); }

    BOOL Create(DWORD editStyle, CWnd* parent, UINT id);
    void SetText(LPCTSTR text);
    /// Scrolls to the end.
    void Append(const CString& line);

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    void Arrange();
    void UpdateBar();

    CZavuEdit m_text;
    CZavuScrollBar m_bar;
};

}  // namespace gallery
