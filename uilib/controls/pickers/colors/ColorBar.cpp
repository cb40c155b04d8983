/*
 * Runs a grid of colour cells with optional automatic, document and other-colour parts, as a
 * popup, a toolbar or a control in a dialog. Rebuild turns the colour lists and labels into
 * buttons, MarkSelected highlights the chosen ones, and AdjustLocations walks the buttons in that
 * same order to place them. Mouse and keyboard choices meet in OnClick, which may open a dialog
 * first and then hands the colour to Deliver. The selected colour is shared by all these steps;
 * CLR_NONE in it means the automatic colour. Cell size and margins determine the layout, so they
 * must be set before the buttons are placed.
 */
#include "uilib/controls/pickers/colors/ColorBar.h"

#include <algorithm>
#include <cmath>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/GdiObject.h"
#include "platform/base/objects/Archive.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/controls/pickers/colors/ColorQuestion.h"
#include "uilib/controls/pickers/colors/ToolBarColorButton.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/Peers.h"
#include "uilib/toolbars/PopupOwner.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

constexpr int kSystemColors = 20;
constexpr int kSeparatorHeight = 4;

int DivideUp(std::size_t count, int divisor) {
    // Rounds up, so a partly filled row counts: 20 colours in 8 columns need (20 + 7) / 8 = 3
    // rows. The divisor must be positive.
    return (static_cast<int>(count) + divisor - 1) / divisor;
}

/// Only learns whether the command is enabled.
class CZavuColorCCmdUI : public CCmdUI {
public:
    void Enable(BOOL on) override {
        m_bEnabled = on;
        // Tells DoUpdate that a handler has decided, so its fallback for commands without a
        // handler does not overrule the answer.
        m_bEnableChanged = TRUE;
    }
    // The empty overrides keep a handler's check mark or text from reaching the bar, which
    // OnUpdateCmdUI passes as m_pOther.
    void SetCheck(int) override {}
    void SetRadio(BOOL) override {}
    void SetText(LPCTSTR) override {}

    bool m_bEnabled = true;
};

}  // namespace

IMPLEMENT_SERIAL(CZavuColorBar, CZavuPopupMenuBar, 1)

BEGIN_MESSAGE_MAP(CZavuColorBar, CZavuPickerBar)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_GETDLGCODE()
ON_WM_KEYDOWN()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
END_MESSAGE_MAP()

// ---- making ----

CZavuColorBar::CZavuColorBar(CZavuColors colors, COLORREF selected, LPCTSTR automaticLabel, LPCTSTR otherLabel,
                             LPCTSTR documentLabel, CZavuColors documentColors, int columns, int rowsDockedHorizontally,
                             int columnsDockedVertically, COLORREF automatic, UINT command)
    : CZavuPickerBar(command),
      m_colors(std::move(colors)),
      m_documentColors(std::move(documentColors)),
      m_clrSelected(selected),
      m_clrAutomatic(automatic),
      m_strAutomatic(automaticLabel),
      m_strOther(otherLabel),
      m_strDocument(documentLabel),
      m_nColumns(columns),
      m_nRowsDockedHorizontally(rowsDockedHorizontally),
      m_nColumnsDockedVertically(columnsDockedVertically),
      m_bStandAlone(false),
      m_bPopupContent(true) {}

// Makes a bar that stands alone from the contents of another. The constructor it delegates to
// marks the new bar as popup content, so the flags are turned round afterwards.
CZavuColorBar::CZavuColorBar(const CZavuColorBar& source, UINT command)
    : CZavuColorBar(source.m_colors, source.m_clrSelected, source.m_strAutomatic, source.m_strOther,
                    source.m_strDocument, source.m_documentColors, source.m_nColumns, source.m_nRowsDockedHorizontally,
                    source.m_nColumnsDockedVertically, source.m_clrAutomatic, command) {
    m_bSystemDialog = source.m_bSystemDialog;
    m_bStandAlone = true;
    m_bPopupContent = false;
}

