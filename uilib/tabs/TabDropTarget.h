#pragma once

#include "platform/app/transfer/OleDropTarget.h"

class CZavuBaseTabWnd;

/// Hands toolbar buttons that are dragged while customizing to its tab window. Anything else that is dragged over a tab
/// activates it, and cannot be dropped.
class CZavuTabDropTarget : public COleDropTarget {
public:
    BOOL Register(CZavuBaseTabWnd* owner);

    DROPEFFECT OnDragEnter(CWnd* window, COleDataObject* data, DWORD keys, CPoint point) override;
    DROPEFFECT OnDragOver(CWnd* window, COleDataObject* data, DWORD keys, CPoint point) override;
    void OnDragLeave(CWnd* window) override;
    DROPEFFECT OnDropEx(CWnd* window, COleDataObject* data, DROPEFFECT effect, DROPEFFECT allowed,
                        CPoint point) override;

private:
    CZavuBaseTabWnd* m_pOwner = nullptr;
};
