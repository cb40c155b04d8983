// Customize mode, and the menu by which the user changes a single button.

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/CustomizeHost.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/res/resource.h"

// Switches all toolbars in and out of customize mode and carries out what the user does to one
// button there. Mode changes run in two passes over the bars: each drops its pressed, hot and
// selected buttons, then the shared flag flips, then each is laid out and redrawn. A right click
// or the menu key selects a button through TakeSelection and Select, and TrackButtonMenu shows its
// menu. The menu's commands then work on iSelected, so they need that index to be valid and do
// nothing when no button stands there.
BOOL CZavuToolBar::SetCustomizeMode(BOOL on) {
    if (!bCustomizeMode == !on) {
        return FALSE;
    }
    ForEachToolbar([on](CZavuToolBar& bar) { bar.OnCustomizeMode(on); });
    // The flag flips between the two passes, so the layout and painting below already follow the
    // new mode.
    bCustomizeMode = on;
    if (!on) {
        pSelectedToolbar = nullptr;
    }
    ForEachToolbar([](CZavuToolBar& bar) {
        // A locked bar keeps its layout but is still repainted.
        if (!bar.bLocked) {
            bar.RecalcLayout();
        }
        bar.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
    });
    return TRUE;
}

void CZavuToolBar::OnCustomizeMode(BOOL on) {
    iPressed = iHighlighted = iSelected = iHot = -1;
    for (int index = 0; CZavuToolbarButton* const button = GetButton(index); ++index) {
        button->OnCancelMode();
        // A button that is disabled already is left alone, so that leaving the mode does not
        // enable it.
        if (!button->IsDisabled()) {
            button->EnableWindow(!on);
        }
    }
}

// ---- the selection ----

void CZavuToolBar::TakeSelection() {
    // One bar at a time holds the selection. The former bar clears its own, and the test against
    // this keeps a bar from clearing itself.
    if (CZavuToolBar* const former = std::exchange(pSelectedToolbar, this); former && former != this) {
        former->Select(-1);
    }
}

void CZavuToolBar::Select(int index) {
    // The new index is stored before either button is painted, so the former one loses its frame
    // and the new one gets it. With -1 there is no new button to mark.
    RedrawButton(std::exchange(iSelected, index));
    RedrawButton(index);
}

// ---- the menu ----

void CZavuToolBar::OnContextMenu(CWnd* window, CPoint screen) {
    if (bLocked && bCustomizeMode) {
        ::MessageBeep(static_cast<UINT>(-1));
        return;
    }
    if (IsInDragMode() || bStretching) {
        return;
    }
    // Windows sends the point (-1, -1) when the menu was asked for with the keyboard.
    const bool isByKey = screen == CPoint(-1, -1);
    // The hot button is dropped first, which in customize mode also closes an open menu unless
    // bAltCustomizing is set.
    ChangeHotButton(-1);
    if (!bCustomizeMode) {
        if (isByKey && iHighlighted >= 0) {
            Deactivate();
        }
        if (!bMenuMode) {
            CZavuBaseToolBar::OnContextMenu(window, screen);
        }
        return;
    }
    SetFocus();
    // Both points are needed below: point in client coordinates for the hit test, screen for
    // placing the menu. By keyboard the menu opens near the bar's corner; with the mouse the given
    // point is converted.
    CPoint point(GlobalData().Scale(5), GlobalData().Scale(5));
    if (isByKey) {
        ClientToScreen(&(screen = point));
    } else {
        ScreenToClient(&(point = screen));
    }
    const int index = isByKey ? iSelected : HitTest(point);
    CZavuToolbarButton* const button = GetButton(index);
    TakeSelection();
    // A click on no button, or on one that cannot be edited, clears the selection. So an iSelected
    // of 0 or more below also proves that button is not null.
    Select(button && button->IsEditable() ? index : -1);
    if (iSelected >= 0 && button->CanBeStored()) {
        TrackButtonMenu(*button, screen);
    }
}

