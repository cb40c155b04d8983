#pragma once

#include "platform/base/objects/List.h"
#include "uilib/toolbars/menus/DropDownList.h"

class CZavuEdit;

/// The proposals under an edit box. The chosen one becomes its text.
class CZavuEditDropDownList : public CZavuDropDownList {
    DECLARE_DYNAMIC(CZavuEditDropDownList)

public:
    explicit CZavuEditDropDownList(CZavuEdit* edit);

    virtual BOOL HasSameItems(const CStringList& texts);
    void OnChooseItem(UINT command) override;
};
