/*
 * Expands compressed bytes to UTF-16LE in one pass, as a small state machine. A Reader keeps the
 * mode, the active window and the eight movable windows, and read() hands each step to the reader
 * of the current mode. Tags change that state, so what a byte means depends on those before it,
 * and reading can't start in the middle. A reserved tag, an undefined window or a missing operand
 * ends it with false.
 */
#include "engine/values/Scsu.h"

#include <array>
#include <cstdint>

namespace engine {

namespace {

// Tags of the single-byte mode
constexpr std::uint8_t quoteWindow = 0x01;  // to 0x08
constexpr std::uint8_t defineExtended = 0x0B;
constexpr std::uint8_t reserved = 0x0C;
constexpr std::uint8_t quoteUnicode = 0x0E;
constexpr std::uint8_t changeToUnicode = 0x0F;
constexpr std::uint8_t changeWindow = 0x10;  // to 0x17
constexpr std::uint8_t defineWindow = 0x18;  // to 0x1F

// Tags of the Unicode mode
constexpr std::uint8_t unicodeChangeWindow = 0xE0;  // to 0xE7
constexpr std::uint8_t unicodeDefineWindow = 0xE8;  // to 0xEF
constexpr std::uint8_t unicodeQuote = 0xF0;
constexpr std::uint8_t unicodeDefineExtended = 0xF1;
constexpr std::uint8_t unicodeReserved = 0xF2;

constexpr std::size_t windowCount = 8;
constexpr std::uint32_t halfWindow = 0x80;

// These never move and are reached only by quoting.
constexpr std::array<std::uint32_t, windowCount> staticWindows{0x0000, 0x0080, 0x0100, 0x0300,
                                                               0x2000, 0x2080, 0x2100, 0x3000};

/// Where a window starts that is defined by this byte; 0 = there is none.
std::uint32_t windowStart(std::uint8_t byte) {
    constexpr std::array<std::uint32_t, 7> special{0x00C0, 0x0250, 0x0370, 0x0530, 0x3040, 0x30A0, 0xFF60};  // F9 on
    if (byte >= 0xF9) {
        return special[byte - 0xF9u];
    }
    if (byte < 0x68) {
        return byte * halfWindow;
    }
    return byte < 0xA8 ? byte * halfWindow + 0xAC00 : 0;
}

// Holds the output by reference and the input as a view, so both must outlive it.
class Reader {
public:
    Reader(std::string& out, std::string_view bytes) : out_(out), bytes_(bytes) {}

    bool read() {
        while (at_ < bytes_.size()) {
            if (!(isUnicode_ ? readUnicode() : readSingle())) {
                return false;
            }
        }
        return true;
    }

private:
    bool readSingle() {
        const std::uint8_t byte = next();
        if (byte >= halfWindow) {
            // With the first window at 0x80, the byte 0xE9 becomes U+00E9.
            append(windows_[active_] + byte - halfWindow);
        } else if (byte >= 0x20 || byte == 0 || byte == '\t' || byte == '\n' || byte == '\r') {
            append(byte);
        } else if (byte >= quoteWindow && byte < quoteWindow + windowCount) {
            if (!has(1)) {
                return false;
            }
            const std::size_t window = byte - quoteWindow;
            const std::uint8_t quoted = next();
            // Quoting takes one character from a window and leaves the active one as it was. The
            // upper bit of the operand chooses between static and movable windows.
            append(quoted < halfWindow ? staticWindows[window] + quoted : windows_[window] + quoted - halfWindow);
        } else if (byte == quoteUnicode) {
            return appendUnit();
        } else if (byte == changeToUnicode) {
            // The larger tags are tested first, so each range needs just its lower bound.
            isUnicode_ = true;
        } else if (byte >= defineWindow) {
            return define(byte - defineWindow);
        } else if (byte >= changeWindow) {
            active_ = byte - changeWindow;
        } else if (byte == defineExtended) {
            return defineFar();
        } else {
            // The tests above leave no other byte below 0x20.
            static_assert(reserved == 0x0C);
            return false;
        }
        return true;
    }

    bool readUnicode() {
        // Looked at without moving on, because a byte that is no tag is the first half of a unit.
        const auto byte = static_cast<std::uint8_t>(bytes_[at_]);
        if (byte < unicodeChangeWindow || byte > unicodeReserved) {
            return appendUnit();
        }
        ++at_;
        // Needed for units whose high byte would be taken for a tag.
        if (byte == unicodeQuote) {
            return appendUnit();
        }
        if (byte == unicodeReserved) {
            return false;
        }
        // The tags that remain all lead back to the single-byte mode.
        isUnicode_ = false;
        if (byte == unicodeDefineExtended) {
            return defineFar();
        }
        if (byte >= unicodeDefineWindow) {
            return define(byte - unicodeDefineWindow);
        }
        active_ = byte - unicodeChangeWindow;
        return true;
    }

    bool define(std::size_t window) {
        if (!has(1)) {
            return false;
        }
        active_ = window;
        windows_[window] = windowStart(next());
        return windows_[window] != 0;
    }

    /// A window beyond the first 65,536 characters: three bits for its number, thirteen for its place.
    bool defineFar() {
        if (!has(2)) {
            return false;
        }
        const std::uint8_t high = next();
        active_ = high >> 5;
        // The bytes 0x01 and 0xEC put window 0 at 0x10000 + 0x80 * 0x1EC, which is U+1F600.
        windows_[active_] = 0x10000 + halfWindow * ((high & 0x1Fu) << 8 | next());
        return true;
    }

    bool appendUnit() {
        if (!has(2)) {
            return false;
        }
        // Read in a statement of its own, since the operands of | have no fixed order. The high
        // byte comes first here, but last in the output.
        const std::uint8_t high = next();
        append(static_cast<std::uint32_t>(high) << 8 | next());
        return true;
    }

    void append(std::uint32_t code) {
        if (code >= 0x10000) {
            // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 leaves after the shift. U+1F600 becomes
            // D83D and DE00.
            append(0xD7C0 + (code >> 10));
            code = 0xDC00 | (code & 0x3FF);
        }
        out_ += static_cast<char>(code);
        out_ += static_cast<char>(code >> 8);
    }

    // The position never passes the end, so the subtraction can't wrap.
    bool has(std::size_t count) const { return bytes_.size() - at_ >= count; }
    std::uint8_t next() { return static_cast<std::uint8_t>(bytes_[at_++]); }

    std::string& out_;
    std::string_view bytes_;
    std::size_t at_ = 0;
    bool isUnicode_ = false;
    std::size_t active_ = 0;
    // The windows that the scheme prescribes at the start of a text.
    std::array<std::uint32_t, windowCount> windows_{0x0080, 0x00C0, 0x0400, 0x0600, 0x0900, 0x3040, 0x30A0, 0xFF00};
};

}  // namespace

bool appendFromScsu(std::string& out, std::string_view compressed) {
    return Reader(out, compressed).read();
}

}  // namespace engine