void CZavuToolBar::TrackButtonMenu(CZavuToolbarButton& button, CPoint screen) {
    CMenu menus;
    menus.Attach(::LoadMenu(ZavuModule(), MAKEINTRESOURCE(IDR_ZAVU_BUTTON_MENU)));
    // A loaded menu resource is a bar, and only its submenu can be tracked as a popup. The CMenu
    // object destroys the whole menu at the end of the function.
    CMenu* const menu = menus.GetSubMenu(0);
    if (!menu) {
        return;
    }
    if (button.bLocked) {
        menu->EnableMenuItem(ID_ZAVU_BUTTON_RESET, MF_GRAYED);
    }
    if (!EnableContextMenuItems(&button, menu)) {
        return;
    }
    // A hidden button before this one rules out starting a group, because OnStartGroup neither
    // shows nor removes a hidden separator.
    if (const CZavuToolbarButton* const previous = GetButton(iSelected - 1); previous && !previous->bVisible) {
        menu->EnableMenuItem(ID_ZAVU_BUTTON_START_GROUP, MF_GRAYED);
    }
    // The bar is the menu's owner window, so the chosen item comes back to it as a command.
    menu->TrackPopupMenu(TPM_RIGHTBUTTON, screen.x, screen.y, this);
}

BOOL CZavuToolBar::EnableContextMenuItems(CZavuToolbarButton* button, CMenu* menu) {
    const auto grayIf = [menu](bool condition, UINT item) {
        if (condition) {
            menu->EnableMenuItem(item, MF_GRAYED);
        }
    };
    // A button that fills in the menu itself skips the checks on image and text. The group item is
    // still handled below.
    if (!button->OnCustomizeMenu(menu)) {
        const bool hasLabel = button->bTextBelow && IsHorizontal();
        const bool isMenuStyle = IsMenuStyleButton(button);
        grayIf(!button->HasImage(), ID_ZAVU_BUTTON_COPY_IMAGE);
        grayIf(!IsRealCommand(button->nCommandId), ID_ZAVU_BUTTON_RESET);
        // Exactly one of three items is checked. With neither text nor a label below, it is the
        // image item; with text or a label, the image flag decides between both and text only.
        menu->CheckMenuItem(!button->bShowText && !hasLabel ? ID_ZAVU_BUTTON_IMAGE
                            : button->bShowImage            ? ID_ZAVU_BUTTON_IMAGE_AND_TEXT
                                                            : ID_ZAVU_BUTTON_TEXT,
                            MF_CHECKED);
        grayIf(isMenuStyle || hasLabel, ID_ZAVU_BUTTON_IMAGE);
        grayIf(isMenuStyle, ID_ZAVU_BUTTON_TEXT);
        grayIf(isMenuStyle, ID_ZAVU_BUTTON_IMAGE_AND_TEXT);
        // Menu-style buttons have to show text, so the flag is turned on here and the three style
        // items stay grey for them.
        button->bShowText = button->bShowText || isMenuStyle;
    }
    const int index = ButtonToIndex(button);
    grayIf(index == 0, ID_ZAVU_BUTTON_START_GROUP);
    if (GetButtonStyle(index - 1) & TBBS_SEPARATOR) {
        menu->CheckMenuItem(ID_ZAVU_BUTTON_START_GROUP, MF_CHECKED);
    }
    return TRUE;
}

// ---- its commands ----

void CZavuToolBar::OnResetToDefault() {
    CZavuToolbarButton* const button = GetButton(iSelected);
    if (!button) {
        return;
    }
    // First, or the command's standard image would be refused.
    GetCommandManager()->RemoveUserImage(button->nCommandId);
    // A user tool's image flags are left as they are. For other commands the default image
    // decides, and a negative index means that there is none.
    if (!FindUserTool(button->nCommandId)) {
        const int image = GetDefaultImage(button->nCommandId);
        button->bShowImage = image >= 0;
        if (image >= 0) {
            button->bUserImage = FALSE;
            button->iUserImage = -1;
            button->SetImage(image);
        }
    }
    // A button without an image must show its text or it would be blank, and in menu mode text is
    // shown in either case.
    button->bShowText = bMenuMode || !button->bShowImage;
    OnSetDefaultButtonText(button);
    RecalcLayout();
}

void CZavuToolBar::OnCopyImage() {
    const CZavuToolbarButton* const button = GetButton(iSelected);
    if (!button) {
        return;
    }
    // A user image goes before the tool's own, so the tool is looked up only when bUserImage is
    // off. Otherwise the image comes from pUserImages or from the shared set, by the button's
    // index.
    if (CZavuUserTool* const tool = button->bUserImage ? nullptr : FindUserTool(button->nCommandId)) {
        tool->CopyImageToClipboard();
    } else if (const CZavuToolBarImages* const images = button->bUserImage ? pUserImages : &imagesShared) {
        const CWaitCursor wait;
        images->CopyImageToClipboard(button->GetImage());
    }
}

