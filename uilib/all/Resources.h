#pragma once

// For resource scripts: the styles, commands and keys that a template, a menu or a table of shortcuts names.

#include "platform/app/core/Ids.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/edit/RichEditMessages.h"
#include "platform/controls/ranges/ProgressMessages.h"
#include "platform/controls/ranges/ScrollBarStyles.h"
#include "platform/controls/ranges/TrackBarMessages.h"
#include "platform/controls/ranges/UpDownMessages.h"
#include "platform/controls/simple/AnimateMessages.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/controls/simple/StaticMessages.h"
#include "platform/controls/simple/TabMessages.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/controls/views/HeaderMessages.h"
#include "platform/controls/views/ListViewMessages.h"
#include "platform/controls/views/TreeMessages.h"
#include "platform/windows/input/VirtualKeys.h"
#include "platform/windows/tree/Styles.h"
