#pragma once

#include <unordered_map>
#include <unordered_set>

#include "platform/base/Types.h"

/// Knows the image of each command, so that it finds its picture wherever it turns up. A command has a standard image
/// or one of the user's, never both.
class CZavuCommandManager {
public:
    virtual ~CZavuCommandManager() = default;

    /// Replaces an image of the same kind; ignored when the command has one of the other kind.
    void SetCommandImage(UINT command, int image, BOOL userImage);
    /// -1: it has none of that kind.
    int GetCommandImage(UINT command, BOOL userImage = FALSE) const;
    void RemoveUserImage(UINT command) { mapUserImages.erase(command); }
    void ClearAllImages();

    /// Whether menus show an image for the command and, unless it is below 0, which of the user's.
    void SetMenuImageState(UINT command, BOOL show, int userImage = -1);
    bool IsMenuItemWithoutImage(UINT command) const { return lstNoMenuImage.contains(command); }
    /// -1: none.
    int GetMenuUserImage(UINT command) const { return Find(mapMenuUserImages, command); }

private:
    using Images = std::unordered_map<UINT, int>;

    static int Find(const Images& images, UINT command);

    Images mapStdImages;
    Images mapUserImages;
    std::unordered_set<UINT> lstNoMenuImage;
    Images mapMenuUserImages;
};

/// The one of the program.
CZavuCommandManager* GetCommandManager();

inline int LookupCommandImage(UINT command, BOOL userImage = FALSE) {
    return GetCommandManager()->GetCommandImage(command, userImage);
}
