/*
 * Keeps a text in one heap block: a header with reference count, length and capacity, then the
 * units and a zero, with text_ pointing at the first unit. Copying a CString only raises the
 * count. Edits in place get their pointer from GetBuffer and edits of length go to Splice; both
 * first give the text a block of its own if it is shared or too small. Empty texts can point at
 * one static block, which is neither counted nor freed. Code that calls Release must set text_
 * anew, unless the object is ending.
 */
#include "platform/base/text/String.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <limits>
#include <new>
#include <utility>

#include "platform/base/resources/Resource.h"
#include "platform/base/text/Characters.h"
#include "platform/base/text/HostText.h"

namespace {

// IsOwn looks for a count of exactly 1, so this value makes the static block look shared and sends
// each writer to a fresh allocation.
constexpr std::int32_t kNeverFreed = -1;
// Leaves room for the growth by half in Splice: one and a half times this still fits 32 bits, as
// does the size of the block in bytes.
constexpr std::int32_t kMaxCapacity = std::numeric_limits<std::int32_t>::max() / 2 - 64;

// Must have the layout of CString::Header followed by the text, because HeaderOf steps back from
// the terminator to find the length and the count.
struct EmptyText {
    std::int32_t references = kNeverFreed;
    std::int32_t length = 0;
    std::int32_t capacity = 0;
    WCHAR terminator = 0;
};
/// What every empty text points to, so that making one costs nothing. Never written to.
constinit EmptyText emptyText;

std::int32_t Clamp(std::int32_t value, std::int32_t limit) {
    return std::clamp(value, 0, limit);
}

int PositionOrNone(std::size_t position) {
    return position == std::u16string_view::npos ? -1 : static_cast<int>(position);
}

}  // namespace

CString::CString() noexcept : text_(&emptyText.terminator) {}

CString::CString(const CString& other) noexcept : text_(other.text_) {
    Share();
}

// The source is left as a valid empty text. The block only changes hands, so its count stays as it
// is.
CString::CString(CString&& other) noexcept : text_(std::exchange(other.text_, &emptyText.terminator)) {}

CString::CString(LPCWSTR text) : CString() {
    // A pointer made from a small number is a string id, not an address. If no such string is
    // found the text stays empty, as the delegated constructor left it.
    if (text && IS_INTRESOURCE(text)) {
        LoadString(static_cast<UINT>(reinterpret_cast<UINT_PTR>(text)));
    } else {
        Assign(ViewOf(text));
    }
}

CString::CString(LPCWSTR text, int length) : CString(std::u16string_view(text, static_cast<std::size_t>(length))) {}

CString::CString(std::u16string_view text) : CString() {
    Assign(text);
}

CString::CString(WCHAR character, int count) : CString() {
    if (count > 0) {
        std::fill_n(GetBufferSetLength(count), count, character);
    }
}

CString::CString(const char* text) : CString(FromUtf8(text ? text : "")) {}

CString::~CString() {
    Release();
}

CString& CString::operator=(const CString& other) noexcept {
    // Covers self-assignment as well as two texts that share a block already. Without it, Release
    // could free the very block that is taken next.
    if (text_ != other.text_) {
        Release();
        text_ = other.text_;
        Share();
    }
    return *this;
}

CString& CString::operator=(CString&& other) noexcept {
    // The former block goes to the other text and is released when that one is changed or
    // destroyed.
    std::swap(text_, other.text_);
    return *this;
}

CString& CString::operator=(LPCWSTR text) {
    // Unlike the constructor this takes no resource ids: any pointer but null is read as text.
    Assign(ViewOf(text));
    return *this;
}

CString& CString::operator=(std::u16string_view text) {
    Assign(text);
    return *this;
}

CString& CString::operator=(WCHAR character) {
    Assign({&character, 1});
    return *this;
}

CString& CString::operator=(const char* text) {
    return *this = FromUtf8(text ? text : "");
}

