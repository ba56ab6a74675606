#include "platform/InstallValues.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

struct InstallValuesTest : testing::Test
{
    QTemporaryDir dir;
    QString systemFile = dir.filePath("system"), userFile = dir.filePath("user");

    void SetUp() override
    {
        qputenv("AEROLUX_INSTALL_VALUES", (systemFile + ":" + userFile).toUtf8());
    }
    void TearDown() override { qunsetenv("AEROLUX_INSTALL_VALUES"); }

    static void write(const QString &name, const QByteArray &text)
    {
        QFile file(name);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }
};

TEST_F(InstallValuesTest, theUsersValuesLieOverTheOnesOfTheSystem)
{
    write(systemFile, "SOFTWARE\\Maps\\Region B\\2.0\tINSTDIR\t/opt/b, \"x\"\\y\r\n"
                      "# no value\n\n"
                      "SOFTWARE\\Maps\\Region A\\2.0\tINSTDIR\t/opt/a\n"
                      "SOFTWARE\\Maps\\Region A\\2.0\t\tdefault\n");
    write(userFile, "software\\maps\\region a\\2.0\tINSTDIR\t/home/a\tb\n"
                    "SOFTWARE\\Maps\\Region C\\2.0\tINSTDIR\t/home/c\n"
                    "SOFTWARE\\Mapsheets\\Other\tINSTDIR\t/home/d\n");

    const InstallValues values = InstallValues::installed();
    EXPECT_EQ(values.subkeys("SOFTWARE\\Maps"), QStringList({"Region B", "Region A", "Region C"}));
    EXPECT_EQ(values.text("SOFTWARE\\Maps\\Region B\\2.0", "INSTDIR"), "/opt/b, \"x\"\\y");
    EXPECT_EQ(values.text("SOFTWARE\\Maps\\Region A\\2.0", "INSTDIR"), "/home/a\tb");
    EXPECT_EQ(values.text("SOFTWARE\\Maps\\Region A\\2.0", ""), "default");
    EXPECT_TRUE(values.text("SOFTWARE\\Maps\\Region A\\2.0", "instdir").isNull());
    EXPECT_TRUE(values.hasKey("Software\\Maps\\Region C"));
    EXPECT_FALSE(values.hasKey("SOFTWARE\\Map"));
}

TEST_F(InstallValuesTest, savedValuesAreReadBackAsTheyWere)
{
    InstallValues values;
    values.set("A\\B", "INSTDIR", "/daten/Höhe; 50% \"x\" ");
    values.set("A\\B", "INSTDIR", "/daten/Höhe; 51% \"x\" ");
    ASSERT_TRUE(values.save(userFile));
    EXPECT_EQ(InstallValues::installed().text("A\\B", "INSTDIR"), "/daten/Höhe; 51% \"x\" ");
    EXPECT_FALSE(values.save(dir.filePath("missing/file")));
}
