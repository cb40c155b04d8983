#pragma once

#include "platform/app/core/CmdTarget.h"
#include "platform/app/transfer/OleDataObject.h"
#include "platform/base/Geometry.h"

/// Takes drops for one window. Points are in its client area. The operations here pass everything on to the window
/// when that is a view, and refuse otherwise.
class COleDropTarget : public CCmdTarget {
    DECLARE_DYNAMIC(COleDropTarget)

public:
    /// What `OnDropEx` and a view's `OnDragScroll` answer to leave the matter to the usual handling.
    static constexpr DROPEFFECT kNotHandled = 0xFFFFFFFF;
    /// In `m_nTimerID`: nothing scrolls.
    static constexpr UINT kNotScrolling = 0xFFFF;

    /// How near to an edge the pointer scrolls (pixels), after how long, and how often then (milliseconds).
    static inline int nScrollInset = 11;
    static inline UINT nScrollDelay = 50;
    static inline UINT nScrollInterval = 50;

    COleDropTarget() = default;
    ~COleDropTarget() override { COleDropTarget::Revoke(); }

    /// Lasts until the window or this object ends.
    BOOL Register(CWnd* window);
    virtual void Revoke();

    virtual DROPEFFECT OnDragEnter(CWnd* window, COleDataObject* data, DWORD keyState, CPoint point);
    virtual DROPEFFECT OnDragOver(CWnd* window, COleDataObject* data, DWORD keyState, CPoint point);
    /// `OnDropEx` is asked first; `effect` is what `OnDragOver` answers for this place.
    virtual BOOL OnDrop(CWnd* window, COleDataObject* data, DROPEFFECT effect, CPoint point);
    virtual DROPEFFECT OnDropEx(CWnd* window, COleDataObject* data, DROPEFFECT effect, DROPEFFECT allowed,
                                CPoint point);
    virtual void OnDragLeave(CWnd* window);
    /// Asked first on every move, and again and again while the pointer rests. With DROPEFFECT_SCROLL in the answer,
    /// `OnDragOver` is left out.
    virtual DROPEFFECT OnDragScroll(CWnd* window, DWORD keyState, CPoint point);

protected:
    HWND m_hWnd = nullptr;
    IDataObject* m_lpDataObject = nullptr;  ///< while something is dragged over the window
    /// The scroll codes under way: the horizontal one in the low byte, the vertical one in the high byte, 0xFF for
    /// none.
    UINT m_nTimerID = kNotScrolling;
    DWORD m_dwLastTick = 0;
    UINT m_nScrollDelay = 0;

private:
    /// Speaks to the layer below, whose operations have names and arguments of their own.
    class Link : public IDropTarget {
    public:
        explicit Link(COleDropTarget& target) : target_(target) {}

        HRESULT DragEnter(IDataObject* data, DWORD keyState, POINT point, DROPEFFECT* effect) override;
        HRESULT DragOver(DWORD keyState, POINT point, DROPEFFECT* effect) override;
        HRESULT DragLeave() override;
        HRESULT Drop(IDataObject* data, DWORD keyState, POINT point, DROPEFFECT* effect) override;

    private:
        using Question = DROPEFFECT (COleDropTarget::*)(CWnd*, COleDataObject*, DWORD, CPoint);
        HRESULT Ask(Question question, DWORD keyState, POINT point, DROPEFFECT* effect);

        COleDropTarget& target_;
    };

    Link link_{*this};
};
