/*
 * Runs a bar of picture buttons built from a toolbar resource. LoadToolBar fills the button list
 * and the pictures, CalcHeight gives buttons and tooltips their places, OnUpdateCmdUI fetches the
 * enabled and checked states, and PressButton posts the command. The customize button, if there is
 * one, is the last in the list, and code that updates or inserts commands stops short of it. After
 * a change to the list, tooltips and places have to be renewed, which ShowChangedButtons does for
 * customizing.
 */
#include "platform/bars/ToolBar.h"

#include <algorithm>
#include <span>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/bars/TooltipManager.h"
#include "platform/bars/VisualManager.h"
#include "platform/base/resources/Resource.h"
#include "platform/controls/common/Face.h"
#include "platform/windows/menus/ClosingPress.h"

IMPLEMENT_DYNAMIC(CMFCToolBar, CMFCBaseToolBar)

BEGIN_MESSAGE_MAP(CMFCToolBar, CMFCBaseToolBar)
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_DESTROY()
END_MESSAGE_MAP()

using controls::Scale;

namespace {

// At 100 %, as is the arrow's width.
constexpr int kSeparatorWidth = 8;
constexpr int kArrowWidth = 14;

/// What the resource begins with; the commands follow.
struct ToolBarHeader {
    // Four 16-bit fields make 8 bytes without gaps, so the command numbers start at offset 8.
    WORD version;
    WORD width;
    WORD height;
    WORD count;
};

/// Passes what an update handler says on to a button.
class ButtonUpdate : public CCmdUI {
public:
    explicit ButtonUpdate(CMFCToolBarButton& button) : button_(button) { m_nID = button.m_nID; }

    void Enable(BOOL on) override {
        // Tells DoUpdate that a handler has decided, so that it leaves the state alone.
        m_bEnableChanged = TRUE;
        Set(button_.m_bEnabled, on != FALSE);
    }
    void SetCheck(int check) override { Set(button_.m_bChecked, check != 0); }
    void SetRadio(BOOL on) override { SetCheck(on); }
    void SetText(LPCTSTR) override {}

    bool hasChanged = false;

private:
    void Set(BOOL& state, BOOL wanted) {
        // Gathers changes over several calls, as one handler may set both the enabled and the
        // checked state.
        hasChanged |= state != wanted;
        state = wanted;
    }

    CMFCToolBarButton& button_;
};

/// The part of a command's string behind the line feed names it, the first one explains it.
CString NameOf(UINT command) {
    // "Open a file\nOpen" has its line feed at 11, so the name is what starts at 12: "Open". A
    // string without a line feed is used whole.
    CString text;
    text.LoadString(command);
    const int end = text.Find(u'\n');
    return end < 0 ? text : text.Mid(end + 1);
}

// Draws a triangle pointing down, row by row. At 100 % there are 4 rows, 7, 5, 3 and 1 pixels
// wide, starting 2 above the middle.
void DrawArrow(CDC& dc, CPoint middle, COLORREF color) {
    const int rows = Scale(4);
    for (int row = 0; row < rows; ++row) {
        const int reach = rows - 1 - row;
        dc.FillSolidRect(middle.x - reach, middle.y - rows / 2 + row, 2 * reach + 1, 1, color);
    }
}

}  // namespace

BOOL CMFCToolBar::CreateEx(CWnd* parent, DWORD, DWORD style, CRect borders, UINT id) {
    // CalcHeight reads the borders, so they are set before there is a window to lay out.
    m_borders = borders;
    if (!CreateBar(parent, style, id)) {
        return FALSE;
    }
    SetWindowText(u"Toolbar");
    return TRUE;
}

BOOL CMFCToolBar::LoadToolBar(UINT resourceId, UINT coldBitmap, UINT, BOOL, UINT, UINT, UINT hotBitmap) {
    const LPCTSTR name = MAKEINTRESOURCE(resourceId);
    const auto data = FindResourceData(AfxFindResourceHandle(name, RT_TOOLBAR), name, RT_TOOLBAR);
    if (data.size() < sizeof(ToolBarHeader)) {
        return FALSE;
    }
    const auto& header = *reinterpret_cast<const ToolBarHeader*>(data.data());
    const auto* const commands = reinterpret_cast<const WORD*>(data.data() + sizeof header);
    // Load cuts the bitmap by this width, so the size has to come first.
    m_images.SetImageSize({header.width, header.height});
    m_hotImages.SetImageSize({header.width, header.height});
    // Up to here a failure leaves the list of buttons as it was.
    if (!m_images.Load(coldBitmap ? coldBitmap : resourceId)) {
        return FALSE;
    }
    if (hotBitmap) {
        m_hotImages.Load(hotBitmap);
    }
    m_buttons.clear();
    // The customize button went with the list. Were the flag kept, the last command would be taken
    // for the arrow.
    m_hasCustomizeButton = false;
    int image = 0;
    for (WORD index = 0; index < header.count; ++index) {
        const UINT command = commands[index];
        // Separators have no picture in the bitmap and do not advance the count: commands 101, 0,
        // 102 get pictures 0, -1 and 1.
        m_buttons.emplace_back(command, command ? image++ : -1, command ? NameOf(command) : CString());
    }
    MakeTips();
    return TRUE;
}

