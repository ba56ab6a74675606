/*
 * Sets up a small installation in a temporary folder and checks what VersionControl makes of it.
 * The helpers write the installation values, Version.txt, a mount table and the products' own
 * files. From these, load picks the edition, gathers the products and writes the volume lists to
 * DEM and TD below the working folder, where the tests read them back. Paths are relative, so the
 * fixture changes the current folder before anything else. Further tests cover data sets, product
 * names, languages and translated texts.
 */
#include "core/VersionControl.h"

#include "platform/InstallValues.h"
#include "tests/support/FullDisk.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>
#include <QTranslator>
#include <sys/stat.h>

/// A working folder with the program, map products and a place for data media.
struct VersionControlTest : testing::Test
{
    QTemporaryDir dir;
    QString before = QDir::currentPath();
    InstallValues values;
    VersionControl installation;

    void SetUp() override
    {
        QDir::setCurrent(dir.path());
        // The two variables lead to files in the temporary folder, so the values and mounts of the
        // real machine don't count.
        qputenv("AEROLUX_INSTALL_VALUES", dir.filePath("values").toUtf8());
        qputenv("AEROLUX_MOUNTS", dir.filePath("mounts").toUtf8());
        for (const char *folder : {"DEM", "TD", "SD", "disc"})
            QDir().mkpath(folder);
    }

    void TearDown() override
    {
        // Leaves the folder before dir deletes it; the variables are cleared so that later tests
        // don't meet paths that are gone.
        QDir::setCurrent(before);
        qunsetenv("AEROLUX_INSTALL_VALUES");
        qunsetenv("AEROLUX_MOUNTS");
    }

    static void write(const QString &name, const QByteArray &text)
    {
        QDir().mkpath(QFileInfo(name).path());
        QFile file(name);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }

    static QByteArray read(const QString &name)
    {
        QFile file(name);
        EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << name.toStdString();
        return file.readAll();
    }

    /// Product names are folders below the working folder; "Aerolux" is the folder itself.
    void install(int edition, const QStringList &products)
    {
        // Entries pile up in values during a test: install(1, {"Aerolux"}) followed by install(1,
        // {"Nord"}) leaves both products of edition 1.
        const QString key = findEdition(edition).registryKey;
        for (const QString &product : products)
            values.set(key + '\\' + product + "\\2.0", "INSTDIR",
                       product == "Aerolux" ? dir.path() : dir.filePath(product));
        ASSERT_TRUE(values.save("values"));
        write("Version.txt", findEdition(edition).word.toLatin1() + "\r\nmore\r\n");
    }

    void insertDisc(bool isInserted)
    {
        // The line follows Linux's mountinfo layout, with the mount point as fifth field and the
        // file system behind the dash. An empty file means that nothing is mounted.
        write("mounts", isInserted ? "9 1 11:0 / " + dir.filePath("disc").toUtf8()
                                         + " ro - iso9660 /dev/sr0 ro\n"
                                   : QByteArray());
    }
};

TEST_F(VersionControlTest, onlyTheNameOfAnEditionStartsIt)
{
    const struct
    {
        const char *name;
        QByteArray text;
        int edition;
    } cases[] = {
        {"the line of an edition", "Tarn Ranger\r\n", 7},
        {"further lines", "Calvera\r\nCalvera\r\n", 4},
        {"no CR", "Calvera\nCalvera\n", 4},
        {"no line end", "Calvera", 4},
        {"blanks, and a mark in front",
         "\xEF\xBB\xBF"
         "Calvera \r\n",
         4},
        {"another case", "calvera\r\n", 0},
        {"the name of no edition", "no valid version\r\n", 0},
        {"too long", QByteArray(400, 'x') + "\r\n", 0},
        {"empty", "", 0},
    };
    // Both editions are installed, so only the text of Version.txt can make a load fail.
    for (const int edition : {4, 7})
        install(edition, {"Aerolux", "Karte"});
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        write("Version.txt", c.text);
        EXPECT_EQ(installation.load(false), c.edition != 0);
        // One object serves all cases, so a failed load also has to reset the edition found before
        // to 0.
        EXPECT_EQ(installation.getEdition(), c.edition);
    }
}

