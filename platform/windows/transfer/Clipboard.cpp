/*
 * Implements the clipboard calls over one shared State, whose entries are either the program's own
 * data or copies fetched from another program. New contents are made in a fixed order:
 * OpenClipboard, EmptyClipboard, SetClipboardData for each format, then CloseClipboard, which
 * hands the desktop an OwnOffer. HasOwnData tells which kind of contents count; once the desktop
 * holds something else, the next OpenClipboard throws the old entries away. State owns the blocks
 * in its entries and releases them with FreeData.
 */
#include "platform/windows/transfer/Clipboard.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <vector>

#include "platform/desktop/Clipboard.h"
#include "platform/windows/transfer/ClipboardFormats.h"
#include "platform/windows/tree/Window.h"

namespace {

struct Entry {
    UINT format;
    HGLOBAL block;  ///< null for a format without data
};

struct State {
    bool open = false;
    bool changed = false;  ///< since it was opened
    HWND opener = nullptr;
    HWND owner = nullptr;    ///< whose contents they are
    int contentsNumber = 0;  ///< of the program's own contents on the desktop's clipboard
    /// What the program put there, or what was fetched from another program since the clipboard was opened.
    std::vector<Entry> entries;

    // The pointer is good only until entries grows or is cleared.
    Entry* Find(UINT format) {
        const auto found = std::ranges::find(entries, format, &Entry::format);
        return found != entries.end() ? &*found : nullptr;
    }
    void Clear() {
        for (const Entry& entry : entries) {
            windows::FreeData(entry.format, entry.block);
        }
        entries.clear();
    }
};

State& Shared() {
    static State state;
    return state;
}

/// Own data serves as it was given; the desktop is asked for the rest.
bool HasOwnData() {
    // Between a change and CloseClipboard the desktop knows nothing of the new data, so `changed`
    // has to speak for it.
    return Shared().changed || desktop::Clipboard::Holds(Shared().contentsNumber);
}

/// What other programs see of the entries. Large ones are only turned into their formats if anybody asks.
class OwnOffer : public desktop::Offer {
public:
    explicit OwnOffer(const std::vector<Entry>& entries) {
        for (const Entry& entry : entries) {
            // Narrow text says nothing that wide text does not.
            if (entry.block && !(entry.format == CF_TEXT && Shared().Find(CF_UNICODETEXT))) {
                // Only the type and the number are noted. Read looks the block up in Shared() when
                // it is asked, so the entries have to stay after CloseClipboard.
                offered_.emplace_back(windows::MimeType(entry.format), entry.format);
            }
        }
    }
    std::vector<std::string> Types() const override {
        std::vector<std::string> types;
        std::ranges::copy(offered_ | std::views::keys, std::back_inserter(types));
        return types;
    }
    std::vector<std::byte> Read(std::string_view type) const override {
        const auto found = std::ranges::find(offered_, type, &std::pair<std::string, UINT>::first);
        const Entry* entry = found != offered_.end() ? Shared().Find(found->second) : nullptr;
        return entry ? windows::ToTransferPart(entry->format, entry->block).bytes : std::vector<std::byte>();
    }

private:
    std::vector<std::pair<std::string, UINT>> offered_;
};

}  // namespace

BOOL OpenClipboard(HWND owner) {
    State& state = Shared();
    // An opener that is no longer a window does not count, or a clipboard it left open would stay
    // shut to the others.
    if (state.open && state.opener != owner && IsWindow(state.opener)) {
        return FALSE;
    }
    // Reset before HasOwnData is asked, whose answer then depends on the desktop alone.
    state.changed = false;
    if (!HasOwnData()) {
        state.Clear();
    }
    state.open = true;
    state.opener = owner;
    return TRUE;
}

BOOL CloseClipboard() {
    State& state = Shared();
    if (!state.open) {
        return FALSE;
    }
    state.open = false;
    if (state.changed) {
        state.contentsNumber = desktop::Clipboard::Set(std::make_unique<OwnOffer>(state.entries));
        state.changed = false;
    }
    return TRUE;
}

BOOL EmptyClipboard() {
    State& state = Shared();
    if (!state.open) {
        return FALSE;
    }
    state.Clear();
    // Makes HasOwnData true even with no entries, so GetClipboardData finds nothing instead of
    // fetching what the desktop still holds.
    state.changed = true;
    state.owner = state.opener;
    return TRUE;
}

HWND GetClipboardOwner() {
    const HWND owner = Shared().owner;
    return HasOwnData() && IsWindow(owner) ? owner : nullptr;
}

HANDLE SetClipboardData(UINT format, HANDLE data) {
    State& state = Shared();
    if (!state.open || format == 0) {
        return nullptr;
    }
    if (Entry* entry = state.Find(format)) {
        // A handle that GetClipboardData gave out earlier for this format is dead from here on.
        windows::FreeData(format, entry->block);
        entry->block = data;
    } else {
        state.entries.push_back({format, data});
    }
    state.changed = true;
    return data;
}

HANDLE GetClipboardData(UINT format) {
    State& state = Shared();
    if (!state.open) {
        return nullptr;
    }
    // An entry without a block answers null here, and nothing is fetched or converted for it.
    if (const Entry* entry = state.Find(format)) {
        return entry->block;
    }
    HGLOBAL block = nullptr;
    if (!HasOwnData()) {
        block = windows::FromOffer(format, *desktop::Clipboard::Contents());
    } else if (const Entry* wide = state.Find(CF_UNICODETEXT); wide && wide->block && format == CF_TEXT) {
        const desktop::TransferPart text = windows::ToTransferPart(CF_UNICODETEXT, wide->block);
        block =
            windows::MakeBlock(std::string(reinterpret_cast<const char*>(text.bytes.data()), text.bytes.size()) + '\0');
    }
    if (block) {
        // Kept so that a second request gets the same handle and Clear can free it. `changed` is
        // left alone: fetching by itself must not make CloseClipboard offer another program's data
        // as this one's.
        state.entries.push_back({format, block});
    }
    return block;
}

BOOL IsClipboardFormatAvailable(UINT format) {
    if (!HasOwnData()) {
        return windows::IsOffered(format, *desktop::Clipboard::Contents());
    }
    State& state = Shared();
    return state.Find(format) || (format == CF_TEXT && state.Find(CF_UNICODETEXT));
}
