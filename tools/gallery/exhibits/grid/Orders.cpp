#include "tools/gallery/exhibits/grid/Orders.h"

#include "tools/gallery/Page.h"
#include "uilib/grid/items/GridCheckItem.h"
#include "uilib/grid/items/GridColorItem.h"
#include "uilib/grid/items/GridDateTimeItem.h"

namespace gallery {

void AddColumns(CZavuGridCtrl& grid, std::initializer_list<std::pair<LPCTSTR, int>> columns) {
    for (const auto& [name, width] : columns) {
        grid.InsertColumn(grid.GetColumnCount(), name, Page::Scaled(width));
    }
}

CZavuGridRow* MakeOrder(CZavuGridCtrl& grid, int number) {
    const auto pick = [number](const auto& texts, int step) {
        return _variant_t(texts[number * step % std::size(texts)]);
    };
    const int percent = number * 37 % 101;
    CZavuGridRow* row = grid.CreateRow(grid.GetColumnCount());
    row->GetItem(Goods)->SetValue(pick(kGoods, 1));
    row->GetItem(Town)->SetValue(pick(kTowns, 3));
    row->GetItem(State)->SetValue(pick(kStates, 2));
    for (const LPCTSTR state : kStates) {
        row->GetItem(State)->AddOption(state);
    }
    row->GetItem(Amount)->SetValue(_variant_t(LONG{number * 53 % 400}));
    row->GetItem(Amount)->SetItemFlags(CZavuGridItem::HasSpin);
    row->GetItem(Amount)->ChangeSettings().spinMax = 1000;
    row->GetItem(Price)->SetValue(_variant_t(percent * 0.35 + 1));
    row->GetItem(Price)->ChangeSettings().colorScale = percent;
    row->GetItem(Share)->SetValue(_variant_t(LONG{100 - percent}));
    row->GetItem(Share)->ChangeSettings().dataBar = 100 - percent;
    row->GetItem(Trend)->SetValue(_variant_t(LONG{percent - 50}));
    row->GetItem(Trend)->ChangeSettings().iconSet = percent;
    row->ReplaceItem(Due, new CZavuGridDateTimeItem(kSpring + number * 5 % 90, CZavuGridDateTimeItem::DateOnly));
    row->ReplaceItem(Paid, new CZavuGridCheckItem(number % 3 == 0));
    auto* label = new CZavuGridColorItem(number % 5 == 4 ? CZavuGridColorItem::kAutomatic
                                                         : RGB(percent * 2, 140, 250 - percent * 2));
    label->m_strAutomaticLabel = u"Automatic";
    label->m_strOtherLabel = u"Other...";
    row->ReplaceItem(Label, label);
    CString code;
    code.Format(u"%03d-%02d", number * 71 % 1000, number % 100);
    row->ReplaceItem(Code, new CZavuGridItem(_variant_t(code), 0, u"ddd dd", u"___-__"));
    return row;
}

void FillOrders(CZavuGridCtrl& grid, int count) {
    AddColumns(grid, {{u"Goods", 110},
                      {u"Town", 80},
                      {u"State", 95},
                      {u"Amount", 70},
                      {u"Price", 65},
                      {u"Share", 90},
                      {u"Trend", 65},
                      {u"Due", 110},
                      {u"Paid", 50},
                      {u"Label", 105},
                      {u"Code", 70}});
    for (const int column : {Amount, Price, Share, Trend}) {
        grid.GetColumnsInfo().GetColumn(column)->m_nAlign = HDF_RIGHT;
    }
    // Between numbers at the right and texts at the left.
    grid.GetColumnsInfo().GetColumn(Due)->m_nAlign = HDF_CENTER;
    for (int number = 0; number < count; ++number) {
        grid.AddRow(MakeOrder(grid, number));
    }
    grid.AdjustLayout();
}

}  // namespace gallery
