#pragma once

// All of the window platform's calls about windows.

#include "platform/windows/Frame.h"
#include "platform/windows/Hook.h"
#include "platform/windows/Input.h"
#include "platform/windows/MessageData.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Messages.h"
#include "platform/windows/Metrics.h"
#include "platform/windows/Paint.h"
#include "platform/windows/Placement.h"
#include "platform/windows/ScrollBars.h"
#include "platform/windows/Styles.h"
#include "platform/windows/Timer.h"
#include "platform/windows/Window.h"
#include "platform/windows/WindowClass.h"
