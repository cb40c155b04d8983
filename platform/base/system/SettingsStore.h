#pragma once

#include <sys/types.h>

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/files/HostFile.h"
#include "platform/base/text/Characters.h"
#include "platform/base/text/String.h"

struct SettingsValue {
    DWORD type = 0;
    std::vector<BYTE> data;
};

/// Names of keys and values do not depend on case; their first spelling is kept.
struct SettingsNameOrder {
    bool operator()(const CString& left, const CString& right) const {
        return CompareWithoutCase(left.View(), right.View()) < 0;
    }
};
using SettingsValues = std::map<CString, SettingsValue, SettingsNameOrder>;

/// Keys with values, in a file that several programs read and change at the same time.
///
/// The file is a log: each change is one record with its length and checksum, put behind the others under a lock. So a
/// change costs one small write, nobody overwrites what somebody else has changed, and a program that dies in the
/// middle leaves at most an unfinished last record, which does not count and is cut off by the next one who writes.
/// When most of the log is history, it is written anew into a second file, which then takes the first one's place.
///
/// Functions that change something answer 0 or the error's number. Paths have "\" between their keys.
class SettingsStore {
public:
    /// The file need not be there yet; its folder must. Without a name nothing is read or written.
    explicit SettingsStore(std::string file) : file_(std::move(file)) {}

    /// Takes in what other programs have written.
    void Refresh();

    /// Null if there is no such key.
    const SettingsValues* FindKey(const CString& path) const;
    /// The names of the keys directly below, sorted. Valid until the next call.
    const std::vector<CString>& GetSubkeys(const CString& path) const;

    /// Makes the keys above it too.
    DWORD CreateKey(const CString& path);
    /// With its values and all keys below.
    DWORD DeleteKey(const CString& path);
    DWORD SetValue(const CString& path, const CString& name, const SettingsValue& value);
    DWORD DeleteValue(const CString& path, const CString& name);

    /// Waits until what was written would also survive a power failure.
    void Sync();

private:
    enum class Change : BYTE { CreateKey, DeleteKey, SetValue, DeleteValue };
    struct Record {
        Change change = Change::CreateKey;
        CString path;
        CString name;
        SettingsValue value;
    };
    template <class Stream>
    friend void VisitFields(Stream& stream, SettingsStore::Record& record);

    void Apply(const Record& record);
    DWORD Write(const Record& record);
    void UseLog(HostFile log);
    /// Of a log that is `size` bytes long.
    void ReadNewRecords(std::size_t size);
    /// Replaces the log by the shortest one with the same content.
    void Compact();
    static std::string Pack(const Record& record);

    std::string file_;
    HostFile log_;
    ino_t node_ = 0;  ///< which file the log is
    dev_t device_ = 0;
    std::size_t end_ = 0;  ///< of the last whole record that was taken in
    std::size_t compactAt_ = 0;
    bool isSynced_ = true;
    std::map<CString, SettingsValues, SettingsNameOrder> keys_;

    /// What was asked for last: who goes through the keys asks for each of them by its number.
    struct Listing {
        CString path;
        std::vector<CString> names;
    };
    mutable std::optional<Listing> listed_;
};
