/*
 * Writes objects, classes, texts and counts through a buffer to a CFile and reads them back in the
 * same order. Classes and objects share one numbering, counted up as they first appear: stored_
 * maps a pointer to its number when storing, loaded_ holds the entry under that number when
 * loading, so both sides must add entries in step. A first mention carries the content, a later
 * one is just a tag with the number. When loading, next_ and end_ bound the unread bytes; when
 * storing, next_ tells how much of the buffer is filled.
 */
#include "platform/base/objects/Archive.h"

#include <algorithm>
#include <cstring>
#include <memory>

namespace {

// Tags of objects and classes. An index that does not fit into 15 bits follows as 32 bits.
constexpr WORD kNullTag = 0;
constexpr WORD kNewClassTag = 0xFFFF;
constexpr WORD kClassBit = 0x8000;
constexpr WORD kLongIndex = 0x7FFF;
constexpr DWORD kLongClassBit = 0x80000000;

constexpr WORD kLongCount = 0xFFFF;

/// Before a text: "16-bit units follow", then the length, longer forms behind an escape of all ones.
constexpr BYTE kUnicodeMark[] = {0xFF, 0xFE, 0xFF};
constexpr BYTE kLongLength = 0xFF;
constexpr WORD kVeryLongLength = 0xFFFF;

constexpr DWORD kLongestClassName = 255;
/// Deeper than any program's data, and far from the end of the stack.
constexpr int kDeepestObject = 1000;

[[noreturn]] void Throw(int cause) {
    throw CArchiveException(cause);
}

}  // namespace

CArchive::CArchive(CFile* file, UINT mode, int bufferSize)
    : file_(file), mode_(mode), buffer_(static_cast<std::size_t>(std::max(bufferSize, 128))) {
    // Number 0 is the null tag, so real entries start at 1, as they do in stored_.
    loaded_.emplace_back();  // null
}

CArchive::~CArchive() {
    if (file_ && !(mode_ & bNoFlushOnDelete)) {
        // An exception must not leave a destructor, so a failed last write goes unreported here.
        // Who needs to know calls Close first.
        try {
            Close();
        } catch (const std::exception&) {
            Abort();
        }
    }
}

UINT CArchive::Read(void* buffer, UINT count) {
    if (IsStoring()) {
        Throw(CArchiveException::writeOnly);
    }
    auto* target = static_cast<BYTE*>(buffer);
    UINT done = 0;
    while (done < count) {
        if (next_ == end_) {
            const UINT left = count - done;
            // With a buffer of 4096, 100 bytes left in it and 5000 wanted, 100 are copied and the
            // other 4900 are read straight into the target.
            if (left >= buffer_.size()) {
                return done + file_->Read(target + done, left);
            }
            next_ = 0;
            end_ = file_->Read(buffer_.data(), static_cast<UINT>(buffer_.size()));
            if (end_ == 0) {
                break;
            }
        }
        const auto step = static_cast<UINT>(std::min<std::size_t>(end_ - next_, count - done));
        std::memcpy(target + done, buffer_.data() + next_, step);
        next_ += step;
        done += step;
    }
    return done;
}

void CArchive::ReadExactly(void* buffer, UINT count) {
    if (Read(buffer, count) != count) {
        Throw(CArchiveException::endOfFile);
    }
}

void CArchive::Write(const void* buffer, UINT count) {
    if (IsLoading()) {
        Throw(CArchiveException::readOnly);
    }
    // What is buffered goes out first, so that the order in the file is kept even when the new
    // bytes bypass the buffer. With 4000 of 4096 filled, 200 more write out the 4000 and then
    // start the buffer anew.
    if (count > buffer_.size() - next_) {
        WriteBuffer();
    }
    if (count > buffer_.size()) {
        file_->Write(buffer, count);
    } else if (count > 0) {
        std::memcpy(buffer_.data() + next_, buffer, count);
        next_ += count;
    }
}

