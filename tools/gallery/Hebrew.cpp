/*
 * Translates the gallery's English texts into Hebrew with one table, keyed by the plain English
 * text. InHebrew does the lookup and gives a text back unchanged if the table lacks it, so code
 * built on it can compare before and after to see whether there is anything to write. Localized
 * decides by the direction of the whole program, TextFor and Translate by the style of a window.
 * Translate and TranslateMenu walk through child windows and submenus, and TranslateMenu leaves
 * the decision to its caller. Nothing here leads back from Hebrew to English.
 */
#include "tools/gallery/Hebrew.h"

#include <map>
#include <string_view>

#include "uilib/foundation/GlobalData.h"

namespace gallery {

namespace {

// Keys are exact: capitals count, which is why "Align Left" and "Align left" both have an entry. A
// mnemonic sign must be left out, since InHebrew removes it before the search; "Rules & defaults"
// may keep its sign because a blank follows. Format signs such as %d and %s stand in the Hebrew in
// the same number and order as in the English, since arguments are matched to them by position.
// The \a and \b characters are kept in the same way.
const std::map<std::u16string_view, LPCTSTR>& Words() {
    // Built by the first call and kept. Keys and values merely refer to string literals, which
    // last as long as the program; a text built at run time could not be entered like this. Of two
    // entries with one key only one would stay, so a word has the same Hebrew wherever it appears.
    static const std::map<std::u16string_view, LPCTSTR> words = {
        // menus and commands
        {u"File", u"קובץ"},
        {u"Edit", u"עריכה"},
        {u"View", u"תצוגה"},
        {u"Window", u"חלון"},
        {u"Tools", u"כלים"},
        {u"Draw", u"ציור"},
        {u"New", u"חדש"},
        {u"Open", u"פתיחה"},
        {u"Save", u"שמירה"},
        {u"Save As", u"שמירה בשם"},
        {u"Close", u"סגירה"},
        {u"Undo", u"ביטול"},
        {u"Redo", u"ביצוע חוזר"},
        {u"Cut", u"גזירה"},
        {u"Copy", u"העתקה"},
        {u"Paste", u"הדבקה"},
        {u"Delete", u"מחיקה"},
        {u"Duplicate", u"שכפול"},
        {u"Select All", u"בחירת הכול"},
        {u"Find", u"חיפוש"},
        {u"Search", u"חיפוש"},
        {u"Customize", u"התאמה אישית"},
        {u"Shapes", u"צורות"},
        {u"Square", u"ריבוע"},
        {u"Circle", u"עיגול"},
        {u"Triangle", u"משולש"},
        {u"Align", u"יישור"},
        {u"Left", u"שמאל"},
        {u"Right", u"ימין"},
        {u"Ask me in a moment", u"שאלה בעוד רגע"},
        {u"Large icons", u"סמלים גדולים"},
        {u"Labels", u"תוויות"},
        {u"Five hundred items", u"חמש מאות פריטים"},
        {u"Menu to size", u"תפריט בגודל משתנה"},
        {u"Hide rare commands", u"הסתרת פקודות נדירות"},
        {u"Discard the shapes bar", u"הסרת סרגל הצורות"},
        {u"Disable the last bar", u"השבתת הסרגל האחרון"},
        {u"Disable the menu bar", u"השבתת סרגל התפריטים"},
        {u"A menu without a parent", u"תפריט ללא חלון אב"},
        {u"Recent", u"אחרונים"},
        {u"Grid lines", u"קווי רשת"},
        {u"No command yet", u"עדיין לא נבחרה פקודה"},

        // toolbars and menus
        {u"Toolbars", u"סרגלי כלים"},
        {u"Toolbars in other states", u"סרגלי כלים במצבים אחרים"},
        {u"Customizing", u"התאמה אישית"},
        {u"Standard", u"רגיל"},
        {u"Drawing", u"ציור"},
        {u"Set up before it was made", u"הוגדר לפני שנוצר"},
        {u"Set up after it was made", u"הוגדר אחרי שנוצר"},
        {u"Palettes", u"לוחות צבעים"},
        {u"Colour", u"צבע"},
        {u"Automatic", u"אוטומטי"},
        {u"Other", u"אחר"},
        {u"Shape", u"צורה"},
        {u"Font", u"גופן"},
        {u"Word", u"מילה"},
        {u"Typing", u"הקלדה"},
        {u"Cutting", u"גזירה"},
        {u"Item number %u", u"פריט מספר %u"},
        {u"Command %d: %s", u"פקודה %d: %s"},
        {u"Save your changes?", u"לשמור את השינויים?"},
        {u"Answer: yes", u"התשובה: כן"},
        {u"Answer: no", u"התשובה: לא"},
        {u"Begins a drawing", u"התחלת ציור חדש"},
        {u"Opens a drawing", u"פתיחת ציור"},
        {u"Saves the drawing", u"שמירת הציור"},
        {u"Moves the selection to the clipboard", u"העברת הבחירה ללוח"},
        {u"Copies the selection", u"העתקת הבחירה"},
        {u"Inserts what is on the clipboard", u"הוספת תוכן הלוח"},
        {u"Takes the last step back", u"ביטול הצעד האחרון"},
        {u"Looks for a word", u"חיפוש מילה"},
        {u"Aligns at the left", u"יישור לשמאל"},
        {u"Aligns at the right", u"יישור לימין"},
        {u"Colours the text", u"צביעת הטקסט"},
        {u"Draws a square", u"ציור ריבוע"},
        {u"Draws a circle", u"ציור עיגול"},
        {u"Draws a triangle", u"ציור משולש"},
        {u"Draws the shape that was used last", u"ציור הצורה האחרונה"},
        {u"Chooses a shape", u"בחירת צורה"},
        {u"Chooses the font", u"בחירת הגופן"},
        {u"The word to look for", u"המילה לחיפוש"},
        {u"Changes toolbars, menus and keys", u"שינוי סרגלים, תפריטים ומקשים"},
        {u"Closes this window", u"סגירת החלון"},
        {u"Your tools", u"הכלים שלך"},

        // panes
        {u"Docking", u"עגינה"},
        {u"Outlook bars", u"סרגלי ניווט"},
        {u"Tasks panes", u"חלוניות משימות"},
        {u"Toolboxes", u"ארגזי כלים"},
        {u"Name: main.cpp", u"שם: main.cpp"},
        {u"Lines: 214", u"שורות: 214"},
        {u"Changed: today", u"שונה: היום"},
        {u"Done: 0 errors", u"הסתיים: 0 שגיאות"},
        {u"Loop", u"לולאה"},
        {u"Condition", u"תנאי"},
        {u"Function", u"פונקציה"},
        {u"Ask about the dates", u"לשאול על התאריכים"},
        {u"Test with 2 GB", u"לבדוק עם 2 GB"},
        {u"Tidy main()", u"לסדר את main"},
        {u"Files", u"קבצים"},
        {u"Classes", u"מחלקות"},
        {u"Properties", u"מאפיינים"},
        {u"Output", u"פלט"},
        {u"Outline", u"מתאר"},
        {u"Toolbox", u"ארגז כלים"},
        {u"Toolbox with groups", u"ארגז כלים עם קבוצות"},
        {u"Watch", u"מעקב"},
        {u"Stack", u"מחסנית"},
        {u"Notes", u"הערות"},
        {u"Match case", u"התאמת רישיות"},
        {u"Whole words", u"מילים שלמות"},
        {u"Mode", u"מצב"},
        {u"Use markers", u"שימוש בסימונים"},
        {u"Use the rectangle", u"שימוש במלבן"},
        {u"There are \btwo ways\b to show where a pane will go.", u"יש \bשתי דרכים\b להראות לאן תגיע החלונית."},
        {u"A heading with a \alink\a", u"כותרת עם \aקישור\a"},
        {u"Drag the panes by their captions or their tabs.", u"גררו את החלוניות בכותרות או בלשוניות שלהן."},
        {u"Shortcuts", u"קיצורי דרך"},
        {u"Tasks", u"משימות"},
        {u"With a toolbar", u"עם סרגל כלים"},
        {u"Details", u"פרטים"},
        {u"Any part of a name will do, in any case.", u"מספיק כל חלק של השם."},
        {u"Never allowed", u"אסור תמיד"},
        {u"A tool was chosen", u"נבחר כלי"},

        // what is in a database
        {u"Tables", u"טבלאות"},
        {u"Views", u"תצוגות"},
        {u"Procedures", u"פרוצדורות"},
        {u"Stored procedures", u"פרוצדורות שמורות"},
        {u"Rules & defaults", u"כללים וברירות מחדל"},
        {u"Triggers", u"טריגרים"},
        {u"Functions", u"פונקציות"},
        {u"Keys", u"מפתחות"},
        {u"Count the rows", u"ספירת השורות"},
        {u"Export", u"ייצוא"},
        {u"Write a script", u"כתיבת סקריפט"},
        {u"Compare", u"השוואה"},
        {u"Check", u"בדיקה"},
        {u"Repair", u"תיקון"},
        {u"Ctrl+PgDn goes on to the next tab, and a double click renames a flat one.",
         u"לחיצה כפולה משנה את השם של לשונית שטוחה."},

        // reports
        {u"Workspace", u"סביבת עבודה"},
        {u"Summary", u"סיכום"},
        {u"Turnover", u"מחזור"},
        {u"Towns", u"ערים"},
        {u"Complaints", u"תלונות"},
        {u"Report %d", u"דוח %d"},
        {u"Print Preview", u"תצוגה לפני הדפסה"},
        {u"Remember Documents", u"זכירת המסמכים"},
        {u"Restore Documents", u"שחזור המסמכים"},
        {u"Windows", u"חלונות"},
        {u"Tabs", u"לשוניות"},
        {u"Tab Groups", u"קבוצות לשוניות"},
        {u"Outline as Document", u"המתאר כמסמך"},
        {u"Edit a Report in Place", u"עריכת דוח במקומו"},
        {u"New Window", u"חלון חדש"},
        {u"New Group", u"קבוצה חדשה"},
        {u"Maximize", u"הגדלה"},
        {u"Cascade", u"סידור מדורג"},
        {u"Tile", u"סידור זה לצד זה"},

        // controls
        {u"A label", u"תווית"},
        {u"Check box", u"תיבת סימון"},
        {u"Radio button", u"לחצן אפשרות"},
        {u"Button", u"לחצן"},
        {u"Text", u"טקסט"},
        {u"Chosen", u"נבחר"},
        {u"Date and time", u"תאריך ושעה"},
        {u"Everything", u"הכול"},
        {u"Time", u"שעה"},
        {u"Within 2024", u"בתוך 2024"},
        {u"Numbers", u"מספרים"},
        {u"Not set", u"לא נקבע"},
        {u"Disabled", u"לא זמין"},
        {u"The six colour surfaces, showing one colour", u"ששת משטחי הצבע, וכולם מראים צבע אחד"},

        // the wizard that restores
        {u"Method", u"שיטה"},
        {u"Start", u"התחלה"},
        {u"Reading", u"קריאה"},
        {u"Writing", u"כתיבה"},
        {u"Browse", u"עיון"},
        {u"Backup file", u"קובץ גיבוי"},
        {u"This wizard brings a database back from its backup file.", u"אשף זה משחזר מסד נתונים מקובץ הגיבוי שלו."},
        {u"How should the file be read?", u"כיצד לקרוא את הקובץ?"},
        {u"Quick: what the catalogue names", u"מהיר: רק מה שרשום בקטלוג"},
        {u"Thorough: every page of the file", u"יסודי: כל הדפים שבקובץ"},
        {u"Count the rows of each table", u"ספירת השורות בכל טבלה"},
        {u"Everything is ready. Press Finish to start.", u"הכול מוכן. לחצו על סיום כדי להתחיל."},

        // the drawing program
        {u"Info", u"מידע"},
        {u"Options", u"אפשרויות"},
        {u"Sketch", u"שרטוט"},
        {u"This file holds no sketch.", u"אין בקובץ הזה שרטוט."},
        {u"Recent Sketches", u"שרטוטים אחרונים"},
        {u"Information about this sketch", u"מידע על השרטוט"},
        {u"Shapes: %d", u"צורות: %d"},
        {u"Colors: %d", u"צבעים: %d"},
        {u"Steps that can be undone: %d", u"צעדים שאפשר לבטל: %d"},
        {u"Snap to the grid", u"הצמדה לרשת"},
        {u"Show the rulers", u"הצגת הסרגלים"},
        {u"No grid", u"ללא רשת"},
        {u"Theme Colors", u"צבעי ערכת הנושא"},
        {u"Standard Colors", u"צבעים רגילים"},
        {u"More Colors", u"צבעים נוספים"},
        {u"In This Sketch", u"בשרטוט הזה"},
        {u"No Fill", u"ללא מילוי"},
        {u"No Outline", u"ללא קו מתאר"},
        {u"White", u"לבן"},
        {u"Full", u"מלא"},
        {u"Pale", u"חיוור"},
        {u"blue", u"כחול"},
        {u"green", u"ירוק"},
        {u"orange", u"כתום"},
        {u"red", u"אדום"},
        {u"violet", u"סגול"},
        {u"grey", u"אפור"},
        {u"Rectangle", u"מלבן"},
        {u"Rounded rectangle", u"מלבן מעוגל"},
        {u"Ellipse", u"אליפסה"},
        {u"Diamond", u"מעוין"},
        {u"Hexagon", u"משושה"},
        {u"Star", u"כוכב"},
        {u"Arrow", u"חץ"},
        {u"Speech bubble", u"בועת דיבור"},
        {u"No shape is chosen", u"לא נבחרה צורה"},
        {u"Chosen shapes", u"צורות שנבחרו"},
        {u"Progress", u"התקדמות"},
        {u"Zoom in", u"הגדלה"},
        {u"Zoom out", u"הקטנה"},
        {u"Sample poster", u"כרזה לדוגמה"},
        {u"Bold", u"מודגש"},
        {u"Italic", u"נטוי"},
        {u"Underline", u"קו תחתון"},
        {u"Align text", u"יישור הטקסט"},
        {u"To the front", u"הבאה לחזית"},
        {u"To the back", u"העברה לרקע"},
        {u"Text box", u"תיבת טקסט"},
        {u"Style", u"סגנון"},
        {u"New shape", u"צורה חדשה"},
        {u"Page color", u"צבע העמוד"},
        {u"Text color", u"צבע הטקסט"},
        {u"Text size", u"גודל הטקסט"},
        {u"Resize", u"שינוי גודל"},
        {u"Tidy up", u"עשיית סדר"},
        {u"Select all", u"בחירת הכול"},
        {u"Align text left", u"יישור הטקסט לשמאל"},
        {u"Center text", u"מרכוז הטקסט"},
        {u"Align text right", u"יישור הטקסט לימין"},
        {u"Align left", u"יישור לשמאל"},
        {u"Align center", u"יישור למרכז"},
        {u"Align right", u"יישור לימין"},
        {u"Align top", u"יישור למעלה"},
        {u"Align middle", u"יישור לאמצע"},
        {u"Align bottom", u"יישור למטה"},
        {u"Snap to grid", u"הצמדה לרשת"},
        {u"Whole page", u"עמוד שלם"},
        {u"Actual size", u"גודל ממשי"},
        {u"Fill color", u"צבע המילוי"},
        {u"Outline width", u"רוחב קו המתאר"},
        {u"From the left", u"מרחק משמאל"},
        {u"From the top", u"מרחק מלמעלה"},
        {u"Height", u"גובה"},
        {u"Home", u"בית"},
        {u"Insert", u"הוספה"},
        {u"Format", u"עיצוב"},
        {u"Shape Tools", u"כלי צורות"},
        {u"Clipboard", u"לוח"},
        {u"Styles", u"סגנונות"},
        {u"Arrange", u"סידור"},
        {u"Editing", u"עריכה"},
        {u"Line Up", u"יישור"},
        {u"Align Left", u"יישור לשמאל"},
        {u"Align Center", u"יישור למרכז"},
        {u"Align Right", u"יישור לימין"},
        {u"Align Top", u"יישור למעלה"},
        {u"Align Middle", u"יישור לאמצע"},
        {u"Align Bottom", u"יישור למטה"},
        {u"To Front", u"הבאה לחזית"},
        {u"To Back", u"העברה לרקע"},
        {u"Tidy Up", u"עשיית סדר"},
        {u"Text Box", u"תיבת טקסט"},
        {u"Page", u"עמוד"},
        {u"Page Color", u"צבע העמוד"},
        {u"Sample Poster", u"כרזה לדוגמה"},
        {u"Hint", u"רמז"},
        {u"New shapes come to the middle of the page. Drag them to where you want them.",
         u"צורות חדשות מופיעות באמצע העמוד. גררו אותן למקום הרצוי."},
        {u"Grid", u"רשת"},
        {u"None", u"ללא"},
        {u"Dots", u"נקודות"},
        {u"Lines", u"קווים"},
        {u"Snap to Grid", u"הצמדה לרשת"},
        {u"Rulers", u"סרגלים"},
        {u"Zoom", u"תקריב"},
        {u"Whole Page", u"עמוד שלם"},
        {u"Actual Size", u"גודל ממשי"},
        {u"Colors", u"צבעים"},
        {u"Fill", u"מילוי"},
        {u"Width", u"רוחב"},
        {u"Form", u"צורה"},
        {u"Change Form", u"שינוי צורה"},
        {u"Place and Size", u"מיקום וגודל"},
        {u"%d of %d shapes chosen", u"צורות שנבחרו: %d מתוך %d"},
        {u"Summer fair by the harbour", u"יריד הקיץ ליד הנמל"},
        {u"Saturday, ten to six. All proceeds go to the lighthouse.", u"שבת, מעשר עד שש. כל ההכנסות למגדלור."},
        {u"Stage: three bands and a choir", u"במה: שלוש להקות ומקהלה"},
        {u"Workshops", u"סדנאות"},
        {u"First prize: a day at sea", u"פרס ראשון: יום בים"},
        {u"Food and drinks", u"אוכל ושתייה"},
        {u"First aid", u"עזרה ראשונה"},
        {u"Rain? Then we meet in the boat house.", u"גשם? ניפגש בבית הסירות."},

        // a diary
        {u"Budget review", u"סקירת התקציב"},
        {u"Call with Northwind", u"שיחה עם Northwind"},
        {u"Trade fair, Hanover", u"יריד בהנובר"},
        {u"Market with Jo", u"שוק עם יוני"},
        {u"Lunch with Priya", u"צהריים עם נועה"},
        {u"Design review", u"סקירת עיצוב"},
        {u"Offer for Berglund", u"הצעה לברגלונד"},
        {u"Plan the quarter", u"תכנון הרבעון"},
        {u"Interview: support engineer", u"ריאיון: מהנדסת תמיכה"},
        {u"Auditors in the house", u"ביקורת במשרד"},
        {u"Workshop with Northwind", u"סדנה עם Northwind"},
        {u"Call the bank", u"להתקשר לבנק"},
        {u"Lunch with Omar", u"צהריים עם עומר"},
        {u"Rehearse the restore of the main database", u"תרגול שחזור מסד הנתונים הראשי"},
        {u"Dentist", u"רופא שיניים"},
        {u"Demo for Berglund", u"הדגמה לברגלונד"},
        {u"Release notes", u"הערות לגרסה"},
        {u"Night train to Vienna", u"רכבת לילה לווינה"},
        {u"Visit to the Vienna office", u"ביקור במשרד בווינה"},
        {u"Mia's birthday", u"יום ההולדת של מיה"},
        {u"Farmers' market", u"שוק האיכרים"},
        {u"Pick up the cake", u"לאסוף את העוגה"},
        {u"Party in the garden", u"מסיבה בגינה"},
        {u"Brunch", u"ארוחת בוקר מאוחרת"},
        {u"Contract with Alfreds", u"חוזה עם Alfreds"},
        {u"Holiday", u"חופשה"},
        {u"Retrospective", u"מבט לאחור"},
        {u"Salary talks", u"שיחות שכר"},
        {u"Stand-up", u"פגישת בוקר"},
        {u"Choir", u"מקהלה"},
        {u"Monthly report", u"דוח חודשי"},
    };
    return words;
}

}  // namespace

// "Save &As..." shows the way: the sign goes, which leaves "Save As..."; that is not in the table,
// so the dots are cut, "Save As" is found, and its Hebrew comes back with the dots behind it. The
// result has no mnemonic of its own.
CString InHebrew(const CString& english) {
    CString plain = english;
    // A blank follows the sign where it is no mnemonic.
    for (int sign = plain.Find(u'&'); sign >= 0; sign = plain.Find(u'&', sign + 1)) {
        // After the removal the next character stands at the same place, and the search goes on
        // behind it. So a doubled sign loses one half and keeps the other: "Rules && defaults"
        // becomes "Rules & defaults", which is in the table. A sign at the very end stays as well.
        if (sign + 1 < plain.GetLength() && plain[sign + 1] != u' ') {
            plain.Delete(sign);
        }
    }
    // At most one of these endings is cut. "Find:" is found through "Find", but "Find...:" becomes
    // "Find..." and stays English.
    for (const LPCTSTR end : {u"", u"...", u":"}) {
        // What is left without the ending: 5 - 1 = 4 characters of "Find:". A text no longer than
        // the ending gives zero or less and is passed over, so Mid and Left never get a negative
        // number.
        const int length = plain.GetLength() - CString(end).GetLength();
        if (length > 0 && plain.Mid(length) == end) {
            // The view looks into a temporary that lives to the end of this initialization. That
            // is enough, as find is done by then and word points into the table.
            if (const auto word = Words().find(plain.Left(length).View()); word != Words().end()) {
                return CString(word->second) + end;
            }
        }
    }
    // Callers rely on getting the same text here: they take a difference as the sign that there is
    // a translation.
    return english;
}

// Gives the weekday, the day of the month and the month, without the year. The date must be valid,
// because its numbers are used as places in the tables without a check.
CString DateInHebrew(const COleDateTime& date) {
    // Starts with Sunday, since GetDayOfWeek gives 1 for Sunday. A Saturday gives 7 and so
    // kDays[6], the last one. Months count from 1 as well: June is 6 and so kMonths[5].
    constexpr LPCTSTR kDays[] = {u"ראשון", u"שני", u"שלישי", u"רביעי", u"חמישי", u"שישי", u"שבת"};
    constexpr LPCTSTR kMonths[] = {u"ינואר", u"פברואר", u"מרץ",    u"אפריל",   u"מאי",    u"יוני",
                                   u"יולי",  u"אוגוסט", u"ספטמבר", u"אוקטובר", u"נובמבר", u"דצמבר"};
    CString text;
    // The Hebrew letter before the last %s means "in" and is written together with the month, so
    // no blank belongs between them.
    text.Format(u"%s %d ב%s", kDays[date.GetDayOfWeek() - 1], date.GetDay(), kMonths[date.GetMonth() - 1]);
    return text;
}

// Goes by a flag of the whole program at the moment of the call. ShownWindow::Show clears it
// before an exhibit opens, so a text asked for before a mirrored frame has set it again stays
// English.
CString Localized(LPCTSTR english) {
    return GlobalData().bIsRTL ? InHebrew(english) : CString(english);
}

// Goes by the window's own style and not by the flag that Localized reads, so the answer can
// differ between two windows open at once. The window must exist already, as the style is read
// from it.
CString TextFor(const CWnd& window, LPCTSTR english) {
    return (window.GetExStyle() & WS_EX_LAYOUTRTL) ? InHebrew(english) : CString(english);
}

// Changes the texts of the windows below this one; its own text is left to the caller. Works on
// the controls that exist now, so it belongs after their creation.
void Translate(const CWnd& window) {
    // Also ends the recursion: a child that isn't mirrored gets its own text translated by its
    // parent's loop, but nothing below it is touched.
    if (!(window.GetExStyle() & WS_EX_LAYOUTRTL)) {
        return;
    }
    for (CWnd* child = window.GetTopWindow(); child; child = child->GetNextWindow()) {
        CString text;
        // For an edit box this is what stands in it, so contents that happen to match an entry are
        // translated too.
        child->GetWindowText(text);
        // Writing just on a difference spares needless repainting and change notifications. A
        // second run changes nothing: the keys are English, so Hebrew isn't found and stays.
        if (const CString translated = InHebrew(text); translated != text) {
            child->SetWindowText(translated);
        }
        // Done whether or not the child's own text was translated, as a container without a known
        // text can hold controls that have one.
        Translate(*child);
    }
}

// Asks for no style or flag; whoever calls it has decided that the menu is to be Hebrew. A handle
// that is no menu has a count of -1, so nothing happens.
void TranslateMenu(HMENU menu) {
    for (int item = 0; item < ::GetMenuItemCount(menu); ++item) {
        CString text;
        // By position, because separators and items that open a popup have no command number to go
        // by.
        CMenu::FromHandle(menu)->GetMenuString(static_cast<UINT>(item), text, MF_BYPOSITION);
        // Behind the tab stands the key to press. With "&Copy\tCtrl+C" tab is 5, InHebrew gets
        // "&Copy", and "\tCtrl+C" is put back further down. Without a tab Find gives -1 and the
        // whole text is the label.
        const int tab = text.Find(u'\t');
        const CString label = tab < 0 ? text : text.Left(tab);
        if (const CString translated = InHebrew(label); translated != label) {
            MENUITEMINFO info{};
            info.cbSize = sizeof info;
            // Names the text as the one thing to change; the item's number, state and submenu
            // stay.
            info.fMask = MIIM_STRING;
            // InHebrew took the English mnemonic away, so the sign in front makes the first Hebrew
            // letter the new one. Mid(tab) starts with the tab itself, which keeps the key in its
            // own column.
            CString whole = u"&" + translated + (tab < 0 ? CString() : text.Mid(tab));
            // Points into whole, which therefore has to live until the call below has copied the
            // text.
            info.dwTypeData = whole.GetBuffer();
            ::SetMenuItemInfo(menu, static_cast<UINT>(item), TRUE, &info);
        }
        // Stands outside the test above, so a popup is translated even if the table lacks its
        // title.
        if (const HMENU popup = ::GetSubMenu(menu, item)) {
            TranslateMenu(popup);
        }
    }
}

}  // namespace gallery
