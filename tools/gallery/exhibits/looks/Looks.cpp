#include "tools/gallery/Exhibits.h"
#include "uilib/themes/VisualManager.h"

namespace gallery {

namespace {

const ShownLook classic(0, u"Classic", [] { CZavuVisualManager::SetManagerClass(nullptr); });

}  // namespace

}  // namespace gallery
