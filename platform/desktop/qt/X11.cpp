/*
 * Speaks to the X server over Qt's own connection, for what has to be asked or told there
 * directly. One Listener, made by Listen(), filters the native events before Qt handles them and
 * keeps what they tell of the keyboard, the compositor, the window manager, the clipboard's keeper
 * and drags. Some of the free functions read or reset that state, so Listen() has to come before
 * them; others send requests of their own. IsRunning() tells whether there is an X display at all,
 * which the rest need.
 */
#include "platform/desktop/qt/X11.h"

#include <QAbstractNativeEventFilter>
#include <QGuiApplication>
#include <algorithm>
#include <bitset>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// After Qt: these headers define plain words as macros.
#include <X11/XKBlib.h>
#include <X11/Xatom.h>
#include <X11/Xproto.h>
#include <X11/extensions/XKBproto.h>
#include <X11/extensions/Xfixes.h>
#include <X11/extensions/xfixesproto.h>

namespace desktop::x11 {

namespace {

::Display* Connection() {
    // Null when Qt runs on another platform, such as Wayland; IsRunning() rests on that.
    const auto* application = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    return application != nullptr ? application->display() : nullptr;
}

void PutBeside(Window window, bool isManaged, Window other, int side) {
    XWindowChanges changes{};
    changes.stack_mode = side;
    // The server stacks a window only among children of the same parent. The manager finds the
    // frame of a managed window by itself, but an unmanaged one lies directly under the root,
    // beside the other's frame, which Outermost() finds.
    changes.sibling = isManaged ? other : Outermost(other);
    // If the server refuses because the two have different parents, Xlib passes the wish on to the
    // window manager.
    XReconfigureWMWindow(Connection(), window, DefaultScreen(Connection()), CWSibling | CWStackMode, &changes);
    XFlush(Connection());
}

/// Other programs know what a window is by lists of such names.
void SetNames(Window window, const char* property, std::initializer_list<const char*> names) {
    std::vector<Atom> atoms;
    for (const char* name : names) {
        atoms.push_back(XInternAtom(Connection(), name, False));
    }
    // Xlib wants data of format 32 as an array of long, even where that has 64 bits, and Atom is
    // as wide. The new list replaces the old one. Nothing is flushed here: the request waits until
    // the connection is flushed, as by SendRequests().
    XChangeProperty(Connection(), window, XInternAtom(Connection(), property, False), XA_ATOM, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(atoms.data()), static_cast<int>(atoms.size()));
}

/// What programs say to each other while something is dragged from one to another.
class DragWords {
public:
    DragWords() {
        // The order must match the enum below: the first four are the words of a drag's source,
        // which IsFromSource() finds by searching up to kStatus.
        const char* const names[] = {"XdndEnter",    "XdndPosition",   "XdndLeave",      "XdndDrop",      "XdndStatus",
                                     "XdndFinished", "XdndActionCopy", "XdndActionMove", "XdndActionLink"};
        XInternAtoms(Connection(), const_cast<char**>(names), kCount, False, atoms_);
    }
    bool IsFromSource(Atom word) const { return std::find(atoms_, atoms_ + kStatus, word) != atoms_ + kStatus; }
    bool IsStatus(Atom word) const { return word == atoms_[kStatus]; }
    bool IsFinished(Atom word) const { return word == atoms_[kFinished]; }
    Qt::DropAction ActionOf(Atom name) const {
        return name == atoms_[kCopy]   ? Qt::CopyAction
               : name == atoms_[kMove] ? Qt::MoveAction
               : name == atoms_[kLink] ? Qt::LinkAction
                                       : Qt::IgnoreAction;
    }

private:
    enum { kStatus = 4, kFinished, kCopy, kMove, kLink, kCount };
    Atom atoms_[kCount]{};
};

using Layout = std::array<char16_t, 256>;

/// What the server tells by itself of the keyboard's lamps and layouts, of who mixes the windows and of who manages
/// them.
class Listener : public QAbstractNativeEventFilter {
public:
    // For the lamps and the compositor, events are selected before the present state is read. The
    // other way round, a change between the two steps would be missed.
    Listener() {
        int unused = 0;
        int major = XkbMajorVersion;
        int minor = XkbMinorVersion;
        if (XkbQueryExtension(Connection(), &unused, &keyboardEvents_, &unused, &major, &minor) != 0) {
            XkbSelectEventDetails(Connection(), XkbUseCoreKbd, XkbIndicatorStateNotify, XkbAllIndicatorsMask,
                                  XkbAllIndicatorsMask);
            XkbGetIndicatorState(Connection(), XkbUseCoreKbd, &lamps_);
            // Otherwise a held key seems to be let go again and again, and the toolkit has to guess when that is true.
            XkbSetDetectableAutoRepeat(Connection(), True, nullptr);
            constexpr unsigned kMaps = XkbMapNotifyMask | XkbNewKeyboardNotifyMask;
            XkbSelectEvents(Connection(), XkbUseCoreKbd, kMaps, kMaps);
            XkbStateRec state{};
            XkbGetState(Connection(), XkbUseCoreKbd, &state);
            firstGroup_ = state.group;
            ReadLayouts();
        }
        const std::string name = "_NET_WM_CM_S" + std::to_string(DefaultScreen(Connection()));
        compositing_ = XInternAtom(Connection(), name.c_str(), False);
        if (XFixesQueryExtension(Connection(), &selectionEvents_, &unused) != 0) {
            XFixesSelectSelectionInput(Connection(), DefaultRootWindow(Connection()), compositing_,
                                       XFixesSetSelectionOwnerNotifyMask | XFixesSelectionWindowDestroyNotifyMask |
                                           XFixesSelectionClientCloseNotifyMask);
        }
        hasCompositor_ = XGetSelectionOwner(Connection(), compositing_) != None;
        int count = 0;
        Atom* const properties = XListProperties(Connection(), DefaultRootWindow(Connection()), &count);
        // Without any properties the list is null and the count 0, so the search runs over an
        // empty range.
        hasManager_ = std::find(properties, properties + count, managing_) != properties + count;
        XFree(properties);
        qGuiApp->installNativeEventFilter(this);
    }

