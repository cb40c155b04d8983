/*
 * Looks up strings, dialogs, menus, shortcuts and pictures built into the test program and its
 * sample library, and compares them with literal values. It then runs the resource compiler on
 * faulty scripts and checks its messages. Two helpers fetch the raw bytes of a resource and view
 * them as 16-bit words. The module in charge of lookups outlasts a single test, so the test that
 * changes it must set it back.
 */
#include "platform/base/resources/Resource.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/base/resources/DialogTemplate.h"
#include "platform/base/resources/IconFile.h"
#include "platform/base/resources/MenuTemplate.h"
#include "platform/base/text/HostText.h"
#include "platform/windows/input/Accelerator.h"
#include "platform/windows/input/VirtualKeys.h"
#include "platform/windows/menus/Menu.h"
#include "platform/windows/tree/Styles.h"
#include "tests/platform/base/res/resource.h"
#include "tests/support/Command.h"

namespace {

std::span<const std::byte> Data(int id, LPCWSTR kind) {
    return FindResourceData(nullptr, MAKEINTRESOURCE(id), kind);
}

// Copies the words, so the result does not depend on the resource. The division drops an odd last
// byte.
std::vector<WORD> Words(std::span<const std::byte> data) {
    const auto* first = reinterpret_cast<const WORD*>(data.data());
    return {first, first + data.size() / sizeof(WORD)};
}

}  // namespace

TEST(Resource, StringsComeByNumberFromTheModuleInCharge) {
    CString text;
    EXPECT_TRUE(text.LoadString(IDS_GREETING));
    EXPECT_EQ(text, u"Grüße, \"%s\"\n");
    // Takes the format itself from the string table and then fills in the argument.
    text.Format(IDS_GREETING, u"you");
    EXPECT_EQ(text, u"Grüße, \"you\"\n");
    // The constructor must tell a number packed into a pointer from the address of a text.
    EXPECT_EQ(CString(MAKEINTRESOURCE(IDS_SPECIAL)), u"tab\tsnowman \x2603");
    EXPECT_FALSE(text.LoadString(999));
    EXPECT_EQ(text, u"Grüße, \"you\"\n") << "a missing string changes nothing";
    EXPECT_TRUE(text.LoadString(IDS_LAST));
    EXPECT_EQ(text, u"");
    WCHAR buffer[6];
    // Six units hold five characters and the closing zero, so the text is cut after "Grüße" and
    // the count leaves out the zero.
    EXPECT_EQ(LoadString(nullptr, IDS_GREETING, buffer, 6), 5);
    EXPECT_EQ(CString(buffer), u"Grüße");
    // Unlike CString::LoadString, which keeps the old text, this empties the buffer when the
    // string is missing.
    EXPECT_EQ(LoadString(nullptr, 999, buffer, 6), 0);
    EXPECT_EQ(buffer[0], 0);
}

TEST(Resource, ModulesAreSearchedInOrder) {
    const HMODULE library = GetModuleHandle(u"sample_library");
    ASSERT_NE(library, nullptr);
    // Found although the library is not in charge: the search goes on past the first module.
    EXPECT_EQ(CString(MAKEINTRESOURCE(IDS_LIBRARY)), u"only here");
    EXPECT_EQ(AfxFindStringResourceHandle(IDS_GREETING), AfxGetInstanceHandle());
    // From here the library is asked first. Its own greeting wins, while IDS_SPECIAL still comes
    // from the program.
    AfxSetResourceHandle(library);
    EXPECT_EQ(CString(MAKEINTRESOURCE(IDS_GREETING)), u"the library's");
    EXPECT_EQ(CString(MAKEINTRESOURCE(IDS_SPECIAL)), u"tab\tsnowman \x2603");
    EXPECT_EQ(AfxFindResourceHandle(MAKEINTRESOURCE(IDD_SAMPLE), RT_DIALOG), AfxGetInstanceHandle());
    EXPECT_EQ(AfxFindResourceHandle(MAKEINTRESOURCE(5000), RT_DIALOG), library);
    // Null puts the program back in charge, which later tests rely on when they look up strings.
    AfxSetResourceHandle(nullptr);
    EXPECT_EQ(AfxGetResourceHandle(), AfxGetInstanceHandle());
}

