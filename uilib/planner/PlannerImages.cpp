#include "uilib/planner/PlannerImages.h"

#include "platform/app/drawing/ImageList.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/planner/res/resource.h"

namespace {

CImageList& Strip() {
    // It lives as long as the table of drawing objects, which is as long as the program.
    static CImageList& strip = *new CImageList;
    return strip;
}

void Load(HINSTANCE module, LPCTSTR name, int width, COLORREF transparent) {
    Strip().DeleteImageList();
    if (name && width > 0) {
        Strip().Attach(::ImageList_LoadImage(module, name, width, 0, transparent, IMAGE_BITMAP, LR_CREATEDIBSECTION));
    }
}

}  // namespace

void LoadPlannerImageStrip(LPCTSTR name, int width, COLORREF transparent) {
    Load(AfxFindResourceHandle(name, RT_BITMAP), name, width, transparent);
}

void LoadPlannerImages() {
    constexpr int kWidth = 16;
    if (!Strip().GetSafeHandle()) {
        Load(ZavuModule(), MAKEINTRESOURCE(IDB_ZAVU_PLANNER_IMAGES), kWidth, CLR_NONE);
    }
}

CSize GetPlannerImageSize() {
    LoadPlannerImages();
    return Strip().GetImageSize();
}

void DrawPlannerImage(CDC* dc, const CPoint& point, int index) {
    LoadPlannerImages();
    if (dc && index >= 0 && index < Strip().GetImageCount()) {
        Strip().Draw(dc, index, point, ILD_NORMAL);
    }
}