    unsigned Lamps() const { return lamps_; }
    const Layout& LayoutOf(unsigned group) const { return layouts_[group % kGroups]; }
    unsigned FirstGroup() const { return firstGroup_; }
    bool HasCompositor() const { return hasCompositor_; }
    bool HasManager() const { return hasManager_; }
    // Forgets the sign of an earlier question, which would otherwise pass for an answer to this
    // one.
    void ExpectAnswerTo(Window asking) {
        asking_ = asking;
        sign_ = KeeperSign::Silent;
    }
    // Taking the sign clears it, so that the next call tells whether the keeper has done anything
    // since.
    KeeperSign TakeKeeperSign() { return std::exchange(sign_, KeeperSign::Silent); }
    // Begins a new drag with a clean slate: neither the receiver nor the word of the last one may
    // count for it.
    void ExpectReceiver() {
        receiver_ = None;
        receiversWord_.reset();
    }
    void AwaitReceiver() {
        // Its end is told, too, unless it came before this question.
        XSelectInput(Connection(), receiver_, StructureNotifyMask);
        XWindowAttributes unused{};
        // The look comes after the selection above. A window that ends later is told of by
        // DestroyNotify, and one that is gone already has no attributes. In both cases the word
        // becomes IgnoreAction, and waiting for it can end.
        if (!receiversWord_ && XGetWindowAttributes(Connection(), receiver_, &unused) == 0) {
            receiversWord_ = Qt::IgnoreAction;
        }
    }
    // Empty as long as nothing has been heard; IgnoreAction when the receiver refused or has
    // ended.
    std::optional<Qt::DropAction> ReceiversWord() const { return receiversWord_; }
    // The window is remembered because its XdndFinished may still come, and must not end the next
    // drag.
    void AbandonReceiver() { abandoned_ = std::exchange(receiver_, None); }
    void AllowDragsIn(bool allow) { takesDrags_ = allow; }

