// The ribbon's section of a style document.

#include "uilib/themes/looks/2007/StyleReader.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Fills.h"

namespace {

using Look = CZavuVisualManager2007;
using Context = CZavuStyleItems2007::ContextCategoryStyle;

/// A standing form that is not given is the lying one, turned.
void ReadProgressPart(CZavuStyleReader& reader, const CString& key, CZavuControlRenderer (&skins)[2]) {
    // Slot 0 holds the lying form and slot 1 the standing one. The key BACK is looked up as BACK
    // and BACK_V, with the resources RB_PROGRESS_BACK and RB_PROGRESS_BACK_V.
    reader.Skin(key, skins[0], u"RB_PROGRESS_" + key);
    if (!reader.Skin(key + u"_V", skins[1], u"RB_PROGRESS_" + key + u"_V")) {
        // The copy comes first so that only slot 1 is turned; rotating slot 0 would spoil the
        // lying form.
        skins[0].CopyTo(skins[1]);
        skins[1].Rotate(FALSE);
    }
}

}  // namespace

// Reads the parts in an order that counts: ReadRibbonContext starts from the tab texts that
// ReadRibbonCategory stores and from the panel texts that ReadRibbonPanel copies, so both must
// have run before it. Returns FALSE for an empty text, with no member touched, and otherwise TRUE,
// whichever keys the text holds.
BOOL Look::ParseStyleXMLRibbon(const CString& text) {
    if (text.IsEmpty()) {
        return FALSE;
    }
    CZavuStyleReader ribbon(text);
    ReadRibbonCategory(ribbon.Part(u"CATEGORY"));
    ReadRibbonPanel(ribbon.Part(u"PANEL"));
    ReadRibbonContext(ribbon.Part(u"CONTEXT"));
    ribbon.Skin(u"MAIN_BUTTON", m_ctrlRibbonBtnMain, u"RB_BTN_MAIN");

    CZavuStyleReader main = ribbon.Part(u"MAIN");
    main.ReadColor(u"Bkgnd", m_clrRibbonMainPanelBkgnd);
    main.Skin(u"BACK", m_ctrlRibbonMainPanel, u"RB_PNL_MAIN");
    main.Skin(u"BORDER", m_ctrlRibbonMainPanelBorder, u"RB_PNL_MAIN_BRD");
    main.Skin(u"BUTTON", m_ctrlRibbonBtnMainPanel, u"RB_BTN_PNL_MAIN");
    ribbon.Part(u"CAPTION").Skin(u"QA", m_ctrlRibbonCaptionQA, u"RB_CAPTION_QA");
    ReadRibbonStatusBar(ribbon.Part(u"STATUS"));

    CZavuStyleReader borders = ribbon.Part(u"BORDERS");
    borders.Skin(u"QAT", m_ctrlRibbonBorderQAT, u"RB_BRD_QAT");
    borders.Skin(u"FLOATY", m_ctrlRibbonBorderFloaty, u"RB_BRD_FLOATY");
    borders.Skin(u"PANEL", m_ctrlRibbonBorderPanel, u"RB_BRD_PNL");
    // Key tips are read only if their section exists. ReadKeyTip also works out fallback colours,
    // so without the section none of its members is changed here.
    if (auto keyTip = ribbon.Section(u"KEYTIP")) {
        ReadKeyTip(*keyTip);
    }
    ribbon.Part(u"HYPERLINK")
        .Colors({{u"Inactive", m_clrRibbonHyperlinkInactive},
                 {u"Active", m_clrRibbonHyperlinkActive},
                 {u"StatusbarInactive", m_clrRibbonStatusbarHyperlinkInactive},
                 {u"StatusbarActive", m_clrRibbonStatusbarHyperlinkActive}});
    return TRUE;
}

