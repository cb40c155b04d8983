#pragma once

#include <type_traits>
#include <utility>

/// Gives a variable another value for as long as it lives. The variable must live longer.
template <class Value>
class CZavuScopedValue {
public:
    CZavuScopedValue(Value& variable, std::type_identity_t<Value> value)
        : m_variable(variable), m_former(std::exchange(variable, std::move(value))) {}
    ~CZavuScopedValue() { m_variable = std::move(m_former); }
    CZavuScopedValue(const CZavuScopedValue&) = delete;
    CZavuScopedValue& operator=(const CZavuScopedValue&) = delete;

private:
    Value& m_variable;
    Value m_former;
};
