/*
 * Puts media files on the music and video lines, keeps path and length of their blocks up to date,
 * and tells the user which files can't be found or played. Work waits for the library: AddFile and
 * ChangeFile ask it about a file, and OnFactsKnown then updates the blocks, settles what a player
 * refused and adds the files that were waiting. Troubles are gathered for a moment and shown in
 * one box, and a file is not reported again until it is taken out of `reported`.
 */
#include "common/windows/timeline/editing/media_blocks.h"

#include <QApplication>
#include <QFileInfo>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/widgets/message_box.h"
#include "common/widgets/ruler/time_scale.h"
#include "common/windows/timeline/time_line_host.h"

namespace {

constexpr char kSoundSuffixes[] = "mp3 wav wma cda ogg aac flac";
constexpr char kVideoSuffixes[] = "avi m4v mov mp4 mpg vob wmv dvx divx mkv mpeg xvid flv swf";
constexpr int kUnreadableLengthMs = 10000;
constexpr int kMostTroublesShown = 12, kGatheringMs = 500;

QStringList Suffixes(int lineKind) {
    return QString(lineKind == kVideoTrack ? kVideoSuffixes : kSoundSuffixes).split(' ');
}

}  // namespace

CMediaBlocks::CMediaBlocks(CTimeScaleCtrl &scale, CLineEditor &editor, CMediaLibrary &library, TimeLineHost &host)
    : scale(scale), editor(editor), library(library), host(host) {
    troubleTimer.setSingleShot(true);
    connect(&troubleTimer, &QTimer::timeout, this, &CMediaBlocks::ShowTroubles);
    connect(&library, &CMediaLibrary::factsKnown, this, &CMediaBlocks::OnFactsKnown);
    connect(&library, &CMediaLibrary::waveKnown, this, &CMediaBlocks::KeepMono);
    // Files still waiting are not added to a time line that has replaced theirs. When loading, the
    // facts known by now get into the first undo point, which is made after this signal.
    connect(&editor, &CLineEditor::replaced, this, [this] {
        filesToAdd.clear();
        TakeFacts();
    });
}

CMediaBlocks::~CMediaBlocks() = default;

QString CMediaBlocks::Patterns(int lineKind) {
    QStringList patterns;
    for (const QString &suffix : Suffixes(lineKind)) {
        // Both spellings are listed for file systems that tell them apart: mp3 gives *.mp3 and
        // *.MP3.
        patterns << "*." + suffix << "*." + suffix.toUpper();
    }
    return patterns.join(' ');
}

// --- Lengths

void CMediaBlocks::OnFactsKnown(const QString &file) {
    // The blocks take over a new path first, before a refusal or a waiting file is dealt with.
    TakeFacts();
    if (refused.remove(file)) {
        ReportUnplayable(file);
    }
    // A file that was added twice waits twice and gets two blocks.
    while (filesToAdd.removeOne(file)) {
        AddMeasuredFile(file);
    }
}

void CMediaBlocks::TakeFacts() {
    for (const auto &line : editor.Lines()) {
        bool hasChanged = false;
        for (const auto &block : line->blocks) {
            // With |= the facts are taken for each block, even after one has changed. The check of
            // the line comes first, so that AsMedia is used on media lines only.
            hasChanged |= line->IsMedia() && TakeFacts(*block->AsMedia());
        }
        if (hasChanged) {
            editor.UpdateLine(*line);
        }
    }
}

/// True when the block changed.
bool CMediaBlocks::TakeFacts(CMediaTimeBlock &block) {
    TimeMedia &media = block.media;
    const std::optional<MediaFacts> facts = library.Facts(media.file);
    if (!facts) {
        return false;
    }
    // An empty path means that the search for the file found nothing.
    if (facts->path.isEmpty()) {
        Report(media.file, Translate(Text::CannotFind));
        return false;
    }
    const TimeMedia before = media;
    if (facts->path != media.file) {
        media.file = facts->path;
        block.UpdateText();
        host.MarkModified();
    }
    if (facts->length > 0) {
        media.length = facts->length;
    } else {
        ReportUnplayable(media.file);
        // A length known from before is kept, and otherwise the block gets ten seconds: 42000
        // stays 42000, while -1 becomes 10000.
        media.length = media.length > 0 ? media.length : kUnreadableLengthMs;
    }
    return media.length != before.length || media.file != before.file;
}

/// Only a file with two channels can be shown in stereo.
void CMediaBlocks::KeepMono(const TimeMedia &media, const MediaWave &wave) {
    if (!media.stereo || wave.channels.size() != 1) {
        return;
    }
    ForEachBlock(editor.Lines(), [&media](CTimeBlock &block) {
        if (block.AsMedia() && block.AsMedia()->media.file == media.file) {
            block.AsMedia()->media.stereo = false;
        }
    });
}

// --- Files

void CMediaBlocks::AddFile(const QString &file) {
    // The file is queued before the library is asked, so that the answer finds it waiting. What
    // was known or reported about it is forgotten first, as the file may have changed since.
    filesToAdd.append(file);
    reported.remove(file);
    library.Forget(file);
    library.Facts(file);
}

