#include "export/ModuleHeader.h"

namespace exporting {

namespace {

bool isSpace(char16_t unit) {
    return unit <= u' ' || unit == 0xA0 || unit == 0xFEFF;
}

bool isWordUnit(char16_t unit) {
    return (unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z') || (unit >= u'0' && unit <= u'9') ||
           unit == u'_' || unit == u'@' || unit == u'#' || unit == u'$' || unit > 127;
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
        while (size < rest_.size() && isWordUnit(rest_[size])) {
            ++size;
        }
        std::u16string word(rest_.substr(0, size));
        rest_.remove_prefix(size);
        return word;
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
            if (rest_.starts_with(u"--")) {
                rest_.remove_prefix(std::min(rest_.find(u'\n'), rest_.size()));
            } else if (rest_.starts_with(u"/*")) {
                skipComment();
            } else {
                return;
            }
        }
    }

    /// Comments can stand inside one another.
    void skipComment() {
        int depth = 0;
        while (!rest_.empty()) {
            const bool opens = rest_.starts_with(u"/*");
            const bool closes = rest_.starts_with(u"*/");
            rest_.remove_prefix(opens || closes ? 2 : 1);
            depth += opens ? 1 : closes ? -1 : 0;
            if (depth == 0) {
                return;
            }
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

bool isWord(std::u16string_view word, std::u16string_view upper) {
    if (word.size() != upper.size()) {
        return false;
    }
    for (std::size_t i = 0; i < word.size(); ++i) {
        if ((word[i] & ~0x20) != upper[i]) {
            return false;
        }
    }
    return true;
}

}  // namespace

CreatedName createdName(std::u16string_view text) {
    HeaderReader reader(text);
    if (!isWord(reader.next(), u"CREATE")) {
        return {};
    }
    if (isWord(reader.next(), u"OR")) {
        reader.next();  // "ALTER"
        reader.next();  // the kind of the object
    }
    CreatedName created;
    created.start = reader.nextPosition();
    created.name = reader.next();
    created.end = reader.position();
    while (reader.takePoint()) {
        created.schema = std::move(created.name);
        created.name = reader.next();
        created.end = reader.position();
    }
    return created;
}

}  // namespace exporting
