/*
 * Reads a menu script into nested MenuItemTemplates. A list between BEGIN and END is parsed item
 * by item, and a popup calls the same function again for its own list. The plain and the extended
 * form differ only in what follows an item's text: words for options, or numeric fields separated
 * by commas.
 */
#include "tools/rescompiler/MenuParser.h"

#include <algorithm>

#include "platform/windows/menus/Menu.h"

namespace {

struct Option {
    const char* word;
    UINT flag;
};
constexpr Option kOptions[] = {
    {"GRAYED", MF_GRAYED},       {"INACTIVE", MF_DISABLED},         {"CHECKED", MF_CHECKED},
    {"MENUBREAK", MF_MENUBREAK}, {"MENUBARBREAK", MF_MENUBARBREAK}, {"HELP", MF_RIGHTJUSTIFY},
};

/// Words, with or without commas between them.
UINT TakeOptions(TokenCursor& cursor) {
    UINT flags = 0;
    while (true) {
        const bool afterComma = cursor.Accept(",");
        const auto option =
            std::ranges::find_if(kOptions, [&](const Option& candidate) { return cursor.Accept(candidate.word); });
        if (option != std::end(kOptions)) {
            // An option is optional, but a comma promises one: "GRAYED CHECKED" and "GRAYED,
            // CHECKED" are the same, while a comma at the end is an error.
            flags |= option->flag;
        } else if (afterComma) {
            cursor.Fail("expected a menu item's option");
        } else {
            return flags;
        }
    }
}

/// id, type, state, help id: each may be left out, the last ones with their commas.
void TakeExtendedFields(TokenCursor& cursor, MenuItemTemplate& item) {
    UINT type = 0;
    UINT state = 0;
    UINT helpId = 0;
    for (UINT* field : {&item.id, &type, &state, &helpId}) {
        if (!cursor.Accept(",")) {
            break;
        }
        // Two commas in a row leave the field at its default: ", 5, , 8" gives id 5, type 0 and
        // state 8.
        if (!cursor.Peek().Is(",")) {
            *field = cursor.TakeFlags(0);
        }
    }
    item.flags |= type | state;
}

std::vector<MenuItemTemplate> ParseItems(TokenCursor& cursor, bool extended) {
    std::vector<MenuItemTemplate> items;
    cursor.Expect("BEGIN");
    while (!cursor.Accept("END")) {
        MenuItemTemplate item;
        const bool isPopup = cursor.Accept("POPUP");
        if (!isPopup) {
            cursor.Expect("MENUITEM");
        }
        // A separator has neither text nor id, so it is finished before these are read.
        if (!isPopup && cursor.Accept("SEPARATOR")) {
            item.flags = MF_SEPARATOR;
            items.push_back(std::move(item));
            continue;
        }
        item.text = cursor.TakeText();
        if (extended) {
            TakeExtendedFields(cursor, item);
        } else {
            // In the plain form a popup has no id, and its options follow the text directly.
            if (!isPopup) {
                cursor.Expect(",");
                item.id = static_cast<UINT>(cursor.TakeNumber());
            }
            item.flags = TakeOptions(cursor);
        }
        if (isPopup) {
            // Added after the options, because reading them in the plain form assigns the flags
            // anew.
            item.flags |= MF_POPUP;
            item.items = ParseItems(cursor, extended);
        }
        items.push_back(std::move(item));
    }
    return items;
}

}  // namespace

MenuTemplate ParseMenu(TokenCursor& cursor, bool extended) {
    return {ParseItems(cursor, extended)};
}
