#pragma once

#include <type_traits>
#include <utility>

/// Gives a variable another value for as long as it lives. The variable must live longer.
template <class Value>
class ScopedValue {
public:
    ScopedValue(Value& variable, std::type_identity_t<Value> value)
        : variable_(variable), former_(std::exchange(variable, std::move(value))) {}
    ~ScopedValue() { variable_ = std::move(former_); }
    ScopedValue(const ScopedValue&) = delete;
    ScopedValue& operator=(const ScopedValue&) = delete;

private:
    Value& variable_;
    Value former_;
};
