#pragma once

#include <memory>

#include "platform/app/core/Wnd.h"
#include "platform/controls/views/HeaderMessages.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/grid/view/GridColors.h"

/// The pictures among which the icon-set values of a column's items choose, from the lowest to the highest.
struct CZavuGridDataStateIconSet {
    CZavuToolBarImages m_Images;
    bool m_bReverseOrder = false;
    bool m_bAlignRight = false;
};

/// One column. What belongs to it is kept here, so that it moves along when columns are inserted before it.
class CZavuGridColumnsItem : public CObject {
public:
    CString m_strName;
    int m_nWidth = 0;              ///< at scale 1
    bool m_bExplicitWidth = true;  ///< off: the grid's `OnGetColumnAutoWidth` tells
    bool m_bFixedWidth = false;
    int m_iImage = -1;
    bool m_bTextHidden = false;
    bool m_bWrapText = false;
    int m_nAlign = HDF_LEFT;
    int m_nItemOption = 0;
    bool m_bMarked = true;  ///< a report's preview may start under the first marked column
    CRuntimeClass* m_pItemClass = nullptr;
    ZAVU_GRID_COLOR_DATA::ColorData m_DataBarColors;
    CZavuGridDataStateIconSet m_IconSet;

private:
    friend class CZavuGridColumnsInfo;

    bool m_bVisible = true;
    bool m_bTextTruncated = false;
    int m_nSortState = 0;
    int m_nFittedWidth = 0;
    std::unique_ptr<CWnd> m_pFilterEdit;
};
