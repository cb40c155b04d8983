#pragma once

#include "platform/app/transfer/OleDropTarget.h"

class CZavuToolBar;

/// Passes drags on to its toolbar, as long as the user customizes and what is dragged is a button.
class CZavuToolbarDropTarget : public COleDropTarget {
public:
    BOOL Register(CZavuToolBar* owner);

    DROPEFFECT OnDragEnter(CWnd* window, COleDataObject* data, DWORD keys, CPoint point) override;
    DROPEFFECT OnDragOver(CWnd* window, COleDataObject* data, DWORD keys, CPoint point) override;
    void OnDragLeave(CWnd* window) override;
    BOOL OnDrop(CWnd* window, COleDataObject* data, DROPEFFECT effect, CPoint point) override;

private:
    CZavuToolBar* m_pOwner = nullptr;
};
