// Reading a style document. A key is taken where it first occurs, so each section's own sections are read before its
// keys.

#include <algorithm>

#include "uilib/themes/looks/2007/StyleReader.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Fills.h"

namespace {

using Items = CZavuStyleItems2007;
using Look = CZavuVisualManager2007;

/// The keys "NormalStart", "NormalFinish" and "NormalBorder", for any state.
void ReadShades(CZavuStyleReader& reader, const CString& state, Items::Shades& shades) {
    // Callers fill `shades` beforehand, so a style may give just some of the three keys. With the
    // state "Pressed" the keys asked for are "PressedStart", "PressedFinish" and "PressedBorder".
    reader.Colors(
        {{state + u"Start", shades.start}, {state + u"Finish", shades.finish}, {state + u"Border", shades.border}});
}

// One BUTTON section serves both skins of a tab style: it is taken once and then read twice, the
// second time with the extra flag set. The section is taken before the colours, in keeping with
// the order this document relies on.
void ReadTabs(CZavuStyleReader& reader, Items::Tabs& tabs, const CString& name) {
    const CZavuStyleReader record = reader.Part(u"BUTTON");
    record.AsSkin(tabs.skin[0], name);
    record.AsSkin(tabs.skin[1], name, TRUE);
    reader.Colors({{u"Face", tabs.face},
                   {u"Black", tabs.black},
                   {u"Dark", tabs.dark},
                   {u"DarkShadow", tabs.darkShadow},
                   {u"Light", tabs.light},
                   {u"Highlight", tabs.highlight},
                   {u"TextActive", tabs.textActive},
                   {u"TextInactive", tabs.textInactive},
                   {u"TextHighlighted", tabs.textHighlighted}});
}

/// `dark` and `light` are the earlier looks' colours of the same caption.
void ReadTaskCaption(CZavuStyleReader reader, Items::TaskCaption& caption, COLORREF& dark, COLORREF& light) {
    // Both parameters go in holding the current colours and come out holding the final ones, so
    // the earlier looks and `caption` agree.
    reader.Colors({{u"DarkNormal", dark}, {u"LightNormal", light}});
    // The highlighted caption starts as a copy of the normal one. A style that names no
    // highlighted colours therefore gets a caption that does not change under the mouse, and one
    // that names just "DarkHighlighted" keeps the normal light colour at the other end.
    caption.normal = caption.highlighted = {dark, light};
    reader.Colors({{u"DarkHighlighted", caption.highlighted.start}, {u"LightHighlighted", caption.highlighted.finish}});
    reader.Texts(caption.text);
}

/// The second colour follows the first, unless it is given too.
void ReadPair(CZavuStyleReader& reader, const CString& firstKey, COLORREF& first, const CString& secondKey,
              COLORREF& second) {
    // With neither key present both colours keep what they had, and with just the second key the
    // first is untouched. If the first key gives A and the second is missing, both end as A. The
    // copy has to come before the second key is read, or it would overwrite that key's value.
    if (reader.ReadColor(firstKey, first)) {
        second = first;
    }
    reader.ReadColor(secondKey, second);
}

// Lays the keys of one state over a corner that the caller has already filled. The back and the
// border are made one-coloured first, while the sign keeps both its colours when no key mentions
// it.
void ReadGridCorner(CZavuStyleReader& reader, const CString& state, Items::GridCorner& corner) {
    // These are of one colour unless the second is given, also when the first is not.
    corner.back.finish = corner.back.start;
    corner.borderShadow = corner.borderHighlighted;
    ReadPair(reader, state + u"BackStart", corner.back.start, state + u"BackFinish", corner.back.finish);
    ReadPair(reader, state + u"BorderHighlighted", corner.borderHighlighted, state + u"BorderShadow",
             corner.borderShadow);
    // No levelling comes before this pair, so a sign that was given two colours earlier stays that
    // way unless "SignStart" replaces them.
    ReadPair(reader, state + u"SignStart", corner.sign.start, state + u"SignFinish", corner.sign.finish);
}

}  // namespace

