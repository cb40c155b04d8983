// The grid against Qt's table widget, and against Qt's table view on a model with a sorting proxy: processor time from
// the call until it is painted. With "ours" as the argument the peers are left out.

#include <cstdio>
#include <cstdlib>
#include <random>

#include "bench/grid/Work.h"

std::vector<Record> MakeRecords(int count) {
    std::mt19937 random(1);
    const auto word = [&random](std::size_t length) {
        std::u16string text(length, u' ');
        std::ranges::generate(text, [&random] { return static_cast<char16_t>(u'a' + random() % 26); });
        return text;
    };
    const auto number = [&random](unsigned limit) { return static_cast<int>(random() % limit); };
    std::vector<Record> records;
    for (int row = 0; row < count; ++row) {
        records.push_back({{word(6 + random() % 9),
                            u"Kind " + std::u16string(1, static_cast<char16_t>(u'0' + number(10))), word(8), word(12)},
                           {number(1'000'000), number(1000)},
                           {number(1'000'000) / 100.0, number(10'000) / 100.0},
                           18'000 + number(2000),
                           number(2) == 0});
    }
    return records;
}

int main(int argumentCount, char** arguments) {
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    const std::vector<Record> records = MakeRecords(kRows);
    // One after the other: a process has one application object at a time.
    const PeerFigures peers = argumentCount > 1 ? PeerFigures() : MeasurePeers(records, argumentCount, arguments);
    const Figures ours = MeasureOurs(records);

    std::printf("%-24s %10s %10s %10s   times as good as widget, model\n", "ms, or bytes", "widget", "model", "ours");
    for (const char* work : {"fill", "bytes a cell", "sort by text", "sort by text, German", "sort by number",
                             "sort, one is empty", "filter", "copy", "copy, with own format", "repaint", "page down",
                             "scroll a line", "arrow key", "virtual: set up", "virtual: to the end"}) {
        const double widget = peers.widget.Has(work) ? peers.widget.Median(work) : 0;
        const double model = peers.model.Has(work) ? peers.model.Median(work) : 0;
        std::printf("%-24s %10.2f %10.2f %10.2f   %6.1f %6.1f\n", work, widget, model, ours.Median(work),
                    widget / ours.Median(work), model / ours.Median(work));
    }
    for (const std::string work : {"paint", "key", "scroll"}) {
        const double few = ours.Median(work + " 1000");
        const double many = ours.Median(work + " 1000000");
        std::printf("%-6s at the end of a thousand rows %.3f ms, of a million %.3f ms: %.2f times\n", work.c_str(), few,
                    many, many / few);
    }
}
