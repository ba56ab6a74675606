#include "platform/OpenDocument.h"

#include <gtest/gtest.h>

#include <QDesktopServices>
#include <QTemporaryDir>
#include <QThread>
#include <QUrl>

/// Takes the place of the desktop and notes what it was to open.
class Desktop : public QObject
{
    Q_OBJECT

public:
    Desktop()
    {
        for (const char *scheme : {"file", "http", "https", "mailto", "ftp", "javascript"})
            QDesktopServices::setUrlHandler(scheme, this, "open");
    }
    QList<QUrl> opened;

public slots:
    void open(const QUrl &url) { opened << url; }
};

struct OpenDocumentTest : testing::Test
{
    QTemporaryDir dir;
    Desktop desktop;

    QString write(const QString &name, const QByteArray &text, bool isExecutable = false)
    {
        QFile file(dir.filePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
        if (isExecutable)
            file.setPermissions(file.permissions() | QFile::ExeOwner);
        return file.fileName();
    }
};

TEST_F(OpenDocumentTest, opensLinksAndFilesThatAreThere)
{
    const QString text = write("Über uns & mehr.txt", "Text", true); // as on a foreign disc
    const struct
    {
        QString target;
        QUrl opened;
    } cases[] = {
        {"https://example.org/a?b=c d", QUrl("https://example.org/a?b=c d")},
        {"mailto:someone@example.org", QUrl("mailto:someone@example.org")},
        {text, QUrl::fromLocalFile(text)},
        {dir.filePath("über uns & MEHR.txt").replace('/', '\\'), QUrl::fromLocalFile(text)},
        {QUrl::fromLocalFile(text).toString(), QUrl::fromLocalFile(text)},
        {dir.path(), QUrl::fromLocalFile(dir.path())},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.target.toStdString());
        desktop.opened.clear();
        EXPECT_TRUE(openDocument(c.target));
        EXPECT_EQ(desktop.opened, QList<QUrl>{c.opened});
    }
}

TEST_F(OpenDocumentTest, aMailLinkCarriesItsAddressSubjectAndTextAlone)
{
    const struct
    {
        const char *link, *passedOn;
    } cases[] = {
        {"mailto:a@b.de", "mailto:a@b.de"},
        {"mailto:a@b.de?attach=/home/me/.ssh/key", "mailto:a@b.de"},
        {"MailTo:a@b.de?Subject=Zur%20H%C3%BCtte&attachment=/x&BODY=Um 8?",
         "mailto:a@b.de?Subject=Zur%20H%C3%BCtte&BODY=Um%208%3F"},
        {"mailto:?subject=1%26attach=/x&cc=c@d.de&%61ttach=/x", "mailto:?subject=1%26attach=/x"},
        {"mailto:?to=a@b.de,c@d.de&attach=/x", "mailto:?to=a@b.de,c@d.de"},
        {"mailto:a@b.de&attach=/x", "mailto:a@b.de%26attach=/x"},
        {"mailto:a@b.de?body=1?attach=/x;attach=/x&amp;attach=/x",
         "mailto:a@b.de?body=1%3Fattach=/x%3Battach=/x"},
        {"mailto://a@b.de?attach=/x#&attach=/x", "mailto:a@b.de"},
        {"https://b.de/?attach=1&c=2", "https://b.de/?attach=1&c=2"},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(linkToPassOn(c.link).toStdString(), c.passedOn);
        desktop.opened.clear();
        EXPECT_TRUE(openDocument(c.link));
        EXPECT_EQ(desktop.opened.value(0).toEncoded().toStdString(), c.passedOn);
    }
}

