#pragma once

#include "uilib/controls/dialogs/Dialog.h"

namespace gallery {

/// A page of the editor's backstage view: the sketch in small, and what there is to know of it.
class InfoPage : public CZavuDialog {
    DECLARE_DYNCREATE(InfoPage)

public:
    InfoPage();

protected:
    void OnPaint();
    DECLARE_MESSAGE_MAP()
};

}  // namespace gallery
