#include "uilib/frames/inplace/OleIPFrameWnd.h"

#include "uilib/controls/PopupMenus.h"
#include "uilib/frames/LibraryFrameMembers.h"

BEGIN_TEMPLATE_MESSAGE_MAP(CZavuInPlaceFrame, Base, CZavuLibraryFrame<Base>)
ON_WM_ACTIVATE()
ON_WM_DESTROY()
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdate)
END_MESSAGE_MAP()

template <class Base>
BOOL CZavuInPlaceFrame<Base>::LoadFrame(UINT id, DWORD style, CWnd* parent, CCreateContext* context) {
    this->m_FrameImpl.m_nFrameResourceId = id;
    this->m_FrameImpl.OnLoadFrameState();
    return Base::LoadFrame(id, style, parent, context);
}

template <class Base>
BOOL CZavuInPlaceFrame<Base>::OnCreateControlBars(CWnd*, CWnd*) {
    if (!GetContainerFrame()) {
        this->ReplaceMainFrame(std::make_unique<CZavuOleCntrFrameWnd>(this));
    }
    return TRUE;
}

template <class Base>
CZavuBaseControlBar* CZavuInPlaceFrame<Base>::GetControlBar(UINT id) {
    CZavuBaseControlBar* const own = CZavuLibraryFrame<Base>::GetControlBar(id);
    return own || !GetContainerFrame() ? own : GetContainerFrame()->GetDockManager()->FindBarByID(id, TRUE);
}

template <class Base>
void CZavuInPlaceFrame<Base>::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    CZavuLibraryFrame<Base>::OnActivate(state, other, minimized);
    if (state == WA_INACTIVE) {
        GiveUpLead();
    } else if (g_pTopLevelFrame != this) {
        m_pFormerTopLevelFrame = std::exchange(g_pTopLevelFrame, this);
    }
}

template <class Base>
void CZavuInPlaceFrame<Base>::GiveUpLead() {
    CZavuPopupMenus::CloseActiveMenu();
    if (g_pTopLevelFrame == this) {
        g_pTopLevelFrame = m_pFormerTopLevelFrame;
    }
}

template <class Base>
void CZavuInPlaceFrame<Base>::OnDestroy() {
    GiveUpLead();
    this->m_FrameImpl.OnActivateFrame();
    CZavuLibraryFrame<Base>::OnDestroy();
}

template <class Base>
LRESULT CZavuInPlaceFrame<Base>::OnIdleUpdate(WPARAM wParam, LPARAM lParam) {
    CZavuLibraryFrame<Base>::OnIdleUpdate(wParam, lParam);
    return GetContainerFrame() ? GetContainerFrame()->OnIdleUpdate(wParam, lParam) : 0;
}

template class CZavuDockingFrame<COleIPFrameWnd>;
template class CZavuLibraryFrame<COleIPFrameWnd>;
template class CZavuInPlaceFrame<COleIPFrameWnd>;
template class CZavuDockingFrame<COleDocIPFrameWnd>;
template class CZavuLibraryFrame<COleDocIPFrameWnd>;
template class CZavuInPlaceFrame<COleDocIPFrameWnd>;

IMPLEMENT_DYNCREATE(CZavuOleIPFrameWnd, COleIPFrameWnd)
IMPLEMENT_DYNCREATE(CZavuOleDocIPFrameWnd, COleDocIPFrameWnd)
