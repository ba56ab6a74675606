#pragma once

#include <QObject>

/// While it lives, no window tells another program that its dragged files were moved: that program
/// might delete them. Every text field of the toolkit would, though it only takes the name. Files
/// are taken as a copy, and refused when that is not on offer.
class FileDropGuard : public QObject
{
public:
    explicit FileDropGuard(QObject *parent);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
};