TEST_F(OpenDocumentTest, refusesEverythingElse)
{
    const QString script = write("a.sh", "echo");
    const QString program = write("program", QByteArray("\x7F"
                                                        "ELF\2\1\1\0\0\0\0\0\0\0\0\0\2\0\x3E\0",
                                                        20));
    const QString disguised = dir.filePath("b.txt");
    ASSERT_TRUE(QFile::link(script, disguised));
    for (const QString &target :
         {QString(), dir.filePath("missing.txt"), QString("ftp://example.org/a"),
          QString("javascript:1"), script, program, disguised,
          write("a.desktop", "[Desktop Entry]\nExec=true\n"),
          write("hidden", "[Desktop Entry]\nExec=true\n"), write("setup.exe", "MZ"),
          write("a.jar", "PK")}) {
        EXPECT_FALSE(openDocument(target)) << target.toStdString();
    }
    EXPECT_TRUE(desktop.opened.isEmpty());
}

TEST_F(OpenDocumentTest, onlyWhatShowsItselfOpensWithoutRisk)
{
    const QByteArray png("\x89PNG\r\n\x1A\n"), jpeg("\xFF\xD8\xFF\xE0"), pdf("%PDF-1.4\n"),
        sound("RIFF\1\0\0\0WAVEfmt ", 16),
        film("\0\0\0\x20"
             "ftypisom",
             12);
    const struct
    {
        QString name;
        QByteArray content;
        OpeningRisk risk;
    } cases[] = {
        {"a.png", png, OpeningRisk::None},
        {"a.JPG", jpeg, OpeningRisk::None},
        {"a.wav", sound, OpeningRisk::None},
        {"a.mp4", film, OpeningRisk::None},
        {"a.pdf", pdf, OpeningRisk::None},
        {"a.txt",
         "Gr\xFC\xDF"
         "e",
         OpeningRisk::None},
        {"a.remmina", "[remmina]\nprecommand=id\n", OpeningRisk::Unknown},
        {"a.html", "<html>", OpeningRisk::Unknown},
        {"a.odt", "PK\3\4", OpeningRisk::Unknown},
        {"a.m3u", "#EXTM3U\n", OpeningRisk::Unknown},
        {"picture", png, OpeningRisk::Unknown},
        {"b.remmina", png, OpeningRisk::Unknown},
        {"b.png", "[remmina]\nprecommand=id\n", OpeningRisk::Unknown},
        {"b.txt", "<html>", OpeningRisk::Unknown},
        {"b.sh", "#!/bin/sh\n", OpeningRisk::Refused},
    };
    for (const auto &c : cases)
        EXPECT_EQ(riskOfOpening(write(c.name, c.content)), c.risk) << c.name.toStdString();
    ASSERT_TRUE(QFile::link(dir.filePath("a.remmina"), dir.filePath("link.png")));
    EXPECT_EQ(riskOfOpening(dir.filePath("link.png")), OpeningRisk::Unknown);
    EXPECT_EQ(riskOfOpening("file:" + dir.filePath("a.remmina")), OpeningRisk::Unknown);
    EXPECT_EQ(riskOfOpening(dir.path()), OpeningRisk::None);
    EXPECT_EQ(riskOfOpening("https://example.org/a.sh"), OpeningRisk::None);
}

TEST_F(OpenDocumentTest, argumentsReachAProgramAsTheyAre)
{
    const QString result = dir.filePath("result");
    const QString program = write("my program",
                                  "#!/bin/sh\nprintf '%s|' \"$@\" > \"$0.tmp\"\nmv \"$0.tmp\" '"
                                      + result.toUtf8() + "'\n",
                                  true);
    const QStringList arguments{"a b", "$(id)", "\"; ls", ""};
    ASSERT_TRUE(startProgram(program, arguments));
    QFile file(result);
    for (int i = 0; i < 500 && !file.exists(); ++i)
        QThread::msleep(10);
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    EXPECT_EQ(QString(file.readAll()), arguments.join('|') + "|");

    EXPECT_FALSE(startProgram(dir.filePath("missing")));
    EXPECT_FALSE(startProgram(write("text", "x")));
}

#include "OpenDocumentTest.moc"
