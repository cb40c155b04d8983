/*
 * Draws controls with the system's visual styles and reports FALSE where it cannot, so the caller
 * can draw them another way. The constructor opens one handle for each class in a table. Most
 * drawing methods turn control flags into a part and state number and hand them to DrawPart, which
 * refuses a null handle. Caption buttons go another way: their picture is fetched from the window
 * theme once and cached until the handles are reopened. A last method classifies the current
 * system theme by its file and colour scheme names.
 */
#include "uilib/themes/WinXPThemeManager.h"

#include <algorithm>
#include <utility>

#include "platform/app/core/WinThread.h"
#include "platform/app/core/Wnd.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ProgressShare.h"
#include "uilib/foundation/images/ControlRenderer.h"
#include "uilib/themes/ControlState.h"

// Each row ties a class name to the member that holds its handle. Opening and closing both walk
// this table, so a handle without a row here is neither opened nor released.
const CZavuWinXPThemeManager::ThemeClass CZavuWinXPThemeManager::kThemeClasses[] = {
    {u"WINDOW", &CZavuWinXPThemeManager::m_hThemeWindow},
    {u"TOOLBAR", &CZavuWinXPThemeManager::m_hThemeToolBar},
    {u"BUTTON", &CZavuWinXPThemeManager::m_hThemeButton},
    {u"STATUS", &CZavuWinXPThemeManager::m_hThemeStatusBar},
    {u"REBAR", &CZavuWinXPThemeManager::m_hThemeRebar},
    {u"COMBOBOX", &CZavuWinXPThemeManager::m_hThemeComboBox},
    {u"PROGRESS", &CZavuWinXPThemeManager::m_hThemeProgress},
    {u"HEADER", &CZavuWinXPThemeManager::m_hThemeHeader},
    {u"SCROLLBAR", &CZavuWinXPThemeManager::m_hThemeScrollBar},
    {u"EXPLORERBAR", &CZavuWinXPThemeManager::m_hThemeExplorerBar},
    {u"TREEVIEW", &CZavuWinXPThemeManager::m_hThemeTree},
    {u"STARTPANEL", &CZavuWinXPThemeManager::m_hThemeStartPanel},
    {u"TASKBAND", &CZavuWinXPThemeManager::m_hThemeTaskBand},
    {u"TASKBAR", &CZavuWinXPThemeManager::m_hThemeTaskBar},
    {u"SPIN", &CZavuWinXPThemeManager::m_hThemeSpin},
    {u"TAB", &CZavuWinXPThemeManager::m_hThemeTab},
    {u"TOOLTIP", &CZavuWinXPThemeManager::m_hThemeToolTip},
    {u"TRACKBAR", &CZavuWinXPThemeManager::m_hThemeTrack},
    {u"MENU", &CZavuWinXPThemeManager::m_hThemeMenu},
    {u"NAVIGATION", &CZavuWinXPThemeManager::m_hThemeNavigation},
};

CZavuWinXPThemeManager::CZavuWinXPThemeManager() {
    OpenThemeHandles();
}

CZavuWinXPThemeManager::~CZavuWinXPThemeManager() {
    CloseThemeHandles();
}

void CZavuWinXPThemeManager::OpenThemeHandles() {
    CloseThemeHandles();
    // The cached picture came from the window theme just closed, so it goes too; the next caption
    // button drawn loads it anew.
    m_pCaptionButtonRenderer.reset();
    // DrawPart calls DrawThemeBackground without testing it. That works because no handle is
    // opened unless the function exists.
    if (!functions.OpenThemeData || !functions.CloseThemeData || !functions.DrawThemeBackground) {
        return;
    }
    const CWnd* main = AfxGetMainWnd();
    for (const ThemeClass& theme : kThemeClasses) {
        // With no main window yet, the handle is opened for a null window. A class the theme lacks
        // yields null.
        this->*theme.handle = functions.OpenThemeData(main ? main->m_hWnd : nullptr, theme.name);
    }
}

void CZavuWinXPThemeManager::CloseThemeHandles() {
    for (const ThemeClass& theme : kThemeClasses) {
        CloseThemeHandle(this->*theme.handle);
    }
}

