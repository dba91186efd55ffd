#include "common/windows/shell/splash.h"

#include <QBackingStore>
#include <QExposeEvent>
#include <QGuiApplication>
#include <QPainter>
#include <QPixmap>
#include <QScreen>
#include <QWindow>
#include <memory>

namespace {

constexpr int kMargin = 5;

/// It paints itself without the event loop, which would let timers and buttons act in the middle of what the program is
/// busy with. A window manager would show it only later, so it does without one.
class CSplash : public QWindow {
public:
    explicit CSplash(const QString &picturePath) : picture(picturePath) {
        setFlags(Qt::SplashScreen | Qt::FramelessWindowHint | Qt::BypassWindowManagerHint | Qt::WindowStaysOnTopHint);
        const QSize size = picture.size() / picture.devicePixelRatio();
        const QRect room = screen()->geometry();
        setGeometry({room.center() - QPoint(size.width(), size.height()) / 2, size.expandedTo({1, 1})});
        show();
    }

    void ShowMessage(const QString &newMessage) {
        message = newMessage;
        Draw();
    }

protected:
    void exposeEvent(QExposeEvent *) override {
        if (isExposed()) {
            Draw();
        }
    }

private:
    void Draw() {
        const QRect area({}, size());
        canvas.resize(size());
        canvas.beginPaint(area);
        {
            QPainter painter(canvas.paintDevice());
            painter.drawPixmap(area.topLeft(), picture);
            painter.setPen(Qt::white);
            painter.drawText(area.adjusted(kMargin, kMargin, -kMargin, -kMargin), Qt::AlignLeft | Qt::AlignBottom,
                             message);
        }
        canvas.endPaint();
        canvas.flush(area);
    }

    const QPixmap picture;
    QString message;
    QBackingStore canvas{this};
};

std::unique_ptr<CSplash> splash;
QString splashPicture;

}  // namespace

void SetSplashPicture(const QString &path) {
    splashPicture = path;
}

void ShowSplashMessage(const QString &text) {
    if (!splash) {
        qAddPostRoutine(CloseSplash);  // whoever leaves early may not come to close it
        splash = std::make_unique<CSplash>(splashPicture);
    }
    splash->ShowMessage(text);
}

void CloseSplash() {
    splash.reset();
}
