/*
 * Runs CDownloadManager against a small HTTP server on the loopback address, which answers from a
 * map of paths to contents. Each test begins with a complete release: a version file whose first
 * line is the version and whose second names the setup, the setup itself, and a signature over it
 * made with a fresh key. Fetch starts the check and runs the event loop until one of three signals
 * tells how it ended. The tests alter the map, the given version or the source, and then compare
 * the outcome with what StartSetup allows.
 */
#include "common/network/download_manager.h"

#include <openssl/ec.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>
#include <map>

#include <gtest/gtest.h>

/// A key pair made for one test.
class Signer {
public:
    Signer() : key(EVP_EC_gen("P-256"), EVP_PKEY_free) {}

    QByteArray PublicKey() const {
        BIO *text = BIO_new(BIO_s_mem());
        PEM_write_bio_PUBKEY(text, key.get());
        char *bytes = nullptr;
        const auto size = BIO_get_mem_data(text, &bytes);
        // Copies the text, since freeing the BIO also releases the memory that bytes points into.
        const QByteArray pem(bytes, int(size));
        BIO_free(text);
        return pem;
    }

    QByteArray Sign(const QByteArray &data) const {
        EVP_MD_CTX *digest = EVP_MD_CTX_new();
        // Goes in as the room available and comes back as the length used. A DER signature for
        // P-256 varies in length and takes at most 72 bytes, so the rest has to be cut off at the
        // end.
        size_t size = 256;
        QByteArray signature(int(size), '\0');
        EVP_DigestSignInit(digest, nullptr, EVP_sha256(), nullptr, key.get());
        EVP_DigestSign(digest, reinterpret_cast<unsigned char *>(signature.data()), &size,
                       reinterpret_cast<const unsigned char *>(data.constData()), size_t(data.size()));
        EVP_MD_CTX_free(digest);
        return signature.left(int(size));
    }

private:
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key;
};

/// Answers each request with a file or with 404.
class FakeHttp {
public:
    FakeHttp() {
        EXPECT_TRUE(server.listen(QHostAddress::LocalHost));
        QObject::connect(&server, &QTcpServer::newConnection, [this] {
            QTcpSocket *socket = server.nextPendingConnection();
            QObject::connect(socket, &QTcpSocket::readyRead, [this, socket] {
                // "GET /suite/version.txt HTTP/1.1" split at blanks has the path at index 1.
                const QByteArray name = socket->readAll().split(' ').value(1);
                asked << name;
                const auto file = files.find(name);
                const QByteArray body = file == files.end() ? "missing" : file->second;
                socket->write(QByteArray("HTTP/1.1 ") + (file == files.end() ? "404 Not Found" : "200 OK") +
                              "\r\nConnection: close\r\nContent-Length: " + QByteArray::number(body.size()) +
                              "\r\n\r\n" + body);
                // Closes only after the pending answer has been written.
                socket->disconnectFromHost();
            });
        });
    }
    QUrl Folder() const { return QUrl(QString("http://127.0.0.1:%1/suite").arg(server.serverPort())); }

    QTcpServer server;
    std::map<QByteArray, QByteArray> files;
    QByteArrayList asked;
};

class Download : public testing::Test {
protected:
    void SetUp() override {
        // For the shell the long run of number signs is a comment: it adds size without changing
        // what the script does.
        setup = "#!/bin/sh\ntouch \"$0.started\"\n" + QByteArray(300000, '#');
        http.files["/suite/version.txt"] = "1.8.0\nsetup-1.8.0.sh\n";
        http.files["/suite/setup-1.8.0.sh"] = setup;
        http.files["/suite/setup-1.8.0.sh.sig"] = maker.Sign(setup);
        manager.SetSource({http.Folder(), maker.PublicKey()});
    }