    // True keeps the event from Qt. Most kinds are just noted here and go on to it.
    bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
        constexpr int kKindOfEvent = 0x7F;  // without the mark of those that another program has sent
        // Qt hands over the event as the protocol lays it out, so the structures of the wire fit
        // it, and Xlib's XEvent would not.
        const auto& event = static_cast<const xEvent*>(message)->u;
        const int kind = event.u.type & kKindOfEvent;
        // The mark holds for one event only, as the news of held keys comes right behind the
        // focus. Anything else in between clears it.
        const bool hasKeyboardArrived = std::exchange(hasKeyboardArrived_, false);
        // Compares the type with its mark: keys that a program sends with XSendEvent don't match,
        // and are not held back as foreign.
        if (event.u.type == KeyPress || event.u.type == KeyRelease) {
            return IsPressedElsewhere(event.u.detail, event.u.type == KeyPress);
        }
        if (event.u.type == FocusIn) {
            // Who watches keys, as screen readers do, takes the keyboard for each press, and gives it back before the
            // display goes on with that: such a key is down already, and new all the same. So is one that goes down
            // while the keyboard is on its way between two windows of the program.
            hasKeyboardArrived_ = event.focus.mode == NotifyNormal && !QGuiApplication::focusWindow();
        } else if (event.u.type == KeymapNotify) {
            FollowHeldKeys(*static_cast<const xKeymapEvent*>(message), hasKeyboardArrived);
        } else if (kind == keyboardEvents_) {
            // All events of this extension share one number, and xkbType tells them apart.
            const auto& lamps = *static_cast<const xkbIndicatorNotify*>(message);
            lamps_ = lamps.xkbType == XkbIndicatorStateNotify ? lamps.state : lamps_;
            if (lamps.xkbType == XkbMapNotify || lamps.xkbType == XkbNewKeyboardNotify) {
                ReadLayouts();
            }
        } else if (kind == selectionEvents_ + XFixesSelectionNotify) {
            const auto& change = *static_cast<const xXFixesSelectionNotifyEvent*>(message);
            hasCompositor_ = change.selection == compositing_ ? change.owner != None : hasCompositor_;
        } else if (kind == PropertyNotify && static_cast<const xEvent*>(message)->u.property.atom == managing_) {
            hasManager_ = static_cast<const xEvent*>(message)->u.property.state == PropertyNewValue;
        } else if (kind == SelectionNotify &&
                   static_cast<const xEvent*>(message)->u.selectionNotify.requestor == asking_) {
            // A refusal comes as the same event and counts as done, too: there is nothing more to
            // wait for. The branch below leaves this sign alone until it is taken.
            sign_ = KeeperSign::Done;
        } else if (sign_ == KeeperSign::Silent &&
                   (kind == SelectionRequest ||
                    (kind == PropertyNotify &&
                     static_cast<const xEvent*>(message)->u.property.state == PropertyDelete))) {
            sign_ = KeeperSign::AtWork;  // it asks for something, or for the next part of that
        } else if (kind == ClientMessage) {
            const auto& words = static_cast<const xEvent*>(message)->u.clientMessage.u.l;
            return TakeDragWord(static_cast<Atom>(words.type), words.longs0, words.longs1, words.longs2);
        } else if (kind == DestroyNotify && receiver_ != None &&
                   static_cast<const xEvent*>(message)->u.destroyNotify.window == receiver_ && !receiversWord_) {
            // Only if no word has come yet: a receiver that closes its window after a good answer
            // doesn't undo it.
            receiversWord_ = Qt::IgnoreAction;
        }
        return false;
    }

private:
    /// A held key repeats for whoever has the keyboard by now, and the server doesn't say that it is no new press:
    /// Enter, which has started this program or answered another one, would answer a question here. True: the toolkit
    /// is not to hear of it.
    bool IsPressedElsewhere(BYTE key, bool isPressed) {
        // A release clears the mark and goes on to Qt, while presses stay hidden as long as the
        // mark stands. After Enter has come in held down, its repeats are swallowed, and the first
        // press after its release counts.
        foreignKeys_[key] = isPressed && foreignKeys_[key];
        return foreignKeys_[key];
    }
    /// Comes right behind the news that the keyboard or the pointer has come to a window. Only a keyboard that comes
    /// from another program brings keys that went down there. Who had it meanwhile may have kept the release of some.
    void FollowHeldKeys(const xKeymapEvent& news, bool hasKeyboardArrived) {
        // The event leaves out the first 8 key codes, hence the byte less. Key 36 is found in
        // map[3], bit 4.
        constexpr std::size_t kFirst = 8;
        for (std::size_t key = kFirst; key < foreignKeys_.size(); ++key) {
            const bool isDown = (news.map[key / 8 - 1] >> key % 8 & 1) != 0;
            // Keys that are up lose their mark. Those that are down get it if the keyboard has
            // just arrived, and otherwise keep what they had.
            foreignKeys_[key] = isDown && (hasKeyboardArrived || foreignKeys_[key]);
        }
    }

