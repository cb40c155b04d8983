#pragma once

#include <string>
#include <vector>

#include "platform/base/time/DateTime.h"

/// Dates and times as programs write them in all languages.
namespace hands {

/// A form in which a language writes them, by the parts that it has.
struct DateForm {
    std::string name;
    bool hasDate = true;
    bool hasTime = false;
    bool hasSeconds = false;
};

/// Of each language with its countries, as `desktop::ReadLocale` takes them.
const std::vector<std::string>& AllLocales();
const std::vector<DateForm>& AllDateForms();
/// Empty, where the language hasn't this form.
CString WriteDate(const std::string& locale, const DateForm& form, const COleDateTime& date);

}  // namespace hands