TEST(Resource, OneNumberServesEveryKindAndNamesHaveNoCase) {
    const HMODULE program = GetModuleHandle(nullptr);
    // Lies above the range of numbers that MAKEINTRESOURCE packs into pointers, so the two cannot
    // be confused.
    EXPECT_GT(reinterpret_cast<UINT_PTR>(program), 0xFFFFu);
    const HRSRC named = FindResource(program, u"STYLE_blue", u"style_xml");
    ASSERT_NE(named, nullptr);
    const auto* text = static_cast<const char*>(LockResource(LoadResource(program, named)));
    // The length comes from SizeofResource because resource data need not end in a zero.
    EXPECT_EQ(std::string(text, SizeofResource(program, named)).substr(0, 12), "#pragma once");
    EXPECT_EQ(Words(Data(IDD_SAMPLE, RT_RCDATA)), (std::vector<WORD>{1, 0x1234, 'a', 'b', 0xFFFF}));
    // The same number as the raw data above, told apart by kind. The words are version 1, buttons
    // of 16 by 15, then 3 entries, where 0 is a separator.
    EXPECT_EQ(Words(Data(IDD_SAMPLE, RT_TOOLBAR)), (std::vector<WORD>{1, 16, 15, 3, ID_FILE_OPEN, 0, 8}));

    // The name exists, but under another kind, and both must match.
    EXPECT_EQ(FindResource(program, u"STYLE_BLUE", RT_BITMAP), nullptr);
    EXPECT_EQ(FindResource(program, MAKEINTRESOURCE(5000), RT_DIALOG), nullptr);
    // Null passes through loading and locking, so a failed search can be chained without a check
    // at each step.
    EXPECT_EQ(LockResource(LoadResource(program, nullptr)), nullptr);
    EXPECT_EQ(SizeofResource(program, nullptr), 0u);
    EXPECT_EQ(GetModuleHandle(u"no such module"), nullptr);
}

TEST(Resource, DialogsKeepControlsStylesAndOrder) {
    const std::optional<DialogTemplate> dialog = LoadDialogTemplate(nullptr, MAKEINTRESOURCE(IDD_SAMPLE));
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->title, u"Sample");
    EXPECT_EQ(dialog->style, WS_POPUP | WS_SYSMENU | WS_CAPTION | 0x40);
    EXPECT_EQ(dialog->extendedStyle, WS_EX_CONTEXTHELP);
    EXPECT_EQ(dialog->width, 228);
    EXPECT_EQ(dialog->height, 195);
    EXPECT_EQ(dialog->fontName, u"Sans");
    EXPECT_EQ(dialog->fontPointSize, 8);
    EXPECT_EQ(dialog->fontWeight, 700);
    EXPECT_TRUE(dialog->fontItalic);
    constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;
    // Rows stand in the order the controls must keep. ~0u is the number -1 widened to all 32 bits,
    // not 0xFFFF. The progress bar is the one row without WS_VISIBLE, so visibility must not be
    // added to every control.
    const struct {
        LPCWSTR className, text;
        DWORD id, style;
    } expected[] = {
        {u"Static", u"&Name:", ~0u, kChild},
        {u"Edit", u"", IDC_NAME, kChild | WS_BORDER | WS_TABSTOP | 0x80},
        {u"ComboBox", u"", 1002, kChild | WS_VSCROLL | WS_TABSTOP | 0x3},
        {u"ComboBox", u"", 1003, kChild | WS_TABSTOP | 0x1},
        {u"Button", u"Kind", 1004, kChild | 0x7},
        {u"Button", u"One", 1005, kChild | WS_GROUP | 0x9},
        {u"msctls_progress32", u"", 1006, WS_CHILD | WS_BORDER},
        {u"Button", u"Check", 1007, kChild | 0x3},
        {u"Static", u"", ~0u, kChild | 0x3},
        {u"Button", u"OK", 1, kChild | WS_TABSTOP | 0x1},
    };
    // Stops the test on a wrong count, since the loop and the checks below index the controls
    // directly.
    ASSERT_EQ(dialog->controls.size(), std::size(expected));
    for (std::size_t i = 0; i < std::size(expected); ++i) {
        const DialogControl& control = dialog->controls[i];
        EXPECT_EQ(control.className, expected[i].className) << i;
        EXPECT_EQ(control.text.text, expected[i].text) << i;
        EXPECT_EQ(control.id, expected[i].id) << i;
        EXPECT_EQ(control.style, expected[i].style) << i;
    }
    EXPECT_EQ(dialog->controls[1].extendedStyle, WS_EX_CLIENTEDGE);
    EXPECT_EQ(dialog->controls[1].x, 50);
    // This control names its content by number. Its text is therefore empty in the table above,
    // and Get returns the packed number instead.
    EXPECT_EQ(dialog->controls[8].text.Get(), MAKEINTRESOURCE(7));
    EXPECT_FALSE(LoadDialogTemplate(nullptr, MAKEINTRESOURCE(1)));
}