    /// True: the toolkit is not to hear of it.
    bool TakeDragWord(Atom word, INT32 from, INT32 flags, INT32 action) {
        if (words_.IsStatus(word)) {
            // Each status names the window that answers, so the last one to answer is the
            // receiver. The cast to an unsigned type keeps a high bit from spreading when the
            // number is widened.
            receiver_ = static_cast<CARD32>(from);
        } else if (words_.IsFinished(word) && abandoned_ != None && static_cast<CARD32>(from) == abandoned_) {
            abandoned_ = None;  // it means that drag, not the present one
        } else if (words_.IsFinished(word)) {
            // The lowest bit says whether the drop was accepted; without it the action means
            // nothing.
            receiversWord_ = flags & 1 ? words_.ActionOf(static_cast<CARD32>(action)) : Qt::IgnoreAction;
        }
        // Only the words of a source are held back. Status and finish belong to drags that began
        // here, and Qt needs them even while no drags are let in.
        return !takesDrags_ && words_.IsFromSource(word);
    }

    void ReadLayouts() {
        const XkbDescPtr map = XkbGetMap(Connection(), XkbKeyTypesMask | XkbKeySymsMask, XkbUseCoreKbd);
        // Without an answer the layouts read before stay in use.
        if (map == nullptr) {
            return;
        }
        // The counter is wider than a key code: a byte could never pass a maximum of 255, and the
        // loop would not end.
        for (unsigned code = map->min_key_code; code <= map->max_key_code; ++code) {
            const unsigned groups = XkbKeyNumGroups(map, code);
            for (unsigned group = 0; group < kGroups && groups > 0; ++group) {
                // Level 0 is the key without Shift. Keys with fewer groups than the table repeat
                // them: with two groups, group 3 is filled from group 1.
                layouts_[group][code] = CharacterOf(XkbKeySymEntry(map, code, 0, group % groups));
            }
        }
        XkbFreeKeyboard(map, 0, True);
    }
    /// Latin ones, accents, and those that the server calls by their Unicode numbers.
    static char16_t CharacterOf(KeySym name) {
        constexpr KeySym kFirstAccent = 0xFE50;
        constexpr std::u16string_view kAccents = u"`´^~¯˘˙¨";
        // The type is unsigned, so a name below the first accent wraps to a huge number and fails
        // as well. 0xFE53 has index 3, the tilde.
        if (name - kFirstAccent < kAccents.size()) {
            return kAccents[name - kFirstAccent];
        }
        constexpr KeySym kUnicode = 0x01000000;
        constexpr KeySym kLastOfFirstPlane = 0xFFFF;
        const bool isLatin = (name >= 0x20 && name <= 0x7E) || (name >= 0xA0 && name <= 0xFF);
        const bool isUnicode = name > kUnicode && name <= kUnicode + kLastOfFirstPlane;
        // The cast cuts off the mark of Unicode names: 0x010020AC becomes 0x20AC, the euro sign.
        // Names of keys that type nothing give 0, and so do characters beyond the first plane,
        // which don't fit into one char16_t.
        return isLatin || isUnicode ? static_cast<char16_t>(name) : u'\0';
    }

