#pragma once

/// Owns a file descriptor of the host.
class HostFile {
public:
    HostFile() = default;
    explicit HostFile(int descriptor) : descriptor_(descriptor) {}
    HostFile(HostFile&& other) noexcept : descriptor_(other.Release()) {}
    HostFile& operator=(HostFile&& other) noexcept;
    ~HostFile();

    bool IsOpen() const { return descriptor_ >= 0; }
    int Get() const { return descriptor_; }
    /// False, with the reason in `errno`, where the host tells only now that it could not write.
    bool Close();

private:
    int Release();

    int descriptor_ = -1;
};