// Applies a whole style. The order of the steps is the order of dependence: a section's defaults
// are computed from sections already read, then the section itself overrides them. Moving a `read`
// or a derivation can make a later default pick up colours from before this style was applied.
BOOL Look::ParseStyleXML(CZavuTagManager& style) {
    // A style without a VERSION section is accepted. One whose version is refused returns here,
    // before any of the other sections has changed a colour or a skin.
    if (CString version; style.ExcludeTag(u"VERSION", version) && !ParseStyleXMLVersion(version)) {
        return FALSE;
    }
    // Runs a section's parser only when the section is found. The parser's result is dropped, so
    // an absent or empty section does not stop the rest and simply leaves the defaults in force.
    const auto read = [&](LPCTSTR tag, BOOL (Look::*reader)(const CString&)) {
        if (CString text; style.ExcludeTag(tag, text)) {
            (this->*reader)(text);
        }
    };
    // This is a reference, not a copy, so the uses further down see the values that GLOBALS is
    // about to write.
    const CZavuGlobalData& data = GlobalData();
    read(u"GLOBALS", &Look::ParseStyleXMLGlobals);
    read(u"MAINWND", &Look::ParseStyleXMLMainWnd);
    read(u"MENU", &Look::ParseStyleXMLMenu);
    read(u"BARS", &Look::ParseStyleXMLBars);
    // The menu section marks a missing "Rarely" colour with CLR_NONE. It can be settled only now,
    // because the bar background that replaces it comes from BARS, which is read after MENU.
    m_clrMenuRarelyUsed = ColorOr(m_clrMenuRarelyUsed, m_clrBarBkgnd);
    Renew(m_brMenuRarelyUsed, m_clrMenuRarelyUsed);
    // Needs the highlight gradients from GLOBALS, the highlight border from MENU and the toolbar
    // gradients from BARS, and must precede EDIT and COMBO, which override its results.
    DeriveFieldColors();
    read(u"EDIT", &Look::ParseStyleXMLEdit);
    read(u"COMBO", &Look::ParseStyleXMLCombo);
    m_clrTaskPaneGradientDark = m_clrTaskPaneGradientLight = m_clrBarGradientLight;
    read(u"TASK", &Look::ParseStyleXMLTaskPane);
    read(u"TABS", &Look::ParseStyleXMLTabs);
    // Unlike the other derivations this one follows its section, since it fills in only the tab
    // text colours that TABS left unset.
    DeriveTabTextColors();
    // Header shades run from light to dark, the reverse of the combo button shades in
    // DeriveFieldColors. HEADER may then replace single colours of each state.
    m_headerNormal = {m_clrToolBarGradientLight, m_clrToolBarGradientDark, data.clrBarShadow};
    m_headerHighlighted = {m_clrHighlightGradientLight, m_clrHighlightGradientDark, m_clrHighlightBorder};
    m_headerPressed = {m_clrHighlightDnGradientLight, m_clrHighlightDnGradientDark, m_clrHighlightBorder};
    read(u"HEADER", &Look::ParseStyleXMLHeader);
    // Copies the edit and combo colours, so it has to wait until EDIT and COMBO have been read.
    DeriveRibbonColors();
    read(u"RIBBON", &Look::ParseStyleXMLRibbon);
    m_clrRibbonMainPanelBkgnd = ColorOr(m_clrRibbonMainPanelBkgnd, m_clrBarBkgnd);
    read(u"PLANNER", &Look::ParseStyleXMLPlanner);
    // Starts the grid header from the general header colours, so it must follow HEADER. It
    // precedes GRID, which may replace them.
    DeriveGridHeaderColors();
    read(u"GRID", &Look::ParseStyleXMLGrid);
    // The caption bar text was settled while reading BARS, and it serves as the text colour of the
    // Outlook parts until OUTLOOK names others.
    m_clrOutlookCaptionText = m_clrOutlookPageText = m_clrCaptionBarText;
    m_clrOutlookPageTextHighlighted = m_clrOutlookPageTextPressed = m_clrCaptionBarText;
    read(u"OUTLOOK", &Look::ParseStyleXMLOutlook);
    m_clrPopupGradientLight = m_clrBarGradientLight;
    m_clrPopupGradientDark = m_clrBarGradientDark;
    read(u"POPUP", &Look::ParseStyleXMLPopup);
    read(u"SLIDER", &Look::ParseStyleXMLSlider);
    // The ribbon panel text is final only after RIBBON, which is why the calculator's defaults are
    // set this late.
    m_clrCalculatorText = m_clrCalculatorTextExtended = m_clrCalculatorTextUser = m_textRibbonPanel.normal;
    m_clrScrollButtonFace = data.clrInactiveCaption;
    m_clrScrollButtonBorder = m_clrToolBarBottomLine;
    read(u"CALCULATOR", &Look::ParseStyleXMLCalculator);
    // Must stay last: it copies finished colours, among them the planner's and the tabs', into
    // members and GDI objects that do not follow later changes.
    AdoptInEarlierLooks();
    return TRUE;
}

// ---- what holds where a section is silent ----

void Look::DeriveFieldColors() {
    const CZavuGlobalData& data = GlobalData();
    // Edit and combo start out identical; EDIT and COMBO can then make them differ.
    m_edit = m_combo = {data.clrWindow, m_clrHighlightBorder, m_clrHighlightBorder, data.clrBtnShadow, data.clrHilite};
    m_comboBtn.normal = {m_clrToolBarGradientDark, m_clrToolBarGradientLight, data.clrWindow};
    m_comboBtn.highlighted = {m_clrHighlightGradientDark, m_clrHighlightGradientLight, m_clrHighlightBorder};
    m_comboBtn.pressed = {m_clrHighlightDnGradientDark, m_clrHighlightDnGradientLight, m_clrHighlightBorder};
    // Only two colours are given here, with no border. The ribbon's copy of this state has its
    // border set to CLR_NONE explicitly in DeriveRibbonColors.
    m_comboBtn.disabled = {data.clrBtnFace, data.clrBtnFace};
}

// The order of the lines matters, because a highlighted tab falls back on a colour resolved just
// above it: the inactive text for 3D tabs, the active text for flat ones. If a style gives 3D tabs
// only an inactive colour A, highlighted 3D tabs use A as well.
void Look::DeriveTabTextColors() {
    m_tab3D.textInactive = ColorOr(m_tab3D.textInactive, m_textMenuBarBtn.normal);
    m_tab3D.textActive = ColorOr(m_tab3D.textActive, m_textMenuBarBtn.highlighted);
    m_tab3D.textHighlighted = ColorOr(m_tab3D.textHighlighted, m_tab3D.textInactive);
    m_tabFlat.textInactive = ColorOr(m_tabFlat.textInactive, m_textMenuBarBtn.highlighted);
    m_tabFlat.textActive = ColorOr(m_tabFlat.textActive, m_textMenuBarBtn.highlighted);
    m_tabFlat.textHighlighted = ColorOr(m_tabFlat.textHighlighted, m_tabFlat.textActive);
}

void Look::DeriveRibbonColors() {
    const CZavuGlobalData& data = GlobalData();
    m_textRibbonBtn = m_textRibbonPanel = m_textRibbonPanelCaption = m_textToolBarBtn;
    const TextColors& tab = m_textMenuBarBtn;
    // Categories take their text from the menu bar rather than from the toolbar as the other
    // ribbon texts do, and the third colour is left unset with CLR_NONE.
    m_textRibbonCategory = {tab.normal, tab.highlighted, CLR_NONE, tab.disabled};
    m_clrRibbonEdit = data.clrBarLight;
    m_clrRibbonEditHighlighted = m_clrRibbonEditPressed = data.clrWindow;
    m_clrRibbonEditDisabled = data.clrBtnFace;
    m_ribbonEdit = m_edit;
    // The first member has no counterpart in the plain combo button and is left empty; the four
    // states are copied over as they stand after COMBO.
    m_ribbonComboBtn = {{}, m_comboBtn.normal, m_comboBtn.highlighted, m_comboBtn.pressed, m_comboBtn.disabled};
    m_ribbonComboBtn.disabled.border = CLR_NONE;
}