// When loading, the file moves back by the unread part: next_ 100 and end_ 4096 give an offset of
// -3996.
void CArchive::Flush() {
    if (IsStoring()) {
        WriteBuffer();
    } else if (next_ != end_) {
        // What was read ahead belongs to whoever reads the file next.
        file_->Seek(static_cast<LONGLONG>(next_) - static_cast<LONGLONG>(end_), CFile::current);
        next_ = end_ = 0;
    }
}

// Lets go of the file without closing it. If Flush throws, file_ stays set.
void CArchive::Close() {
    Flush();
    file_ = nullptr;
}

void CArchive::Abort() {
    file_ = nullptr;
    next_ = end_ = 0;
}

DWORD_PTR CArchive::ReadCount() {
    WORD shortCount = 0;
    *this >> shortCount;
    DWORD count = shortCount;
    if (shortCount == kLongCount) {
        *this >> count;
    }
    // Takes each counted item to need at least one byte, so a damaged count fails before the
    // caller makes room for it.
    if (count > BytesLeft()) {
        Throw(CArchiveException::endOfFile);
    }
    return count;
}

void CArchive::WriteCount(DWORD_PTR count) {
    if (count > ~DWORD{0}) {
        throw CNotSupportedException();
    }
    // 65535 itself already takes the long form, since as a short count it is the escape.
    if (count < kLongCount) {
        *this << static_cast<WORD>(count);
    } else {
        *this << kLongCount << static_cast<DWORD>(count);
    }
}

CObject* CArchive::ReadObject(const CRuntimeClass* expected) {
    const Tag tag = ReadTag();
    if (tag.isClass) {
        UINT schema = 0;
        const CRuntimeClass* runtimeClass = ReadClassAfter(tag, expected, schema);
        return ReadNewObject(runtimeClass, schema);
    }
    if (tag.index == kNullTag) {
        return nullptr;
    }
    // The entry has no object if the number belongs to a class or to an object whose loading
    // failed. A repeated reference yields the same pointer again, so the caller must not delete it
    // once per reference.
    CObject* object = tag.index < loaded_.size() ? loaded_[tag.index].object : nullptr;
    if (!object) {
        Throw(CArchiveException::badIndex);
    }
    if (expected && !object->IsKindOf(expected)) {
        Throw(CArchiveException::badClass);
    }
    return object;
}

CObject* CArchive::ReadUnsharedObject(const CRuntimeClass* expected) {
    const Tag tag = ReadTag();
    if (!tag.isClass && tag.index == kNullTag) {
        return nullptr;
    }
    // A reference to an earlier object is refused, so what comes back is newly created.
    if (!tag.isClass) {
        Throw(CArchiveException::badIndex);
    }
    UINT schema = 0;
    const CRuntimeClass* runtimeClass = ReadClassAfter(tag, expected, schema);
    return ReadNewObject(runtimeClass, schema);
}

void CArchive::WriteObject(const CObject* object) {
    if (!object) {
        WriteTag({false, kNullTag});
        return;
    }
    if (const auto known = stored_.find(object); known != stored_.end()) {
        WriteTag({false, known->second});
        return;
    }
    // The class takes its number before the object: the first object stored gets 2 and its class
    // 1. The object is entered before Serialize, so that a reference back to it from its own
    // content becomes a tag and not an endless recursion.
    WriteClass(object->GetRuntimeClass());
    stored_.emplace(object, static_cast<DWORD>(stored_.size()) + 1);
    const_cast<CObject*>(object)->Serialize(*this);
}

CRuntimeClass* CArchive::ReadClass(const CRuntimeClass* expected) {
    const Tag tag = ReadTag();
    if (!tag.isClass) {
        Throw(CArchiveException::badIndex);
    }
    return ReadClassAfter(tag, expected, objectSchema_);
}

