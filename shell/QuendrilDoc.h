#pragma once

#include "platform/app/frames/Document.h"

/// The document that the frame is made for. What is opened belongs to the frame.
class CquendrilDoc : public CDocument {
    DECLARE_DYNCREATE(CquendrilDoc)
};
