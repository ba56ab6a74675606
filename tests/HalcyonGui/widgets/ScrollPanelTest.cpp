/*
 * Checks that the wheel over a control scrolls the ScrollPanel and leaves the control's value and
 * the focus alone, unless a list under it can still scroll itself. The fixture puts content 2000
 * pixels high into a panel of 300, and controls are added after setWidget, so the panel has to
 * deal with late children. The tests send their wheel events through wheelOver and judge by the
 * distance scrolled.
 */
#include "HalcyonGui/widgets/ScrollPanel.h"

#include <QApplication>
#include <QComboBox>
#include <QDateEdit>
#include <QDoubleSpinBox>
#include <QLineEdit>
#include <QListWidget>
#include <QScrollBar>
#include <QTabWidget>
#include <QTest>
#include <QVBoxLayout>
#include <QWheelEvent>
#include <QWindow>
#include <gtest/gtest.h>

struct ScrollPanelTest : testing::Test
{
    ScrollPanel panel;
    QVBoxLayout *rows = new QVBoxLayout;

    void SetUp() override
    {
        auto *content = new QWidget;
        content->setLayout(rows);
        content->setMinimumHeight(2000);
        rows->addStretch();
        panel.setWidget(content);
        panel.resize(300, 300);
        panel.show();
    }
    template <class Control>
    Control *add(Control *control)
    {
        // Goes above the stretch, which takes up the spare height.
        rows->insertWidget(0, control);
        return control;
    }
    /// One notch down over its middle, as the window gets it; how far the panel has scrolled.
    int wheelOver(QWidget *control)
    {
        // The layout has to place a newly added control first, or the positions worked out below
        // would be wrong.
        QApplication::processEvents();
        panel.verticalScrollBar()->setValue(0);
        panel.ensureWidgetVisible(control, 0, 100);
        const int before = panel.verticalScrollBar()->value();
        const QPoint place = control->mapTo(control->window(), control->rect().center());
        QWheelEvent event(place, control->window()->mapToGlobal(place), {}, {0, -120}, Qt::NoButton,
                          {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&event); // the toolkit treats its own otherwise
        // Sent to the window handle and not to the control, so the toolkit finds the target
        // itself, as with a real wheel.
        qApp->notify(control->window()->windowHandle(), &event);
        return panel.verticalScrollBar()->value() - before;
    }
};

TEST_F(ScrollPanelTest, theWheelScrollsAndNeverChangesAControlThatCameLater)
{
    panel.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&panel));
    // Holds the focus in the first round, to show that the wheel doesn't take it away.
    QWidget *name = add(new QLineEdit);
    auto *number = add(new QDoubleSpinBox);
    auto *date = add(new QDateEdit(QDate(2020, 5, 5)));
    auto *slider = add(new QSlider(Qt::Horizontal));
    auto *choice = add(new QComboBox), *typed = add(new QComboBox);
    auto *tabs = add(new QTabWidget);
    typed->setEditable(true);
    for (QComboBox *box : {choice, typed})
        box->addItems({"a", "b", "c"}), box->setCurrentIndex(1);
    for (const char *caption : {"a", "b", "c"})
        tabs->addTab(new QWidget, caption);
    tabs->setCurrentIndex(1);
    number->setValue(50), slider->setValue(50);

    for (bool isFocused : {false, true}) {
        for (QWidget *control : std::initializer_list<QWidget *>{
                 number, date, slider, choice, typed, tabs->findChild<QTabBar *>()}) {
            SCOPED_TRACE(control->metaObject()->className());
            (isFocused ? control : name)->setFocus();
            EXPECT_GT(wheelOver(control), 0);
            EXPECT_EQ(name->hasFocus(), !isFocused);
        }
    }
    // The values started away from their limits, so a step in either direction would show.
    EXPECT_TRUE(number->value() == 50 && slider->value() == 50 && date->date().day() == 5);
    EXPECT_TRUE(choice->currentIndex() == 1 && typed->currentIndex() == 1);
    EXPECT_EQ(tabs->currentIndex(), 1);
}

TEST_F(ScrollPanelTest, aListInThePanelAndAnOpenChoiceScrollThemselves)
{
    auto *list = add(new QListWidget);
    auto *choice = add(new QComboBox);
    list->setFixedHeight(100);
    for (int i = 0; i < 300; ++i)
        list->addItem("x"), choice->addItem("x");
    EXPECT_EQ(wheelOver(list->viewport()), 0);
    EXPECT_GT(list->verticalScrollBar()->value(), 0);
    // At its end the list passes the wheel on to the panel.
    list->scrollToBottom();
    EXPECT_GT(wheelOver(list->viewport()), 0);

    panel.ensureWidgetVisible(choice);
    choice->showPopup();
    // The open list takes the wheel, and scrolling it must not choose another entry.
    EXPECT_EQ(wheelOver(choice->view()->viewport()), 0);
    EXPECT_GT(choice->view()->verticalScrollBar()->value(), 0);
    EXPECT_EQ(choice->currentIndex(), 0);
}
