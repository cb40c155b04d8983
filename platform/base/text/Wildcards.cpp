#include "platform/base/text/Wildcards.h"

bool MatchesWildcards(std::u16string_view name, std::u16string_view pattern) {
    // On a mismatch only the last star can take one character more.
    std::size_t at = 0;
    std::size_t next = 0;
    std::size_t star = std::u16string_view::npos;
    std::size_t afterStar = 0;
    while (at < name.size()) {
        if (next < pattern.size() && pattern[next] == u'*') {
            star = next++;
            afterStar = at;
        } else if (next < pattern.size() && (pattern[next] == u'?' || pattern[next] == name[at])) {
            ++next;
            ++at;
        } else if (star != std::u16string_view::npos) {
            next = star + 1;
            at = ++afterStar;
        } else {
            return false;
        }
    }
    return pattern.find_first_not_of(u'*', next) == std::u16string_view::npos;
}
