#include "platform/windows/transfer/DragDrop.h"

#include <algorithm>
#include <optional>
#include <unordered_map>
#include <utility>

#include "platform/base/time/Clock.h"
#include "platform/desktop/DragDrop.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/queue/Exceptions.h"
#include "platform/windows/queue/Life.h"
#include "platform/windows/queue/RunLater.h"
#include "platform/windows/transfer/ClipboardFormats.h"
#include "platform/windows/transfer/DropTargets.h"

namespace windows {

namespace {

constexpr DWORD kAltDown = 0x20;  ///< the platform's bit for Alt beside the MK_ ones
static_assert(DWORD{desktop::DragLeftButton} == MK_LBUTTON && DWORD{desktop::DragRightButton} == MK_RBUTTON &&
              DWORD{desktop::DragShift} == MK_SHIFT && DWORD{desktop::DragControl} == MK_CONTROL &&
              DWORD{desktop::DragMiddleButton} == MK_MBUTTON && DWORD{desktop::DragAlt} == kAltDown);

std::unordered_map<HWND, IDropTarget*>& Targets() {
    static std::unordered_map<HWND, IDropTarget*> targets;
    return targets;
}

bool IsInput(const MSG& message) {
    return (message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST) ||
           (message.message >= WM_NCMOUSEMOVE && message.message <= WM_NCXBUTTONDBLCLK) ||
           (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST);
}

DWORD KeysNow() {
    constexpr std::pair<int, DWORD> keys[] = {{VK_LBUTTON, MK_LBUTTON}, {VK_RBUTTON, MK_RBUTTON},
                                              {VK_MBUTTON, MK_MBUTTON}, {VK_SHIFT, MK_SHIFT},
                                              {VK_CONTROL, MK_CONTROL}, {VK_MENU, kAltDown}};
    DWORD state = 0;
    for (const auto& [key, bit] : keys) {
        state |= GetKeyState(key) < 0 ? bit : 0;
    }
    return state;
}

/// The innermost window at the point that takes drops. Behind an open dialog none does.
HWND TargetAt(POINT point) {
    HWND window = WindowFromPoint(point);
    if (!IsWindowEnabled(GetAncestor(window, GA_ROOT))) {
        return nullptr;
    }
    while (window && !Targets().contains(window)) {
        window = GetAncestor(window, GA_PARENT);
    }
    return window;
}

/// Which target the pointer is over, and what it would do. Targets may go at any time, and what they throw goes no
/// further: the drag goes on without them.
class Hover {
public:
    DROPEFFECT Move(IDataObject& data, DWORD keys, POINT point, DROPEFFECT allowed) {
        const HWND target = TargetAt(point);
        effect_ = allowed;
        if (target != window_) {
            Leave();
            window_ = target;
            effect_ = allowed;
            Ask(WM_MOUSEMOVE, [&](IDropTarget& entered) { entered.DragEnter(&data, keys, point, &effect_); });
        } else {
            Ask(WM_MOUSEMOVE, [&](IDropTarget& under) { under.DragOver(keys, point, &effect_); });
        }
        effect_ = Find() ? effect_ & (allowed | DROPEFFECT_SCROLL) : DROPEFFECT_NONE;
        return effect_;
    }
    void Leave() {
        Ask(WM_MOUSELEAVE, [](IDropTarget& left) { left.DragLeave(); });
        window_ = nullptr;
        effect_ = DROPEFFECT_NONE;
    }
    DROPEFFECT Drop(IDataObject& data, DWORD keys, POINT point, DROPEFFECT allowed) {
        if (!Find() || !(effect_ & ~DROPEFFECT_SCROLL)) {
            Leave();
            return DROPEFFECT_NONE;
        }
        DROPEFFECT done = allowed;
        HRESULT result = E_FAIL;
        Ask(WM_NULL, [&](IDropTarget& target) {
            window_ = nullptr;
            result = target.Drop(&data, keys, point, &done);
        });
        return result == S_OK ? done & allowed : DROPEFFECT_NONE;
    }

private:
    /// `cause` stands for what the user does, see TellExceptionLater.
    template <class Question>
    void Ask(UINT cause, const Question& question) {
        const HandlerScope handler;
        try {
            if (IDropTarget* const target = Find()) {
                question(*target);
            }
        } catch (const std::exception&) {
            effect_ = DROPEFFECT_NONE;
            TellExceptionLater({window_, cause, 0, 0, GetTickCount(), {}});
        }
    }
    IDropTarget* Find() const {
        const auto found = Targets().find(window_);
        return found != Targets().end() ? found->second : nullptr;
    }

