// Makes the styles of the 2007 and 2010 looks:
//
//     stylegen FOLDER
//
// writes each style's document and pictures into the folder, and styles.rc, the resource script that names them all.
// A style is a row of Palette.h. Its pictures are the table of Skins.cpp, its colours that of Colors.cpp.

#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>

#include "platform/base/resources/IconFile.h"
#include "tools/Usage.h"
#include "tools/stylegen/Colors.h"
#include "tools/stylegen/Skins.h"

namespace {

namespace fs = std::filesystem;
using namespace stylegen;

void WriteFile(const fs::path& path, std::string_view content) {
    std::ofstream stream(path, std::ios::binary);
    stream << content;
    if (!stream.flush()) {
        throw std::runtime_error("cannot write " + path.string());
    }
}

/// As a bitmap resource has it, for 100 % and 200 %. Resolutions between are made from the larger one.
std::string PackedPictures(const Skin& skin) {
    const std::vector<std::byte> files[] = {skin.Paint(1).ToPng(), skin.Paint(2).ToPng()};
    std::vector<IconPicture> pictures;
    for (const std::vector<std::byte>& png : files) {
        const PictureSize size = GetPngSize(png).value();
        pictures.push_back({png, size.width, size.height});
    }
    const std::vector<std::byte> packed = PackIcon(pictures, false);
    return {reinterpret_cast<const char*>(packed.data()), packed.size()};
}

/// Answers its lines of the script.
std::string WriteStyle(const Palette& palette, const fs::path& folder) {
    std::string script;
    const auto add = [&](const std::string& name, const char* kind, const char* extension, std::string_view content) {
        WriteFile(folder / (name + extension), content);
        script += '"' + name + "\" " + kind + " \"" + name + extension + "\"\n";
    };
    const std::string name(palette.name);
    const std::string year = std::to_string(palette.year);
    const std::string prefix = name + '_' + year + '_';

    Document style("STYLE");
    style.Set("VERSION/NUMBER", year);
    style.Set("VERSION/ID_PREFIX", prefix);
    WriteColors(palette, style);
    const Painters painters(palette);
    std::set<std::string> painted;  // two keys may share a picture
    for (const Skin& skin : SkinsOf(palette, painters)) {
        if (painted.insert(skin.name).second) {
            // The number of the kind BITMAP: under it the file is taken as it is.
            add(prefix + skin.name, "2", ".ico", PackedPictures(skin));
        }
        skin.Describe(style);
    }
    add(name + "_IDX_VAD_OFFICE" + year + "_STYLE", "\"STYLE_XML\"", ".xml", style.Text());
    return script;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2 || arguments[1][0] == '-') {
        return TellUsage(count, arguments, "usage: stylegen FOLDER\n");
    }
    try {
        const fs::path folder = arguments[1];
        fs::create_directories(folder);
        std::string script;
        for (const Palette& palette : kPalettes) {
            script += WriteStyle(palette, folder);
        }
        WriteFile(folder / "styles.rc", script);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
