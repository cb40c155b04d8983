/*
 * Turns the system's button into an owner-drawn one and keeps its kind, check, press and hover in
 * members. The kind is read from the style before the type bits are overwritten, so afterwards
 * only the members know it. Mouse messages update the press state and go on to the base class,
 * whose control sends the click; keys, the repeat timer and click-on-press send it through
 * SendClick. Parents may destroy the button while they handle a notification, so code that goes on
 * afterwards holds a weak pointer and tests it first.
 */
#include "uilib/controls/buttons/Button.h"

#include <optional>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/base/resources/Resource.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/foundation/images/PngImage.h"

namespace {

constexpr UINT_PTR kRepeatTimer = 1;
// Also a bit: OnUpdateToolTips tests it against a mask of tooltip types.
constexpr UINT kToolTipType = 64;

/// Empty until somebody has decided.
std::optional<bool> theming;

template <class Handle, class Delete>
void DeleteAll(const CZavuButtonImages::Set<Handle>& images, Delete deleteOne) {
    // Hot and disabled pictures are optional, so null handles are passed over.
    for (const Handle image : {images.normal, images.hot, images.disabled}) {
        if (image) {
            deleteOne(image);
        }
    }
}

// Null for a window without a permanent object as well as for one of another class; the walks
// through a radio group skip both.
CZavuButton* ButtonOf(HWND window) {
    return dynamic_cast<CZavuButton*>(CWnd::FromHandlePermanent(window));
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuButton, CButton)

BEGIN_MESSAGE_MAP(CZavuButton, CButton)
ON_WM_CANCELMODE()
ON_WM_CAPTURECHANGED()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_WM_SETCURSOR()
ON_WM_ENABLE()
ON_WM_SIZE()
ON_WM_KILLFOCUS()
ON_WM_TIMER()
ON_WM_DESTROY()
ON_WM_GETDLGCODE()
ON_WM_PAINT()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
ON_MESSAGE(BM_GETCHECK, OnGetCheck)
ON_MESSAGE(BM_SETCHECK, OnSetCheck)
ON_MESSAGE(BM_SETSTYLE, OnSetStyle)
ON_MESSAGE(BM_GETIMAGE, OnGetImage)
ON_MESSAGE(BM_SETIMAGE, OnSetImage)
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
ON_REGISTERED_MESSAGE(ROVA_UPDATETOOLTIPS, OnUpdateToolTips)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetVisualManagerMode)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROBACKSTAGEMMODE, OnSetBackstageMode)
END_MESSAGE_MAP()

// ---- life ----

CZavuButton::~CZavuButton() {
    // Covers an object that goes without OnDestroy having run.
    CZavuToolTipManager::DeleteToolTip(m_pToolTip);
}

void CZavuButton::EnableTheming(BOOL enable) {
    theming = enable != FALSE;
}

BOOL CZavuButton::IsThemingEnabled() {
    return theming.value_or(false);
}

// Only sets the flags of the kind and clears none. A second call with the owner-drawn style
// therefore falls to the default case and keeps what the first one found.
void CZavuButton::InitStyle(DWORD style) {
    // Fills in an undecided value only, so an earlier EnableTheming(FALSE) stands.
    theming = theming.value_or(true);
    switch (style & BS_TYPEMASK) {
        case BS_DEFPUSHBUTTON:
            m_bDefaultButton = true;
            break;
        case BS_CHECKBOX:
            m_bCheckBox = true;
            break;
        case BS_AUTOCHECKBOX:
            m_bCheckBox = m_bAutomatic = true;
            break;
        case BS_RADIOBUTTON:
            m_bRadioButton = true;
            break;
        case BS_AUTORADIOBUTTON:
            m_bRadioButton = m_bAutomatic = true;
            break;
        case BS_3STATE:
            m_bCheckBox = m_bThreeState = true;
            break;
        case BS_AUTO3STATE:
            m_bCheckBox = m_bThreeState = m_bAutomatic = true;
            break;
        default:
            break;
    }
    const DWORD side = style & BS_CENTER;
    const bool isCheckLike = (m_bCheckBox || m_bRadioButton) && (style & BS_PUSHLIKE) == 0;
    if (isCheckLike) {
        m_bTextLeft = (style & BS_LEFTTEXT) != 0;
    }
    // BS_CENTER is BS_LEFT and BS_RIGHT together, so the mask yields either side, both or 0. With
    // 0 a check box or radio button goes left, while a push button keeps the alignment it has.
    if (isCheckLike || side != 0) {
        m_nAlignment = side == BS_RIGHT ? AlignRight : side == BS_CENTER ? AlignCenter : AlignLeft;
    }
}