    HWND window_ = nullptr;
    DROPEFFECT effect_ = DROPEFFECT_NONE;
};

/// Another program's data. Targets keep this object from entering to leaving, but the desktop lends the offer for one
/// event at a time; between events there is nothing.
class OfferedData : public IDataObject {
public:
    const desktop::Offer* offer = nullptr;

    std::vector<CLIPFORMAT> Formats() override {
        const std::vector<UINT> formats = offer ? OfferedFormats(*offer) : std::vector<UINT>();
        return {formats.begin(), formats.end()};
    }
    HGLOBAL GetData(CLIPFORMAT format) override { return offer ? FromOffer(format, *offer) : nullptr; }
};

/// What was dropped, kept until the message loop comes to it.
class KeptOffer : public desktop::Offer {
public:
    explicit KeptOffer(const desktop::Offer& offer) {
        for (const std::string& type : offer.Types()) {
            parts_.push_back({type, offer.Read(type)});
        }
    }
    std::vector<std::string> Types() const override {
        std::vector<std::string> types;
        for (const desktop::TransferPart& part : parts_) {
            types.push_back(part.type);
        }
        return types;
    }
    std::vector<std::byte> Read(std::string_view type) const override {
        const auto found = std::ranges::find(parts_, type, &desktop::TransferPart::type);
        return found != parts_.end() ? found->bytes : std::vector<std::byte>();
    }

private:
    desktop::Transfer parts_;
};

struct PendingDrop {
    POINT point;
    DWORD keys;
    DROPEFFECT allowed;
};

/// Drags that the desktop runs: from other programs, and the program's own once they have left its windows.
class DesktopDrags : public desktop::DropHandler {
public:
    IDataObject* own = nullptr;
    std::optional<PendingDrop> pending;  ///< of the program's own data

    DWORD DragOver(const desktop::DragEvent& event) override {
        NotePointerOn(event.window);
        offered_.offer = &event.offer;
        const DROPEFFECT effect = hover_.Move(own ? *own : offered_, event.keys, event.global, event.allowed);
        offered_.offer = nullptr;
        // One action has to be named; the target may have left the choice open.
        for (const DROPEFFECT action : {DROPEFFECT_MOVE, DROPEFFECT_COPY, DROPEFFECT_LINK}) {
            if (effect & action) {
                return action;
            }
        }
        return DROPEFFECT_NONE;
    }
    void DragLeave(HWND) override { hover_.Leave(); }
    DWORD Drop(const desktop::DragEvent& event) override {
        NoteUser();
        const DWORD action = DragOver(event);
        if (own) {
            pending = {event.global, event.keys, event.allowed};
            return action;
        }
        // The target may ask the user first, and the source may end meanwhile.
        const KeptOffer offer(event.offer);
        OfferedData kept;
        kept.offer = &offer;
        return hover_.Drop(kept, event.keys, event.global, event.allowed);
    }
    DROPEFFECT FinishDrop() {
        const std::optional<PendingDrop> drop = std::exchange(pending, std::nullopt);
        return drop ? hover_.Drop(*own, drop->keys, drop->point, drop->allowed) : DROPEFFECT_NONE;
    }

    static DesktopDrags& Shared() {
        static DesktopDrags drags;
        return drags;
    }

private:
    Hover hover_;
    OfferedData offered_;
};

/// A drag between the program's own windows.
class Drag {
public:
    Drag(IDataObject& data, IDropSource& source, DROPEFFECT allowed)
        : data_(data), source_(source), allowed_(allowed) {}

    HRESULT Run(DROPEFFECT& effect);

private:
    HRESULT Handle(const MSG& message, bool& handled);
    void Update();
    std::optional<DROPEFFECT> LeaveProgram();

