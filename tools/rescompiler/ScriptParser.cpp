/*
 * Reads the preprocessed tokens statement by statement and adds a resource for each, or for each
 * string of a table. A statement has a name, a kind and a body, and the word used for the kind
 * decides how the body is read. The methods share one cursor and leave it behind what they took,
 * so they have to be called in the order in which the script is written. Pictures and other files
 * are found from the script that names them, and remembered for the build.
 */
#include "tools/rescompiler/ScriptParser.h"

#include <algorithm>
#include <cstring>

#include "platform/base/resources/ClipFile.h"
#include "platform/base/resources/IconFile.h"
#include "platform/base/resources/RecordStream.h"
#include "platform/base/text/HostText.h"
#include "platform/windows/input/Accelerator.h"
#include "platform/windows/input/VirtualKeys.h"
#include "tools/rescompiler/DialogParser.h"
#include "tools/rescompiler/MenuParser.h"
#include "tools/rescompiler/Pictures.h"

namespace {

struct Kind {
    const char* word;
    std::uint16_t number;
};
constexpr std::uint16_t kStrings = 6;
// Words with the same number differ only in how their body is read. STRINGTABLE is not here,
// because it has no name before it and Run handles it first.
constexpr Kind kKinds[] = {
    {"CURSOR", 1},   {"BITMAP", 2},       {"ICON", 3},    {"MENU", 4},      {"MENUEX", 4},    {"DIALOG", 5},
    {"DIALOGEX", 5}, {"ACCELERATORS", 9}, {"RCDATA", 10}, {"DLGINIT", 240}, {"TOOLBAR", 241},
};

// With keys in one case, "Main" and "MAIN" are the same resource, and ResourceSet::Add reports the
// second.
std::u16string UpperCase(const std::u16string& text) {
    return std::u16string(CString(text).MakeUpper().View());
}

// Copies the value's bytes as they lie in memory, so it suits only plain types without pointers.
template <class Value>
void Append(std::vector<std::byte>& bytes, const Value& value) {
    bytes.resize(bytes.size() + sizeof value);
    std::memcpy(bytes.data() + bytes.size() - sizeof value, &value, sizeof value);
}

template <class Template>
std::vector<std::byte> ToBytes(const Template& value) {
    RecordWriter writer;
    writer(value);
    return writer.Bytes();
}

// Each picture's size is read from its own PNG data, so it is what was really drawn and not what
// the script asked for.
std::vector<std::byte> PackPictures(const std::vector<std::vector<std::byte>>& pictures) {
    std::vector<IconPicture> entries;
    for (const std::vector<std::byte>& png : pictures) {
        const auto size = GetPngSize(png).value();
        entries.push_back({png, size.width, size.height});
    }
    return PackIcon(entries, false);
}

}  // namespace

void ScriptParser::Run() {
    while (!cursor_.AtEnd()) {
        if (cursor_.Accept("STRINGTABLE")) {
            ParseStrings();
            continue;
        }
        // Taken before the name, so that a duplicate is reported where its statement starts.
        const Place place = cursor_.Peek().place;
        const ResourceKey name = TakeKey();
        // Kept before TakeKind moves on, since the key can't tell MENU from MENUEX: both are 4.
        const std::string word = cursor_.Peek().spelling;
        const ResourceKey kind = TakeKind();
        resources_.Add(kind, name, ParseData(word), place);
    }
}

// Each string is a resource of its own, with its id as the name. Its data is the bare text; the
// zero behind it comes from packing.
void ScriptParser::ParseStrings() {
    cursor_.Expect("BEGIN");
    while (!cursor_.Accept("END")) {
        const Place place = cursor_.Peek().place;
        const ResourceKey id{static_cast<std::uint16_t>(cursor_.TakeNumber()), {}};
        cursor_.Accept(",");
        std::vector<std::byte> data;
        for (const char16_t unit : cursor_.TakeText()) {
            Append(data, unit);
        }
        resources_.Add({kStrings, {}}, id, std::move(data), place);
    }
}

// 0 is refused as a number because keys with a text carry it. A name without quotes that no macro
// replaced ends in TakeNumber's error.
ResourceKey ScriptParser::TakeKey() {
    if (cursor_.Peek().kind == Token::Kind::Text) {
        return {0, UpperCase(cursor_.TakeText())};
    }
    const std::int64_t number = cursor_.TakeNumber();
    if (number <= 0 || number > 0xFFFF) {
        cursor_.Fail("numbers of resources go from 1 to 65535");
    }
    return {static_cast<std::uint16_t>(number), {}};
}

