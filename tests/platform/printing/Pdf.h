#pragma once

// Reads printed files back with other people's tools.

#include <filesystem>
#include <string>

#include "platform/desktop/PictureFile.h"

/// What a shell command writes, its complaints included; ends with "[failed]" when it does.
std::string OutputOf(const std::string& command);
std::string BytesOf(const std::filesystem::path& file);

/// Pages end with a form feed.
std::string TextOfPdf(const std::filesystem::path& file);
/// The first page at this width.
desktop::Picture PictureOfPdf(const std::filesystem::path& file, int width, int height);
