#include "export/ModuleHeader.h"

#include <algorithm>

#include "export/SqlText.h"

namespace exporting {

namespace {

bool isSpace(char16_t unit) {
    return unit <= u' ' || unit == 0xA0 || unit == 0xFEFF;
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
            rest_.remove_prefix(std::min(endOfQuoteOrComment(rest_, 0), rest_.size()));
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
    // In quotes these words would be names, and the first of them that of a procedure to run.
    const auto word = [&] {
        const std::size_t start = reader.nextPosition();
        std::u16string found = reader.next();
        return reader.position() - start == found.size() ? found : std::u16string();
    };
    if (!isSameWord(word(), u"CREATE")) {
        return {};
    }
    ModuleHeader header;
    header.kind = word();
    if (isSameWord(header.kind, u"OR")) {
        header.kind = isSameWord(word(), u"ALTER") ? word() : u"";
    }
    header.created = readName(reader);
    if (isSameWord(header.kind, u"TRIGGER") && isSameWord(word(), u"ON")) {
        header.table = readName(reader);
    }
    return header;
}

}  // namespace exporting
