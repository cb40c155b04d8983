#pragma once

#define IDB_ZAVU_FONT_TYPES 17000