void Look::DeriveGridHeaderColors() {
    m_clrGridLeftOffset = GlobalData().clrBarFace;
    m_clrGridGroupLine = m_clrGridGroupSubLine = GlobalData().clrBarShadow;
    // The corners are computed from these two header states, so they are assigned before
    // DeriveGridCorners is called.
    m_gridHeader[0] = m_headerNormal;
    m_gridHeader[1] = m_headerPressed;
    DeriveGridCorners();
}

// Runs twice when a style has a grid header: once for the general header colours, and again from
// ReadGridHeader after the normal shades may have changed. Each run overwrites both corners
// entirely, so anything read for them has to be applied afterwards.
void Look::DeriveGridCorners() {
    const Shades& header = m_gridHeader[0];
    // The normal corner is a flat colour halfway between the start of the header gradient and the
    // header's border, which sets it off from the header cells beside it.
    const COLORREF back = CZavuDrawManager::InterpolateColor(header.start, header.border, 0.5);
    m_gridCorner[0] = m_gridCorner[1] = {{back, back}, {header.start, header.finish}, header.start, header.finish};
    // The pressed corner differs from the normal one only in its back, which is the flat border
    // colour of the general pressed header, not of the grid's own.
    m_gridCorner[1].back = {m_headerPressed.border, m_headerPressed.border};
}

// Stands in for the whole colour table when GRID has no usable COLORS section. Rows come from the
// toolbar gradient, and selections from the highlighted ribbon combo button, so the ribbon colours
// have to be settled first.
void Look::DeriveGridColors() {
    const Shades& hot = m_ribbonComboBtn.highlighted;
    ZAVU_GRID_COLOR_DATA& grid = m_colorsGrid;
    grid.clrHorizontalLine = grid.leftOffset.clrFill = grid.leftOffset.clrBorder = m_clrToolBarGradientDark;
    grid.clrVerticalLine = m_clrToolBarBottomLine;
    grid.evenRows.clrFill = grid.groupRows.clrGradient = m_clrToolBarGradientLight;
    grid.oddRows.clrFill = grid.groupRows.clrFill = m_clrToolBarGradientDark;
    grid.evenRows.clrText = grid.oddRows.clrText = grid.groupRows.clrText = m_textToolBarBtn.normal;
    grid.selectedGroupRows.clrFill = grid.selectedHeader.clrFill = hot.start;
    grid.selectedGroupRows.clrGradient = grid.selectedHeader.clrGradient = grid.selection.clrFill = hot.finish;
    grid.selectedHeader.clrBorder = hot.border;
}

/// Much is still drawn by the earlier looks, in colours that no key names. They would stay those of the system.
void Look::AdoptInEarlierLooks() {
    CZavuGlobalData& data = GlobalData();
    m_clrHighlight = m_clrHighlightMenuItem = m_clrHighlightGradientDark;
    m_clrHighlightDn = m_clrHighlightDnGradientLight;
    m_clrHighlightChecked = m_clrHighlightCheckedGradientDark;
    m_clrSeparator = m_clrGripper = m_clrPaneBorder = data.clrBarShadow;
    m_clrGripperDots = m_clrBarShadow = data.clrBarDkShadow;
    // This colour has its fallback applied in DeriveTabTextColors, so a style that names no
    // inactive 3D tab text still hands on a usable colour.
    m_clrInactiveTabText = m_tab3D.textInactive;
    m_clrBarText = data.clrBarText;
    m_clrTaskHotText = m_clrHighlightFill = m_clrHighlightFillAlt = m_clrReportRowHighlight = data.clrHilite;
    m_clrPlannerHighlightFill = m_clrPlannerTodayCaption1Start;
    m_clrPlannerHighlightLine = m_clrPlannerTodayBorder;
    // A GDI brush or pen keeps the colour it was created with. Assigning the colour members above
    // is therefore not enough, and the objects have to be made anew once those colours are final.
    Renew(m_brHighlight, m_clrHighlight);
    Renew(m_brHighlightDn, m_clrHighlightDn);
    Renew(m_brHighlightChecked, m_clrHighlightChecked);
    Renew(m_brFace, data.clrBarFace);
    Renew(m_brTabBack, m_clrBarGradientLight);
    Renew(data.penBarFace, data.clrBarFace);
    Renew(data.penBarShadow, data.clrBarShadow);
    Renew(data.penHilite, data.clrHilite);
}

// ---- the sections ----

BOOL Look::ParseStyleXMLVersion(const CString& text) {
    CZavuStyleReader version(text);
    // A missing NUMBER counts as a mismatch, and the number must equal the edition's exactly;
    // neither older nor newer ones pass. The test comes first so that a refused style leaves the
    // type and the image prefix alone.
    if (int number = 0; !version.ReadInt(u"NUMBER", number) || number != GetEdition().number) {
        return FALSE;
    }
    // Types were once counted 1, 2, 3.
    if (constexpr int kStep = 10; version.ReadInt(u"TYPE", m_nStyleType) && m_nStyleType < kStep) {
        // A type read as 2 becomes 20, and a negative one becomes 0. Values from 10 upwards do not
        // reach this line and stay as read.
        m_nStyleType = std::max(m_nStyleType, 0) * kStep;
    }
    version.ExcludeTag(u"ID_PREFIX", m_strImagePrefix);
    return TRUE;
}

