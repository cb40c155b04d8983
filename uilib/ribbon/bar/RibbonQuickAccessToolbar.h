#pragma once

#include "uilib/ribbon/elements/RibbonButtonsGroup.h"

class CZavuRibbonQuickAccessCustomizeButton;

/// The row of commands that the user wants at hand: copies of elements of the ribbon, and the button that changes the
/// choice. What has no room lies in that button's popup.
class CZavuRibbonQuickAccessToolbar : public CZavuRibbonButtonsGroup {
    DECLARE_DYNCREATE(CZavuRibbonQuickAccessToolbar)

public:
    /// Appends a copy.
    void Add(CZavuBaseRibbonElement* element);
    /// FALSE: the element is none of its copies.
    BOOL Remove(CZavuBaseRibbonElement* element);
    /// Replaces all by copies of the bar's elements with these commands; 0 is a separator. Those that the bar does not
    /// have are left out.
    void SetCommands(const std::vector<UINT>& commands);
    std::vector<UINT> GetCommands() const;
    /// The copy of the element, or of the one it stands for.
    CZavuBaseRibbonElement* FindCopy(const CZavuBaseRibbonElement* element) const;
    /// Links copies whose original has gone to the bar's element with their command.
    void RelinkCopies();

    void RebuildKeys();
    void RebuildHiddenItems();
    /// Null: it has none yet.
    CZavuRibbonQuickAccessCustomizeButton* GetCustomizeButton() const;
    /// Without the customize button.
    CRect GetCommandsRect() const { return rectCommands; }

    CSize GetRegularSize(CDC* dc) override;
    void OnAfterChangeRect(CDC* dc) override;
    BOOL IsQuickAccessToolbar() const override { return TRUE; }

    // ---- screen readers; the elements that show are counted from 1 ----

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;
    BOOL OnSetAccData(LONG child) override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;

    /// What the program offers: the commands in the customize menu, and those of them that show until the user chooses.
    struct DefaultState {
        std::vector<UINT> arCommands;
        std::vector<BOOL> arVisible;
    };
    DefaultState defaultState;
    CRect rectCommands{0, 0, 0, 0};

private:
    void Insert(std::unique_ptr<CZavuBaseRibbonElement> item);
    bool IsOnCaption() const;
    int GetCustomizeDistance() const;
};
