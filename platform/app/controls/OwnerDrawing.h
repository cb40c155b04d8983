#pragma once

#include "platform/windows/queue/MessageData.h"
#include "platform/windows/queue/Messages.h"

/// The questions of rows that the program draws, as calls of the control's own virtual functions. False: another
/// message.
template <class List>
bool HandleOwnerDrawing(List& list, UINT message, LPARAM lParam, LRESULT* result) {
    switch (message) {
        case WM_DRAWITEM:
            list.DrawItem(reinterpret_cast<LPDRAWITEMSTRUCT>(lParam));
            return true;
        case WM_MEASUREITEM:
            list.MeasureItem(reinterpret_cast<LPMEASUREITEMSTRUCT>(lParam));
            return true;
        case WM_DELETEITEM:
            list.DeleteItem(reinterpret_cast<LPDELETEITEMSTRUCT>(lParam));
            return true;
        case WM_COMPAREITEM:
            *result = list.CompareItem(reinterpret_cast<LPCOMPAREITEMSTRUCT>(lParam));
            return true;
        default:
            return false;
    }
}