void CString::Empty() {
    Release();
    text_ = &emptyText.terminator;
}

void CString::SetAt(int position, WCHAR character) {
    // A position at or behind the length is ignored, so the terminating zero cannot be
    // overwritten.
    if (position >= 0 && position < GetLength()) {
        GetBuffer()[position] = character;
    }
}

void CString::Append(LPCWSTR text, int length) {
    *this += std::u16string_view(text, static_cast<std::size_t>(length));
}

CString& CString::operator+=(const CString& text) {
    // An empty text shares the other's block instead of copying its units.
    if (IsEmpty()) {
        return *this = text;
    }
    return *this += text.View();
}

CString& CString::operator+=(LPCWSTR text) {
    return *this += ViewOf(text);
}

CString& CString::operator+=(std::u16string_view text) {
    const std::size_t length = static_cast<std::size_t>(GetLength()) + text.size();
    if (IsOwn() && length <= static_cast<std::size_t>(HeaderOf(text_)->capacity)) {
        // The common case of `Splice`; also right for a piece of this text, which lies before the place.
        std::copy(text.begin(), text.end(), text_ + GetLength());
        HeaderOf(text_)->length = static_cast<std::int32_t>(length);
        text_[length] = 0;
    } else {
        Splice(GetLength(), 0, text);
    }
    return *this;
}

CString& CString::operator+=(WCHAR character) {
    return *this += std::u16string_view(&character, 1);
}

CString& CString::operator+=(const char* text) {
    return *this += FromUtf8(text ? text : "").View();
}

int CString::Compare(LPCWSTR other) const {
    const int order = View().compare(ViewOf(other));
    return order < 0 ? -1 : order > 0 ? 1 : 0;
}

int CString::CompareNoCase(LPCWSTR other) const {
    return CompareWithoutCase(View(), ViewOf(other));
}

int CString::Collate(LPCWSTR other) const {
    return CompareAsDictionary(View(), ViewOf(other));
}

int CString::CollateNoCase(LPCWSTR other) const {
    return CompareAsDictionary(View(), ViewOf(other), true);
}

int CString::Find(WCHAR character, int start) const {
    // A negative start finds nothing; it is not moved to 0. A start behind the end finds nothing
    // either.
    return start < 0 ? -1 : PositionOrNone(View().find(character, static_cast<std::size_t>(start)));
}

int CString::Find(LPCWSTR text, int start) const {
    return start < 0 ? -1 : PositionOrNone(View().find(ViewOf(text), static_cast<std::size_t>(start)));
}

int CString::ReverseFind(WCHAR character) const {
    return PositionOrNone(View().rfind(character));
}

int CString::FindOneOf(LPCWSTR characters) const {
    return PositionOrNone(View().find_first_of(ViewOf(characters)));
}

CString CString::Mid(int first) const {
    return Mid(first, GetLength());
}

CString CString::Mid(int first, int count) const {
    // The start is clamped first and the count then to what remains: in "abcde", Mid(3, 10) has 2
    // units left and gives "de", while Mid(-2, 3) starts at 0 and gives "abc". A piece that is the
    // whole text shares the block.
    const int from = Clamp(first, GetLength());
    const int units = Clamp(count, GetLength() - from);
    if (units == GetLength()) {
        return *this;
    }
    return CString(View().substr(static_cast<std::size_t>(from), static_cast<std::size_t>(units)));
}

CString CString::Left(int count) const {
    return Mid(0, count);
}

CString CString::Right(int count) const {
    return Mid(GetLength() - Clamp(count, GetLength()));
}

CString CString::SpanIncluding(LPCWSTR characters) const {
    // When no unit ends the span, the search gives npos, which substr takes as "up to the end".
    return CString(View().substr(0, View().find_first_not_of(ViewOf(characters))));
}

CString CString::SpanExcluding(LPCWSTR characters) const {
    return CString(View().substr(0, View().find_first_of(ViewOf(characters))));
}