int CZavuColorBar::InitColors(CPalette* palette, CZavuColors& colors) {
    const auto handle = static_cast<HPALETTE>(palette ? palette->m_hObject : ::GetStockObject(DEFAULT_PALETTE));
    std::vector<PALETTEENTRY> entries(static_cast<std::size_t>(palette ? palette->GetEntryCount() : kSystemColors));
    // Shrinks the list to the entries really read; if the call fails that is 0, and the result is
    // an empty list.
    entries.resize(::GetPaletteEntries(handle, 0, static_cast<UINT>(entries.size()), entries.data()));
    colors.clear();
    for (const PALETTEENTRY& entry : entries) {
        colors.push_back(RGB(entry.peRed, entry.peGreen, entry.peBlue));
    }
    return static_cast<int>(colors.size());
}

BOOL CZavuColorBar::CreatePalette(const CZavuColors&, CPalette& palette) {
    palette.DeleteObject();
    return FALSE;
}

BOOL CZavuColorBar::Create(CWnd* parent, DWORD style, UINT id, CPalette* palette, int columns,
                           int rowsDockedHorizontally, int columnsDockedVertically) {
    // A bar that already has colours, such as a copied one, keeps them and its own counts; the
    // palette and the three counts passed here are then ignored.
    if (m_colors.empty()) {
        m_nColumns = columns;
        m_nRowsDockedHorizontally = rowsDockedHorizontally;
        m_nColumnsDockedVertically = columnsDockedVertically;
        InitColors(palette, m_colors);
    }
    return CZavuToolBar::Create(parent, style, id);
}

BOOL CZavuColorBar::CreateControl(CWnd* parent, const CRect& place, UINT id, int columns, CPalette* palette) {
    SetLargeIcons(FALSE);
    const CSize room = place.Size() - m_sizeMargin - m_sizeMargin;
    const int count = palette ? palette->GetEntryCount() : kSystemColors;
    // The fewest columns whose rows still fit.
    for (int tried = count; columns <= 0 && tried > 0; --tried) {
        // Compares the height of square cells with the room. For 20 colours in 100 by 70, six
        // columns give 3 * 16 = 48 and five give 4 * 20 = 80, so six are taken. Row counts are
        // rounded down here.
        if (count / tried * (room.cx / tried) > room.cy) {
            columns = tried + 1;
        }
    }
    // If no tried number was too tall, -1 leaves the choice to GetColumnsAndRows.
    if (!Create(parent, kControlStyle, id, palette, columns > 0 ? columns : -1)) {
        return FALSE;
    }
    BecomeControl(place, id);
    // Asked only now, because being inside a frame depends on the window and its parent.
    if (!IsInFrame()) {
        windows::SetKeyboardUse(m_hWnd, windows::KeyboardUse::Own);
    }
    // Comes last, as it measures the finished client area and needs the colours that Create
    // loaded.
    FitCellsToClient(TRUE, TRUE);
    return TRUE;
}

int CZavuColorBar::OnCreate(LPCREATESTRUCT create) {
    if (CZavuPickerBar::OnCreate(create) == -1) {
        return -1;
    }
    m_sizeCell = CZavuToolBar::GetMenuImageSize();
    if (const CFont* const font = GetFont()) {
        CClientDC dc(this);
        const CZavuSelected selected(&dc, font->m_hObject);
        TEXTMETRIC metrics{};
        dc.GetTextMetrics(&metrics);
        // A cell must hold both a menu image and a letter. An image of 16 by 16 and a text height
        // of 18 give 18, and with the extra pixel below 19 by 19.
        const LONG letter = std::max(metrics.tmHeight, metrics.tmAveCharWidth);
        m_sizeCell = CSize(std::max(m_sizeCell.cx, letter), std::max(m_sizeCell.cy, letter));
    }
    m_sizeCell += CSize(1, 1);
    Rebuild();
    return 0;
}

void CZavuColorBar::OnDestroy() {
    // Only a bar opened by a popup owner hands the focus back here; without a popup there is no
    // owner.
    const CZavuPopupOwner* const owner = GetPopupOwner();
    if (CWnd* const window = owner ? owner->GetParentWnd() : nullptr) {
        window->SetFocus();
    }
    CZavuPickerBar::OnDestroy();
}

// ---- what it shows ----

void CZavuColorBar::EnableAutomaticButton(LPCTSTR label, COLORREF automatic, BOOL enable) {
    m_clrAutomatic = automatic;
    // An empty label is what switches the button off, because Rebuild adds it only for a label
    // with text. EnableOtherButton works the same way.
    m_strAutomatic = enable ? label : nullptr;
    Rebuild();
    RecalcLayout();
}

