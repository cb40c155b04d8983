/*
 * Declares the 2010 look as a layer over the 2007 look. The struct holds the skins, images and
 * text colours that the reading overrides take from a style document. The manager inherits it as a
 * protected base, so its methods use the items as plain members while unrelated code can't reach
 * them. The static m_Style selects the document, as GetEdition turns it into a resource name.
 * CleanUp empties the whole struct at once.
 */
#pragma once

#include "uilib/themes/looks/2007/VisualManager2007.h"

/// What a style document gives the 2010 look beyond the items of the 2007 look.
struct CZavuStyleItems2010 {
    // One set for each context colour. ReadRibbonContextCategory passes the whole array with a
    // pointer to one member, so a skin added here needs one more ContextSkins call there.
    struct ContextCategoryStyle {
        CZavuControlRenderer ctrlSeparator;  ///< behind the tabs of a group
        CZavuControlRenderer ctrlPanelBack;
        CZavuControlRenderer ctrlTabGlow;  ///< above the active tab
    };

    // The one skin that ReadRibbonPanelBack reads, from the entry FULL.
    CZavuControlRenderer m_ctrlRibbonPanelBack;  ///< with the caption
    CZavuControlRenderer m_ctrlRibbonBtnGroupSeparator;
    CZavuToolBarImages m_imgRibbonBtnMinimize;  ///< of a shown ribbon, of a minimized one
    // Sized by the constant of the 2007 items, so a context colour index below that limit is in
    // range here too.
    ContextCategoryStyle m_ctxtCategory2010[CZavuStyleItems2007::kContextColors];

    // ParseStyleXMLRibbon fills these, and the strips and text colours after them, from the
    // BACKSTAGE part before it hands the ribbon text to the base class.
    CZavuControlRenderer m_ctrlRibbonBsPanelBack, m_ctrlRibbonBsBtnNormal, m_ctrlRibbonBsBtnView, m_ctrlRibbonBsBtnPush;
    CZavuToolBarImages m_imgRibbonBsBtnViewIcon;  ///< at the command whose page is shown
    CZavuToolBarImages m_imgRibbonBsBtnListIcon;  ///< at the chosen page in a list of them
    // The horizontal one also serves popup menus, where DrawMenuSeparatorLine tiles it along the
    // line.
    CZavuToolBarImages m_imgRibbonBsSeparatorHorz, m_imgRibbonBsSeparatorVert;
    CZavuStyleItems2007::TabTextColors m_textRibbonBs;

    // Copies in the application's colour, made when they are first drawn.
    mutable CZavuControlRenderer m_ctrlRibbonBtnMainColored, m_ctrlRibbonBsBtnNormalColored,
        m_ctrlRibbonBsBtnViewColored;
};

/// The matt look of skins. It has three styles of its own, which are read like those of the 2007 look, and draws the
/// controls of backstage pages in a way of their own.
class CZavuVisualManager2010 : public CZavuVisualManager2007, protected CZavuStyleItems2010 {
    // SetResourceHandle uses RUNTIME_CLASS of this class, which needs this macro and its
    // IMPLEMENT_DYNCREATE in the source file. The pair also lets MFC create the manager from its
    // run-time class, so the class must keep a default constructor.
    DECLARE_DYNCREATE(CZavuVisualManager2010)

public:
    // The values index the name table in GetStyleResourceName, so a new style needs an entry at
    // the same position there.
    enum Style { StyleBlue = 0, StyleSilver = 1, StyleBlack = 2 };

    // As those of the 2007 look, whose own choice only `FreeStyleResources` touches.
    static BOOL SetStyle(int style, LPCTSTR path = nullptr);
    // Static like the setters, so the choice can be made and read without a manager object.
    static int GetStyle() { return m_Style; }
    static void SetResourceHandle(HINSTANCE module);
    // Hides the static method of the same name in the 2007 class. The class named in the call
    // therefore decides whether m_Style goes back to silver as well.
    static void FreeStyleResources();
    static CString GetStyleResourceName(int style);

    // The base class runs in every case, but the bar brush and the shadow colour are renewed only
    // while m_bLoaded is set.
    void OnUpdateSystemColors() override;
    // Also drops the coloured copies, which lie in the same struct. They are made from the skins,
    // so they must not outlive them.
    void CleanUp() override;
    /// Between the items of a popup menu.
    virtual void DrawMenuSeparatorLine(CDC* dc, CRect rect, BOOL horizontal);

    // ---- measures ----

    BOOL IsMenuBarSysButtonSmall() override { return TRUE; }
    int GetCaptionBarMargin() override { return 0; }
    int GetOutlookBarSplitterSize() override { return 6; }
    BOOL IsRibbon2010Style() override { return TRUE; }
    BOOL IsRibbonSimplifiedLook() override { return TRUE; }
    // Of the measures answered inline here, the only one that depends on the style: it is TRUE for
    // StyleBlack alone, so its answer can change after SetStyle.
    BOOL IsRibbonHighlightPanel() override { return m_Style == StyleBlack; }
    BOOL IsRibbonGroupSeparatorDrawn() override { return TRUE; }
    int GetRibbonQATExtraWidth() override { return 13; }
    int GetRibbonQATChevronExtra() override { return 0; }
    int GetRibbonGroupExtraSpacing() override { return 3; }
    int GetRibbonBackstageSpacing() override { return 3; }
    // Points to a font inside GlobalData(), which keeps it. Callers must not delete it.
    CFont* GetRibbonButtonFont() override;

    // ---- bars and their buttons ----