TEST_F(VersionControlTest, anInstallationThatCannotBeUsedNamesWhatIsWrong)
{
    // The steps build on one another; mending one fault brings the next to light, so their order
    // matters.
    const auto expectFault = [&](const QString &fault) {
        EXPECT_FALSE(installation.load(false)) << fault.toStdString();
        EXPECT_TRUE(installation.getFault().contains(fault))
            << installation.getFault().toStdString();
    };
    expectFault(dir.filePath("Version.txt") + " fehlt");
    write("Version.txt", "Calvra\n");
    expectFault(dir.filePath("Version.txt") + " nennt keine");

    install(4, {"Karte"});
    expectFault(findEdition(4).registryKey + "\\Aerolux\\2.0\\INSTDIR fehlt in "
                + dir.filePath("values"));
    install(4, {"Aerolux"});
    EXPECT_TRUE(installation.load(false));

    install(1, {"Aerolux"});
    write("TD/brd_tk25_virt.txt", "of the last start");
    // Without a map product the load fails, yet the list of the last start is emptied, so no stale
    // volumes remain.
    expectFault("kein Kartenprodukt");
    EXPECT_EQ(read("TD/brd_tk25_virt.txt"), "");

    install(1, {"Nord"});
    expectFault("Den Ordner " + dir.filePath("Nord"));
    // With two lists in place the message names the one still lacking; an empty file then
    // satisfies it.
    write("Nord/DEM/brd_virt.txt", "h.blob\n");
    write("Nord/TD/brd_tk25_virt.txt", "m.blob\n");
    expectFault(dir.filePath("Nord/TD/brd_tk25_3D_virt.txt"));
    write("Nord/TD/brd_tk25_3D_virt.txt", "");
    EXPECT_TRUE(installation.load(false));

    // Without the folder TD its lists can't be written, while the DEM list keeps its content.
    QDir("TD").removeRecursively();
    expectFault(dir.filePath("TD/brd_tk25_3D_virt.txt") + " kann nicht geschrieben werden");
    EXPECT_EQ(read("DEM/brd_virt.txt"), dir.path().toUtf8() + "/Nord/DEM/h.blob\n\n")
        << "the others stay as they were";
}

TEST_F(VersionControlTest, theVolumeListsNameEveryVolumeOfEveryProduct)
{
    install(1, {"Nord", "Aerolux", "Süd"});
    // Folder and file are found in spite of their case, but the written path has DEM. The blank
    // line between a.blob and b.blob is carried over, and a further one closes each product's
    // list.
    write("Nord/dem/BRD_virt.txt", "a.blob\r\n\r\nb.blob\r\n");
    write("Süd/DEM/brd_virt.txt", "c.blob");
    write("Süd/TD/brd_tk25_virt.txt", "");
    write("Süd/TD/brd_tk25_3D_virt.txt", "");
    ASSERT_TRUE(installation.load(false));

    const QByteArray root = dir.path().toUtf8();
    EXPECT_EQ(read("DEM/brd_virt.txt"), root + "/Nord/DEM/a.blob\n\n" + root
                                            + "/Nord/DEM/b.blob\n\n" + root
                                            + "/Süd/DEM/c.blob\n\n");
    EXPECT_EQ(installation.getProductCount(), 3);
    EXPECT_FALSE(installation.getProduct(0)->dataFound);
    EXPECT_TRUE(installation.getProduct(2)->dataFound);
    EXPECT_EQ(installation.getProduct(3), nullptr);

    // Nothing but Süd follows the bold part: Nord's volumes were listed, but Nord, which lacks the
    // TD lists, is not named.
    const QString products = installation.getInstalledProductsText(1031);
    EXPECT_TRUE(products.endsWith("</b><br/> Süd")) << products.toStdString();
}