void CZavuColorBar::EnableOtherButton(LPCTSTR label, BOOL libraryDialog, BOOL enable) {
    m_bSystemDialog = !libraryDialog;
    m_strOther = enable ? label : nullptr;
    Rebuild();
    RecalcLayout();
}

void CZavuColorBar::SetVertMargin(int margin) {
    m_sizeMargin.cy = margin;
    RecalcLayout();
}

void CZavuColorBar::SetHorzMargin(int margin) {
    m_sizeMargin.cx = margin;
    RecalcLayout();
}

// Replaces all buttons, so button pointers and indices from before are no longer valid. The order
// of insertion matters: Placer relies on it to put the custom cell beside the other-colour button.
void CZavuColorBar::Rebuild() {
    // Before there is a window the settings are merely stored; OnCreate builds the buttons from
    // them.
    if (!m_hWnd) {
        return;
    }
    const auto add = [this](auto... arguments) {
        auto button = std::make_unique<CZavuToolBarColorButton>(arguments...);
        // New buttons must take over the current state, because OnUpdateCmdUI touches the styles
        // only when that state changes.
        button->nStyle = m_bEnabled ? 0 : TBBS_DISABLED;
        InsertButton(std::move(button));
    };
    RemoveAllButtons();
    if (!m_strAutomatic.IsEmpty()) {
        add(m_clrAutomatic, TRUE, FALSE, m_strAutomatic.GetString());
    }
    for (const COLORREF color : m_colors) {
        add(color);
    }
    if (HasDocumentColors()) {
        InsertSeparator();
        add(m_strDocument.GetString(), TRUE);
        for (const COLORREF color : m_documentColors) {
            add(color, FALSE, FALSE, nullptr, FALSE, TRUE);
        }
    }
    if (!m_strOther.IsEmpty()) {
        InsertSeparator();
        add(CLR_NONE, FALSE, TRUE, m_strOther.GetString());
        // Shows the selected colour when no placed cell has it; MarkSelected keeps its colour up
        // to date.
        add(m_clrSelected, FALSE, FALSE, nullptr, FALSE, FALSE, TRUE);
    }
    MarkSelected();
}

CZavuToolBarColorButton* CZavuColorBar::GetColorButton(int index) const {
    // Null for separators, which callers have to expect.
    return dynamic_cast<CZavuToolBarColorButton*>(GetButton(index));
}

void CZavuColorBar::MarkSelected() {
    const bool isInPalette = std::ranges::count(m_colors, m_clrSelected) > 0;
    for (int index = 0; index < GetCount(); ++index) {
        CZavuToolBarColorButton* const button = GetColorButton(index);
        if (!button || button->m_bOther || button->m_bLabel) {
            continue;
        }
        if (button->m_bCustom) {
            button->m_Color = m_clrSelected;
        }
        // A colour found in the palette is highlighted there only. If red is in both the palette
        // and the document colours, the document's red stays plain.
        const bool isSecond = isInPalette && (button->m_bDocument || button->m_bCustom);
        // The automatic button is chosen by CLR_NONE alone, even when a cell has the same colour
        // as m_clrAutomatic.
        button->m_bHighlighted = button->m_bAutomatic
                                     ? m_clrSelected == CLR_NONE
                                     : m_clrSelected != CLR_NONE && button->m_Color == m_clrSelected && !isSecond;
    }
}

void CZavuColorBar::SetColor(COLORREF color) {
    // Stores the colour even without a window; the rest is skipped if nothing changed or there is
    // nothing to show.
    if (std::exchange(m_clrSelected, color) == color || !m_hWnd) {
        return;
    }
    MarkSelected();
    // The selection decides whether the custom cell has a place, so the buttons are laid out
    // again.
    AdjustLocations();
    // Keyboard movement starts from the first highlighted button. The custom cell does not count,
    // so a colour shown only there leaves -1.
    iHighlighted = -1;
    for (int index = 0; index < GetCount() && iHighlighted < 0; ++index) {
        const CZavuToolBarColorButton* const button = GetColorButton(index);
        iHighlighted = button && button->m_bHighlighted && !button->m_bCustom ? index : -1;
    }
    RedrawWindow();
}

// ---- layout ----

