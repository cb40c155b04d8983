/*
 * Manages what a ribbon is made of while a program builds or changes it: its categories, which of
 * them is active, the contexts, the application button and the quick access commands. Changes by
 * the program mostly end in RequestLayout, which gathers them into one posted message; what has to
 * show at once goes through RecalcLayout and an immediate redraw. arCategories owns the ordinary
 * categories, and pActiveCategory and pPrintPreviewCategory point weakly to members of it.
 * IsCategoryShown decides what can be made active, and Activate closes what the former category
 * had open before SetActiveCategory lays out the bar and opens the popup of a minimized one.
 */
#include "uilib/ribbon/bar/RibbonBar.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/base/objects/Archive.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/ribbon/bar/RibbonCmdUI.h"
#include "uilib/ribbon/bar/RibbonMinimizeButton.h"
#include "uilib/ribbon/bar/RibbonQuickAccessCustomizeButton.h"
#include "uilib/ribbon/keys/RibbonKeyTip.h"
#include "uilib/ribbon/menu/RibbonCaptionButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonBar, CZavuControlBar)

BEGIN_MESSAGE_MAP(CZavuRibbonBar, CZavuControlBar)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_SETFOCUS()
ON_WM_KILLFOCUS()
ON_WM_KEYDOWN()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_WM_CANCELMODE()
ON_WM_MOUSEWHEEL()
ON_WM_CONTEXTMENU()
ON_WM_TIMER()
ON_MESSAGE(WM_SETFONT, OnSetFont)
ON_MESSAGE(WM_GETFONT, OnGetFont)
ON_NOTIFY_EX_RANGE(TTN_NEEDTEXT, 0, 0xFFFF, OnNeedTipText)
ON_REGISTERED_MESSAGE(ROVA_UPDATETOOLTIPS, OnUpdateToolTips)
ON_REGISTERED_MESSAGE(ROVA_POSTRECALCLAYOUT, OnPostRecalcLayout)
END_MESSAGE_MAP()

CZavuRibbonBar::CZavuRibbonBar(BOOL replaceFrameCaption) : bReplaceFrameCaption(replaceFrameCaption) {
    quickAccessToolbar.AddButton(std::make_unique<CZavuRibbonQuickAccessCustomizeButton>());
    // The parts are tied to the bar before it has a window, which comes only with Create.
    quickAccessToolbar.Attach({.bar = this});
    tabElements.Attach({.bar = this});
    tabList.Attach({.bar = this});
    AddExtraElements();
}

CZavuRibbonBar::~CZavuRibbonBar() {
    // The window goes while the categories still exist, because OnDestroy needs them to close
    // their popups.
    DestroyOwnWindow();
    const windows::EndingScope ending(!IsHandling());
    // Members end in the reverse order of their declaration. Without this line the categories
    // would outlive quickAccessToolbar, tabElements and customizeState, which are declared after
    // them.
    arCategories.clear();
}

// With a caption of its own the bar gets four elements: close, maximize, minimize, and then the
// button that minimizes the bar. Otherwise it gets only the last.
void CZavuRibbonBar::AddExtraElements() {
    if (bReplaceFrameCaption) {
        // From the right edge on.
        for (const UINT command : {SC_CLOSE, SC_MAXIMIZE, SC_MINIMIZE}) {
            arExtraElements.push_back(std::make_unique<CZavuRibbonCaptionButton>(command));
        }
    }
    arExtraElements.push_back(std::make_unique<CZavuRibbonMinimizeButton>());
    for (const auto& element : arExtraElements) {
        element->Attach({.bar = this});
    }
}

BOOL CZavuRibbonBar::Create(CWnd* parent, DWORD style, UINT id) {
    // The bar itself keeps only the CBRS_ bits; the whole style, with WS_CHILD and WS_VISIBLE,
    // goes on to the window.
    SetBarStyle(style & CBRS_ALL);
    return CZavuControlBar::Create(nullptr, style, CRect(), parent, id);
}

int CZavuRibbonBar::OnCreate(LPCREATESTRUCT create) {
    if (CZavuControlBar::OnCreate(create) == -1) {
        // An answer of -1 to WM_CREATE makes the creation of the window fail, so nothing further
        // is set up here.
        return -1;
    }
    windows::SetKeyboardUse(m_hWnd, windows::KeyboardUse::Borrowed);
    CreateToolTip();
    return 0;
}

