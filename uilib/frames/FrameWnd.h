#pragma once

#include "uilib/frames/LibraryFrame.h"

extern template class CZavuDockingFrame<CFrameWnd>;
extern template class CZavuLibraryFrame<CFrameWnd>;

/// The library's frame for one document: its view takes what the docked bars leave.
///
///     EnableDocking(CBRS_ALIGN_ANY);  // in OnCreate, after the base's
///     m_toolBar.Create(this); m_toolBar.EnableDocking(CBRS_ALIGN_ANY); DockControlBar(&m_toolBar);
class CZavuFrameWnd : public CZavuLibraryFrame<CFrameWnd> {
    DECLARE_DYNCREATE(CZavuFrameWnd)
};
