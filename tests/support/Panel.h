#pragma once

#include "tests/support/Input.h"

#include <QAbstractButton>
#include <QLineEdit>
#include <QTreeWidget>

/// A window whose widgets a test reaches by their object names.
struct Panel
{
    QWidget &window;

    template <class Widget = QWidget>
    Widget &get(const char *name) const
    {
        auto *widget = window.findChild<Widget *>(name);
        if (!widget)
            qFatal("There is no widget %s of that class.", name);
        return *widget;
    }
    void click(const char *button) const { get<QAbstractButton>(button).click(); }
    /// Replaces the text of a field and presses Return.
    void enter(const char *field, const QString &text) const
    {
        get<QLineEdit>(field).setText(text);
        Input::key(&get(field), Qt::Key_Return);
    }
    /// The rows of a list, their columns joined by "|".
    QStringList rows(const char *name) const
    {
        const auto &list = get<QTreeWidget>(name);
        QStringList rows;
        for (int row = 0; row < list.topLevelItemCount(); ++row) {
            QStringList columns;
            for (int column = 0; column < list.columnCount(); ++column)
                columns << list.topLevelItem(row)->text(column);
            rows << columns.join('|');
        }
        return rows;
    }
};
