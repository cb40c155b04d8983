#include "uilib/controls/pickers/edits/Calculator.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/base/objects/Archive.h"
#include "platform/base/time/Locale.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/pickers/edits/CalculatorButtons.h"
#include "uilib/controls/pickers/edits/CalculatorEditLink.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/commands/Labels.h"

namespace {

using Key = CZavuCalculatorLogic::Key;

constexpr int kSmallestKey = 25;
constexpr int kMargin = 3;

constexpr std::pair<Key, const WCHAR*> kLabels[] = {
    {Key::ClearEntry, u"CE"},   {Key::Clear, u"C"},         {Key::MemoryClear, u"MC"},      {Key::MemoryRecall, u"MR"},
    {Key::MemoryAdd, u"M+"},    {Key::Add, u"+"},           {Key::Subtract, u"-"},          {Key::Multiply, u"*"},
    {Key::Divide, u"/"},        {Key::Negate, u"+/-"},      {Key::SquareRoot, u"Sqrt"},     {Key::Percent, u"%"},
    {Key::Equals, u"="},        {Key::Reciprocal, u"1/x"},  {Key::Backspace, u"<-"},        {Key::Sine, u"Sin"},
    {Key::Cosine, u"Cos"},      {Key::Tangent, u"Tan"},     {Key::Square, u"X^2"},          {Key::Cube, u"X^3"},
    {Key::Exponential, u"Exp"}, {Key::PowerOfTen, u"10^x"}, {Key::NaturalLogarithm, u"Ln"}, {Key::Logarithm, u"Log"},
    {Key::Pi, u"Pi"},
};

enum class Typed { AsDigit, AsCharacter, AsKey, WithControl };

struct KeyCap {
    Typed typed;
    UINT code;
    Key key = {};
    UINT secondCode = 0;
};

/// The one beside the display, then row by row.
constexpr KeyCap kKeyPad[] = {
    {Typed::AsKey, VK_BACK, Key::Backspace},
    {Typed::WithControl, 'L', Key::MemoryClear},
    {Typed::WithControl, 'R', Key::MemoryRecall},
    {Typed::WithControl, 'P', Key::MemoryAdd},
    {Typed::AsKey, VK_ESCAPE, Key::Clear},
    {Typed::AsKey, VK_DELETE, Key::ClearEntry},
    {Typed::AsDigit, 7},
    {Typed::AsDigit, 8},
    {Typed::AsDigit, 9},
    {Typed::AsCharacter, '/', Key::Divide},
    {Typed::AsCharacter, '*', Key::Multiply},
    {Typed::AsDigit, 4},
    {Typed::AsDigit, 5},
    {Typed::AsDigit, 6},
    {Typed::AsKey, VK_F9, Key::Negate},
    {Typed::AsCharacter, '-', Key::Subtract},
    {Typed::AsDigit, 1},
    {Typed::AsDigit, 2},
    {Typed::AsDigit, 3},
    {Typed::AsCharacter, '@', Key::SquareRoot},
    {Typed::AsCharacter, '+', Key::Add},
    {Typed::AsDigit, 0},
    {Typed::AsCharacter, '.', Key::Point, ','},
    {Typed::AsKey, VK_RETURN, Key::Equals},
    {Typed::AsCharacter, '%', Key::Percent},
    {Typed::AsCharacter, 'R', Key::Reciprocal, 'r'},
};

std::unique_ptr<CCalculatorButton> MakeKey(const KeyCap& cap) {
    if (cap.typed == Typed::AsDigit) {
        return std::make_unique<CCalculatorButton>(static_cast<int>(cap.code));
    }
    return std::make_unique<CCalculatorButton>(nullptr, static_cast<UINT>(cap.key), cap.code, cap.secondCode,
                                               cap.typed != Typed::AsCharacter, cap.typed == Typed::WithControl);
}

}  // namespace

IMPLEMENT_SERIAL(CZavuCalculator, CZavuPopupMenuBar, 1)

BEGIN_MESSAGE_MAP(CZavuCalculator, CZavuPickerBar)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnLookChanged)
END_MESSAGE_MAP()

