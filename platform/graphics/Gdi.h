#pragma once

// All drawing functions that programs call.

#include "platform/graphics/GdiContext.h"
#include "platform/graphics/GdiDraw.h"
#include "platform/graphics/GdiObjects.h"
#include "platform/graphics/GdiText.h"
#include "platform/graphics/Icons.h"
#include "platform/graphics/ImageList.h"
#include "platform/graphics/SystemColors.h"
