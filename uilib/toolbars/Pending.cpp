// TODO(toolbars): this file goes when the rows of dock bars are there. Until then no toolbar lies in one.

#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/bars/DockBarRow.h"

// clang-format off
[[gnu::weak]] int CZavuDockBarRow::GetMaxBarThickness(BOOL) const { return 0; }
[[gnu::weak]] void CZavuDockBarRow::ExpandStretchedBars() {}
[[gnu::weak]] void CZavuDockBarRow::GetClientRect(CRect&) const {}
[[gnu::weak]] void CZavuDockBarRow::RelayoutBars() {}
[[gnu::weak]] int CZavuDockBar::IndexOf(const CZavuDockBarRow*) const { return -1; }
[[gnu::weak]] int CZavuDockBar::ResizeRow(CZavuDockBarRow*, int, BOOL) { return 0; }
[[gnu::weak]] CZavuDockBarRow* CZavuDockBar::AddRow(CZavuDockBarRow*, int) { return nullptr; }
[[gnu::weak]] CZavuDockBarRow* CZavuDockBar::GetRow(int) const { return nullptr; }
// clang-format on