CString CString::Tokenize(LPCWSTR separators, int& position) const {
    const std::u16string_view text = View();
    // The position may lie one behind the length after the last piece; the search then finds
    // nothing and the walk ends. "a,,b" with "," gives "a" and position 2, then "b" and position
    // 5, then an empty text and -1.
    const std::size_t first = position < 0
                                  ? std::u16string_view::npos
                                  : text.find_first_not_of(ViewOf(separators), static_cast<std::size_t>(position));
    if (first == std::u16string_view::npos) {
        position = -1;
        return {};
    }
    const std::size_t end = std::min(text.find_first_of(ViewOf(separators), first), text.size());
    position = static_cast<int>(end) + 1;
    return Mid(static_cast<int>(first), static_cast<int>(end - first));
}

CString& CString::MakeUpper() {
    CharUpperBuff(GetBuffer(), static_cast<DWORD>(GetLength()));
    return *this;
}

CString& CString::MakeLower() {
    CharLowerBuff(GetBuffer(), static_cast<DWORD>(GetLength()));
    return *this;
}

CString& CString::MakeReverse() {
    LPWSTR text = GetBuffer();
    std::reverse(text, text + GetLength());
    return *this;
}

CString& CString::Trim() {
    // Going from the right first leaves TrimLeft fewer units to move.
    return TrimRight().TrimLeft();
}

CString& CString::Trim(WCHAR character) {
    return TrimRight(character).TrimLeft(character);
}

CString& CString::Trim(LPCWSTR characters) {
    return TrimRight(characters).TrimLeft(characters);
}

CString& CString::TrimLeft() {
    const std::u16string_view text = View();
    const auto first = std::find_if_not(text.begin(), text.end(), IsCharSpace);
    Delete(0, static_cast<int>(first - text.begin()));
    return *this;
}

CString& CString::TrimLeft(WCHAR character) {
    // std::min turns npos, which means that the whole text matches, into the full length, so
    // everything is deleted.
    Delete(0, static_cast<int>(std::min(View().find_first_not_of(character), View().size())));
    return *this;
}

CString& CString::TrimLeft(LPCWSTR characters) {
    Delete(0, static_cast<int>(std::min(View().find_first_not_of(ViewOf(characters)), View().size())));
    return *this;
}

CString& CString::TrimRight() {
    const std::u16string_view text = View();
    const auto last = std::find_if_not(text.rbegin(), text.rend(), IsCharSpace);
    Truncate(static_cast<int>(text.rend() - last));
    return *this;
}

CString& CString::TrimRight(WCHAR character) {
    // The index of the last unit to keep, plus one, is the new length. If none is kept, -1 + 1 = 0
    // empties the text.
    Truncate(PositionOrNone(View().find_last_not_of(character)) + 1);
    return *this;
}

CString& CString::TrimRight(LPCWSTR characters) {
    Truncate(PositionOrNone(View().find_last_not_of(ViewOf(characters))) + 1);
    return *this;
}

int CString::Replace(WCHAR old, WCHAR replacement) {
    // Looking first spares a shared text its own copy when nothing would change.
    if (old == replacement || Find(old) < 0) {
        return 0;
    }
    int changes = 0;
    LPWSTR text = GetBuffer();
    for (int i = 0; i < GetLength(); ++i) {
        if (text[i] == old) {
            text[i] = replacement;
            ++changes;
        }
    }
    return changes;
}

int CString::Replace(LPCWSTR old, LPCWSTR replacement) {
    const std::u16string_view text = View();
    const std::u16string_view pattern = ViewOf(old);
    std::size_t place = pattern.empty() ? std::u16string_view::npos : text.find(pattern);
    if (place == std::u16string_view::npos) {
        return 0;
    }
    int changes = 0;
    std::size_t copied = 0;
    CString result;
    // The search goes on behind the match in the old text, so replacements are not searched again:
    // "aa" to "a" in "aaa" makes one change and gives "aa". Since the result is built apart, both
    // arguments may point into this text.
    for (; place != std::u16string_view::npos; place = text.find(pattern, copied)) {
        result += text.substr(copied, place - copied);
        result += replacement;
        copied = place + pattern.size();
        ++changes;
    }
    result += text.substr(copied);
    *this = std::move(result);
    return changes;
}