BOOL Look::ParseStyleXMLGlobals(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuGlobalData& data = GlobalData();
    CZavuStyleReader globals(text);
    if (globals.ReadColor(u"BarFace", data.clrBarFace)) {
        Renew(data.brBarFace, data.clrBarFace);
        // The shadow follows the bar face only until "MenuShadowColor" is read below, so that key
        // wins when both are given.
        m_clrShadowWindow = data.clrBarFace;
    }
    ReadPair(globals, u"ActiveCaption", data.clrActiveCaption, u"InactiveCaption", data.clrInactiveCaption);
    ReadPair(globals, u"CaptionText", data.clrCaptionText, u"InactiveCaptionText", data.clrInactiveCaptionText);
    // Both brushes are renewed whether or not a key was found, because ReadPair does not report
    // which of the two colours it changed.
    Renew(data.brActiveCaption, data.clrActiveCaption);
    Renew(data.brInactiveCaption, data.clrInactiveCaption);
    globals.Colors({{u"BarText", data.clrBarText},
                    {u"BarShadow", data.clrBarShadow},
                    {u"BarDkShadow", data.clrBarDkShadow},
                    {u"BarLight", data.clrBarLight},
                    {u"BarHilite", data.clrBarHilite},
                    {u"MenuShadowColor", m_clrShadowWindow},
                    {u"HighlightGradientDark", m_clrHighlightGradientDark},
                    {u"HighlightGradientLight", m_clrHighlightGradientLight}});
    globals.Brush(u"FloatToolBarBorder", m_brFloatToolBarBorder);
    // Without keys of its own the pressed gradient is the highlighted one turned round, and the
    // checked gradient is the pressed one turned round again. With highlight colours D (dark) and
    // L (light), pressed becomes dark L and light D, and checked becomes dark D and light L, like
    // the highlight. Each line uses the results above it, so the order must hold.
    m_clrHighlightDnGradientDark = globals.Color(u"HighlightDnGradientDark", m_clrHighlightGradientLight);
    m_clrHighlightDnGradientLight = globals.Color(u"HighlightDnGradientLight", m_clrHighlightGradientDark);
    m_clrHighlightCheckedGradientDark = globals.Color(u"HighlightCheckedGradientDark", m_clrHighlightDnGradientLight);
    m_clrHighlightCheckedGradientLight = globals.Color(u"HighlightCheckedGradientLight", m_clrHighlightDnGradientDark);
    // The selection colour and its text colour are adopted only as a pair, since a new fill under
    // the old text could be unreadable. The fill waits in a local variable until the text colour
    // has been found too; "HighlightText" without "Highlight" is not even looked for.
    if (COLORREF fill = 0;
        globals.ReadColor(u"Highlight", fill) && globals.ReadColor(u"HighlightText", data.clrTextHilite)) {
        data.clrHilite = fill;
        Renew(data.brHilite, fill);
    }
    // The defaults for dialogs come from bar colours read above, so these lines must stay below
    // them.
    m_clrDlgBackground = globals.Color(u"DlgBackColor", data.clrBarLight);
    m_clrDlgButtonsArea = globals.Color(u"DlgButtonsAreaColor", data.clrBarShadow);
    Renew(m_brDlgBackground, m_clrDlgBackground);
    Renew(m_brBarShadow, m_clrDlgButtonsArea);
    Renew(m_brBarLight, data.clrBarLight);
    m_bToolTipParams = globals.ReadToolTipParams(u"TOOLTIP", m_paramsToolTip);
    return TRUE;
}

BOOL Look::ParseStyleXMLMainWnd(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader window(text);
    // CAPTION has a BORDER section of its own. Taking the caption out first keeps the window's
    // BORDER, read below, from being mistaken for it.
    if (auto caption = window.Section(u"CAPTION")) {
        ReadCaption(*caption);
    }
    window.FrameSkin(u"BORDER", m_ctrlMainBorder, u"MAINBRD");
    window.FrameSkin(u"BORDER_MDICHILD", m_ctrlMDIChildBorder, u"MDICHILDBRD");
    window.FrameSkin(u"BORDER_DIALOG", m_ctrlDialogBorder, u"DIALOGBRD");
    window.Brush(u"MainClientArea", m_brMainClientArea, &m_clrMainClientArea);
    return TRUE;
}

void Look::ReadCaption(CZavuStyleReader& caption) {
    // The caption font comes from the system rather than from the style. The old font is deleted
    // before a new one is created in the same object, and if the metrics cannot be had the old
    // font stays.
    if (NONCLIENTMETRICS metrics{}; GlobalData().GetNonClientMetrics(metrics)) {
        m_fontCaption.DeleteObject();
        m_fontCaption.CreateFontIndirect(&metrics.lfCaptionFont);
    }
    caption.Colors({{u"ActiveStart", m_clrAppCaptionActiveStart},
                    {u"ActiveFinish", m_clrAppCaptionActiveFinish},
                    {u"InactiveStart", m_clrAppCaptionInactiveStart},
                    {u"InactiveFinish", m_clrAppCaptionInactiveFinish},
                    {u"ActiveText", m_clrAppCaptionActiveText},
                    {u"InactiveText", m_clrAppCaptionInactiveText},
                    {u"ActiveTitleText", m_clrAppCaptionActiveTitleText},
                    {u"InactiveTitleText", m_clrAppCaptionInactiveTitleText}});
    caption.ReadBool(u"TextCenter", m_bCaptionTextCenter);
    caption.FrameSkin(u"BORDER", m_ctrlMainBorderCaption, u"MAINBRD_CAPTION");
    // Without an APP_BORDER the application caption gets a copy of the ordinary caption border,
    // which is why that border is read first.
    if (!caption.FrameSkin(u"APP_BORDER", m_ctrlMainBorderAppCaption, u"MAINBRD_APPCAPTION")) {
        m_ctrlMainBorderCaption.CopyTo(m_ctrlMainBorderAppCaption);
    }
    // The system's sizes are the defaults and have to be set before ReadCaptionButtons, which
    // replaces a size only when the style gives "ConstSize".
    m_sizeCaptionButton[kNormalCaption] = {::GetSystemMetrics(SM_CXSIZE), ::GetSystemMetrics(SM_CYSIZE)};
    m_sizeCaptionButton[kSmallCaption] = {::GetSystemMetrics(SM_CXSMSIZE), ::GetSystemMetrics(SM_CYSMSIZE)};
    CZavuStyleReader buttons = caption.Part(u"BUTTONS");
    ReadCaptionButtons(buttons.Part(u"NORMAL"), kNormalCaption);
    ReadCaptionButtons(buttons.Part(u"SMALL"), kSmallCaption);
}

