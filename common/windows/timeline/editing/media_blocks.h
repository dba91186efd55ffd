#pragma once

#include <QPointer>
#include <QStringList>

#include "common/timeline/media_library.h"
#include "common/windows/timeline/editing/line_editor.h"

class QMessageBox;

/// Puts sound and video files onto their lines, and gives the blocks their lengths as soon as those are read. Of a file
/// that is missing or broken it tells the user once, in a box that holds up nothing.
class CMediaBlocks : public QObject {
    Q_OBJECT

public:
    CMediaBlocks(CTimeScaleCtrl &scale, CLineEditor &editor, CMediaLibrary &library, TimeLineHost &host);
    ~CMediaBlocks() override;

    /// For a file dialog: "*.mp3 *.MP3 ...", of the music line or of the video line.
    static QString Patterns(int lineKind);

    /// Behind the last block of the music or the video line, by its suffix. The block appears when the file's length is
    /// known.
    void AddFile(const QString &file);
    /// The block keeps its place and its length.
    void ChangeFile(CTimeLine &line, CMediaTimeBlock &block, const QString &file);

    void ReportUnplayable(const QString &file);
    /// Another document: its files are looked at, and told of, anew.
    void ForgetFiles();

signals:
    void noRoom();

private:
    void OnFactsKnown(const QString &file);
    void TakeFacts();
    bool TakeFacts(CMediaTimeBlock &block);
    void KeepMono(const TimeMedia &media, const MediaWave &wave);
    void AddMeasuredFile(const QString &file);
    CTimeLine &AddLine(int kind);
    void Report(const QString &file, const QString &trouble);
    void ShowTroubles();

    CTimeScaleCtrl &scale;
    CLineEditor &editor;
    CMediaLibrary &library;
    TimeLineHost &host;
    QStringList filesToAdd;
    QSet<QString> reported;
    QSet<QString> refused;  // by a player, before they were looked at
    QStringList troubles;   // that the box shows
    QTimer troubleTimer;
    std::unique_ptr<QMessageBox> box;
};
