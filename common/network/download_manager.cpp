/*
 * Downloads a setup program in three steps, each started by the end of the one before:
 * version.txt, the signature, then the program, which is checked while it is written to a
 * temporary folder. One request runs at a time and reply points to it; null means that none runs.
 * Errors meet in Fail, which clears up through Cancel before it emits failed. SetSource must come
 * first, as FetchNewer fails at once without a usable source.
 */
#include "common/network/download_manager.h"

#include <QHostAddress>
#include <QProcess>
#include <QRegularExpression>
#include <QVersionNumber>

namespace {

// The cast comes before the shift, as 4 << 30 doesn't fit into an int.
constexpr qint64 kMaxTextBytes = 16 * 1024, kMaxSetupBytes = qint64(4) << 30;
constexpr int kSilentMs = 30000;

}  // namespace

CDownloadManager::CDownloadManager(QObject *parent) : QObject(parent) {
    network.setRedirectPolicy(QNetworkRequest::NoLessSafeRedirectPolicy);
    network.setTransferTimeout(kSilentMs);
}

CDownloadManager::~CDownloadManager() {
    Cancel();
}

void CDownloadManager::SetSource(const UpdateSource &newSource) {
    source = newSource;
    // Without the slash, resolved would replace the last part: "/updates" and "version.txt" would
    // give "/version.txt".
    if (!source.folder.path().endsWith('/')) {
        source.folder.setPath(source.folder.path() + '/');
    }
    // What never leaves the machine needs no encryption.
    const bool isSecure = source.folder.scheme() == "https" || QHostAddress(source.folder.host()).isLoopback();
    isAvailable = isSecure && !source.folder.host().isEmpty() && SignatureCheck(source.publicKey).HasKey();
}

void CDownloadManager::FetchNewer(const QString &currentVersion) {
    Cancel();
    if (!isAvailable) {
        return Fail(tr("No update server is set."));
    }
    GetText("version.txt", [this, currentVersion](const QByteArray &text) { OnVersion(text, currentVersion); });
}

void CDownloadManager::OnVersion(const QByteArray &text, const QString &currentVersion) {
    // With no slash and no dot in front, the name stays inside both the source's folder and the
    // temporary one. A missing second line reads as empty and doesn't match either.
    static const QRegularExpression plainName("^[A-Za-z0-9_-][A-Za-z0-9._-]*$");
    const QStringList lines = QString::fromUtf8(text).split('\n');
    const auto newest = QVersionNumber::fromString(lines[0].trimmed());
    const QString name = lines.value(1).trimmed();
    if (newest.isNull() || !plainName.match(name).hasMatch()) {
        return Fail(tr("The update server's answer can't be read."));
    }
    if (newest <= QVersionNumber::fromString(currentVersion)) {
        return emit upToDate();
    }
    GetText(name + ".sig", [this, name](const QByteArray &signature) { GetSetup(name, signature); });
}

void CDownloadManager::GetSetup(const QString &name, const QByteArray &signature) {
    folder = std::make_unique<QTemporaryDir>();
    check = std::make_unique<SignatureCheck>(source.publicKey);
    // The file is called ".part" until its signature has matched.
    file.setFileName(folder->filePath(name + ".part"));
    if (!folder->isValid() || !file.open(QIODevice::WriteOnly)) {
        return Fail(file.errorString());
    }
    const auto write = [this](const QByteArray &data) {
        check->Add(data);
        if (file.write(data) != data.size()) {
            Fail(file.errorString());
        }
    };
    Get(name, kMaxSetupBytes, write, [this, name, signature] {
        // Closing writes out what is still buffered, so an error may show only now.
        file.close();
        if (file.error() != QFile::NoError) {
            return Fail(file.errorString());
        }
        if (!check->Matches(signature)) {
            return Fail(tr("The setup program's signature isn't valid."));
        }
        const QString target = folder->filePath(name);
        if (!file.rename(target) || !file.setPermissions(QFile::ReadOwner | QFile::ExeOwner)) {
            return Fail(file.errorString());
        }
        setup = target;
        emit ready();
    });
    connect(reply, &QNetworkReply::downloadProgress, this, &CDownloadManager::progress);
}

void CDownloadManager::GetText(const QString &name, std::function<void(const QByteArray &)> onText) {
    const auto text = std::make_shared<QByteArray>();
    Get(
        name, kMaxTextBytes, [text](const QByteArray &data) { *text += data; }, [text, onText] { onText(*text); });
}

void CDownloadManager::Get(const QString &name, qint64 limit, std::function<void(const QByteArray &)> onData,
                           std::function<void()> onEnd) {
    QNetworkReply *current = network.get(QNetworkRequest(source.folder.resolved(QUrl(name))));
    reply = current;
    // Shared, because take is copied into both connections and the copies must count together.
    const auto received = std::make_shared<qint64>(0);
    const auto take = [this, current, limit, received, onData] {
        const QByteArray data = current->readAll();
        *received += data.size();
        if (*received > limit) {
            return Fail(tr("The update server sends too much."));
        }
        onData(data);
    };
    connect(current, &QNetworkReply::readyRead, this, take);
    connect(current, &QNetworkReply::finished, this, [this, current, take, onEnd] {
        if (current->error() != QNetworkReply::NoError) {
            return Fail(current->errorString());
        }
        // Bytes may be left that no readyRead has announced.
        take();
        if (reply != current) {
            return;  // failed with the last bytes
        }
        // Cleared before onEnd, which may start the next request and set reply again.
        reply = nullptr;
        current->deleteLater();
        onEnd();
    });
}

void CDownloadManager::Cancel() {
    if (reply) {
        // abort emits finished, which would report a failure for a wanted end if it were still
        // connected.
        reply->disconnect(this);
        reply->abort();
        reply->deleteLater();
        reply = nullptr;
    }
    // Windows doesn't delete an open file, so it is closed before its folder goes.
    file.close();
    setup.clear();
    folder.reset();  // with all that is in it
}

void CDownloadManager::Fail(const QString &reason) {
    Cancel();
    emit failed(reason);
}

bool CDownloadManager::StartSetup() {
    if (setup.isEmpty() || !QProcess::startDetached(setup, {})) {
        return false;
    }
    // The setup runs from this folder, so it has to stay when this object goes.
    folder->setAutoRemove(false);
    return true;
}
