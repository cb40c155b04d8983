#include "uilib/toolbars/buttons/ToolbarButton.h"

#include <algorithm>

#include "platform/app/core/WinThread.h"
#include "platform/app/transfer/OleDataObject.h"
#include "platform/app/transfer/OleDataSource.h"
#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Archive.h"
#include "platform/base/resources/Resource.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/foundation/AccessibilityData.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"
#include "uilib/toolbars/commands/Accelerators.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/commands/KeyboardManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuHash.h"

namespace {

/// Pictures are numbered as the program's toolbars load them. That order may have changed since a bar was stored, and
/// the number would be that of nothing or of another command's picture.
int PictureToday(UINT command, int stored) {
    const bool isAnothers = stored >= CZavuToolBar::imagesShared.GetCount() ||
                            std::ranges::any_of(CZavuToolBar::defaultImages,
                                                [stored](const auto& known) { return known.second == stored; });
    const int usual = isAnothers ? CZavuToolBar::GetDefaultImage(command) : -1;
    return usual >= 0 ? usual : stored;
}

}  // namespace

IMPLEMENT_SERIAL(CZavuToolbarButton, CObject, VERSIONABLE_SCHEMA | 1)

CZavuToolbarButton::CZavuToolbarButton(UINT command, int image, LPCTSTR text, BOOL userImage, BOOL locked)
    : bUserImage(userImage), nCommandId(command), strText(text), bLocked(locked) {
    CZavuToolbarButton::SetImage(image);
}

void CZavuToolbarButton::Initialize() {
    bUserImage = bShowText = bWrap = bTextBelow = bFromCollection = bLocked = FALSE;
    bOverflowHidden = bNoInteriorFill = bExtraBorder = FALSE;
    bShowImage = bWholeText = bHorizontal = bVisible = TRUE;
    nCommandId = nStyle = 0;
    iImage = iUserImage = -1;
    strText.Empty();
    strListLabel.Empty();
    dwItemData = 0;
    rect.SetRectEmpty();
    sizeText = CSize(0, 0);
    pParentWnd = nullptr;
}

// ---- copies ----

void CZavuToolbarButton::CopyFrom(const CZavuToolbarButton& source) {
    nCommandId = source.nCommandId;
    bLocked = source.bLocked;
    bUserImage = source.bUserImage;
    nStyle = source.nStyle;
    SetImage(source.GetImage());
    strText = source.strText;
    bShowText = source.bShowText;
    bShowImage = source.bShowImage;
    bWrap = source.bWrap;
    strListLabel = source.strListLabel;
    bVisible = source.bVisible;
    dwItemData = source.dwItemData;
    bFromCollection = FALSE;
}

std::unique_ptr<CZavuToolbarButton> CZavuToolbarButton::Clone() const {
    std::unique_ptr<CZavuToolbarButton> copy(static_cast<CZavuToolbarButton*>(GetRuntimeClass()->CreateObject()));
    if (copy) {
        copy->CopyFrom(*this);
    }
    return copy;
}

BOOL CZavuToolbarButton::ExportToMenuButton(CZavuToolbarMenuButton& item) const {
    if (strText.IsEmpty() && nCommandId != 0) {
        item.strText = CommandTip(nCommandId);
    }
    return TRUE;
}

// ---- storing and dragging ----

void CZavuToolbarButton::Serialize(CArchive& archive) {
    if (archive.IsLoading()) {
        Load(archive);
        return;
    }
    // Programs without a workspace have no other place for it.
    archive << nCommandId << (bVisible ? nStyle : nStyle | TBBS_HIDDEN) << GetImage() << strText;
    archive << bUserImage << bFromCollection << bShowText << bShowImage;
    if (menuHash.bActive || CZavuToolBar::HasDataVersion(0x60410)) {
        archive << bVisible;
    }
}

void CZavuToolbarButton::Load(CArchive& archive) {
    constexpr int kWidestSeparator = 0x7FFF;
    int image = -1;
    archive >> nCommandId >> nStyle >> image >> strText;
    archive >> bUserImage >> bFromCollection >> bShowText >> bShowImage;
    if (menuHash.bActive || CZavuToolBar::HasDataVersion(0x60410)) {
        archive >> bVisible;
    }
    bVisible = bVisible && !(nStyle & TBBS_HIDDEN);
    nStyle &= ~TBBS_HIDDEN;
    if (IsSeparator() && image > kWidestSeparator) {
        throw CArchiveException(CArchiveException::badIndex);
    }
    SetImage(IsSeparator() || bUserImage || bLocked || image < 0 ? image : PictureToday(nCommandId, image));
}

