#pragma once

#include <string_view>

/// Whether the whole name fits a pattern in which `*` stands for any letters and `?` for one.
bool MatchesWildcards(std::u16string_view name, std::u16string_view pattern);
