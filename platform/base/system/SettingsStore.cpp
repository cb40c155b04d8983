/*
 * Keeps a tree of keys and values in memory and brings it up to date by replaying the records of
 * an append-only log. A change goes through Write, which takes the lock, calls Refresh to catch
 * up, puts the packed record at end_ and applies it to the map. Readers call Refresh first, then
 * look in keys_. The map, end_ and the identity of the open log belong together: when the file
 * behind the name is another one, all of them start again from nothing.
 */
#include "platform/base/system/SettingsStore.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstring>

#include "platform/base/files/FileRewrite.h"
#include "platform/base/resources/RecordStream.h"
#include "platform/base/system/LastError.h"

namespace {

// Below this size a log is not compacted, however much of it is history.
constexpr std::size_t kSmallLog = 64 * 1024;
constexpr mode_t kOnlyUser = 0600;

// Stands before each body in the log. It is copied as raw memory, so both numbers have the byte
// order of the machine.
struct RecordHeader {
    std::uint32_t size;
    std::uint32_t checksum;
};

/// CRC-32.
std::uint32_t ChecksumOf(std::string_view bytes) {
    // One entry for each value of a byte, worked out at compile time, so that the loop below takes
    // a whole byte per step instead of a bit.
    static constexpr auto kTable = [] {
        std::array<std::uint32_t, 256> table{};
        for (std::uint32_t i = 0; i < table.size(); ++i) {
            std::uint32_t value = i;
            for (int bit = 0; bit < 8; ++bit) {
                value = value >> 1 ^ (value & 1 ? 0xEDB88320 : 0);
            }
            table[i] = value;
        }
        return table;
    }();
    // Starting with all bits set makes leading zero bytes count; from zero they would leave the
    // sum as it is.
    std::uint32_t sum = ~0u;
    for (const char byte : bytes) {
        sum = sum >> 8 ^ kTable[(sum ^ static_cast<unsigned char>(byte)) & 0xFF];
    }
    return ~sum;
}

bool WriteAt(int descriptor, std::string_view bytes, std::size_t offset) {
    while (!bytes.empty()) {
        const ssize_t written = pwrite(descriptor, bytes.data(), bytes.size(), static_cast<off_t>(offset));
        if (written < 0 && errno != EINTR) {
            return false;
        }
        // An interrupted call gives -1, which becomes a step of 0, so the same bytes are tried
        // again at the same offset. A short write moves both on by what was taken.
        const auto step = static_cast<std::size_t>(std::max<ssize_t>(written, 0));
        bytes.remove_prefix(step);
        offset += step;
    }
    return true;
}

// May return less than was asked for, and nothing on an error. ReadNewRecords then sees an
// unfinished record and leaves end_ before it, so a later Refresh reads it again. `end` must not
// be below `offset`, since the difference is unsigned.
std::string ReadBetween(int descriptor, std::size_t offset, std::size_t end) {
    std::string bytes(end - offset, '\0');
    const ssize_t count = pread(descriptor, bytes.data(), bytes.size(), static_cast<off_t>(offset));
    bytes.resize(static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
    return bytes;
}

}  // namespace

// One list of fields serves for reading and for writing, so its order is the format of the log:
// another order would misread the logs that exist. The enum travels as a byte and is put back
// afterwards, which changes nothing when writing.
template <class Stream>
void VisitFields(Stream& stream, SettingsStore::Record& record) {
    auto change = static_cast<BYTE>(record.change);
    stream(change, record.path, record.name, record.value.type, record.value.data);
    record.change = static_cast<SettingsStore::Change>(change);
}

void SettingsStore::Refresh() {
    // Each value that is read asks for this, so it must cost next to nothing where nothing is new.
    struct stat named;
    const bool isThere = stat(file_.c_str(), &named) == 0;
    // A log that was compacted by another program has the same name but another inode. The open
    // descriptor would still show the old file, so the name is looked up each time and compared.
    if (!log_.IsOpen() || !isThere || named.st_ino != node_ || named.st_dev != device_) {
        // Without O_CREAT, so reading a store that does not exist yet leaves no file behind.
        UseLog(HostFile(open(file_.c_str(), O_RDWR | O_CLOEXEC)));
        keys_.clear();
        listed_.reset();
        end_ = 0;
        compactAt_ = kSmallLog;
        // Asked again because `named` may describe a file that was replaced between stat and open;
        // the size below must be that of the log now open.
        if (!log_.IsOpen() || fstat(log_.Get(), &named) != 0) {
            return;
        }
    }
    if (const auto size = static_cast<std::size_t>(named.st_size); size > end_) {
        ReadNewRecords(size);
    }
}

void SettingsStore::UseLog(HostFile log) {
    log_ = std::move(log);
    struct stat status {};
    fstat(log_.Get(), &status);
    node_ = status.st_ino;
    device_ = status.st_dev;
}

const SettingsValues* SettingsStore::FindKey(const CString& path) const {
    const auto found = keys_.find(path);
    return found == keys_.end() ? nullptr : &found->second;
}

const std::vector<CString>& SettingsStore::GetSubkeys(const CString& path) const {
    if (listed_ && listed_->path == path) {
        return listed_->names;
    }
    const CString start = path.IsEmpty() ? path : path + u'\\';
    std::vector<CString>& names = listed_.emplace(Listing{path, {}}).names;
    // Keys with the same beginning stand together in the map, so the walk can start at the first
    // and stop at the first that differs. For "A" it passes "A\B" and "A\B\C": the rests are "B"
    // and "B\C", and only "B" has no further separator. An empty path has an empty start and gives
    // the topmost keys.
    for (auto key = keys_.lower_bound(start); key != keys_.end(); ++key) {
        if (key->first.Left(start.GetLength()).CompareNoCase(start) != 0) {
            break;
        }
        const CString rest = key->first.Mid(start.GetLength());
        if (!rest.IsEmpty() && rest.Find(u'\\') < 0) {
            names.push_back(rest);
        }
    }
    return names;
}

DWORD SettingsStore::CreateKey(const CString& path) {
    return Write({Change::CreateKey, path, {}, {}});
}

DWORD SettingsStore::DeleteKey(const CString& path) {
    return Write({Change::DeleteKey, path, {}, {}});
}

DWORD SettingsStore::SetValue(const CString& path, const CString& name, const SettingsValue& value) {
    return Write({Change::SetValue, path, name, value});
}

DWORD SettingsStore::DeleteValue(const CString& path, const CString& name) {
    return Write({Change::DeleteValue, path, name, {}});
}

void SettingsStore::Sync() {
    // Only a write of this object clears the flag, so repeated calls without a change cost no disk
    // access.
    if (!isSynced_ && log_.IsOpen()) {
        fdatasync(log_.Get());
        isSynced_ = true;
    }
}

void SettingsStore::Apply(const Record& record) {
    // Any change may alter the list of subkeys, so the remembered one goes first.
    listed_.reset();
    switch (record.change) {
        case Change::CreateKey:
        case Change::SetValue: {
            auto key = keys_.find(record.path);
            if (key == keys_.end()) {
                // For "A\B\C" this adds "A" and "A\B". Keys that are there keep their values. A
                // key that is found needs no such walk, because its parents were added with it and
                // deleting a parent deletes it too.
                for (int end = record.path.Find(u'\\'); end >= 0; end = record.path.Find(u'\\', end + 1)) {
                    keys_.try_emplace(record.path.Left(end));
                }
                key = keys_.try_emplace(record.path).first;
            }
            if (record.change == Change::SetValue) {
                key->second[record.name] = record.value;
            }
            break;
        }
        case Change::DeleteKey:
            // The list is copied because each nested call resets listed_, which owns the names
            // being walked through.
            for (const CString& subkey : std::vector(GetSubkeys(record.path))) {
                Apply({Change::DeleteKey, record.path + u'\\' + subkey, {}, {}});
            }
            keys_.erase(record.path);
            break;
        case Change::DeleteValue:
            if (const auto key = keys_.find(record.path); key != keys_.end()) {
                key->second.erase(record.name);
            }
            break;
    }
}

DWORD SettingsStore::Write(const Record& record) {
    if (file_.empty()) {
        return ERROR_PATH_NOT_FOUND;
    }
    // A file of its own carries the lock, since the log itself may be replaced.
    const HostFile lock(open((file_ + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, kOnlyUser));
    if (!lock.IsOpen() || flock(lock.Get(), LOCK_EX) != 0) {
        return ErrorFromHost(errno);
    }
    // Must come after the lock: only then does end_ stay the end of the last whole record until
    // the new one is written. Without it the ftruncate below would cut off what others have added.
    Refresh();
    if (!log_.IsOpen()) {
        UseLog(HostFile(open(file_.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, kOnlyUser)));
        if (!log_.IsOpen()) {
            return ErrorFromHost(errno);
        }
    }
    const std::string packed = Pack(record);
    // Cuts off what a dying program left unfinished, or, afterwards, this one on a full disk.
    if (ftruncate(log_.Get(), static_cast<off_t>(end_)) != 0 || !WriteAt(log_.Get(), packed, end_)) {
        // Taken before the second ftruncate, which may set errno anew.
        const DWORD error = ErrorFromHost(errno);
        [[maybe_unused]] const int cut = ftruncate(log_.Get(), static_cast<off_t>(end_));
        return error;
    }
    end_ += packed.size();
    isSynced_ = false;
    // end_ already lies behind this record, so Refresh will not read it; the map has to get it
    // here.
    Apply(record);
    if (end_ > compactAt_) {
        Compact();
    }
    return ERROR_SUCCESS;
}

void SettingsStore::ReadNewRecords(std::size_t size) {
    const std::string bytes = ReadBetween(log_.Get(), end_, size);
    std::string_view rest = bytes;
    RecordHeader header;
    while (rest.size() > sizeof header) {
        // Records have any length, so a header may lie at an unaligned address and is copied out
        // instead of being cast.
        std::memcpy(&header, rest.data(), sizeof header);
        // substr stops at the end of the text. If the header says 100 and only 40 bytes follow,
        // the body has 40 and the comparison below finds the record unfinished.
        const std::string_view body = rest.substr(sizeof header, header.size);
        if (body.size() != header.size || ChecksumOf(body) != header.checksum) {
            return;  // unfinished: being written, or left by a program that died
        }
        try {
            Record record;
            RecordReader reader(std::as_bytes(std::span(body)));
            reader(record);
            Apply(record);
        } catch (const std::runtime_error&) {
            // whole, but of a kind that only a newer program knows
        }
        // Also done for a record that could not be understood; otherwise end_ would stay before it
        // and the next Write would cut it off.
        rest.remove_prefix(sizeof header + body.size());
        end_ += sizeof header + body.size();
    }
}

// Runs within Write, under its lock and after Refresh, so the map holds what the log says.
// CreateKey is written for each key because one without values would otherwise be lost.
void SettingsStore::Compact() {
    std::string content;
    for (const auto& [path, values] : keys_) {
        content += Pack({Change::CreateKey, path, {}, {}});
        for (const auto& [name, value] : values) {
            content += Pack({Change::SetValue, path, name, value});
        }
    }
    // rename replaces a symbolic link itself, not the file it points to, so the work is done
    // beside the file at its end.
    const std::string oldFile = FollowLinks(file_);
    const std::string newFile = oldFile + ".new";
    HostFile compacted(open(newFile.c_str(), O_RDWR | O_CREAT | O_TRUNC | O_CLOEXEC, kOnlyUser));
    // The order matters: the content reaches the disk before the name is moved to it. After a
    // failure or a power cut the name still leads to a whole log.
    const bool isComplete = compacted.IsOpen() && WriteAt(compacted.Get(), content, 0) && fsync(compacted.Get()) == 0 &&
                            rename(newFile.c_str(), oldFile.c_str()) == 0;
    if (isComplete) {
        UseLog(std::move(compacted));
        end_ = content.size();
    }
    // If it did not work the long log serves as well; either way it is not tried at every change.
    compactAt_ = std::max(kSmallLog, 2 * end_);
}

std::string SettingsStore::Pack(const Record& record) {
    RecordWriter writer;
    writer(record);
    const std::string_view body(reinterpret_cast<const char*>(writer.Bytes().data()), writer.Bytes().size());
    const RecordHeader header{static_cast<std::uint32_t>(body.size()), ChecksumOf(body)};
    std::string packed(reinterpret_cast<const char*>(&header), sizeof header);
    packed += body;
    return packed;
}
