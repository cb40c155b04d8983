#include "uilib/toolbars/CustomizeHost.h"

// TODO(customize): the dialog. Delete this file when it defines the function.
BOOL EditButtonAppearance(CZavuToolbarButton*, CZavuToolBarImages*, CWnd*, BOOL) {
    return FALSE;
}