CSize CZavuColorBar::GetColumnsAndRows(BOOL vertical) const {
    const bool isDocked = m_bStandAlone && !IsFloating();
    if (isDocked && !vertical && m_nRowsDockedHorizontally > 0) {
        // Docked horizontally, the rows are fixed and the columns follow: 20 colours in 2 rows
        // make 10 columns.
        return {DivideUp(m_colors.size(), m_nRowsDockedHorizontally), m_nRowsDockedHorizontally};
    }
    int columns = isDocked && m_nColumnsDockedVertically > 0 ? m_nColumnsDockedVertically : m_nColumns;
    if (columns <= 0) {
        // Without a set number the grid is nearly square: 20 colours give 4 + 1 = 5 columns and 4
        // rows.
        columns = static_cast<int>(std::sqrt(m_colors.size())) + 1;
    }
    return {columns, DivideUp(m_colors.size(), columns)};
}

// Height of everything besides the palette cells and the outer margins. It uses the current cell
// height, so it changes while FitCellsToClient is searching.
int CZavuColorBar::GetExtraHeight(int columns) const {
    const bool hasOther = !m_strOther.IsEmpty();
    int height = !m_strAutomatic.IsEmpty() ? GetTextRowHeight() : hasOther ? m_sizeMargin.cy : 0;
    height += hasOther ? GetTextRowHeight() : 0;
    if (HasDocumentColors() && ShowsDocumentColors()) {
        // There are 0 columns when rows are fixed and the palette is empty; the lower limit of 1
        // prevents a division by zero.
        const int rows = DivideUp(m_documentColors.size(), std::max(columns, 1));
        height += GlobalData().Scale(kSeparatorHeight) + rows * m_sizeCell.cy + GetTextRowHeight() + m_sizeMargin.cy;
    }
    return height;
}

CSize CZavuColorBar::CalcSize(BOOL vertical) {
    const CSize grid = GetColumnsAndRows(vertical);
    // Five columns of 19 with a margin of 4 are 95 + 8 = 103 wide.
    return {grid.cx * m_sizeCell.cx + 2 * m_sizeMargin.cx,
            GetExtraHeight(grid.cx) + grid.cy * m_sizeCell.cy + 2 * m_sizeMargin.cy};
}

void CZavuColorBar::FitCellsToClient(BOOL square, BOOL center) {
    // Without colours the grid would have no rows, its height would not grow with the cells, and
    // the first search below could run forever.
    if (!m_hWnd || m_colors.empty()) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    // Each side grows to the first length that does not fit; one less would, and one more pixel is left spare.
    for (m_sizeCell.cy = 1; CalcSize(TRUE).cy <= client.Height();) {
        ++m_sizeCell.cy;
    }
    for (m_sizeCell.cx = 1; CalcSize(TRUE).cx <= client.Width();) {
        ++m_sizeCell.cx;
    }
    // Five columns in a width of 100 without margins stop the search at 21, since 105 is too wide;
    // 21 - 2 leaves 19. A cell never gets smaller than 1.
    m_sizeCell = CSize(std::max<LONG>(m_sizeCell.cx - 2, 1), std::max<LONG>(m_sizeCell.cy - 2, 1));
    if (square) {
        m_sizeCell.cx = m_sizeCell.cy = std::min(m_sizeCell.cx, m_sizeCell.cy);
    }
    // Measured with the final cell size; Placer insets its area by half of what is left over.
    const CSize spare = center ? client.Size() - CalcSize(TRUE) : CSize(0, 0);
    m_sizeOffset = CSize(spare.cx / 2, spare.cy / 2);
    AdjustLocations();
}

/// Gives the buttons their places, one after the other.
class CZavuColorBar::Placer {
public:
    // The custom cell is left out at first only if the automatic button exists and is the current
    // choice.
    explicit Placer(const CZavuColorBar& bar)
        : m_bar(bar), m_bShowsCustom(bar.m_strAutomatic.IsEmpty() || bar.m_clrSelected != CLR_NONE) {
        bar.GetClientRect(&m_area);
        m_area.DeflateRect(bar.m_sizeMargin + bar.m_sizeOffset);
        m_pen = m_area.TopLeft();
    }