    IDataObject& data_;
    IDropSource& source_;
    DROPEFFECT allowed_;
    Hover hover_;
    desktop::Surroundings surroundings_;
    POINT point_{};
    bool outside_ = false;
};

HRESULT Drag::Run(DROPEFFECT& effect) {
    // The main window holds the mouse: what was pressed may be gone before the drag ends.
    const DWORD press = GetMessagePos();
    point_ = {GET_X_LPARAM(static_cast<LPARAM>(press)), GET_Y_LPARAM(static_cast<LPARAM>(press))};
    const HWND holder = GetAncestor(WindowFromPoint(point_), GA_ROOTOWNER);
    SetCapture(holder);
    constexpr UINT hoverInterval = 50;
    const UINT_PTR timer = SetTimer(nullptr, 0, hoverInterval, nullptr);
    HRESULT state = S_OK;
    const LoopScope loop;
    MSG message{};
    Update();
    while (state == S_OK && !outside_ && GetCapture() == holder) {
        if (!GetMessage(&message, nullptr, 0, 0)) {
            PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        // Whatever else ticks without a window has a procedure.
        bool handled = message.message == WM_TIMER && message.wParam == timer && !message.hwnd && !message.lParam;
        if (handled) {
            // Targets scroll while the pointer rests at their edge.
            Update();
        } else if (GetCapture() == holder) {  // else the user has gone to another program meanwhile
            state = Handle(message, handled);
        }
        if (!handled) {
            TranslateMessage(&message);
            DispatchMessage(&message);
        }
    }
    KillTimer(nullptr, timer);
    if (GetCapture() == holder) {
        ReleaseCapture();
    }
    if (outside_) {
        if (const std::optional<DROPEFFECT> outcome = LeaveProgram()) {
            effect = *outcome;
            return effect ? DRAGDROP_S_DROP : DRAGDROP_S_CANCEL;
        }
        state = S_OK;
    }
    if (state == S_OK) {
        // Called off outside of the program, or by another one that took the mouse: the source has to know, as after
        // Escape.
        source_.QueryContinueDrag(TRUE, KeysNow());
    }
    if (state != DRAGDROP_S_DROP) {
        UseUpReleases();
        hover_.Leave();
        return DRAGDROP_S_CANCEL;
    }
    effect = hover_.Drop(data_, KeysNow(), point_, allowed_);
    return DRAGDROP_S_DROP;
}

HRESULT Drag::Handle(const MSG& message, bool& handled) {
    handled = IsInput(message);
    if (!handled) {
        return S_OK;
    }
    point_ = message.pt;
    const bool escape = message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE;
    if (!escape) {
        // First, so that a release drops where it happened.
        Update();
    }
    return source_.QueryContinueDrag(escape, KeysNow());
}

void Drag::Update() {
    const HWND under = WindowFromPoint(point_);
    if (!under || under == GetDesktopWindow() || surroundings_.IsOtherProgramAt(point_)) {
        hover_.Leave();
        outside_ = desktop::CanDragOut();
        if (outside_) {
            return;
        }
    }
    const DROPEFFECT effect = hover_.Move(data_, KeysNow(), point_, allowed_);
    if (source_.GiveFeedback(effect) == DRAGDROP_S_USEDEFAULTCURSORS) {
        SetCursor(LoadCursor(nullptr, effect & ~DROPEFFECT_SCROLL ? IDC_ARROW : IDC_NO));
    }
}

/// Nothing: called off by the user.
std::optional<DROPEFFECT> Drag::LeaveProgram() {
    desktop::Transfer contents;
    for (const CLIPFORMAT format : data_.Formats()) {
        const HGLOBAL block = data_.GetData(format);
        contents.push_back(ToTransferPart(format, block));
        GlobalFree(block);
    }
    DesktopDrags& drags = DesktopDrags::Shared();
    drags.own = &data_;
    const LoopScope loop;
    const auto serveWindows = [] {
        MSG message{};
        while (PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
            if (message.message == WM_QUIT) {
                PostQuitMessage(static_cast<int>(message.wParam));
                return false;
            }
            // The receiver may hang.
            if (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE) {
                return false;
            }
            // Nothing else begins before the drag has ended.
            if (!IsInput(message)) {
                DispatchMessage(&message);
            }
        }
        return true;
    };
    std::optional<DROPEFFECT> effect = desktop::DragOut(GetActiveWindow(), contents, allowed_, serveWindows);
    if (drags.pending) {
        effect = drags.FinishDrop();
    }
    drags.own = nullptr;
    return effect;
}

}  // namespace

void ForgetDropTarget(HWND window) {
    Targets().erase(window);
}

}  // namespace windows

using windows::Targets;

HRESULT RegisterDragDrop(HWND window, IDropTarget* target) {
    if (!IsWindow(window)) {
        return DRAGDROP_E_INVALIDHWND;
    }
    desktop::SetDropHandler(&windows::DesktopDrags::Shared());
    return Targets().try_emplace(window, target).second ? S_OK : DRAGDROP_E_ALREADYREGISTERED;
}

HRESULT RevokeDragDrop(HWND window) {
    return Targets().erase(window) > 0 ? S_OK : DRAGDROP_E_NOTREGISTERED;
}

HRESULT DoDragDrop(IDataObject* data, IDropSource* source, DROPEFFECT allowed, DROPEFFECT* effect) {
    *effect = DROPEFFECT_NONE;
    return windows::Drag(*data, *source, allowed).Run(*effect);
}
