/*
 * Presents a tree of nodes, which a source describes, to screen readers through Qt's accessibility
 * interfaces. Questions and requests reach an `AccessibleItem`, which keeps little more than its
 * node and what listeners were last told, and turns to the source for the rest. News goes the
 * other way: `ReportAccessibleEvent` finds the item and turns a platform event into Qt's, for
 * texts by comparing with what was told before. Without a source, questions get empty answers and
 * requests are dropped.
 */
#include "platform/desktop/qt/AccessibleItem.h"

#include <QGuiApplication>
#include <QTimer>
#include <algorithm>
#include <map>
#include <utility>

#include "platform/desktop/qt/DisplayWindow.h"
#include "platform/desktop/qt/Scale.h"

namespace desktop {

namespace {

// Not owned: whoever sets it keeps it alive for as long as it is set.
AccessibleSource* source = nullptr;

// The ids under which Qt keeps the items that `For` has registered. `Forget` needs the nodes of
// one window to lie side by side in this order.
std::map<AccessibleNode, QAccessible::Id>& Known() {
    static std::map<AccessibleNode, QAccessible::Id> known;
    return known;
}

// The platform's state bits.
constexpr DWORD kUnavailable = 0x1;
constexpr DWORD kReadOnly = 0x40;
constexpr DWORD kInvisible = 0x8000;
constexpr DWORD kFocusable = 0x100000;

/// By an action of this name screen readers know what has a tick, and read it. Qt writes it with a capital.
const QString kToggle = QStringLiteral("toggle");

// Sets what follows from the bits alone. `state()` adds the rest, which depends on the role, the
// tick or the window.
void SetFlags(QAccessible::State& state, DWORD bits) {
    state.disabled = (bits & kUnavailable) != 0;
    state.selected = (bits & 0x2) != 0;
    state.focused = (bits & 0x4) != 0;
    state.pressed = (bits & 0x8) != 0;
    state.checked = (bits & 0x10) != 0;
    state.checkStateMixed = (bits & 0x20) != 0;
    state.readOnly = (bits & kReadOnly) != 0;
    state.hotTracked = (bits & 0x80) != 0;
    state.defaultButton = (bits & 0x100) != 0;
    state.expanded = (bits & 0x200) != 0;
    state.collapsed = (bits & 0x400) != 0;
    // The platform has no bit of its own for this: what is open or closed can be expanded. So
    // 0x400 alone gives both collapsed and expandable.
    state.expandable = (bits & (0x200 | 0x400)) != 0;
    state.busy = (bits & 0x800) != 0;
    state.invisible = (bits & kInvisible) != 0;
    state.offscreen = (bits & 0x10000) != 0;
    state.sizeable = (bits & 0x20000) != 0;
    state.movable = (bits & 0x40000) != 0;
    state.focusable = (bits & kFocusable) != 0;
    state.selectable = (bits & 0x200000) != 0;
    state.linked = (bits & 0x400000) != 0;
    state.multiSelectable = (bits & 0x1000000) != 0;
    state.extSelectable = (bits & 0x2000000) != 0;
    state.passwordEdit = (bits & 0x20000000) != 0;
    state.hasPopup = (bits & 0x40000000) != 0;
}

QString ToQString(const std::u16string& text) {
    return QString::fromStdU16String(text);
}

/// Windows on the display are found by Qt through their object.
QAccessibleInterface* ForObject(const QString&, QObject* object) {
    // For objects of other classes the cast gives null, which leaves them to Qt's other factories.
    // An item that is returned belongs to Qt from then on.
    const auto* window = dynamic_cast<DisplayWindow*>(object);
    return window != nullptr ? new AccessibleItem({window->LayerHandle(), {}}) : nullptr;
}

/// A text as listeners know it.
struct ToldText {
    AccessibleNode node;
    QString value;
    AccessibleText place;
};

/// Kept only for the one that the user is in; nothing is known of others.
ToldText& Told(const AccessibleNode& node) {
    static ToldText current;
    static ToldText other;
    const bool isCurrent = source->Focused() == node;
    ToldText& told = isCurrent ? current : other;
    // `other` is wiped at each call, so a text outside the focus is compared as if it had been
    // empty before. `current` is wiped only when another node has got the focus. Either way the
    // reference holds its contents only until the next call.
    if (!isCurrent || told.node != node) {
        told = {node, {}, {}};
    }
    return told;
}

/// Only what differs, so that a letter is heard as a letter. Where equal ones stand side by side, the caret tells which
/// of them is new.
void ReportTextChange(const AccessibleNode& node, const AccessibleText& place, QAccessibleInterface& item) {
    const QString now = item.text(QAccessible::Value);
    const QString before = std::exchange(Told(node).value, now);
    const qsizetype shorter = std::min(before.size(), now.size());
    // Only what stands behind the caret may count as an unchanged end. When "aa" becomes "aaa"
    // with the caret at 1, two letters count as the end and the new one is at 0; with the caret at
    // 3 none do, and it is at 2. The clamp keeps the comparison inside both texts.
    const qsizetype most = std::clamp<qsizetype>(now.size() - place.caret, 0, shorter);
    const qsizetype behind = std::mismatch(now.rbegin(), now.rbegin() + most, before.rbegin()).first - now.rbegin();
    // The common start must not reach into the common end. When "aaa" becomes "aa" with the caret
    // at 1, one letter is the end and one the start, so an "a" is removed at 1. Without the limit
    // the start would take two, and the removal would go untold.
    const qsizetype ahead =
        std::mismatch(now.begin(), now.begin() + (shorter - behind), before.begin()).first - now.begin();
    // A replacement is told as a removal and then an insertion at the same offset: from "cat" to
    // "cut", "a" goes at 1 and "u" comes at 1.
    if (const QString removed = before.mid(ahead, before.size() - behind - ahead); !removed.isEmpty()) {
        QAccessibleTextRemoveEvent report(&item, static_cast<int>(ahead), removed);
        QAccessible::updateAccessibility(&report);
    }
    if (const QString inserted = now.mid(ahead, now.size() - behind - ahead); !inserted.isEmpty()) {
        QAccessibleTextInsertEvent report(&item, static_cast<int>(ahead), inserted);
        QAccessible::updateAccessibility(&report);
    }
}

void ReportCaret(const AccessibleNode& node, const AccessibleText& now, QAccessibleInterface& item) {
    const AccessibleText before = std::exchange(Told(node).place, now);
    if (now.caret != before.caret) {
        QAccessibleTextCursorEvent report(&item, now.caret);
        QAccessible::updateAccessibility(&report);
    }
    const bool isSelected = now.selectionStart != now.selectionEnd;
    const bool wasSelected = before.selectionStart != before.selectionEnd;
    // While something is selected, a move of the caret or of either end is news. Otherwise only
    // the loss of an earlier selection is, so plain caret movement sends no selection event.
    if (isSelected ? now != before : wasSelected) {
        QAccessibleTextSelectionEvent report(&item, now.selectionStart, now.selectionEnd);
        QAccessible::updateAccessibility(&report);
    }
}

/// Whether more has changed since the program last looked for input than anybody can listen to.
bool IsOneOfVeryMany() {
    constexpr int kMostAtOnce = 20;
    static int changes = 0;
    // The first change of a batch starts a timer that fires once the event loop runs again, and
    // the count begins anew. The 21st change is the first to give true.
    if (changes == 0) {
        QTimer::singleShot(0, qApp, [] { changes = 0; });
    }
    return ++changes > kMostAtOnce;
}

}  // namespace

// Qt ignores a factory that it already has, so another call merely exchanges the source.
void SetAccessibleSource(AccessibleSource* newSource) {
    source = newSource;
    QAccessible::installFactory(ForObject);
}

void JoinAccessibilityBus(QWindow* window) {
    if (source != nullptr) {
        QAccessibleEvent shown(window, QAccessible::ObjectShow);
        QAccessible::updateAccessibility(&shown);
    }
}

void ForgetAccessible(HWND window) {
    AccessibleItem::Forget(window);
}

void ReportAccessibleEvent(const AccessibleNode& node, DWORD event) {
    if (source == nullptr || !QAccessible::isActive()) {
        return;
    }
    const auto kind = static_cast<QAccessible::Event>(event);
    const bool isNewState = kind == QAccessible::StateChanged && !node.item.empty();
    // This comes before the limit below, which may end the call: a state that goes untold among
    // very many is then caught up when somebody next comes to the item. It also comes before
    // `For`, which delivers it.
    const bool isPostponed = isNewState && AccessibleItem::PostponeNewState(node);
    // `IsOneOfVeryMany` counts whenever it is called, so it has to stand behind `isNewState`, or
    // other events would use up the limit. Items in view are told of even beyond it.
    if (isNewState && IsOneOfVeryMany() && !source->IsInView(node)) {
        return;
    }
    // Here nobody asks a window that has got the keyboard which of its items that is.
    const bool isWindowFocused = event == QAccessible::Focus && node.item.empty();
    const std::optional<AccessibleNode> focused = isWindowFocused ? source->Focused() : std::nullopt;
    const bool isItemFocused = focused && focused->window == node.window;
    auto* const item = dynamic_cast<AccessibleItem*>(AccessibleItem::For(isItemFocused ? *focused : node));
    if (item == nullptr) {
        return;
    }
    // Qt has the platform's event numbers but for this one, and takes two of them for events of larger classes without
    // asking.
    constexpr DWORD kTextPlaceChanged = 0x8014;
    const std::optional<AccessibleText> text = source->Text(node);
    // When the user comes to the item anew, it may say again that it can be expanded.
    if (kind == QAccessible::Focus) {
        item->ForgetTick();
    }
    if (text && kind == QAccessible::Focus) {
        // The starting point for later comparisons. Without it, the first letter typed would be
        // told as an insertion of the whole text.
        Told(node) = {node, item->text(QAccessible::Value), *text};
    }
    if (event == kTextPlaceChanged) {
        if (text) {
            ReportCaret(node, *text, *item);
        }
    } else if (text && kind == QAccessible::ValueChanged) {
        ReportTextChange(node, *text, *item);
    } else if (kind == QAccessible::StateChanged) {
        if (!isPostponed) {  // or `For` has told it
            item->ReportNewState();
        }
    } else if (kind == QAccessible::ValueChanged && item->role() == QAccessible::ComboBox) {
        QAccessibleValueChangeEvent report(item, item->text(QAccessible::Value));
        QAccessible::updateAccessibility(&report);
    } else if (kind == QAccessible::ValueChanged) {
        // Other values are texts here, and Qt tells of numbers alone under that name.
        if (item->textInterface() != nullptr) {
            // So the whole value is told as if inserted at 0. An item with an empty value has no
            // text interface, unless it is an editable text.
            QAccessibleTextInsertEvent report(item, 0, item->text(QAccessible::Value));
            QAccessible::updateAccessibility(&report);
        }
    } else {
        QAccessibleEvent report(item, kind);
        QAccessible::updateAccessibility(&report);
    }
}

// A window on the display has the interface that Qt keeps for its object, made by `ForObject`, and
// so never gets a second one here. Any other node gets an item whose id stays in `Known()` until
// `Forget`.
QAccessibleInterface* AccessibleItem::For(const AccessibleNode& node) {
    if (node.item.empty()) {
        if (DisplayWindow* window = DisplayWindow::Find(node.window)) {
            return QAccessible::queryAccessibleInterface(window);
        }
    }
    const auto [known, isNew] = Known().try_emplace(node, 0);
    if (isNew) {
        known->second = QAccessible::registerAccessibleInterface(new AccessibleItem(node));
    }
    QAccessibleInterface* const item = QAccessible::accessibleInterface(known->second);
    // Whoever fetches an item may ask about it next, so news that is waiting goes out first. The
    // cast holds because nothing but an `AccessibleItem` is registered under these ids.
    if (item != nullptr) {
        static_cast<AccessibleItem*>(item)->ReportNews();
    }
    return item;
}

bool AccessibleItem::PostponeNewState(const AccessibleNode& node) {
    const auto known = Known().find(node);
    auto* const item = known != Known().end()
                           ? dynamic_cast<AccessibleItem*>(QAccessible::accessibleInterface(known->second))
                           : nullptr;
    if (item != nullptr) {
        item->hasNewState_ = true;
    }
    return item != nullptr;
}

void AccessibleItem::Forget(HWND window) {
    // This relies on nodes being ordered by window first and then by item. An empty item sorts
    // before all others, so the range begins with the window's own node.
    const auto first = Known().lower_bound({window, {}});
    auto last = first;
    for (; last != Known().end() && last->first.window == window; ++last) {
        // Qt destroys the item here, so pointers that `For` has returned for it must not be used
        // afterwards.
        QAccessible::deleteAccessibleInterface(last->second);
    }
    Known().erase(first, last);
}

void AccessibleItem::ReportNewName() {
    // As long as nobody has asked for the name, nobody can remember a wrong one, and the source is
    // not asked either.
    const std::optional<AccessibleFacts> facts = toldName_ ? source->Facts(node_) : std::nullopt;
    if (facts && *toldName_ != ToQString(facts->name)) {
        toldName_.reset();  // whoever listens asks for it now, perhaps by way of `For`
        // The state that was told belonged to whatever had the old name. Without it,
        // `ReportNewState` compares nothing and tells what applies to the new one.
        toldState_.reset();
        QAccessibleEvent report(this, QAccessible::NameChanged);
        QAccessible::updateAccessibility(&report);
    }
}

void AccessibleItem::ReportNews() {
    // The name goes first, since a new one discards the state that the next step would compare
    // with.
    ReportNewName();
    // The mark is cleared before the report, because a listener may come back through `For` while
    // it is being sent and would set off the same report again.
    if (std::exchange(hasNewState_, false)) {
        ReportNewState();
    }
}

void AccessibleItem::ReportNewState() {
    // Copied first, since `state()` overwrites `toldState_`.
    const std::optional<QAccessible::State> before = toldState_;
    // Cleared so that `state()` says whether the item can really be expanded.
    isJustTicked_ = false;
    const QAccessible::State now = state();
    QAccessible::State changed;
    if (before) {
        // A field set in `changed` means that it is news, not that it is on: taking a tick away
        // sets `checked` as well. Listeners read the new value from `state()`.
        changed.checked = before->checked != now.checked || before->checkStateMixed != now.checkStateMixed;
        changed.expanded = before->expanded != now.expanded;
        changed.disabled = before->disabled != now.disabled;
    } else {
        // Nothing is known to compare with, so whatever the item can have is told. A collapsed
        // check box reports its tick and its expansion; a plain item, which has neither, reports
        // `disabled` so that the event is not empty.
        changed.checked = now.checkable;
        changed.expanded = now.expandable;
        changed.disabled = !now.checkable && !now.expandable;
    }
    // Set before the event is sent, because listeners ask for the state while they handle it.
    isJustTicked_ = changed.checked;
    QAccessibleStateChangeEvent report(this, changed);
    QAccessible::updateAccessibility(&report);
    if (before && before->selected != now.selected) {
        QAccessibleEvent selection(this, QAccessible::Selection);
        QAccessible::updateAccessibility(&selection);
    }
}

// Asked anew each time. A node that the source no longer knows gives default facts, so callers
// need no test of their own.
AccessibleFacts AccessibleItem::Facts() const {
    return source != nullptr ? source->Facts(node_).value_or(AccessibleFacts{}) : AccessibleFacts{};
}

QString AccessibleItem::Value() const {
    return ToQString(Facts().value);
}

/// In other values the caret is at the end. One that describes the whole thing is selected: only then readers say what
/// it changes to.
AccessibleText AccessibleItem::Text() const {
    if (const auto text = source != nullptr ? source->Text(node_) : std::nullopt) {
        return *text;
    }
    const AccessibleFacts facts = Facts();
    const int end = static_cast<int>(facts.value.size());
    // A value of five units has its caret at 5 and the selection from 5 to 5, which is none. If it
    // equals the description, the selection runs from 0 to 5.
    return {end, facts.value == facts.description ? 0 : end, end};
}

bool AccessibleItem::isValid() const {
    return source != nullptr && source->Facts(node_).has_value();
}

QObject* AccessibleItem::object() const {
    return node_.item.empty() ? DisplayWindow::Find(node_.window) : nullptr;
}

QWindow* AccessibleItem::window() const {
    // Climbs from parent to parent, as a node's own window need not be one on the display. The
    // nearest one that is counts.
    for (std::optional<AccessibleNode> node = node_; node && source != nullptr; node = source->Parent(*node)) {
        if (DisplayWindow* found = DisplayWindow::Find(node->window)) {
            return found;
        }
    }
    return nullptr;
}

void* AccessibleItem::interface_cast(QAccessible::InterfaceType type) {
    switch (type) {
        case QAccessible::ActionInterface:
            return static_cast<QAccessibleActionInterface*>(this);
        case QAccessible::TextInterface:
            // An editable text keeps this interface even while it is empty; otherwise readers
            // could not follow the caret in an empty field.
            return Facts().value.empty() && role() != QAccessible::EditableText
                       ? nullptr
                       : static_cast<QAccessibleTextInterface*>(this);
        case QAccessible::EditableTextInterface:
            return state().editable ? static_cast<QAccessibleEditableTextInterface*>(this) : nullptr;
        default:
            return nullptr;
    }
}

QAccessibleInterface* AccessibleItem::parent() const {
    const std::optional<AccessibleNode> parent = source != nullptr ? source->Parent(node_) : std::nullopt;
    // What has no parent in the source hangs directly under the application, which is Qt's root.
    return parent ? For(*parent) : QAccessible::queryAccessibleInterface(qApp);
}

int AccessibleItem::childCount() const {
    return source != nullptr ? source->ChildCount(node_) : 0;
}

QAccessibleInterface* AccessibleItem::child(int index) const {
    const std::optional<AccessibleNode> child =
        source != nullptr && index >= 0 ? source->Child(node_, index) : std::nullopt;
    return child ? For(*child) : nullptr;
}

int AccessibleItem::indexOfChild(const QAccessibleInterface* child) const {
    const auto* item = dynamic_cast<const AccessibleItem*>(child);
    if (item == nullptr || source == nullptr) {
        return -1;
    }
    if (!item->node_.item.empty()) {
        // The last number in a node's path counts from 1: a path that ends in 3 is child 2. The
        // caller has to ask about a child of this very node, since the path is not compared.
        return item->node_.item.back() - 1;
    }
    // Windows stand last, and there are few of them.
    int index = childCount() - 1;
    // Ends at -1, Qt's answer for what is not a child, if the window is not found.
    while (index >= 0 && source->Child(node_, index) != item->node_) {
        --index;
    }
    return index;
}

QAccessibleInterface* AccessibleItem::childAt(int x, int y) const {
    // Goes backwards, so that where children overlap the last one is found, and windows before the
    // items they cover. Without a source there are no children, and the loop does not start.
    for (int index = childCount() - 1; index >= 0; --index) {
        const std::optional<AccessibleNode> child = source->Child(node_, index);
        const std::optional<AccessibleFacts> facts = child ? source->Facts(*child) : std::nullopt;
        // A closed page still has its place.
        if (facts && !(facts->state & kInvisible) && ToUnits(facts->place).contains(x, y)) {
            return For(*child);
        }
    }
    return nullptr;
}

QAccessibleInterface* AccessibleItem::focusChild() const {
    const std::optional<AccessibleNode> focused = source != nullptr ? source->Focused() : std::nullopt;
    return focused ? For(*focused) : nullptr;
}

QAccessible::Role AccessibleItem::role() const {
    // Qt has the platform's role numbers.
    return static_cast<QAccessible::Role>(Facts().role);
}

QAccessible::State AccessibleItem::state() const {
    const AccessibleFacts facts = Facts();
    const auto role = static_cast<QAccessible::Role>(facts.role);
    QAccessible::State state;
    SetFlags(state, facts.state);
    // Other roles count too, if they are ticked now or have a separate node for the tick.
    state.checkable = role == QAccessible::CheckBox || role == QAccessible::RadioButton || state.checked || facts.tick;
    state.editable = role == QAccessible::EditableText && !(facts.state & (kReadOnly | kUnavailable));
    state.active = window() != nullptr && node_.item.empty() && window() == QGuiApplication::focusWindow();
    // Only `expandable` is withdrawn; `expanded` and `collapsed` still tell the truth.
    state.expandable = state.expandable && !isJustTicked_;
    // Each call counts as telling, whoever makes it. `ReportNewState` compares with this.
    toldState_ = state;
    return state;
}

QRect AccessibleItem::rect() const {
    return ToUnits(Facts().place);
}

QString AccessibleItem::text(QAccessible::Text kind) const {
    const AccessibleFacts facts = Facts();
    switch (kind) {
        case QAccessible::Name:
            // From now on a listener may remember this name, so `ReportNewName` watches it.
            toldName_ = ToQString(facts.name);
            return *toldName_;
        case QAccessible::Description:
            return ToQString(facts.description);
        case QAccessible::Value:
            return ToQString(facts.value);
        case QAccessible::Accelerator:
            return ToQString(facts.shortcut);
        default:
            return {};
    }
}

void AccessibleItem::setText(QAccessible::Text kind, const QString& text) {
    if (source != nullptr && kind == QAccessible::Value) {
        source->RequestValue(node_, text.toStdU16String());
    }
}

QStringList AccessibleItem::actionNames() const {
    const AccessibleFacts facts = Facts();
    QStringList names;
    if (!facts.action.empty()) {
        // The source's own word for the action only shows that there is one; Qt's standard name is
        // what readers look for.
        names << pressAction();
    }
    if (facts.tick) {
        names << kToggle;
    }
    if (facts.state & kFocusable) {
        names << setFocusAction();
    }
    return names;
}

void AccessibleItem::doAction(const QString& name) {
    if (source == nullptr) {
        return;
    }
    if (name == setFocusAction()) {
        source->RequestFocus(node_);
    } else if (const AccessibleFacts facts = Facts(); name == kToggle && facts.tick) {
        source->RequestAction(*facts.tick);
    } else {
        source->RequestAction(node_);
    }
}

QStringList AccessibleItem::keyBindingsForAction(const QString& name) const {
    const QString shortcut = text(QAccessible::Accelerator);
    return name == pressAction() && !shortcut.isEmpty() ? QStringList(shortcut) : QStringList();
}

QString AccessibleItem::text(int start, int end) const {
    // A negative end means up to the end of the text. Otherwise `end` is not included: from 2 to 5
    // gives three units.
    return Value().mid(start, end < 0 ? -1 : end - start);
}

int AccessibleItem::characterCount() const {
    // Counted in 16-bit units like a `QString`, so offsets fit on both sides without conversion.
    return static_cast<int>(Facts().value.size());
}

int AccessibleItem::cursorPosition() const {
    return Text().caret;
}

int AccessibleItem::selectionCount() const {
    const AccessibleText text = Text();
    return text.selectionStart != text.selectionEnd ? 1 : 0;
}

// There is at most one selection, so the index plays no part here or in the methods below.
void AccessibleItem::selection(int, int* start, int* end) const {
    const AccessibleText text = Text();
    *start = text.selectionStart;
    *end = text.selectionEnd;
}

void AccessibleItem::addSelection(int start, int end) {
    if (source != nullptr) {
        // With one selection at most, adding one means setting it. `setSelection` and
        // `setCursorPosition` end here as well, the latter with an empty range.
        source->RequestSelection(node_, start, end);
    }
}

void AccessibleItem::removeSelection(int) {
    // An empty selection at the caret takes the place of the old one, and the caret stays put.
    setCursorPosition(cursorPosition());
}

void AccessibleItem::setSelection(int, int start, int end) {
    addSelection(start, end);
}

QRect AccessibleItem::characterRect(int index) const {
    // Single letters have places only where the source has a text for the node. Elsewhere the
    // whole item stands for each of them.
    return source != nullptr && source->Text(node_) ? ToUnits(source->LetterPlace(node_, index)) : rect();
}

int AccessibleItem::offsetAtPoint(const QPoint& point) const {
    // Qt measures in units and the source in pixels, hence the conversion; -1 means that there is
    // no offset.
    return source != nullptr && source->Text(node_) ? source->LetterAt(node_, ToPixels(QPointF(point))) : -1;
}

QString AccessibleItem::attributes(int, int* start, int* end) const {
    *start = 0;
    *end = characterCount();
    // The whole text is one run without attributes, so a reader that goes from run to run is done
    // after one step.
    return {};
}

void AccessibleItem::deleteText(int start, int end) {
    replaceText(start, end, {});
}

void AccessibleItem::insertText(int offset, const QString& text) {
    replaceText(offset, offset, text);
}

void AccessibleItem::replaceText(int start, int end, const QString& text) {
    // Where the source has a text, it replaces just the range. Elsewhere the whole value is put
    // together here and requested: "cat" with 1 to 2 replaced by "u" is sent as "cut". Deleting is
    // the case of an empty text, inserting that of an empty range.
    if (source != nullptr && source->Text(node_)) {
        source->RequestReplacement(node_, start, end, text.toStdU16String());
    } else {
        setText(QAccessible::Value, Value().replace(start, end - start, text));
    }
}

}  // namespace desktop