void CZavuRibbonBar::OnDestroy() {
    DestroyKeyTips();
    // Popups show copies of what the bar owns.
    for (CZavuBaseRibbonElement* const open :
         {GetDroppedDown(), pActiveCategory ? pActiveCategory->GetDroppedDown() : nullptr}) {
        // Null when nothing is dropped down, or when no category is active.
        if (open) {
            open->ClosePopupMenu();
        }
    }
    CZavuToolTipManager::DeleteToolTip(pToolTip);
    CZavuControlBar::OnDestroy();
}

// ---- categories ----

std::unique_ptr<CZavuRibbonCategory> CZavuRibbonBar::NewCategory(LPCTSTR name, UINT smallImages, UINT largeImages,
                                                                 CSize smallSize, CSize largeSize,
                                                                 CRuntimeClass* categoryClass) {
    if (!categoryClass) {
        return std::make_unique<CZavuRibbonCategory>(this, name, smallImages, largeImages, smallSize, largeSize);
    }
    // Dynamic creation can only use the constructor without arguments, so CommonInit has to supply
    // afterwards what the constructor above receives directly.
    std::unique_ptr<CObject> object(categoryClass->CreateObject());
    // The caller may pass any runtime class. The cast gives null for one that is not a category,
    // and also when no object could be created; a wrong object then ends with its unique_ptr.
    auto* const category = dynamic_cast<CZavuRibbonCategory*>(object.get());
    if (!category) {
        return nullptr;
    }
    // Ownership has to leave the CObject pointer before another unique_ptr takes the same object,
    // or it would be deleted twice.
    object.release();
    category->CommonInit(this, name, smallImages, largeImages, smallSize, largeSize);
    return std::unique_ptr<CZavuRibbonCategory>(category);
}

CZavuRibbonCategory* CZavuRibbonBar::AddCategory(LPCTSTR name, UINT smallImages, UINT largeImages, CSize smallSize,
                                                 CSize largeSize, int insertAt, CRuntimeClass* categoryClass) {
    auto category = NewCategory(name, smallImages, largeImages, smallSize, largeSize, categoryClass);
    if (!category) {
        return nullptr;
    }
    CZavuRibbonCategory* const added = category.get();
    // With three categories, 0 to 2 insert before the one at that place, while -1, 3 or anything
    // else outside appends.
    const bool isInside = insertAt >= 0 && insertAt < GetCategoryCount();
    arCategories.insert(isInside ? arCategories.begin() + insertAt : arCategories.end(), std::move(category));
    RequestLayout();
    // The first category becomes active at once. Activate is not needed, since there is no former
    // one whose popups would have to close.
    if (!pActiveCategory) {
        pActiveCategory = added;
        added->SetActive(TRUE);
    }
    return added;
}

CZavuRibbonCategory* CZavuRibbonBar::AddContextCategory(LPCTSTR name, LPCTSTR contextName, UINT contextId, int color,
                                                        UINT smallImages, UINT largeImages, CSize smallSize,
                                                        CSize largeSize, CRuntimeClass* categoryClass) {
    // The categories of a context stand side by side.
    int insertAt = -1;
    // Ends just behind the last category of the context, or stays at -1, which appends. With the
    // contexts 0, 7, 7, 0 and a new category for 7, insertAt becomes 2, then 3, and the new one
    // goes in before the last.
    for (int i = 0; i < GetCategoryCount(); i++) {
        insertAt = arCategories[i]->nContextID == contextId ? i + 1 : insertAt;
    }
    auto category = NewCategory(name, smallImages, largeImages, smallSize, largeSize, categoryClass);
    if (!category) {
        return nullptr;
    }
    // Since it starts hidden, it is not made active here, even if no other category is;
    // AddCategory differs in this.
    category->bIsVisible = FALSE;
    category->nContextID = contextId;
    category->tab.nTabColor = color;
    CZavuRibbonCategory* const added = category.get();
    arCategories.insert(insertAt < 0 ? arCategories.end() : arCategories.begin() + insertAt, std::move(category));
    // A context has one caption, however many categories it has. Later categories keep the name
    // and colour that the first one gave it, though each tab takes its own colour.
    if (!FindContextCaption(contextId)) {
        auto caption = std::make_unique<CZavuRibbonContextCaption>(contextName, contextId, color);
        caption->Attach({.bar = this});
        arContextCaptions.push_back(std::move(caption));
    }
    RequestLayout();
    return added;
}

