#pragma once

#include "platform/base/Types.h"

class CDocTemplate;
class CDocument;

// A file is one document, whatever way leads there, as a link: two would each replace what the other has saved. These
// answer the open document whose file the path names, or null.

/// Of this kind.
CDocument* FindDocument(const CDocTemplate& kind, LPCTSTR path);
/// Of any of the program's kinds.
CDocument* FindDocument(LPCTSTR path);