TEST_F(VersionControlTest, aProductInTheProgramsFolderIsFoundAtEveryStart)
{
    install(1, {"Aerolux", "Karte", "Nord"});
    // Karte now lies in the program's own folder, so the list that load reads for it is also the
    // one it writes.
    values.set(findEdition(1).registryKey + "\\Karte\\2.0", "INSTDIR", dir.path());
    ASSERT_TRUE(values.save("values"));
    for (const VolumeList &list : findEdition(1).volumeLists)
        write("Nord/" + list.folder + '/' + list.fileName, "n.blob\n/media/far.blob\n");

    const QByteArray folder = dir.path().toUtf8() + "/DEM/";
    const QByteArray nord = dir.path().toUtf8() + "/Nord/DEM/n.blob\n";
    // In the damaged list the folder was put in front again and again, also before the entries of
    // Nord. From folder + folder + "a.blob" one folder must remain, and Nord's volumes must appear
    // once.
    const struct
    {
        const char *state;
        QByteArray list, volume;
    } cases[] = {
        {"as it was delivered", "a.blob\r\n", "a.blob"},
        {"damaged by earlier starts",
         folder + folder + "a.blob\n\n" + folder + nord + folder + "/media/far.blob\n\n\n" + nord
             + "\n",
         folder + "a.blob"},
    };
    for (const auto &[state, list, volume] : cases) {
        SCOPED_TRACE(state);
        write("DEM/brd_virt.txt", list);
        for (const char *name : {"TD/brd_tk25_virt.txt", "TD/brd_tk25_3D_virt.txt"})
            write(name, "");
        // Three starts in a row must give the same list, although each reads what the last one
        // wrote.
        for (int start = 0; start < 3; ++start) {
            ASSERT_TRUE(installation.load(false));
            EXPECT_EQ(read("DEM/brd_virt.txt"), volume + "\n\n" + nord + "/media/far.blob\n\n");
        }
    }
}

TEST_F(VersionControlTest, aDataMediumCountsAsLongAsItIsInserted)
{
    install(6, {"Aerolux"});
    // The first line names the folder, up to the first blank, with backslashes and regardless of
    // case; the second is the product's name as a whole.
    write("disc/rnav.gv", "\\DATA\\Maps more words\r\nLuftbilder Süd\r\n");
    for (const VolumeList &list : findEdition(6).volumeLists)
        write("disc/Data/Maps/" + list.folder + '/' + list.fileName, "tiles.blob\r\n");
    insertDisc(false);
    EXPECT_FALSE(installation.load(false));

    insertDisc(true);
    ASSERT_TRUE(installation.load(false));
    // The disc was already counted by load, so the rescan must not add it a second time.
    ASSERT_TRUE(installation.rescanDataMedia());
    ASSERT_EQ(installation.getProductCount(), 2);
    EXPECT_EQ(installation.getProduct(1)->keyName, "Luftbilder Süd");
    EXPECT_EQ(read("TD/brd_LB_virt.txt"),
              dir.path().toUtf8() + "/disc/DATA/Maps/TD/tiles.blob\n\n");

    insertDisc(false);
    EXPECT_TRUE(installation.rescanDataMedia());
    EXPECT_EQ(installation.getProductCount(), 1);
    EXPECT_EQ(read("TD/brd_LB_virt.txt"), "");

    insertDisc(true);
    write("disc/rnav.gv", "..\\outside\r\nX\r\n");
    EXPECT_TRUE(installation.rescanDataMedia());
    EXPECT_EQ(installation.getProductCount(), 1) << "a medium names no folder outside itself";
}

TEST_F(VersionControlTest, aPipeOnADataMediumKeepsNobodyWaiting)
{
    install(6, {"Aerolux"});
    write("disc/rnav.gv", "Maps\r\nKarte\r\n");
    for (const VolumeList &list : findEdition(6).volumeLists) {
        QDir().mkpath("disc/Maps/" + list.folder);
        const QString file = "disc/Maps/" + list.folder + '/' + list.fileName;
        // Opening a pipe for reading normally waits for a writer, and there is none here; a fault
        // would show as a test that hangs.
        ASSERT_EQ(mkfifo(QFile::encodeName(file), 0600), 0);
    }
    insertDisc(true);
    EXPECT_FALSE(installation.load(false));
    ASSERT_EQ(installation.getProductCount(), 2);
    EXPECT_FALSE(installation.getProduct(1)->dataFound);

    QFile::remove("disc/rnav.gv");
    // Now the description itself is a pipe, so the medium yields no product at all.
    ASSERT_EQ(mkfifo("disc/rnav.gv", 0600), 0);
    EXPECT_TRUE(installation.rescanDataMedia());
    EXPECT_EQ(installation.getProductCount(), 1);
}