void Look::ReadRibbonCategory(CZavuStyleReader category) {
    category.Skin(u"BACK", m_ctrlRibbonCategoryBack, u"RB_CAT_BACK");
    CZavuStyleReader tab = category.Part(u"TAB");
    tab.Skin(u"BUTTON", m_ctrlRibbonCategoryTab, u"RB_CAT_TAB");
    tab.Texts(m_textRibbonCategory);
    category.Skin(u"TAB_SEPARATOR", m_ctrlRibbonCategoryTabSep, u"RB_CAT_TAB_SEP");
    category.Skin(u"BUTTON_PAGE_L", m_ctrlRibbonCategoryBtnPage[0], u"RB_BTN_PAGE_L");
    category.Skin(u"BUTTON_PAGE_R", m_ctrlRibbonCategoryBtnPage[1], u"RB_BTN_PAGE_R");
}

void Look::ReadRibbonPanelBack(CZavuStyleReader back) {
    back.Skin(u"TOP", m_ctrlRibbonPanelBack_T, u"RB_PNL_BACK_T");
    back.Skin(u"BOTTOM", m_ctrlRibbonPanelBack_B, u"RB_PNL_BACK_B");
}

void Look::ReadRibbonPanel(CZavuStyleReader panel) {
    ReadRibbonPanelBack(panel.Part(u"BACK"));
    CZavuStyleReader caption = panel.Part(u"CAPTION");
    caption.Skin(u"LAUNCH_BTN", m_ctrlRibbonBtnLaunch, u"RB_BTN_LAUNCH");
    caption.Strip(u"LAUNCH_ICON", m_imgRibbonBtnLaunchIcon, u"RB_BTN_LAUNCH_ICON");
    caption.Texts(m_textRibbonPanelCaption);
    panel.Strip(u"SEPARATOR", m_imgRibbonPanelSeparator, u"RB_PNL_SEPARATOR");
    panel.Skin(u"QAT", m_ctrlRibbonPanelQAT, u"RB_PNL_QAT");
    ReadRibbonButtons(panel.Part(u"BUTTONS"));

    CZavuStyleReader edit = panel.Part(u"EDIT");
    edit.Part(u"BUTTON").DropButton(m_ribbonComboBtn);
    edit.Field(m_ribbonEdit);
    edit.Colors({{u"Normal", m_clrRibbonEdit},
                 {u"Highlighted", m_clrRibbonEditHighlighted},
                 {u"Disabled", m_clrRibbonEditDisabled},
                 {u"Pressed", m_clrRibbonEditPressed}});
    panel.Texts(m_textRibbonPanel);
    // The context panels begin with the plain panels' texts. This must stay behind both Texts
    // calls, to copy what they read, and ahead of ReadRibbonContext, whose own texts it would
    // otherwise overwrite.
    m_textRibbonContextPanel = m_textRibbonPanel;
    m_textRibbonContextPanelCaption = m_textRibbonPanelCaption;
}