CZavuRibbonCategory* CZavuRibbonBar::AddMainCategory(LPCTSTR name, UINT smallImages, UINT largeImages, CSize smallSize,
                                                     CSize largeSize) {
    // It stays outside arCategories, so it has no index and can't become the active category.
    // Another call replaces the former one and ends it, which leaves earlier pointers to it
    // dangling.
    pMainCategory = NewCategory(name, smallImages, largeImages, smallSize, largeSize, nullptr);
    return pMainCategory.get();
}

CZavuRibbonCategory* CZavuRibbonBar::AddBackstageCategory(LPCTSTR name, UINT smallImages, UINT largeImages,
                                                          CSize smallSize, CSize largeSize) {
    pBackstageCategory = NewCategory(name, smallImages, largeImages, smallSize, largeSize, nullptr);
    return pBackstageCategory.get();
}

CZavuRibbonCategory* CZavuRibbonBar::AddPrintPreviewCategory(LPCTSTR name, UINT smallImages, UINT largeImages,
                                                             CSize smallSize, CSize largeSize) {
    // Without a runtime class NewCategory doesn't answer null, so there is nothing to check.
    auto category = NewCategory(name, smallImages, largeImages, smallSize, largeSize, nullptr);
    // This keeps its tab away in normal use. During a print preview IsCategoryShown goes by
    // pPrintPreviewCategory and ignores this flag.
    category->bIsVisible = FALSE;
    pPrintPreviewCategory = category.get();
    arCategories.push_back(std::move(category));
    RequestLayout();
    return pPrintPreviewCategory;
}

BOOL CZavuRibbonBar::RemoveCategory(int index) {
    if (index < 0 || index >= GetCategoryCount()) {
        return FALSE;
    }
    // Taken out of the list but kept alive, because the steps below still compare its address and
    // read its context.
    std::unique_ptr<CZavuRibbonCategory> category = std::move(arCategories[index]);
    arCategories.erase(arCategories.begin() + index);
    if (pActiveCategory == category.get()) {
        // Cleared first, so that Activate finds no former category to switch off. The removed one
        // is no longer in the list and can't be chosen again.
        pActiveCategory = nullptr;
        ActivateFirstShown();
    }
    // The removed category has left the list already, so this asks about the others only. For
    // context 0, which means no context, the answer doesn't count.
    const bool wasLastOfContext = std::ranges::none_of(
        arCategories, [&](const auto& other) { return other->nContextID == category->nContextID; });
    if (category->nContextID != 0 && wasLastOfContext) {
        erase_if(arContextCaptions, [&](const auto& caption) { return caption->nContextID == category->nContextID; });
    }
    // Only level 1, the key tips of a category or a panel, has to be left. Those of the bar
    // itself, at level 0, may stay.
    const bool isInsideByKeys = nKeyTipsLevel > 0;
    category.reset();
    if (isInsideByKeys) {
        // Most likely in it, or in one of its popups.
        LeaveKeyTips();
    }
    RequestLayout();
    return TRUE;
}

void CZavuRibbonBar::RemoveAllCategories() {
    // Nothing takes its place, as all candidates go. The print preview's category is in the list
    // and goes too; the main and the backstage category are not, and stay.
    pActiveCategory = nullptr;
    arContextCaptions.clear();
    arCategories.clear();
    RequestLayout();
}

CZavuRibbonCategory* CZavuRibbonBar::GetCategory(int index) const {
    return index >= 0 && index < GetCategoryCount() ? arCategories[index].get() : nullptr;
}

int CZavuRibbonBar::GetCategoryIndex(const CZavuRibbonCategory* category) const {
    // The list holds owning pointers, so the projection compares the bare addresses.
    const auto found = std::ranges::find(arCategories, category, [](const auto& own) { return own.get(); });
    return found == arCategories.end() ? -1 : static_cast<int>(found - arCategories.begin());
}

BOOL CZavuRibbonBar::IsCategoryShown(const CZavuRibbonCategory* category) const {
    // A print preview overrules everything else: only its own category shows. Otherwise the
    // program's flag and the user's customizing must both allow it.
    if (bPrintPreviewMode) {
        return category && category == pPrintPreviewCategory;
    }
    return category && category->bIsVisible && !customizeState.IsCategoryHidden(category);
}

