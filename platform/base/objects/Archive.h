#pragma once

#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/base/files/File.h"

/// Reads or writes values and objects through a buffer, to be read back by the same program: little-endian numbers of
/// their own size, counts of 16 bits with an escape, texts in UTF-16, and objects with the name and the schema of their
/// class, each of both written once and referred to afterwards.
///
/// Data that is cut, damaged or foreign throws a CArchiveException and never reads astray. Call `Close` after writing:
/// only it can tell that the last bytes did not reach the file.
class CArchive {
public:
    enum Mode { store = 0, load = 1, bNoFlushOnDelete = 2 };

    CArchive(CFile* file, UINT mode, int bufferSize = 4096);
    ~CArchive();
    CArchive(const CArchive&) = delete;
    CArchive& operator=(const CArchive&) = delete;

    BOOL IsLoading() const { return (mode_ & load) != 0; }
    BOOL IsStoring() const { return !IsLoading(); }
    CFile* GetFile() const { return file_; }

    /// Answers fewer bytes than asked for only at the end of the data.
    UINT Read(void* buffer, UINT count);
    void Write(const void* buffer, UINT count);
    /// Throws where `Read` would fall short.
    void ReadExactly(void* buffer, UINT count);
    void Flush();
    void Close();
    /// Forgets what was not written yet.
    void Abort();

    /// A count that is larger than the bytes that are left is an error: each element takes one at least.
    DWORD_PTR ReadCount();
    void WriteCount(DWORD_PTR count);

    /// Null is an object too. What was read once comes again as the same object. A class that is not known, not of the
    /// expected kind or of another schema throws before anything is created. Who reads an object owns it.
    CObject* ReadObject(const CRuntimeClass* expected);
    /// For readers that own or delete each object: one that was read before throws, too.
    CObject* ReadUnsharedObject(const CRuntimeClass* expected);
    void WriteObject(const CObject* object);
    /// The class alone.
    CRuntimeClass* ReadClass(const CRuntimeClass* expected = nullptr);
    void WriteClass(const CRuntimeClass* runtimeClass);
    /// The schema that the object being read was stored with, once; then, and for objects that are read directly, -1.
    UINT GetObjectSchema() { return std::exchange(objectSchema_, kUnknownSchema); }

    template <class Number>
    requires std::is_arithmetic_v<Number> CArchive& operator<<(Number number) {
        Write(&number, sizeof number);
        return *this;
    }
    template <class Number>
    requires std::is_arithmetic_v<Number> CArchive& operator>>(Number& number) {
        ReadExactly(&number, sizeof number);
        return *this;
    }
    CArchive& operator<<(const CString& text);
    CArchive& operator>>(CString& text);
    CArchive& operator<<(const CObject* object);
    CArchive& operator>>(CObject*& object);

private:
    static constexpr UINT kUnknownSchema = ~0u;

    /// What the number before an object or a class says.
    struct Tag {
        bool isClass = false;
        DWORD index = 0;  ///< among what was read or written before; `kNewClass` if the class follows
    };
    static constexpr DWORD kNewClass = ~0u;

    Tag ReadTag();
    void WriteTag(Tag tag);
    CRuntimeClass* ReadClassAfter(Tag tag, const CRuntimeClass* expected, UINT& schema);
    CRuntimeClass* ReadNewClass(UINT& schema);
    CObject* ReadNewObject(const CRuntimeClass* runtimeClass, UINT schema);
    ULONGLONG BytesLeft() const;
    void WriteBuffer();

    CFile* file_;
    UINT mode_;
    std::vector<BYTE> buffer_;
    std::size_t next_ = 0;  ///< where the buffer is read or written
    std::size_t end_ = 0;   ///< of the bytes read ahead

    // Classes and objects share one series of numbers, from 1 on; 0 is null.
    struct Known {
        CObject* object = nullptr;
        CRuntimeClass* runtimeClass = nullptr;
        UINT schema = 0;
    };
    std::vector<Known> loaded_;
    std::unordered_map<const void*, DWORD> stored_;
    UINT objectSchema_ = kUnknownSchema;
    int depth_ = 0;  ///< of objects inside objects
};

CArchive& operator<<(CArchive& archive, POINT point);
CArchive& operator>>(CArchive& archive, POINT& point);
CArchive& operator<<(CArchive& archive, SIZE size);
CArchive& operator>>(CArchive& archive, SIZE& size);
CArchive& operator<<(CArchive& archive, const RECT& rect);
CArchive& operator>>(CArchive& archive, RECT& rect);
