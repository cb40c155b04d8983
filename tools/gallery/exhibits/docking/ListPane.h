/*
 * Supplies a docking pane that owns a list box; the pane needs its own window before it is filled,
 * because the list is created as its child.
 */
#pragma once

#include <span>

#include "tools/gallery/Hebrew.h"
#include "tools/gallery/exhibits/docking/FilledPane.h"
#include "uilib/controls/lists/ListBox.h"
#include "uilib/foundation/GlobalData.h"

namespace gallery {

/// A pane with a list.
class ListPane : public FilledPane {
public:
    // The base class only binds a reference here, since m_list is constructed after it.
    ListPane() : FilledPane(m_list) { m_list.m_bLookStyle = TRUE; }
    // The window goes while m_list still exists, because the base class refers to that member.
    ~ListPane() override { DestroyWindow(); }

    void Fill(std::span<const LPCTSTR> rows) {
        m_list.Create(WS_CHILD | WS_VISIBLE | WS_VSCROLL | LBS_NOINTEGRALHEIGHT, CRect(), this, 1);
        m_list.SetFont(&GlobalData().fontRegular);
        for (const LPCTSTR row : rows) {
            m_list.AddString(TextFor(*this, row));
        }
    }

private:
    CZavuListBox m_list;
};

}  // namespace gallery
