#pragma once

#include <QStringList>

class QWidget;

/// Asks a question about files that a stranger may have named; true for "Ja", while Return and
/// Escape mean "Nein". The files stand below the question, in a list that scrolls. Nothing in a
/// name, be it markup, its length or a change of the writing direction, alters what there is to
/// read.
bool askAboutFiles(QWidget *parent, const QString &question, const QStringList &files);