void CMediaBlocks::AddMeasuredFile(const QString &file) {
    // The suffix alone decides, in any case: clip.MP4 is a video, and one that is not in the video
    // list counts as sound.
    const bool isVideo = Suffixes(kVideoTrack).contains(QFileInfo(file).suffix().toLower());
    const int kind = isVideo ? kVideoTrack : kSoundTrack;
    CTimeLine *const existing = editor.LineOfKind(kind);
    CTimeLine &line = existing ? *existing : AddLine(kind);

    auto block = std::make_unique<CMediaTimeBlock>();
    // The new block starts where the last one on the line stops, or at 0 on an empty line.
    for (const auto &other : line.blocks) {
        block->start = std::max(block->start, other->stop);
    }
    if (block->start >= kLongestTimeLineMs) {
        emit noRoom();
        return;
    }
    block->media.file = file;
    block->UpdateText();
    // The measured length has to be in the block before AddBlock works out its stop, which is read
    // right after.
    TakeFacts(*block);
    const int end = editor.AddBlock(line, std::move(block)).stop;
    if (end > scale.View().Length()) {
        // The time line grows before Commit, so that the undo point holds the new length too.
        scale.SetLength(end);
    }
    editor.Commit();
}

CTimeLine &CMediaBlocks::AddLine(int kind) {
    auto line = std::make_unique<CTimeLine>(Translate(kind == kVideoTrack ? Text::Video : Text::Music), kind);
    line->sound = line->wave = kind == kSoundTrack;
    return editor.InsertLine(0, std::move(line));
}

void CMediaBlocks::ChangeFile(CTimeLine &line, CMediaTimeBlock &block, const QString &file) {
    if (block.HasEnd()) {
        // The block keeps the time that it takes up now, whatever length the new file has: from
        // 2000 to 9000 gives 7000.
        block.length = block.stop - block.start;
    }
    block.media.file = file;
    // Unknown until the facts arrive. With the old value left in place, an unreadable new file
    // would keep the length of the former one.
    block.media.length = -1;
    block.UpdateText();
    reported.remove(file);
    library.Forget(file);
    library.Facts(file);
    editor.UpdateLine(line);
    editor.Commit();
}

// --- Troubles

void CMediaBlocks::ForgetFiles() {
    library.Clear();
    reported.clear();
    refused.clear();
    troubles.clear();
    troubleTimer.stop();
    box.reset();
}

void CMediaBlocks::ReportUnplayable(const QString &file) {
    // A player may be quicker than the search for a file that has moved.
    const std::optional<MediaFacts> facts = library.Facts(file);
    // Without facts the refusal waits for OnFactsKnown. A file that is missing or was found
    // elsewhere isn't called unplayable, since TakeFacts deals with both.
    if (!facts) {
        refused.insert(file);
    } else if (facts->path == file) {
        Report(file, Translate(Text::CannotPlay));
    }
}

void CMediaBlocks::Report(const QString &file, const QString &trouble) {
    if (reported.contains(file)) {
        return;
    }
    reported.insert(file);
    troubles.append(trouble.arg(file));
    // Each new trouble starts the wait again: with troubles at 0 and 300 ms, the box comes at 800.
    troubleTimer.start(kGatheringMs);
}

/// Not beside a box that waits for an answer: that one would have the keyboard, and let nobody click here. When a show
/// opens, it tells of missing files itself.
void CMediaBlocks::ShowTroubles() {
    const QWidget *modal = QApplication::activeModalWidget();
    // What another message box already says about a file is not said a second time.
    if (const auto *other = qobject_cast<const QMessageBox *>(modal)) {
        for (const QString &file : qAsConst(reported)) {
            if (other->text().contains(file)) {
                EraseIf(troubles, [&file](const QString &trouble) { return trouble.contains(file); });
            }
        }
    }
    if (troubles.isEmpty()) {
        return;
    }
    // Tried again later, until nothing modal is open.
    if (modal) {
        troubleTimer.start(kGatheringMs);
        return;
    }
    if (!box) {
        box = std::make_unique<CMessageBox>(QMessageBox::Warning, Translate(Text::Warning), QString(), QMessageBox::Ok,
                                            nullptr);
        // A file name may contain characters that would otherwise be read as markup.
        box->setTextFormat(Qt::PlainText);
        // The show goes on, and its keys stay with the main window.
        box->setWindowModality(Qt::NonModal);
        box->setWindowFlag(Qt::WindowStaysOnTopHint);
        box->setAttribute(Qt::WA_ShowWithoutActivating);
        // Closing this box must not end the program, even when no other window is open.
        box->setAttribute(Qt::WA_QuitOnClose, false);
        // Until the box is closed the troubles stay in the list, so new ones are added to the text
        // that is still shown.
        connect(box.get(), &QDialog::finished, this, [this] { troubles.clear(); });
    }
    // With 13 troubles, 12 are listed and the dots stand for the rest.
    const QString more = troubles.size() > kMostTroublesShown ? "\n..." : "";
    box->setText(QStringList(troubles.mid(0, kMostTroublesShown)).join('\n') + more);
    box->show();
}
