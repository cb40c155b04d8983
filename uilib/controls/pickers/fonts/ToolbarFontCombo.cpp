#include "uilib/controls/pickers/fonts/ToolbarFontCombo.h"

#include <algorithm>
#include <set>
#include <string>

#include "platform/base/objects/Archive.h"
#include "uilib/controls/pickers/fonts/FontComboBox.h"

IMPLEMENT_SERIAL(CZavuToolbarFontCombo, CZavuToolbarComboBoxButton, 1)
IMPLEMENT_SERIAL(CZavuToolbarFontSizeCombo, CZavuToolbarComboBoxButton, 1)

namespace {

std::unique_ptr<CComboBox> MakeFontBox(DWORD style, const CRect& place, CWnd* parent, UINT id) {
    auto box = std::make_unique<CZavuFontComboBox>();
    return box->Create(style, place, parent, id) ? std::move(box) : nullptr;
}

/// The shared fonts of this name.
auto FontsNamed(const CString& name) {
    return std::ranges::equal_range(
        CZavuToolbarFontCombo::SharedFonts, name, [](const CString& one, const CString& other) { return one < other; },
        [](const auto& font) -> const CString& { return font->m_strName; });
}

using FontNames = std::set<std::u16string>;

/// The shared list has each family with one character set only; the system knows which else it has.
FontNames FamiliesWith(BYTE charSet) {
    const auto add = [](const LOGFONT* font, const TEXTMETRIC*, DWORD, LPARAM names) {
        reinterpret_cast<FontNames*>(names)->emplace(font->lfFaceName);
        return 1;
    };
    LOGFONT wanted{};
    wanted.lfCharSet = charSet;
    FontNames names;
    ::EnumFontFamiliesEx(CWindowDC(nullptr).m_hDC, &wanted, add, reinterpret_cast<LPARAM>(&names), 0);
    return names;
}

}  // namespace

CZavuToolbarFontCombo::CZavuToolbarFontCombo(UINT command, int image, int fontTypes, BYTE charSet, DWORD style,
                                             int width, BYTE pitchAndFamily)
    : CZavuToolbarComboBoxButton(command, image, style, width),
      m_nFontTypes(fontTypes),
      m_nCharSet(charSet),
      m_nPitchAndFamily(pitchAndFamily) {
    ++InstanceCount;
    FillFontList();
}

CZavuToolbarFontCombo::~CZavuToolbarFontCombo() {
    // The box draws from the shared list.
    pParentWnd = nullptr;
    DestroyWindows();
    if (--InstanceCount == 0) {
        SharedFonts.clear();
    }
}

// ---- the shared list ----

void CZavuToolbarFontCombo::RebuildFonts() {
    const auto add = [](const LOGFONT* font, const TEXTMETRIC*, DWORD type, LPARAM button) {
        const auto* const listed = reinterpret_cast<const ENUMLOGFONTEX*>(font);
        reinterpret_cast<CZavuToolbarFontCombo*>(button)->AddFont(listed, static_cast<int>(type), listed->elfScript);
        return 1;
    };
    // Printers here have the screen's fonts.
    LOGFONT all{};
    all.lfCharSet = DEFAULT_CHARSET;
    ::EnumFontFamiliesEx(CWindowDC(nullptr).m_hDC, &all, add, reinterpret_cast<LPARAM>(this), 0);
}

BOOL CZavuToolbarFontCombo::AddFont(const ENUMLOGFONTEX* font, int type, LPCTSTR script) {
    const LOGFONT& face = font->elfLogFont;
    const bool isVertical = face.lfFaceName[0] == u'@' && ::GetSystemMetrics(SM_DBCSENABLED);
    const auto known = FontsNamed(face.lfFaceName);
    if (face.lfCharSet == MAC_CHARSET || isVertical || !known.empty()) {
        return FALSE;
    }
    SharedFonts.insert(known.begin(), std::make_unique<CZavuFontDesc>(face, script, type));
    return TRUE;
}

int CZavuToolbarFontCombo::CountFonts(LPCTSTR name) {
    return static_cast<int>(FontsNamed(name).size());
}

// ---- its items ----

bool CZavuToolbarFontCombo::IsWanted(const CZavuFontDesc& font) const {
    return (font.m_nType & m_nFontTypes) && (m_nPitchAndFamily == 0 || (m_nPitchAndFamily & font.m_nPitchAndFamily));
}

void CZavuToolbarFontCombo::FillFontList() {
    if (SharedFonts.empty()) {
        RebuildFonts();
    }
    RemoveAllItems();
    const bool takesAnySet = m_nCharSet == DEFAULT_CHARSET;
    const FontNames withSet = takesAnySet ? FontNames() : FamiliesWith(m_nCharSet);
    for (const auto& font : SharedFonts) {
        if (IsWanted(*font) && (takesAnySet || withSet.contains(font->m_strName.GetString()))) {
            AddItem(CountFonts(font->m_strName) > 1 ? font->GetFullName() : font->m_strName,
                    reinterpret_cast<DWORD_PTR>(font.get()));
        }
    }
}

std::unique_ptr<CComboBox> CZavuToolbarFontCombo::CreateCombo(CWnd* parent, const CRect& place) {
    return MakeFontBox(m_dwComboStyle | CBS_OWNERDRAWFIXED | CBS_HASSTRINGS, place, parent, nCommandId);
}

std::unique_ptr<CComboBox> CZavuToolbarFontSizeCombo::CreateCombo(CWnd* parent, const CRect& place) {
    return MakeFontBox(m_dwComboStyle, place, parent, nCommandId);
}

// ---- copies and saved state ----

void CZavuToolbarFontCombo::CopyFrom(const CZavuToolbarButton& source) {
    CZavuToolbarComboBoxButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuToolbarFontCombo*>(&source)) {
        m_nFontTypes = other->m_nFontTypes;
        m_nCharSet = other->m_nCharSet;
        m_nPitchAndFamily = other->m_nPitchAndFamily;
    }
}

void CZavuToolbarFontCombo::Serialize(CArchive& archive) {
    CZavuToolbarButton::Serialize(archive);
    if (archive.IsStoring()) {
        archive << m_nWidth << m_dwComboStyle << GetCurSel() << m_strEdit << m_nDropHeight << m_nFontTypes
                << m_nCharSet;
        return;
    }
    int index = -1;
    CString name;
    LoadWidth(archive);
    LoadStyle(archive, index, name);
    archive >> m_nFontTypes >> m_nCharSet;
    FillFontList();
    // Fonts may have come and gone since: the name says more than the number.
    SelectItem(index < 0 ? -1 : FindItem(name));
    SetText(name);
}