void CZavuRibbonBar::ActivateFirstShown() {
    // The order of the list decides. If none shows, Activate gets null and the bar is left without
    // an active category.
    const auto first =
        std::ranges::find_if(arCategories, [this](const auto& category) { return IsCategoryShown(category.get()); });
    Activate(first == arCategories.end() ? nullptr : first->get());
}

/// Without a layout.
void CZavuRibbonBar::Activate(CZavuRibbonCategory* category) {
    // Activating the same category again must not close the popups that it has open.
    if (pActiveCategory == category) {
        return;
    }
    if (CZavuRibbonCategory* const former = pActiveCategory) {
        // What it has opened would go on showing its commands.
        former->tab.ClosePopupMenu();
        if (CZavuBaseRibbonElement* const open = former->GetDroppedDown()) {
            open->ClosePopupMenu();
        }
        former->OnCancelMode();
        former->SetActive(FALSE);
        // An empty rectangle contains no point, so the former category no longer claims a place on
        // the bar.
        former->rect.SetRectEmpty();
    }
    pActiveCategory = category;
    if (category) {
        category->SetActive(TRUE);
    }
}

BOOL CZavuRibbonBar::SetActiveCategory(CZavuRibbonCategory* category, BOOL forcePopup) {
    // The index is checked as well, because a category outside the list, such as the main one,
    // could pass for shown by its flag alone.
    if (!IsCategoryShown(category) || GetCategoryIndex(category) < 0) {
        return FALSE;
    }
    const bool isChanged = pActiveCategory != category;
    Activate(category);
    // Without a window the choice is only remembered.
    if (!GetSafeHwnd()) {
        return TRUE;
    }
    // Laying out, painting and notifying can run code of the program, which may end the bar.
    const CZavuWeakPtr alive(this);
    if (isChanged) {
        RecalcLayout();
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
        GlobalData().NotifyWinEvent(EVENT_OBJECT_SELECTION, m_hWnd, OBJID_CLIENT, CHILDID_SELF);
    }
    // `alive` has to be tested first: && stops there, before a member of an ended bar is read. The
    // active category is compared again because it may have changed meanwhile. A popup that is
    // already open is shown anew only with `forcePopup`.
    if (alive && pActiveCategory == category && IsMinimized() && !IsMinimizedPopupDisabled() &&
        (!category->tab.IsDroppedDown() || forcePopup)) {
        ShowCategoryPopup(*category);
    }
    return TRUE;
}

void CZavuRibbonBar::ShowCategory(int index, BOOL show) {
    CZavuRibbonCategory* const category = GetCategory(index);
    // A BOOL may hold any value other than 0 for true, so both sides are reduced to bool first; 1
    // and 2 would otherwise count as a change.
    if (!category || (category->bIsVisible != FALSE) == (show != FALSE)) {
        return;
    }
    category->bIsVisible = show;
    RequestLayout();
    if (!show && pActiveCategory == category) {
        // The flag is already cleared, so outside a print preview the search passes over this
        // category.
        ActivateFirstShown();
    } else if (show && !pActiveCategory) {
        // Gives an active category back to a bar that had none, for example after all had been
        // hidden.
        Activate(category);
    }
}

void CZavuRibbonBar::SetTabColor(CZavuRibbonCategory* category, int color) {
    category->tab.nTabColor = color;
    category->tab.Redraw();
}

// ---- contexts ----

void CZavuRibbonBar::ShowContextCategories(UINT contextId, BOOL show) {
    // 0 marks categories without a context; asking for it must not show or hide all the ordinary
    // ones.
    for (int i = 0; contextId != 0 && i < GetCategoryCount(); i++) {
        if (arCategories[i]->nContextID == contextId) {
            ShowCategory(i, show);
        }
    }
    if (GetSafeHwnd()) {
        // ShowCategory only requests a layout. Here it comes at once, so the tabs have changed on
        // the screen before the caller goes on.
        RecalcLayout();
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    }
}

BOOL CZavuRibbonBar::ActivateContextCategory(UINT contextId) {
    for (const auto& category : arCategories) {
        if (contextId != 0 && category->nContextID == contextId && IsCategoryShown(category.get())) {
            return SetActiveCategory(category.get());
        }
    }
    return FALSE;
}

