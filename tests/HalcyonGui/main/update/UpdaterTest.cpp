/*
 * Runs the updater against a small HTTPS server in the same process, from reading the update list
 * to handing over a signed installer. The fixture makes a signing key, writes the list of what is
 * installed and publishes the update list, the installer and its signature; a test then swaps
 * single answers, the trusted certificates or the key. check() opens the dialog and waits for the
 * list, and install() goes on to download one row and waits until the dialog has closed. Client
 * and server share one event loop, so a wait has to keep that loop running.
 */
#include "HalcyonGui/main/update/Updater.h"

#include "core/EditionCatalogue.h"
#include "platform/InstallValues.h"
#include "platform/WriteFile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/FullDisk.h"
#include "tests/support/OpenedUrls.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"

#include <QDir>
#include <QNetworkProxy>
#include <QProcess>
#include <QProgressDialog>
#include <QScreen>
#include <QSslKey>
#include <QSslSocket>
#include <QTcpServer>
#include <QTemporaryDir>
#include <QTest>
#include <cryptopp/osrng.h>
#include <cryptopp/xed25519.h>
#include <gtest/gtest.h>

namespace {

// Only two entries may be listed. The first product has another name, "Zu früh" stands before its
// product's name is known, and Orte 1000 is already installed. That leaves Programm, whose 2150 is
// above the installed 2149, in row 0, and the entry from the second product called Karte in row 1.
const QByteArray updateList = R"(<Updates>
<Product><Name>Fremd</Name><Update><Name>Fremdes</Name></Update></Product>
<Product><Update><Name>Zu früh</Name></Update><Name>Karte</Name>
 <Update><Name>Programm</Name><Version>2150</Version><File>/files/setup.run</File>
  <Description>Behebt Fehler beim Drucken, beim Export auf mobile Geräte und in der Suche nach Adressen; neue Höhendaten für den Alpenraum.</Description>
  <Link>https://localhost/neu</Link></Update>
 <Update><Name>Orte</Name><Version>1000</Version></Update></Product>
<Product><Name>Karte</Name><Update><Name>Böse</Name><File>/files/..\x</File>
  <Link>file:///etc</Link></Update></Product></Updates>)";

// A value in missing makes Content-Length larger than the body. With 10, the connection closes ten
// bytes before the announced end, which the client has to notice as a cut transfer.
QByteArray answer(const QByteArray &body, int status = 200, int missing = 0)
{
    return "HTTP/1.1 " + QByteArray::number(status) + " X\r\nConnection: close\r\nContent-Length: "
           + QByteArray::number(body.size() + missing) + "\r\n\r\n" + body;
}

/// Speaks HTTPS on the loopback address, with a certificate of its own. As a proxy it answers in
/// the place of the maker's server.
struct Server : QTcpServer
{
    QMap<QByteArray, QByteArray> answers; ///< by path
    std::function<void(const QByteArray &path)> whenAsked = [](const QByteArray &) {};
    QSslCertificate certificate;
    QSslKey key;
    bool isProxy = false;

    Server()
    {
        QProcess openssl;
        openssl.start("openssl",
                      QString("req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes "
                              "-subj /CN=test -addext subjectAltName=IP:127.0.0.1,DNS:%1 -keyout -")
                          .arg(findEdition(8).updateHost)
                          .split(' '));
        EXPECT_TRUE(openssl.waitForFinished());
        const QByteArray pem = openssl.readAllStandardOutput();
        certificate = QSslCertificate(pem);
        key = QSslKey(pem, QSsl::Ec);
        listen(QHostAddress::LocalHost);
    }

