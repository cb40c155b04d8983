#pragma once

#include <initializer_list>
#include <utility>

#include "uilib/grid/GridCtrl.h"

namespace gallery {

/// The first day on which an order is due.
inline constexpr DATE kSpring = 45383;

inline constexpr LPCTSTR kGoods[] = {u"Apples", u"Barley", u"Cheese",
                                     u"Dates",  u"Eggs",   u"Flour",
                                     u"Ginger", u"Honey",  u"Iced tea in bottles of half a litre",
                                     u"Jam",    u"Kale"};
inline constexpr LPCTSTR kTowns[] = {u"Aarhus", u"Bergen", u"Cork", u"Delft"};
inline constexpr LPCTSTR kStates[] = {u"Ordered", u"On its way", u"Delivered"};

/// The columns of the orders.
enum OrderColumn { Goods, Town, State, Amount, Price, Share, Trend, Due, Paid, Label, Code };

/// Adds columns with these names and widths, as at 100 %.
void AddColumns(CZavuGridCtrl& grid, std::initializer_list<std::pair<LPCTSTR, int>> columns);
/// A row of a merchant's book, for a grid with the columns of the orders; the grid owns it once it is added.
CZavuGridRow* MakeOrder(CZavuGridCtrl& grid, int number);
/// Gives the grid the columns and the first `count` orders.
void FillOrders(CZavuGridCtrl& grid, int count);

}  // namespace gallery