    // The keyboard extension knows no more than four groups.
    static constexpr unsigned kGroups = 4;
    // Matches no event, as their kinds are 0 to 127. Without an extension its branch in the filter
    // is never taken.
    static constexpr int kNone = -1;
    std::array<Layout, kGroups> layouts_{};
    unsigned firstGroup_ = 0;
    int keyboardEvents_ = kNone;
    int selectionEvents_ = kNone;
    Atom compositing_ = None;
    const Atom managing_ = XInternAtom(Connection(), "_NET_SUPPORTING_WM_CHECK", False);
    unsigned lamps_ = 0;
    std::bitset<256> foreignKeys_;     ///< that are down, and went down in another program
    bool hasKeyboardArrived_ = false;  ///< and what is down is told next
    bool hasCompositor_ = false;
    bool hasManager_ = false;
    Window asking_ = None;
    KeeperSign sign_ = KeeperSign::Silent;
    const DragWords words_;
    Window receiver_ = None;
    Window abandoned_ = None;
    std::optional<Qt::DropAction> receiversWord_;
    bool takesDrags_ = true;
};

/// As long as the display, which nobody destroys.
Listener* listener = nullptr;

}  // namespace

bool IsRunning() {
    return Connection() != nullptr;
}

// Needs the Qt application on an X display: the constructor questions the server at once and
// installs itself in qGuiApp.
void Listen() {
    listener = new Listener;
}

unsigned KeyboardLamps() {
    return listener->Lamps();
}

const std::array<char16_t, 256>& PlainCharacters(unsigned group) {
    return listener->LayoutOf(group);
}

unsigned FirstGroup() {
    return listener->FirstGroup();
}

// In milliseconds; 0 if the server doesn't tell.
unsigned RepeatDelay() {
    unsigned delay = 0;
    unsigned interval = 0;
    XkbGetAutoRepeatRate(Connection(), XkbUseCoreKbd, &delay, &interval);
    return delay;
}

void WatchHeldKeys(WindowId window) {
    XWindowAttributes present{};
    if (XGetWindowAttributes(Connection(), window, &present) != 0) {
        // A selection replaces the one that this connection had for the window. Since the
        // connection is Qt's, its present mask must be kept, or Qt would lose its events. The
        // added bit brings the KeymapNotify that FollowHeldKeys() lives on.
        XSelectInput(Connection(), window, present.your_event_mask | KeymapStateMask);
    }
}

bool HasCompositor() {
    return listener->HasCompositor();
}

bool HasManager() {
    return listener->HasManager();
}

void SendRequests() {
    XFlush(Connection());
}

void RepeatFocus(unsigned long window) {
    ::Window focused = None;
    int revertsTo = 0;
    XGetInputFocus(Connection(), &focused, &revertsTo);
    // A window that doesn't have the focus must not be told that it has.
    if (focused != window) {
        return;
    }
    XEvent event{};
    event.xfocus.type = FocusIn;
    event.xfocus.window = window;
    event.xfocus.mode = NotifyNormal;
    event.xfocus.detail = NotifyNonlinear;
    // The server marks the event as sent by a program. So the filter, which compares the whole
    // type, doesn't take it for a keyboard that arrives from elsewhere.
    XSendEvent(Connection(), window, False, FocusChangeMask, &event);
    XFlush(Connection());
}

void RingBell() {
    XBell(Connection(), 0);
    XFlush(Connection());
}

bool IsAnyButtonDown() {
    Window window = 0;
    int position = 0;
    unsigned state = 0;
    XQueryPointer(Connection(), DefaultRootWindow(Connection()), &window, &window, &position, &position, &position,
                  &position, &state);
    // The state also has bits for buttons 4 and 5, the wheel, and for keys such as Shift; these
    // don't count.
    return (state & (Button1Mask | Button2Mask | Button3Mask)) != 0;
}

bool AskClipboardKeeper() {
    ::Display* const connection = Connection();
    const Atom keeper = XInternAtom(connection, "CLIPBOARD_MANAGER", False);
    if (XGetSelectionOwner(connection, keeper) == None) {
        return false;
    }
    // Never shown: it serves as the address of the answer, by which the filter knows it.
    const Window asking = XCreateSimpleWindow(connection, DefaultRootWindow(connection), 0, 0, 1, 1, 0, 0, 0);
    // Before the request goes out, so that no sign of the keeper is missed or wiped away.
    listener->ExpectAnswerTo(asking);
    XConvertSelection(connection, keeper, XInternAtom(connection, "SAVE_TARGETS", False), None, asking, CurrentTime);
    XFlush(connection);
    return true;
}

