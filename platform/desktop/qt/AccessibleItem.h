#pragma once

#include <QAccessible>
#include <optional>

#include "platform/desktop/Accessibility.h"

namespace desktop {

/// Qt connects to the bus with the first event it is given; without one, nobody would ever find the program.
void JoinAccessibilityBus(QWindow* window);

/// One node as the accessibility bus sees it. Each question goes to the source.
class AccessibleItem : public QAccessibleInterface,
                       public QAccessibleActionInterface,
                       public QAccessibleTextInterface,
                       public QAccessibleEditableTextInterface {
public:
    /// The one interface of this node; made when first asked for.
    static QAccessibleInterface* For(const AccessibleNode& node);
    /// A window's interfaces end with it.
    static void Forget(HWND window);

    /// Tells of the states that are others now than listeners know.
    void ReportNewState();
    /// The next `For` tells of them. False while nobody has come to this node: then there is nothing to correct.
    static bool PostponeNewState(const AccessibleNode& node);
    void ForgetTick() { isJustTicked_ = false; }

    explicit AccessibleItem(AccessibleNode node) : node_(std::move(node)) {}

    bool isValid() const override;
    QObject* object() const override;
    QWindow* window() const override;
    void* interface_cast(QAccessible::InterfaceType type) override;

    QAccessibleInterface* parent() const override;
    int childCount() const override;
    QAccessibleInterface* child(int index) const override;
    int indexOfChild(const QAccessibleInterface* child) const override;
    QAccessibleInterface* childAt(int x, int y) const override;
    QAccessibleInterface* focusChild() const override;

    QAccessible::Role role() const override;
    QAccessible::State state() const override;
    QRect rect() const override;
    QString text(QAccessible::Text kind) const override;
    void setText(QAccessible::Text kind, const QString& text) override;

    QStringList actionNames() const override;
    void doAction(const QString& name) override;
    QStringList keyBindingsForAction(const QString& name) const override;

    QString text(int start, int end) const override;
    int characterCount() const override;
    int cursorPosition() const override;
    void setCursorPosition(int position) override { addSelection(position, position); }
    int selectionCount() const override;
    void selection(int index, int* start, int* end) const override;
    void addSelection(int start, int end) override;
    void removeSelection(int index) override;
    void setSelection(int index, int start, int end) override;
    QRect characterRect(int index) const override;
    int offsetAtPoint(const QPoint& point) const override;
    void scrollToSubstring(int, int) override {}
    QString attributes(int offset, int* start, int* end) const override;

    void deleteText(int start, int end) override;
    void insertText(int offset, const QString& text) override;
    void replaceText(int start, int end, const QString& text) override;

private:
    void ReportNews();
    /// Screen readers remember names, and what has this number now may be another row than the one they asked about.
    void ReportNewName();
    AccessibleFacts Facts() const;
    QString Value() const;
    AccessibleText Text() const;

    AccessibleNode node_;
    mutable std::optional<QString> toldName_;
    mutable std::optional<QAccessible::State> toldState_;
    /// Screen readers are silent about a new tick while the item can be expanded. So it can't, until it tells other
    /// news.
    bool isJustTicked_ = false;
    bool hasNewState_ = false;
};

}  // namespace desktop