// ---- life ----

CZavuCalculator::CZavuCalculator(double number, UINT command, CZavuEdit* ownerEdit)
    : CZavuPickerBar(command), m_pOwner(ownerEdit ? std::make_unique<CZavuCalculatorEditLink>(*ownerEdit) : nullptr) {
    m_logic.Open(number);
    // The keyboard stays here after a click.
    bRememberFocus = FALSE;
}

CZavuCalculator::~CZavuCalculator() {
    DestroyOwnWindow();
}

BOOL CZavuCalculator::CreateEmbedded(CWnd* parent, const CRect& place, UINT id) {
    SetLargeIcons(FALSE);
    if (!Create(parent, kControlStyle, id)) {
        return FALSE;
    }
    BecomeControl(place, id);
    windows::SetKeyboardUse(m_hWnd, windows::KeyboardUse::Own);
    return TRUE;
}

void CZavuCalculator::CopyStateFrom(const CZavuCalculator& source) {
    m_nCommandId = source.m_nCommandId;
    m_logic = source.m_logic;
    m_extraKeys = source.m_extraKeys;
    m_functionKeys = source.m_functionKeys;
    OnKeysChanged();
}

int CZavuCalculator::OnCreate(LPCREATESTRUCT create) {
    if (CZavuPickerBar::OnCreate(create) == -1) {
        return -1;
    }
    BuildKeys();
    return 0;
}

void CZavuCalculator::OnDestroy() {
    if (m_pOwner) {
        m_pOwner->OnCalculatorClosed();
    }
    CZavuPickerBar::OnDestroy();
}

void CZavuCalculator::Serialize(CArchive& archive) {
    CZavuPickerBar::Serialize(archive);
    if (archive.IsLoading()) {
        OnKeysChanged();
    }
}

// ---- the number ----

void CZavuCalculator::SetNumber(double number) {
    m_logic.Enter(number);
    RefreshDisplay();
}

void CZavuCalculator::ClearAll() {
    m_logic = {};
    RefreshDisplay();
}

void CZavuCalculator::SetNumberFormat(LPCTSTR format) {
    m_logic.SetFormat(format);
    RefreshDisplay();
}

void CZavuCalculator::RefreshDisplay() {
    if (auto* const display = dynamic_cast<CCalculatorDisplay*>(GetButton(0))) {
        display->strText = m_logic.GetText();
        display->m_bMemory = m_logic.HasMemory();
        RedrawButton(0);
        GlobalData().NotifyWinEvent(EVENT_OBJECT_NAMECHANGE, m_hWnd, OBJID_CLIENT, GetAccessibleChildId(0));
    }
}

// ---- the keys ----

CString CZavuCalculator::KeyLabel(UINT key) {
    if (static_cast<Key>(key) == Key::Point) {
        return GetUserLocale().decimalSign;
    }
    const auto* const entry = std::ranges::find(kLabels, static_cast<Key>(key), &std::pair<Key, const WCHAR*>::first);
    return entry == std::end(kLabels) ? u"" : entry->second;
}

void CZavuCalculator::SetExtraKeys(const CStringList& labels) {
    m_extraKeys.clear();
    for (POSITION position = labels.GetHeadPosition(); position;) {
        m_extraKeys.push_back(labels.GetNext(position));
    }
    OnKeysChanged();
}

void CZavuCalculator::SetFunctionKeys(const CList<UINT, UINT>& keys) {
    m_functionKeys.clear();
    for (POSITION position = keys.GetHeadPosition(); position;) {
        if (const UINT key = keys.GetNext(position); !KeyLabel(key).IsEmpty()) {
            m_functionKeys.push_back(key);
        }
    }
    OnKeysChanged();
}

void CZavuCalculator::OnKeysChanged() {
    if (m_hWnd) {
        BuildKeys();
        AdjustLocations();
        RedrawWindow();
    }
}

