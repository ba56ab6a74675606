/*
 * Packs a project and the files its objects point to into one container, unpacks it in another
 * folder and compares names, contents and states. The fixture's helpers add objects to a shared
 * registry that pack() reads, so objects have to be added before packing. Unpacking runs in a
 * fixed order: construct, look at state(), then writeProject() and writeFiles(). Other tests forge
 * containers to show which lists of names are refused, or fill the disk, swap in a link or call
 * the work off to see which files remain.
 */
#include "HalcyonGui/exchange/ContainerPacker.h"
#include "HalcyonGui/exchange/ContainerUnpacker.h"

#include "tests/geoobjects/Objects.h"
#include "tests/support/EqualHashes.h"
#include "tests/support/Folder.h"
#include "tests/support/FullDisk.h"

#include <QElapsedTimer>

struct ProjectContainerTest : ObjectsFixture
{
    Folder source, target;

    // Both pictures get the same path, and the container holds it once. The reference lets a test
    // go on with the same point, as with setLink() for a guide.
    POI &addPicture(const QString &name, const QByteArray &content)
    {
        POI &point = add(makeGeoPoint("Bild", {9, 50}, POI::Picture2D, POI::Picture3D));
        point.setPictureFile(Which::Both, source.write(name, content));
        return point;
    }
    void addLink(const QString &link) { add(makeGeoPath("Weg", {{9, 50}})).setLink(link); }
    ContainerPacker::Result pack(const QString &file)
    {
        return ContainerPacker(file, registry.getObjects()).write();
    }

    /// As somebody else might make it: each name has an entry.
    QString forge(const QByteArray &names)
    {
        // The path is the same at each call, so a later container replaces the earlier one. Each
        // part between two bars gets an entry of four bytes, even if that name came before.
        const QString file = target / "in/x.lfz";
        QDir().mkpath(target / "in");
        QFile::remove(file);
        blobVolume container(file.toStdString(), blobVolume::Create, blobVolume::NeverCompress);
        container.reserveEntries(10);
        for (const QByteArray &name : names.split('|'))
            container.writeEntry(name, "text", 4, false, false);
        container.writeEntry("///names.txt", names.constData(), names.size(), false, false);
        return file;
    }
};

TEST_F(ProjectContainerTest, aProjectFindsItsFilesInAnotherFolder)
{
    const POI &first = addPicture("a/photo.jpg", "first");
    addPicture("b/photo.jpg", "second");
    addLink(source / "a/photo.jpg");
    addLink(source.write("a/Photo.jpg", "third"));
    addLink(source.write("a/ü|€", "fourth"));
    addLink(source.write("b/ü€:", "fifth"));
    addLink("https://example.org/");
    const QString before = project.toXmlString();
    ASSERT_EQ(pack(source / "Tour.LFZ"), ContainerPacker::Done);
    EXPECT_EQ(project.toXmlString(), before);
    EXPECT_EQ(first.getPictureFile(1), source / "a/photo.jpg");

    blobVolume volume((source / "Tour.LFZ").toStdString(), blobVolume::Read, 0);
    ASSERT_TRUE(volume.openEntry("///names.txt"));
    QByteArray names(volume.entrySize(), 0);
    volume.read(names.data(), names.size());
    // The list is Latin-1, parted by bars and ended by a zero byte. Case does not tell names
    // apart, so the third photo becomes Photo2.jpg. In "ü|€" the bar would part the list and the
    // euro sign is not in Latin-1, so both become underscores; "ü€:" then yields the same name and
    // gets a 1.
    EXPECT_EQ(names.replace("Tour.LFZ.data", "~"),
              QByteArray("Tour.LFt|~/photo.jpg|~/photo1.jpg|~/Photo2.jpg|~/\xFC__|~/\xFC__1")
                  + '\0');

    ASSERT_TRUE(QFile::copy(source / "Tour.LFZ", target / "renamed.lfz"));
    ContainerUnpacker container(target / "renamed.lfz");
    ASSERT_EQ(container.state(), ContainerUnpacker::Ready);
    EXPECT_EQ(container.filesToReplace(), QStringList());
    ASSERT_TRUE(container.writeProject() && container.writeFiles().isEmpty());
    EXPECT_EQ(container.filesToReplace().size(), 6);
    // The project and its five files make six. Their names come from the list, so the renamed
    // container still unpacks to Tour.LFt.
    EXPECT_EQ(container.filesToReplace().first(), target / "Tour.LFt");
    // With the source gone and the registry emptied, the contents below can come only from the
    // unpacked copies. The web link at the end is no readable file and gives the dash.
    source.dir.remove();
    registry.removeAll();
    ASSERT_TRUE(project.openProject(container.projectFile()));
    QByteArrayList contents;
    for (const GvGeoObject *object : registry.getObjects()) {
        const auto *point = dynamic_cast<const POI *>(object);
        contents += readFile(point ? point->getPictureFile(1) : object->getLink()).value_or("-");
    }
    EXPECT_EQ(contents.join(' '), "first second first third fourth fifth -");
}

