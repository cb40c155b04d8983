#pragma once

#define IDR_FRAME 128
#define ID_FIRST 0x8001
#define ID_SECOND 0x8002
#define ID_THIRD 0x8003