ResourceKey ScriptParser::TakeKind() {
    // Accept takes the token when it matches, and the search stops there, so no more than one word
    // is taken.
    const auto known = std::ranges::find_if(kKinds, [&](const Kind& kind) { return cursor_.Accept(kind.word); });
    if (known != std::end(kKinds)) {
        return {known->number, {}};
    }
    if (cursor_.Accept("CLIP")) {
        return {0, RT_CLIP};
    }
    return cursor_.Accept("PNG") ? ResourceKey{0, u"PNG"} : TakeKey();
}

// Expects the cursor just behind the kind. Kinds without a form of their own, such as RCDATA or
// one in quotes, have either a BEGIN block or a file that is taken in unchanged.
ScriptParser::Bytes ScriptParser::ParseData(const std::string& word) {
    if (word == "DIALOG" || word == "DIALOGEX") {
        return ToBytes(ParseDialog(cursor_, word == "DIALOGEX"));
    }
    if (word == "MENU" || word == "MENUEX") {
        return ToBytes(ParseMenu(cursor_, word == "MENUEX"));
    }
    if (word == "ACCELERATORS") {
        return ParseAccelerators();
    }
    if (word == "TOOLBAR") {
        return ParseToolbar();
    }
    if (word == "BITMAP") {
        return ParseBitmap();
    }
    if (word == "ICON") {
        return ParseIcon();
    }
    if (word == "CURSOR") {
        return ParseCursor();
    }
    if (word == "CLIP") {
        return ParseClip();
    }
    if (cursor_.Accept("BEGIN")) {
        return ParseWords();
    }
    const Place place = cursor_.Peek().place;
    return ReadBytes(TakeFile(), place);
}

/// "^C" or "C" or VK_NAME, command, then any of VIRTKEY ASCII SHIFT CONTROL ALT NOINVERT. As an array of ACCEL.
ScriptParser::Bytes ScriptParser::ParseAccelerators() {
    static constexpr std::pair<const char*, BYTE> kOptions[] = {
        {"VIRTKEY", FVIRTKEY}, {"ASCII", BYTE{0}}, {"SHIFT", FSHIFT},
        {"CONTROL", FCONTROL}, {"ALT", FALT},      {"NOINVERT", FNOINVERT},
    };
    Bytes data;
    cursor_.Expect("BEGIN");
    while (!cursor_.Accept("END")) {
        ACCEL entry{};
        if (cursor_.Peek().kind == Token::Kind::Text) {
            const std::u16string key = cursor_.TakeText();
            // A "^" alone is one character and stands for itself.
            const bool isControlCharacter = key.size() == 2 && key[0] == u'^';
            if (key.size() != 1 && !isControlCharacter) {
                cursor_.Fail("a key is one character, or ^ and one");
            }
            // Keeps the low five bits, which makes a control character: "^C" is 0x43 & 0x1F = 3,
            // and "^c" gives 3 as well.
            entry.key = isControlCharacter ? key[1] & 0x1F : key[0];
        } else {
            entry.key = static_cast<WORD>(cursor_.TakeNumber());
        }
        cursor_.Expect(",");
        entry.cmd = static_cast<WORD>(cursor_.TakeNumber());
        // Options may come in any order, each after a comma, and their bits add up. ASCII adds
        // none, as it is the absence of VIRTKEY.
        while (cursor_.Accept(",")) {
            const auto option =
                std::ranges::find_if(kOptions, [&](const auto& candidate) { return cursor_.Accept(candidate.first); });
            if (option == std::end(kOptions)) {
                cursor_.Fail("expected an option of a shortcut");
            }
            entry.fVirt |= option->second;
        }
        Append(data, entry);
    }
    return data;
}

/// 16-bit words: version, width and height of an image, number of buttons, their commands with 0 for a separator.
ScriptParser::Bytes ScriptParser::ParseToolbar() {
    constexpr WORD kVersion = 1;
    const auto width = static_cast<WORD>(cursor_.TakeNumber());
    cursor_.Expect(",");
    const auto height = static_cast<WORD>(cursor_.TakeNumber());
    // Gathered first, because their number is written before them. "TOOLBAR 16, 15 BEGIN BUTTON
    // 100 SEPARATOR BUTTON 101 END" becomes 1, 16, 15, 3, 100, 0, 101: separators count as well.
    std::vector<WORD> commands;
    cursor_.Expect("BEGIN");
    while (!cursor_.Accept("END")) {
        if (cursor_.Accept("SEPARATOR")) {
            commands.push_back(0);
        } else {
            cursor_.Expect("BUTTON");
            commands.push_back(static_cast<WORD>(cursor_.TakeNumber()));
        }
    }
    Bytes data;
    for (const WORD word : {kVersion, width, height, static_cast<WORD>(commands.size())}) {
        Append(data, word);
    }
    for (const WORD command : commands) {
        Append(data, command);
    }
    return data;
}

