#pragma once

// All drawing functions that programs call.

#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/gdi/GdiDraw.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/gdi/GdiText.h"
#include "platform/graphics/images/Icons.h"
#include "platform/graphics/images/ImageList.h"
#include "platform/graphics/images/SystemColors.h"