TEST_F(VersionControlTest, aFullDiskNeitherEmptiesTheVolumeListsNorStopsTheStart)
{
    install(6, {"Aerolux", "Karte"});
    for (const VolumeList &list : findEdition(6).volumeLists)
        write("Karte/" + list.folder + '/' + list.fileName, "tiles.blob\n");
    ASSERT_TRUE(installation.load(false));
    const QByteArray before = read("TD/brd_LB_virt.txt");
    // The temporary FullDisk lasts to the end of the full expression and so covers only this load.
    // The lists have the wanted content already, so the start succeeds.
    EXPECT_TRUE((FullDisk(0), installation.load(false)));

    write("Karte/TD/brd_LB_virt.txt", "other.blob\n");
    // This time a list would change, so the load fails, and the old content has to survive.
    EXPECT_FALSE((FullDisk(0), installation.load(false)));
    EXPECT_EQ(read("TD/brd_LB_virt.txt"), before);
}

TEST_F(VersionControlTest, dataSetsComeFromTheDataDirectory)
{
    install(5, {"Aerolux", "Karte"});
    for (const VolumeList &list : findEdition(5).volumeLists)
        write("Karte/" + list.folder + '/' + list.fileName, "x.blob\n");
    write("language.xml", "<L><BASEDIR>data\\</BASEDIR></L>");
    // Nine 2D records are announced but just 0 and 2 exist. They are packed without the gap, so
    // DATA2D_2 gets index 1. The file is found below data because BASEDIR points there.
    write(
        "data/SD/DataConfig.xml",
        "<D><NUMBEROFELEMENTS2D>9</NUMBEROFELEMENTS2D><NUMBEROFELEMENTS3D>1</NUMBEROFELEMENTS3D>"
        "<DATA2D_0><NAME>Karte</NAME><MPP>2.5</MPP></DATA2D_0>"
        "<DATA2D_2><NAME>Luftbild</NAME><MPP>0.5</MPP><EMPP>1.5</EMPP><EXPORTLEVEL>3</EXPORTLEVEL>"
        "<COORD_LU_X>600000</COORD_LU_X><MAP_FILE>TD/a.mpf</MAP_FILE><MAX_DIST>9000</MAX_DIST>"
        "</DATA2D_2>"
        "<DATA3D_0><NAME>Relief</NAME><MPP>4</MPP><MINHEIGHT>20</MINHEIGHT></DATA3D_0></D>");
    ASSERT_TRUE(installation.load(false));
    ASSERT_EQ(installation.get2DDataSetCount(), 2)
        << "the records that are there, also behind a gap";
    EXPECT_EQ(installation.getMapFile(), "TD/BA2D.tif.mpf") << "until one is chosen";
    EXPECT_EQ(installation.getExportMetresPerPixel(), 2.44140625);

    installation.setSelected2DDataSet(0);
    // Without EMPP the export falls back to MPP, here 2.5; the other set has both, and there EMPP
    // with 1.5 wins over 0.5.
    EXPECT_EQ(installation.getExportMetresPerPixel(), 2.5);
    EXPECT_EQ(installation.getExportLevel(), -1);

    installation.get2DDataSet(1)->baseFolder = "/other/";
    installation.get2DDataSet(1)->copyright = "© Other";
    EXPECT_EQ(installation.getBaseFolder2D(), "data\\");
    installation.setSelected2DDataSet(1);
    EXPECT_EQ(installation.getBaseFolder2D(), "/other/");
    EXPECT_EQ(installation.getDataCopyright2D(), "© Other");
    EXPECT_EQ(installation.getExportMetresPerPixel(), 1.5);
    EXPECT_EQ(installation.getExportLevel(), 3);
    EXPECT_EQ(installation.getCoordLuX(), 600000);
    EXPECT_EQ(installation.getMaxDistance(), 9000);
    installation.setSelected3DDataSet(0);
    EXPECT_EQ(installation.get3DMetresPerPixel(), 4);
    EXPECT_EQ(installation.getMinHeight(), 20);
    EXPECT_EQ(installation.getDataCopyright3D(), installation.getDataCopyrightLine());

    installation.setSelected2DDataSet(2);
    EXPECT_EQ(installation.getDataCopyright2D(), installation.getDataCopyrightLine());
    EXPECT_EQ(installation.get2DDataSetName(), installation.getProductCaption());
    EXPECT_EQ(installation.getMapFile(), "TD/a.mpf");

    // With true an unchanged edition keeps its data and selection; with false the sets are read
    // anew and replace the old ones.
    ASSERT_TRUE(installation.load(true));
    EXPECT_EQ(installation.getSelected2DDataSet(), 2) << "the same edition is not read again";
    ASSERT_TRUE(installation.load(false));
    EXPECT_EQ(installation.get2DDataSetCount(), 2) << "not twice";
}