    // Must be called once per button, in the order of the bar. An empty rectangle means that the
    // button is not shown.
    CRect Place(const CZavuToolbarButton& button) {
        const auto* const piece = dynamic_cast<const CZavuToolBarColorButton*>(&button);
        if (!piece) {
            // When the document colours are hidden, two separators follow each other directly; the
            // second gets no place.
            return std::exchange(m_bAfterSeparator, true) ? CRect() : PlaceSeparator();
        }
        if ((piece->m_bDocument && !m_bar.ShowsDocumentColors()) || (piece->m_bCustom && !m_bShowsCustom)) {
            return {};
        }
        m_bAfterSeparator = false;
        return piece->IsTextRow() ? PlaceTextRow(piece->m_bOther) : PlaceCell(*piece);
    }

private:
    CRect TakeRow(int height) {
        // The pen is still to the right of a row of cells, so that row is closed before a strip of
        // full width begins.
        if (m_pen.x > m_area.left) {
            m_pen = CPoint(m_area.left, m_pen.y + m_bar.m_sizeCell.cy + m_bar.m_sizeMargin.cy);
        }
        m_pen.y += height;
        return {m_area.left, m_pen.y - height, m_area.right, m_pen.y};
    }

    CRect PlaceSeparator() {
        CRect line = TakeRow(GlobalData().Scale(kSeparatorHeight));
        // The line is 2 pixels thick, while the pen has moved on by the whole scaled separator
        // height.
        line.bottom = line.top + 2;
        return line;
    }

    CRect PlaceTextRow(bool isOther) {
        CRect row = TakeRow(m_bar.GetTextRowHeight() - m_bar.m_sizeMargin.cy / 2);
        if (isOther && m_bShowsCustom) {
            row.right -= m_bar.m_sizeCell.cx;
            // Puts the pen at the freed end of the row, centred vertically, for the custom cell
            // that comes next. With a row of 24 and a cell of 18 it starts 3 pixels down.
            m_pen = CPoint(row.right, row.top + (row.Height() - m_bar.m_sizeCell.cy) / 2);
        }
        if (isOther) {
            row.DeflateRect(m_bar.m_sizeMargin.cx / 2, m_bar.m_sizeMargin.cy / 2);
        }
        return row;
    }

    CRect PlaceCell(const CZavuToolBarColorButton& cell) {
        const CSize size = m_bar.m_sizeCell;
        // At the start of a row a cell is placed even if it is too wide, since a new row would
        // offer no more space.
        if (m_pen.x + size.cx > m_area.right && m_pen.x > m_area.left) {
            m_pen = CPoint(m_area.left, m_pen.y + size.cy);
        }
        // Once a placed cell shows the selected colour the custom cell is not needed. Hidden
        // document colours never get here and do not count.
        m_bShowsCustom = m_bShowsCustom && cell.m_Color != m_bar.m_clrSelected;
        return {std::exchange(m_pen, m_pen + CSize(size.cx, 0)), size};
    }

    const CZavuColorBar& m_bar;
    CRect m_area;
    CPoint m_pen;
    bool m_bShowsCustom;
    bool m_bAfterSeparator = false;
};

void CZavuColorBar::AdjustLocations() {
    // bNoLayoutOnSize suspends the placing; whoever sets it has to lay out again later.
    if (!m_hWnd || bNoLayoutOnSize) {
        return;
    }
    Placer placer(*this);
    for (const auto& button : buttons) {
        button->SetRect(placer.Place(*button));
    }
    InvalidateTooltips();
}

// ---- choosing ----

CZavuPopupOwner* CZavuColorBar::GetPopupOwner() const {
    return GetPopup() ? GetPopup()->pParentRibbonElement : nullptr;
}

CZavuColorMenuButton* CZavuColorBar::GetMenuButton() const {
    return GetPopup() ? dynamic_cast<CZavuColorMenuButton*>(GetPopup()->pParentBtn) : nullptr;
}

BOOL CZavuColorBar::OnClick(CZavuToolbarButton* button) {
    const auto* const piece = dynamic_cast<CZavuToolBarColorButton*>(button);
    // Separators, labels and disabled buttons refuse the click.
    if (!piece || piece->m_bLabel || piece->IsDisabled()) {
        return FALSE;
    }
    // The automatic button delivers CLR_NONE, not the colour it displays.
    COLORREF color = piece->m_bAutomatic ? CLR_NONE : piece->m_Color;
    if (!piece->m_bOther || AskForOtherColor(ButtonToIndex(button), color)) {
        Deliver(color);
    }
    return TRUE;
}

