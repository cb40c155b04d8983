#pragma once

#include <string>

#include "platform/base/files/HostFile.h"
#include "platform/base/text/String.h"

/// Gives a file new content, or none at all: that is written apart and takes the old one's place when it is whole. All
/// else about the file stays: the links that lead to it, its other names, its owner and its rights.
///
/// The operations answer 0 or the host's error number.
class FileRewrite {
public:
    FileRewrite() = default;
    ~FileRewrite() { Drop(); }
    FileRewrite(const FileRewrite&) = delete;
    FileRewrite& operator=(const FileRewrite&) = delete;

    /// Takes a path of the host; the file need not be there yet. One that is write-protected is refused, also to those
    /// whom the host would let write it.
    int Begin(const std::string& path);
    /// The file that takes the new content; it is there and empty. Devices and pipes take it themselves.
    const std::string& DraftPath() const { return draftPath_; }
    /// To be called when the draft is written and closed.
    int Finish();
    /// For the user, when `Finish` has failed with the old file half overwritten: names the file that has all the new
    /// content. Else empty.
    CString DescribeRescue() const;
    /// Leaves everything as it was.
    void Drop();

private:
    bool MakeDraftIn(const std::string& folder, unsigned rights);
    int CopyDraft();

    std::string path_;  ///< the file itself, where a link led to it
    std::string draftPath_;
    std::string rescuePath_;  ///< the draft, once it has to stay because the file is damaged
    HostFile draft_;          ///< not open for a device
    bool isNew_ = false;
    bool canReplace_ = false;  ///< the draft has all that the old file has, and may be put in its place
};

/// The file to which a path leads over links, be it there or not.
std::string FollowLinks(const std::string& path);
