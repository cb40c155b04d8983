#include "platform/bars/ToolBar.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/bars/TooltipManager.h"
#include "platform/bars/VisualManager.h"
#include "platform/base/resources/Resource.h"
#include "platform/controls/common/Face.h"

IMPLEMENT_DYNAMIC(CMFCToolBar, CMFCBaseToolBar)

BEGIN_MESSAGE_MAP(CMFCToolBar, CMFCBaseToolBar)
ON_WM_DESTROY()
END_MESSAGE_MAP()

using controls::Scale;

namespace {

constexpr int kSeparatorWidth = 8;

/// What the resource begins with; the commands follow.
struct ToolBarHeader {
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
        m_bEnableChanged = TRUE;
        Set(button_.m_bEnabled, on != FALSE);
    }
    void SetCheck(int check) override { Set(button_.m_bChecked, check != 0); }
    void SetRadio(BOOL on) override { SetCheck(on); }
    void SetText(LPCTSTR) override {}

    bool hasChanged = false;

private:
    void Set(BOOL& state, BOOL wanted) {
        hasChanged |= state != wanted;
        state = wanted;
    }

    CMFCToolBarButton& button_;
};

/// The part of a command's string behind the line feed names it, the first one explains it.
CString NameOf(UINT command) {
    CString text;
    text.LoadString(command);
    const int end = text.Find(u'\n');
    return end < 0 ? text : text.Mid(end + 1);
}

}  // namespace

BOOL CMFCToolBar::CreateEx(CWnd* parent, DWORD, DWORD style, CRect borders, UINT id) {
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
    m_images.SetImageSize({header.width, header.height});
    m_hotImages.SetImageSize({header.width, header.height});
    if (!m_images.Load(coldBitmap ? coldBitmap : resourceId)) {
        return FALSE;
    }
    if (hotBitmap) {
        m_hotImages.Load(hotBitmap);
    }
    m_buttons.clear();
    int image = 0;
    for (WORD index = 0; index < header.count; ++index) {
        const UINT command = commands[index];
        m_buttons.emplace_back(command, command ? image++ : -1, command ? NameOf(command) : CString());
    }
    MakeTips();
    return TRUE;
}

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
        m_tip->RelayEvent(message);
    }
    return CMFCBaseToolBar::PreTranslateMessage(message);
}

void CMFCToolBar::OnDestroy() {
    m_tip.reset();
    CMFCBaseToolBar::OnDestroy();
}

void CMFCToolBar::SetMenuSizes(SIZE, SIZE image) {
    s_menuImage = image;
}

int CMFCToolBar::CalcHeight(int) {
    const int padding = Scale(kPadding);
    const CSize image(Scale(m_images.GetImageSize().cx), Scale(m_images.GetImageSize().cy));
    int x = m_borders.left + padding;
    const int y = m_borders.top + padding / 2;
    for (CMFCToolBarButton& button : m_buttons) {
        const int width = button.m_nID ? image.cx + 2 * padding : Scale(kSeparatorWidth);
        button.m_rect = CRect(x, y, x + width, y + image.cy + 2 * padding);
        x += width;
        if (m_tip && button.m_nID != 0) {
            m_tip->SetToolRect(this, button.m_nID, button.m_rect);
        }
    }
    return m_borders.top + m_borders.bottom + image.cy + 3 * padding;
}

void CMFCToolBar::OnUpdateCmdUI(CFrameWnd* frame, BOOL disableIfNoHandler) {
    bool hasChanged = false;
    for (CMFCToolBarButton& button : m_buttons) {
        ButtonUpdate update(button);
        update.DoUpdate(frame, disableIfNoHandler);
        hasChanged |= update.hasChanged;
    }
    if (hasChanged) {
        Invalidate();
    }
}

void CMFCToolBar::PressButton(int index) {
    EndKeyboard();
    GetTopLevelFrame()->PostMessage(WM_COMMAND, GetButton(index).m_nID);
}

void CMFCToolBar::OnHotChanged() {
    // The status bar explains what the button would do.
    if (CFrameWnd* const frame = GetTopLevelFrame(); frame && (GetPaneStyle() & CBRS_FLYBY)) {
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
        const bool isHot = index == m_nHot && button.m_bEnabled;
        const auto state = (isHot && index == m_nPressed) || button.m_bChecked ? CMFCVisualManager::ButtonsIsPressed
                           : isHot                                             ? CMFCVisualManager::ButtonsIsHighlighted
                                                                               : CMFCVisualManager::ButtonsIsRegular;
        look->OnFillButtonInterior(dc, button.m_rect, state);
        look->OnDrawButtonBorder(dc, button.m_rect, state);
        CRect image = button.m_rect;
        image.DeflateRect(Scale(kPadding), Scale(kPadding));
        CMFCToolBarImages& images = isHot && m_hotImages.GetCount() > button.GetImage() ? m_hotImages : m_images;
        images.Draw(dc, button.GetImage(), image, !button.m_bEnabled);
    }
}