void CZavuCalculator::BuildKeys() {
    if (!m_hWnd) {
        return;
    }
    RemoveAllButtons();
    auto display = std::make_unique<CCalculatorDisplay>(m_logic.GetText());
    display->m_bMemory = m_logic.HasMemory();
    InsertButton(std::move(display));
    for (const KeyCap& cap : kKeyPad) {
        InsertButton(MakeKey(cap));
    }
    for (const UINT key : m_functionKeys) {
        InsertButton(std::make_unique<CCalculatorButton>(nullptr, key, 0));
    }
    UINT id = kFirstExtraKey;
    for (const CString& label : m_extraKeys) {
        const WCHAR letter = CString(MnemonicOf(label)).MakeLower()[0];
        InsertButton(std::make_unique<CCalculatorButton>(label, id++, letter, 0, FALSE, FALSE, TRUE));
    }
}

void CZavuCalculator::AppendDigit(int digit) {
    m_logic.PressDigit(digit);
    RefreshDisplay();
}

BOOL CZavuCalculator::OnClick(CZavuToolbarButton* button) {
    const auto* const key = dynamic_cast<CCalculatorButton*>(button);
    if (!key) {
        return FALSE;
    }
    if (key->m_nDigit >= 0) {
        AppendDigit(key->m_nDigit);
    } else if (key->m_nCmd >= kFirstExtraKey) {
        PressExtraKey(key->m_nCmd);
    } else {
        const auto pressed = static_cast<Key>(key->m_nCmd);
        m_logic.Press(pressed);
        RefreshDisplay();
        if (pressed == Key::Equals && m_pOwner && !m_logic.IsError()) {
            HandOverResult();
        }
    }
    return TRUE;
}

void CZavuCalculator::PressExtraKey(UINT id) {
    m_logic.Complete();
    RefreshDisplay();
    if (!m_logic.IsError()) {
        m_pOwner ? m_pOwner->OnCalculatorUserCommand(this, id) : OnExtraKey(id);
    }
}

void CZavuCalculator::HandOverResult() {
    if (m_logic.IsChanged()) {
        m_pOwner->ApplyText(m_logic.GetText());
    }
    CloseParent();
}

BOOL CZavuCalculator::HandleKey(UINT key, BOOL virtualKey) {
    if (key == VK_ESCAPE && m_pOwner) {
        CloseParent();
        return TRUE;
    }
    CCalculatorButton* const cap = FindKeyCap(key, virtualKey);
    return cap && OnClick(cap);
}

CCalculatorButton* CZavuCalculator::FindKeyCap(UINT key, BOOL virtualKey) const {
    for (const auto& button : buttons) {
        if (auto* const cap = dynamic_cast<CCalculatorButton*>(button.get());
            cap && cap->IsPressedBy(key, virtualKey)) {
            return cap;
        }
    }
    return nullptr;
}

/// Held too long, Enter would add the same number again and again. Digits are typed, and erased, as often as they come.
bool CZavuCalculator::IsSpent(const MSG& message) const {
    const auto* const cap = windows::IsRepeated(message.lParam)
                                ? FindKeyCap(static_cast<UINT>(message.wParam), message.message == WM_KEYDOWN)
                                : nullptr;
    return cap && cap->m_nDigit < 0 && cap->m_nCmd != static_cast<UINT>(Key::Backspace);
}

BOOL CZavuCalculator::PreTranslateMessage(MSG* message) {
    const bool isKey = message->message == WM_KEYDOWN;
    return ((isKey || message->message == WM_CHAR) &&
            (IsSpent(*message) || HandleKey(static_cast<UINT>(message->wParam), isKey))) ||
           CZavuPickerBar::PreTranslateMessage(message);
}

// ---- the mouse presses keys as on a toolbar, not as in a menu ----

void CZavuCalculator::OnLButtonDown(UINT keys, CPoint point) {
    if (windows::FocusByPress(*this, *this) && (HitTest(point) >= 0 || !GetPopup())) {
        CZavuToolBar::OnLButtonDown(keys, point);
    }
}

void CZavuCalculator::OnLButtonDblClk(UINT keys, CPoint point) {
    HitTest(point) >= 0 || GetPopup() ? OnLButtonDown(keys, point) : CZavuToolBar::OnLButtonDblClk(keys, point);
}

