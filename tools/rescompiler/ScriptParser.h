#pragma once

#include <filesystem>
#include <functional>
#include <set>

#include "tools/rescompiler/ResourceSet.h"
#include "tools/rescompiler/TokenCursor.h"

/// The statements of a resource script:
///
///     NAME DIALOG, DIALOGEX, MENU, MENUEX, ACCELERATORS, TOOLBAR   as resource scripts have them
///     STRINGTABLE BEGIN id "text" ... END
///     NAME BITMAP "picture"[, width, height]       .png as it is; .svg in the size given, or in one for each
///     resolution NAME ICON "picture"[, size]...               one picture for each size of a .svg NAME CURSOR
///     "picture", hotspot x, hotspot y NAME CLIP "picture", frames, milliseconds    frames side by side; of a .svg one
///     strip for each resolution NAME KIND "file"                             any file as it is: RCDATA, PNG, or a kind
///     in quotes or by number NAME KIND BEGIN 1, "text", ... END           16-bit numbers and texts
///
/// A name is a number or a text in quotes, so that a forgotten #define is an error and not a name. Files are named
/// from the script's own folder.
class ScriptParser {
public:
    ScriptParser(const std::vector<Token>& tokens, ResourceSet& resources) : cursor_(tokens), resources_(resources) {}

    void Run();

    /// All files that resources were made of, for the build's dependencies.
    const std::set<std::filesystem::path>& Files() const { return files_; }

private:
    using Bytes = std::vector<std::byte>;

    void ParseStrings();
    ResourceKey TakeKey();
    ResourceKey TakeKind();
    Bytes ParseData(const std::string& word);
    Bytes ParseAccelerators();
    Bytes ParseToolbar();
    Bytes ParseBitmap();
    Bytes ParseIcon();
    Bytes ParseCursor();
    Bytes ParseClip();
    Bytes ParseWords();
    std::filesystem::path TakeFile();

    TokenCursor cursor_;
    ResourceSet& resources_;
    std::set<std::filesystem::path> files_;
};
