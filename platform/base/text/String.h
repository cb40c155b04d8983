#pragma once

#include <compare>
#include <concepts>
#include <functional>
#include <initializer_list>
#include <string_view>

#include "platform/base/Types.h"
#include "platform/base/text/FormatArgument.h"

/// UTF-16 text. Copies share one buffer until one of them is written to, also between threads. Positions and
/// lengths count 16-bit units; -1 means "not found". Positions outside the text are moved to its ends.
class CString {
public:
    CString() noexcept;
    CString(const CString& other) noexcept;
    CString(CString&& other) noexcept;
    /// Also takes MAKEINTRESOURCE(number): the text is then loaded from the string table.
    CString(LPCWSTR text);
    CString(LPCWSTR text, int length);
    CString(std::u16string_view text);
    explicit CString(WCHAR character, int count = 1);
    /// From UTF-8.
    explicit CString(const char* text);
    ~CString();

    CString& operator=(const CString& other) noexcept;
    CString& operator=(CString&& other) noexcept;
    CString& operator=(LPCWSTR text);
    CString& operator=(std::u16string_view text);
    CString& operator=(WCHAR character);
    CString& operator=(const char* text);

    int GetLength() const { return HeaderOf(text_)->length; }
    bool IsEmpty() const { return GetLength() == 0; }
    void Empty();
    LPCWSTR GetString() const { return text_; }
    operator LPCWSTR() const { return text_; }
    std::u16string_view View() const { return {text_, static_cast<std::size_t>(GetLength())}; }
    /// The terminating zero may be read too.
    WCHAR GetAt(int position) const { return text_[position]; }
    template <std::integral Index>
    WCHAR operator[](Index position) const {
        return text_[position];
    }
    void SetAt(int position, WCHAR character);

    void Append(LPCWSTR text) { operator+=(text); }
    void Append(LPCWSTR text, int length);
    void AppendChar(WCHAR character) { operator+=(character); }
    CString& operator+=(const CString& text);
    CString& operator+=(LPCWSTR text);
    CString& operator+=(std::u16string_view text);
    CString& operator+=(WCHAR character);
    CString& operator+=(const char* text);

    /// Less than, equal to or greater than 0, by code units.
    int Compare(LPCWSTR other) const;
    int CompareNoCase(LPCWSTR other) const;
    /// As the user's language sorts.
    int Collate(LPCWSTR other) const;
    int CollateNoCase(LPCWSTR other) const;

    int Find(WCHAR character, int start = 0) const;
    int Find(LPCWSTR text, int start = 0) const;
    int ReverseFind(WCHAR character) const;
    int FindOneOf(LPCWSTR characters) const;

    CString Mid(int first) const;
    CString Mid(int first, int count) const;
    CString Left(int count) const;
    CString Right(int count) const;
    CString SpanIncluding(LPCWSTR characters) const;
    CString SpanExcluding(LPCWSTR characters) const;
    /// The next piece between any of `separators`, from `position` on, which then stands behind it. Empty pieces
    /// are skipped; after the last one the answer is empty and `position` is -1.
    CString Tokenize(LPCWSTR separators, int& position) const;

    CString& MakeUpper();
    CString& MakeLower();
    CString& MakeReverse();
    CString& Trim();
    CString& Trim(WCHAR character);
    CString& Trim(LPCWSTR characters);
    CString& TrimLeft();
    CString& TrimLeft(WCHAR character);
    CString& TrimLeft(LPCWSTR characters);
    CString& TrimRight();
    CString& TrimRight(WCHAR character);
    CString& TrimRight(LPCWSTR characters);
    /// These answer how many places were changed.
    int Replace(WCHAR old, WCHAR replacement);
    int Replace(LPCWSTR old, LPCWSTR replacement);
    int Remove(WCHAR character);
    /// These answer the new length.
    int Insert(int position, WCHAR character);
    int Insert(int position, LPCWSTR text);
    int Delete(int position, int count = 1);
    void Truncate(int length);

