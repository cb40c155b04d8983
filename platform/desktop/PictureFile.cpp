#include "platform/desktop/PictureFile.h"

#include <QBuffer>
#include <QImage>
#include <QImageReader>
#include <cstring>

namespace desktop {
namespace {

/// A file that may be of any kind is offered to each of the toolkit's plug-ins, which have to be loaded for it. All
/// pictures of a program's own are PNG files, and need none.
QImage Read(const QByteArray& file) {
    if (!file.startsWith("\x89PNG")) {
        return QImage::fromData(file);
    }
    QBuffer buffer;
    buffer.setData(file);
    buffer.open(QIODevice::ReadOnly);
    QImageReader reader(&buffer, "png");
    reader.setAutoDetectImageFormat(false);
    return reader.read();
}

}  // namespace

std::optional<Picture> DecodePicture(std::span<const BYTE> file) {
    QImage image =
        Read(QByteArray::fromRawData(reinterpret_cast<const char*>(file.data()), static_cast<qsizetype>(file.size())));
    if (image.isNull()) {
        return std::nullopt;
    }
    image = image.convertToFormat(QImage::Format_ARGB32);
    Picture picture{image.width(), image.height(), {}};
    picture.pixels.resize(static_cast<std::size_t>(image.width()) * image.height());
    for (int y = 0; y < image.height(); ++y) {
        std::memcpy(picture.pixels.data() + static_cast<std::size_t>(y) * image.width(), image.constScanLine(y),
                    sizeof(DWORD) * image.width());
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