    void incomingConnection(qintptr descriptor) override
    {
        auto *socket = new QSslSocket(this);
        socket->setSocketDescriptor(descriptor);
        socket->setLocalCertificate(certificate);
        socket->setPrivateKey(key);
        // A proxy is first spoken to in plain text, so encryption has to wait until the CONNECT
        // request has been answered below.
        if (!isProxy)
            socket->startServerEncryption();
        connect(socket, &QSslSocket::readyRead, [this, socket] {
            if (!socket->isEncrypted()) {
                socket->readAll();
                socket->write("HTTP/1.1 200 Connection established\r\n\r\n");
                socket->flush();
                return socket->startServerEncryption();
            }
            // The path is the second word of the request line: "GET /updates.xml HTTP/1.1" gives
            // "/updates.xml".
            const QByteArray path = socket->readAll().split(' ').value(1);
            socket->write(answers.value(path, answer("<html>Nicht da</html>", 404)));
            socket->disconnectFromHost();
            // Called last, when the answer has already been handed to the socket, so a test can
            // step in after the server has done its part.
            whenAsked(path);
        });
    }
};

// Replaces the default for the whole process, and it reaches only requests set up afterwards. The
// certificates are self-signed, so each serves as its own authority.
void trustOnly(const QList<QSslCertificate> &certificates)
{
    QSslConfiguration configuration = QSslConfiguration::defaultConfiguration();
    configuration.setCaCertificates(certificates);
    QSslConfiguration::setDefaultConfiguration(configuration);
}

// The order of the members matters: maker draws its key from random, target needs dir, and the
// constructor asks the server for its port.
struct UpdaterTest : testing::Test
{
    QTemporaryDir dir;
    Server server;
    OpenedUrls opened;
    CryptoPP::AutoSeededRandomPool random;
    CryptoPP::ed25519::Signer maker{random};
    // A shell script that leaves a file named after itself plus ".ran", which shows that it was
    // started. The final # turns the 300,000 filling bytes into a comment, so the script stays
    // valid at a realistic size.
    const QByteArray installer = "#!/bin/sh\n: > \"$0.ran\"\n#" + QByteArray(300'000, 'x');
    const QString target = dir.filePath("Updates/setup.run");
    UpdateSource source;
    std::unique_ptr<Updater> updater;

    UpdaterTest()
    {
        const auto &key = dynamic_cast<const CryptoPP::ed25519PrivateKey &>(maker.GetPrivateKey());
        source = {QUrl(QString("https://127.0.0.1:%1/updates.xml").arg(server.serverPort())),
                  "Karte",
                  QByteArray(reinterpret_cast<const char *>(key.GetPublicKeyBytePtr()), 32),
                  dir.filePath("local.xml"), dir.filePath("Updates")};
        EXPECT_TRUE(writeFile(source.localList,
                              "<U><Update><Name>Orte</Name><Version>1000</Version></Update>"
                              "<Update><Name>Programm</Name><Version>2149</Version></Update></U>"));
        trustOnly({server.certificate});
        publish();
    }

    QByteArray sign(const QByteArray &bytes)
    {
        QByteArray signature(64, 0);
        maker.SignMessage(random, reinterpret_cast<const CryptoPP::byte *>(bytes.data()),
                          bytes.size(), reinterpret_cast<CryptoPP::byte *>(signature.data()));
        return signature;
    }
    // Replaces the whole map, so a test that loops over faults also loses the answer changed in
    // the round before.
    void publish()
    {
        server.answers = {{"/updates.xml", answer(updateList)},
                          {"/files/setup.run", answer(installer)},
                          {"/files/setup.run.sig", answer(sign(installer))}};
    }
    QListWidget &list() { return *updater->findChild<QListWidget *>(); }
    void waitUntilClosed()
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return updater->isHidden(); }, 20000));
    }
    // The dialog being enabled is the sign that the list has been dealt with, and this holds for a
    // failed list too. A new Updater is made each time, so changes to source must come before this
    // call.
    void check()
    {
        updater = std::make_unique<Updater>(source);
        updater->checkForUpdates();
        updater->show();
        EXPECT_TRUE(QTest::qWaitFor([&] { return updater->isEnabled(); }, 20000));
    }
    // The message has to be announced before the click, because it may appear while the click or
    // the wait is still running.
    void install(int row, const QString &message)
    {
        check();
        list().setCurrentRow(row);
        Dialogs::expectMessage(message);
        updater->findChild<QPushButton *>("pbInstall")->click();
        waitUntilClosed();
    }
};

} // namespace

