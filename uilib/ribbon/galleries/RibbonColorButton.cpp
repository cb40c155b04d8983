/*
 * Keeps the colour of a ribbon command and offers a drop-down of colour boxes, with optional rows
 * for the automatic colour and for a colour dialog. The boxes share one running index, first
 * m_colors and then m_documentColors; clicks, highlighting, tooltips and drawing turn it into a
 * colour through GetColorByIndex. Opening the drop-down rebuilds the rows and the group of
 * document colours, lets the palette button build the popup, then takes that group off again. A
 * choice ends in SetColor, which carries it to the bar's other buttons with the same ID.
 */
#include "uilib/ribbon/galleries/RibbonColorButton.h"

#include <algorithm>

#include "platform/app/dialogs/Dialog.h"
#include "platform/windows/queue/RunLater.h"
#include "uilib/controls/pickers/colors/ColorButton.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/controls/pickers/colors/ToolBarColorButton.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/galleries/res/resource.h"
#include "uilib/ribbon/popups/RibbonFloaty.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonColorMenuButton, CZavuRibbonButton)
IMPLEMENT_DYNCREATE(CZavuRibbonColorButton, CZavuRibbonPaletteButton)

namespace {

constexpr CSize kBox(22, 22);
constexpr CSize kPaletteBox(16, 16);  ///< of a palette that the program gives

}  // namespace

// ---- the rows beside the palette ----

CZavuRibbonColorMenuButton::CZavuRibbonColorMenuButton(UINT id, LPCTSTR text, BOOL checked,
                                                       CZavuRibbonColorButton* parent, int kind)
    : CZavuRibbonButton(id, text), pParentButton(parent), nKind(kind) {
    bChecked = checked;
}

void CZavuRibbonColorMenuButton::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButton::CopyFrom(source);
    if (const auto* const button = dynamic_cast<const CZavuRibbonColorMenuButton*>(&source)) {
        bChecked = button->IsChecked();
        // The copy points to the same colour button as its source, so its automatic box is drawn
        // by that button.
        pParentButton = button->pParentButton;
        nKind = button->nKind;
    }
}

void CZavuRibbonColorMenuButton::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    const CZavuSavedDC saved(dc);
    // The same width that a separator leaves free between menu rows, so that text and lines keep
    // clear of the images alike.
    const int columnWidth = CZavuToolBar::GetMenuImageSize().cx + 2 * Look()->GetMenuImageMargin() + Scaled(2);
    COLORREF textColor = OnFillBackground(dc);
    // A colour given by the background wins; the disabled colour is used where the background
    // names none.
    if (textColor == CLR_NONE && IsDisabled()) {
        textColor = Look()->GetDisabledTextColor();
    }
    if (textColor != CLR_NONE) {
        dc->SetTextColor(textColor);
    }
    CRect text = rect;
    text.left += columnWidth + Scaled(3);
    text.DeflateRect(szMargin.cx, szMargin.cy);
    DoDrawText(dc, strText, text, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);

    CRect column = rect;
    column.right = column.left + columnWidth;
    if (nKind == kindOther) {
        const int size = GlobalData().ScaleRounded(16);
        HICON& icon = GlobalData().hiconColorMenu;
        // Loaded at the first drawing and then kept in the global data. If loading fails it stays
        // null, and the next drawing tries again.
        if (!icon) {
            icon = static_cast<HICON>(
                ::LoadImage(ZavuModule(), MAKEINTRESOURCE(IDI_ZAVU_OTHER_COLORS), IMAGE_ICON, size, size, 0));
        }
        const CPoint center = column.CenterPoint();
        ::DrawIconEx(*dc, center.x - size / 2, center.y - size / 2, icon, size, size, 0, nullptr, DI_NORMAL);
    } else if (auto* const parent = dynamic_cast<CZavuRibbonColorButton*>(pParentButton.Get());
               parent && nKind == kindAutomatic) {
        column.DeflateRect(Scaled(2), Scaled(2));
        // The largest square that fits, centred: an area of 20 by 16 gives a box of 16.
        const int size = std::min(column.Width(), column.Height());
        const CPoint corner = column.CenterPoint() - CSize(size / 2, size / 2);
        // The null icon makes OnDrawPalette take the automatic colour; the -1 is not looked at
        // then.
        parent->OnDrawPalette(dc, CRect(corner, CSize(size, size)), -1, nullptr, CLR_NONE);
    }
}