KeeperSign TakeKeeperSign() {
    return listener->TakeKeeperSign();
}

// Climbs from parent to parent up to the child of the root, which for a managed window is usually
// the manager's frame. If a window ends on the way, the last one reached is returned.
WindowId Outermost(WindowId window) {
    Window root = 0;
    Window parent = 0;
    Window* children = nullptr;
    unsigned count = 0;
    while (XQueryTree(Connection(), window, &root, &parent, &children, &count) != 0) {
        // The list of children comes with each answer and has to be freed, though just the parent
        // is wanted.
        XFree(children);
        if (parent == root || parent == 0) {
            break;
        }
        window = parent;
    }
    return window;
}

WindowId OutermostAt(int x, int y) {
    const Window root = DefaultRootWindow(Connection());
    Window found = None;
    // From the root to the root the point stays the same; what counts is the child found under it,
    // None if there is none.
    XTranslateCoordinates(Connection(), root, root, x, y, &x, &y, &found);
    return found;
}

void ExpectReceiver() {
    listener->ExpectReceiver();
}

void AwaitReceiver() {
    listener->AwaitReceiver();
}

std::optional<Qt::DropAction> ReceiversWord() {
    return listener->ReceiversWord();
}

void AbandonReceiver() {
    listener->AbandonReceiver();
}

void AllowDragsIn(bool allow) {
    listener->AllowDragsIn(allow);
}

WindowId ActiveWindow() {
    Atom type = None;
    int format = 0;
    unsigned long count = 0;
    unsigned long left = 0;
    unsigned char* data = nullptr;
    const Atom name = XInternAtom(Connection(), "_NET_ACTIVE_WINDOW", False);
    XGetWindowProperty(Connection(), DefaultRootWindow(Connection()), name, 0, 1, False, XA_WINDOW, &type, &format,
                       &count, &left, &data);
    // Xlib gives values of format 32 as longs, so one can be read as a Window. If no manager has
    // set the property, the type is None and the data isn't touched.
    const Window window = type == XA_WINDOW && count == 1 ? *reinterpret_cast<const Window*>(data) : None;
    XFree(data);
    return window;
}

void SetOwner(WindowId window, WindowId owner) {
    XSetTransientForHint(Connection(), window, owner);
    XFlush(Connection());
}

void PutBehind(WindowId window, bool isManaged, WindowId front) {
    PutBeside(window, isManaged, front, Below);
}

void PutBefore(WindowId window, bool isManaged, WindowId back) {
    PutBeside(window, isManaged, back, Above);
}

void SetDesktopBar(WindowId window, bool isBar) {
    if (isBar) {
        SetNames(window, "_NET_WM_WINDOW_TYPE", {"_NET_WM_WINDOW_TYPE_DOCK"});
    } else {
        // In order of preference: a manager that doesn't know the first type takes the second.
        SetNames(window, "_NET_WM_WINDOW_TYPE", {"_NET_WM_WINDOW_TYPE_UTILITY", "_NET_WM_WINDOW_TYPE_NORMAL"});
    }
}

void LeaveTaskBar(WindowId window) {
    // Replaces the whole list of states, which the manager reads when the window is mapped. For a
    // window already shown, managers expect a message instead.
    SetNames(window, "_NET_WM_STATE", {"_NET_WM_STATE_SKIP_TASKBAR"});
}

void SetStrut(WindowId window, const std::array<long, 12>& strut) {
    // Four widths, for left, right, top and bottom, then a start and an end for each. A bar 40
    // pixels high along the bottom of a screen 1920 wide has 40 at index 3, 0 at 10 and 1919 at
    // 11.
    XChangeProperty(Connection(), window, XInternAtom(Connection(), "_NET_WM_STRUT_PARTIAL", False), XA_CARDINAL, 32,
                    PropModeReplace, reinterpret_cast<const unsigned char*>(strut.data()),
                    static_cast<int>(strut.size()));
    XFlush(Connection());
}

}  // namespace desktop::x11
