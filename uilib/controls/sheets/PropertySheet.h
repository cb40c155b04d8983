#pragma once

#include "platform/app/dialogs/PropertySheet.h"
#include "platform/app/drawing/ImageList.h"
#include "uilib/controls/dialogs/LibraryDialog.h"
#include "uilib/controls/dialogs/PageHost.h"
#include "uilib/controls/dialogs/PageTransitionManager.h"
#include "uilib/controls/lists/ListBox.h"
#include "uilib/controls/lists/TreeCtrl.h"
#include "uilib/controls/sheets/PropSheetBtn.h"
#include "uilib/controls/sheets/PropSheetCategory.h"
#include "uilib/controls/sheets/PropSheetTab.h"

class CZavuPropertyPage;

extern template class CZavuLibraryDialog<CPropertySheet>;

/// A property sheet that can be drawn through the look and resized, and whose pages are chosen by tabs, large buttons,
/// a tree or a list, or follow each other in a wizard.
///
/// Look, images, categories and captions are given before the window is made.
class CZavuPropertySheet : public CZavuLibraryDialog<CPropertySheet>,
                           public CZavuPageTransitionManager,
                           public CZavuPageHost {
    DECLARE_DYNAMIC(CZavuPropertySheet)

public:
    enum Look {
        LookTabs = 0,  ///< the system's; the library's when it is drawn through the look
        LookOutlookBar = 1,
        LookTree = 2,
        LookSlantedTabs = 3,
        LookList = 4,
        LookWizard = 5,
        LookGlassWizard = 6,  ///< Back is an arrow in a band at the top
        LookLabelTabs = 7,
    };

    CZavuPropertySheet() = default;
    explicit CZavuPropertySheet(UINT captionId, CWnd* parent = nullptr, UINT firstPage = 0)
        : CZavuLibraryDialog(captionId, parent, firstPage) {}
    explicit CZavuPropertySheet(LPCTSTR caption, CWnd* parent = nullptr, UINT firstPage = 0)
        : CZavuLibraryDialog(caption, parent, firstPage) {}
    ~CZavuPropertySheet() override;

    // ---- wishes ----

    static int GetUsualNavBarWidth();
    /// A negative width is that which the captions need. This system has no glass, whatever the last one allows.
    void SetLook(int look, int navigationWidth = GetUsualNavBarWidth(), BOOL glassAllowed = TRUE);
    int GetLook() const { return m_nLook; }
    /// Draws the sheet and its pages through the look. With `nonClient` the frame, too, where the look draws frames.
    void EnableVisualManagerStyle(BOOL enable, BOOL nonClient = FALSE);
    /// The user can resize it; its pages get layouts of the same class.
    BOOL EnableLayout(BOOL enable = TRUE, const CRuntimeClass* layoutClass = nullptr) {
        return m_Impl.EnableLayout(enable, layoutClass, FALSE);
    }

    CImageList m_PageImages;  ///< one for each page; in a tree, those that pages and categories name
    bool m_bAlphaIcons = false;
    int m_nHeaderHeight = 0;          ///< each page leaves so much free at its top, for `OnDrawPageHeader`
    bool m_bCaptionInHeader = false;  ///< the glass wizard's band with the back arrow also holds that header
    bool m_bPageFrameLine = false;
    bool m_bScrolledTabs = false;  ///< the library's usual tabs scroll instead of getting narrow

    // ---- pages ----

    void AddPage(CPropertyPage* page);
    /// The sheet owns it.
    CZavuPropSheetCategory* AddTreeCategory(LPCTSTR name, int image = -1, int expandedImage = -1,
                                            CZavuPropSheetCategory* parent = nullptr);
    /// Without a category it stands at the root.
    void AddPageToTree(CZavuPropSheetCategory* category, CZavuPropertyPage* page, int image = -1,
                       int selectedImage = -1);
    /// A row of the list, above that page.
    void AddListCaption(LPCTSTR text, int page) { m_ListCaptions.emplace_back(page, text); }

    /// With an effect, and drawn through the look, the page only becomes active when the animation is over.
    BOOL SetActivePageWithEffects(int index);
    virtual void ActivateAdjacentPage(CPropertyPage* page, BOOL next);
    /// For the controls that choose pages. FALSE: the active page does not want to be left.
    BOOL OnUserChoosesPage(int index);
    void OnActivatePage(CPropertyPage* page) override;
    /// -1 when it has none.
    int GetListRowOfPage(const CPropertyPage* page) const;

    // ---- layout and painting ----

    /// 0 unless the pages are chosen at the side.
    int GetNavBarWidth() const;
    int CalcNavBarWidth();
    /// The outlook bar, tree, list or tab window; null when there is none.
    CWnd* GetNavigationControl();
    virtual void AdjustControlsLayout();
    /// Into the lower right corner. Answers their height.
    virtual int RepositionButtons(BOOL redraw);
    void PlaceActivePage();

    void OnDrawPageHeader(CDC*, int /*page*/, CRect) override {}
    /// The icon on a page's large button. TRUE: it is drawn.
    virtual BOOL OnDrawPageButton(CDC*, int /*page*/, CRect /*icon*/, BOOL /*highlighted*/, BOOL /*checked*/) {
        return FALSE;
    }
    /// The active page's picture, as it lies under that window.
    void DrawPageImage(CDC* dc, CWnd* window);
    /// Disabled, normal, hot and pressed.
    const CZavuToolBarImages& GetBackButtonImages() const;

    // ---- for its pages ----

    Arrangement GetArrangement() const override;
    const CZavuDlgImpl& GetDlgImpl() const override { return m_Impl; }
    void OnPageApplied() override;
    void DrawActivePageBackground(CDC* dc, CWnd* child) override { DrawPageImage(dc, child); }

    BOOL OnInitDialog() override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    static constexpr UINT kTreeId = 101;
    static constexpr UINT kTabWndId = 102;
    static constexpr UINT kListId = 103;
    // Posted to itself, for what has to wait until a page's activation is over.
    static constexpr UINT kMarkPageMessage = 0x7E9;
    static constexpr UINT kRestyleButtonsMessage = 0x7EA;
    static constexpr UINT kFitWizardPageMessage = 0x7EB;

    /// Answers what it has made.
    virtual CWnd* CreateNavigationControls();
    void AddPageToNavigation(int index);
    void AddCategoryToTree(CZavuPropSheetCategory* category);
    /// FALSE: the tree did not have it.
    virtual BOOL OnRemoveTreePage(const CPropertyPage* page);
    void DrawWizardSeparator(CDC* dc);
    void DrawGlassHeader(CDC* dc);
    /// Gives the navigation and the tabs what the client area has gained since the last time.
    void FollowClientSize();

    CRect PageArea() const override;
    CSize RoomBesidePages() override;
    void OnPageShown(CPropertyPage* page) override;
    void OnPageRemoved(const CPropertyPage* page, int index) override;
    void DoTransitionStep() override;
    void OnPageTransitionFinished() override;

    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnNcPaint();
    void OnLButtonDown(UINT keys, CPoint point);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnPaint();
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    LRESULT OnChangeVisualManager(WPARAM, LPARAM);
    LRESULT OnSetBackstageMode(WPARAM, LPARAM);
    LRESULT OnMarkPage(WPARAM, LPARAM);
    LRESULT OnRestyleButtons(WPARAM onlyBackArrow, LPARAM);
    LRESULT OnFitWizardPage(WPARAM, LPARAM);
    void OnSelectTreeItem(NMHDR* header, LRESULT* result);
    void OnGetTreeImages(NMHDR* header, LRESULT* result);
    void OnSelectListPage();
    DECLARE_MESSAGE_MAP()

    CZavuPropSheetTab m_wndTab{*this};
    bool m_bAutoLayout = true;  ///< with a layout, `AdjustControlsLayout` follows the size

private:
    bool IsChildSheet() const { return (GetStyle() & WS_CHILD) != 0; }
    bool HasTransitions() const { return m_nEffect != PTE_NONE && IsVisualManagerStyle(); }
    CRect RectOf(const CWnd& child) const;
    CRect ClientRect() const;
    CString GetPageCaption(int index) const;
    void PrepareBackArrow();
    void PlaceBackArrow();
    void PostRestyleButtons();
    bool TurnWithEffects(int direction);
    bool IsOnEmptyNavigation(const MSG& message);
    void DragWindow(CPoint screen);

    void Grow(CSize by);
    void LayOutWithTabWnd();
    void LayOutWithNavBar(CWnd& navigation);
    void LayOutWithHeader();
    CRect GetNavBarRect() const;
    static int GetTreeIndent();
    bool HasNavBar() const;
    /// The library's tabs, in place of the system's.
    bool HasTabWnd() const { return !IsWizard() && !HasNavBar() && (m_nLook != LookTabs || IsVisualManagerStyle()); }
    int GetTabStyle() const;
    int HeightAbovePages() const;
    void PlacePage(CPropertyPage& page) const;

    CWnd* CreateTree();
    CWnd* CreateList();
    CWnd* CreateTabWnd();
    HTREEITEM InsertTreeItem(const CString& text, const CZavuPropSheetCategory* parent, CObject* data);
    CObject* GetTreeObject(HTREEITEM item) const;
    CPropertyPage* FindPageToOpen(CZavuPropSheetCategory* category) const;
    void SelectInTree(const CPropertyPage& page);
    void ShowInNavigation(CPropertyPage* page);

    CWnd* CreateOutlookBar();
    void AddOutlookButton(int index, const CString& caption);
    void RemoveOutlookButton(int index);
    void MarkOutlookButton();
    void ResetOutlookScrolling();
    bool IsOnOutlookButton(CPoint point) const;

    void DrawEtchedLine(CDC* dc, int left, int right, int y) const;
    void DrawFrameLines(CDC* dc);

    int m_nLook = LookTabs;
    int m_nNavBarWidth = GetUsualNavBarWidth();
    bool m_bNavBarFits = false;  ///< it has the width that the captions need
    bool m_bBackstage = false;
    bool m_bLayoutReady = false;
    CSize m_sizeClient;       ///< at the last layout
    int m_nFooterHeight = 0;  ///< below a wizard's pages
    int m_nPendingPage = -1;  ///< where the animation leads

    std::unique_ptr<CWnd> m_pOutlookBar, m_pOutlookPane;
    CZavuTreeCtrl m_wndTree;
    CZavuPropSheetCategory::List m_Categories;
    std::map<const CPropertyPage*, HTREEITEM> m_TreeItems;
    bool m_bTreeSelecting = false;  ///< the tree's selection is being followed, or set
    CZavuListBox m_wndList;
    std::vector<std::pair<int, CString>> m_ListCaptions;

    int m_nGlassHeaderHeight = 0;
    CZavuPropSheetBtn m_btnBack;
    CZavuToolBarImages m_BackImages, m_PlainBackImages;
};