    /// How the download ended.
    QString Fetch(const QString &version = "1.7.8") {
        QString end;
        // Ends the three connections on return. Otherwise a later Fetch would call lambdas that
        // refer to an end which no longer exists.
        const QObject context;
        QObject::connect(&manager, &CDownloadManager::ready, &context, [&] { end = "ready"; });
        QObject::connect(&manager, &CDownloadManager::upToDate, &context, [&] { end = "up to date"; });
        QObject::connect(&manager, &CDownloadManager::failed, &context, [&] { end = "failed"; });
        manager.FetchNewer(version);
        EXPECT_TRUE(QTest::qWaitFor([&end] { return !end.isEmpty(); }, 5000));
        return end;
    }

    Signer maker;
    FakeHttp http;
    QByteArray setup;
    CDownloadManager manager;
};

TEST_F(Download, FetchesChecksAndStartsTheNewerVersion) {
    QSignalSpy progress(&manager, &CDownloadManager::progress);
    EXPECT_FALSE(manager.StartSetup());
    EXPECT_EQ(Fetch(), "ready");
    EXPECT_EQ(progress.last()[0].toInt(), setup.size());
    EXPECT_TRUE(manager.StartSetup());
}

TEST_F(Download, StaysWithTheNewestVersion) {
    EXPECT_EQ(Fetch("1.8.0"), "up to date");
    // Parts compare as numbers: as text, "1.10.0" would sort before "1.8.0" and look older.
    EXPECT_EQ(Fetch("1.10.0"), "up to date");
    // One request for each Fetch shows that the setup isn't loaded when there is nothing newer.
    EXPECT_EQ(http.asked, QByteArrayList({"/suite/version.txt", "/suite/version.txt"}));
}

TEST_F(Download, StartsNothingThatIsNotTheMakers) {
    // Changes one character within the filler, so the length stays the same and only the signature
    // can tell. The server still holds the original.
    setup[1000] = '!';
    // In order: a changed setup, another maker's signature, an empty and an oversized one, a name
    // that leaves the folder, a version without a name, an empty version file, and a setup that
    // the server answers with 404.
    const std::map<QByteArray, QByteArray> changes[] = {
        {{"/suite/setup-1.8.0.sh", setup}},
        {{"/suite/setup-1.8.0.sh.sig", Signer().Sign(http.files["/suite/setup-1.8.0.sh"])}},
        {{"/suite/setup-1.8.0.sh.sig", ""}},
        {{"/suite/setup-1.8.0.sh.sig", QByteArray(100000, 's')}},
        {{"/suite/version.txt", "1.8.0\n../setup-1.8.0.sh\n"}},
        {{"/suite/version.txt", "1.8.0"}},
        {{"/suite/version.txt", ""}},
        {{"/suite/version.txt", "9.0\nmissing.sh"}},
    };
    const auto sound = http.files;
    for (const auto &change : changes) {
        // Starts from the full release again, so that each row fails for its own change alone.
        http.files = sound;
        for (const auto &[name, content] : change) {
            http.files[name] = content;
        }
        EXPECT_EQ(Fetch(), "failed") << change.begin()->second.left(30).constData();
        EXPECT_FALSE(manager.StartSetup());
    }
}

TEST_F(Download, IsOfferedWithASecureAddressAndAKeyAlone) {
    struct {
        QUrl folder;
        QByteArray key;
        bool isAvailable;
    } const cases[] = {
        {QUrl("https://updates.example/suite"), maker.PublicKey(), true},
        {QUrl("http://updates.example/suite"), maker.PublicKey(), false},
        {QUrl(), maker.PublicKey(), false},
        {QUrl("https://updates.example/suite"), "", false},
        {QUrl("https://updates.example/suite"), "no key", false},
    };
    for (const auto &row : cases) {
        manager.SetSource({row.folder, row.key});
        EXPECT_EQ(manager.IsAvailable(), row.isAvailable) << row.folder.toString().toStdString();
    }
    // The last row has left a key that can't be read, so the download must end as failed.
    EXPECT_EQ(Fetch(), "failed");
}
