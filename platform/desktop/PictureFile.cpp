#include "platform/desktop/PictureFile.h"

#include <QBuffer>
#include <QImage>
#include <QImageReader>
#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace desktop {

std::optional<Picture> DecodePicture(std::span<const BYTE> file, int preferredWidth) {
    QByteArray bytes =
        QByteArray::fromRawData(reinterpret_cast<const char*>(file.data()), static_cast<qsizetype>(file.size()));
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    reader.setDecideFormatFromContent(true);

    QImage best;
    const auto distance = [preferredWidth](const QImage& image) {
        return preferredWidth > 0 ? std::abs(image.width() - preferredWidth) : -image.width();
    };
    for (int i = 0; i < std::max(reader.imageCount(), 1); ++i) {
        const QImage image = reader.read();
        if (!image.isNull() && (best.isNull() || distance(image) < distance(best))) {
            best = image;
        }
        reader.jumpToNextImage();
    }
    if (best.isNull()) {
        return std::nullopt;
    }

    best = best.convertToFormat(QImage::Format_ARGB32);
    Picture picture{best.width(), best.height(), {}};
    picture.pixels.resize(static_cast<std::size_t>(best.width()) * best.height());
    for (int y = 0; y < best.height(); ++y) {
        std::memcpy(picture.pixels.data() + static_cast<std::size_t>(y) * best.width(), best.constScanLine(y),
                    sizeof(DWORD) * best.width());
    }
    return picture;
}

std::vector<BYTE> EncodePng(const Pixels& picture, bool hasAlpha) {
    const QImage image(reinterpret_cast<const uchar*>(picture.data), picture.width, picture.height,
                       picture.stride * static_cast<qsizetype>(sizeof(DWORD)),
                       hasAlpha ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "PNG");
    return {bytes.begin(), bytes.end()};
}

}  // namespace desktop