int CString::Remove(WCHAR character) {
    const int length = GetLength();
    if (Find(character) >= 0) {
        LPWSTR text = GetBuffer();
        // std::remove closes the gaps but leaves the length alone; Truncate then cuts off the
        // leftover tail.
        Truncate(static_cast<int>(std::remove(text, text + length, character) - text));
    }
    return length - GetLength();
}

int CString::Insert(int position, WCHAR character) {
    Splice(Clamp(position, GetLength()), 0, {&character, 1});
    return GetLength();
}

int CString::Insert(int position, LPCWSTR text) {
    Splice(Clamp(position, GetLength()), 0, ViewOf(text));
    return GetLength();
}

int CString::Delete(int position, int count) {
    const int from = Clamp(position, GetLength());
    // A negative count removes nothing, and one that is too large stops at the end of the text.
    Splice(from, Clamp(count, GetLength() - from), {});
    return GetLength();
}

void CString::Truncate(int length) {
    const int kept = Clamp(length, GetLength());
    Splice(kept, GetLength() - kept, {});
}

LPWSTR CString::GetBuffer(int capacity) {
    // The capacity asked for never cuts the text: its present units and their zero come along into
    // a new block. The pointer holds until the text next changes its block.
    const int needed = std::max(capacity, GetLength());
    if (!IsOwn() || needed > HeaderOf(text_)->capacity) {
        WCHAR* larger = Allocate(needed);
        std::copy_n(text_, GetLength() + 1, larger);
        HeaderOf(larger)->length = GetLength();
        Release();
        text_ = larger;
    }
    return text_;
}

LPWSTR CString::GetBufferSetLength(int length) {
    LPWSTR buffer = GetBuffer(length);
    // Units beyond the former text are not initialised, so the caller has to fill them.
    ReleaseBuffer(length);
    return buffer;
}

void CString::ReleaseBuffer(int length) {
    if (!IsOwn()) {
        return;  // nobody has written: there was no GetBuffer
    }
    Header* header = HeaderOf(text_);
    if (length < 0) {
        // The search stops at the capacity, so a buffer filled without a zero counts as full. The
        // zero written below then goes into the extra unit that Allocate reserves.
        length = static_cast<int>(std::find(text_, text_ + header->capacity, u'\0') - text_);
    }
    header->length = Clamp(length, header->capacity);
    text_[header->length] = 0;
}

void CString::FreeExtra() {
    if (IsOwn() && GetLength() < HeaderOf(text_)->capacity) {
        *this = CString(View());
    }
}

BOOL CString::LoadString(UINT id) {
    return LoadString(AfxFindStringResourceHandle(id), id);
}

BOOL CString::LoadString(HINSTANCE module, UINT id) {
    const std::optional<std::u16string_view> text = FindStringResource(module, id);
    // A string that exists but is empty still counts as found; only a missing one leaves the text
    // unchanged.
    if (text) {
        Assign(*text);
    }
    return text.has_value();
}

CString CString::Joined(std::u16string_view left, std::u16string_view right) {
    CString result;
    // Both lengths are added up first, so joining takes a single allocation.
    LPWSTR text = result.GetBufferSetLength(CheckedLength(left.size() + right.size()));
    std::copy(right.begin(), right.end(), std::copy(left.begin(), left.end(), text));
    return result;
}

std::int32_t CString::CheckedLength(std::size_t length) {
    if (length > static_cast<std::size_t>(kMaxCapacity)) {
        throw std::bad_alloc();
    }
    return static_cast<std::int32_t>(length);
}

