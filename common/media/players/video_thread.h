#pragma once

#include <QThread>
#include <condition_variable>
#include <memory>
#include <mutex>

#include "common/media/files/opened_ahead.h"
#include "common/media/files/video_decoder.h"
#include "common/media/players/media_clock.h"

/// Decodes a video on a thread of its own and shows each picture when a clock reaches its time. All calls come from one
/// thread; none but Open waits for the file.
class CVideoThread : public QThread {
    Q_OBJECT

public:
    CVideoThread() = default;
    ~CVideoThread() override;

    /// Hands over the first picture. False when there is none; then the file open before stays closed.
    bool Open(const QString &file, VideoPicture &first, int &durationMs);
    /// Opens a file beside the one that is shown. True once Open needn't wait for it.
    bool Prepare(const QString &file);
    /// Opens it on the decoding thread; `opened` follows when that worked and nothing else was asked for since.
    void OpenLater(const QString &file);
    bool TakeOpened(QImage &first, int &durationMs);
    void Close();

    /// Shows the picture at the clock's position, unless it's on show already, and then follows the clock.
    void Begin(const CMediaClock &from, bool isShown);
    /// Goes on in place when the clock was halted, started again or has another speed.
    void Follow(const CMediaClock &from);
    /// Shows nothing until the next Begin.
    void Rest();

    /// The newest picture; null when it was fetched already, or belongs to what was before the last Begin or Rest.
    QImage TakePicture();
    /// The end was reached since the last Begin.
    bool HasEnded() const;

signals:
    void opened();
    void pictureReady();
    void ended();

protected:
    void run() override;

private:
    using Lock = std::unique_lock<std::mutex>;

    struct Opened {
        std::unique_ptr<CVideoDecoder> decoder;  ///< null when there is no picture
        VideoPicture first;
    };

    static Opened OpenFile(const QString &file);
    void TakeFile(std::unique_ptr<CVideoDecoder> decoder, const QString &name = {});
    void SwapFile(Lock &lock, std::unique_ptr<CVideoDecoder> &decoder);
    void FindPicture(Lock &lock, CVideoDecoder &decoder);
    void ReadPicture(Lock &lock, CVideoDecoder &decoder);
    void ShowInTime(Lock &lock, const CVideoDecoder &decoder);
    void Publish(const QImage &image);

    COpenedAhead<Opened> ahead;

    // All that follows is shared between the threads.
    mutable std::mutex mutex;
    std::condition_variable changed;
    std::unique_ptr<CVideoDecoder> newFile;  ///< waits for the decoding thread
    QString newName;                         ///< what that thread is to open itself
    QImage openedFirst;
    int openedDuration = 0;
    CMediaClock clock;
    QImage shown;
    int wantedRun = 0;  ///< counts the calls of Begin and Rest
    int begunRun = 0;
    int rests = 0;
    bool fileChanged = false;
    bool resting = true;
    bool firstIsShown = false;
    bool reachedEnd = false;
    bool leaving = false;

    // Only the decoding thread uses these.
    VideoPicture next;
    bool hasNext = false;
    bool isRead = false;
};
