#pragma once

#include "HalcyonGui/pages/ObjectPage.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/undo/UndoStack.h"
#include "tests/support/map/MainWindow.h"

#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <gtest/gtest.h>

/// The main window with an empty project, and what a user does on an edit page.
struct Pages : MainWindow, testing::Test
{
    GeoObjectManager &registry = *GeoObjectManager::instance();
    QtUndoStack &undo = *UndoStack::instance(&window);

    ~Pages() override { registry.removeAll(); }

    /// A grid position, in metres from the middle of the map.
    P2D at(double east, double north = 0) const
    {
        const BBox2D box = installation.box(0);
        return {(box.min.x + box.max.x) / 2 + east, (box.min.y + box.max.y) / 2 + north};
    }
    void pick(const P2D &grid) { window.slotGetPickedPoint2D(grid); }

    template <class Control>
    static Control &control(const QWidget &page, const char *name)
    {
        if (auto *found = page.findChild<Control *>(name))
            return *found;
        throw std::runtime_error(std::string("no control ") + name);
    }
    static QPushButton &button(const QWidget &page, const char *name)
    {
        return control<QPushButton>(page, name);
    }
    static void enter(const QWidget &page, const char *field, const QString &text)
    {
        control<QLineEdit>(page, field).setText(text);
        QTest::keyClick(&control<QLineEdit>(page, field), Qt::Key_Return);
    }
};