// ---- layout ----

int CZavuCalculator::GetRows() const {
    constexpr int kInTopRow = 2;
    return std::max(1, (GetCount() - kInTopRow + kColumns - 1) / kColumns);
}

CSize CZavuCalculator::CalcSize(BOOL) {
    if (buttons.empty()) {
        return {0, 0};
    }
    const CZavuGlobalData& data = GlobalData();
    CClientDC dc(this);
    const CZavuSelected font(&dc, data.fontRegular.m_hObject);
    const int margin = data.Scale(kMargin);
    CSize key(data.Scale(kSmallestKey), data.Scale(kSmallestKey));
    // Not the display: it spans the keys.
    for (int index = 1; index < GetCount(); ++index) {
        const CSize text = dc.GetTextExtent(GetButtonText(index)) + CSize(data.Scale(8), data.Scale(8));
        key = CSize(std::max(key.cx, text.cx), std::max(key.cy, text.cy));
    }
    key += CSize(2 * margin, 2 * margin);
    return {kColumns * key.cx + 2 * margin, data.nTextHeightHorz + GetRows() * key.cy + 6 * margin};
}

void CZavuCalculator::AdjustLocations() {
    constexpr int kCramped = 150;
    if (!m_hWnd || bNoLayoutOnSize || GetCount() < 2) {
        return;
    }
    const CZavuGlobalData& data = GlobalData();
    CRect area;
    GetClientRect(&area);
    const int margin = std::min(area.Width(), area.Height()) < data.Scale(kCramped) ? 1 : data.Scale(kMargin);
    area.DeflateRect(margin, margin);
    const auto place = [&](int index, CRect cell) {
        cell.DeflateRect(margin, margin);
        GetButton(index)->SetRect(cell);
    };

    CClientDC dc(this);
    const CZavuSelected font(&dc, data.fontRegular.m_hObject);
    TEXTMETRIC metrics{};
    dc.GetTextMetrics(&metrics);
    const int top = area.top + metrics.tmHeight + 4 * margin + data.Scale(2);
    const CSize key(std::max(data.Scale(kSmallestKey), area.Width() / kColumns),
                    std::max<int>(data.Scale(kSmallestKey), (area.bottom - top) / GetRows()));
    const int lastColumn = area.left + (kColumns - 1) * key.cx;
    place(0, CRect(area.left, area.top, lastColumn, top));
    place(1, CRect(lastColumn, area.top, lastColumn + key.cx, top));
    for (int cell = 0; cell + 2 < GetCount(); ++cell) {
        place(cell + 2, CRect(CPoint(area.left + cell % kColumns * key.cx, top + cell / kColumns * key.cy), key));
    }
    InvalidateTooltips();
}

void CZavuCalculator::OnSize(UINT kind, int width, int height) {
    CZavuPickerBar::OnSize(kind, width, height);
    Invalidate();
}

// ---- drawing ----

BOOL CZavuCalculator::DrawKey(CDC* dc, CRect rect, CCalculatorButton* key, int state, int command) {
    return CZavuVisualManager::GetInstance()->OnDrawCalculatorButton(dc, rect, key, state, command, this);
}

BOOL CZavuCalculator::DrawDisplay(CDC* dc, CRect rect, const CString& text, BOOL memory) {
    return CZavuVisualManager::GetInstance()->OnDrawCalculatorDisplay(dc, rect, text, memory, this);
}

void CZavuCalculator::DoPaint(CDC* dc) {
    CZavuPickerBar::DoPaint(dc);
    if (!m_bDrawFrame) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    HasDialogColors() ? look->OnDrawControlBorderSys(dc, client, this, FALSE)
                      : look->OnDrawControlBorder(dc, client, this, FALSE);
}

void CZavuCalculator::OnChangeVisualManager() {
    CZavuPickerBar::OnChangeVisualManager();
    RedrawWindow();
}

LRESULT CZavuCalculator::OnLookChanged(WPARAM, LPARAM) {
    OnChangeVisualManager();
    return 0;
}