bool CZavuColorBar::AskForOtherColor(int buttonIndex, COLORREF& color) {
    // The dialog runs its own message loop, during which the bar can be destroyed; after it no
    // member may be touched until this has been checked.
    const CZavuWeakPtr alive(this);
    SetInCommand(TRUE);
    if (CZavuPopupMenu* const popup = GetPopup()) {
        // An open popup is only hidden, not closed, because the bar inside it is still needed to
        // deliver the result.
        popup->ShowWindow(SW_HIDE);
        CZavuPopupMenu::ActivatePopupMenu(TopLevelFrameOf(this), nullptr);
    }
    RedrawButton(buttonIndex);
    // CLR_NONE is not a colour that a dialog can start from, so the automatic one takes its place.
    const BOOL isChosen = OpenColorDialog(m_clrSelected == CLR_NONE ? m_clrAutomatic : m_clrSelected, color);
    if (!alive) {
        return false;
    }
    SetInCommand(FALSE);
    if (!isChosen) {
        GetPopup() ? InvokeCommand(0, nullptr) : FocusFrame();
    }
    return isChosen;
}

BOOL CZavuColorBar::OpenColorDialog(COLORREF initial, COLORREF& result) {
    CZavuColorMenuButton* const button = GetMenuButton();
    // The menu button that opened the popup decides which dialog appears; only without one does
    // m_bSystemDialog count.
    return button ? button->OpenColorDialog(initial, &result) : AskForColor(initial, m_bSystemDialog, result);
}

// Reports the colour to whoever opened the bar: a menu button, a popup owner or, with neither, the
// bar's own owner by WM_COMMAND.
void CZavuColorBar::Deliver(COLORREF color) {
    const CZavuWeakPtr alive(this);
    if (CZavuColorMenuButton* const button = GetMenuButton()) {
        button->SetColor(color, TRUE);
        InvokeCommand(button->nCommandId, button);
        return;
    }
    if (CZavuPopupOwner* const owner = GetPopupOwner()) {
        owner->OnPopupColor(color);
    } else {
        SetColor(color);
        for (CZavuColorMenuButton* const button : ButtonsOfCommand<CZavuColorMenuButton>(m_nCommandId)) {
            button->SetColor(color, FALSE);
        }
        // The table, the bar and the menu buttons of the command all have the new colour before
        // WM_COMMAND is sent, so its handler can read it from any of them.
        CZavuColorMenuButton::ColorsByCommand[m_nCommandId] = color;
        GetOwner()->SendMessage(WM_COMMAND, m_nCommandId);
    }
    // Handlers called above may have destroyed the bar.
    if (alive) {
        GetPopup() ? CloseParent() : FocusFrame();
    }
}

bool CZavuColorBar::IsInFrame() {
    const CFrameWnd* const frame = TopLevelFrameOf(this);
    return frame && (IsFloating() || frame->IsChild(this));
}

void CZavuColorBar::FocusFrame() {
    // A control in a dialog does not send the keyboard to another window.
    if (IsInFrame()) {
        windows::ReturnKeyboard();
    }
}

BOOL CZavuColorBar::OnKey(UINT key) {
    // Enter chooses only when a button is highlighted; other keys, and Enter without one, go to
    // the base class.
    if (key != VK_RETURN || !GetHighlightedButton()) {
        return CZavuPickerBar::OnKey(key);
    }
    ShowIdlePrompt();
    OnClick(GetHighlightedButton());
    return TRUE;
}

void CZavuColorBar::OnKeyDown(UINT key, UINT, UINT) {
    // Where it has the keyboard itself; a dialog keeps Enter, so the space bar chooses too.
    key = InReadingDirection(*this, key);
    // Left and Right become Up and Down after the reading direction has been applied, so that step
    // must come first.
    OnKey(key == VK_SPACE ? VK_RETURN : key == VK_RIGHT ? VK_DOWN : key == VK_LEFT ? VK_UP : key);
}

