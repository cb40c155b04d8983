#pragma once

#include "platform/app/controls/ListBox.h"

// The entries of a page's list are told by their item data.

/// Selects the entry and brings it into view. False: there is none with these data.
inline bool SelectEntry(CListBox& list, DWORD_PTR data) {
    for (int index = 0; index < list.GetCount(); ++index) {
        if (list.GetItemData(index) == data) {
            list.SetCurSel(index);
            list.SetTopIndex(index);
            return true;
        }
    }
    return false;
}

/// Selects again what was selected before `fill`. False: nothing was, or it is no longer there.
template <class Fill>
bool FillAgain(CListBox& list, Fill fill) {
    const int former = list.GetCurSel();
    const DWORD_PTR data = former < 0 ? 0 : list.GetItemData(former);
    fill();
    return former >= 0 && SelectEntry(list, data);
}
