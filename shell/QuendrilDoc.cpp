#include "shell/QuendrilDoc.h"

#include "shell/views/QuendrilView.h"

IMPLEMENT_DYNCREATE(CquendrilDoc, CDocument)
IMPLEMENT_DYNCREATE(CquendrilView, CView)