// Called once for each caption size; `size` picks the slot in every array here.
void Look::ReadCaptionButtons(CZavuStyleReader buttons, CaptionSize size) {
    if (CSize button; buttons.Size(u"ConstSize", button)) {
        // Sizes in a style are scaled to the display here, unlike the system metrics they replace,
        // which are stored just as Windows reports them.
        m_sizeCaptionButton[size] = {GlobalData().Scale(button.cx), GlobalData().Scale(button.cy)};
    }
    // The glyph size is needed to cut the strips, so without "IconSize" none of the five images is
    // loaded. Small captions look for names ending in "_S", such as "SYS_BTN_CLOSE_S".
    if (CSize glyph; buttons.Size(u"IconSize", glyph)) {
        const CString suffix = size == kSmallCaption ? u"_S" : u"";
        CZavuStyleReader::LoadStrip(m_imgSysBtnClose[size], glyph, u"SYS_BTN_CLOSE" + suffix);
        CZavuStyleReader::LoadStrip(m_imgSysBtnRestore[size], glyph, u"SYS_BTN_RESTORE" + suffix);
        CZavuStyleReader::LoadStrip(m_imgSysBtnMaximize[size], glyph, u"SYS_BTN_MAXIMIZE" + suffix);
        CZavuStyleReader::LoadStrip(m_imgSysBtnMinimize[size], glyph, u"SYS_BTN_MINIMIZE" + suffix);
        CZavuStyleReader::LoadStrip(m_imgSysBtnHelp[size], glyph, u"SYS_BTN_HELP" + suffix);
    }
    // The section itself describes both backgrounds, which differ only in the image name. That
    // name has no "_S", so the two caption sizes share it.
    buttons.AsSkin(m_ctrlSysBtnBack[size], u"SYS_BTN_BACK");
    buttons.AsSkin(m_ctrlSysBtnCloseBack[size], u"SYS_BTN_CLOSE_BACK");
}

BOOL Look::ParseStyleXMLMenu(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader menu(text);
    menu.Brush(u"Light", m_brMenuLight, &m_clrMenuLight);
    // CLR_NONE records that the key is missing; ParseStyleXML replaces it with the bar background
    // once BARS has been read.
    m_clrMenuRarelyUsed = menu.Color(u"Rarely", CLR_NONE);
    menu.Colors({{u"Border", m_clrMenuBorder}, {u"GroupText", m_clrMenuGroupText}});
    menu.Pen(u"Separator1", m_penSeparator, &m_clrSeparator1);
    menu.Pen(u"Separator2", m_penSeparator2, &m_clrSeparator2);
    menu.Brush(u"GroupBackground", m_brMenuGroupBackground);
    // This colour reaches far beyond menus: field borders, highlighted and pressed headers and
    // combo buttons take it as their default.
    menu.Pen(u"ItemBorder", m_penHighlightBorder, &m_clrHighlightBorder);
    if (constexpr int kWidest = 16; menu.ReadInt(u"BorderSize", m_nMenuBorderSize)) {
        // Holds the border between 0 and 16, so 40 becomes 16 and -1 becomes 0. Without the key
        // the current size is kept as it is.
        m_nMenuBorderSize = std::clamp(m_nMenuBorderSize, 0, kWidest);
    }
    menu.Skin(u"ItemBack", m_ctrlMenuItemBack, u"MENU_ITEM_BACK");
    menu.Strip(u"ItemCheck", m_imgMenuItemCheck, u"MENU_ITEM_MARKER_C");
    menu.Strip(u"ItemRadio", m_imgMenuItemRadio, u"MENU_ITEM_MARKER_R");
    menu.Strip(u"ItemPin", m_imgMenuItemPin, u"MENU_ITEM_PIN");
    menu.Skin(u"ItemShowAll", m_ctrlMenuItemShowAll, u"MENU_ITEM_SHOWALL");
    menu.Skin(u"Highlighted", m_ctrlMenuHighlighted[0], u"MENU_BTN");
    menu.Skin(u"HighlightedDisabled", m_ctrlMenuHighlighted[1], u"MENU_BTN_DISABLED");
    menu.Skin(u"ButtonBorder", m_ctrlMenuButtonBorder, u"MENU_BTN_V_SEPARATOR");
    menu.Skin(u"ScrollBtn_T", m_ctrlMenuScrollBtn[0], u"MENU_BTN_SCROLL_T");
    menu.Skin(u"ScrollBtn_B", m_ctrlMenuScrollBtn[1], u"MENU_BTN_SCROLL_B");
    // The texts must be read before the glyph colours, which fall back on the normal menu text.
    menu.Texts(m_textMenu);
    ReadGlyphColors(menu);
    return TRUE;
}

void Look::ReadGlyphColors(CZavuStyleReader& menu) {
    // A COLORS section takes precedence over the single key "ImagesColor", which is then not
    // consulted at all, even if the section lacks "Black".
    auto colors = menu.Section(u"COLORS");
    const COLORREF black =
        colors ? colors->Color(u"Black", m_textMenu.normal) : menu.Color(u"ImagesColor", m_textMenu.normal);
    CZavuMenuImages::CreateColorSet(CZavuMenuImages::kBlack, black);
    // The second black can be set apart only within COLORS; otherwise both sets of glyphs share
    // one colour.
    CZavuMenuImages::CreateColorSet(CZavuMenuImages::kSecondBlack, colors ? colors->Color(u"Black2", black) : black);
    constexpr std::pair<LPCTSTR, int> kOthers[] = {{u"Gray", CZavuMenuImages::kGray},
                                                   {u"LtGray", CZavuMenuImages::kLightGray},
                                                   {u"White", CZavuMenuImages::kWhite},
                                                   {u"DkGray", CZavuMenuImages::kDarkGray}};
    // These four have no fallback: a set is rebuilt only when COLORS names its colour, and
    // otherwise stays as it was.
    for (const auto& [key, colorSet] : kOthers) {
        if (COLORREF color = 0; colors && colors->ReadColor(key, color)) {
            CZavuMenuImages::CreateColorSet(colorSet, color);
        }
    }
}

