// A cell holds the date that somebody has entered in one of the natural ways, and the former one if that was undone.

#include "tests/hands/Moment.h"
#include "tests/uilib/grid/GridFixture.h"
#include "uilib/grid/items/GridDateTimeItem.h"

namespace {

class DateCellWishes : public FixtureOf<CZavuGridCtrl> {
protected:
    enum Kind { Plain, Both, DateOnly, TimeOnly, kKinds };
    static constexpr user::MomentParts kParts[kKinds] = {
        {true, true, true}, {true, true, false}, {true, false, false}, {false, true, false}};

    static CString WithoutSigns(user::Wish& wish, const std::vector<user::Piece>& pieces) {
        CString digits;
        for (const user::Piece& piece : pieces) {
            digits += Write(wish, piece, true, {});
        }
        return digits;
    }

    /// As other programs write it, and letters. A clock of twelve hours needs its AM and PM behind a name.
    static CString WriteAsOthers(user::Wish& wish, const COleDateTime& date, user::MomentParts parts) {
        const CString time = parts.time ? date.Format(wish.Maybe() ? u" %H:%M:%S" : u" %H:%M") : CString();
        const CString& month = wish.Locale().monthNames[static_cast<std::size_t>(date.GetMonth() - 1)];
        const bool isShortClock = parts.time && wish.Locale().time.Find(u't') >= 0;
        return isShortClock || wish.Maybe() ? date.Format(u"%Y-%m-%d") + time
                                            : date.Format(u"%d ") + month + date.Format(u" %Y") + time;
    }