    void OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient) override;
    void OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) override;
    COLORREF OnDrawMenuLabel(CDC* dc, CRect rect) override;

    // ---- panes, controls, the planner and the grid ----

    COLORREF GetCaptionBarTextColor(CZavuCaptionBar* captionBar) override;
    void OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect) override;
    COLORREF OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed, BOOL highlighted,
                                    BOOL disabled, BOOL hasDropDown, BOOL isCloseButton) override;
    void OnDrawCaptionBarButtonBorder(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed, BOOL highlighted,
                                      BOOL disabled, BOOL hasDropDown, BOOL isCloseButton) override;
    void OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed, COLORREF& textColor) override;
    // Takes the rectangle by reference, unlike OnFillOutlookPageButton, so a change made to it
    // reaches the caller.
    void OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) override;
    void OnDrawOutlookBarFrame(CDC* dc, CRect rect) override;
    // The text colour travels through the reference, as the return value is a BOOL.
    BOOL OnDrawPushButtonFrame(CDC* dc, CRect rect, CZavuButtonState* button, COLORREF& textColor) override;
    void OnDrawControlFrameExtra(CDC* dc, CZavuStatic* control, CRect rect, BOOL horizontal) override;
    COLORREF OnFillListBoxItem(CDC* dc, CZavuListBox* listBox, int item, CRect rect, BOOL highlighted,
                               BOOL selected) override;
    COLORREF GetTreeControlFillColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused, BOOL disabled) override;
    CBrush* GetBarSeparatorBrush(CWnd* bar, COLORREF* lineColor) override;
    void GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) override;
    COLORREF OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday, BOOL selected,
                                        BOOL noBottomLine, BOOL stacked) override;
    void OnDrawPlannerDayCaption(CDC* dc, CZavuPlannerView* view, CRect rect) override;
    BOOL GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) override;
    COLORREF OnFillGridItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected, BOOL activeItem,
                            BOOL sortedColumn) override;
    COLORREF OnFillReportCtrlRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected,
                                           BOOL group) override;

    // ---- the ribbon and the backstage view ----

    void SetMainButtonColor(COLORREF color) override;
    void OnDrawRibbonApplicationButton(CDC* dc, CZavuRibbonMainButton* mainButton) override;
    void OnDrawRibbonBackstageCommand(CDC* dc, CZavuRibbonBar* ribbonBar, CRect rect) override;
    COLORREF OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active) override;
    COLORREF OnDrawRibbonContextCaption(CDC* dc, CZavuRibbonContextCaption* contextCaption) override;
    void OnDrawRibbonContextCategoryText(CDC* dc, CZavuRibbonContextCaption* contextCaption, const CString& text,
                                         CRect rect, BOOL glass, BOOL maximized) override;
    void OnDrawRibbonCategory(CDC* dc, CZavuRibbonCategory* category, CRect rect) override;
    int GetRibbonCategoryPanelGap(CZavuRibbonCategory* category) override;
    CSize GetRibbonMinimizeButtonImageSize() override;
    void OnDrawRibbonMinimizeButtonImage(CDC* dc, CZavuBaseRibbonElement* element, BOOL secondImage) override;
    COLORREF OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect caption) override;
    COLORREF OnFillRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect) override;
    void OnDrawRibbonGroupSeparator(CDC* dc, CRect rect) override;
    void OnDrawRibbonBackstageSeparator(CDC* dc, CRect rect) override;
    COLORREF OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element) override;
    COLORREF GetRibbonEditBackgroundColor(CZavuRibbonEditCtrl* editWnd, BOOL highlighted, BOOL panelHighlighted,
                                          BOOL disabled) override;
    void OnDrawRibbonPaletteIconGlyph(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon, int glyph, CRect rect) override;

protected:
    // Virtual, so code of the 2007 class that asks this object gets the 2010 resource name. It is
    // built at each call and follows the current m_Style.
    Edition GetEdition() const override;
    BOOL ParseStyleXMLRibbon(const CString& text) override;
    // Replaces the reading of the base class, which it doesn't call. The next two overrides read
    // their own items and then call the base class, so its items are still read.
    void ReadRibbonPanelBack(CZavuStyleReader back) override;
    void ReadRibbonButtons(CZavuStyleReader buttons) override;
    void ReadRibbonContextCategory(CZavuStyleReader category) override;
    void DrawPopupSeparator(CDC* dc, CZavuBaseControlBar* bar, const CRect& rect, BOOL horizontal) override;
    bool HasQuickAccessBand(const CZavuRibbonBar& ribbonBar) const override;
    void DrawQuickAccessBand(CDC* dc, const CZavuRibbonBar& ribbonBar, const CRect& textArea, BOOL active) override;
    BOOL JoinsGroupedButtons() const override { return FALSE; }

    // One value shared by all objects of this class, which outlives each of them. It starts as
    // silver, the value that FreeStyleResources restores.
    static inline int m_Style = StyleSilver;

private:
    /// The skin, or its copy in the colour that the application has chosen.
    const CZavuControlRenderer& InMainColor(const CZavuControlRenderer& skin, CZavuControlRenderer& colored) const;
    void FillTabRow(CDC* dc, const CWnd& ribbonBar, const CRect& rect);
    void DrawTabGlow(CDC* dc, const CZavuControlRenderer& glow, CRect tab) const;
    /// Answers the colour of the text.
    COLORREF FillBackstageCommand(CDC* dc, const CZavuBaseRibbonElement& element, const RibbonButtonState& is) const;
    // Covers the line from its left to its right edge with copies of the horizontal backstage
    // separator. DrawMenuSeparatorLine calls it only after CanDraw has accepted that image.
    void TileSeparator(CDC* dc, const CRect& line) const;
    COLORREF GetUnfocusedSelectionText(const CZavuGridCtrl* grid, COLORREF otherwise) const;
};