// Works on the low four type bits. Push buttons (0, 1), check boxes (2, 3) and the automatic radio
// button (9) become 0xB, which is BS_OWNERDRAW. The kinds 4, 5 and 6 keep their bit of value 4 and
// end as 0xF; these are the ones for which IsSelfPainted is true.
DWORD CZavuButton::OwnerDrawnStyle(DWORD style) {
    return (style & ~BS_DEFPUSHBUTTON) | BS_OWNERDRAW;
}

BOOL CZavuButton::PreCreateWindow(CREATESTRUCT& create) {
    const auto style = static_cast<DWORD>(create.style);
    InitStyle(style);
    create.style = static_cast<LONG>(OwnerDrawnStyle(style));
    return CButton::PreCreateWindow(create);
}

void CZavuButton::PreSubclassWindow() {
    // Kept from before the change: InitStyle and TakeImage need the original bits.
    const DWORD style = GetStyle();
    InitStyle(style);
    // Removes all the old bits and adds the new set, so the result is exactly the owner-drawn
    // style.
    ModifyStyle(style, OwnerDrawnStyle(style));
    // Carries the check over, so that a box already checked stays so. Indeterminate sets both
    // flags, as everywhere in this class.
    const auto check = static_cast<UINT>(SendMessage(BM_GETCHECK));
    m_bChecked = check != BST_UNCHECKED;
    m_bIndeterminate = m_bThreeState && check == BST_INDETERMINATE;
    TakeImage(style);
}

/// Of the button that this one takes over. There it stands in the place of the text.
void CZavuButton::TakeImage(DWORD style) {
    const WPARAM kind = (style & BS_ICON) ? IMAGE_ICON : IMAGE_BITMAP;
    // Asks only when the style announces a picture. OnSetImage takes the handle without deleting
    // it, so its owner stays responsible.
    const LRESULT image = (style & (BS_ICON | BS_BITMAP)) ? SendMessage(BM_GETIMAGE, kind) : 0;
    if (image) {
        OnSetImage(kind, image);
        m_bDrawText = false;
    }
}

void CZavuButton::OnDestroy() {
    CZavuToolTipManager::DeleteToolTip(m_pToolTip);
    CButton::OnDestroy();
}

LRESULT CZavuButton::OnSetVisualManagerMode(WPARAM on, LPARAM) {
    m_bVisualManagerStyle = static_cast<BOOL>(on);
    Repaint();
    return 0;
}

// Ignores its arguments, so the message can only turn the mode on.
LRESULT CZavuButton::OnSetBackstageMode(WPARAM, LPARAM) {
    m_bBackstageMode = true;
    return 0;
}

// ---- pictures ----

HBITMAP CZavuButton::LoadBitmapResource(UINT id) {
    // Lets SetImageFromResource pass 0 for pictures that are not there.
    if (id == 0) {
        return nullptr;
    }
    // PNG resources come first; an id that is none is then looked up as an ordinary bitmap.
    if (CZavuPngImage png; png.LoadFromResource(id)) {
        return static_cast<HBITMAP>(png.Detach());
    }
    const LPCTSTR name = MAKEINTRESOURCE(id);
    return static_cast<HBITMAP>(::LoadImage(AfxFindResourceHandle(name, RT_BITMAP), name, IMAGE_BITMAP, 0, 0,
                                            LR_CREATEDIBSECTION | LR_LOADMAP3DCOLORS));
}