    void Reset(const COleDateTime& date) {
        grid.RemoveAllRows();
        AddRow(grid, {_variant_t(date.m_dt, VT_DATE), {}, {}, {}, u"beside"});
        grid.GetRow(0)->ReplaceItem(Both, new CZavuGridDateTimeItem(date.m_dt));
        grid.GetRow(0)->ReplaceItem(DateOnly, new CZavuGridDateTimeItem(date.m_dt, CZavuGridDateTimeItem::DateOnly));
        grid.GetRow(0)->ReplaceItem(TimeOnly, new CZavuGridDateTimeItem(date.m_dt, CZavuGridDateTimeItem::TimeOnly));
        user::Pump();
    }
};

TEST_F(DateCellWishes, ACellHoldsTheDateThatWasEntered) {
    Fill(grid, 0, kKinds + 1, 110);
    user::TryWishes([&](user::Wish& wish) {
        const user::Moment before(wish);
        const user::Moment wanted(wish);
        const int kind = wish.Number(0, kKinds - 1);
        Reset(before.Date());
        grid.SetFocus();
        CString dateSign;
        if (wish.Maybe()) {
            grid.SetCurSel(Id(0, kind));
        } else if (wish.Maybe()) {
            // A date is typed from the part on that was clicked.
            const CRect cell = grid.GetItem(Id(0, kind))->GetRect();
            wish.Click(grid, CPoint(cell.left + 8, cell.CenterPoint().y), "the cell's beginning");
        } else {
            // Unless the signs in it tell that all of it is meant.
            const CRect cell = grid.GetItem(Id(0, kind))->GetRect();
            wish.Click(grid, CPoint(wish.Number(cell.left + 8, cell.right - 30), cell.CenterPoint().y), "the cell");
            dateSign = wish.Pick({u"/", u".", u"-"});
        }
        if (wish.Maybe(3)) {
            wish.Keys({VK_F2});
        }
        const user::MomentParts parts = kParts[kind];
        wish.Note("wants " + user::Moment::Seen(wanted.Date(), parts) + " in column " + std::to_string(kind) +
                  " instead of " + user::Moment::Seen(before.Date(), parts));
        const std::vector<user::Piece> pieces = wanted.Pieces(wish.Locale(), parts);
        if (kind == Plain) {
            // This is a text, and years of two digits are as the system has them.
            constexpr int kLastShortYear = 2029;
            CString text = WriteAll(wish, pieces, {kLastShortYear, false, GetLocaleText(LOCALE_SDATE)});
            if (pieces.back().letter == u't') {
                text = text.Left(text.ReverseFind(u' ') + 1) +
                       (pieces.back().number ? wish.Locale().afternoon : wish.Locale().morning);
            }
            if (wish.Maybe(4)) {
                text = wanted.Date().Format(u"%Y-%m-%d %H:%M:%S");
            }
            grid.GetEditedRow() ? wish.Enter(::GetFocus(), text) : wish.TypeWithSlips(text);
        } else {
            CString text = WriteAll(wish, pieces, {2090, false, dateSign});
            if (parts.date && !dateSign.IsEmpty() && wish.Maybe(3)) {
                // Many leave the signs out. Over a year, "20051985" would be another one that was corrected.
                const CString digits = WithoutSigns(wish, wanted.Pieces(wish.Locale(), {true, false, false}));
                const int end = parts.time ? text.Find(u' ') : text.GetLength();
                text = digits.Find(u"19") != 0 && digits.Find(u"20") != 0 ? digits + text.Mid(end) : text;
            }
            if (parts.date && wish.Maybe(4)) {
                text = WriteAsOthers(wish, wanted.Date(), parts);
            }
            wish.TypeWithSlips(text, text.View());
        }
        if (wish.Maybe()) {
            wish.Keys({VK_RETURN});
        } else {
            wish.Click(grid, Middle(0, kKinds), "another cell");
        }
        // The former seconds would stay unseen.
        const int unseen = parts.time && !parts.seconds ? wanted.Date().GetSecond() : 0;
        const user::MomentParts stored = {parts.date, parts.time, parts.time};
        EXPECT_EQ(user::Moment::Seen(grid.GetItem(Id(0, kind))->GetValue().date, stored),
                  user::Moment::Seen(wanted.Date() - COleDateTimeSpan(0, 0, 0, unseen), stored));
        grid.EndEdit(GridEndEdit::Cancelled, FALSE);
    });
}

TEST_F(DateCellWishes, AnEditIsBegunWithADigitBeyond16Bits) {
    Fill(grid, 0, kKinds + 1, 110);
    for (const int kind : {Plain, DateOnly}) {
        Reset(COleDateTime(2020, 1, 1, 0, 0, 0));
        grid.SetFocus();
        grid.SetCurSel(Id(0, kind));
        user::Type(u"\U0001E952\U0001E955.3.2019");
        user::Keys({VK_RETURN});
        EXPECT_EQ(COleDateTime(grid.GetItem(Id(0, kind))->GetValue().date), COleDateTime(2019, 3, 25, 0, 0, 0)) << kind;
    }
}

TEST_F(DateCellWishes, ACellThatIsEditedElsewhereTakesNoDigitBeyond16Bits) {
    class Elsewhere : public CZavuGridItem {
    public:
        BOOL OnEdit(const CPoint*) override { return TRUE; }
    };
    Fill(grid, 1, 1, 110);
    grid.GetRow(0)->ReplaceItem(0, new Elsewhere);
    grid.SetFocus();
    grid.SetCurSel(Id(0, 0));
    user::Type(u"\U0001E952");
    EXPECT_EQ(grid.GetEditedRow(), grid.GetRow(0));
    EXPECT_EQ(grid.GetItem(Id(0, 0))->GetValue().vt, VT_EMPTY);
}

TEST_F(DateCellWishes, ADateOfAnyLanguageIsTakenOrRefused) {
    Fill(grid, 0, kKinds + 1, 110);
    int refusals = 0;
    int count = 0;
    user::TryWishes([&](user::Wish& wish) {
        const user::WrittenMoment written(wish);
        if (written.text.IsEmpty()) {
            return;
        }
        // In a field with a clock of twelve, an hour by itself stays in its half of the day.
        // A cell for dates takes "12.07.33" for one, though some languages write times so.
        const bool isShortClock = GetLocaleText(LOCALE_ITIME) == u"0";
        const bool isPlain = written.form.hasDate ? wish.Maybe() : isShortClock && written.text.Find(u'.') < 0;
        const int kind = isPlain ? Plain : !written.form.hasDate ? TimeOnly : written.form.hasTime ? Both : DateOnly;
        const COleDateTime before = user::Moment(wish).Date();
        Reset(before);
        grid.SetFocus();
        grid.SetCurSel(Id(0, kind));
        wish.Type(written.text);
        wish.Keys({VK_RETURN});
        const bool isRefused = grid.GetEditedRow() != nullptr;
        grid.EndEdit(GridEndEdit::Cancelled, FALSE);
        const user::MomentParts parts = {written.form.hasDate, written.form.hasTime,
                                         written.form.hasSeconds && kind == Plain};
        EXPECT_EQ(user::Moment::Seen(grid.GetItem(Id(0, kind))->GetValue().date, parts),
                  user::Moment::Seen(isRefused ? before : written.date, parts));
        refusals += isRefused;
        ++count;
    });
    EXPECT_LE(refusals, 1 + count / 50) << "of " << count;
}

}  // namespace
