#pragma once

#include <iterator>
#include <memory>
#include <optional>
#include <vector>

#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/graphics/raster/Region.h"
#include "platform/graphics/raster/Surface.h"

namespace graphics {

/// What stands behind a drawing handle. All kinds share one table, so that a handle of one kind is never taken for a
/// living one of another.
class Object {
public:
    enum class Kind { kPen, kBrush, kFont, kBitmap, kRegion, kPalette, kContext };

    explicit Object(Kind kind) : kind_(kind) {}
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object() = default;

    Kind GetKind() const { return kind_; }
    HGDIOBJ Handle() const { return handle_; }
    /// Counts the contexts (and their saved states) that use the object.
    void Select() { ++selections_; }
    void Deselect() {
        if (--selections_ == 0 && isDeleted_) {
            RemoveDeleted();
        }
    }
    bool IsSelected() const { return selections_ > 0; }

private:
    friend HGDIOBJ Register(std::unique_ptr<Object> object);
    friend bool Delete(HGDIOBJ handle);
    friend HGDIOBJ RegisterForGood(std::unique_ptr<Object> object);

    void RemoveDeleted();

    Kind kind_;
    HGDIOBJ handle_ = nullptr;
    int selections_ = 0;
    bool isForGood_ = false;
    bool isDeleted_ = false;  // by the program, while still selected
};

HGDIOBJ Register(std::unique_ptr<Object> object);
/// Stock objects and system brushes: deleting them does nothing and answers success.
HGDIOBJ RegisterForGood(std::unique_ptr<Object> object);
bool Delete(HGDIOBJ handle);
/// All that live, stock objects included.
std::size_t ObjectCount();

/// The objects found last. Drawing asks for the same few again and again, several times in every call.
struct RecentObject {
    HGDIOBJ handle;
    Object* object;
};
inline RecentObject recentObjects[64];
inline RecentObject& RecentPlace(HGDIOBJ handle) {
    return recentObjects[reinterpret_cast<UINT_PTR>(handle) % std::size(recentObjects)];
}
Object* FindInTable(HGDIOBJ handle);

inline Object* FindObject(HGDIOBJ handle) {
    const RecentObject& recent = RecentPlace(handle);
    return recent.handle == handle ? recent.object : FindInTable(handle);
}

/// Null when the handle is gone or of another kind.
template <class T>
T* Find(HGDIOBJ handle) {
    Object* object = FindObject(handle);
    return object && object->GetKind() == T::kKind ? static_cast<T*>(object) : nullptr;
}

struct Pen : Object {
    static constexpr Kind kKind = Kind::kPen;
    Pen() : Object(kKind) {}

    DWORD style = PS_SOLID;
    int width = 0;
    COLORREF color = 0;
    bool takesContextColor = false;  ///< the stock pen whose colour is an attribute of each context
};

struct Brush : Object {
    static constexpr Kind kKind = Kind::kBrush;
    Brush() : Object(kKind) {}

    UINT style = BS_SOLID;
    COLORREF color = 0;
    int hatch = 0;
    bool takesContextColor = false;  ///< the stock brush whose colour is an attribute of each context
    /// Of hatched and pattern brushes. A one-bit pattern takes the context's colours when it is used.
    std::unique_ptr<Surface> pattern;
};

struct Bitmap : Object {
    static constexpr Kind kKind = Kind::kBitmap;
    Bitmap() : Object(kKind) {}

    std::shared_ptr<Surface> surface;
    /// The program may write to the pixels behind our back.
    bool isSection = false;
};

struct Palette : Object {
    static constexpr Kind kKind = Kind::kPalette;
    Palette() : Object(kKind) {}

    std::vector<PALETTEENTRY> entries;
};

struct RegionObject : Object {
    static constexpr Kind kKind = Kind::kRegion;
    explicit RegionObject(Region value) : Object(kKind), region(std::move(value)) {}

    Region region;
};

/// Null when the number is no system colour's index plus one.
Brush* FindSystemBrush(UINT_PTR number);

/// Also takes such a number in the place of a handle.
inline Brush* FindBrush(HBRUSH handle) {
    constexpr UINT_PTR kFirstHandle = 0x10000;
    const auto number = reinterpret_cast<UINT_PTR>(handle);
    return number < kFirstHandle ? FindSystemBrush(number) : Find<Brush>(handle);
}

}  // namespace graphics
