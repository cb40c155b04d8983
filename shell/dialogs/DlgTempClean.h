#pragma once

#include "platform/app/dialogs/Dialog.h"

/// Shown while the work folders are deleted at the end.
class CDlgTempClean : public CDialog {};
