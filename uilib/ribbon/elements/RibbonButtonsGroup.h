/*
 * Declares a ribbon element that is made of other ribbon elements and stands for them as one.
 * AddButton moves each element into the group, and arButtons is the list that the overrides below
 * have to consult. The overrides fall into three kinds: those that lay out and draw the strip,
 * those that hand a change of parent, mode or look on to the buttons, and those that search the
 * buttons and answer one of them or fill the caller's list. The group can also carry three image
 * lists of its own for its buttons.
 */
#pragma once

#include "uilib/foundation/ToolBarImages.h"
#include "uilib/ribbon/elements/BaseRibbonElement.h"

/// Small elements side by side, with joined borders. What it is asked it asks them.
class CZavuRibbonButtonsGroup : public CZavuBaseRibbonElement {
    DECLARE_DYNCREATE(CZavuRibbonButtonsGroup)

public:
    CZavuRibbonButtonsGroup() = default;

    /// Answers the element.
    CZavuBaseRibbonElement* AddButton(std::unique_ptr<CZavuBaseRibbonElement> element);
    void RemoveAll();
    /// -1: it is not here.
    int GetButtonIndex(const CZavuBaseRibbonElement* element) const;
    /// Of its own images; (0, 0) when its buttons take those of the category.
    CSize GetImageSize() const;
    using CZavuBaseRibbonElement::GetImageSize;
    /// The strip fits the state of the element. Answers it.
    virtual CZavuToolBarImages* DrawSubItemImage(CDC* dc, CRect place, CZavuBaseRibbonElement* element, int image);
    // The plain group answers FALSE; being virtual, a derived group that serves as that toolbar
    // can answer otherwise.
    virtual BOOL IsQuickAccessToolbar() const { return FALSE; }

    void OnGone() override;
    void SetExtraSize(CSize size) override;
    CSize GetRegularSize(CDC* dc) override;
    void OnAfterChangeRect(CDC* dc) override;
    void OnShow(BOOL show) override;
    CZavuBaseRibbonElement* HitTest(CPoint point) override;
    void SetParentRibbonBar(CZavuRibbonBar* bar) override;
    void SetParentCategory(CZavuRibbonCategory* category) override;
    void SetParentMenu(CZavuRibbonPanelMenuBar* menu) override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void SetOriginal(CZavuBaseRibbonElement* element) override;
    int AddToListBox(CZavuRibbonCommandsListBox* list, BOOL deep) override;
    CZavuGridRow* AddToGrid(CZavuGridCtrl* grid, CZavuGridRow* parent) override;
    void OnDraw(CDC* dc) override;
    void CleanUpSizes() override;
    // A fixed answer, whatever the buttons themselves would say; the same holds for the column
    // alignment below.
    BOOL CanBeStretched() const override { return FALSE; }
    BOOL IsColumnAlignable() const override { return FALSE; }
    void SetBackstageMode() override;
    void SetMenuMode() override;
    void OnRTLChanged(BOOL rightToLeft) override;
    void OnChangeVisualManager() override;
    void OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler) override;
    BOOL IsPlainCommandItem() const override;
    BOOL IsTrailingItemPlain() const override;
    CZavuBaseRibbonElement* GetFirstTabStop() override;
    CZavuBaseRibbonElement* GetLastTabStop() override;
    // The new element comes by reference to its owner, so a call that does not move from it leaves
    // the element with the caller, who can then offer it elsewhere.
    BOOL ReplaceByID(UINT id, std::unique_ptr<CZavuBaseRibbonElement>& element) override;
    void AddToKeyTips(CZavuRibbonKeyTips& keyTips) override;

    CZavuBaseRibbonElement* Find(const CZavuBaseRibbonElement* element) override;
    CZavuBaseRibbonElement* FindByID(UINT id) override;
    CZavuBaseRibbonElement* FindByIDNonMenu(UINT id) override;
    CZavuBaseRibbonElement* FindByData(DWORD_PTR data) override;
    CZavuBaseRibbonElement* FindByOriginal(const CZavuBaseRibbonElement* original) override;
    CZavuBaseRibbonElement* GetPressed() override;
    CZavuBaseRibbonElement* GetDroppedDown() override;
    CZavuBaseRibbonElement* GetHighlighted() override;
    CZavuBaseRibbonElement* GetFocused() override;
    void GetElements(CZavuRibbonElements& elements) override;
    void GetVisibleElements(CZavuRibbonElements& elements) override;
    void GetElementsByID(UINT id, CZavuRibbonElements& elements) override;
    // C++ takes a default argument from the static type of the call, not from the override that
    // runs, so this default has to stay equal to the one in the base class.
    void GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag = 0) override;
    void GetItemIDsList(std::vector<UINT>& ids) const override;

    /// The backstage view is open, and its buttons are grey and do nothing.
    bool IsSwitchedOff() const;

    CZavuOwnRibbonElements arButtons;
    CZavuToolBarImages imagesNormal;
    CZavuToolBarImages imagesHot;
    CZavuToolBarImages imagesDisabled;
    // Off unless it is set, so by default an open backstage view alone is no reason to switch the
    // group off.
    BOOL bDisableInBackstage = FALSE;  ///< while the backstage view is open

protected:
    /// Before its first button.
    int GetIndent() const;

private:
    int GetSpacing() const;
    void UpdateLocations();
    // The body is not in the header, so this can be instantiated only where its definition is
    // visible; being private, it is out of reach of derived groups.
    template <class Answer>
    CZavuBaseRibbonElement* FirstOf(Answer answer) const;
};