void CArchive::WriteClass(const CRuntimeClass* runtimeClass) {
    if (runtimeClass->m_wSchema == kNoSchema) {
        throw CNotSupportedException();
    }
    if (const auto known = stored_.find(runtimeClass); known != stored_.end()) {
        WriteTag({true, known->second});
        return;
    }
    const std::string_view name = runtimeClass->m_lpszClassName;
    WriteTag({true, kNewClass});
    *this << static_cast<WORD>(runtimeClass->m_wSchema) << static_cast<WORD>(name.size());
    Write(name.data(), static_cast<UINT>(name.size()));
    stored_.emplace(runtimeClass, static_cast<DWORD>(stored_.size()) + 1);
}

// The length counts 16-bit units: 254 is one byte, 300 is 0xFF and the word 0x012C, and 65535 is
// 0xFF, 0xFFFF and 32 bits.
CArchive& CArchive::operator<<(const CString& text) {
    const auto length = static_cast<DWORD>(text.GetLength());
    Write(kUnicodeMark, sizeof kUnicodeMark);
    if (length < kLongLength) {
        *this << static_cast<BYTE>(length);
    } else if (length < kVeryLongLength) {
        *this << kLongLength << static_cast<WORD>(length);
    } else {
        *this << kLongLength << kVeryLongLength << length;
    }
    Write(text.GetString(), length * sizeof(WCHAR));
    return *this;
}

CArchive& CArchive::operator>>(CString& text) {
    BYTE mark[sizeof kUnicodeMark];
    BYTE shortLength = 0;
    ReadExactly(mark, sizeof mark);
    if (std::memcmp(mark, kUnicodeMark, sizeof mark) != 0) {
        Throw(CArchiveException::badIndex);
    }
    *this >> shortLength;
    DWORD length = shortLength;
    if (shortLength == kLongLength) {
        WORD longLength = 0;
        *this >> longLength;
        length = longLength;
        if (longLength == kVeryLongLength) {
            *this >> length;
        }
    }
    if (length > BytesLeft() / sizeof(WCHAR)) {
        Throw(CArchiveException::endOfFile);
    }
    // Filled apart from `text`, which keeps its old value if reading fails.
    CString result;
    if (length > 0) {
        ReadExactly(result.GetBufferSetLength(static_cast<int>(length)), length * sizeof(WCHAR));
    }
    text = std::move(result);
    return *this;
}

CArchive& CArchive::operator<<(const CObject* object) {
    WriteObject(object);
    return *this;
}

CArchive& CArchive::operator>>(CObject*& object) {
    object = ReadObject(nullptr);
    return *this;
}

CArchive::Tag CArchive::ReadTag() {
    WORD tag = 0;
    *this >> tag;
    if (tag == kNewClassTag) {
        return {true, kNewClass};
    }
    if (tag != kLongIndex) {
        return {(tag & kClassBit) != 0, static_cast<DWORD>(tag & ~kClassBit)};
    }
    DWORD longTag = 0;
    *this >> longTag;
    return {(longTag & kLongClassBit) != 0, longTag & ~kLongClassBit};
}

// The short form ends at 0x7FFE, because 0x7FFF announces the long one and, with the class bit,
// would read as the 0xFFFF of a new class. Class 1 is 0x8001, object 2 is 0x0002, and object 32767
// is 0x7FFF followed by 0x00007FFF.
void CArchive::WriteTag(Tag tag) {
    if (tag.index == kNewClass) {
        *this << kNewClassTag;
    } else if (tag.index < kLongIndex) {
        *this << static_cast<WORD>(tag.index | (tag.isClass ? kClassBit : 0));
    } else {
        *this << kLongIndex << (tag.index | (tag.isClass ? kLongClassBit : 0));
    }
}

CRuntimeClass* CArchive::ReadClassAfter(Tag tag, const CRuntimeClass* expected, UINT& schema) {
    CRuntimeClass* runtimeClass = nullptr;
    if (tag.index == kNewClass) {
        runtimeClass = ReadNewClass(schema);
        // Entered at once, before the object that follows, as WriteClass does. The schema is kept
        // because later mentions of the class do not repeat it.
        loaded_.push_back({nullptr, runtimeClass, schema});
    } else if (tag.index < loaded_.size() && loaded_[tag.index].runtimeClass) {
        runtimeClass = loaded_[tag.index].runtimeClass;
        schema = loaded_[tag.index].schema;
    } else {
        Throw(CArchiveException::badIndex);
    }
    if (expected && !runtimeClass->IsDerivedFrom(expected)) {
        Throw(CArchiveException::badClass);
    }
    return runtimeClass;
}