BOOL Look::ParseStyleXMLBars(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader bars(text);
    // Read ahead of the other bars because the toolbar takes its gradient from here, the menu bar
    // from the toolbar, and the status bar its text from the menu bar.
    if (auto usual = bars.Section(u"DEFAULT")) {
        usual->Brush(u"Bkgnd", m_brBarBkgnd, &m_clrBarBkgnd);
        Renew(m_brMenuConnect, m_clrBarBkgnd);
        usual->ReadColor(u"GradientLight", m_clrBarGradientLight);
        // With only the light colour given, both ends are equal and the bar is drawn flat.
        m_clrBarGradientDark = usual->Color(u"GradientDark", m_clrBarGradientLight);
    }
    if (auto toolbar = bars.Section(u"TOOLBAR")) {
        ReadToolBar(*toolbar);
    }
    // Read whether or not the section exists, unlike DEFAULT and TOOLBAR, so that a style silent
    // on the menu bar still gives it the toolbar's gradient and texts.
    CZavuStyleReader menuBar = bars.Part(u"MENUBAR");
    ReadMenuBar(menuBar);

    CZavuStyleReader popup = bars.Part(u"POPUPBAR");
    popup.FrameSkin(u"BORDER", m_ctrlPopupBorder, u"POPMENU_BRD");
    CZavuStyleReader resize = popup.Part(u"RESIZEBAR");
    resize.Skin(u"BACK", m_ctrlPopupResizeBar, u"POPMENU_RSB");
    resize.Strip(u"ICON_HV", m_imgPopupResizeBarIconHV, u"POPMENU_RSB_ICON_HV");
    resize.Strip(u"ICON_HVT", m_imgPopupResizeBarIconHVT, u"POPMENU_RSB_ICON_HVT");
    resize.Strip(u"ICON_V", m_imgPopupResizeBarIconV, u"POPMENU_RSB_ICON_V");

    ReadStatusBar(bars.Part(u"STATUSBAR"));
    CZavuStyleReader captionBar = bars.Part(u"CAPTIONBAR");
    captionBar.Colors(
        {{u"GradientLight", m_clrCaptionBarGradientLight}, {u"GradientDark", m_clrCaptionBarGradientDark}});
    ReadPair(captionBar, u"TextNormal", m_clrCaptionBarText, u"TextMessage", m_clrCaptionBarTextMessage);
    ReadScrollBars(bars.Part(u"SCROLLBAR"));
    return TRUE;
}

void Look::ReadToolBar(CZavuStyleReader& toolbar) {
    m_clrImageShadow = CZavuDrawManager::MixColorsHSV(m_clrBarGradientDark, m_clrBarGradientLight, 1, 1, 1);
    // Each gradient falls back on the one before: horizontal on the general bar colours, vertical
    // on the horizontal just read. If only "GradientLight" is given as A, the vertical light
    // colour is A too, while both dark ones come from the bars.
    m_clrToolBarGradientLight = toolbar.Color(u"GradientLight", m_clrBarGradientLight);
    m_clrToolBarGradientDark = toolbar.Color(u"GradientDark", m_clrBarGradientDark);
    m_clrToolBarGradientVertLight = toolbar.Color(u"GradientVertLight", m_clrToolBarGradientLight);
    m_clrToolBarGradientVertDark = toolbar.Color(u"GradientVertDark", m_clrToolBarGradientDark);
    toolbar.Colors({{u"CustomizeButtonGradientLight", m_clrCustomizeButtonGradientLight},
                    {u"CustomizeButtonGradientDark", m_clrCustomizeButtonGradientDark}});
    toolbar.Strip(u"GRIPPER", m_imgGripper, u"GRIPPER");
    toolbar.Strip(u"TEAR", m_imgTear, u"TEAR");
    toolbar.Skin(u"BUTTON", m_ctrlToolBarBtn, u"TB_BTN");
    // Clears what an earlier style left in these two texts, so that the style's own bar text
    // colour holds unless the section names others.
    m_textToolBarBtn.normal = m_textToolBarBtn.highlighted = GlobalData().clrBarText;
    toolbar.Texts(m_textToolBarBtn);
    if (toolbar.ReadColor(u"BottomLineColor", m_clrToolBarBottomLine)) {
        // The three pens are renewed only together with the line colour; without the key the
        // existing pens stay.
        Renew(m_penBottomLine, m_clrToolBarBottomLine);
        Renew(m_penBottomLineLight, CZavuDrawManager::MixColors(m_clrToolBarBottomLine, kWhiteColor, 95));
        Renew(m_penSeparatorLight, kWhiteColor);
    }
}

void Look::ReadMenuBar(CZavuStyleReader& menuBar) {
    m_clrMenuBarGradientLight = menuBar.Color(u"GradientLight", m_clrToolBarGradientLight);
    m_clrMenuBarGradientDark = menuBar.Color(u"GradientDark", m_clrToolBarGradientDark);
    m_clrMenuBarGradientVertLight = menuBar.Color(u"GradientVertLight", m_clrMenuBarGradientLight);
    m_clrMenuBarGradientVertDark = menuBar.Color(u"GradientVertDark", m_clrMenuBarGradientDark);
    // The whole set is copied first, so any text colour the menu bar does not name matches the
    // toolbar's, including the disabled one.
    m_textMenuBarBtn = m_textToolBarBtn;
    menuBar.Texts(m_textMenuBarBtn);
    menuBar.Skin(u"BUTTON", m_ctrlMenuBarBtn, u"MB_BTN");
}