void Look::ReadRibbonButtons(CZavuStyleReader buttons) {
    // Each entry pairs the tail of a key with the member it fills. The pairs hold references, so
    // the loop loads straight into the members. Of the split skins, _C goes to index 0, for the
    // command part, and _M to index 1, for the menu part, as GetGroupSkins and OnFillRibbonButton
    // expect.
    const std::pair<const char16_t*, CZavuControlRenderer&> skins[] = {
        {u"GROUP_F", m_ctrlRibbonBtnGroup_F},
        {u"GROUP_M", m_ctrlRibbonBtnGroup_M},
        {u"GROUP_L", m_ctrlRibbonBtnGroup_L},
        {u"GROUP_S", m_ctrlRibbonBtnGroup_S},
        {u"GROUPMENU_F_C", m_ctrlRibbonBtnGroupMenu_F[0]},
        {u"GROUPMENU_F_M", m_ctrlRibbonBtnGroupMenu_F[1]},
        {u"GROUPMENU_M_C", m_ctrlRibbonBtnGroupMenu_M[0]},
        {u"GROUPMENU_M_M", m_ctrlRibbonBtnGroupMenu_M[1]},
        {u"GROUPMENU_L_C", m_ctrlRibbonBtnGroupMenu_L[0]},
        {u"GROUPMENU_L_M", m_ctrlRibbonBtnGroupMenu_L[1]},
        {u"MENU_H_C", m_ctrlRibbonBtnMenu_H[0]},
        {u"MENU_H_M", m_ctrlRibbonBtnMenu_H[1]},
        {u"MENU_V_C", m_ctrlRibbonBtnMenu_V[0]},
        {u"MENU_V_M", m_ctrlRibbonBtnMenu_V[1]},
        {u"NORMAL_S", m_ctrlRibbonBtnNormal[0]},
        {u"NORMAL_B", m_ctrlRibbonBtnNormal[1]},
        {u"CHECK", m_ctrlRibbonBtnCheck},
        {u"RADIO", m_ctrlRibbonBtnRadio},
        {u"PUSH", m_ctrlRibbonBtnPush},
    };
    for (const auto& [key, skin] : skins) {
        CString name(key);
        // Resource names shorten GROUP where keys spell it out: GROUPMENU_F_C has the key
        // BUTTON_GROUPMENU_F_C and the resource RB_BTN_GRPMENU_F_C, while MENU_H_C has nothing to
        // replace and gives RB_BTN_MENU_H_C.
        name.Replace(u"GROUP", u"GRP");
        buttons.Skin(u"BUTTON_" + CString(key), skin, u"RB_BTN_" + name);
    }
    buttons.Skin(u"BUTTON_GROUP", m_ctrlRibbonBtnGroup, u"RB_BTN_GRP");
    buttons.Skin(u"BUTTON_DEFAULT", m_ctrlRibbonBtnDefault, u"RB_BTN_DEF");
    buttons.Skin(u"BUTTON_DEFAULT_ICON", m_ctrlRibbonBtnDefaultIcon, u"RB_BTN_DEF_ICON");
    buttons.Strip(u"BUTTON_DEFAULT_IMAGE", m_imgRibbonBtnDefaultImage, u"RB_BTN_DEF_IMAGE");
    // The icon skin is a substitute, read only when the full skin did not load.
    // OnDrawRibbonDefaultPanelButton tests the two in the same order.
    if (!buttons.Skin(u"BUTTON_DEFAULT_QAT", m_ctrlRibbonBtnDefaultQAT, u"RB_BTN_DEF_QAT")) {
        buttons.Skin(u"BUTTON_DEFAULT_QAT_ICON", m_ctrlRibbonBtnDefaultQATIcon, u"RB_BTN_DEF_QAT_ICON");
    }
    // OnDrawRibbonGalleryButton picks from this array by index: 0 for scrolling up, 2 for the
    // button that shows more, 1 for the rest. The order must not change.
    buttons.Skin(u"BUTTON_PNL_T", m_ctrlRibbonBtnPalette[0], u"RB_BTN_PALETTE_T");
    buttons.Skin(u"BUTTON_PNL_M", m_ctrlRibbonBtnPalette[1], u"RB_BTN_PALETTE_M");
    buttons.Skin(u"BUTTON_PNL_B", m_ctrlRibbonBtnPalette[2], u"RB_BTN_PALETTE_B");
    buttons.Texts(m_textRibbonBtn);
}

void Look::ReadRibbonContext(CZavuStyleReader context) {
    ReadRibbonContextCategory(context.Part(u"CATEGORY"));
    CZavuStyleReader panel = context.Part(u"PANEL");
    CZavuStyleReader back = panel.Part(u"BACK");
    back.Skin(u"TOP", m_ctrlRibbonContextPanelBack_T, u"RB_CTX_PNL_BACK_T");
    back.Skin(u"BOTTOM", m_ctrlRibbonContextPanelBack_B, u"RB_CTX_PNL_BACK_B");
    panel.Part(u"CAPTION").Texts(m_textRibbonContextPanelCaption);
    panel.Texts(m_textRibbonContextPanel);
    context.Skin(u"SEPARATOR", m_ctrlRibbonContextSeparator, u"RB_CTX_SEPARATOR");
}

