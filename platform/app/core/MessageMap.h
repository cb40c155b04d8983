#pragma once

// Message maps: which method of a class answers which message or command.
//
//     BEGIN_MESSAGE_MAP(CFrame, CWnd)
//     ON_WM_SIZE()
//     ON_COMMAND(ID_FILE_OPEN, OnFileOpen)
//     END_MESSAGE_MAP()
//
// A handler is looked for in the map of the object's own class first, then in those of its base classes.

#include "platform/base/Types.h"

class CCmdTarget;

/// What a handler is called with. For commands and notifications, `extra` is what `OnCmdMsg` was given.
struct HandlerCall {
    UINT message = 0;
    UINT id = 0;
    int code = 0;
    WPARAM wParam = 0;
    LPARAM lParam = 0;
    void* extra = nullptr;
};

/// Unpacks the arguments and calls the method. FALSE: not handled, look on.
using HandlerThunk = BOOL (*)(CCmdTarget& target, const HandlerCall& call, LRESULT& result);

struct AFX_MSGMAP_ENTRY {
    UINT message;
    int code;  ///< of a notification
    UINT firstId;
    UINT lastId;
    const UINT* registered;  ///< where the number of a registered message stands
    HandlerThunk handler;
};

struct AFX_MSGMAP {
    const AFX_MSGMAP* (*baseMap)();
    const AFX_MSGMAP_ENTRY* entries;  ///< ends with an entry without a handler
};

/// Codes of `CCmdTarget::OnCmdMsg` beside those of control notifications.
inline constexpr int CN_COMMAND = 0;
inline constexpr int CN_UPDATE_COMMAND_UI = -1;

/// Added to a message that a parent sends back to the control it came from.
inline constexpr UINT WM_REFLECT_BASE = 0xBC00;
/// Stands in maps for all of the WM_CTLCOLOR messages.
inline constexpr UINT WM_CTLCOLOR = 0x0019;

#define DECLARE_MESSAGE_MAP()                     \
protected:                                        \
    static const AFX_MSGMAP* GetThisMessageMap(); \
    const AFX_MSGMAP* GetMessageMap() const override;

#define BEGIN_MESSAGE_MAP(theClass, baseClass)          \
    const AFX_MSGMAP* theClass::GetMessageMap() const { \
        return GetThisMessageMap();                     \
    }                                                   \
    const AFX_MSGMAP* theClass::GetThisMessageMap() {   \
        using ThisClass [[maybe_unused]] = theClass;    \
        using TheBaseClass = baseClass;                 \
        static const AFX_MSGMAP_ENTRY entries[] = {
#define END_MESSAGE_MAP()                                                      \
    {}                                                                         \
    }                                                                          \
    ;                                                                          \
    static const AFX_MSGMAP map = {&TheBaseClass::GetThisMessageMap, entries}; \
    return &map;                                                               \
    }
