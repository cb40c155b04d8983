#pragma once

#include "uilib/ribbon/panels/RibbonPanel.h"

class CZavuRibbonMainButton;
class CZavuRibbonSearchBox;

/// The application menu: a column of commands, one element beside it, and a row below them. While the user types into
/// the search box of that row, the column shows what was found in the ribbon.
///
/// Its elements are in this order: the commands, the one beside them, the row below, what was found.
class CZavuRibbonMainPanel : public CZavuRibbonPanel {
    DECLARE_DYNCREATE(CZavuRibbonMainPanel)

public:
    CZavuRibbonMainPanel();

    // ---- what it shows; `Add` and `AddSeparator` add to the commands ----

    /// Beside the commands, at least this wide at 96 dots per inch. There is one: it replaces the former.
    void SetRightElement(std::unique_ptr<CZavuBaseRibbonElement> element, int width = kDefaultRightWidth);
    /// To the row below the commands, from left to right. The first search box among them searches the ribbon.
    void AddToBottom(std::unique_ptr<CZavuBaseRibbonElement> element);
    void SetMinCommandWidth(int width) { nMinCommandWidth = width; }
    /// Commands that can't be used now are not found.
    void SetSearchEnabledOnly(BOOL enabledOnly) { bSearchEnabledOnly = enabledOnly; }
    virtual int GetCommandCount() const;

    // ---- for the looks ----

    /// The commands with what stands beside them.
    CRect GetMenuAreaRect() const;
    /// The commands alone.
    CRect GetCommandsRect() const { return rectMenuElements; }
    CZavuRibbonMainButton* GetMainButton() const { return pMainButton; }

    // ---- search ----

    /// From two characters on, the column shows the elements of the ribbon with this text in their label or tooltip.
    void ShowSearchResults(const CString& text);
    BOOL IsSearchMode() const { return bSearchMode; }
    /// A key that was pressed in the search box. TRUE: it moved through what was found, or chose it.
    BOOL OnSearchNavigateKey(UINT key);

    /// Draws the application button over the open menu. `target` is the window that the context belongs to.
    void DrawMainButton(CDC* dc, CWnd* target);

    // ---- as a panel ----

    void CopyFrom(const CZavuRibbonPanel& source) override;
    BOOL IsMainPanel() const override { return TRUE; }
    BOOL GetSubMenuLocation(CRect& place) const override;
    void RecalcWidths(CDC* dc, int height) override;
    void Add(std::unique_ptr<CZavuBaseRibbonElement> element) override;
    void AddSeparator() override { InsertSeparator(GetCommandCount()); }
    /// The line lies, as the commands stand one below another.
    BOOL InsertSeparator(int index) override;
    void RemoveAll() override;
    BOOL IsSingleWidthMenu() const override { return TRUE; }
    void DoPaint(CDC* dc) override;
    void Reposition(CDC* dc, const CRect& place) override;
    void OnDrawMenuBorder(CZavuRibbonPanelMenuBar* menuBar, CDC* dc) override;
    CZavuBaseRibbonElement* MouseButtonDown(CPoint point) override;

    int nBottomElements = 0;
    CRect rectMenuElements{0, 0, 0, 0};               ///< the frame of the column
    int nTopOffset = 0;                               ///< of the column in the panel
    CZavuWeakPtr<CZavuRibbonMainButton> pMainButton;  ///< has opened it
    CZavuWeakPtr<CZavuBaseRibbonElement> pElemOnRight;
    CZavuWeakPtr<CZavuRibbonSearchBox> pSearchBox;
    int nMinCommandWidth = 0;
    BOOL bSearchEnabledOnly = FALSE;
    int nRightWidth = 0;  ///< at 96 dots per inch
    int nSearchResults = 0;
    BOOL bSearchMode = FALSE;
    BOOL bKeepGeometry = FALSE;  ///< a layout moves nothing but the elements
    int nContentHeight = 0;
    CRect rectWhiteArea{0, 0, 0, 0};

private:
    bool IsInList(const CZavuBaseRibbonElement* element) const override;
    static constexpr int kDefaultRightWidth = 300;

    // Each answers how far down it reached.
    int RepositionColumn(CDC* dc, const CRect& place);
    void RepositionRightElement(CDC* dc);
    int RepositionBottom(CDC* dc, const CRect& place);
    void CutFromBelow(int height);
    void ScrollCommands(const CRect& place);
    void RemoveSearchResults();
    void AddSearchResult(CZavuBaseRibbonElement& found);
    bool IsUsable(CZavuBaseRibbonElement& element) const;
    CRect GetMainButtonRect(CWnd* window) const;
};