// ---- the button ----

CZavuRibbonColorButton::CZavuRibbonColorButton() {
    Initialize();
}

CZavuRibbonColorButton::CZavuRibbonColorButton(UINT id, LPCTSTR text, int smallImage, int largeImage, COLORREF color)
    : CZavuRibbonPaletteButton(id, text, smallImage, largeImage), m_Color(color) {
    Initialize();
}

void CZavuRibbonColorButton::Initialize() {
    constexpr int kColumns = 5;
    // Has to come before AddGroup, which ignores a group without images unless the items are
    // owner-drawn.
    bButtonMode = bOwnerDrawItems = TRUE;
    bDrawItemFrame = FALSE;
    nPanelColumns = kColumns;
    // Fills m_colors first, as the group below takes its count from there.
    CZavuColorBar::InitColors(nullptr, m_colors);
    AddGroup(u"", static_cast<int>(m_colors.size()));
    SetColorBoxSize(kBox.cx, kBox.cy);
}

void CZavuRibbonColorButton::SetColor(COLORREF color) {
    // The colour that is already set causes no redrawing and closes no popup.
    if (color == m_Color) {
        return;
    }
    m_Color = color;
    // Inside a colour button control the control gets the colour, and the ribbon is not searched.
    if (auto* const control = dynamic_cast<CZavuColorButton*>(GetParentWnd())) {
        control->SetColor(color);
        return;
    }
    CZavuRibbonElements others;
    if (const CZavuRibbonBar* const bar = GetRibbonBar()) {
        bar->GetElementsByID(GetID(), others, TRUE);
    }
    for (CZavuBaseRibbonElement* const other : others) {
        if (auto* const button = dynamic_cast<CZavuRibbonColorButton*>(other); button && button != this) {
            // Written straight to the member: SetColor would search the bar again for every button
            // found.
            button->m_Color = color;
            button->Redraw();
        }
    }
    // Outside a popup the button shows its new stripe. Inside one the popup closes, as the choice
    // is made, but a floaty stays open.
    const CZavuRibbonPanelMenuBar* const menu = pParentMenu;
    if (!menu) {
        Redraw();
    } else if (CWnd* const frame = GetParentFrameOfWnd(pParentMenu);
               frame && !(menu->bFloaty && dynamic_cast<CZavuRibbonFloaty*>(frame))) {
        // Posted, not sent, so that the click being handled can finish before the frame closes.
        frame->PostMessage(WM_CLOSE);
    }
}

// With 20 colours and 3 document colours, index 21 is the second document colour, and 23 is past
// the end and gives CLR_NONE. A negative index gives CLR_NONE as well.
COLORREF CZavuRibbonColorButton::GetColorByIndex(int index) const {
    const int count = static_cast<int>(m_colors.size());
    const CZavuColors& colors = index < count ? m_colors : m_documentColors;
    const int place = index < count ? index : index - count;
    return place >= 0 && place < static_cast<int>(colors.size()) ? colors[static_cast<std::size_t>(place)] : CLR_NONE;
}

int CZavuRibbonColorButton::GetIndexOf(COLORREF color) const {
    const int count = static_cast<int>(m_colors.size() + m_documentColors.size());
    // CLR_NONE is not searched for, so the automatic colour gives -1 and no box is selected.
    for (int index = 0; color != CLR_NONE && index < count; ++index) {
        if (GetColorByIndex(index) == color) {
            return index;
        }
    }
    return -1;
}

// ---- what the drop-down offers ----

void CZavuRibbonColorButton::SetPalette(CPalette* palette) {
    // Groups have replaced the palette; their ranges count on m_colors staying as it is.
    if (m_bGrouped) {
        return;
    }
    if (palette) {
        SetColorBoxSize(kPaletteBox.cx, kPaletteBox.cy);
    }
    // The number of boxes may change here; OnShowPopupMenu makes the group anew with the right
    // count.
    CZavuColorBar::InitColors(palette, m_colors);
}

void CZavuRibbonColorButton::SetColorBoxSize(int width, int height) {
    m_sizeBox = CSize(GlobalData().ScaleRounded(width), GlobalData().ScaleRounded(height));
    ApplyBoxSize();
}

