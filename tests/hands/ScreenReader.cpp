/*
 * Walks the accessible objects from a window down to the innermost one under a point, and presses
 * it if it is enabled and offers that action.
 */
#include "tests/hands/ScreenReader.h"

#include "platform/desktop/qt/AccessibleItem.h"
#include "platform/desktop/qt/Scale.h"

namespace hands {

bool PressByReader(HWND window, POINT place) {
    // childAt counts from the screen at each depth, so one point serves the whole descent.
    const QPoint point = desktop::ToUnits(place).toPoint();
    QAccessibleInterface* item = desktop::AccessibleItem::For({window, {}});
    // Ends where no child lies under the point; without a root, item stays null and the result is
    // false.
    while (QAccessibleInterface* const child = item ? item->childAt(point.x(), point.y()) : nullptr) {
        item = child;
    }
    const QString press = QAccessibleActionInterface::pressAction();
    if (!item || item->state().disabled || !item->actionInterface()->actionNames().contains(press)) {
        return false;
    }
    item->actionInterface()->doAction(press);
    return true;
}

}  // namespace hands
