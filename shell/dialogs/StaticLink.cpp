#include "shell/dialogs/StaticLink.h"

#include "platform/app/core/Handlers.h"

IMPLEMENT_DYNAMIC(CStaticLink, CStatic)

BEGIN_MESSAGE_MAP(CStaticLink, CStatic)
ON_WM_SETCURSOR()
END_MESSAGE_MAP()

BOOL CStaticLink::OnSetCursor(CWnd*, UINT, UINT) {
    ::SetCursor(::LoadCursor(nullptr, IDC_HAND));
    return TRUE;
}
