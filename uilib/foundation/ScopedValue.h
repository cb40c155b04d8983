#pragma once

#include "platform/base/system/ScopedValue.h"

template <class Value>
using CZavuScopedValue = ScopedValue<Value>;