void CZavuToolBar::OnDeleteButton() {
    if (RemoveButton(iSelected)) {
        // The index would now name the button that moved up into the gap, so the selection is
        // dropped.
        iSelected = -1;
        AdjustSizeImmediate();
        RecalcLayout();
    }
}

/// False: the user has changed nothing, or the button is gone.
bool CZavuToolBar::EditAppearance(CZavuToolbarButton& button) {
    // The editor runs with the user in between, and the button may be deleted meanwhile. The weak
    // pointer then turns the result to false.
    const CZavuWeakPtr<CZavuToolbarButton> watched(&button);
    return EditButtonAppearance(&button, pUserImages, this, IsMenuStyleButton(&button)) && watched;
}

void CZavuToolBar::OnButtonAppearance() {
    CZavuToolbarButton* const button = GetButton(iSelected);
    if (button && button->strText.IsEmpty()) {
        // An empty text is filled with the command's default first, so the user starts from
        // something.
        OnSetDefaultButtonText(button);
    }
    if (button && EditAppearance(*button)) {
        FitToButtons();
    }
}

/// A button without an image gets one from the user. False: nothing has changed.
bool CZavuToolBar::ShowImageOfSelected(BOOL withText) {
    CZavuToolbarButton* const button = GetButton(iSelected);
    if (!button) {
        return false;
    }
    const BOOL showedText = std::exchange(button->bShowText, withText);
    const BOOL showedImage = std::exchange(button->bShowImage, TRUE);
    // The editor opens only if the button has no image yet, as the second test is skipped
    // otherwise.
    if (button->GetImage() >= 0 || EditAppearance(*button)) {
        return true;
    }
    button->bShowText = showedText;
    button->bShowImage = showedImage;
    return false;
}

/// A button that has no text to show keeps its image.
void CZavuToolBar::RequireText(CZavuToolbarButton& button) {
    if (button.strText.IsEmpty() && !OnSetDefaultButtonText(&button)) {
        ::MessageBeep(static_cast<UINT>(-1));
        button.bShowText = FALSE;
        button.bShowImage = TRUE;
    }
}

void CZavuToolBar::OnImageOnly() {
    if (ShowImageOfSelected(FALSE)) {
        FitToButtons();
    }
}

void CZavuToolBar::OnTextOnly() {
    if (CZavuToolbarButton* const button = GetButton(iSelected)) {
        button->bShowText = TRUE;
        button->bShowImage = FALSE;
        RequireText(*button);
        FitToButtons();
    }
}

void CZavuToolBar::OnImageAndText() {
    // The selected button is looked up again because the editor may have run in between.
    if (ShowImageOfSelected(TRUE) && GetButton(iSelected)) {
        RequireText(*GetButton(iSelected));
        RecalcLayout();
    }
}

void CZavuToolBar::OnStartGroup() {
    const CZavuToolbarButton* const previous = GetButton(iSelected - 1);
    if (!previous || !GetButton(iSelected)) {
        return;
    }
    if (!previous->IsSeparator()) {
        // The separator goes in at the button's own index and the selection moves up with the
        // button. With iSelected at 3, the separator becomes 3 and the button 4.
        InsertSeparator(iSelected++);
    } else if (previous->bVisible) {
        // A visible separator in front means that the group exists already, so the same command
        // takes it away again.
        RemoveButton(iSelected - 1);
    }
    RecalcLayout();
}

void CZavuToolBar::OnInsertMenuButton() {
    // The bar itself may be destroyed while the editor is open, so it is watched and no member is
    // touched after that.
    const CZavuWeakPtr alive(this);
    auto button = std::make_unique<CZavuToolbarMenuButton>();
    button->bShowText = TRUE;
    button->bShowImage = FALSE;
    if (!EditAppearance(*button) || !alive) {
        return;
    }
    // Until this call the new button belongs to the local pointer, so cancelling the editor
    // deletes it. The bar then owns it and gives back the index at which it stands.
    iSelected = InsertButton(std::move(button), iSelected);
    RecalcLayout();
    if (CZavuToolbarButton* const inserted = GetButton(iSelected)) {
        inserted->OnClick(this, FALSE);
    }
}