// The result has two forms: a .svg without a size becomes a pack of pictures as icons have it,
// anything else one bare picture.
ScriptParser::Bytes ScriptParser::ParseBitmap() {
    const Place place = cursor_.Peek().place;
    const std::filesystem::path file = TakeFile();
    if (cursor_.Accept(",")) {
        PixelSize size;
        size.width = static_cast<int>(cursor_.TakeNumber());
        cursor_.Expect(",");
        size.height = static_cast<int>(cursor_.TakeNumber());
        return ReadPicture(file, size, place);
    }
    // Each also for large icons, which are twice as large.
    constexpr int kLargestPercentage = 400;
    return file.extension() == ".svg" ? PackPictures(ReadForEachResolution(file, kLargestPercentage, place))
                                      : ReadPicture(file, {}, place);
}

ScriptParser::Bytes ScriptParser::ParseIcon() {
    const Place place = cursor_.Peek().place;
    const std::filesystem::path file = TakeFile();
    std::vector<Bytes> pictures;
    // Sizes are square: "32, 48" after the file gives two pictures, 32 x 32 and 48 x 48. Without
    // sizes there is one, in the file's own size.
    while (cursor_.Accept(",")) {
        const auto size = static_cast<int>(cursor_.TakeNumber());
        pictures.push_back(ReadPicture(file, {size, size}, place));
    }
    if (pictures.empty()) {
        pictures.push_back(ReadPicture(file, {}, place));
    }
    return PackPictures(pictures);
}

ScriptParser::Bytes ScriptParser::ParseCursor() {
    const Place place = cursor_.Peek().place;
    const Bytes png = ReadPicture(TakeFile(), {}, place);
    const auto size = GetPngSize(png).value();
    IconPicture picture{png, size.width, size.height};
    cursor_.Expect(",");
    picture.hotspotX = static_cast<int>(cursor_.TakeNumber());
    cursor_.Expect(",");
    picture.hotspotY = static_cast<int>(cursor_.TakeNumber());
    // The flag tells a cursor from an icon, which PackPictures packs with false.
    return PackIcon({&picture, 1}, true);
}

ScriptParser::Bytes ScriptParser::ParseClip() {
    const Place place = cursor_.Peek().place;
    const std::filesystem::path file = TakeFile();
    cursor_.Expect(",");
    Clip clip;
    clip.frames = static_cast<int>(cursor_.TakeNumber());
    cursor_.Expect(",");
    clip.milliseconds = static_cast<int>(cursor_.TakeNumber());

    constexpr int kLargestPercentage = 200;
    const std::vector<Bytes> pictures = ReadForEachResolution(file, kLargestPercentage, place);
    // The first picture is the one for 100 %, and the rule for the width is checked on it.
    const PictureSize size = GetPngSize(pictures.front()).value();
    // The test for frames comes before the division, which a count of 0 would break. With 3 frames
    // the width must divide by 12: 96 gives frames 32 wide, 90 is refused.
    if (clip.frames <= 0 || clip.milliseconds <= 0 || size.width % (4 * clip.frames) != 0) {
        throw ScriptError(place, "a clip has frames of one width, a multiple of four, and a time for each");
    }
    const Bytes strips = PackPictures(pictures);
    clip.strips = strips;
    return PackClip(clip);
}

// The caller has taken the BEGIN. Texts get no zero at their end, so a script that needs one
// writes it: 1, "AB", 0 gives four 16-bit units. Commas may be left out.
ScriptParser::Bytes ScriptParser::ParseWords() {
    Bytes data;
    while (!cursor_.Accept("END")) {
        if (cursor_.Peek().kind == Token::Kind::Text) {
            for (const char16_t unit : cursor_.TakeText()) {
                Append(data, unit);
            }
        } else {
            Append(data, static_cast<WORD>(cursor_.TakeNumber()));
        }
        cursor_.Accept(",");
    }
    return data;
}

std::filesystem::path ScriptParser::TakeFile() {
    // Read before TakeText moves on. The token knows its own file, so in an included script names
    // count from that script's folder; a name that comes from a macro counts from where the macro
    // is used.
    const std::filesystem::path script = *cursor_.Peek().place.file;
    std::filesystem::path file = script.parent_path() / ToUtf8(std::u16string_view(cursor_.TakeText()));
    files_.insert(file);
    return file;
}
