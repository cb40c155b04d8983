#pragma once

// Plain defines: the resource compiler reads this file, too.

#define IDR_DOCUMENTS_FRAME 39000
#define IDR_DOCUMENTS_SHEET 39001
#define ID_DOCUMENTS_FIND 39002
