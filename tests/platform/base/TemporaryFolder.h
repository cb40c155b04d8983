#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "platform/base/files/Path.h"

/// A folder of its own for each test, gone afterwards.
class TemporaryFolder : public testing::Test {
protected:
    TemporaryFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "base-test-XXXXXX").string();
        folder_ = mkdtemp(name.data());
    }
    ~TemporaryFolder() override { std::filesystem::remove_all(folder_); }

    const std::filesystem::path& Host() const { return folder_; }
    /// As a program writes it.
    CString Path(const CString& name) const { return FromHostPath(folder_.string()) + u'\\' + name; }

private:
    std::filesystem::path folder_;
};