TEST_F(UpdaterTest, listsWhatIsNotInstalledAndOpensOnlyWebLinks)
{
    check();
    ASSERT_EQ(list().count(), 2);
    const QPoint middle = updater->screen()->availableGeometry().center();
    EXPECT_LT((updater->geometry().center() - middle).manhattanLength(), 100);
    // Row 1 carries a file link and must open nothing. Row 0 comes last because the labels checked
    // below show the selected entry.
    for (int row : {1, 0}) {
        list().setCurrentRow(row);
        updater->slotLinkClicked();
    }
    EXPECT_EQ(opened.urls, QList<QUrl>{QUrl("https://localhost/neu")});
    EXPECT_EQ(updater->findChild<QLabel *>("tlVersion")->text(), "2.1.50");
    EXPECT_EQ(updater->findChild<QLabel *>("tlFileName")->text(), "setup.run");
    for (const QLabel *label : updater->findChildren<QLabel *>()) {
        const auto isWhole = [label] {
            return label->width() >= label->minimumSizeHint().width()
                   && label->height() >= label->heightForWidth(label->width());
        };
        EXPECT_TRUE(QTest::qWaitFor(isWhole)) << qPrintable(label->text());
    }
}

TEST_F(UpdaterTest, withoutAListSaysWhyAndCloses)
{
    const QString none = "Keine Verfügbaren Updates!", failed = "keine Updates ermittelt";
    // An answer that arrives whole but holds no usable list, such as the first 300 bytes of the
    // XML, counts as no updates. A transfer that breaks off, grows too long or meets an unknown
    // certificate is reported as a failure. The long answer is a valid list followed by 2,097,152
    // spaces, so only its size can be the reason.
    const struct
    {
        const char *fault;
        QByteArray answer;
        bool isTrusted;
        QString message;
    } cases[] = {
        {"error page", answer(updateList, 404), true, none},
        {"no XML", answer(updateList.left(300)), true, none},
        {"cut", answer(updateList, 200, 10), true, failed},
        {"too long", answer(updateList + QByteArray(2 << 20, ' ')), true, failed},
        {"untrusted certificate", answer(updateList), false, failed},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.fault);
        server.answers["/updates.xml"] = c.answer;
        // A second, short-lived server lends its certificate, so the one in use is no longer among
        // the trusted ones.
        trustOnly({c.isTrusted ? server.certificate : Server().certificate});
        Dialogs::expectMessage(c.message);
        check();
        waitUntilClosed();
        EXPECT_EQ(list().count(), 0);
    }
}

TEST_F(UpdaterTest, aSignedDownloadIsHandedOverAndRuns)
{
    install(0, "wird nun Beendet");
    ASSERT_EQ(updater->installerPath, target);
    // The dialog only hands over the path. The mark must be missing until startInstaller() is
    // called, and is then waited for because the script runs in a process of its own.
    EXPECT_FALSE(QFile::exists(target + ".ran"));
    EXPECT_TRUE(startInstaller(target));
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(target + ".ran"); }));
}

TEST_F(UpdaterTest, aDownloadThatFindsNoRoomIsToldAndNotKept)
{
    // One byte less than the installer needs, so the write fails only at its very end.
    const FullDisk full(installer.size() - 1);
    install(0, "konnte nicht geschrieben werden");
    EXPECT_TRUE(updater->installerPath.isEmpty());
    EXPECT_FALSE(QFile::exists(target));
}

