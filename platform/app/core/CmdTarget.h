#pragma once

#include "platform/app/core/MessageMap.h"
#include "platform/base/objects/Object.h"
#include "platform/windows/queue/MessageData.h"

class CMenu;
class CWnd;
class CCmdUI;

/// What a notification handler gets.
struct AFX_NOTIFY {
    LRESULT* pResult;
    NMHDR* pNMHDR;
};

/// Filled in instead of a call, by who only wants to know whether there is a handler.
struct AFX_CMDHANDLERINFO {
    CCmdTarget* pTarget;
    HandlerThunk handler;
};

/// An object that can answer commands and notifications.
class CCmdTarget : public CObject {
    DECLARE_DYNAMIC(CCmdTarget)

public:
    /// Calls the handler for a command, a notification or an update request. TRUE: it was handled. Classes override
    /// this to send what they do not handle on to others.
    virtual BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info);

protected:
    static const AFX_MSGMAP* GetThisMessageMap();
    virtual const AFX_MSGMAP* GetMessageMap() const;
};

/// Shows the wait cursor while it lives.
class CWaitCursor {
public:
    CWaitCursor();
    ~CWaitCursor();
    CWaitCursor(const CWaitCursor&) = delete;
    CWaitCursor& operator=(const CWaitCursor&) = delete;
    /// After something else, a message box for one, has changed the cursor.
    void Restore();
};

/// Stands for one item of a menu or bar while its update handler decides how it looks.
class CCmdUI {
public:
    virtual ~CCmdUI() = default;

    /// An item that nobody handles is disabled, where that is asked for.
    BOOL DoUpdate(CCmdTarget* target, BOOL disableIfNoHandler);

    virtual void Enable(BOOL on = TRUE);
    /// 0 unchecked, 1 checked, 2 undecided.
    virtual void SetCheck(int check = 1);
    virtual void SetRadio(BOOL on = TRUE);
    virtual void SetText(LPCTSTR text);
    void ContinueRouting() { m_bContinueRouting = TRUE; }

    UINT m_nID = 0;
    UINT m_nIndex = 0;
    UINT m_nIndexMax = 0;
    CMenu* m_pMenu = nullptr;     ///< when it is about a menu item
    CMenu* m_pSubMenu = nullptr;  ///< when that item opens a menu
    CWnd* m_pOther = nullptr;     ///< when it is about anything else
    BOOL m_bEnableChanged = FALSE;
    BOOL m_bContinueRouting = FALSE;
};