void Look::ReadRibbonContextCategory(CZavuStyleReader category) {
    CZavuStyleReader tab = category.Part(u"TAB");
    // The member pointer tells ContextSkins which renderer of the context styles to fill; the four
    // calls differ only in that, the key and the resource stem.
    tab.ContextSkins(u"BUTTON", m_ctxtCategory, &Context::ctrlTab, u"CAT_TAB");
    // A copy, so that m_textRibbonCategory keeps the plain tabs' colours while the context's are
    // read over it.
    TabTextColors text = m_textRibbonCategory;
    tab.Texts(text);
    CZavuStyleReader caption = category.Part(u"CAPTION");
    caption.ContextSkins(u"BACK", m_ctxtCategory, &Context::ctrlCaption, u"CAT_CAPTION");
    const COLORREF captionText = caption.Color(u"TextNormal", m_textRibbonCategory.normal);
    category.ContextSkins(u"BUTTON_DEFAULT", m_ctxtCategory, &Context::ctrlBtnDefault, u"BTN_DEF");
    category.ContextSkins(u"BACK", m_ctxtCategory, &Context::ctrlBack, u"CAT_BACK");
    // Tab and caption texts are read once and shared by the styles of all context colours.
    for (Context& style : m_ctxtCategory) {
        style.textTab = text;
        style.clrCaptionText = captionText;
    }
}

void Look::ReadRibbonStatusBar(CZavuStyleReader statusBar) {
    statusBar.Skin(u"PANE_BUTTON", m_ctrlRibbonBtnStatusPane, u"RB_BTN_STATUS_PANE");
    CZavuStyleReader slider = statusBar.Part(u"SLIDER");
    // Walks through the thumb array in step with the key list, so the order of the keys fixes the
    // index: THUMB fills element 0, THUMB_H element 1 and THUMB_L element 5. The array needs room
    // for each key listed.
    CZavuControlRenderer* thumb = m_ctrlRibbonSliderThumb;
    for (const CString key : {u"THUMB", u"THUMB_H", u"THUMB_T", u"THUMB_R", u"THUMB_V", u"THUMB_L"}) {
        slider.Skin(key, *thumb++, u"RB_SLIDER_" + key);
    }
    slider.Skin(u"PLUS", m_ctrlRibbonSliderBtnPlus, u"RB_SLIDER_BTN_PLUS");
    slider.Skin(u"MINUS", m_ctrlRibbonSliderBtnMinus, u"RB_SLIDER_BTN_MINUS");

    CZavuStyleReader progress = statusBar.Part(u"PROGRESS");
    ReadProgressPart(progress, u"BACK", m_ctrlRibbonProgressBack);
    ReadProgressPart(progress, u"NORMAL", m_ctrlRibbonProgressNormal);
    ReadProgressPart(progress, u"NORMAL_EXT", m_ctrlRibbonProgressNormalExt);
    ReadProgressPart(progress, u"INFINITY", m_ctrlRibbonProgressInfinity);
}

// Settles the key tip's colours in steps. CLR_NONE marks a text colour that neither the style nor
// the tooltip parameters give, and it has to survive until pale is worked out.
void Look::ReadKeyTip(CZavuStyleReader& keyTip) {
    keyTip.Skin(u"BACK", m_ctrlRibbonKeyTip, u"RB_KEYTIP_BACK");
    const COLORREF ofToolTips = m_bToolTipParams ? m_paramsToolTip.textColor : CLR_NONE;
    m_clrRibbonKeyTipText = keyTip.Color(u"TextNormal", ofToolTips);
    const COLORREF pale = m_clrRibbonKeyTipText == CLR_NONE
                              ? GlobalData().clrGrayedText
                              : CZavuDrawManager::MixColors(m_clrRibbonKeyTipText, GlobalData().clrWindow, 50);
    // Only now may the system's tooltip text colour stand in. Done before pale, it would hide that
    // no colour was given, and pale would be a mix instead of the grey.
    m_clrRibbonKeyTipText = ColorOr(m_clrRibbonKeyTipText, ::GetSysColor(COLOR_INFOTEXT));
    m_clrRibbonKeyTipTextDisabled = keyTip.Color(u"TextDisabled", pale);
}
