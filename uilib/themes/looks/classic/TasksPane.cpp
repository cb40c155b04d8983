/*
 * Paints the parts of a tasks pane for the base look: ground and frame, group captions and
 * borders, the tasks themselves, scroll buttons and the focus rectangle. The methods keep no state
 * between calls; they read colours, pens and fonts from GlobalData() and take their geometry from
 * the arguments, the group or the task. A task reaches its pane through its group, and the pane
 * supplies the metrics and says whether the text wraps. A caption is drawn through a
 * TaskGroupCaption that lives for one call, while its icon has a method of its own.
 */
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"
#include "uilib/themes/looks/TaskGroups.h"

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
    // LineTo does not paint its end point. Under a title the last stroke therefore runs one pixel
    // above the corner, or the top pixel of the right side would be missing.
    dc->LineTo(rect.right - 1, rect.top);
    // Under a title the top stays open.
    dc->LineTo(noTitle ? rect.TopLeft() : CPoint(rect.right - 1, rect.top - 1));
    dc->SelectObject(formerPen);
}

void CZavuVisualManager::OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted, BOOL pressed,
                                                 BOOL canCollapse) {
    const CZavuGlobalData& data = GlobalData();
    const CRect rect = group->m_rectCaption;
    TaskGroupCaption caption(*this, dc, *group, highlighted, pressed, canCollapse);
    if (caption.IsInToolBox()) {
        FillSolid(dc, CRect(rect.left + 1, rect.top, rect.right - 1, rect.bottom - 1), data.clrBarShadow);
        caption.DrawExpandBox(data.clrBarFace);
        return caption.DrawLabel(data.IsHighContrast() ? data.clrWindowText : data.clrWindow, 0);
    }
    FillSolid(dc, rect, group->m_bSpecial ? data.clrHilite : data.clrBarFace);
    const COLORREF usual = group->m_bSpecial ? data.clrWindow : data.clrWindowText;
    // The same colour goes in twice, and the arrow reuses the answer, so label and arrow match.
    const COLORREF label = caption.TextColor(usual, usual);
    caption.DrawLabel(label, 0);
    caption.DrawArrow(label);
}

void CZavuVisualManager::OnDrawTasksGroupIcon(CDC* dc, CZavuTasksPaneGroup* group, int horzOffset, BOOL, BOOL, BOOL) {
    if (!group->m_hIcon) {
        return;
    }
    const CRect& caption = group->m_rectCaption;
    const CSize icon = group->m_sizeIcon;
    // The icon is centred in the caption less its vertical offset, measured from the bottom. With
    // a caption from 0 to 28, an offset of 3 and a 16 pixel icon, room is 25, the margin 4 and top
    // 8. An icon taller than the room gets margin 0 and juts out upwards.
    const int room = caption.Height() - group->GetPane().GetMetric(CZavuTasksPane::CaptionVertOffset);
    const int top = caption.bottom - std::max<int>((room - icon.cy) / 2, 0) - icon.cy;
    ::DrawIconEx(dc->m_hDC, caption.left + horzOffset, top, group->m_hIcon, icon.cx, icon.cy, 0, nullptr, DI_NORMAL);
}

void CZavuVisualManager::OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted, BOOL) {
    CZavuGlobalData& data = GlobalData();
    CRect rect = task->m_rect;
    if (task->m_bSeparator) {
        const int y = rect.CenterPoint().y;
        DrawLine(dc, {rect.left, y}, {rect.right, y}, data.clrBarFace);
        return;
    }
    const CZavuTasksPane& pane = task->m_pGroup->GetPane();
    const CSize icon = imageList ? ImageSizeOf(*imageList) : CSize();
    if (task->m_nIcon >= 0 && icon.cx > 0) {
        imageList->Draw(dc, task->m_nIcon, rect.TopLeft(), ILD_TRANSPARENT);
    }
    // Tasks without an icon are indented as well, so the names in a group line up.
    rect.left += icon.cx + pane.GetMetric(CZavuTasksPane::IconGap);

    CFont* font = task->IsLabel() && task->m_bBold ? &data.fontBold : &data.fontRegular;
    COLORREF color = task->m_clrText;
    // Labels ignore both states, and for other tasks being disabled wins over being highlighted.
    if (!task->IsLabel() && !task->m_bEnabled) {
        color = data.clrGrayedText;
    } else if (!task->IsLabel() && highlighted) {
        font = &data.fontUnderline;
        color = task->m_clrTextHot;
    }
    const CZavuSavedDC saved(dc);
    dc->SelectObject(font);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(color != CLR_NONE ? color : data.clrWindowText);
    CString text = task->m_strName;
    if (!pane.WrapsText(*task)) {
        // The breaks vanish without a space in their place: "Print\nfile" is drawn as "Printfile".
        text.Remove(u'\n');
        text.Remove(u'\r');
    }
    dc->DrawText(text, &rect, pane.WrapsText(*task) ? DT_WORDBREAK : DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
}

void CZavuVisualManager::OnDrawTasksPaneFocusRect(CDC* dc, CRect rect) {
    dc->DrawFocusRect(&rect);
}

void CZavuVisualManager::OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted) {
    const CRect ground(rect.left, rect.top - extendUp, rect.right, rect.bottom);
    dc->FillRect(&ground, &GlobalData().brBarFace);
    if (highlighted) {
        CZavuDrawManager(*dc).HighlightRect(rect);
        // A copy is framed, so the glyph below is still centred in the untouched rectangle.
        CRect frame = rect;
        DrawFrame(dc, frame, GlobalData().clrBarHilite, GlobalData().clrBarDkShadow);
    }
    CZavuMenuImages::DrawCentered(dc, glyph, rect);
}

void CZavuVisualManager::OnFillTasksGroupInterior(CDC*, CRect, BOOL) {}