TEST_F(ProjectContainerTest, aFullDiskLeavesTheOldContainer)
{
    // Random bytes hardly compress, so 200,000 of them cannot fit on a disk that takes 100,000.
    QByteArray noise(200'000, 0);
    std::generate(noise.begin(), noise.end(), std::rand);
    addPicture("photo.jpg", noise);
    target.write("x.lfz", "old");
    {
        const FullDisk full(100'000);
        ASSERT_EQ(pack(target / "x.lfz"), ContainerPacker::NotWritten);
    }
    // A failed write must leave neither a half-written container nor a temporary file beside the
    // old one.
    EXPECT_EQ(target.list(), "x.lfz");
    EXPECT_EQ(target.read("x.lfz"), "old");
    EXPECT_EQ(pack(target / "no/x.lfz"), ContainerPacker::NotCreated);
}

TEST_F(ProjectContainerTest, whatItLacksIsNamedAndTheRestUnpacks)
{
    addPicture("photo.jpg", "photo").setLink(source.write("guide.pdf", "guide"));
    // 1 << 29 bytes are 512 MiB; resize() gives the file that length without writing its content.
    // A file this large is left out.
    QFile::resize(source.write("film", ""), 1 << 29);
    for (const QString &link : {source / "missing", source / "missing", source / "film"})
        addLink(link);
    for (const char *noFile : {"", "www.example.org", "https://example.org/a.pdf"})
        addLink(noFile);
    ContainerPacker packer(target / "x.lfz", registry.getObjects());
    // The picture goes after the packer was constructed but before it writes. It is therefore
    // named last, although its object was added first.
    QFile::remove(source / "photo.jpg");
    ASSERT_EQ(packer.write(), ContainerPacker::Done);
    // The file that two objects miss is named once. An empty link and web addresses are not files
    // and are not named.
    EXPECT_EQ(packer.filesLeftOut(),
              QStringList({source / "missing", source / "film", source / "photo.jpg"}));
    ContainerUnpacker container(target / "x.lfz");
    EXPECT_TRUE(container.writeProject() && container.writeFiles().isEmpty());
    EXPECT_EQ(target.list("x.lfz.data"), "guide.pdf");
}

TEST_F(ProjectContainerTest, itHasThePermissionsOfAnyFileAndALinkToItStays)
{
    addLink({});
    ASSERT_EQ(pack(target / "new.lfz"), ContainerPacker::Done);
    const QString old = source.write("old.lfz", "old");
    EXPECT_EQ(QFile::permissions(target / "new.lfz"), QFile::permissions(old));

    // Reading and writing for owner, user and group, nothing for others. Packing over the file
    // must keep this set.
    const QFile::Permissions shared(0x6660);
    QFile::setPermissions(old, shared);
    QFile::link(old, target / "link.lfz");
    // Packing through the link has to reach old.lfz itself; replacing the link by a new file would
    // leave "old" there.
    ASSERT_EQ(pack(target / "link.lfz"), ContainerPacker::Done);
    EXPECT_TRUE(QFileInfo(target / "link.lfz").isSymLink());
    EXPECT_EQ(ContainerUnpacker(old).state(), ContainerUnpacker::Ready);
    EXPECT_EQ(QFile::permissions(old), shared);
}

TEST_F(ProjectContainerTest, whoCallsUnpackingOffHasTheFilesThatHeHadBefore)
{
    for (const char *name : {"a.jpg", "b.jpg", "c.jpg"})
        addPicture(name, QByteArray(1000, *name));
    ASSERT_EQ(pack(target / "x.lfz"), ContainerPacker::Done);
    // The callback calls the work off by returning false. With 0 that happens at the first report,
    // with 1 at the report that all is done, and with 2 not at all.
    const auto unpack = [&](double until) {
        ContainerUnpacker container(target / "x.lfz");
        container.setProgress([until](double done) { return done < until; });
        EXPECT_EQ(container.writeProject() && container.writeFiles().isEmpty(), until > 1);
        EXPECT_EQ(container.isCalledOff(), until <= 1);
        if (container.isCalledOff())
            container.removeNewFiles();
    };
    for (const double until : {0., 1.}) {
        unpack(until);
        EXPECT_EQ(target.list(), "x.lfz");
    }
    // This file was there before, so removeNewFiles() has to spare it and its folder while a.jpg
    // and c.jpg go.
    target.write("x.lfz.data/b.jpg", "old");
    unpack(1);
    EXPECT_EQ(target.list(), "x.lfz x.lfz.data");
    EXPECT_EQ(target.list("x.lfz.data"), "b.jpg");
    unpack(2);
    EXPECT_EQ(target.list("x.lfz.data"), "a.jpg b.jpg c.jpg");
}

TEST_F(ProjectContainerTest, aFileThatIsNamedOftenIsUnpackedOnce)
{
    const QByteArray often = QByteArray("|x.lfz.data/y").repeated(100'000);
    ContainerUnpacker container(forge("x.lft" + often));
    // Two different files of four bytes each count, not the 100,001 names. Progress follows the
    // bytes: 4 of 8, then 8 of 8.
    EXPECT_EQ(container.neededSpace(), 8);
    std::vector<double> steps;
    container.setProgress([&](double done) {
        steps.push_back(done);
        return true;
    });
    EXPECT_TRUE(container.writeProject() && container.writeFiles().isEmpty());
    EXPECT_EQ(steps, (std::vector<double>{0.5, 1}));
    EXPECT_EQ(container.neededSpace(), 0) << "in the place of the same files";
}

TEST_F(ProjectContainerTest, aContainerCannotWriteOutsideItsFolder)
{
    // The first name has to be a plain project file beside the container and each later one has to
    // lie in x.lfz.data. Each list breaks this in another way; backslashes count as separators
    // too.
    for (const char *names :
         {"../x.lft", "/tmp/x.lft", "..\\x.lft", ".profile", "x.lft|y.lft", "x.lft|x.lfz.data/..",
          "x.lft|x.lfz.data/../../y", "x.lft|other.data/y", "x.lft|x.lfz.data/..\\..\\y"})
        EXPECT_EQ(ContainerUnpacker(forge(names)).state(), ContainerUnpacker::Refused) << names;

    ContainerUnpacker container(forge("x.lft|x.lfz.data/y"));
    // The folder becomes a link only after the container was opened, so writeFiles() has to notice
    // it while writing. It returns the names it did not write.
    QFile::link(source.dir.path(), target / "in/x.lfz.data");
    EXPECT_EQ(container.writeFiles(), QStringList("x.lfz.data/y"));
    EXPECT_EQ(source.list(), "");
    EXPECT_EQ(ContainerUnpacker(target.write("y.lfz", "no container")).state(),
              ContainerUnpacker::Unreadable);
}

TEST_F(ProjectContainerTest, whatIsNoContainerWritesNothingBesideItself)
{
    target.write("tour.lfz.blobDir", QByteArray::fromHex("013c030000000000"));
    target.write("tour.lfz.xml", "<directory/>");
    for (const QByteArray &start : {QByteArray("none"), QByteArray::fromHex("78aba007")}) {
        // Opening has to stop at the unreadable start without using, changing or adding to the
        // files beside it.
        const ContainerUnpacker container(target.write("tour.lfz", start + QByteArray(20, 'x')));
        EXPECT_EQ(container.state(), ContainerUnpacker::Unreadable);
        EXPECT_EQ(target.list(), "tour.lfz tour.lfz.blobDir tour.lfz.xml");
    }
}

TEST_F(ProjectContainerTest, whatIsUnpackedTakesNoLongerThanTheContainerIsLarge)
{
    // Names of one hash make a hash table compare each with those before it: 60,000 names would
    // take about 1.8 billion comparisons.
    QByteArray names = "x.lft";
    for (const QString &name : textsOfEqualHash(60'000))
        names += "|x.lfz.data/" + name.toLatin1();
    // Only the project and the list get entries, so Ready does not depend on an entry for each
    // listed file. Compression keeps even huge contents small on disk, and close() comes before
    // the unpacker reads them.
    const auto stateWith = [&](const QByteArray &list, const QByteArray &project = "text") {
        const QString file = forge("x.lft");
        QFile::remove(file);
        blobVolume container(file.toStdString(), blobVolume::Create, blobVolume::CompressAlways);
        container.writeEntry("x.lft", project.constData(), project.size(), false, true);
        container.writeEntry("///names.txt", list.constData(), list.size(), false, true);
        container.close();
        return ContainerUnpacker(file).state();
    };
    QElapsedTimer time;
    time.start();
    EXPECT_EQ(stateWith(names), ContainerUnpacker::Ready);
    EXPECT_EQ(stateWith(names + QByteArray(100'000'000, '|')), ContainerUnpacker::Refused);
    // The limit covers writing and opening the two containers above; the project sizes below are
    // not timed.
    EXPECT_LT(time.elapsed(), 4000);
    EXPECT_EQ(stateWith("x.lft", QByteArray(9'000'000, ' ')), ContainerUnpacker::Ready);
    EXPECT_EQ(stateWith("x.lft", QByteArray(30'000'000, ' ')), ContainerUnpacker::Unreadable);
}
