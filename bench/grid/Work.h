#pragma once

// The same work for every table: 100,000 rows of four texts, four numbers, a date and a flag.

#include <malloc.h>

#include <array>
#include <map>
#include <string>
#include <vector>

#include "bench/ProcessorTime.h"

inline constexpr int kRows = 100'000;
inline constexpr int kColumns = 10;
inline constexpr int kVirtualRows = 10'000'000;
inline constexpr int kWidth = 1600;
inline constexpr int kHeight = 900;
inline constexpr int kRowHeight = 18;
inline constexpr int kColumnWidth = 150;
inline constexpr int kRounds = 3;
inline constexpr int kSteps = 15;

inline constexpr int kTextColumn = 0;
inline constexpr int kFilteredColumn = 1;
inline constexpr int kNumberColumn = 4;
/// In the filtered column of every tenth row.
inline constexpr char16_t kFilterText[] = u"kind 7";

struct Record {
    std::array<std::u16string, 4> texts;
    std::array<int, 2> integers;
    std::array<double, 2> fractions;
    int day;  ///< since 1970
    bool flag;
};
std::vector<Record> MakeRecords(int count);

/// Processor time in milliseconds, or bytes, by the name of the work.
class Figures {
public:
    void Measure(const std::string& name, const auto& work) { Add(name, ProcessorTime(work)); }
    void Add(const std::string& name, double figure) { m_Figures[name].push_back(figure); }
    bool Has(const std::string& name) const { return m_Figures.contains(name); }
    double Median(const std::string& name) const { return ::Median(m_Figures.at(name)); }

private:
    std::map<std::string, std::vector<double>> m_Figures;
};

inline double BytesInUse() {
    const struct mallinfo2 heap = ::mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

struct PeerFigures {
    Figures widget;
    Figures model;
};
PeerFigures MeasurePeers(const std::vector<Record>& records, int argumentCount, char** arguments);
Figures MeasureOurs(const std::vector<Record>& records);