void CZavuColorBar::OnLButtonDown(UINT keys, CPoint point) {
    if (const int button = HitTest(point); button >= 0) {
        // The base class does not see a press on a button; choosing waits for the release.
        m_buttonPress.Begin(*this, button);
    } else if (!bCustomizeMode && !GetPopup()) {
        CZavuToolBar::OnLButtonDown(keys, point);
    }
}

void CZavuColorBar::OnLButtonUp(UINT keys, CPoint point) {
    const int button = HitTest(point);
    // The press may slide to another color, and one stroke may open the popup and choose in it.
    const bool isMeant = m_buttonPress || GetPopup();
    m_buttonPress.End();
    // Takes the button under the pointer at release. It is -1 when no press began here and there
    // is no popup, during a drag, or while toolbars are being customised, unless the bar is a
    // control.
    iPressed = !isMeant || (bCustomizeMode && !m_bIsControl) || IsInDragMode() ? -1 : button;
    CZavuToolBar::OnLButtonUp(keys, point);
}

void CZavuColorBar::OnLButtonDblClk(UINT keys, CPoint point) {
    if (HitTest(point) >= 0) {
        // Windows sends the second of two quick clicks as a double click; treated as a press, it
        // can choose a colour as well.
        OnLButtonDown(keys, point);
    } else if (!bCustomizeMode && !GetPopup()) {
        CZavuToolBar::OnLButtonDblClk(keys, point);
    }
}

void CZavuColorBar::OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) {
    if (target && IsRealCommand(m_nCommandId)) {
        CZavuColorCCmdUI state;
        state.m_nID = m_nCommandId;
        state.m_pOther = this;
        state.DoUpdate(bRouteCommandsViaFrame ? target : GetCommandTarget(), disableIfNoHandler && bDisableIfNoHandler);
        // Styles are changed and the bar redrawn only when the answer differs from the last one.
        if (std::exchange(m_bEnabled, state.m_bEnabled) != state.m_bEnabled) {
            for (const auto& button : buttons) {
                // Replaces the disabled bit alone and keeps the other style bits.
                button->nStyle = (button->nStyle & ~TBBS_DISABLED) | (m_bEnabled ? 0 : TBBS_DISABLED);
            }
            RedrawWindow();
        }
    }
    CZavuPickerBar::OnUpdateCmdUI(target, disableIfNoHandler);
}

// ---- saved state ----

void CZavuColorBar::Serialize(CArchive& archive) {
    CZavuToolBar::Serialize(archive);
    // The flags pass through BOOL variables, which fixes their size in the archive.
    BOOL standAlone = m_bStandAlone;
    BOOL systemDialog = m_bSystemDialog;
    if (archive.IsStoring()) {
        archive << m_nColumns << m_nRowsDockedHorizontally << m_nColumnsDockedVertically << m_clrAutomatic;
        archive << m_strAutomatic << m_strOther << m_strDocument << standAlone << m_nCommandId << systemDialog;
        WriteColors(archive, m_colors);
        return;
    }
    // Must read in exactly the order of writing above. The selected colour and the document
    // colours are not stored.
    archive >> m_nColumns >> m_nRowsDockedHorizontally >> m_nColumnsDockedVertically >> m_clrAutomatic;
    archive >> m_strAutomatic >> m_strOther >> m_strDocument >> standAlone >> m_nCommandId >> systemDialog;
    m_colors = ReadColors(archive);
    m_bStandAlone = standAlone;
    m_bSystemDialog = systemDialog;
    constexpr int kMostCells = 0x7FFF;
    // Limits the counts so that products with the cell size stay within int: 32767 * 19 is 622573.
    // Values of 0 or less pass and mean that no count is set.
    for (int* const count : {&m_nColumns, &m_nRowsDockedHorizontally, &m_nColumnsDockedVertically}) {
        *count = std::min(*count, kMostCells);
    }
    Rebuild();
    AdjustLocations();
}

void WriteColors(CArchive& archive, const CZavuColors& colors) {
    archive << static_cast<int>(colors.size());
    for (const COLORREF color : colors) {
        archive << color;
    }
}

CZavuColors ReadColors(CArchive& archive) {
    int count = 0;
    archive >> count;
    // One by one: a damaged count ends at the end of the data.
    CZavuColors colors;
    // A count of 0 or less reads nothing and gives an empty list.
    while (std::ssize(colors) < count) {
        archive >> colors.emplace_back();
    }
    return colors;
}
