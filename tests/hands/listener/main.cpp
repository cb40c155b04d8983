// Writes down each key that the desktop tells a window of. See record_keys.py.

#include <QGuiApplication>
#include <QKeyEvent>
#include <QWindow>
#include <iostream>

namespace {

// Each event becomes one line: its kind, the native scan code, Qt's key and the modifiers, then
// the text as decimal UTF-16 units. A plain "a" ends in "65 0 97".
class Listener : public QWindow {
    bool event(QEvent* event) override {
        switch (event->type()) {
            case QEvent::FocusIn:
                // Keys reach a window only while it has the focus, so a reader can wait for this
                // line before sending them.
                std::cout << "ready" << std::endl;
                return true;
            case QEvent::InputMethodQuery: {
                // As while a text is typed; else dead keys come by themselves.
                auto& query = *static_cast<QInputMethodQueryEvent*>(event);
                // Only whether the variable is set counts, not its value.
                query.setValue(Qt::ImEnabled, qEnvironmentVariableIsSet("LISTENER_TAKES_TEXT"));
                query.accept();
                return true;
            }
            case QEvent::InputMethod:
                // The three zeros stand in the places of scan code, key and modifiers, so that the
                // text starts in the same column as for keys.
                std::cout << "text 0 0 0";
                Write(static_cast<QInputMethodEvent*>(event)->commitString());
                return true;
            case QEvent::KeyPress:
            case QEvent::KeyRelease: {
                const auto& key = *static_cast<QKeyEvent*>(event);
                std::cout << (event->type() == QEvent::KeyPress ? key.isAutoRepeat() ? "repeat " : "press "
                                                                : "release ")
                          << key.nativeScanCode() << ' ' << key.key() << ' ' << key.modifiers().toInt();
                Write(key.text());
                return true;
            }
            default:
                return QWindow::event(event);
        }
    }

    static void Write(const QString& text) {
        for (const QChar unit : text) {
            std::cout << ' ' << static_cast<int>(unit.unicode());
        }
        // Ends the line even without text, and flushes it, so that a reader at a pipe gets it at
        // once.
        std::cout << std::endl;
    }
};

}  // namespace

int main(int count, char** arguments) {
    const QGuiApplication application(count, arguments);
    Listener listener;
    listener.resize(200, 100);
    listener.show();
    return QGuiApplication::exec();
}