// Has to run after a change of the box size or of the groups. It starts from m_sizeBox, so calling
// it again does not shrink the boxes further: at 100 % a box of 22 by 22 becomes 22 by 19 with
// joined columns.
void CZavuRibbonColorButton::ApplyBoxSize() {
    constexpr int kJoinedBy = 3;
    SetItemSize(m_sizeBox - CSize(0, m_bGrouped && !m_columnGroups.empty() ? Scaled(kJoinedBy) : 0));
}

void CZavuRibbonColorButton::EnableAutomaticButton(LPCTSTR label, COLORREF automatic, BOOL enable, LPCTSTR toolTip,
                                                   BOOL onTop, BOOL frameStripe) {
    // Just stored; the row itself is made when the drop-down opens.
    m_automatic = {enable, label, toolTip};
    m_clrAutomatic = automatic;
    m_bAutomaticOnTop = onTop;
    m_bFrameAutomaticStripe = frameStripe;
}

void CZavuRibbonColorButton::EnableOtherButton(LPCTSTR label, LPCTSTR toolTip, BOOL enable) {
    m_other = {enable, label, toolTip};
}

void CZavuRibbonColorButton::EnableDocumentColors(LPCTSTR label, BOOL enable) {
    m_strDocument = label;
    m_bDocumentColors = enable;
}

void CZavuRibbonColorButton::AddColorsGroup(LPCTSTR name, const CZavuColors& colors, BOOL joined) {
    if (!std::exchange(m_bGrouped, TRUE)) {
        RemoveAllColorGroups();
        // Set once more because RemoveAllColorGroups has just reset it.
        m_bGrouped = TRUE;
    }
    const int first = static_cast<int>(m_colors.size());
    m_colors.insert(m_colors.end(), colors.begin(), colors.end());
    AddGroup(name, static_cast<int>(colors.size()));
    if (joined && !colors.empty()) {
        // The last index is inclusive: after 10 colours, a joined group of 50 holds the boxes 10
        // to 59. An empty group has no such range and is left out above.
        m_columnGroups.push_back({first, static_cast<int>(m_colors.size()) - 1});
    }
    ApplyBoxSize();
}

// Leaves no colours at all, not the palette from before; with m_bGrouped reset, SetPalette works
// again.
void CZavuRibbonColorButton::RemoveAllColorGroups() {
    Clear();
    m_colors.clear();
    m_columnGroups.clear();
    m_bGrouped = FALSE;
    ApplyBoxSize();
}

void CZavuRibbonColorButton::AddMenuItem(const MenuItem& item, int kind, BOOL above) {
    if (item.isOffered) {
        // The automatic row is checked as long as no colour of its own is set. The rows are made
        // anew at each opening, so the mark is up to date.
        const BOOL isChecked = kind == CZavuRibbonColorMenuButton::kindAutomatic && m_Color == CLR_NONE;
        auto button = std::make_unique<CZavuRibbonColorMenuButton>(0, item.label, isChecked, this, kind);
        button->SetToolTipText(item.toolTip);
        AddSubItem(std::move(button), 0, above);
    }
}

CZavuColors CZavuRibbonColorButton::AskForDocumentColors() {
    CZavuColors colors;
    // Without a label or with the feature off nobody is asked, and the answer is empty.
    CWnd* const frame = !m_bDocumentColors || m_strDocument.IsEmpty() ? nullptr
                        : g_pTopLevelFrame                            ? g_pTopLevelFrame
                                                                      : GetTopLevelFrame();
    if (frame) {
        CList<COLORREF, COLORREF> answer;
        // Sent, not posted: the list lives on the stack and has to be filled before the loop reads
        // it.
        frame->SendMessage(DOVAVUDAVE__GETDOCUMENTCOLORS, GetID(), reinterpret_cast<LPARAM>(&answer));
        for (POSITION position = answer.GetHeadPosition(); position;) {
            colors.push_back(answer.GetNext(position));
        }
    }
    return colors;
}