void CZavuWinXPThemeManager::CloseThemeHandle(HTHEME& theme) {
    // The member is cleared before the handle is closed, so closing twice does nothing the second
    // time.
    if (const HTHEME handle = std::exchange(theme, nullptr); handle && functions.CloseThemeData) {
        functions.CloseThemeData(handle);
    }
}

COLORREF CZavuWinXPThemeManager::GetPartColor(HTHEME theme, int part, int state, int property,
                                              COLORREF fallback) const {
    COLORREF color = fallback;
    // A missing theme, a missing function and a failed lookup all end in the fallback, even if the
    // failed call wrote to color.
    const bool isKnown =
        theme && functions.GetThemeColor && functions.GetThemeColor(theme, part, state, property, &color) >= 0;
    return isKnown ? color : fallback;
}

BOOL CZavuWinXPThemeManager::DrawCaptionButtonThemed(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted,
                                                     BOOL active) {
    // The picture stacks its frames from top to bottom. Pinning kInactive to 7 makes kFrames 8,
    // the divisor for the frame height: a picture 168 pixels high gives frames of 21.
    enum Frame { kNormal, kHot, kPressed, kDisabled, kInactive = 7, kFrames };
    // The renderer is kept even when no picture could be had, so a failure is not retried on each
    // paint; it lasts until OpenThemeHandles resets the pointer.
    if (!m_pCaptionButtonRenderer) {
        m_pCaptionButtonRenderer = std::make_shared<CZavuControlRenderer>();
        // The picture stays the theme's.
        HBITMAP bitmap = nullptr;
        BITMAP info{};
        if (m_hThemeWindow && functions.GetThemeBitmap &&
            functions.GetThemeBitmap(m_hThemeWindow, WP_MAXBUTTON, 0, TMT_DIBDATA, GBF_DIRECT, &bitmap) >= 0 &&
            ::GetObject(bitmap, sizeof info, &info)) {
            const CRect frame(0, 0, info.bmWidth, std::abs(info.bmHeight) / kFrames);
            m_pCaptionButtonRenderer->Create({bitmap, CLR_NONE, frame, CRect(2, 2, 2, 2)});
        }
    }
    constexpr BYTE kActiveAlpha = 198;
    constexpr BYTE kInactiveAlpha = 120;
    // Inactive outranks disabled, and pressed counts only under the mouse: a button held down with
    // the mouse moved off it gets the normal frame.
    const Frame frame = !active ? kInactive : disabled ? kDisabled : !highlighted ? kNormal : pressed ? kPressed : kHot;
    m_pCaptionButtonRenderer->Draw(dc, rect, frame, active ? kActiveAlpha : kInactiveAlpha);
    return m_pCaptionButtonRenderer->IsValid();
}

// The result tells whether the class is open, not whether the drawing itself succeeded.
BOOL CZavuWinXPThemeManager::DrawPart(HTHEME theme, CDC* dc, int part, int state, const CRect& rect,
                                      const CRect* clip) const {
    if (!theme) {
        return FALSE;
    }
    functions.DrawThemeBackground(theme, dc->m_hDC, part, state, &rect, clip);
    return TRUE;
}

BOOL CZavuWinXPThemeManager::DrawPushButtonThemed(CDC* dc, CRect rect, CZavuButtonState* button, UINT) {
    if (!m_hThemeButton) {
        return FALSE;
    }
    int state = PBS_NORMAL;
    const CWnd* window = button ? button->GetControlWnd() : nullptr;
    if (window && window->GetSafeHwnd()) {
        // A push shows only while the button is also highlighted, whereas any nonzero check state
        // keeps it down without the mouse.
        const bool isDown = (button->IsPushed() && button->IsHighlighted()) || window->SendMessage(BM_GETCHECK) != 0;
        state = !window->IsWindowEnabled()  ? PBS_DISABLED
                : isDown                    ? PBS_PRESSED
                : button->IsHighlighted()   ? PBS_HOT
                : button->IsDefaultButton() ? PBS_DEFAULTED
                                            : PBS_NORMAL;
        // The parent's background must come first: it shows through transparent corners of the
        // themed button and would cover the button if drawn later.
        button->OnDrawParentBackground(dc, rect);
    }
    return DrawPart(m_hThemeButton, dc, BP_PUSHBUTTON, state, rect);
}

