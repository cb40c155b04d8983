#pragma once

#include "uilib/controls/dialogs/PageTransitionManager.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"

class CZavuRibbonBackstageViewItemForm;
class CZavuRibbonButton;

/// What the backstage view shows: a column of commands and, beside it, the page of the selected one. A command's page
/// is its first sub-item; commands without one act at once.
class CZavuRibbonBackstageViewPanel : public CZavuRibbonMainPanel, public CZavuPageTransitionManager {
    DECLARE_DYNCREATE(CZavuRibbonBackstageViewPanel)

public:
    /// A command without a page.
    void Add(std::unique_ptr<CZavuBaseRibbonElement> command) override;
    void AddPage(std::unique_ptr<CZavuRibbonButton> command, std::unique_ptr<CZavuBaseRibbonElement> page);

    /// Shows the command's page.
    void SelectPage(CZavuBaseRibbonElement* page) override;
    /// Null: no page shows.
    CZavuBaseRibbonElement* GetSelected() const { return pSelected; }
    virtual BOOL HasSelectedPage() const { return pSelected != nullptr; }
    /// Where pages show, in the panel's window.
    CRect GetFormRect() const { return rectForm; }
    /// Gives the page that shows its place.
    virtual void RepositionForm();

    BOOL OnKey(UINT key) override;
    BOOL IsBackstageViewPanel() const override { return TRUE; }
    void DoPaint(CDC* dc) override;
    void Reposition(CDC* dc, const CRect& place) override;
    CZavuBaseRibbonElement* MouseButtonDown(CPoint point) override;
    int GetCommandCount() const override { return GetCount(); }

protected:
    void OnPageTransitionFinished() override;

private:
    void UpdateCommands();
    void SelectStartPage();
    std::vector<CZavuBaseRibbonElement*> GetPages() const;
    CZavuBaseRibbonElement* FindStartPage() const;
    CRect GetTopBand() const;
    void ShowPage(CZavuBaseRibbonElement* command);
    void HidePage(CZavuBaseRibbonElement* command);
    /// False: the page is to be changed at once.
    bool StartAnimation(CZavuBaseRibbonElement& command);
    void FinishTransition();
    void UpdateScrollBars();

    CZavuWeakPtr<CZavuBaseRibbonElement> pSelected;
    CZavuWeakPtr<CZavuBaseRibbonElement> pNewSelected;  ///< its page is moving in
    CRect rectForm{0, 0, 0, 0};
    CSize sizeForm{0, 0};  ///< the size that the page would like to have
    BOOL bInUpdateScrollBars = FALSE;
    BOOL bAllowAnimation = FALSE;  ///< the next change was made with the mouse
};
