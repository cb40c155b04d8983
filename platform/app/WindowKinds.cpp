#include "platform/app/WindowKinds.h"

#include "platform/app/ScrollBar.h"
#include "platform/base/String.h"

IMPLEMENT_DYNAMIC(CScrollBar, CWnd)

namespace {

template <class Kind>
std::unique_ptr<CWnd> Make() {
    return std::make_unique<Kind>();
}

struct WindowKind {
    LPCTSTR className;
    std::unique_ptr<CWnd> (*make)();
};

constexpr WindowKind kKinds[] = {
    {u"ScrollBar", Make<CScrollBar>},
};

}  // namespace

std::unique_ptr<CWnd> MakeWindowObject(HWND window) {
    constexpr int kLongestName = 64;
    CString name;
    ::GetClassName(window, name.GetBuffer(kLongestName), kLongestName + 1);
    name.ReleaseBuffer();
    for (const WindowKind& kind : kKinds) {
        if (name.CompareNoCase(kind.className) == 0) {
            return kind.make();
        }
    }
    return std::make_unique<CWnd>();
}
