#pragma once

#include "platform/app/core/Handlers.h"

/// BEGIN_MESSAGE_MAP for a class template with one parameter.
#define BEGIN_TEMPLATE_MESSAGE_MAP(theClass, parameter, baseClass) \
    template <class parameter>                                     \
    const AFX_MSGMAP* theClass<parameter>::GetMessageMap() const { \
        return GetThisMessageMap();                                \
    }                                                              \
    template <class parameter>                                     \
    const AFX_MSGMAP* theClass<parameter>::GetThisMessageMap() {   \
        using ThisClass = theClass;                                \
        using TheBaseClass = baseClass;                            \
        static const AFX_MSGMAP_ENTRY entries[] = {
