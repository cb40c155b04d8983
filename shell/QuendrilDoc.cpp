#include "shell/QuendrilDoc.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "shell/views/QuendrilView.h"

IMPLEMENT_DYNCREATE(CquendrilDoc, CDocument)
IMPLEMENT_DYNCREATE(CquendrilView, CView)

BEGIN_MESSAGE_MAP(CquendrilView, CView)
ON_COMMAND(ID_FILE_PRINT_PREVIEW, OnFilePrintPreview)
END_MESSAGE_MAP()
