#pragma once

#include <QtGui/QImage>
#include <memory>
#include <optional>

/// The pictures of a video that loops, decoded by a worker for the time that the show has counted. No call but
/// LastPicture waits for the file, the destructor neither. GUI thread only.
class CVideoFeed {
public:
    /// A place in the loop from start up to stop, or to the end of the file. An empty loop stays at its start.
    struct Time {
        int startMs = 0;
        int stopMs = 0;
        qint64 playedMs = 0;
    };

    explicit CVideoFeed(const QString &path);
    ~CVideoFeed();
    Q_DISABLE_COPY(CVideoFeed)

    /// Asks for the picture of that time and returns the newest one that is done; null while there is none. All who
    /// come with the same `turn` get the same picture.
    const QImage &PictureAt(const Time &time, quint64 turn);
    /// The picture that was asked for last; nothing when it isn't decoded in that time.
    std::optional<QImage> LastPicture(int patienceMs);
    /// Where the file was found, as soon as there is a picture.
    const QString &FoundPath() const { return foundPath; }

private:
    class CWork;

    std::shared_ptr<CWork> work;
    quint64 lastTurn = 0;
    QImage picture;
    QString foundPath;
};
