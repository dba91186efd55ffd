#pragma once

#include <QtGui/QImage>
#include <future>
#include <memory>
#include <vector>

/// The pictures of a file, which a worker reads while the show goes on. Whoever asks for the same while somebody holds
/// it gets the same. GUI thread only.
class CPictureFile {
public:
    struct Content {
        QString path;                ///< in the folder "Media" when it was found only there
        std::vector<QImage> frames;  ///< empty when the file can't be read
    };

    /// The first picture, as large as it is.
    static std::shared_ptr<CPictureFile> Still(const QString &path);
    /// All pictures, scaled. They come out smaller where they would take too much memory.
    static std::shared_ptr<CPictureFile> Animation(const QString &path, const QSize &size);

    /// The user has chosen it, maybe because it was changed. Who asks from now on gets it as it is now.
    static void ReadAnew(const QString &path);

    /// The first picture at the size of a button. It is there at once, and costs little when somebody holds the file.
    static QImage Icon(const QString &path);

    /// Null while it is being read.
    const Content *Get() const;

private:
    static std::shared_ptr<CPictureFile> Open(const QString &path, const QSize &size);

    std::shared_future<Content> content;
};