void CZavuButton::SetImageFromResource(UINT normalId, UINT hotId, BOOL checked, UINT disabledId) {
    // The bitmaps were loaded just for this call, so autoDelete is TRUE and nobody else has to
    // free them.
    SetImageBitmaps(LoadBitmapResource(normalId), TRUE, LoadBitmapResource(hotId), FALSE, checked,
                    LoadBitmapResource(disabledId));
}

void CZavuButton::SetImageBitmaps(HBITMAP normal, BOOL autoDelete, HBITMAP hot, BOOL grayIsTransparent, BOOL checked,
                                  HBITMAP disabled) {
    const CZavuButtonImages::Set<HBITMAP> bitmaps = {normal, hot, disabled};
    m_Images.SetBitmaps(bitmaps, checked != FALSE, grayIsTransparent != FALSE);
    // Comes last, because SetBitmaps still reads size and colour depth from the handles. They are
    // deleted even if a null `normal` kept the others from being used, so the caller must not
    // touch them again.
    if (autoDelete) {
        DeleteAll(bitmaps, ::DeleteObject);
    }
}

void CZavuButton::SetImageIcons(HICON normal, BOOL autoDelete, HICON hot, BOOL checked, HICON disabled,
                                BOOL keepAlpha) {
    const CZavuButtonImages::Set<HICON> icons = {normal, hot, disabled};
    m_Images.SetIcons(icons, checked != FALSE, keepAlpha != FALSE);
    if (autoDelete) {
        DeleteAll(icons, ::DestroyIcon);
    }
}

void CZavuButton::SetStdImage(int glyph, int colorSet, int disabledGlyph, int disabledColorSet) {
    // Goes through the virtual method, so a derived class can drop what it holds too.
    CleanUp();
    m_Images.SetSign(glyph, colorSet, disabledGlyph, disabledColorSet);
}

// The sender keeps the handle. Only the pictures of the unchecked button are replaced, and a null
// handle clears them.
LRESULT CZavuButton::OnSetImage(WPARAM kind, LPARAM image) {
    if (kind == IMAGE_BITMAP) {
        SetImage(reinterpret_cast<HBITMAP>(image), FALSE);
    } else if (kind == IMAGE_ICON) {
        SetImage(reinterpret_cast<HICON>(image), FALSE);
    }
    return 0;
}

LRESULT CZavuButton::OnGetImage(WPARAM kind, LPARAM) {
    return kind == IMAGE_BITMAP ? reinterpret_cast<LRESULT>(m_Images.GetNormal().GetImageWell())
           : kind == IMAGE_ICON ? reinterpret_cast<LRESULT>(m_Images.GetNormal().ExtractIcon(0))
                                : 0;
}

// ---- tooltip and cursor ----

void CZavuButton::SetTooltip(LPCTSTR text) {
    if (!text) {
        CZavuToolTipManager::DeleteToolTip(m_pToolTip);
        return;
    }
    // An existing tooltip just gets the new text; otherwise one is created and this button added
    // as its tool. If that fails, the button goes without.
    if (m_pToolTip) {
        m_pToolTip->UpdateTipText(text, this);
    } else if (CZavuToolTipManager::CreateToolTip(m_pToolTip, this, kToolTipType)) {
        m_pToolTip->AddTool(this, text);
    } else {
        return;
    }
    m_pToolTip->Activate(TRUE);
}