BOOL CZavuWinXPThemeManager::DrawProgressBarThemed(CDC* dc, CWnd*, CRect rect, int total, int current, COLORREF,
                                                   COLORREF, COLORREF, BOOL showText) {
    const ProgressShare done(current, total);
    CRect chunk = rect;
    // The chunk grows from the left edge by the done share of the width; the range handed on runs
    // from 0 to total.
    chunk.right = chunk.left + done.Of(rect.Width());
    if (!DrawProgressBarPartsThemed(dc, rect, chunk, FALSE, FALSE, current, 0, total)) {
        return FALSE;
    }
    if (showText && total != 0) {
        const COLORREF former = dc->SetTextColor(GlobalData().clrBtnText);
        dc->DrawText(done.Text(), &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
        dc->SetTextColor(former);
    }
    return TRUE;
}

BOOL CZavuWinXPThemeManager::DrawProgressBarPartsThemed(CDC* dc, CRect bar, CRect chunk, BOOL infinite, BOOL vertical,
                                                        int pos, int min, int max) {
    if (!DrawPart(m_hThemeProgress, dc, vertical ? PP_TRANSPARENTBARVERT : PP_TRANSPARENTBAR, 1, bar)) {
        return FALSE;
    }
    // The empty bar is already drawn, so having nothing to fill is still a success.
    if (chunk.IsRectEmpty() || (infinite ? min == max : pos == min)) {
        return TRUE;
    }
    // The filling starts one pixel inside the bar, at the left or, for a vertical bar, at the
    // bottom. A horizontal chunk from 0 to 50 is drawn from 1 to 50. An infinite chunk keeps its
    // place.
    if (!infinite) {
        (vertical ? chunk.bottom : chunk.left) += vertical ? -1 : 1;
    }
    return DrawPart(m_hThemeProgress, dc, vertical ? PP_FILLVERT : PP_FILL, 1, chunk, &bar);
}

BOOL CZavuWinXPThemeManager::DrawComboDropButtonThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped,
                                                       BOOL highlighted) {
    // The order is the precedence: a disabled button never looks pressed, and an open list
    // outranks the mouse.
    const int state = disabled ? CBXS_DISABLED : dropped ? CBXS_PRESSED : highlighted ? CBXS_HOT : CBXS_NORMAL;
    return DrawPart(m_hThemeComboBox, dc, CP_DROPDOWNBUTTON, state, rect);
}

BOOL CZavuWinXPThemeManager::DrawComboBorderThemed(CDC* dc, CRect rect, BOOL, BOOL dropped, BOOL highlighted) {
    if (!m_hThemeWindow) {
        return FALSE;
    }
    // An idle combo gets no border here, yet the answer is still TRUE.
    if (dropped || highlighted) {
        rect.DeflateRect(1, 1);
        dc->Draw3dRect(&rect, GlobalData().clrHilite, GlobalData().clrHilite);
    }
    return TRUE;
}

void CZavuWinXPThemeManager::DrawRebarBackgroundThemed(CDC* dc, CWnd* bar, CRect rect) {
    if (!m_hThemeRebar) {
        dc->FillRect(&rect, &GlobalData().brBarFace);
        return;
    }
    // One picture lies behind all bars of the frame, so each draws its piece of the whole.
    CWnd* frame = GetParentFrameOfWnd(bar);
    if (!frame) {
        frame = bar->GetParent();
    }
    // When set, the global top-level frame replaces whichever window was found above.
    if (g_pTopLevelFrame) {
        frame = g_pTopLevelFrame;
    }
    CRect whole;
    frame->GetClientRect(&whole);
    // From here on the frame's area is in the bar's coordinates, which are those dc draws in.
    frame->MapWindowPoints(bar, &whole);
    // One that floats has a picture of its own.
    const bool isDocked = ::GetAncestor(*bar, GA_ROOT) == ::GetAncestor(*frame, GA_ROOT);
    // For a docked bar lying 30 pixels below the frame's top, the corner has y = -30, so the bar
    // shows the picture from 30 pixels down and joins its neighbours. A floating bar starts at its
    // own rect.
    const CPoint corner = isDocked ? whole.TopLeft() : rect.TopLeft();
    rect = CRect(corner.x, corner.y, std::max(rect.right, whole.right), std::max(rect.bottom, whole.bottom));
    DrawPart(m_hThemeRebar, dc, 0, 0, rect);
}

