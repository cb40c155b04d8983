#pragma once

#include "platform/app/controls/Static.h"

/// A text or picture that can be clicked, and shows it by the pointer's hand. It needs the notify style.
class CStaticLink : public CStatic {
    DECLARE_DYNAMIC(CStaticLink)

protected:
    BOOL OnSetCursor(CWnd* window, UINT hit, UINT message);
    DECLARE_MESSAGE_MAP()
};

/// The same for links to addresses and help.
using CMyZavuURLLinkButton = CStaticLink;
