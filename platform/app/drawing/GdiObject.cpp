/*
 * Ties drawing handles to C++ objects through one map shared by the whole program. Attach enters
 * an owner as the permanent object for its handle, and Detach takes that entry out. FromHandle
 * answers from the same map and has MakeTemporary build a borrowed object for an unknown handle,
 * which DeleteTempMap later discards. The creating functions pass what GDI returns to Attach, so a
 * failed call ends as FALSE.
 */
#include "platform/app/drawing/GdiObject.h"

#include "platform/app/core/ObjectMap.h"
#include "platform/app/drawing/Dc.h"
#include "platform/base/resources/Resource.h"

IMPLEMENT_DYNAMIC(CGdiObject, CObject)
IMPLEMENT_DYNAMIC(CPen, CGdiObject)
IMPLEMENT_DYNAMIC(CBrush, CGdiObject)
IMPLEMENT_DYNAMIC(CFont, CGdiObject)
IMPLEMENT_DYNAMIC(CBitmap, CGdiObject)
IMPLEMENT_DYNAMIC(CPalette, CGdiObject)
IMPLEMENT_DYNAMIC(CRgn, CGdiObject)

namespace {

ObjectMap<CGdiObject, HGDIOBJ>& Objects() {
    // Never destroyed: objects in static storage still leave it at the program's end.
    static auto* const objects = new ObjectMap<CGdiObject, HGDIOBJ>;
    return *objects;
}

std::unique_ptr<CGdiObject> MakeTemporary(HGDIOBJ handle) {
    std::unique_ptr<CGdiObject> object;
    // The class must match the kind, since FromHandleAs finds it by dynamic_cast; other kinds get
    // the plain base, which no typed lookup accepts.
    switch (::GetObjectType(handle)) {
        case OBJ_PEN:
        case OBJ_EXTPEN:
            object = std::make_unique<CPen>();
            break;
        case OBJ_BRUSH:
            object = std::make_unique<CBrush>();
            break;
        case OBJ_FONT:
            object = std::make_unique<CFont>();
            break;
        case OBJ_BITMAP:
            object = std::make_unique<CBitmap>();
            break;
        case OBJ_PAL:
            object = std::make_unique<CPalette>();
            break;
        case OBJ_REGION:
            object = std::make_unique<CRgn>();
            break;
        default:
            object = std::make_unique<CGdiObject>();
            break;
    }
    object->m_hObject = handle;
    return object;
}

}  // namespace

CGdiObject* CGdiObject::FromHandle(HGDIOBJ handle) {
    return Objects().Find(handle, MakeTemporary);
}

void CGdiObject::DeleteTempMap() {
    // Clearing the handle first keeps the destructor from deleting a GDI object that the temporary
    // one never owned.
    Objects().DeleteTemporary([](CGdiObject& object) { object.m_hObject = nullptr; }, ::GetObjectType);
}

BOOL CGdiObject::Attach(HGDIOBJ handle) {
    if (!handle) {
        return FALSE;
    }
    // The former handle goes only once the new one is known not to be null, so a failed creation
    // leaves the object as it was.
    DeleteObject();
    m_hObject = handle;
    Objects().SetPermanent(handle, this);
    return TRUE;
}

HGDIOBJ CGdiObject::Detach() {
    const HGDIOBJ handle = m_hObject;
    if (handle && Objects().FindPermanent(handle) == this) {
        Objects().RemovePermanent(handle);
    }
    m_hObject = nullptr;
    return handle;
}

BOOL CGdiObject::DeleteObject() {
    // Detach runs first, so the map has dropped the handle before GDI may give its value to a new
    // object.
    return m_hObject && ::DeleteObject(Detach());
}

BOOL CBrush::CreatePatternBrush(CBitmap* bitmap) {
    return Attach(::CreatePatternBrush(*bitmap));
}

BOOL CFont::CreatePointFont(int size, LPCTSTR faceName, CDC* dc) {
    constexpr int kTenthsOfPointPerInch = 720;
    const int resolution = dc ? dc->GetDeviceCaps(LOGPIXELSY) : ::GetScreenResolution();
    // 120 tenths at 96 dots per inch give 120 * 96 / 720 = 16 pixels.
    CSize height(0, MulDiv(size, resolution, kTenthsOfPointPerInch));
    if (dc) {
        dc->DPtoLP(&height);
    }
    // A negative height asks for that of the characters, not of the cell; the absolute value is
    // needed because a mapping mode may turn the axis round.
    return CreateFont(-std::abs(height.cy), 0, 0, 0, FW_NORMAL, 0, 0, 0, DEFAULT_CHARSET, OUT_DEFAULT_PRECIS,
                      CLIP_DEFAULT_PRECIS, DEFAULT_QUALITY, DEFAULT_PITCH, faceName);
}

BOOL CBitmap::LoadBitmap(LPCTSTR name) {
    return Attach(::LoadBitmap(AfxFindResourceHandle(name, RT_BITMAP), name));
}

BOOL CBitmap::CreateCompatibleBitmap(CDC* dc, int width, int height) {
    return Attach(::CreateCompatibleBitmap(*dc, width, height));
}
