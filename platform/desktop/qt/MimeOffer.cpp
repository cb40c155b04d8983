/*
 * Carries data between Qt's QMimeData and the program's own Offer, in both directions. MimeOffer
 * wraps data that Qt holds and hands out its type names and bytes, while OfferedData owns an Offer
 * and answers Qt's questions from it. Both give plain text special care, because it goes by more
 * than one name.
 */
#include "platform/desktop/qt/MimeOffer.h"

#include <QString>

namespace desktop {

namespace {

constexpr std::string_view kPlainText = "text/plain";
/// Under Wayland many programs ask for text by this name only.
constexpr std::string_view kUtf8Text = "text/plain;charset=utf-8";

QString ToQString(std::string_view text) {
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

class OfferedData : public QMimeData {
public:
    explicit OfferedData(std::unique_ptr<Offer> offer) : offer_(std::move(offer)) {}

    QStringList formats() const override {
        QStringList types;
        for (const std::string& type : offer_->Types()) {
            types.push_back(ToQString(type));
            // An offer of text/plain alone is listed to Qt as two formats, the plain name and the
            // one with the charset.
            if (type == kPlainText) {
                types.push_back(ToQString(kUtf8Text));
            }
        }
        return types;
    }
    bool hasFormat(const QString& type) const override { return formats().contains(type); }

protected:
    /// Qt makes text of the bytes where it wants text.
    QVariant retrieveData(const QString& type, QMetaType) const override {
        if (!hasFormat(type)) {
            return {};
        }
        const std::string name = type.toStdString();
        // Turns the added name back into the plain one, since the offer itself may not have listed
        // it.
        const std::vector<std::byte> bytes = offer_->Read(name == kUtf8Text ? kPlainText : name);
        // The byte array copies the bytes, so the vector may end with this call.
        return QByteArray(reinterpret_cast<const char*>(bytes.data()), static_cast<qsizetype>(bytes.size()));
    }

private:
    std::unique_ptr<Offer> offer_;
};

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
    // Without data the offer is empty: Types() lists nothing, and a read gives no bytes.
    if (data_ == nullptr) {
        return {};
    }
    // Programs name the encoding of text in many ways; Qt knows them.
    const QByteArray bytes = type == kPlainText ? data_->text().toUtf8() : data_->data(ToQString(type));
    const auto* first = reinterpret_cast<const std::byte*>(bytes.constData());
    return {first, first + bytes.size()};
}

std::unique_ptr<QMimeData> ToMimeData(std::unique_ptr<Offer> offer) {
    return std::make_unique<OfferedData>(std::move(offer));
}

}  // namespace desktop