BOOL CZavuRibbonBar::HideAllContextCategories() {
    bool hasHidden = false;
    // Hiding the active category may activate another context category further on, which is then
    // hidden in its turn. With the contexts 7, 7, 0, all showing and the first active, the second
    // becomes active and then the third, which stays.
    for (int i = 0; i < GetCategoryCount(); i++) {
        // The program's flag is tested and not IsCategoryShown, so a category that the user has
        // hidden is switched off as well.
        if (arCategories[i]->nContextID != 0 && arCategories[i]->bIsVisible) {
            ShowCategory(i, FALSE);
            hasHidden = true;
        }
    }
    if (hasHidden && GetSafeHwnd()) {
        RecalcLayout();
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    }
    return hasHidden;
}

CZavuRibbonContextCaption* CZavuRibbonBar::FindContextCaption(UINT contextId) const {
    const auto found =
        std::ranges::find(arContextCaptions, contextId, [](const auto& caption) { return caption->nContextID; });
    return found == arContextCaptions.end() ? nullptr : found->get();
}

void CZavuRibbonBar::GetVisibleContextCaptions(std::vector<CZavuRibbonContextCaption*>& captions) const {
    UINT last = 0;
    for (const auto& category : arCategories) {
        // `last` always takes the context of the present category, so only a change of context
        // gets through. If all show, the contexts 0, 7, 7, 0, 9 give one caption for 7 and one for
        // 9.
        if (const UINT context = category->nContextID; std::exchange(last, context) != context && context != 0) {
            if (CZavuRibbonContextCaption* const caption =
                    IsCategoryShown(category.get()) ? FindContextCaption(context) : nullptr) {
                captions.push_back(caption);
            }
        }
    }
}

// ---- around the categories ----

void CZavuRibbonBar::SetApplicationButton(std::unique_ptr<CZavuRibbonMainButton> button, CSize size) {
    pMainButton = std::move(button);
    // Without a button the size is 0 by 0, whatever was passed, so no room is kept for it.
    sizeMainButton = pMainButton ? size : CSize(0, 0);
    if (pMainButton) {
        pMainButton->Attach({.bar = this});
    }
    RequestLayout();
}

void CZavuRibbonBar::SetMainButtonTabStyle(BOOL tabStyle) {
    bMainButtonTabStyle = tabStyle;
    // A flag of its own, since FALSE is a choice too and has to differ from no choice at all.
    bMainButtonTabStyleSet = TRUE;
    RequestLayout();
}

BOOL CZavuRibbonBar::IsMainButtonTabStyle() const {
    // Until the program has chosen, the visual manager is asked each time, so the answer follows a
    // change of the look.
    return bMainButtonTabStyleSet ? bMainButtonTabStyle : CZavuVisualManager::GetInstance()->IsRibbon2010Style();
}

void CZavuRibbonBar::AddToTabs(std::unique_ptr<CZavuBaseRibbonElement> element) {
    CZavuBaseRibbonElement* const added = tabElements.AddButton(std::move(element));
    // Those of a maximized document stay at the end.
    auto& buttons = tabElements.arButtons;
    // The new element stands last and moves in front of the caption buttons. With two of them, a,
    // c1, c2, new becomes a, new, c1, c2; with none, the range holds only the new element and
    // nothing moves.
    std::rotate(buttons.end() - 1 - nCaptionButtons, buttons.end() - 1, buttons.end());
    added->UpdateTooltipInfo();
    RequestLayout();
}

void CZavuRibbonBar::RemoveAllFromTabs() {
    auto& buttons = tabElements.arButtons;
    // The last nCaptionButtons elements belong to the maximized document and stay: of five with
    // two such buttons, the first three go. The count must never exceed the size of the list.
    buttons.erase(buttons.begin(), buttons.end() - nCaptionButtons);
    RequestLayout();
}

void CZavuRibbonBar::SetQuickAccessCommands(const std::vector<UINT>& commands, const std::vector<BOOL>& visible) {
    // The full list is kept, including the commands that don't show at first.
    quickAccessToolbar.defaultState = {commands, visible};
    std::vector<UINT> shown;
    for (size_t i = 0; i < commands.size(); i++) {
        // Commands beyond the end of `visible` count as visible. With the commands 10, 20, 30 and
        // `visible` of TRUE, FALSE, the toolbar shows 10 and 30; an empty `visible` shows all.
        if (i >= visible.size() || visible[i]) {
            shown.push_back(commands[i]);
        }
    }
    quickAccessToolbar.SetCommands(shown);
}

