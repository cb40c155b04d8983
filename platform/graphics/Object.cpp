/*
 * Owns the drawing objects in one handle table, with the recently found ones remembered in front
 * of it. Register() puts an object in and tells it its handle; Delete() takes it out at once,
 * unless it is there for good or still selected. A selected one is only marked, and the last
 * Deselect() removes it.
 */
#include "platform/graphics/Object.h"

#include "platform/base/system/HandleTable.h"
#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/images/SystemColors.h"

namespace graphics {
namespace {

/// Lives until the process ends: static objects of programs still delete their pens and fonts while they go.
HandleTable<std::unique_ptr<Object>, HGDIOBJ>& Table() {
    static auto& table = *new HandleTable<std::unique_ptr<Object>, HGDIOBJ>;
    return table;
}

void Remove(HGDIOBJ handle) {
    // The remembered pointer has to go before the table frees the object, or FindObject() would
    // still return it. Handles share the 64 places, so another handle's entry is left alone.
    RecentObject& recent = RecentPlace(handle);
    if (recent.handle == handle) {
        recent = {};
    }
    Table().Remove(handle);
}

}  // namespace

// Destroys this very object; the caller must not touch a member afterwards.
void Object::RemoveDeleted() {
    Remove(handle_);
}

HGDIOBJ Register(std::unique_ptr<Object> object) {
    // Kept because `object` is empty after the move, while the handle is known only once the table
    // has the object.
    Object* added = object.get();
    added->handle_ = Table().Add(std::move(object));
    return added->handle_;
}

HGDIOBJ RegisterForGood(std::unique_ptr<Object> object) {
    object->isForGood_ = true;
    return Register(std::move(object));
}

bool Delete(HGDIOBJ handle) {
    Object* object = FindObject(handle);
    // A second deletion of an object that is still selected fails.
    if (!object || object->isDeleted_) {
        return false;
    }
    if (object->isForGood_) {
        return true;
    }
    if (object->IsSelected()) {
        object->isDeleted_ = true;
        return true;
    }
    Remove(handle);
    return true;
}

std::size_t ObjectCount() {
    return Table().Count();
}

Object* FindInTable(HGDIOBJ handle) {
    std::unique_ptr<Object>* entry = Table().Find(handle);
    if (!entry) {
        return nullptr;
    }
    // Takes the place of whatever was remembered there. Failed lookups are not remembered.
    RecentPlace(handle) = {handle, entry->get()};
    return entry->get();
}

const Region* FindRegion(HRGN region) {
    const RegionObject* found = Find<RegionObject>(region);
    return found ? &found->region : nullptr;
}

HRGN CreateRegion(Region pixels) {
    return static_cast<HRGN>(Register(std::make_unique<RegionObject>(std::move(pixels))));
}

bool ReplaceRegion(HRGN region, Region pixels) {
    RegionObject* found = Find<RegionObject>(region);
    if (found) {
        found->region = std::move(pixels);
    }
    return found != nullptr;
}

Brush* FindSystemBrush(UINT_PTR number) {
    // Number 1 stands for colour index 0, since 0 would be a null handle.
    return number > 0 && number <= COLOR_MENUBAR + 1 ? Find<Brush>(GetSysColorBrush(static_cast<int>(number) - 1))
                                                     : nullptr;
}

}  // namespace graphics
