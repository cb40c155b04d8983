#pragma once

#include "uilib/controls/dialogs/PageTransitionManager.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"

/// What the backstage view shows: a column of commands and, beside it, the page of the selected one. A command's page
/// is its first sub-item; commands without one act at once.
class CZavuRibbonBackstageViewPanel : public CZavuRibbonMainPanel, public CZavuPageTransitionManager {
    DECLARE_DYNCREATE(CZavuRibbonBackstageViewPanel)

public:
    CZavuRibbonBackstageViewPanel() = default;

    /// A command with a page.
    void AddPage(std::unique_ptr<CZavuRibbonButton> command, std::unique_ptr<CZavuBaseRibbonElement> page);

    /// Null when no page shows.
    CZavuBaseRibbonElement* GetSelected() const { return pSelected; }
    virtual BOOL HasSelectedPage() const { return pSelected != nullptr; }
    CRect GetFormRect() const { return rectForm; }
    /// Lays the page out in its place.
    virtual void RepositionForm();

    void Add(std::unique_ptr<CZavuBaseRibbonElement> element) override;
    /// Shows the command's page.
    void SelectPage(CZavuBaseRibbonElement* element) override;
    BOOL OnKey(UINT key) override;
    BOOL IsBackstageViewPanel() const override { return TRUE; }
    void DoPaint(CDC* dc) override;
    void Reposition(CDC* dc, const CRect& place) override;
    CZavuBaseRibbonElement* MouseButtonDown(CPoint point) override;
    int GetCommandCount() const override;

protected:
    void OnPageTransitionFinished() override;

private:
    void SelectStartPage();
    void UpdateScrollBars();
    bool StartAnimation(CZavuBaseRibbonElement& element);
    void ShowSelected(CZavuBaseRibbonElement* element);

    CZavuWeakPtr<CZavuBaseRibbonElement> pSelected;
    CZavuWeakPtr<CZavuBaseRibbonElement> pNewSelected;  ///< its page is moving in
    CRect rectForm;
    CSize sizeForm{0, 0};  ///< that the page would like to have
    BOOL bInUpdateScrollBars = FALSE;
    BOOL bAllowAnimation = FALSE;
};
