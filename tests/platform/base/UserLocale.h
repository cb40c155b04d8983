#pragma once

#include "platform/base/time/Locale.h"

/// While it lives, the user writes dates and numbers as Americans do, or as `settings` say. Tests run on machines of
/// any language: whoever compares such texts chooses one.
class UserLocale {
public:
    explicit UserLocale(const LocaleSettings& settings = {}) { SetUserLocale(settings); }
    ~UserLocale() { SetUserLocale(former_); }
    UserLocale(const UserLocale&) = delete;
    UserLocale& operator=(const UserLocale&) = delete;

private:
    const LocaleSettings former_ = GetUserLocale();
};
