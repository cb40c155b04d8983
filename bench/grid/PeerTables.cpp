#include <QApplication>
#include <QClipboard>
#include <QDate>
#include <QHeaderView>
#include <QKeyEvent>
#include <QScrollBar>
#include <QSortFilterProxyModel>
#include <QTableWidget>

#include "bench/grid/Work.h"

namespace {

QVariant ValueOf(const Record& record, int column) {
    switch (column) {
        case 4:
        case 5:
            return record.integers[column - 4];
        case 6:
        case 7:
            return record.fractions[column - 6];
        case 8:
            return QDate(1970, 1, 1).addDays(record.day);
        case 9:
            return record.flag;
        default:
            return QString::fromStdU16String(record.texts[column]);
    }
}

/// Holds a value for each cell; with more rows than those, they repeat.
class Model : public QAbstractTableModel {
public:
    void Fill(const std::vector<Record>& records) {
        beginResetModel();
        m_Values.reserve(records.size() * kColumns);
        for (const Record& record : records) {
            for (int column = 0; column < kColumns; ++column) {
                m_Values.push_back(ValueOf(record, column));
            }
        }
        m_nRows = kRows;
        endResetModel();
    }
    void SetRowCount(int count) {
        beginResetModel();
        m_nRows = count;
        endResetModel();
    }

    int rowCount(const QModelIndex&) const override { return m_nRows; }
    int columnCount(const QModelIndex&) const override { return kColumns; }
    QVariant data(const QModelIndex& index, int role) const override {
        return role == Qt::DisplayRole ? m_Values[index.row() % kRows * kColumns + index.column()] : QVariant();
    }

private:
    std::vector<QVariant> m_Values;
    int m_nRows = 0;
};

void Show(QTableView& view) {
    view.verticalHeader()->hide();
    view.verticalHeader()->setMinimumSectionSize(kRowHeight);
    view.verticalHeader()->setDefaultSectionSize(kRowHeight);
    view.horizontalHeader()->setDefaultSectionSize(kColumnWidth);
    view.resize(kWidth, kHeight);
    view.show();
    QApplication::processEvents();
}

void Time(Figures& figures, const std::string& name, const auto& work) {
    figures.Measure(name, [&work] {
        work();
        // The first round lays out, the second paints.
        QApplication::processEvents();
        QApplication::processEvents();
    });
}

void MeasureView(Figures& figures, QTableView& view, const auto& fill, const auto& filter) {
    Show(view);
    const double before = BytesInUse();
    Time(figures, "fill", fill);
    figures.Add("bytes a cell", (BytesInUse() - before) / kRows / kColumns);
    const QAbstractItemModel& model = *view.model();
    view.setCurrentIndex(model.index(0, 0));
    for (int step = 0; step < kSteps; ++step) {
        Time(figures, "arrow key", [&] {
            QKeyEvent key(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier);
            QApplication::sendEvent(&view, &key);
        });
    }
    QScrollBar& bar = *view.verticalScrollBar();
    for (int step = 0; step < kSteps; ++step) {
        Time(figures, "repaint", [&] { view.viewport()->update(); });
        Time(figures, "page down", [&] { bar.triggerAction(QScrollBar::SliderPageStepAdd); });
        Time(figures, "scroll a line", [&] { bar.triggerAction(QScrollBar::SliderSingleStepAdd); });
    }
    Time(figures, "copy", [&] {
        view.selectAll();
        QString text;
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                text += model.index(row, column).data().toString();
                text += column + 1 < kColumns ? u'\t' : u'\n';
            }
        }
        QApplication::clipboard()->setText(text);
    });
    view.clearSelection();
    Time(figures, "filter", [&] { filter(QString::fromUtf16(kFilterText)); });
    filter(QString());
    Time(figures, "sort by text", [&] { view.sortByColumn(kTextColumn, Qt::AscendingOrder); });
    Time(figures, "sort by number", [&] { view.sortByColumn(kNumberColumn, Qt::AscendingOrder); });
}

void MeasureWidget(Figures& figures, const std::vector<Record>& records) {
    QTableWidget table(0, kColumns);
    const auto fill = [&] {
        table.setRowCount(kRows);
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                auto* item = new QTableWidgetItem;
                item->setData(Qt::DisplayRole, ValueOf(records[row], column));
                table.setItem(row, column, item);
            }
        }
    };
    MeasureView(figures, table, fill, [&table](const QString& text) {
        table.setUpdatesEnabled(false);
        for (int row = 0; row < kRows; ++row) {
            table.setRowHidden(row, !table.item(row, kFilteredColumn)->text().contains(text, Qt::CaseInsensitive));
        }
        table.setUpdatesEnabled(true);
    });
}

void MeasureModel(Figures& figures, const std::vector<Record>& records) {
    Model model;
    {
        QSortFilterProxyModel proxy;
        proxy.setSourceModel(&model);
        proxy.setFilterKeyColumn(kFilteredColumn);
        proxy.setFilterCaseSensitivity(Qt::CaseInsensitive);
        QTableView view;
        view.setModel(&proxy);
        MeasureView(
            figures, view, [&] { model.Fill(records); },
            [&](const QString& text) {
                // Its fastest way: told of each run of rows that goes, the view would take thirty times as long.
                proxy.setSourceModel(nullptr);
                proxy.setFilterFixedString(text);
                proxy.setSourceModel(&model);
            });
    }
    model.SetRowCount(0);
    QTableView view;
    view.setModel(&model);
    Show(view);
    Time(figures, "virtual: set up", [&] { model.SetRowCount(kVirtualRows); });
    Time(figures, "virtual: to the end", [&] { view.scrollToBottom(); });
}

}  // namespace

PeerFigures MeasurePeers(const std::vector<Record>& records, int argumentCount, char** arguments) {
    QApplication application(argumentCount, arguments);
    QApplication::setStyle("Fusion");
    QFont font = QApplication::font();
    font.setPixelSize(12);
    QApplication::setFont(font);
    PeerFigures figures;
    for (int round = 0; round < kRounds; ++round) {
        MeasureWidget(figures.widget, records);
        MeasureModel(figures.model, records);
    }
    return figures;
}
