/*
 * Turns the rows of a table into records, plain or compressed, and writes them to storage page by
 * page. add() builds a record and puts it on the current page, which stays in memory until the
 * next record no longer fits; with page compression the rows are gathered first and flushShared()
 * fills a page at once. Large values are stored while a record is being built, and their pages are
 * noted in used_. finish() must come last, since it writes the pages still held and adds the index
 * page and the stale copies.
 */
#include "tests/support/TableWriter.h"

#include "tests/support/Bytes.h"

namespace support {

void TableUnits::rewind() {
    rows.rewind();
    large.rewind();
    overflow.rewind();
}

void TableUnits::finish() {
    rows.finish();
    large.finish();
    overflow.finish();
}

TableWriter::TableWriter(Storage& storage, TableUnits& units, RowFormat& format, const Options& options)
    : storage_(storage),
      units_(units),
      format_(format),
      options_(options),
      compressed_(format, options.packsUnicode),
      large_(storage, units.large, options.isServer2000),
      overflow_(storage, units.overflow, options.isServer2000) {
    // The callback holds a pointer to this writer, so the writer must not be copied or moved while
    // it is in use.
    store_ = [this](const SqlType& type, const Cell& cell) {
        return (type.mayBeLarge() ? large_ : overflow_).store(type, cell);
    };
    if (options.places) {
        large_.onPage = overflow_.onPage = [this](PageId page) { used_.push_back(page); };
    }
}

void TableWriter::add(const Row& row) {
    const Row* given = &row;
    // A first column with id 0 is the uniquifier. Its value is set in a copy, because the caller's
    // row is const.
    if (!format_.columns().empty() && format_.columns().front().id == 0) {
        row_ = row;
        setUniquifier(row_);
        given = &row_;
    }
    used_.clear();
    // Counted only after setUniquifier(), which takes zero rows to mean that there is no earlier
    // key.
    const std::uint64_t index = rows_++;
    if (options_.compression == Compression::None) {
        addPlain(*given, index);
    } else {
        addCompressed(*given, index);
    }
}

void TableWriter::addPlain(const Row& row, std::uint64_t index) {
    RowFormat::Options options{.hasVersionTag = options_.traps.versionTags, .rowIndex = index};
    // Counting from one makes a trap for every third row hit the indexes 2, 5 and 8.
    const std::uint64_t number = index + 1;
    RowId place;
    if (options_.traps.forwardEvery && number % options_.traps.forwardEvery == 0) {
        // The stub keeps the row's old place; it must be there before the row can point back to it.
        std::string stub = RowFormat::stub({});
        const RowId old = put(stub);
        options.kind = RecordKind::Forwarded;
        options.stub = old;
        place = putMoved(format_.build(row, options, store_));
        stub = RowFormat::stub(place);
        // Slot entries of two bytes run backwards from the end of the page, so slot 3 is found at
        // size - 8 and holds the offset of the stub. The final stub is written over the first and
        // must not be longer. page_ is still the right page, because putMoved() fills another one.
        std::copy(stub.begin(), stub.end(), page_->at(get<std::uint16_t>(page_->at(Page::size - 2 - 2U * old.slot))));
    } else {
        place = put(format_.build(row, options, store_));
    }
    if (options_.places) {
        used_.push_back(place.page);
        options_.places->push_back(used_);
    }
    // The ghost comes after the places were recorded, so pages used by its own large values don't
    // count for the row.
    if (options_.traps.ghostEvery && number % options_.traps.ghostEvery == 0) {
        options.kind = RecordKind::GhostRow;
        put(format_.build(row, options, store_));
        page_->addGhost();
    }
}

void TableWriter::addCompressed(const Row& row, std::uint64_t index) {
    const CompressedFormat::Fields fields = compressed_.shorten(row, index, store_);
    // With page compression this record only serves to measure the row; flushShared() builds the
    // one that is written.
    const std::string record = compressed_.record(fields, {.hasVersionTag = options_.traps.versionTags});
    if (options_.compression == Compression::Page) {
        constexpr std::size_t roomForRows = 7000;
        if (sharedSize_ + record.size() > roomForRows) {
            flushShared();
        }
        shared_.push_back(fields);
        // A record of 100 bytes with 5 fields counts as 107.
        sharedSize_ += record.size() + 2 + fields.size();  // a value may get longer by the length of what it shares
        // The row's own page isn't known yet. flushShared() appends it to this entry.
        if (options_.places) {
            options_.places->push_back(used_);
        }
        return;
    }
    used_.push_back(put(record).page);
    if (options_.places) {
        options_.places->push_back(used_);
    }
    if (options_.traps.ghostEvery && (index + 1) % options_.traps.ghostEvery == 0) {
        put(compressed_.record(fields, {.kind = RecordKind::GhostRow}));
        page_->addGhost();
    }
}

/// One page for the rows gathered so far, with their common parts in front.
void TableWriter::flushShared() {
    if (shared_.empty()) {
        return;
    }
    const std::size_t count = shared_.size();
    const std::string common = compressed_.shareValues(shared_);
    // The new id is taken before the old page is closed, because closePage() links the old page to
    // it.
    const PageId id = units_.rows.take();
    if (page_) {
        closePage(id);
    }
    page_.emplace(PageType::Data, id, units_.rows.owner(), format_.fixedEnd());
    page_->setCommonRecord(common);
    for (const CompressedFormat::Fields& fields : shared_) {
        page_->add(compressed_.record(fields, {.hasVersionTag = options_.traps.versionTags}));
    }
    // The last entries belong to the rows of this page: with 10 entries and 4 rows, the id goes to
    // entries 6 to 9.
    for (std::size_t i = 0; options_.places && i < count; ++i) {
        (*options_.places)[options_.places->size() - count + i].push_back(id);
    }
    shared_.clear();
    sharedSize_ = 0;
}

// Numbers neighbours with the same key: three of them get NULL, 1 and 2. Only the previous key is
// kept, so equal keys must arrive side by side.
void TableWriter::setUniquifier(Row& row) {
    std::string key;
    for (const StoredColumn& column : format_.columns()) {
        if (column.keyPosition && column.id != 0) {
            // The zero byte keeps the keys ("ab", "c") and ("a", "bc") apart.
            key += row[column.cell].canonical() + '\0';
        }
    }
    uniquifier_ = rows_ && key == lastKey_ ? uniquifier_ + 1 : 0;
    lastKey_ = key;
    row.resize(std::max(row.size(), format_.columns().front().cell + 1));
    row[format_.columns().front().cell] = uniquifier_ ? Cell::stored(raw(uniquifier_)) : Cell();
}

RowId TableWriter::put(const std::string& record) {
    if (page_ && !page_->fits(record.size())) {
        const PageId next = units_.rows.take();
        closePage(next);
        page_.emplace(PageType::Data, next, units_.rows.owner(), format_.fixedEnd());
    }
    if (!page_) {
        page_.emplace(PageType::Data, units_.rows.take(), units_.rows.owner(), format_.fixedEnd());
    }
    return {page_->id(), page_->add(record)};
}

// Moved rows share pages of their own, which are written without links to other pages.
RowId TableWriter::putMoved(const std::string& record) {
    if (moved_ && !moved_->fits(record.size())) {
        storage_.write(*moved_);
        moved_.reset();
    }
    if (!moved_) {
        moved_.emplace(PageType::Data, units_.rows.take(), units_.rows.owner(), format_.fixedEnd());
    }
    return {moved_->id(), moved_->add(record)};
}

// Links and slot order are set before the copy for stale pages is taken, so the copy has them too.
void TableWriter::closePage(PageId next) {
    if (options_.isClustered) {
        page_->link(previous_, next);
    }
    if (options_.traps.shuffledSlots) {
        page_->reverseSlots();
    }
    if (options_.traps.stalePages) {
        last_ = page_;
    }
    previous_ = page_->id();
    storage_.write(*page_);
}

void TableWriter::finish() {
    // Must run first, since it may close the current page and begin another.
    flushShared();
    if (page_) {
        closePage({});
        page_.reset();
    }
    if (moved_) {
        storage_.write(*moved_);
        moved_.reset();
    }
    large_.finish();
    overflow_.finish();
    if (options_.isClustered && units_.rows.pageCount() > 1) {
        writeIndexPage();
    }
    // Comes after the index page has taken its id, which would otherwise still count as unused.
    leaveStalePages();
}

/// The page above the leaves. It belongs to the same unit, and readers of rows must pass it by.
void TableWriter::writeIndexPage() {
    constexpr std::uint8_t indexRecord = 3 << 1;
    Page root(PageType::Index, units_.rows.take(), units_.rows.owner(), 11);
    root.setIndexLevel(1);
    // The only entry has a key of 0 and points to the first page; the others are reached through
    // the links between pages.
    std::string record(1, static_cast<char>(indexRecord));
    append<std::uint32_t>(record, 0);
    record += units_.rows.firstPage().stored();
    root.add(record);
    storage_.write(root);
}

void TableWriter::leaveStalePages() {
    if (!last_) {
        return;
    }
    for (const PageId id : units_.rows.unusedPages()) {
        Page stale = *last_;
        stale.moveTo(id);
        storage_.write(stale);
    }
}

}  // namespace support
