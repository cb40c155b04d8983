#include "tools/gallery/Hebrew.h"

#include <map>
#include <string_view>

namespace gallery {

namespace {

const std::map<std::u16string_view, LPCTSTR>& Words() {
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

        // panes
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
    };
    return words;
}

}  // namespace

CString InHebrew(const CString& english) {
    CString plain = english;
    // A blank follows the sign where it is no mnemonic.
    for (int sign = plain.Find(u'&'); sign >= 0; sign = plain.Find(u'&', sign + 1)) {
        if (sign + 1 < plain.GetLength() && plain[sign + 1] != u' ') {
            plain.Delete(sign);
        }
    }
    for (const LPCTSTR end : {u"", u"...", u":"}) {
        const int length = plain.GetLength() - CString(end).GetLength();
        if (length > 0 && plain.Mid(length) == end) {
            if (const auto word = Words().find(plain.Left(length).View()); word != Words().end()) {
                return CString(word->second) + end;
            }
        }
    }
    return english;
}

CString TextFor(const CWnd& window, LPCTSTR english) {
    return (window.GetExStyle() & WS_EX_LAYOUTRTL) ? InHebrew(english) : CString(english);
}

void Translate(const CWnd& window) {
    if (!(window.GetExStyle() & WS_EX_LAYOUTRTL)) {
        return;
    }
    for (CWnd* child = window.GetTopWindow(); child; child = child->GetNextWindow()) {
        CString text;
        child->GetWindowText(text);
        if (const CString translated = InHebrew(text); translated != text) {
            child->SetWindowText(translated);
        }
        Translate(*child);
    }
}

void TranslateMenu(HMENU menu) {
    for (int item = 0; item < ::GetMenuItemCount(menu); ++item) {
        CString text;
        CMenu::FromHandle(menu)->GetMenuString(static_cast<UINT>(item), text, MF_BYPOSITION);
        const int tab = text.Find(u'\t');
        const CString label = tab < 0 ? text : text.Left(tab);
        if (const CString translated = InHebrew(label); translated != label) {
            MENUITEMINFO info{};
            info.cbSize = sizeof info;
            info.fMask = MIIM_STRING;
            CString whole = u"&" + translated + (tab < 0 ? CString() : text.Mid(tab));
            info.dwTypeData = whole.GetBuffer();
            ::SetMenuItemInfo(menu, static_cast<UINT>(item), TRUE, &info);
        }
        if (const HMENU popup = ::GetSubMenu(menu, item)) {
            TranslateMenu(popup);
        }
    }
}

}  // namespace gallery