void CZavuToolbarButton::Write(CArchive& archive) {
    archive.WriteClass(GetRuntimeClass());
    Serialize(archive);
}

std::unique_ptr<CZavuToolbarButton> CZavuToolbarButton::Read(CArchive& archive, const CRuntimeClass* expected) {
    // Not `ReadObject`: data could name one object twice, and it would get two owners.
    const CRuntimeClass* const stored = archive.ReadClass(expected);
    std::unique_ptr<CZavuToolbarButton> button(stored ? static_cast<CZavuToolbarButton*>(stored->CreateObject())
                                                      : nullptr);
    if (!button || !button->CanBeStored()) {
        throw CArchiveException(CArchiveException::badClass);
    }
    button->Serialize(archive);
    return button;
}

void CZavuToolbarButton::WriteList(CArchive& archive, const CZavuButtonList& list) {
    archive.WriteCount(static_cast<DWORD_PTR>(std::ranges::count_if(list, &CZavuToolbarButton::CanBeStored)));
    for (const auto& button : list) {
        if (button->CanBeStored()) {
            button->Write(archive);
        }
    }
}

CZavuButtonList CZavuToolbarButton::ReadList(CArchive& archive) {
    CZavuButtonList list;
    for (DWORD_PTR left = archive.ReadCount(); left > 0; --left) {
        list.push_back(Read(archive));
    }
    return list;
}

UINT CZavuToolbarButton::GetClipboardFormat() {
    static const UINT format = [] {
        CString name;
        name.Format(u"DOVAvudaveButton%lx", reinterpret_cast<UINT_PTR>(AfxGetInstanceHandle()));
        return ::RegisterClipboardFormat(name);
    }();
    return format;
}

BOOL CZavuToolbarButton::PrepareDrag(COleDataSource& source) {
    if (!CanBeStored()) {
        return TRUE;
    }
    try {
        CSharedFile file;
        CArchive archive(&file, CArchive::store);
        Write(archive);
        archive.Close();
        source.CacheGlobalData(static_cast<CLIPFORMAT>(GetClipboardFormat()), file.Detach());
        return TRUE;
    } catch (const CException&) {
        return FALSE;
    }
}

std::unique_ptr<CZavuToolbarButton> CZavuToolbarButton::CreateFromOleData(COleDataObject* data) {
    try {
        const std::unique_ptr<CFile> file(data->GetFileData(static_cast<CLIPFORMAT>(GetClipboardFormat())));
        if (!file) {
            return nullptr;
        }
        CArchive archive(file.get(), CArchive::load);
        return Read(archive);
    } catch (const CException&) {
        return nullptr;
    }
}

// ---- image, text and style ----

void CZavuToolbarButton::SetImage(int image) {
    if (IsSeparator()) {
        iImage = image;
        return;
    }
    (bUserImage ? iUserImage : iImage) = image;
    if (!bLocked && nCommandId != 0) {
        if (image != -1) {
            GetCommandManager()->SetCommandImage(nCommandId, image, bUserImage);
        } else {
            iImage = LookupCommandImage(nCommandId, FALSE);
            iUserImage = LookupCommandImage(nCommandId, TRUE);
            bUserImage = iUserImage != -1;
        }
    }
    if (GetImage() < 0) {
        bShowImage = FALSE;
        bShowText = TRUE;
    }
}

void CZavuToolbarButton::ResetImageToDefault() {
    if (bUserImage || static_cast<int>(nCommandId) <= 0 || FindUserTool(nCommandId)) {
        return;
    }
    if (const int image = CZavuToolBar::GetDefaultImage(nCommandId); image >= 0) {
        SetImage(image);
    } else if (bShowImage) {
        bShowImage = FALSE;
        bShowText = TRUE;
        if (strText.IsEmpty()) {
            strText = CommandTip(nCommandId);
        }
    }
}

CString CZavuToolbarButton::GetDisplayText() const {
    CString text = strText;
    if (CZavuVisualManager::GetInstance()->IsRibbonTextUpperCase() && dynamic_cast<CZavuMenuBar*>(pParentWnd)) {
        text.MakeUpper();
    }
    return text;
}

BOOL CZavuToolbarButton::IsEditable() const {
    // A sub-menu's number lies in the range of the window list, but it is no command at all.
    return (nCommandId == kSubMenuId || !IsStandardCommand(nCommandId)) && !lstProtectedCmds.contains(nCommandId);
}

CZavuUserTool* CZavuToolbarButton::FindTool() const {
    return bUserImage ? nullptr : FindUserTool(nCommandId);
}