TEST(Resource, MenusAndShortcuts) {
    const std::optional<MenuTemplate> menu = LoadMenuTemplate(nullptr, MAKEINTRESOURCE(IDD_SAMPLE));
    // Checks the whole shape at once, as the lines below index into it without further tests.
    ASSERT_TRUE(menu && menu->items.size() == 1 && menu->items[0].items.size() == 4);
    const std::vector<MenuItemTemplate>& file = menu->items[0].items;
    EXPECT_EQ(file[0].text, u"&Open...\tCtrl+O");
    EXPECT_EQ(file[0].id, ID_FILE_OPEN);
    EXPECT_EQ(file[1].flags, MF_SEPARATOR);
    EXPECT_EQ(file[2].flags, MF_GRAYED | MF_CHECKED);
    // A submenu carries MF_POPUP, and its entries hang below it in items.
    EXPECT_EQ(file[3].flags, MF_POPUP | MF_DISABLED);
    EXPECT_EQ(file[3].items.at(0).id, ID_VIEW_FIRST);
    const std::optional<MenuTemplate> extended = LoadMenuTemplate(nullptr, MAKEINTRESOURCE(102));
    ASSERT_TRUE(extended && extended->items.size() == 2);
    // The extended menu keeps its flags in the MFT_ and MFS_ families instead of being turned into
    // MF_ ones.
    EXPECT_EQ(extended->items[0].flags, MFT_RADIOCHECK | MFS_CHECKED);
    EXPECT_EQ(extended->items[1].flags, MFS_DEFAULT);

    const std::span<const std::byte> data = Data(IDD_SAMPLE, RT_ACCELERATOR);
    // The data is nothing but three ACCEL records without a header, so it can be read in place.
    ASSERT_EQ(data.size(), 3 * sizeof(ACCEL));
    const auto* keys = reinterpret_cast<const ACCEL*>(data.data());
    EXPECT_TRUE(keys[0].fVirt == (FVIRTKEY | FCONTROL) && keys[0].key == 'O' && keys[0].cmd == ID_FILE_OPEN);
    EXPECT_TRUE(keys[1].fVirt == (FVIRTKEY | FSHIFT | FNOINVERT) && keys[1].key == VK_F1 && keys[1].cmd == 7);
    // Without FVIRTKEY the key is a character code and not a virtual key.
    EXPECT_TRUE(keys[2].fVirt == 0 && keys[2].key == 3 && keys[2].cmd == 8);
}