LRESULT CZavuButton::OnUpdateToolTips(WPARAM types, LPARAM) {
    if (m_pToolTip && (types & kToolTipType) != 0) {
        CString text;
        // The text lives in the old tooltip, so it is fetched before CreateToolTip puts a new one
        // in its place.
        m_pToolTip->GetText(text, this);
        if (CZavuToolTipManager::CreateToolTip(m_pToolTip, this, kToolTipType)) {
            m_pToolTip->AddTool(this, text.GetString());
        }
    }
    return 0;
}

void CZavuButton::SetMouseCursorHand() {
    SetMouseCursor(GlobalData().GetHandCursor());
}

BOOL CZavuButton::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    // Outside the client area, or without a cursor of its own, the button leaves the choice to the
    // base class.
    if (!m_hCursor || hitCode != HTCLIENT) {
        return CButton::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(m_hCursor);
    return TRUE;
}

// ---- the mouse: the system's control sends the clicks, this keeps the state that is seen ----

void CZavuButton::Repaint() {
    // RDW_UPDATENOW paints before the call returns, so a state is seen even if a long click
    // handler follows.
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
}

void CZavuButton::ArmPress() {
    m_bPushed = m_bArmed = m_bHighlighted = true;
    // Without an interval no timer runs, and the press gives the one click of its release.
    if (m_nAutoRepeat > 0) {
        SetTimer(kRepeatTimer, static_cast<UINT>(m_nAutoRepeat));
    }
}

void CZavuButton::EndPress() {
    KillTimer(kRepeatTimer);
    // Releasing the capture can lead back here through OnCaptureChanged while `m_bArmed` is still
    // set. By then the capture is gone, so the inner call goes no deeper.
    if (::GetCapture() == m_hWnd) {
        ::ReleaseCapture();
    }
    m_bPushed = m_bArmed = m_bHighlighted = false;
    Repaint();
}

bool CZavuButton::SendClick() {
    // The parent handles the click before SendMessage returns and may destroy this button. After a
    // false answer no member may be touched.
    const CZavuWeakPtr self(this);
    ::SendMessage(::GetParent(m_hWnd), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), BN_CLICKED),
                  reinterpret_cast<LPARAM>(m_hWnd));
    return self;
}

void CZavuButton::OnMouseMove(UINT keys, CPoint point) {
    const bool isHeld = (keys & MK_LBUTTON) != 0;
    // A button with the 3D border and no theming has no hover look, so its moves matter only while
    // the mouse button is down.
    const bool isTracked = isHeld || m_nBorderStyle != Border3D || IsThemed();
    if (isTracked) {
        CRect rect;
        GetClientRect(&rect);
        const bool isInside = rect.PtInRect(point);
        // An armed press follows the pointer: dragged out, the button looks released, and dragged
        // back in, pressed again. A press that began elsewhere changes nothing here.
        const bool isPushed = isHeld && m_bArmed ? isInside : m_bPushed;
        // While the mouse button is held, the highlight outlasts the pointer's leaving the
        // rectangle, until OnMouseLeave clears it.
        const bool isHighlighted = isInside || (isHeld && m_bHighlighted);
        const bool isChange = isPushed != m_bPushed || isHighlighted != m_bHighlighted;
        m_bPushed = isPushed;
        m_bHighlighted = isHighlighted;
        // Asked for again with each tracked move, since the system drops the request once it has
        // reported a leave.
        TrackMouseLeave(this);
        // Moves come in quick succession, and painting is immediate, so only a visible change is
        // painted.
        if (isChange) {
            Repaint();
        }
    }
    CButton::OnMouseMove(keys, point);
}

void CZavuButton::OnMouseLeave() {
    m_bHighlighted = false;
    CButton::OnMouseLeave();
    Repaint();
}

void CZavuButton::OnLButtonDown(UINT keys, CPoint point) {
    if (m_bClickOnPress) {
        // That was all: the release of a tracked press would click once more.
        if (windows::FocusByPress(*this, *this)) {
            SendClick();
        }
        return;
    }
    // Comes before the base call, so that anything painted during it already shows the press.
    ArmPress();
    CButton::OnLButtonDown(keys, point);
}

