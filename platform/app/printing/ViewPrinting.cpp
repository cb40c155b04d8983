#include "platform/app/frames/View.h"

// TODO(platform): the print loop and the preview.
void CView::OnPrepareDC(CDC*, CPrintInfo*) {}
BOOL CView::OnPreparePrinting(CPrintInfo*) {
    return TRUE;
}
void CView::OnEndPrintPreview(CDC*, CPrintInfo*, POINT, CPreviewView*) {}
