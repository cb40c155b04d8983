/*
 * Instantiates the frame templates that the header declares extern, and makes CZavuFrameWnd
 * creatable at run time.
 */
#include "uilib/frames/FrameWnd.h"

#include "uilib/frames/LibraryFrameMembers.h"

template class CZavuDockingFrame<CFrameWnd>;
template class CZavuLibraryFrame<CFrameWnd>;

IMPLEMENT_DYNCREATE(CZavuFrameWnd, CFrameWnd)