    /// The C library's format language: flags, width, precision (both may be *), sizes h l ll I32 I64, and
    /// d i u x X o c s S p e E f F g G a A %. Numbers always have "." as their decimal sign.
    template <class... Values>
    void Format(LPCWSTR format, const Values&... values) {
        SetFormatted(format, {FormatArgument(values)...});
    }
    /// The format comes from the string table.
    template <class... Values>
    void Format(UINT formatId, const Values&... values) {
        SetFormatted(CString(MAKEINTRESOURCE(formatId)), {FormatArgument(values)...});
    }
    template <class... Values>
    void AppendFormat(LPCWSTR format, const Values&... values) {
        AppendFormatted(format, {FormatArgument(values)...});
    }
    template <class... Values>
    void AppendFormat(UINT formatId, const Values&... values) {
        AppendFormatted(CString(MAKEINTRESOURCE(formatId)), {FormatArgument(values)...});
    }
    void SetFormatted(LPCWSTR format, std::initializer_list<FormatArgument> values);
    void AppendFormatted(LPCWSTR format, std::initializer_list<FormatArgument> values);

    /// Room for at least `capacity` units and a zero, to be written to directly until `ReleaseBuffer`.
    LPWSTR GetBuffer(int capacity = 0);
    LPWSTR GetBufferSetLength(int length);
    /// -1: the text ends at its first zero.
    void ReleaseBuffer(int length = -1);
    void Preallocate(int capacity) { GetBuffer(capacity); }
    void FreeExtra();

    /// From the string table of the module in charge, or of `module`. FALSE and unchanged if there is none.
    BOOL LoadString(UINT id);
    BOOL LoadString(HINSTANCE module, UINT id);

    friend CString operator+(const CString& left, const CString& right) { return Joined(left.View(), right.View()); }
    friend CString operator+(const CString& left, LPCWSTR right) { return Joined(left.View(), ViewOf(right)); }
    friend CString operator+(LPCWSTR left, const CString& right) { return Joined(ViewOf(left), right.View()); }
    friend CString operator+(const CString& left, WCHAR right) { return Joined(left.View(), {&right, 1}); }
    friend CString operator+(WCHAR left, const CString& right) { return Joined({&left, 1}, right.View()); }
    friend bool operator==(const CString& left, const CString& right) { return left.View() == right.View(); }
    friend bool operator==(const CString& left, LPCWSTR right) { return left.View() == ViewOf(right); }
    friend auto operator<=>(const CString& left, const CString& right) { return left.View() <=> right.View(); }
    friend auto operator<=>(const CString& left, LPCWSTR right) { return left.View() <=> ViewOf(right); }
    // A text turns into a pointer by itself, and `std::ranges::less` compares the addresses of whatever does so and has
    // no operator of just this name. All sorting and searching with ranges goes through it.
    friend bool operator<(const CString& left, const CString& right) { return left.View() < right.View(); }

private:
    /// Stands directly before the text.
    struct Header {
        std::int32_t references;
        std::int32_t length;
        std::int32_t capacity;
    };

    static const Header* HeaderOf(const WCHAR* text) { return reinterpret_cast<const Header*>(text) - 1; }
    static Header* HeaderOf(WCHAR* text) { return reinterpret_cast<Header*>(text) - 1; }
    static std::u16string_view ViewOf(LPCWSTR text) { return text ? std::u16string_view(text) : std::u16string_view(); }
    static CString Joined(std::u16string_view left, std::u16string_view right);
    static std::int32_t CheckedLength(std::size_t length);
    static WCHAR* Allocate(int capacity);

    /// Nobody shares the buffer, so it may be written to.
    bool IsOwn() const;
    void Share();
    void Release();
    void Assign(std::u16string_view text);
    /// Every change of length: puts `inserted`, which may be a piece of this text, in the place of `removed` units.
    void Splice(int position, int removed, std::u16string_view inserted);

    WCHAR* text_;
};

template <>
struct std::hash<CString> {
    std::size_t operator()(const CString& text) const { return std::hash<std::u16string_view>()(text.View()); }
};