namespace {

/// Themes number the states of marks in rows of four: normal, under the mouse, pressed, disabled.
int StateOfMark(int check, BOOL highlighted, BOOL enabled, BOOL pressed) {
    // Disabled outranks pressed, and pressed outranks highlighted. A checked mark (1) under the
    // mouse gives 1 * 4 + 2 = 6.
    return check * 4 + (!enabled ? 4 : pressed ? 3 : highlighted ? 2 : 1);
}

}  // namespace

BOOL CZavuWinXPThemeManager::DrawCheckBoxThemed(CDC* dc, CRect rect, BOOL highlighted, int check, BOOL enabled,
                                                BOOL pressed) {
    // Clamping keeps the state between 1 and 12, whatever check value comes in.
    const int state = StateOfMark(std::clamp(check, 0, 2), highlighted, enabled, pressed);
    return DrawPart(m_hThemeButton, dc, BP_CHECKBOX, state, rect);
}

BOOL CZavuWinXPThemeManager::DrawRadioButtonThemed(CDC* dc, CRect rect, BOOL highlighted, BOOL checked, BOOL enabled,
                                                   BOOL pressed) {
    return DrawPart(m_hThemeButton, dc, BP_RADIOBUTTON, StateOfMark(checked ? 1 : 0, highlighted, enabled, pressed),
                    rect);
}

WinXpTheme CZavuWinXPThemeManager::GetStandardWinXPTheme() {
    constexpr int kRoom = 256;
    WCHAR file[kRoom] = {};
    WCHAR color[kRoom] = {};
    if (!functions.GetCurrentThemeName ||
        functions.GetCurrentThemeName(file, kRoom - 1, color, kRoom - 1, nullptr, 0) < 0) {
        return WinXpTheme_None;
    }
    CString path(file);
    path.MakeLower();
    // With no separator both searches give -1, and Mid(0) keeps the whole string. A path ending in
    // "\luna.msstyles" becomes "luna.msstyles" here and "luna" once the extension is cut.
    CString name = path.Mid(std::max(path.ReverseFind(u'\\'), path.ReverseFind(u'/')) + 1);
    if (const int extension = name.ReverseFind(u'.'); extension >= 0) {
        name = name.Left(extension);
    }
    if (name != u"luna" && name != u"aero") {
        return WinXpTheme_NonStandard;
    }
    if (functions.GetThemeColor && m_hThemeButton) {
        // Themes made by others leave the hint out.
        COLORREF hint = 0;
        constexpr COLORREF kNoHint = 1;
        // A failed lookup and a hint of 1 both count as absent. Without a button handle or the
        // function, this test is skipped and the names alone decide.
        if (functions.GetThemeColor(m_hThemeButton, BP_PUSHBUTTON, 0, TMT_ACCENTCOLORHINT, &hint) < 0 ||
            hint == kNoHint) {
            return WinXpTheme_NonStandard;
        }
    }
    const CString scheme(color);
    if (scheme.CompareNoCase(u"normalcolor") == 0) {
        return WinXpTheme_Blue;
    }
    if (scheme.CompareNoCase(u"homestead") == 0) {
        return WinXpTheme_Olive;
    }
    // The whole path is searched for "royale", folders included, so a metallic scheme from such a
    // path is not taken for silver. Unknown schemes also end as nonstandard.
    return scheme.CompareNoCase(u"metallic") == 0 && path.Find(u"royale") < 0 ? WinXpTheme_Silver
                                                                              : WinXpTheme_NonStandard;
}
