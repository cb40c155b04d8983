/*
 * Asks Qt for the desktop, documents and downloads folders, in that order; an entry is empty where
 * Qt can determine no location.
 */
#include "platform/desktop/UserPlaces.h"

#include <QStandardPaths>

namespace desktop {

std::vector<std::string> UserPlaces() {
    std::vector<std::string> places;
    for (const QStandardPaths::StandardLocation kind :
         {QStandardPaths::DesktopLocation, QStandardPaths::DocumentsLocation, QStandardPaths::DownloadLocation}) {
        places.push_back(QStandardPaths::writableLocation(kind).toStdString());
    }
    return places;
}

}  // namespace desktop
