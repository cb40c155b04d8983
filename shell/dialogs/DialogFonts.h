#pragma once

#include "platform/app/core/Wnd.h"

/// A dialog's own letters for its headings and links. On a small screen they may be smaller than those of the frame.
struct DialogFonts {
    void Make(const CWnd& dialog);

    CFont bold;
    CFont underline;
};
