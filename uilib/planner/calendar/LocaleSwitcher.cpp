#include "uilib/planner/calendar/LocaleSwitcher.h"

#include <clocale>

#include "platform/base/time/DateTime.h"

CZavuLocaleSwitcher::CZavuLocaleSwitcher(BOOL keep) {
    if (!keep) {
        m_strFormer = ::_wsetlocale(LC_ALL, nullptr);
        ::_wsetlocale(LC_ALL, GetLocaleText(LOCALE_SENGLANGUAGE) + u'_' + GetLocaleText(LOCALE_SENGCOUNTRY));
    }
}

CZavuLocaleSwitcher::~CZavuLocaleSwitcher() {
    if (!m_strFormer.IsEmpty()) {
        ::_wsetlocale(LC_ALL, m_strFormer);
    }
}
