#include "platform/desktop/qt/MimeOffer.h"

#include <QString>

namespace desktop {

namespace {

constexpr std::string_view kPlainText = "text/plain";

QString ToQString(std::string_view text) {
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

}  // namespace

std::vector<std::string> MimeOffer::Types() const {
    std::vector<std::string> types;
    if (data_ != nullptr) {
        for (const QString& type : data_->formats()) {
            types.push_back(type.toStdString());
        }
    }
    return types;
}

std::vector<std::byte> MimeOffer::Read(std::string_view type) const {
    if (data_ == nullptr) {
        return {};
    }
    // Programs name the encoding of text in many ways; Qt knows them.
    const QByteArray bytes = type == kPlainText ? data_->text().toUtf8() : data_->data(ToQString(type));
    const auto* first = reinterpret_cast<const std::byte*>(bytes.constData());
    return {first, first + bytes.size()};
}

std::unique_ptr<QMimeData> ToMimeData(const Transfer& contents) {
    auto data = std::make_unique<QMimeData>();
    for (const TransferPart& part : contents) {
        const QByteArray bytes(reinterpret_cast<const char*>(part.bytes.data()),
                               static_cast<qsizetype>(part.bytes.size()));
        if (part.type == kPlainText) {
            data->setText(QString::fromUtf8(bytes));
        } else {
            data->setData(ToQString(part.type), bytes);
        }
    }
    return data;
}

}  // namespace desktop