// Goes through the program's own menu entry instead of the fixture's updater. The public key comes
// from a file of install values named in the environment, and the test server acts as proxy for
// the update host. The product in the list is renamed to the one this edition looks for.
TEST_F(UpdaterTest, theMenuEntryEndsTheProgramAndStartsTheInstaller)
{
    const Edition edition = findEdition(8);
    MainWindow program(edition.number);
    InstallValues values;
    values.set(edition.registryKey + "\\Aerolux\\2.0", "UPDATEKEY", source.publicKey.toHex());
    ASSERT_TRUE(values.save("values"));
    qputenv("AEROLUX_INSTALL_VALUES", "values");
    server.isProxy = true;
    server.answers[edition.updateListPath.toUtf8()] =
        answer(QByteArray(updateList).replace("Karte", edition.updateProductName.toUtf8()));
    QNetworkProxy::setApplicationProxy(
        {QNetworkProxy::HttpProxy, "127.0.0.1", server.serverPort()});

    bool hasEnded = false;
    // Put in place of the real end of the process, which would take the test run down with it.
    program.window.endProcess = [&] { hasEnded = true; };
    // Both expectations are set before trigger(), since the dialog and its message come up while
    // that call is still running.
    Dialogs::expect<Updater>([](Updater &dialog) {
        EXPECT_TRUE(QTest::qWaitFor([&] { return dialog.isEnabled(); }, 20000));
        Panel{dialog}.get<QListWidget>("lbUpdates").setCurrentRow(0);
        Panel{dialog}.click("pbInstall");
        EXPECT_TRUE(QTest::qWaitFor([&] { return !dialog.isVisible(); }, 20000));
    });
    Dialogs::expectMessage("wird nun Beendet");
    program.action("Automatischer_UpdateAction").trigger();
    EXPECT_TRUE(hasEnded);
    const QString mark = UpdateSource::ofInstallation().downloadFolder + "/setup.run.ran";
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(mark); }));

    // The proxy and the environment variable belong to the process and would otherwise reach later
    // tests.
    QNetworkProxy::setApplicationProxy(QNetworkProxy::NoProxy);
    qunsetenv("AEROLUX_INSTALL_VALUES");
}

TEST_F(UpdaterTest, aBadDownloadLeavesNothingToRun)
{
    const QString failed = "nicht heruntergeladen", forged = "keine gültige Signatur";
    // The message shows which check refused the file. 49,999 bytes count as a failed download
    // although their signature would not match either, so the size is judged first. One byte added
    // to the installer, or a missing signature, ends at the signature check. The name with a
    // backslash is refused even though the server would answer for it with a good installer.
    const struct
    {
        const char *fault;
        int row;
        QByteArray path, answer;
        QString message;
    } cases[] = {
        {"error page", 0, "/files/setup.run", answer(installer, 404), failed},
        {"cut", 0, "/files/setup.run", answer(installer, 200, 10), failed},
        {"too small", 0, "/files/setup.run", answer(installer.left(49'999)), failed},
        {"changed", 0, "/files/setup.run", answer(installer + 'y'), forged},
        {"no signature", 0, "/files/setup.run.sig", answer("", 404), forged},
        {"name with a path", 1, "/files/..%5Cx", answer(installer), failed},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.fault);
        publish();
        server.answers[c.path] = c.answer;
        install(c.row, c.message);
        EXPECT_EQ(updater->installerPath, "");
        EXPECT_TRUE(QDir(source.downloadFolder).entryList(QDir::Files).isEmpty());
    }
}

TEST_F(UpdaterTest, cancellingCountsEvenAfterTheLastByte)
{
    // The button is clicked once while the installer is being answered and once for the signature,
    // when the installer has already arrived. Both must end like a failed download, with no file
    // left.
    for (const QByteArray moment : {"/files/setup.run", "/files/setup.run.sig"}) {
        server.whenAsked = [&](const QByteArray &path) {
            if (path == moment)
                updater->findChild<QProgressDialog *>()->findChild<QPushButton *>()->click();
        };
        install(0, "nicht heruntergeladen");
        EXPECT_EQ(updater->installerPath, "");
        EXPECT_FALSE(QFile::exists(target));
    }
}

TEST_F(UpdaterTest, withoutAKeyTheFolderIsShownAndNothingRuns)
{
    // With no key nothing can be verified, so the complete file stays in the folder, the folder is
    // opened for the user, and no path is handed over for starting.
    source.publicKey.clear();
    install(0, "nicht gestartet");
    EXPECT_EQ(updater->installerPath, "");
    EXPECT_EQ(QFileInfo(target).size(), installer.size());
    EXPECT_EQ(opened.urls, QList<QUrl>{QUrl::fromLocalFile(source.downloadFolder)});
}