WCHAR* CString::Allocate(int capacity) {
    // The extra unit is for the terminating zero and is not part of the capacity. The block starts
    // with a count of 1, owned by the caller, and length 0, which the caller has to set.
    const std::size_t units = static_cast<std::size_t>(CheckedLength(static_cast<std::size_t>(capacity))) + 1;
    void* memory = std::malloc(sizeof(Header) + units * sizeof(WCHAR));
    if (!memory) {
        throw std::bad_alloc();
    }
    auto* header = new (memory) Header{1, 0, capacity};
    auto* text = reinterpret_cast<WCHAR*>(header + 1);
    text[0] = 0;
    text[capacity] = 0;  // a caller may fill the whole buffer without a zero
    return text;
}

bool CString::IsOwn() const {
    // The acquire pairs with the release in another owner's decrement: once the count reads 1,
    // that owner's accesses are over and writing may begin.
    return std::atomic_ref(HeaderOf(text_)->references).load(std::memory_order_acquire) == 1;
}

void CString::Share() {
    if (text_ != &emptyText.terminator) {
        // Relaxed is enough, since the text copied from holds a count of its own and keeps the
        // block alive meanwhile.
        std::atomic_ref(HeaderOf(text_)->references).fetch_add(1, std::memory_order_relaxed);
    }
}

void CString::Release() {
    if (text_ != &emptyText.terminator &&
        std::atomic_ref(HeaderOf(text_)->references).fetch_sub(1, std::memory_order_acq_rel) == 1) {
        std::free(HeaderOf(text_));
    }
}

void CString::Assign(std::u16string_view text) {
    if (text.empty()) {
        // Goes back to the static block, so the old capacity is not kept.
        Empty();
    } else {
        Splice(0, GetLength(), text);
    }
}

// Position and removed must already lie within the text, as the callers see to. Removing 3 units
// at 2 from "abcdef" and inserting "X" gives length 4 and a rest of 1: "f" moves from 5 to 3, "X"
// goes to 2, and the text is "abXf".
void CString::Splice(int position, int removed, std::u16string_view inserted) {
    if (removed == 0 && inserted.empty()) {
        return;
    }
    const std::size_t kept = static_cast<std::size_t>(GetLength() - removed);
    const int length = CheckedLength(kept + inserted.size());
    const int rest = GetLength() - position - removed;
    // std::less orders even pointers into unrelated blocks, for which the built-in comparison
    // promises no result.
    const std::less<const WCHAR*> before;
    const bool fromThisText = !before(inserted.data(), text_) && before(inserted.data(), text_ + GetLength() + 1);
    // A piece of this text could be overwritten by the move below before it is read, so it takes
    // the way through a new block.
    if (IsOwn() && length <= HeaderOf(text_)->capacity && (!fromThisText || inserted.empty())) {
        // The rest must move before the new units are written, or they would overwrite it. The two
        // places may overlap, which move allows.
        std::char_traits<WCHAR>::move(text_ + position + inserted.size(), text_ + position + removed,
                                      static_cast<std::size_t>(rest));
        std::copy(inserted.begin(), inserted.end(), text_ + position);
    } else {
        // A text that grows gets half as much again, so 100 units reserve 150 and repeated
        // appending rarely allocates. First fills and shrinking copies get just their length.
        const bool grows = GetLength() > 0 && length > GetLength();
        WCHAR* changed = Allocate(grows ? std::min(length + length / 2, kMaxCapacity) : length);
        WCHAR* end = std::copy_n(text_, position, changed);
        end = std::copy(inserted.begin(), inserted.end(), end);
        std::copy_n(text_ + position + removed, rest, end);
        // Only now may the old block go: the kept parts, and perhaps the inserted piece, were read
        // from it.
        Release();
        text_ = changed;
    }
    HeaderOf(text_)->length = length;
    text_[length] = 0;
}