void Look::ReadStatusBar(CZavuStyleReader statusBar) {
    statusBar.FrameSkin(u"BACK", m_ctrlStatusBarBack, u"SB_BACK");
    statusBar.FrameSkin(u"BACK_EXT", m_ctrlStatusBarBackExt, u"SB_BACK_EXT");
    statusBar.Strip(u"PANEBORDER", m_imgStatusBarPaneBorder, u"SB_PANEBRD");
    statusBar.Strip(u"SIZEBOX", m_imgStatusBarSizeBox, u"SB_SIZEBOX");
    // Relies on ReadMenuBar having run, as the status bar borrows the normal and disabled texts of
    // the menu bar.
    m_clrStatusBarText = statusBar.Color(u"TextNormal", m_textMenuBarBtn.normal);
    m_clrStatusBarTextDisabled = statusBar.Color(u"TextDisabled", m_textMenuBarBtn.disabled);
    m_clrExtendedStatusBarTextDisabled = statusBar.Color(u"TextExtendedDisabled", m_textMenuBarBtn.disabled);
}

void Look::ReadScrollBars(CZavuStyleReader scrollBars) {
    // Fills [direction][variant], where direction 0 is horizontal and 1 vertical. Keys count
    // variants from 1, indexes from 0: for the vertical bar, variant 0 and the part "THUMB_BACK",
    // the key is "THUMB_BACK_1", the image "SB_V_THUMB_BACK_1" and the slot [1][0].
    for (const int standing : {0, 1}) {
        CZavuStyleReader bar = scrollBars.Part(standing ? u"VERT" : u"HORZ");
        for (const int variant : {0, 1}) {
            const auto read = [&](const CString& part, CZavuControlRenderer(&skins)[2][2]) {
                const CString key = part + (variant == 0 ? u"_1" : u"_2");
                bar.Skin(key, skins[standing][variant], (standing ? u"SB_V_" : u"SB_H_") + key);
            };
            read(u"BACK", m_ctrlScrollBarBack);
            read(u"ITEM", m_ctrlScrollBarItem);
            read(u"THUMB_BACK", m_ctrlScrollBarThumbBack);
            read(u"THUMB_ICON", m_ctrlScrollBarThumbIcon);
        }
    }
}

BOOL Look::ParseStyleXMLEdit(const CString& text) {
    CZavuStyleReader edit(text);
    // Overrides the defaults that DeriveFieldColors has put into the same structure, so keys left
    // out keep those.
    edit.Field(m_edit);
    return !text.IsEmpty();
}

BOOL Look::ParseStyleXMLCombo(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader combo(text);
    // The button is taken out before the field's own keys, so that a key inside BUTTON is not
    // taken for one of the field's.
    combo.Part(u"BUTTON").DropButton(m_comboBtn);
    combo.Field(m_combo);
    return TRUE;
}

BOOL Look::ParseStyleXMLTaskPane(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader pane(text);
    pane.Colors({{u"GradientDark", m_clrTaskPaneGradientDark}, {u"GradientLight", m_clrTaskPaneGradientLight}});
    CZavuStyleReader group = pane.Part(u"GROUP");
    CZavuStyleReader normal = group.Part(u"NORMAL");
    // The ordinary group fills colour members shared with the earlier looks. For the special group
    // only the caption does so, while its area goes into a structure of its own.
    ReadTaskCaption(normal.Part(u"CAPTION"), m_taskCaption, m_clrTaskPaneGroupCaptionDark,
                    m_clrTaskPaneGroupCaptionLight);
    normal.Part(u"AREA").Colors(
        {{u"DarkNormal", m_clrTaskPaneGroupAreaDark}, {u"LightNormal", m_clrTaskPaneGroupAreaLight}});
    CZavuStyleReader special = group.Part(u"SPECIAL");
    ReadTaskCaption(special.Part(u"CAPTION"), m_taskCaptionSpecial, m_clrTaskPaneGroupCaptionSpecialDark,
                    m_clrTaskPaneGroupCaptionSpecialLight);
    special.Part(u"AREA").Colors(
        {{u"DarkNormal", m_taskAreaSpecial.start}, {u"LightNormal", m_taskAreaSpecial.finish}});
    group.Pen(u"BORDER", m_penTaskPaneGroupBorder, &m_clrTaskPaneGroupBorder);
    pane.Skin(u"SCROLL_BUTTON", m_ctrlTaskScrollBtn, u"TASKPANE_SCROLL_BTN");
    return TRUE;
}

BOOL Look::ParseStyleXMLTabs(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader tabs(text);
    tabs.Colors({{u"TextColorActive", m_clrTabTextActive},
                 {u"TextColorInactive", m_clrTabTextInactive},
                 {u"TextColorHighlighted", m_clrTabTextHighlighted}});
    CZavuStyleReader raised = tabs.Part(u"3D");
    // Text colours that neither the 3D nor the flat section names are filled in by
    // DeriveTabTextColors after this parser returns.
    ReadTabs(raised, m_tab3D, u"TAB_3D");
    CZavuStyleReader flat = tabs.Part(u"FLAT");
    ReadTabs(flat, m_tabFlat, u"TAB_FLAT");
    // In both arrays index 0 is the normal tab and index 1 the active one.
    flat.Colors({{u"BorderInnerNormal", m_clrTabFlatInner[0]},
                 {u"BorderInnerActive", m_clrTabFlatInner[1]},
                 {u"BorderOuterNormal", m_clrTabFlatOuter[0]},
                 {u"BorderOuterActive", m_clrTabFlatOuter[1]}});
    return TRUE;
}

BOOL Look::ParseStyleXMLHeader(const CString& text) {
    CZavuStyleReader header(text);
    // Each state already holds the shades ParseStyleXML set just before, so a style can change,
    // say, only the pressed border.
    ReadShades(header, u"Normal", m_headerNormal);
    ReadShades(header, u"Highlighted", m_headerHighlighted);
    ReadShades(header, u"Pressed", m_headerPressed);
    header.Colors({{u"TextNormal", m_clrHeaderNormalText},
                   {u"TextHighlighted", m_clrHeaderHighlightedText},
                   {u"TextPressed", m_clrHeaderPressedText}});
    return !text.IsEmpty();
}