void CZavuButton::OnLButtonDblClk(UINT keys, CPoint point) {
    const CZavuWeakPtr self(this);
    CButton::OnLButtonDblClk(keys, point);
    // The parent may have destroyed the button. If the capture is already held, a press is under
    // way and must not begin twice.
    if (!self || ::GetCapture() == m_hWnd) {
        return;
    }
    // The system has told the parent of the double click and forgets the press. Here it is one like any other.
    ArmPress();
    // Goes straight to the system's control and past OnLButtonDown, which is why ArmPress is
    // called by hand.
    DefWindowProc(WM_LBUTTONDOWN, keys, MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
}

void CZavuButton::OnLButtonUp(UINT keys, CPoint point) {
    KillTimer(kRepeatTimer);
    // Read before the flags are cleared. A release outside the button finds `m_bPushed` false and
    // is no click.
    const bool isClick = m_bPushed && m_bArmed && m_bHighlighted;
    // The base call gives up the capture. With `m_bArmed` already false, OnCaptureChanged takes
    // that as a normal end and does not cancel.
    m_bPushed = m_bArmed = m_bHighlighted = false;
    // The check changes before the base call sends the click, so a parent that asks for it in its
    // handler gets the new value.
    if (isClick && m_bAutomatic) {
        AdvanceCheck();
    }
    Repaint();
    const CZavuWeakPtr self(this);
    CButton::OnLButtonUp(keys, point);
    if (self && m_pToolTip) {
        m_pToolTip->Pop();
    }
}

void CZavuButton::OnTimer(UINT_PTR timer) {
    if (timer == kRepeatTimer) {
        // Dragging the pointer out pauses the clicks without stopping the timer; they go on when
        // it returns.
        if (m_bPushed && m_bHighlighted) {
            SendClick();
        }
        return;
    }
    CButton::OnTimer(timer);
}

void CZavuButton::OnCaptureChanged(CWnd* window) {
    CButton::OnCaptureChanged(window);
    // Still armed means that something else took the capture in mid-press, so the press ends
    // without a click.
    if (m_bArmed) {
        EndPress();
    }
}

void CZavuButton::OnCancelMode() {
    CButton::OnCancelMode();
    EndPress();
}

void CZavuButton::OnKillFocus(CWnd* window) {
    // The base call can notify the parent, which may destroy the button.
    const CZavuWeakPtr self(this);
    CButton::OnKillFocus(window);
    if (self) {
        EndPress();
    }
}

void CZavuButton::OnEnable(BOOL enable) {
    CButton::OnEnable(enable);
    if (enable) {
        Repaint();
    } else {
        // A button disabled while held must not go on clicking. EndPress repaints as well.
        EndPress();
    }
}

void CZavuButton::OnSize(UINT kind, int width, int height) {
    // A new size can cut the text or make room for it again.
    m_bCheckTruncation = m_bTooltipOnTruncate;
    CButton::OnSize(kind, width, height);
}

// ---- the keyboard ----

UINT CZavuButton::OnGetDlgCode() {
    // The control itself knows only that it is owner-drawn, so the kind that dialogs ask for is
    // added from the members.
    const UINT kind = m_bRadioButton     ? DLGC_RADIOBUTTON
                      : m_bCheckBox      ? 0
                      : m_bDefaultButton ? DLGC_DEFPUSHBUTTON
                                         : DLGC_UNDEFPUSHBUTTON;
    return CButton::OnGetDlgCode() | kind;
}

/// By this dialogs mark the button that Enter presses. The style itself has to stay that of a drawn button.
LRESULT CZavuButton::OnSetStyle(WPARAM style, LPARAM) {
    const bool isDefault = (style & BS_TYPEMASK) == BS_DEFPUSHBUTTON;
    if (isDefault != m_bDefaultButton) {
        m_bDefaultButton = isDefault;
        Repaint();
    }
    return 0;
}

BOOL CZavuButton::IsOtherPopupMenuActive() const {
    const CWnd* const menu = CZavuPopupMenus::GetActiveMenu();
    // Compares exactly two levels up: a button whose grandparent is the active menu belongs to it
    // and keeps its keys.
    return menu && ::GetParent(::GetParent(m_hWnd)) != menu->m_hWnd;
}

BOOL CZavuButton::PreTranslateMessage(MSG* message) {
    if (m_pToolTip &&
        (message->message == WM_LBUTTONDOWN || message->message == WM_LBUTTONUP || message->message == WM_MOUSEMOVE)) {
        m_pToolTip->RelayEvent(message);
    }
    if (message->message != WM_KEYDOWN || message->hwnd != m_hWnd) {
        return CButton::PreTranslateMessage(message);
    }
    const bool isMarked = m_bCheckBox || m_bRadioButton;
    switch (message->wParam) {
        case VK_RETURN:
            // Check boxes and radio buttons leave Enter to the base class and so to the dialog.
            if (!isMarked && !IsOtherPopupMenuActive()) {
                // The button may be gone after this, so the answer is a constant and no member is
                // read.
                SendClick();
                return TRUE;
            }
            break;
        case VK_SPACE:
            // Since the system's control no longer knows the kind, the check is advanced here,
            // before the click. TRUE keeps the key from being handled twice. Other buttons get
            // their click from the control.
            if (isMarked && m_bAutomatic) {
                AdvanceCheck();
                SendClick();
                return TRUE;
            }
            break;
        case VK_LEFT:
        case VK_UP:
        case VK_RIGHT:
        case VK_DOWN: {
            const WPARAM key = InReadingDirection(*this, message->wParam);
            // Right and down mean the next button, left and up the previous one. If no radio
            // button was chosen, the key goes on to the base class.
            if (m_bAutomatic && CheckNextPrevRadioButton(key == VK_RIGHT || key == VK_DOWN)) {
                return TRUE;
            }
            break;
        }
        default:
            break;
    }
    return CButton::PreTranslateMessage(message);
}

// ---- the check ----

void CZavuButton::SetCheckState(bool checked, bool indeterminate) {
    m_bChecked = checked;
    m_bIndeterminate = indeterminate;
    // Before there is a window, only the state is kept; painting and the notice to screen readers
    // need one.
    if (m_hWnd) {
        Repaint();
        GlobalData().NotifyWinEvent(EVENT_OBJECT_STATECHANGE, m_hWnd, OBJID_CLIENT, CHILDID_SELF);
    }
}

void CZavuButton::AdvanceCheck() {
    // With (checked, indeterminate), the steps are (0,0) to (1,0), then (1,1), then back to (0,0).
    if (m_bThreeState) {
        // Clear, checked, neither.
        SetCheckState(!m_bIndeterminate, m_bChecked && !m_bIndeterminate);
    } else if (m_bCheckBox) {
        // A radio button, in the branch below, can only be switched on: a click on a checked one
        // changes nothing.
        SetCheckState(!m_bChecked, false);
    } else if (m_bRadioButton && !m_bChecked) {
        SetCheckState(true, false);
        UncheckRadioButtonsInGroup();
    }
}

LRESULT CZavuButton::OnGetCheck(WPARAM, LPARAM) {
    // Indeterminate is tested first because `m_bChecked` is set then, too. A push button answers
    // unchecked whatever the flag says.
    return m_bIndeterminate                                ? BST_INDETERMINATE
           : (m_bCheckBox || m_bRadioButton) && m_bChecked ? BST_CHECKED
                                                           : BST_UNCHECKED;
}

LRESULT CZavuButton::OnSetCheck(WPARAM check, LPARAM) {
    if (m_bThreeState) {
        // The value is unsigned, so one comparison admits just 0, 1 and 2; others are ignored.
        if (check <= BST_INDETERMINATE) {
            SetCheckState(check != BST_UNCHECKED, check == BST_INDETERMINATE);
        }
    } else if ((m_bCheckBox || m_bRadioButton) && (check != 0) != m_bChecked) {
        SetCheckState(check != 0, false);
        if (m_bRadioButton && m_bChecked) {
            UncheckRadioButtonsInGroup();
        }
    }
    return 0;
}

BOOL CZavuButton::CheckNextPrevRadioButton(BOOL next) {
    const HWND parent = ::GetParent(m_hWnd);
    if (!m_bRadioButton || !parent || IsOtherPopupMenuActive()) {
        return FALSE;
    }
    // The system's walk wraps around at the end of the group, so coming back to this button means
    // that all were seen.
    for (HWND other = ::GetNextDlgGroupItem(parent, m_hWnd, !next); other && other != m_hWnd;
         other = ::GetNextDlgGroupItem(parent, other, !next)) {
        CZavuButton* const button = ButtonOf(other);
        // Both bits are compared at once: WS_VISIBLE must be set and WS_DISABLED clear.
        if (!button || !button->m_bRadioButton || (button->GetStyle() & (WS_VISIBLE | WS_DISABLED)) != WS_VISIBLE) {
            continue;
        }
        if (button->m_bChecked) {
            return FALSE;
        }
        // The check goes first: OnSetCheck clears the rest of the group, this button included, and
        // moves the tab stop. The click comes last, since its handler may destroy either button.
        button->SetCheck(BST_CHECKED);
        button->SetFocus();
        button->SendClick();
        return TRUE;
    }
    return FALSE;
}

void CZavuButton::UncheckRadioButtonsInGroup() {
    const HWND parent = ::GetParent(m_hWnd);
    // A hidden or disabled button leaves the rest of its group as it is.
    if (!parent || (GetStyle() & (WS_VISIBLE | WS_DISABLED)) != WS_VISIBLE) {
        return;
    }
    bool hadTabStop = false;
    for (HWND other = ::GetNextDlgGroupItem(parent, m_hWnd, FALSE); other && other != m_hWnd;
         other = ::GetNextDlgGroupItem(parent, other, FALSE)) {
        CZavuButton* const button = ButtonOf(other);
        if (!button || !button->m_bRadioButton) {
            continue;
        }
        // Tab goes to the chosen one of a group.
        hadTabStop |= button->ModifyStyle(WS_TABSTOP, 0) != FALSE;
        if (button->m_bChecked) {
            button->SetCheckState(false, false);
        }
    }
    // The tab stop is only moved: a group without one gets none.
    if (hadTabStop) {
        ModifyStyle(0, WS_TABSTOP);
    }
}

// ---- screen readers ----

LRESULT CZavuButton::OnGetObject(WPARAM, LPARAM objectId) {
    const LRESULT answer = AnswerGetObject(objectId);
    // 0 means that the object asked for is not answered here, and the system's control replies.
    return answer ? answer : Default();
}

HRESULT CZavuButton::get_accRole(VARIANT child, VARIANT* role) {
    const HRESULT result = CZavuWindowAnswers::get_accRole(child, role);
    // The base class has filled in `role` only on success; otherwise its value must not be
    // replaced.
    if (result == S_OK && (m_bRadioButton || m_bCheckBox)) {
        role->lVal = m_bRadioButton ? ROLE_SYSTEM_RADIOBUTTON : ROLE_SYSTEM_CHECKBUTTON;
    }
    return result;
}

HRESULT CZavuButton::get_accState(VARIANT child, VARIANT* state) {
    const HRESULT result = CZavuWindowAnswers::get_accState(child, state);
    if (result == S_OK && m_bChecked) {
        // Added to the bits that the base class found, which stay valid.
        state->lVal |= STATE_SYSTEM_CHECKED;
    }
    return result;
}
