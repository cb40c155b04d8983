#include "uilib/toolbars/commands/CommandManager.h"

#include "uilib/toolbars/commands/CommandIds.h"

CZavuCommandManager* GetCommandManager() {
    static CZavuCommandManager manager;
    return &manager;
}

int CZavuCommandManager::Find(const Images& images, UINT command) {
    const auto entry = images.find(command);
    return entry == images.end() ? -1 : entry->second;
}

void CZavuCommandManager::SetCommandImage(UINT command, int image, BOOL userImage) {
    if (IsRealCommand(command) && !(userImage ? mapStdImages : mapUserImages).contains(command)) {
        (userImage ? mapUserImages : mapStdImages)[command] = image;
    }
}

int CZavuCommandManager::GetCommandImage(UINT command, BOOL userImage) const {
    return Find(userImage ? mapUserImages : mapStdImages, command);
}

void CZavuCommandManager::ClearAllImages() {
    mapStdImages.clear();
    mapUserImages.clear();
    lstNoMenuImage.clear();
    mapMenuUserImages.clear();
}

void CZavuCommandManager::SetMenuImageState(UINT command, BOOL show, int userImage) {
    if (show) {
        lstNoMenuImage.erase(command);
    } else {
        lstNoMenuImage.insert(command);
    }
    if (show && userImage >= 0) {
        mapMenuUserImages[command] = userImage;
    } else {
        mapMenuUserImages.erase(command);
    }
}