CRuntimeClass* CArchive::ReadNewClass(UINT& schema) {
    WORD storedSchema = 0;
    WORD length = 0;
    *this >> storedSchema >> length;
    if (length > kLongestClassName) {
        Throw(CArchiveException::badClass);
    }
    std::string name(length, '\0');
    ReadExactly(name.data(), length);
    CRuntimeClass* runtimeClass = CRuntimeClass::FromName(name.c_str());
    // Classes that are not meant to be stored must not be created by what the data names.
    if (!runtimeClass || runtimeClass->m_wSchema == kNoSchema) {
        Throw(CArchiveException::badClass);
    }
    // A class without the VERSIONABLE_SCHEMA bit reads just its own schema; one with it gets the
    // stored number and has to cope with it.
    if (!(runtimeClass->m_wSchema & VERSIONABLE_SCHEMA) && runtimeClass->m_wSchema != storedSchema) {
        Throw(CArchiveException::badSchema);
    }
    schema = storedSchema;
    return runtimeClass;
}

CObject* CArchive::ReadNewObject(const CRuntimeClass* runtimeClass, UINT schema) {
    std::unique_ptr<CObject> object(runtimeClass->CreateObject());
    if (!object || depth_ == kDeepestObject) {
        Throw(CArchiveException::badClass);
    }
    // Kept as an index and not as a reference, since nested objects add to loaded_ and may move
    // its entries. The object is entered before Serialize, so that its content can refer back to
    // it.
    const std::size_t index = loaded_.size();
    loaded_.push_back({object.get(), nullptr, 0});
    // Nested objects set their own schema; the outer one is put back for the rest of the outer
    // object's data.
    const UINT outerSchema = std::exchange(objectSchema_, schema);
    ++depth_;
    try {
        object->Serialize(*this);
    } catch (...) {
        // The unique_ptr deletes the object, so its number must no longer lead to it.
        loaded_[index].object = nullptr;
        --depth_;
        throw;
    }
    --depth_;
    objectSchema_ = outerSchema;
    return object.release();
}

ULONGLONG CArchive::BytesLeft() const {
    const ULONGLONG length = file_->GetLength();
    const ULONGLONG position = file_->GetPosition();
    // Bytes already buffered lie before the file's position and are added. A position behind the
    // end counts as nothing left instead of wrapping around.
    return end_ - next_ + (length > position ? length - position : 0);
}

void CArchive::WriteBuffer() {
    if (next_ > 0) {
        // next_ is 0 before the file is called, so bytes whose write failed are not written a
        // second time by a later Flush or Close.
        file_->Write(buffer_.data(), static_cast<UINT>(std::exchange(next_, 0)));
    }
}

// Points, sizes and rectangles are stored as bare fields without a tag, so each pair of operators
// must keep the same order.
CArchive& operator<<(CArchive& archive, POINT point) {
    return archive << point.x << point.y;
}

CArchive& operator>>(CArchive& archive, POINT& point) {
    return archive >> point.x >> point.y;
}

CArchive& operator<<(CArchive& archive, SIZE size) {
    return archive << size.cx << size.cy;
}

CArchive& operator>>(CArchive& archive, SIZE& size) {
    return archive >> size.cx >> size.cy;
}

CArchive& operator<<(CArchive& archive, const RECT& rect) {
    return archive << rect.left << rect.top << rect.right << rect.bottom;
}

CArchive& operator>>(CArchive& archive, RECT& rect) {
    return archive >> rect.left >> rect.top >> rect.right >> rect.bottom;
}
