/*
 * Reads pictures on worker threads and shares them among those who ask for the same path and size.
 * Open looks for a held file or starts a worker, whose result Get polls without blocking. The map
 * keeps weak pointers, so the pictures live only as long as somebody holds the file. It has no
 * lock; of this code, only Read belongs on a worker.
 */
#include "grelmo/effects/pictures/picture_file.h"

#include <QtGui/QImageReader>
#include <cmath>
#include <map>

#include "common/files/media_folder.h"
#include "grelmo/effects/effect.h"
#include "grelmo/effects/pictures/media_workers.h"

namespace {

/// Of all frames of a file: 256 MB.
constexpr double kMostKeptPixels = 64e6;
constexpr double kIconPixels = 256 * 256;

double PixelsOf(const QSize &size) {
    return double(size.width()) * size.height();
}

QSize ShrunkTo(const QSize &size, double mostPixels) {
    // The root, because both sides shrink: four frames of 8000 x 8000 may have 16 million pixels
    // each, so the factor is 0.5 and they become 4000 x 4000.
    const double factor = std::sqrt(mostPixels / PixelsOf(size));
    return factor < 1 ? (size * factor).expandedTo({1, 1}) : size;
}

/// An invalid size stands for one picture at its own size.
CPictureFile::Content Read(const QString &path, const QSize &size, const std::weak_ptr<CPictureFile> &wanted) {
    CPictureFile::Content content{FindMediaFile(path), {}};
    if (content.path.isEmpty()) {
        return {path, {}};
    }
    QImageReader reader(content.path);
    reader.setAutoTransform(true);
    // The count is 0 for formats that can't tell it; one picture is tried even then.
    const int count = size.isValid() ? std::max(reader.imageCount(), 1) : 1;
    const QSize full = size.isValid() ? size : reader.size();
    if (!full.isEmpty()) {
        reader.setScaledSize(ShrunkTo(full, kMostKeptPixels / count));
    }
    QImage frame;
    // Stops between two frames once nobody holds the file any more.
    while (int(content.frames.size()) < count && !wanted.expired() && reader.read(&frame)) {
        content.frames.push_back(frame.convertToFormat(kImageFormat));
    }
    return content;
}

/// By path and size.
std::map<std::tuple<QString, int, int>, std::weak_ptr<CPictureFile>> held;

}  // namespace

std::shared_ptr<CPictureFile> CPictureFile::Still(const QString &path) {
    return Open(path, QSize());
}

std::shared_ptr<CPictureFile> CPictureFile::Animation(const QString &path, const QSize &size) {
    return Open(path, size.expandedTo({1, 1}));
}

void CPictureFile::ReadAnew(const QString &path) {
    for (auto entry = held.begin(); entry != held.end();) {
        // Whoever holds the old pictures keeps them; only later requests miss them, at whatever
        // size.
        entry = std::get<QString>(entry->first) == path ? held.erase(entry) : std::next(entry);
    }
}

QImage CPictureFile::Icon(const QString &path) {
    // Nobody needs it whole now: a project full of photos would fill the memory.
    const auto entry = held.find({path, QSize().width(), QSize().height()});
    const std::shared_ptr<CPictureFile> file = entry == held.end() ? nullptr : entry->second.lock();
    if (const Content *content = file ? file->Get() : nullptr) {
        if (content->frames.empty()) {
            return {};
        }
        const QImage &picture = content->frames.front();
        return picture.scaled(ShrunkTo(picture.size(), kIconPixels));
    }
    // Nobody holds the file or its worker isn't done yet, so the icon is read here without
    // waiting.
    QImageReader reader(FindMediaFile(path));
    reader.setAutoTransform(true);
    if (const QSize size = reader.size(); !size.isEmpty()) {
        reader.setScaledSize(ShrunkTo(size, kIconPixels));
    }
    return reader.read();
}

std::shared_ptr<CPictureFile> CPictureFile::Open(const QString &path, const QSize &size) {
    // Drops the entries of files that nobody holds, or the map would grow with each path and size.
    for (auto entry = held.begin(); entry != held.end();) {
        entry = entry->second.expired() ? held.erase(entry) : std::next(entry);
    }
    std::weak_ptr<CPictureFile> &entry = held[{path, size.width(), size.height()}];
    if (!entry.expired()) {
        return entry.lock();
    }
    const auto file = std::make_shared<CPictureFile>();
    const auto result = std::make_shared<std::promise<Content>>();
    entry = file;
    file->content = result->get_future();
    // The worker gets only the weak pointer; a shared one would keep the file alive and Read would
    // never stop early. The promise is shared because std::function needs a callable that can be
    // copied.
    RunOnMediaWorker([=, wanted = entry] { result->set_value(Read(path, size, wanted)); });
    return file;
}

const CPictureFile::Content *CPictureFile::Get() const {
    return content.wait_for(std::chrono::seconds(0)) == std::future_status::ready ? &content.get() : nullptr;
}
