#pragma once

#include <QObject>
#include <QRect>
#include <QTimer>
#include <map>

class QScreen;
class QWidget;

/// The place that the user gave a window is kept as long as he doesn't move it himself. While its screen is missing,
/// the window only stands in on another one: nothing of that is stored, and it goes back when the screen does. The
/// application owns the one object that sees to it. Without it, windows are where they are.
class CWindowPlaces : public QObject {
    Q_OBJECT

public:
    explicit CWindowPlaces(QObject *application);
    static CWindowPlaces *Shared();

    /// Puts a window where the user left it, and keeps it there. While that screen is missing, it stays where it is.
    static void Restore(QWidget &window, const QRect &place, Qt::WindowState state = Qt::WindowNoState);
    /// This is the user's place of the window, wherever it is now. One that he had maximised goes back maximised. One
    /// that fills a screen belongs to that screen, wherever it moves; it goes there itself when `changed` comes, and
    /// where a framed one has stood in for it doesn't count.
    static void Keep(QWidget &window, const QRect &place, Qt::WindowState state = Qt::WindowNoState);
    /// Where the user has the window, for storing it.
    static QRect PlaceOf(const QWidget &window);
    /// Whether that is only so because it can't be at its place.
    static bool StandsIn(const QWidget &window);
    /// The screen on which the user has it; null while that is missing. To one that stands in for a full screen it has
    /// come back only once all is calm.
    static const QScreen *ScreenOf(const QWidget &window);
    /// The place of a window that fills this screen: it stays on it when the screen moves.
    static QRect OnScreen(const QScreen &screen, QRect place);

signals:
    /// Screens came or went, and the windows are at their places. It is sent again when the window manager has had its
    /// say.
    void changed();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    struct Stay {
        QRect place;  // the user's
        Qt::WindowState state = Qt::WindowNoState;
        QRect shown;         // where it was once all was calm
        int screens = 0;     // that there must be before it goes back; 0 while it is at home
        bool isPut = false;  // the program has just put it there, whatever the window manager has made of it
        QString output;      // that it fills, also while that is missing
    };

    Stay &StayOf(QWidget &window);
    const Stay *Find(const QWidget &window) const;
    static const QScreen *HomeOf(const Stay &stay);
    static void FollowOutput(Stay &stay);
    void BringIn(QWidget &window);
    void Watch(const QScreen &screen);
    void ScreensChange();
    void PutAll();
    void Settle();

    std::map<QWidget *, Stay> stays;
    QTimer calm;
    bool isChanging = false;
};
