#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

void CZavuVisualManager::OnFillTasksPaneBackground(CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brWindow);
}

void CZavuVisualManager::OnDrawTasksPaneFrame(CDC* dc, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBarFace);
}

void CZavuVisualManager::OnDrawTasksGroupAreaBorder(CDC* dc, CRect rect, BOOL special, BOOL noTitle) {
    CPen* formerPen = dc->SelectObject(special ? &GlobalData().penHilite : &GlobalData().penBarFace);
    dc->MoveTo(rect.left, rect.top);
    dc->LineTo(rect.left, rect.bottom - 1);
    dc->LineTo(rect.right - 1, rect.bottom - 1);
    dc->LineTo(rect.right - 1, rect.top);
    // Under a title the top stays open.
    dc->LineTo(noTitle ? rect.TopLeft() : CPoint(rect.right - 1, rect.top - 1));
    dc->SelectObject(formerPen);
}

void CZavuVisualManager::OnDrawTasksGroupCaption(CDC*, CZavuTasksPaneGroup*, BOOL, BOOL, BOOL) {
    // TODO(tabs): ground, icon, name and arrow.
}

void CZavuVisualManager::OnDrawTasksGroupIcon(CDC*, CZavuTasksPaneGroup*, int, BOOL, BOOL, BOOL) {
    // TODO(tabs): the group's icon.
}

void CZavuVisualManager::OnDrawTask(CDC*, CZavuTasksPaneTask*, CImageList*, BOOL, BOOL) {
    // TODO(tabs): separator, icon and text.
}

void CZavuVisualManager::OnDrawTasksPaneFocusRect(CDC* dc, CRect rect) {
    dc->DrawFocusRect(&rect);
}

void CZavuVisualManager::OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted) {
    const CRect ground(rect.left, rect.top - extendUp, rect.right, rect.bottom);
    dc->FillRect(&ground, &GlobalData().brBarFace);
    if (highlighted) {
        CZavuDrawManager(*dc).HighlightRect(rect);
        CRect frame = rect;
        DrawFrame(dc, frame, GlobalData().clrBarHilite, GlobalData().clrBarDkShadow);
    }
    CZavuMenuImages::DrawCentered(dc, glyph, rect);
}

void CZavuVisualManager::OnFillTasksGroupInterior(CDC*, CRect, BOOL) {}
