#pragma once

// Reads printed files back with other people's tools.

#include <filesystem>
#include <string>

#include "platform/desktop/PictureFile.h"

std::string BytesOf(const std::filesystem::path& file);

/// Pages end with a form feed.
std::string TextOfPdf(const std::filesystem::path& file);
/// The first page at this width.
desktop::Picture PictureOfPdf(const std::filesystem::path& file, int width, int height);