BOOL Look::ParseStyleXMLPlanner(const CString& text) {
    CZavuStyleReader planner(text);
    planner.Colors({{u"WorkColor", m_clrPlannerToday},
                    {u"NcAreaColor", m_clrPlannerNcArea},
                    {u"NcLineColor", m_clrPlannerNcLine},
                    {u"NcTextColor", m_clrPlannerNcText}});
    // The first caption colour and the border are also handed to the earlier looks as the
    // planner's highlight, in AdoptInEarlierLooks.
    planner.Part(u"TODAY").Colors({{u"Caption1Start", m_clrPlannerTodayCaption1Start},
                                   {u"Caption1Finish", m_clrPlannerTodayCaption1Finish},
                                   {u"Caption2Start", m_clrPlannerTodayCaption2Start},
                                   {u"Caption2Finish", m_clrPlannerTodayCaption2Finish},
                                   {u"BorderColor", m_clrPlannerTodayBorder}});
    return !text.IsEmpty();
}

BOOL Look::ParseStyleXMLGrid(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader grid(text);
    if (auto header = grid.Section(u"HEADER")) {
        ReadGridHeader(*header);
    }
    grid.Pen(u"ExpandBoxLight", m_penGridExpandBoxLight);
    grid.Pen(u"ExpandBoxDark", m_penGridExpandBoxDark);
    grid.ReadColor(u"LeftOffset", m_clrGridLeftOffset);
    ReadPair(grid, u"GroupLine", m_clrGridGroupLine, u"GroupSubLine", m_clrGridGroupSubLine);
    // The table is taken from the style or, failing that, derived as a whole from the toolbar and
    // ribbon colours.
    if (!grid.ReadGridColors(u"COLORS", m_colorsGrid)) {
        DeriveGridColors();
    }
    return TRUE;
}

void Look::ReadGridHeader(CZavuStyleReader& header) {
    // The corner's section is taken out first but applied last: its own keys must not be found
    // among the header's, yet its colours would be lost if they were written before
    // DeriveGridCorners.
    auto corner = header.Section(u"ALL_AREA");
    ReadShades(header, u"Normal", m_gridHeader[0]);
    // A pressed header is by default the normal one with its gradient reversed: normal A to B
    // gives pressed B to A with the same border. This replaces the general pressed shades set
    // earlier, and the "Pressed" keys then override it one by one.
    m_gridHeader[1] = {m_gridHeader[0].finish, m_gridHeader[0].start, m_gridHeader[0].border};
    ReadShades(header, u"Pressed", m_gridHeader[1]);
    header.ReadColor(u"Separator", m_clrGridHeaderSeparator);
    // The corners computed earlier came from the general header and would not match normal shades
    // just read here.
    DeriveGridCorners();
    if (corner) {
        ReadGridCorner(*corner, u"Normal", m_gridCorner[0]);
        // Once the style describes the corner, the pressed one starts from the normal one instead
        // of the derived back. If the normal back runs from A to B and no pressed back is given,
        // ReadGridCorner makes the pressed back plain A, while a two-coloured sign carries over
        // unchanged.
        m_gridCorner[1] = m_gridCorner[0];
        ReadGridCorner(*corner, u"Pressed", m_gridCorner[1]);
    }
}

BOOL Look::ParseStyleXMLOutlook(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader outlook(text);
    outlook.Part(u"CAPTION").ReadColor(u"TextNormal", m_clrOutlookCaptionText);
    // The page button, the splitter and the bar each have a part called BACK, so each is read
    // through its own section.
    CZavuStyleReader button = outlook.Part(u"PAGEBUTTON");
    button.Skin(u"BACK", m_ctrlOutlookPageButton, u"OUTLOOK_BTN_PAGE");
    button.Colors({{u"TextNormal", m_clrOutlookPageText},
                   {u"TextHighlighted", m_clrOutlookPageTextHighlighted},
                   {u"TextPressed", m_clrOutlookPageTextPressed}});
    outlook.Part(u"SPLITTER").Skin(u"BACK", m_ctrlOutlookSplitter, u"OUTLOOK_SPLITTER");
    outlook.Part(u"BAR").Skin(u"BACK", m_ctrlOutlookBarBack, u"OUTLOOK_BAR_BACK");
    return TRUE;
}

BOOL Look::ParseStyleXMLPopup(const CString& text) {
    CZavuStyleReader(text).Colors(
        {{u"GradientFillLight", m_clrPopupGradientLight}, {u"GradientFillDark", m_clrPopupGradientDark}});
    return !text.IsEmpty();
}

BOOL Look::ParseStyleXMLSlider(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader slider(text);
    CZavuControlRenderer* thumb = m_ctrlSliderThumb;
    // The order of this list decides the slots: "THUMB_B" goes to index 0 and "THUMB_L" to index
    // 5. A new or moved key shifts the skins after it, and the array must have room for every
    // entry.
    for (const CString key : {u"THUMB_B", u"THUMB_H", u"THUMB_T", u"THUMB_R", u"THUMB_V", u"THUMB_L"}) {
        slider.Skin(key, *thumb++, u"SLIDER_" + key);
    }
    return TRUE;
}

BOOL Look::ParseStyleXMLCalculator(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader calculator(text);
    calculator.Skin(u"BUTTON", m_ctrlCalculatorBtn, u"CALC_BTN");
    // The number's colour spreads to the other two texts before their own keys are read. With
    // "TextNumber" A and "TextExtended" B but no "TextUser", the result is A for numbers and B for
    // both others; with "TextNumber" alone all three are A.
    if (calculator.ReadColor(u"TextNumber", m_clrCalculatorText)) {
        m_clrCalculatorTextExtended = m_clrCalculatorTextUser = m_clrCalculatorText;
    }
    ReadPair(calculator, u"TextExtended", m_clrCalculatorTextExtended, u"TextUser", m_clrCalculatorTextUser);
    return TRUE;
}
