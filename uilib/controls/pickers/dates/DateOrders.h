#pragma once

#include "uilib/controls/pickers/dates/DateReading.h"

/// The orders in which somebody may type the parts of a date and time into a field: one after the other from the chosen
/// part on, or all of a date as the field, other programs or people elsewhere write it.
class CZavuDateOrders {
public:
    using Order = std::vector<DatePart>;

    /// After a click, "06151985" is a date wherever that was; who comes by keys wants just the chosen part.
    CZavuDateOrders(std::span<const DatePart> shown, int chosen, bool isClicked);

    /// The likelier come first.
    std::vector<Order> Find(std::span<const TypedSign> signs) const;

private:
    std::vector<Order> FindForDigits(std::u16string_view digits) const;
    bool IsDateWithoutSigns(const Order& date, std::u16string_view digits) const;
    /// With the parts of a time behind it, where the field has one.
    Order WithTime(Order date) const;

    Order m_date;  ///< the field's own
    Order m_fromChosen;
    DatePart m_chosen;
    bool m_hasTime;
    bool m_isClicked;
};
