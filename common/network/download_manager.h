#pragma once

#include <QFile>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QObject>
#include <QTemporaryDir>
#include <QUrl>
#include <functional>
#include <memory>

#include "common/network/signature_check.h"

/// Where a program's updates come from, and the maker's public key (PEM) that its setup programs are signed for.
/// The folder holds "version.txt" with two lines, the newest version and the name of its setup program, that
/// program, and its signature in a file of the same name and ".sig".
struct UpdateSource {
    QUrl folder;
    QByteArray publicKey;
};

/// Fetches a newer setup program and starts it. A file without a valid signature is deleted, never started.
class CDownloadManager : public QObject {
    Q_OBJECT

public:
    explicit CDownloadManager(QObject *parent = nullptr);
    ~CDownloadManager() override;

    void SetSource(const UpdateSource &newSource);
    /// Whether updates can be offered: the source has a secure address and a key.
    bool IsAvailable() const { return isAvailable; }

    /// Ends with `upToDate`, `ready` or `failed`.
    void FetchNewer(const QString &currentVersion);
    void Cancel();
    /// After `ready`. The program should close then, as the setup replaces it.
    bool StartSetup();

signals:
    void progress(qint64 received, qint64 total);
    void upToDate();
    void ready();
    void failed(const QString &reason);

private:
    /// `onData` gets what arrives, `onEnd` follows when all did. Any error ends the whole download.
    void Get(const QString &name, qint64 limit, std::function<void(const QByteArray &)> onData,
             std::function<void()> onEnd);
    void GetText(const QString &name, std::function<void(const QByteArray &)> onText);
    void OnVersion(const QByteArray &text, const QString &currentVersion);
    void GetSetup(const QString &name, const QByteArray &signature);
    void Fail(const QString &reason);

    UpdateSource source;
    bool isAvailable = false;
    QNetworkAccessManager network;
    QNetworkReply *reply = nullptr;
    std::unique_ptr<QTemporaryDir> folder;
    std::unique_ptr<SignatureCheck> check;
    QFile file;
    QString setup;  ///< the verified program
};
