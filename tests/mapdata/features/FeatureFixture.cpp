/*
 * Prepares one working folder for the whole test process, with street and symbol designs, an icon
 * and a small place database. A global googletest environment changes into the folder and fills it
 * before the first test runs, so code that opens these files by relative path finds them.
 */
#include "FeatureFixture.h"

#include "mapdata/DatabaseWriter.h"

#include <QDir>
#include <QFile>
#include <QImage>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

/// Street class n is drawn n * 20 of 255 red.
QByteArray makeDesigns()
{
    QByteArray text = "# a comment\r\n\r\n";
    for (int streetClass = 1; streetClass <= 9; ++streetClass) {
        // Class 3 gets 60 / 255, about 0.235, as its red value.
        text += "STREET\r\n" + QByteArray::number(streetClass) + "\r\nBACKCOLOR\r\n"
                + QByteArray::number(streetClass * 20 / 255.)
                + " 0 0\r\nWIDTH\r\n1 5\r\nEND\r\n\r\n";
    }
    // Differs from the saved Features/tank.png in separator and letter case, so loading the icon
    // has to bridge both.
    text += "POI\r\n" + QByteArray::number(designedPoiType)
            + "\r\nICONFILE\r\nfeatures\\Tank.png\r\nEND\r\n\r\n";
    return text;
}

/// The layer's own files are found in the working folder, once for the whole process.
class WorkingFolder : public testing::Environment
{
    void SetUp() override
    {
        ASSERT_TRUE(m_folder.isValid() && QDir::setCurrent(m_folder.path()));
        ASSERT_TRUE(QDir().mkdir("Features"));
        QFile designs("Features/designs.cfg");
        ASSERT_TRUE(designs.open(QIODevice::WriteOnly));
        designs.write(makeDesigns());

        QImage icon(64, 64, QImage::Format_RGBA8888);
        icon.fill(QColor(0, 0, 255));
        ASSERT_TRUE(icon.save("Features/tank.png"));

        DatabaseWriter places("orteRNAV.dbc", placeTables());
        places.insert("GvNames", {1, "Ring"});
        places.insert("GvStreetInfo", {mainStreetNameId, 1, 0, 0, 0, 0, 0, 0, 0.0, 0.0});
        places.insert("GvCityNames", {cityNameId, "Neustadt", 1});
        ASSERT_TRUE(places.finish());
    }

    // Leaves the folder before m_folder deletes it.
    void TearDown() override { QDir::setCurrent("/"); }

    QTemporaryDir m_folder;
};

// Runs before main, which registers the environment in time; googletest owns and deletes the
// object.
const auto *const workingFolder = testing::AddGlobalTestEnvironment(new WorkingFolder);

} // namespace
