/*
 * Starts the border at the width that the current look gives, and passes the fields of the layout
 * through an archive in one fixed order, which stored data depends on.
 */
#include "uilib/frames/mdi/MDITabOptions.h"

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

CZavuMDITabOptions::CZavuMDITabOptions()
    : nBorderSize(CZavuVisualManager::GetInstance()->GetMDITabsDefaultBorderWidth()) {
    // A negative width such as -1 is a mark and not a length, so it must not be scaled.
    nBorderSize = nBorderSize < 0 ? nBorderSize : GlobalData().Scale(nBorderSize);
}

void CZavuMDITabOptions::Serialize(CArchive& archive) {
    for (int* const field : {&nLocation, &nStyle, &bStripCloseButton, &bTabIcons, &bAutoColors, &bActiveTabsMenu,
                             &bTabDrag, &nBorderSize}) {
        if (archive.IsStoring()) {
            archive << *field;
        } else {
            archive >> *field;
        }
    }
}