// Builds the tooltips from scratch, with the places known so far; CalcHeight moves them when it
// places the buttons.
void CMFCToolBar::MakeTips() {
    m_tip.reset();
    if (!(GetPaneStyle() & CBRS_TOOLTIPS)) {
        return;
    }
    m_tip = CTooltipManager::CreateToolTip(this);
    for (const CMFCToolBarButton& button : m_buttons) {
        if (button.m_nID != 0) {
            m_tip->AddTool(this, button.m_strText, button.m_rect, button.m_nID);
        }
    }
}

BOOL CMFCToolBar::PreTranslateMessage(MSG* message) {
    if (m_tip) {
        // The tooltip learns of mouse movements only through the messages relayed here.
        m_tip->RelayEvent(message);
    }
    return CMFCBaseToolBar::PreTranslateMessage(message);
}

void CMFCToolBar::OnDestroy() {
    m_tip.reset();
    CMFCBaseToolBar::OnDestroy();
}

// Only the picture size is kept, for all toolbars together.
void CMFCToolBar::SetMenuSizes(SIZE, SIZE image) {
    s_menuImage = image;
}

// ---- customizing ----

void CMFCToolBar::EnableCustomizeButton(BOOL enable, UINT command, const CString& label) {
    // A button from an earlier call is removed first, so calling again replaces it instead of
    // adding a second arrow.
    if (std::exchange(m_hasCustomizeButton, enable)) {
        m_buttons.pop_back();
    }
    if (enable) {
        m_buttons.emplace_back(command, -1, label);
    }
    ShowChangedButtons();
}

void CMFCToolBar::ShowChangedButtons() {
    // The hot index may now mean another button or none at all.
    SetHot(-1);
    // The tips must exist before CalcHeight, which hands them their rectangles. The height it
    // returns does not depend on the buttons and can be ignored.
    MakeTips();
    CalcHeight(0);
    Invalidate();
}

void CMFCToolBar::OnLButtonDown(UINT keys, CPoint point) {
    const int item = HitTest(point);
    // Alt counts only at the moment of the press; letting go of it later does not end the drag.
    m_isDragging = s_isQuickCustomizing && ::GetKeyState(VK_MENU) < 0 && item >= 0 && !IsCustomizeButton(item);
    if (!m_isDragging) {
        CMFCBaseToolBar::OnLButtonDown(keys, point);
        return;
    }
    m_press.Begin(*this);
    // Remembers the dragged button for OnLButtonUp, which passes it to DropButton.
    m_nPressed = item;
    ::SetCursor(::LoadCursor(nullptr, IDC_SIZEALL));
}

void CMFCToolBar::OnLButtonUp(UINT keys, CPoint point) {
    const int dragged = m_isDragging ? m_nPressed : -1;
    if (dragged < 0) {
        CMFCBaseToolBar::OnLButtonUp(keys, point);
        return;
    }
    m_press.End();
    DropButton(dragged, point);
}

void CMFCToolBar::DropButton(int index, CPoint point) {
    // A copy, as the original is erased before it is put back.
    const CMFCToolBarButton button = GetButton(index);
    m_buttons.erase(m_buttons.begin() + index);
    CRect client;
    GetClientRect(&client);
    if (client.PtInRect(point)) {
        const auto liesBehind = [&](const CMFCToolBarButton& other) { return other.m_rect.CenterPoint().x > point.x; };
        // The others still have their places from before the drag. With A, B, C centred at 12, 36
        // and 60, dropping A at x = 40 finds C as the first one behind and gives B, A, C. If none
        // lies behind, the button goes to the end, yet before the customize button. Dropped
        // outside the bar, it is not put back at all.
        m_buttons.insert(std::find_if(m_buttons.begin(), m_buttons.end() - m_hasCustomizeButton, liesBehind), button);
    }
    ShowChangedButtons();
}

// ---- place, state and picture ----

