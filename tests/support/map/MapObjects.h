#pragma once

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/objects/WinObject.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/UndoStack.h"
#include "tests/support/Input.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

/// The map objects of a main window that is there, and what a user does with them. Places are
/// pixels of the 2D view. A fixture derives from it after MainWindow.
struct MapObjects
{
    static P2D gridAt(QPoint pixel)
    {
        P2D grid;
        g_view2D->screenToMap(pixel.x(), pixel.y(), grid.x, grid.y);
        return grid;
    }

    /// Both as a file brings them: without an undo step.
    POI *addPoint(const QString &name, QPoint place = {100, 100}, int kind2D = POI::Marker2D,
                  int kind3D = POI::None3D)
    {
        auto *point = new POI(kind2D, kind3D);
        point->setGridPosition(gridAt(place));
        add(point, name);
        return point;
    }
    Path *addLine(const QString &name, const std::vector<QPoint> &places, int kind = Path::Line)
    {
        auto *line = new Path(kind);
        for (const QPoint &place : places) {
            PathPoint point;
            point.setPosition(gridAt(place));
            line->appendPoint(point);
        }
        add(line, name);
        return line;
    }
    void add(GvGeoObject *object, const QString &name)
    {
        registry.addObject(object, name);
        registry.sendSigObjectListChanged();
    }

    /// The names in the list from the top down, the selected ones with a star: "c *b a".
    std::string rows() const
    {
        QStringList names;
        for (int i = 0; i < list.countItems(); ++i) {
            const QTreeWidgetItem &row = *list.topLevelItem(i);
            names += (row.isSelected() ? "*" : "") + row.text(ObjectListViewItem::NameColumn);
        }
        return names.join(' ').toStdString();
    }
    void clickRow(int row, Qt::KeyboardModifiers modifiers = {},
                  int column = ObjectListViewItem::NameColumn)
    {
        const QModelIndex cell = list.model()->index(row, column);
        list.scrollTo(cell);
        Input::click(list.viewport(), list.visualRect(cell).center(), modifiers);
    }

    /// Null for the empty page.
    ObjectPage *page() const
    {
        return manager.widgetStack->currentWidget()->findChild<ObjectPage *>();
    }
    /// A control of the page that is shown.
    template <class Control = QAbstractButton>
    Control &control(const char *name) const
    {
        auto *found = page() ? page()->findChild<Control *>(name) : nullptr;
        if (!found)
            qFatal("The page that is shown has no %s.", name);
        return *found;
    }

    GeoObjectManager &registry = *GeoObjectManager::instance();
    QUndoStack &history = *UndoStack::instance();
    WinObject &manager = *g_mainWindow->getWinObject();
    ObjectListView &list = *manager.objectListView;
};
