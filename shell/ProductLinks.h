#pragma once

#include "platform/base/Types.h"

/// Where the product is at home.
inline constexpr LPCTSTR kProductName = u"Varnitek SQL Backup Zedaduvo";
inline constexpr LPCTSTR kHomePage = u"https://www.example.invalid/";
inline constexpr LPCTSTR kSalesMail = u"mailto:sales@example.invalid";
inline constexpr LPCTSTR kSupportMail = u"mailto:support@example.invalid";