void CZavuRibbonColorButton::OnShowPopupMenu() {
    m_clrHighlighted = CLR_NONE;
    CZavuBaseRibbonElement::OnShowPopupMenu();
    const CZavuColors documentColors = AskForDocumentColors();
    // The rows from the last opening go, or they would pile up. Other sub-items stay.
    erase_if(arSubItems, [](const auto& item) { return dynamic_cast<CZavuRibbonColorMenuButton*>(item.get()); });
    // CreateIcons keeps a list that is not empty, so old icons would hide the new count and
    // selection.
    arIcons.clear();
    if (!m_bGrouped) {
        Clear();
        AddGroup(u"", static_cast<int>(m_colors.size()));
    }
    // Appended behind m_colors, in step with the group added below, so that GetColorByIndex finds
    // them.
    m_documentColors = documentColors;
    const int documentCount = static_cast<int>(m_documentColors.size());
    if (documentCount > 0) {
        AddGroup(m_strDocument, documentCount);
    }
    AddMenuItem(m_other, CZavuRibbonColorMenuButton::kindOther, FALSE);
    AddMenuItem(m_automatic, CZavuRibbonColorMenuButton::kindAutomatic, m_bAutomaticOnTop);
    ApplyBoxSize();
    // Has to be set before the base class creates the icons, as they take their check mark from
    // it.
    nSelected = GetIndexOf(m_Color);
    bSmallIcons = TRUE;
    CZavuRibbonPaletteButton::OnShowPopupMenu();
    // The popup shows copies, and the next one may have other document colours.
    if (documentCount > 0 && !arGroupNames.empty()) {
        // Names, starts and count go back together: 20 colours and 3 document colours make 23
        // icons for the popup and 20 afterwards. m_documentColors stays, so its indexes still give
        // colours.
        arGroupNames.pop_back();
        arGroupStarts.pop_back();
        nIcons -= documentCount;
    }
}

// ---- choosing ----

void CZavuRibbonColorButton::OnClickPaletteIcon(CZavuRibbonPaletteIcon* icon) {
    // An icon without a colour leaves the colour alone; the base class handles it in either case.
    if (const COLORREF color = GetColorByIndex(icon->nIndex); color != CLR_NONE) {
        SetColor(color);
    }
    CZavuRibbonPaletteButton::OnClickPaletteIcon(icon);
}

// TRUE is returned just for the row of other colours, where the popup has been closed here. The
// automatic row is applied and reported, and still gives FALSE.
BOOL CZavuRibbonColorButton::OnClickPaletteSubItem(CZavuBaseRibbonElement* element, CZavuRibbonPanelMenuBar*) {
    const auto* const item = dynamic_cast<const CZavuRibbonColorMenuButton*>(element);
    if (!item) {
        return FALSE;
    }
    if (item->nKind == CZavuRibbonColorMenuButton::kindOther) {
        ClosePopupMenu();
        ChooseOtherColor();
        return TRUE;
    }
    if (item->nKind == CZavuRibbonColorMenuButton::kindAutomatic) {
        SetColor(CLR_NONE);
        NotifyCommand(TRUE);
    }
    return FALSE;
}

void CZavuRibbonColorButton::ChooseOtherColor() {
    auto* const original = dynamic_cast<CZavuRibbonColorButton*>(pOriginal.Get());
    // A copy in the popup may be gone when the call runs, so the original is preferred. The weak
    // pointer turns the call into nothing if its target has gone too.
    const CZavuWeakPtr<CZavuRibbonColorButton> target(original ? original : this);
    // The popup has to be gone: a dialog over it would go with it.
    windows::RunLater([target] {
        if (target) {
            target->AskForColor();
        }
    });
}

void CZavuRibbonColorButton::AskForColor() {
    CWnd* const frame = GetTopLevelFrame();
    // The dialog needs a real colour to start with, so the automatic one stands in for CLR_NONE.
    CZavuColorDialog dialog(m_Color == CLR_NONE ? m_clrAutomatic : m_Color, 0, frame ? frame : GetParentWnd());
    if (dialog.DoModal() == IDOK) {
        SetColor(dialog.GetColor());
        // After SetColor, so that whoever handles the command reads the new colour. Cancelling
        // neither changes nor reports anything.
        NotifyCommand(FALSE);
    }
}

LRESULT CZavuRibbonColorButton::NotifyHighlightListItem(int index) {
    // Set before the base class passes the highlight on, so that GetHighlightedColor already
    // answers for this box.
    m_clrHighlighted = GetColorByIndex(index);
    return CZavuRibbonPaletteButton::NotifyHighlightListItem(index);
}

CString CZavuRibbonColorButton::GetIconToolTip(const CZavuRibbonPaletteIcon* icon) const {
    const COLORREF color = GetColorByIndex(icon->nIndex);
    return color == CLR_NONE ? CZavuRibbonPaletteButton::GetIconToolTip(icon) : CZavuToolBarColorButton::NameOf(color);
}

