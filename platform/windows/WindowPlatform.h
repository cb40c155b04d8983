#pragma once

// All of the window platform's calls about windows.

#include "platform/windows/display/Metrics.h"
#include "platform/windows/frames/Frame.h"
#include "platform/windows/frames/ScrollBars.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/painting/Paint.h"
#include "platform/windows/queue/Hook.h"
#include "platform/windows/queue/MessageData.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/Timer.h"
#include "platform/windows/tree/Placement.h"
#include "platform/windows/tree/Styles.h"
#include "platform/windows/tree/Window.h"
#include "platform/windows/tree/WindowClass.h"
