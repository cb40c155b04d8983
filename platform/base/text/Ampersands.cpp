/*
 * Translates between labels, where "&" marks a mnemonic, and plain text. Both ways of removing
 * marks share one loop and differ in what they leave for "&&".
 */
#include "platform/base/text/Ampersands.h"

#include "platform/base/text/Characters.h"

namespace {

// "&Cut && Paste" becomes "Cut & Paste" with "&" as `ampersand`, and "Cut && Paste" with "&&". A
// single mark at the very end is dropped.
CString Unmarked(const CString& label, LPCWSTR ampersand) {
    if (label.Find(u'&') < 0) {
        return label;
    }
    CString text;
    text.Preallocate(label.GetLength());
    for (int at = 0; at < label.GetLength(); ++at) {
        if (label[at] != u'&') {
            text += label[at];
        } else if (at + 1 < label.GetLength() && label[at + 1] == u'&') {
            text += ampersand;
            ++at;
        }
    }
    return text;
}

}  // namespace

CString WithoutMnemonics(const CString& label) {
    return Unmarked(label, u"&");
}

CString WithoutCues(const CString& label) {
    return Unmarked(label, u"&&");
}

CString AsLabel(CString text) {
    text.Replace(u"&", u"&&");
    return text;
}

int FindMnemonic(const CString& label) {
    // Goes on two places further, behind the whole "&&": in "A&&B&C" the pair at 1 is passed and 4
    // is returned. A mark at the end has no letter and does not count.
    for (int at = label.Find(u'&'); at >= 0 && at + 1 < label.GetLength(); at = label.Find(u'&', at + 2)) {
        if (label[at + 1] != u'&') {
            return at;
        }
    }
    return -1;
}

WCHAR MnemonicOf(const CString& label) {
    const int mark = FindMnemonic(label);
    return mark < 0 ? u'\0' : ToUpperCase(label[mark + 1]);
}