// ---- drawing ----

void CZavuRibbonColorButton::DrawImage(CDC* dc, ImageKind kind, CRect place) {
    // An original draws the image of its copies, with the stripe.
    if (m_bPlainImage || dynamic_cast<CZavuRibbonColorButton*>(pOriginal.Get())) {
        CZavuRibbonPaletteButton::DrawImage(dc, kind, place);
        return;
    }
    constexpr int kStripeHeight = 5;
    constexpr COLORREF kStripeFrame = RGB(197, 197, 197);
    CRect stripe = place;
    // With a scaled height of 5 the stripe is 4 pixels high, from bottom - 4 to bottom.
    stripe.top = stripe.bottom - GlobalData().Scale(kStripeHeight) + 1;
    if (rect.Width() % 2 == 0) {
        stripe.OffsetRect(1, 0);
    }
    // Moves the image away from the stripe, whose place has been taken from the unmoved rectangle.
    place.OffsetRect(0, -1);
    CZavuRibbonPaletteButton::DrawImage(dc, kind, place);
    const bool isAutomatic = m_Color == CLR_NONE;
    // A disabled button shows grey whatever its colour; otherwise the automatic colour stands in
    // for CLR_NONE.
    const COLORREF fill = IsDisabled() ? GlobalData().clrBarShadow : isAutomatic ? m_clrAutomatic : m_Color;
    CZavuDrawManager(*dc).DrawRect(stripe, fill, m_bFrameAutomaticStripe && isAutomatic ? kStripeFrame : CLR_NONE);
}

void CZavuRibbonColorButton::OnDrawPalette(CDC* dc, CRect place, int image, CZavuRibbonPaletteIcon* icon, COLORREF) {
    const COLORREF color = icon ? GetColorByIndex(image) : m_clrAutomatic;
    // Compared by colour, not by index, so a colour that occurs twice is marked in both boxes.
    const bool isChosen = icon ? m_Color == color : m_Color == CLR_NONE;
    const int inset = icon && !m_columnGroups.empty() ? 0 : Scaled(2);
    BOOL hasTopEdge = TRUE;
    BOOL hasBottomEdge = TRUE;
    if (icon && !m_columnGroups.empty()) {
        if (std::ranges::any_of(m_columnGroups, [image](const BoxRange& range) { return range.Holds(image); })) {
            // Boxes in the middle of a joined column have neither edge and fill their full height,
            // so they touch the ones above and below. Just the ends are drawn in by a pixel.
            hasTopEdge = icon->bFirstRow;
            hasBottomEdge = icon->bLastRow;
            place.top += hasTopEdge ? 1 : 0;
            place.bottom -= hasBottomEdge ? 1 : 0;
        } else {
            // Beside joined columns the other boxes have no vertical inset, so this pixel keeps
            // their rows apart.
            place.bottom -= 1;
        }
    }
    place.DeflateRect(Scaled(2), inset);
    Look()->OnDrawRibbonColorPaletteBox(dc, this, icon, color, place, hasTopEdge, hasBottomEdge,
                                        icon && icon->IsHighlighted(), isChosen, FALSE);
}

// ---- copies ----

void CZavuRibbonColorButton::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonPaletteButton::CopyFrom(source);
    const auto* const button = dynamic_cast<const CZavuRibbonColorButton*>(&source);
    if (!button) {
        return;
    }
    m_Color = button->m_Color;
    m_clrAutomatic = button->m_clrAutomatic;
    m_colors = button->m_colors;
    if (!m_bDocumentColors) {
        m_documentColors = button->m_documentColors;
    }
    m_columnGroups = button->m_columnGroups;
    m_automatic = button->m_automatic;
    m_bAutomaticOnTop = button->m_bAutomaticOnTop;
    m_bFrameAutomaticStripe = button->m_bFrameAutomaticStripe;
    m_other = button->m_other;
    m_strDocument = button->m_strDocument;
    m_bDocumentColors = button->m_bDocumentColors;
    m_bGrouped = button->m_bGrouped;
    m_bPlainImage = button->m_bPlainImage;
    m_sizeBox = button->m_sizeBox;
    // Last, because it reads the box size and the groups copied above.
    ApplyBoxSize();
}