TEST(Resource, PicturesAreDrawnInTheAskedSizes) {
    // The smallest picture at least as wide as asked is taken, and the widest if none is: 25 gives
    // 30, 73 gives 84, but 200 gives 96.
    for (const auto& [wanted, found] : {std::pair{24, 24}, {25, 30}, {36, 36}, {73, 84}, {200, 96}}) {
        EXPECT_EQ(FindIconPicture(Data(200, RT_BITMAP), wanted).value().width, found) << "once for each resolution";
    }
    EXPECT_EQ(GetPngSize(Data(201, RT_BITMAP)).value().width, 48);
    const std::span<const std::byte> icon = Data(7, RT_ICON);
    for (const auto& [wanted, found] : {std::pair{10, 16}, {16, 16}, {17, 32}, {100, 32}}) {
        EXPECT_EQ(FindIconPicture(icon, wanted).value().width, found);
    }
    const IconPicture cursor = FindIconPicture(Data(8, RT_CURSOR), 32).value();
    EXPECT_EQ(cursor.hotspotX, 3);
    EXPECT_EQ(cursor.hotspotY, 4);
    // A single picture is not a set of icon sizes, so there is nothing to choose from.
    EXPECT_FALSE(FindIconPicture(Data(201, RT_BITMAP), 16));
    for (std::size_t size = 0; size < icon.size(); size += 7) {
        FindIconPicture(icon.first(size), 16);  // cut data: nothing is read behind its end
    }
}

TEST(ResourceCompiler, NamesFileAndLineOfWhatIsWrong) {
    const struct {
        const char* script;
        const char* message;
    } cases[] = {
        {"\n\n100 DIALOG 0, 0, 10\nBEGIN END", ":4: error: expected \",\""},
        {"IDD_FORGOTTEN DIALOG 0, 0, 1, 1 BEGIN END", ":1: error: \"IDD_FORGOTTEN\" is not defined"},
        {"1 MENU\nBEGIN\nMENUITEM \"x\"\nEND", ":4: error: expected \",\""},
        {"1 DIALOG 0, 0, 1, 1\nBEGIN\nBUTON \"x\"\nEND", ":3: error: expected \"CONTROL\" instead of \"BUTON\""},
        {"STRINGTABLE BEGIN 1 \"a\"\n1 \"b\" END", ":2: error: there is one of this kind and name already"},
        {"1 BITMAP \"missing.png\"", ":1: error: cannot read"},
        {"1 BITMAP \"bad.rc\"", "is no picture"},
        {"#include \"missing.h\"", ":1: error: cannot find missing.h"},
        {"STRINGTABLE BEGIN 1 \"open\n END", ":1: error: the text has no closing quote"},
        {"#ifdef A\n", "error: #endif is missing"},
        {"#define A B\n#define B A\nA DIALOG", ":3: error: \"A\" is defined by itself"},
        {"STRINGTABLE BEGIN 1 \"a\"", "instead of the end of the script"},
        {"70000 RCDATA BEGIN END", "from 1 to 65535"},
    };
    // The process number keeps runs at the same time out of each other's folder.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("resources" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    for (const auto& [script, message] : cases) {
        // The temporary stream closes at the end of this statement, so the script is complete
        // before the compiler starts.
        std::ofstream(folder / "bad.rc") << script;
        const std::string output = support::OutputOf(
            {RESCOMPILER, "--include", SOURCE_ROOT, "--module", "test", "--output", folder / "out", folder / "bad.rc"});
        EXPECT_TRUE(output.ends_with("[failed]")) << script;
        EXPECT_NE(output.find(message), std::string::npos) << script << "\n" << output;
        // A failed run must not leave a source file behind that a build could pick up.
        EXPECT_FALSE(std::filesystem::exists(folder / "out.cpp"));
    }
    std::filesystem::remove_all(folder);
}