void CZavuToolbarButton::UpdateShortcutText() {
    if (!g_pKeyboardManager || IsSystemCommand(nCommandId)) {
        return;
    }
    strText = BeforeTab(strText);
    if (CString shortcut; GetKeyboardShortcut(shortcut)) {
        strText += u'\t' + shortcut;
    }
}

// ---- place ----

void CZavuToolbarButton::OnChangeParentWnd(CWnd* parent) {
    pParentWnd = parent;
    const auto* const bar = dynamic_cast<CZavuToolBar*>(parent);
    bExtraBorder = bar && bar->IsButtonExtraSizeAvailable();
}

void CZavuToolbarButton::SetRect(const CRect& place) {
    if (rect != place) {
        rect = place;
        OnMove();
    }
}

void CZavuToolbarButton::Show(BOOL show) {
    if (!bOverflowHidden == !show) {
        bOverflowHidden = !show;
        OnShow(show);
    }
}

void CZavuToolbarButton::Redraw() const {
    if (pParentWnd && pParentWnd->m_hWnd) {
        pParentWnd->InvalidateRect(&rect);
        pParentWnd->UpdateWindow();
    }
}

/// Whether the visible neighbour on that side, -1 or 1, belongs to another group.
bool CZavuToolbarButton::EndsGroupSeenFrom(int step) const {
    const auto* const bar = dynamic_cast<CZavuToolBar*>(pParentWnd);
    const int index = bar ? bar->ButtonToIndex(this) : -1;
    if (index < 0 || this == bar->pChevron) {
        return false;
    }
    if (step > 0 && bWrap) {
        return true;
    }
    for (int at = index + step; const CZavuToolbarButton* const other = bar->GetButton(at); at += step) {
        if (other->bVisible && other != bar->pChevron) {
            return other->IsSeparator() || other->GetHwnd() || (step < 0 && other->bWrap);
        }
    }
    return true;
}

BOOL CZavuToolbarButton::IsFirstInGroup() const {
    return EndsGroupSeenFrom(-1);
}

BOOL CZavuToolbarButton::IsLastInGroup() const {
    return EndsGroupSeenFrom(1);
}

// ---- a control in the button's place ----

void CZavuToolbarButton::EnableWindow(BOOL enable) {
    EnableControl(GetHwnd(), enable);
}

void CZavuToolbarButton::EnableControl(HWND control, BOOL enable) const {
    ::EnableWindow(control, enable && (!pParentWnd || pParentWnd->IsWindowEnabled()));
}

BOOL CZavuToolbarButton::IsWindowVisible() const {
    const HWND control = GetHwnd();
    return control && (static_cast<DWORD>(::GetWindowLong(control, GWL_STYLE)) & WS_VISIBLE);
}

BOOL CZavuToolbarButton::IsOwnerOf(HWND window) const {
    const HWND control = GetHwnd();
    return control && (control == window || ::IsChild(control, window));
}

// ---- tooltips and screen readers ----

BOOL CZavuToolbarButton::OnToolHitTest(const CWnd* bar, TOOLINFO* tool) {
    CZavuMenuSite* const site = CZavuMenuSite::Of(bar);
    return site && site->OnMenuButtonToolHitTest(this, tool);
}

BOOL CZavuToolbarButton::GetKeyboardShortcut(CString& text) const {
    CFrameWnd* const frame = TopLevelFrameOf(pParentWnd);
    return frame && (CommandToShortcutText(nCommandId, text, frame, TRUE) ||
                     CommandToShortcutText(nCommandId, text, frame->GetActiveFrame(), FALSE));
}

BOOL CZavuToolbarButton::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    data.Clear();
    data.name = WithoutMnemonics(BeforeTab(strText.IsEmpty() ? CommandTip(nCommandId) : strText));
    data.defaultAction = u"Press";
    if (const CFrameWnd* const frame = bar->GetParentFrame(); frame && frame->m_hWnd && nCommandId != 0) {
        frame->GetMessageString(nCommandId, data.description);
    }
    GetKeyboardShortcut(data.keyboardShortcut);
    data.isHit = TRUE;
    data.role = ROLE_SYSTEM_PUSHBUTTON;
    data.state = STATE_SYSTEM_FOCUSABLE | (nStyle & TBBS_CHECKED ? STATE_SYSTEM_CHECKED : 0) |
                 (IsDisabled() ? STATE_SYSTEM_UNAVAILABLE : 0) |
                 (nStyle & TBBS_PRESSED ? STATE_SYSTEM_FOCUSED : STATE_SYSTEM_HOTTRACKED);
    data.location = rect;
    bar->ClientToScreen(&data.location);
    return TRUE;
}