TEST_F(VersionControlTest, aProductIsNamedInTheLanguageOfTheSettings)
{
    install(8, {"Aerolux", "Nord", "Ost"});
    // The announced two translations end before TRANSLATION_2. Language 66569 is 65536 + 1033 and
    // answers to 1033, so the bits above the low 16 don't count.
    write("Nord/product.cfg",
          "<P><NAME>Norden</NAME><TRANSLATIONS>2</TRANSLATIONS>"
          "<TRANSLATION_0><LANGID>1031</LANGID><NAME>Der Norden</NAME></TRANSLATION_0>"
          "<TRANSLATION_1><LANGID>66569</LANGID><NAME>The North</NAME></TRANSLATION_1>"
          "<TRANSLATION_2><LANGID>1033</LANGID><NAME>Uncounted</NAME></TRANSLATION_2></P>");
    // Reading the XML removes one level of escaping and the product text adds one again, so the
    // bracket can't open a tag.
    write("Ost/product.cfg", "<P><NAME>Osten &amp;lt; &lt;img></NAME></P>");
    ASSERT_TRUE(installation.load(false));
    EXPECT_TRUE(installation.getInstalledProductsText(1031).endsWith(
        "</b><br/> Der Norden<br/> Osten &amp;lt; &lt;img&gt;"));
    EXPECT_TRUE(installation.getInstalledProductsText(1033).endsWith(
        "</b><br/> The North<br/> Osten &amp;lt; &lt;img&gt;"));
    // Nord has translations but none for 1036 and is left out; Ost has none at all and keeps its
    // NAME.
    EXPECT_TRUE(installation.getInstalledProductsText(1036).endsWith(
        "</b><br/> Osten &amp;lt; &lt;img&gt;"));
}

TEST_F(VersionControlTest, languagesFollowTheEdition)
{
    install(4, {"Aerolux", "Karte"});
    ASSERT_TRUE(installation.load(false));
    // Edition 4 has German alone, so asking for another language gives -1, a null pointer or a
    // null code.
    EXPECT_EQ(installation.findLanguage(1031), 0);
    EXPECT_EQ(installation.findLanguage(1033), -1);
    EXPECT_EQ(installation.getLanguage(1), nullptr);
    EXPECT_TRUE(installation.getLanguageCode(1033).isNull());

    install(8, {"Aerolux", "Karte"});
    // True doesn't hold back the reading here, because the edition has changed.
    ASSERT_TRUE(installation.load(true));
    EXPECT_EQ(installation.findLanguage(1036), 2);
    EXPECT_EQ(installation.getLanguageCode(1040), "it");
}

TEST_F(VersionControlTest, textsFollowTheTranslatorAlsoForDataSetsReadBefore)
{
    struct Capitals : QTranslator
    {
        bool isEmpty() const override { return false; }
        QString translate(const char *context, const char *text, const char *, int) const override
        {
            // A null string tells Qt that there is no translation, so other contexts keep their
            // text.
            return strcmp(context, "VersionControl") == 0 ? QString(text).toUpper() : QString();
        }
    } translator;
    install(8, {"Aerolux", "Karte"});
    write("SD/Dataconfig.xml", "<D><NUMBEROFELEMENTS2D>1</NUMBEROFELEMENTS2D>"
                               "<DATA2D_0><NAME>Karte</NAME></DATA2D_0></D>");
    ASSERT_TRUE(installation.load(false));
    QCoreApplication::installTranslator(&translator);
    // The texts were made during load, before the translator was there, so they have to be made
    // anew.
    installation.translateTexts();
    EXPECT_EQ(installation.getDataCopyright2D(), "KARTEN UND HÖHEN © ORBISCAPE");
    EXPECT_EQ(installation.getLanguage(2)->name, "FRANZÖSISCH");
    EXPECT_TRUE(installation.getAboutText().contains("VELMONT: TRAILMOTION"));
}

TEST_F(VersionControlTest, theRoutePlannersFolderIsFoundWhereItIsInstalled)
{
    QString folder = "before";
    // Works without a loaded installation; on failure the given folder stays untouched.
    EXPECT_FALSE(VersionControl::readRoutePlannerFolder(folder));
    EXPECT_EQ(folder, "before");
    install(6, {"Aerolux"});
    EXPECT_TRUE(VersionControl::readRoutePlannerFolder(folder));
    EXPECT_EQ(folder, dir.path());
}
