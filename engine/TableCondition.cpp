#include "engine/TableCondition.h"

namespace engine {

namespace {

constexpr const char* advancedScan = "The Advanced scan may bring more.";

std::string howManyAreMissing(const TableCondition& condition) {
    const bool isSure = condition.missing == TableCondition::Missing::Some;
    if (const auto count = condition.missingRows()) {
        return std::to_string(*count) + " of " + std::to_string(*condition.expectedRows) + " rows " +
               (!isSure       ? "may be missing"
                : *count == 1 ? "is missing"
                              : "are missing");
    }
    return isSure ? "Some rows are missing" : "Some rows may be missing";
}

std::string rowsThat(std::uint64_t count, const char* one, const char* several) {
    return std::to_string(count) + (count == 1 ? " row " + std::string(one) : " rows " + std::string(several));
}

}  // namespace

bool TableCondition::hasLoss() const {
    return lacksAnything() || doubtfulRows != 0 || mayHaveOldRows || isGuessed || isDoubtful || mayBeOutdated ||
           hasMoreRows();
}

bool TableCondition::lacksAnything() const {
    return !unreadable.empty() || missing != Missing::None || incompleteRows != 0 || lacksLaterValues ||
           mayLackColumns || wasChangedLate || mayBeMixed;
}

std::optional<std::uint64_t> TableCondition::missingRows() const {
    if (missing == Missing::None || !expectedRows || !foundRows || *foundRows >= *expectedRows) {
        return std::nullopt;
    }
    return *expectedRows - *foundRows;
}

std::string TableCondition::text() const {
    std::string text;
    const auto say = [&text](const std::string& sentence) { (text += text.empty() ? "" : " ") += sentence; };
    if (!unreadable.empty()) {
        if (missing != Missing::None) {
            say(howManyAreMissing(*this) + '.');
        }
        say(unreadable);
        if (mayGainByAdvancedScan) {
            say(advancedScan);
        }
        return text;
    }
    if (missing != Missing::None) {
        say(howManyAreMissing(*this) + ": " + whyMissing + '.');
    }
    if (mayGainByAdvancedScan) {
        say(advancedScan);
    }
    if (doubtfulRows != 0) {
        say(rowsThat(doubtfulRows, "comes from a damaged page", "come from damaged pages") +
            " and may hold wrong values.");
    }
    if (incompleteRows != 0) {
        say(rowsThat(incompleteRows, "has", "have") + " lost a part of a large value.");
    }
    if (lacksLaterValues) {
        say("Some rows have lost the value of a column that was added later, and show NULL there.");
    }
    if (mayLackColumns) {
        say("Columns may be missing: the rows have more than the damaged catalogue tells of.");
    }
    if (isGuessed) {
        say("Some of what tells of this table's rows or columns is lost: they were found by their form, and may be "
            "another table's, or have wrong values.");
    }
    if (isDoubtful) {
        say("Some of what tells of this table's rows or columns comes from damaged pages: values may be wrong or "
            "missing.");
    }
    const std::string counted = foundRows && expectedRows && *foundRows != *expectedRows
                                    ? " (" + std::to_string(*foundRows) + " are there, the server had counted " +
                                          std::to_string(*expectedRows) + ')'
                                    : "";
    if (mayHaveOldRows) {
        say("Deleted rows, or older copies of rows, may be among these" + (foundRows > expectedRows ? counted : "") +
            ": the list of pages in use is damaged.");
    } else if (hasMoreRows() && !wasChangedLate) {
        say("Deleted rows, or older copies of rows, may be among these: " + std::to_string(*foundRows) +
            " are there, the server had counted " + std::to_string(*expectedRows) + '.');
    }
    if (wasChangedLate) {
        say("Some rows may be missing or come twice: the table was changed while the backup ran" + counted + '.');
    }
    if (mayBeOutdated) {
        say("Some rows may be of another time than the others: what would tell is damaged.");
    }
    if (mayBeMixed) {
        say("Rows of another backup may stand among these, or in place of some: perhaps parts of two are mixed in this "
            "file.");
    }
    if (!strangeColumns.empty()) {
        say("Letters beyond A to Z may be wrong where the alphabet isn't known: in " + strangeColumns + '.');
    }
    if (isCompressed) {
        say("This table is compressed: check some of its values before you rely on them.");
    }
    return text;
}

}  // namespace engine
