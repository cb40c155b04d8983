#pragma once

#include <exception>

#include "platform/app/core/CmdTarget.h"
#include "platform/base/Geometry.h"
#include "platform/windows/queue/MessageLoop.h"

/// The program's one thread with windows: its message loop and what is done when it has nothing to do.
class CWinThread : public CCmdTarget {
    DECLARE_DYNAMIC(CWinThread)

public:
    CWinThread();
    ~CWinThread() override;

    /// FALSE ends the program before its loop begins.
    virtual BOOL InitInstance() { return FALSE; }
    /// Until the quit message; answers `ExitInstance`.
    virtual int Run();
    virtual int ExitInstance();
    /// Handles one message. FALSE for the quit message.
    virtual BOOL PumpMessage();
    /// TRUE: taken, not to be dispatched.
    virtual BOOL PreTranslateMessage(MSG* message);
    /// Called with 0, 1, 2, … while there is no message; FALSE: nothing left to do.
    virtual BOOL OnIdle(LONG count);
    /// What `FromHandle` has made for the messages of the innermost loop. For one that has nothing else to do.
    static void DeleteTemporaryObjects();
    /// Whether idle work may have become due after this message.
    virtual BOOL IsIdleMessage(const MSG& message);
    /// A handler of this message ended with an exception: the user is told, once for what comes by itself. Answers what
    /// the message answers.
    virtual LRESULT ProcessWndProcException(const std::exception& error, const MSG& message);
    virtual CWnd* GetMainWnd() { return m_pMainWnd; }

    CWnd* m_pMainWnd = nullptr;
    CWnd* m_pActiveWnd = nullptr;
    /// The last one that `PumpMessage` took.
    MSG m_msgCur{};

private:
    CPoint lastMouse_{-1, -1};
    UINT lastMouseMessage_ = 0;
};

/// Null before the program's object is made.
CWinThread* AfxGetThread();
/// Null when there is none.
CWnd* AfxGetMainWnd();
