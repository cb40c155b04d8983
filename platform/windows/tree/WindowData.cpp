#include "platform/windows/tree/WindowData.h"

#include <algorithm>

#include "platform/base/system/HandleTable.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/queue/OtherThreads.h"

namespace windows {

namespace {

HandleTable<std::unique_ptr<Window>, HWND>& Table() {
    static auto& table = *new HandleTable<std::unique_ptr<Window>, HWND>;  // outlives static objects
    return table;
}

bool IsTopmost(const Window& window) {
    return (window.exStyle & WS_EX_TOPMOST) != 0;
}

}  // namespace

Window* Find(HWND handle) {
    std::unique_ptr<Window>* window = Table().Find(handle);
    return window ? window->get() : nullptr;
}

HWND AddWindow(std::unique_ptr<Window> window) {
    Window& added = *window;
    added.handle = Table().Add(std::move(window));
    NoteNewWindow(added.handle);
    return added.handle;
}

void ForgetWindow(HWND handle) {
    Table().Remove(handle);
    NoteGoneWindow(handle);
}

std::size_t WindowCount() {
    return Table().Count();
}

Window& Desktop() {
    static const HWND handle = [] {
        auto desktop = std::make_unique<Window>();
        desktop->kind = std::make_shared<ClassData>();
        desktop->kind->name = u"#32769";
        desktop->procedure = DefWindowProc;
        desktop->style = WS_VISIBLE | WS_POPUP | WS_CLIPCHILDREN;
        return AddWindow(std::move(desktop));
    }();
    return *Find(handle);
}

void Link(Window& window, Window& parent, Window* above) {
    Window* below = above ? above->next : parent.firstChild;
    if (&parent == &Desktop()) {
        // Topmost windows stay together in front of the others.
        while (below && !IsTopmost(window) && IsTopmost(*below)) {
            below = below->next;
        }
        while (IsTopmost(window) && below != parent.firstChild) {
            Window* over = below ? below->previous : parent.lastChild;
            if (IsTopmost(*over)) {
                break;
            }
            below = over;
        }
    }
    window.parent = &parent;
    window.next = below;
    window.previous = below ? below->previous : parent.lastChild;
    (window.previous ? window.previous->next : parent.firstChild) = &window;
    (below ? below->previous : parent.lastChild) = &window;
}

void Unlink(Window& window) {
    if (!window.parent) {
        return;
    }
    (window.previous ? window.previous->next : window.parent->firstChild) = window.next;
    (window.next ? window.next->previous : window.parent->lastChild) = window.previous;
    window.parent = window.next = window.previous = nullptr;
}

void SetOwner(Window& window, Window* owner) {
    if (window.owner) {
        std::erase(window.owner->owned, &window);
    }
    window.owner = owner;
    if (owner) {
        owner->owned.push_back(&window);
    }
}

Window* RootOf(Window& window) {
    Window* root = &window;
    while (root->parent && !root->IsTopLevel()) {
        root = root->parent;
    }
    return root;
}

bool IsAncestor(const Window& ancestor, const Window& window) {
    const Window* step = window.parent;
    while (step && step != &ancestor) {
        step = step->parent;
    }
    return step != nullptr;
}

std::vector<HWND> ChildrenOf(const Window& window) {
    std::vector<HWND> children;
    for (const Window* child = window.firstChild; child; child = child->next) {
        children.push_back(child->handle);
    }
    return children;
}

bool IsShown(const Window& window) {
    for (const Window* step = &window; step; step = step->parent) {
        if (!(step->style & WS_VISIBLE) || step->redrawOff) {
            return false;
        }
    }
    return true;
}

CRect Mirrored(const RECT& rect, int width) {
    return {width - rect.right, rect.top, width - rect.left, rect.bottom};
}

CRect PlaceOf(const Window& window) {
    const Window* parent = window.parent;
    return parent && parent->IsMirrored() ? Mirrored(window.rect, parent->ClientWidth()) : CRect(window.rect);
}

CRect ClientPlaceOf(const Window& window) {
    return window.IsMirrored() ? Mirrored(window.client, window.Width()) : CRect(window.client);
}

graphics::Region ShapeOf(const Window& window) {
    graphics::Region shape = window.shape;
    if (window.IsMirrored()) {
        shape.MirrorX(window.Width());
    }
    return shape;
}

graphics::Region InClient(const Window& window, graphics::Region area) {
    if (window.IsMirrored()) {
        area.MirrorX(window.ClientWidth());
    }
    return area;
}

POINT WindowOrigin(const Window& window) {
    const CPoint parent = window.parent ? ClientOrigin(*window.parent) : POINT{};
    return parent + PlaceOf(window).TopLeft();
}

POINT ClientOrigin(const Window& window) {
    CPoint origin;
    for (const Window* step = &window; step->parent; step = step->parent) {
        origin += PlaceOf(*step).TopLeft();
        origin += ClientPlaceOf(*step).TopLeft();
    }
    return origin;
}

}  // namespace windows