BOOL CZavuRibbonBar::AddToQuickAccessToolbar(CZavuBaseRibbonElement* element) {
    // The order matters: the toolbar is changed only by the last call, which is reached only if
    // the element may be added and has no copy there yet.
    if (!element->CanBeAddedToQuickAccessToolbar() || quickAccessToolbar.FindCopy(element) ||
        !element->AddToQuickAccessToolbar(&quickAccessToolbar)) {
        return FALSE;
    }
    LayOutFrame();
    return TRUE;
}

BOOL CZavuRibbonBar::RemoveFromQuickAccessToolbar(CZavuBaseRibbonElement* element) {
    // The caller may pass the original element; what has to go is its copy on the toolbar.
    CZavuBaseRibbonElement* const copy = quickAccessToolbar.FindCopy(element);
    if (!copy || !quickAccessToolbar.Remove(copy)) {
        return FALSE;
    }
    LayOutFrame();
    return TRUE;
}

void CZavuRibbonBar::SetQuickAccessToolbarOnTop(BOOL onTop) {
    // It has an effect only if the bar replaces the frame's caption, as IsQuickAccessToolbarOnTop
    // asks for both.
    bQuickAccessToolbarOnTop = onTop;
    LayOutFrame();
}

/// What the program changes while the user looks on shows once it has done.
void CZavuRibbonBar::RequestLayout() {
    bLayoutRequest1 = TRUE;
    // However many changes come in a row, one message is posted until the flag is cleared. Without
    // a window && stops before the exchange, so the flag stays false and a later request can still
    // post.
    if (GetSafeHwnd() && !std::exchange(m_isLayoutPosted, true)) {
        PostMessage(ROVA_POSTRECALCLAYOUT);
    }
}

/// The height may have changed.
void CZavuRibbonBar::LayOutFrame() {
    if (!GetSafeHwnd()) {
        return;
    }
    // The bar measures itself first, so that the frame then arranges its other parts around the
    // new height.
    RecalcLayout();
    if (CFrameWnd* const frame = GetParentFrame()) {
        frame->RecalcLayout(TRUE);
    }
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
}

// ---- options ----

void CZavuRibbonBar::EnableToolTips(BOOL enable, BOOL descriptions) {
    bShowToolTips = enable;
    bToolTipDescriptions = descriptions;
}

void CZavuRibbonBar::SetToolTipWidth(int regular, int withLargeImage) {
    nToolTipWidthRegular = regular;
    nToolTipWidthLarge = withLargeImage;
}

void CZavuRibbonBar::EnableKeyTips(BOOL enable) {
    // A level of 0 or more means that key tips are in use. They have to end before they are
    // disabled, and the focus goes back to the frame.
    if (!enable && nKeyTipsLevel >= 0) {
        DeactivateKeyboardFocus(TRUE);
    }
    bKeyTipsEnabled = enable;
}

void CZavuRibbonBar::EnableHelp(BOOL enable, LPCTSTR prompt, const std::vector<UINT>& commands) {
    bHelpOnToolTips = enable;
    strHelpPrompt = prompt;
    mapHelpCommands = commands;
}

// ---- commands ----

void CZavuRibbonBar::OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) {
    // The program may have replaced what a copy on the quick access toolbar stood for.
    quickAccessToolbar.RelinkCopies();
    CZavuRibbonCmdUI cmdUI;
    cmdUI.m_pOther = this;
    quickAccessToolbar.OnUpdateCmdUI(&cmdUI, target, disableIfNoHandler);
    tabElements.OnUpdateCmdUI(&cmdUI, target, disableIfNoHandler);
    // Only the elements of the active category are updated, and not while the panels are minimized
    // away or the frame is too small for them.
    if (pActiveCategory && !IsHidden()) {
        pActiveCategory->OnUpdateCmdUI(&cmdUI, target, disableIfNoHandler);
    }
    UpdateDialogControls(target, FALSE);
}

void CZavuRibbonBar::OnRTLChanged(BOOL isRTL) {
    CZavuControlBar::OnRTLChanged(isRTL);
    for (auto* const category : PointersTo(arCategories)) {
        category->OnRTLChanged(isRTL);
    }
    // These two are not in arCategories, so the loop above misses them; either may be null if the
    // program has not added it.
    for (const auto& category : {pMainCategory.get(), pBackstageCategory.get()}) {
        if (category) {
            category->OnRTLChanged(isRTL);
        }
    }
    quickAccessToolbar.OnRTLChanged(isRTL);
    tabElements.OnRTLChanged(isRTL);
}
