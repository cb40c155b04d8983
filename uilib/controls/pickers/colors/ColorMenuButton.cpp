/*
 * A toolbar button that drops a colour palette and paints the current colour as a stripe under its
 * image. m_options holds what the palette offers; CreatePopupMenu turns it into a new popup each
 * time, asking the frame for the document's colours on the way. The colour belongs to the command
 * and not to one button: SetColor records it in ColorsByCommand and, when asked to notify, passes
 * it to the command's other buttons and bars. Serialize saves the options but not the colour.
 */
#include "uilib/controls/pickers/colors/ColorMenuButton.h"

#include "platform/base/objects/Archive.h"
#include "platform/base/objects/List.h"
#include "uilib/controls/pickers/colors/ColorPopup.h"
#include "uilib/controls/pickers/colors/ColorQuestion.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/Peers.h"

IMPLEMENT_SERIAL(CZavuColorMenuButton, CZavuToolbarMenuButton, VERSIONABLE_SCHEMA | 1)

CZavuColorMenuButton::CZavuColorMenuButton(UINT command, LPCTSTR text, CZavuColors colors)
    : CZavuPickerMenuButton(command, nullptr, -1, text) {
    m_options.colors = std::move(colors);
}

void CZavuColorMenuButton::EnableAutomaticButton(LPCTSTR label, COLORREF automatic, BOOL enable) {
    // The label and colour are stored even when the row is turned off; CreatePopupMenu looks at
    // the flag and then passes no label.
    m_options.hasAutomatic = enable;
    m_options.automaticLabel = label;
    m_options.automatic = automatic;
}

void CZavuColorMenuButton::EnableOtherButton(LPCTSTR label, BOOL libraryDialog, BOOL enable) {
    m_options.hasOther = enable;
    m_options.otherLabel = label;
    m_options.systemDialog = !libraryDialog;
}

void CZavuColorMenuButton::EnableDocumentColors(LPCTSTR label, BOOL enable) {
    m_options.hasDocumentColors = enable;
    m_options.documentLabel = label;
}

void CZavuColorMenuButton::SetColumns(int columns, int columnsDockedVertically, int rowsDockedHorizontally) {
    m_options.columns = columns;
    m_options.columnsDockedVertically = columnsDockedVertically;
    m_options.rowsDockedHorizontally = rowsDockedHorizontally;
}

// ---- the colour ----

void CZavuColorMenuButton::SetColor(COLORREF color, BOOL notify) {
    // The map is updated even without notify, so it holds the colour set last in either case.
    ColorsByCommand[nCommandId] = m_Color = color;
    Invalidate();
    if (!notify) {
        return;
    }
    for (CZavuColorMenuButton* const other : ButtonsOfCommand<CZavuColorMenuButton>(nCommandId, this)) {
        // FALSE keeps the others from notifying in turn; with TRUE, two buttons of one command
        // would call each other without end.
        other->SetColor(color, FALSE);
    }
    for (CZavuColorBar* const bar : BarsOfCommand<CZavuColorBar>(nCommandId)) {
        bar->SetColor(color);
    }
}

BOOL CZavuColorMenuButton::OpenColorDialog(COLORREF initial, COLORREF* result) {
    return AskForColor(initial, m_options.systemDialog, *result);
}

CZavuColors CZavuColorMenuButton::AskForDocumentColors() const {
    CList<COLORREF, COLORREF> answer;
    // The answer stays empty when document colours are off, the button has no parent, or no frame
    // is found.
    if (const CFrameWnd* const frame =
            m_options.hasDocumentColors && pParentWnd ? TopLevelFrameOf(pParentWnd) : nullptr) {
        // SendMessage returns only when the frame has handled it, so the list can live on the
        // stack.
        frame->SendMessage(DOVAVUDAVE__GETDOCUMENTCOLORS, nCommandId, reinterpret_cast<LPARAM>(&answer));
    }
    CZavuColors colors;
    for (POSITION position = answer.GetHeadPosition(); position;) {
        colors.push_back(answer.GetNext(position));
    }
    return colors;
}

CZavuPopupMenu* CZavuColorMenuButton::CreatePopupMenu() {
    const Options& o = m_options;
    // A null label leaves its row out of the palette. The label is taken by reference because the
    // returned pointer leads into the string in m_options; a copy would be gone on return.
    const auto labelIf = [](BOOL wanted, const CString& label) { return wanted ? label.GetString() : nullptr; };
    auto* const popup =
        new CColorPopup(o.colors, m_Color, labelIf(o.hasAutomatic, o.automaticLabel), labelIf(o.hasOther, o.otherLabel),
                        labelIf(o.hasDocumentColors, o.documentLabel), AskForDocumentColors(), o.columns,
                        o.rowsDockedHorizontally, o.columnsDockedVertically, o.automatic, nCommandId);
    popup->GetMenuBar()->m_bSystemDialog = o.systemDialog;
    // With a parent that is not a toolbar, or with none, the palette's bar keeps its own setting.
    if (const auto* const bar = dynamic_cast<CZavuToolBar*>(pParentWnd)) {
        popup->GetMenuBar()->bDisableIfNoHandler = bar->bDisableIfNoHandler;
    }
    return popup;
}

