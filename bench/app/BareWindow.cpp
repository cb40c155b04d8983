// The yardstick of StartBench: an empty window with one line of text, by the bare toolkit.

#include <QGuiApplication>
#include <QPainter>
#include <QRasterWindow>

namespace {

class Window : public QRasterWindow {
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.fillRect(QRect(QPoint(), size()), Qt::white);
        painter.drawText(20, 40, "Ready");
    }
};

}  // namespace

int main(int count, char** arguments) {
    const QGuiApplication application(count, arguments);
    Window window;
    window.resize(600, 400);
    window.show();
    return QGuiApplication::exec();
}
