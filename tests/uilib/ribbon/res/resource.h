#pragma once

#define IDD_PROPERTIES 201

#define IDC_TITLE 1001
#define IDC_COMMENT 1002
#define IDC_SHARED 1003
