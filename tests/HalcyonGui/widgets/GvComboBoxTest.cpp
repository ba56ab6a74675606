/*
 * Checks that showPopup asks the owner for entries before the list opens, while a click or F4 on
 * an empty box does nothing; once the box is filled, F4 asks again, which makes two entries.
 */
#include "HalcyonGui/widgets/GvComboBox.h"

#include "tests/support/Input.h"

#include <QAbstractItemView>
#include <gtest/gtest.h>

TEST(GvComboBoxTest, itsOwnerFillsTheListBeforeItOpensButMouseAndKeysLeaveAnEmptyBoxAlone)
{
    GvComboBox box;
    int asked = 0;
    QObject::connect(&box, &GvComboBox::sigPopup, [&] { box.addItem(QString::number(++asked)); });
    box.show();
    Input::click(&box, box.rect().center());
    Input::key(&box, Qt::Key_F4);
    EXPECT_EQ(asked, 0);

    box.showPopup();
    EXPECT_TRUE(box.view()->isVisible());
    box.hidePopup();
    Input::key(&box, Qt::Key_F4);
    EXPECT_EQ(box.count(), 2);
}