int CMFCToolBar::CalcHeight(int) {
    // With pictures of 16 by 16 and borders of 1, at 100 %, a button measures 16 + 2 * 4 = 24 each
    // way. The first starts at x = 5, y = 3, and the bar is 1 + 1 + 16 + 12 = 30 high, which
    // leaves 3 below the buttons as above them.
    const int padding = Scale(kPadding);
    const CSize image(Scale(m_images.GetImageSize().cx), Scale(m_images.GetImageSize().cy));
    int x = m_borders.left + padding;
    const int y = m_borders.top + padding / 2;
    for (CMFCToolBarButton& button : m_buttons) {
        // Tested before the id, because the customize button has a command too and would get the
        // width of a picture.
        const int width = IsCustomizeButton(static_cast<int>(&button - m_buttons.data())) ? Scale(kArrowWidth)
                          : button.m_nID                                                  ? image.cx + 2 * padding
                                                                                          : Scale(kSeparatorWidth);
        button.m_rect = CRect(x, y, x + width, y + image.cy + 2 * padding);
        x += width;
        if (m_tip && button.m_nID != 0) {
            m_tip->SetToolRect(this, button.m_nID, button.m_rect);
        }
    }
    return m_borders.top + m_borders.bottom + image.cy + 3 * padding;
}

void CMFCToolBar::OnUpdateCmdUI(CFrameWnd* frame, BOOL disableIfNoHandler) {
    UpdateButtons(frame, disableIfNoHandler);
}

void CMFCToolBar::UpdateButtons(CCmdTarget* target, BOOL disableIfNoHandler) {
    bool hasChanged = false;
    // The customize button opens a menu rather than running its command, so handlers have no say
    // in its look.
    for (CMFCToolBarButton& button : std::span(m_buttons).first(m_buttons.size() - m_hasCustomizeButton)) {
        ButtonUpdate update(button);
        update.DoUpdate(target, disableIfNoHandler);
        hasChanged |= update.hasChanged;
    }
    if (hasChanged) {
        Invalidate();
    }
}

void CMFCToolBar::PressButton(int index) {
    EndKeyboard();
    const CMFCToolBarButton& button = GetButton(index);
    if (!IsCustomizeButton(index)) {
        // Posted, so the command runs after the mouse or key handling that led here is done.
        GetOwner()->PostMessage(WM_COMMAND, button.m_nID);
        return;
    }
    CMenu menu;
    menu.CreatePopupMenu();
    menu.AppendMenu(MF_STRING, button.m_nID, button.m_strText);
    CRect place = button.m_rect;
    ClientToScreen(&place);
    menu.TrackPopupMenu(TPM_LEFTALIGN, place.left, place.bottom, GetTopLevelFrame());
    ForgetClosingPress(place);
}

void CMFCToolBar::OnHotChanged() {
    // The status bar explains what the button would do.
    if (CFrameWnd* const frame = GetTopLevelFrame(); frame && (GetPaneStyle() & CBRS_FLYBY)) {
        // With no hot button, the idle message replaces the last explanation.
        frame->SetMessageText(m_nHot >= 0 ? GetButton(m_nHot).m_nID : AFX_IDS_IDLEMESSAGE);
    }
}

void CMFCToolBar::OnDrawBar(CDC* dc, const CRect&) {
    CMFCVisualManager* const look = CMFCVisualManager::GetInstance();
    for (int index = 0; index < GetCount(); ++index) {
        const CMFCToolBarButton& button = GetButton(index);
        if (button.m_nID == 0) {
            look->OnDrawSeparator(dc, this, button.m_rect);
            continue;
        }
        // A disabled button never looks hot, nor pressed by the mouse, but a checked one keeps its
        // pressed look even when disabled.
        const bool isHot = index == m_nHot && button.m_bEnabled;
        const auto state = (isHot && index == m_nPressed) || button.m_bChecked ? CMFCVisualManager::ButtonsIsPressed
                           : isHot                                             ? CMFCVisualManager::ButtonsIsHighlighted
                                                                               : CMFCVisualManager::ButtonsIsRegular;
        look->OnFillButtonInterior(dc, button.m_rect, state);
        look->OnDrawButtonBorder(dc, button.m_rect, state);
        if (IsCustomizeButton(index)) {
            DrawArrow(*dc, button.m_rect.CenterPoint(), look->GetToolbarButtonTextColor(TRUE, state));
            continue;
        }
        CRect image = button.m_rect;
        image.DeflateRect(Scale(kPadding), Scale(kPadding));
        // Hot pictures may be missing or too few: with 5 of them, picture 5 comes from the normal
        // ones.
        CMFCToolBarImages& images = isHot && m_hotImages.GetCount() > button.GetImage() ? m_hotImages : m_images;
        images.Draw(dc, button.GetImage(), image, !button.m_bEnabled);
    }
}
