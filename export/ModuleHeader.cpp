#include "export/ModuleHeader.h"

#include <algorithm>

#include "export/SqlText.h"

namespace exporting {

namespace {

/// The wide blank of East Asian keyboards is one to a server too, like all of Unicode's.
bool isSpace(char16_t unit) {
    constexpr std::u16string_view others = u"\u0085\u00A0\u1680\u180E\u2028\u2029\u202F\u205F\u3000\uFEFF";
    return unit <= u' ' || (unit >= 0x2000 && unit <= 0x200B) || others.find(unit) != others.npos;
}

/// A server may end a "--" comment at a carriage return that stands alone, and would then run what we pass over.
bool mayEndEarlier(std::u16string_view comment) {
    const std::size_t end = comment.find(u'\r');
    return comment.starts_with(u"--") && end != comment.npos && !std::ranges::all_of(comment.substr(end), isSpace);
}

/// Takes words and quoted names from the start of a statement, over blanks and comments.
class HeaderReader {
public:
    explicit HeaderReader(std::u16string_view text) : size_(text.size()), rest_(text) {}

    /// The next word or name without its quotes; empty at anything else.
    std::u16string next() {
        skipBlanks();
        if (rest_.empty()) {
            return {};
        }
        if (rest_.front() == u'[') {
            return quoted(u']');
        }
        if (rest_.front() == u'"') {
            return quoted(u'"');
        }
        std::size_t size = 0;
        while (size < rest_.size() && isWordUnit(rest_[size]) && !isSpace(rest_[size])) {
            ++size;
        }
        std::u16string word(rest_.substr(0, size));
        rest_.remove_prefix(size);
        return word;
    }

    /// The next word, unless it stands in quotes: then it would be a name, at the start that of a procedure to run.
    std::u16string keyword() {
        const std::size_t start = nextPosition();
        std::u16string found = next();
        return position() - start == found.size() ? found : std::u16string();
    }

    std::size_t position() const { return size_ - rest_.size(); }
    /// Where the next word begins.
    std::size_t nextPosition() {
        skipBlanks();
        return position();
    }

    bool takePoint() {
        skipBlanks();
        if (!rest_.starts_with(u'.')) {
            return false;
        }
        rest_.remove_prefix(1);
        return true;
    }

private:
    void skipBlanks() {
        for (;;) {
            while (!rest_.empty() && isSpace(rest_.front())) {
                rest_.remove_prefix(1);
            }
            if (!rest_.starts_with(u"--") && !rest_.starts_with(u"/*")) {
                return;
            }
            const std::size_t end = std::min(endOfQuoteOrComment(rest_, 0), rest_.size());
            rest_.remove_prefix(mayEndEarlier(rest_.substr(0, end)) ? rest_.size() : end);
        }
    }

    std::u16string quoted(char16_t end) {
        std::u16string name;
        for (std::size_t i = 1; i < rest_.size(); ++i) {
            if (rest_[i] != end) {
                name += rest_[i];
            } else if (i + 1 < rest_.size() && rest_[i + 1] == end) {
                name += rest_[i++];
            } else {
                rest_.remove_prefix(i + 1);
                return name;
            }
        }
        rest_ = {};
        return {};
    }

    const std::size_t size_;
    std::u16string_view rest_;
};

NameInText readName(HeaderReader& reader) {
    NameInText found;
    found.start = reader.nextPosition();
    found.name = reader.next();
    found.end = reader.position();
    while (reader.takePoint()) {
        found.schema = std::move(found.name);
        found.name = reader.next();
        found.end = reader.position();
    }
    return found;
}

}  // namespace

ModuleHeader moduleHeader(std::u16string_view text) {
    HeaderReader reader(text);
    if (!isSameWord(reader.keyword(), u"CREATE")) {
        return {};
    }
    ModuleHeader header;
    header.kind = reader.keyword();
    if (isSameWord(header.kind, u"OR")) {
        header.kind = isSameWord(reader.keyword(), u"ALTER") ? reader.keyword() : u"";
    }
    header.created = readName(reader);
    if (isSameWord(header.kind, u"TRIGGER")) {
        if (!isSameWord(reader.keyword(), u"ON")) {
            return {};
        }
        // No database holds a trigger of the whole server. It would run at a login, or for another database.
        if (HeaderReader ahead = reader; isSameWord(ahead.keyword(), u"ALL")) {
            return {};
        }
        header.table = readName(reader);
        if (header.table.name.empty()) {
            return {};
        }
    }
    return header;
}

}  // namespace exporting