// ---- copies and saved state ----

void CZavuColorMenuButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuPickerMenuButton::CopyFrom(source);
    // A source of another class gives just the base part, and this button keeps its colour and
    // options.
    if (const auto* const other = dynamic_cast<const CZavuColorMenuButton*>(&source)) {
        ColorsByCommand[nCommandId] = m_Color = other->m_Color;
        m_options = other->m_options;
    }
}

void CZavuColorMenuButton::Serialize(CArchive& archive) {
    CZavuPickerMenuButton::Serialize(archive);
    Options& o = m_options;
    // Loading must read the fields in exactly the order in which they are stored, so a new field
    // needs the same place in both halves.
    if (archive.IsStoring()) {
        WriteColors(archive, o.colors);
        archive << o.columns << o.columnsDockedVertically << o.rowsDockedHorizontally;
        archive << o.hasAutomatic << o.hasOther << o.hasDocumentColors;
        archive << o.automaticLabel << o.otherLabel << o.documentLabel << o.automatic << o.systemDialog;
        return;
    }
    o.colors = ReadColors(archive);
    archive >> o.columns >> o.columnsDockedVertically >> o.rowsDockedHorizontally;
    archive >> o.hasAutomatic >> o.hasOther >> o.hasDocumentColors;
    archive >> o.automaticLabel >> o.otherLabel >> o.documentLabel >> o.automatic >> o.systemDialog;
    for (const CZavuColorMenuButton* const other : ButtonsOfCommand<CZavuColorMenuButton>(nCommandId, this)) {
        // The last button with a colour of its own wins: red, CLR_NONE and blue in turn give blue.
        // If all the others are automatic, m_Color stays.
        m_Color = other->m_Color == CLR_NONE ? m_Color : other->m_Color;
    }
}

// ---- drawing ----

void CZavuColorMenuButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal,
                                  BOOL customizing, BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) {
    constexpr int kStripeHeight = 5;
    // Emptied first, so that a rectangle still empty after the base class has drawn means no image
    // and hence no stripe. Otherwise the place of an earlier drawing could be used again.
    rectImageDrawn.SetRectEmpty();
    CZavuPickerMenuButton::OnDraw(dc, place, images, horizontal, customizing, highlighted, drawBorder, grayDisabled);
    if (rectImageDrawn.IsRectEmpty()) {
        return;
    }
    CRect stripe = rectImageDrawn + CSize(0, 1);
    // The stripe ends one pixel below the image. With an image bottom of 20 and a scaled height of
    // 5 it runs from 16 to 21; with large icons outside a menu the height doubles and it starts at
    // 11.
    stripe.top =
        stripe.bottom - GlobalData().Scale(kStripeHeight) * (CZavuToolBar::bLargeIcons && !bMenuItemMode ? 2 : 1);
    DrawStripe(dc, stripe, highlighted && !customizing && !IsDown() && !IsDisabled() && HasHotImageShadow());
}

void CZavuColorMenuButton::DrawStripe(CDC* dc, CRect stripe, bool raised) const {
    const CZavuGlobalData& data = GlobalData();
    if (raised) {
        // The shadow is filled at the stripe's own place, then the stripe moves a pixel up and
        // left, which leaves the shadow showing at the right and bottom.
        dc->FillSolidRect(stripe, data.clrBarShadow);
        stripe.OffsetRect(-1, -1);
    }
    // Being disabled outranks the colour, and CLR_NONE is painted as the automatic colour.
    const COLORREF color = IsDisabled() ? data.clrBarShadow : m_Color == CLR_NONE ? m_options.automatic : m_Color;
    dc->FillSolidRect(stripe, color);
    if (!CZavuVisualManager::GetInstance()->m_bFlatMenuButtons) {
        dc->Draw3dRect(stripe, data.clrBarShadow, data.clrBarLight);
    } else if (color == data.clrBarFace) {
        // In the flat style a stripe of the bar's own face colour could not be seen, so that one
        // alone gets a dark frame.
        dc->Draw3dRect(stripe, data.clrBarDkShadow, data.clrBarDkShadow);
    }
}
