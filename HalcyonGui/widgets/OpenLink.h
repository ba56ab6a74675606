#pragma once

#include <QString>

class QWidget;

/// Opens the link of a map object in \a viewer, which is the path of a program or a command with
/// options; without one, in the program that the user has for it. Relative paths start in the
/// working folder. Links come from project files, so none is ever run or read as a command, and
/// the user is asked before a file is opened that may do more than show itself. He is told when
/// nothing opened it.
void openLink(QWidget *parent, const QString &link, const QString &viewer = {});
