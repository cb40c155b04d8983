#include "platform/base/text/Ampersands.h"

#include "platform/base/text/Characters.h"

namespace {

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

WCHAR UnderlinedIn(std::u16string_view label) {
    for (std::size_t place = 0; place + 1 < label.size(); ++place) {
        if (label[place] != u'&') {
            continue;
        }
        if (label[place + 1] != u'&') {
            return ToUpperCase(label[place + 1]);
        }
        ++place;
    }
    return 0;
}
