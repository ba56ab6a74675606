#pragma once

#include <QString>
#include <QStringList>

/// Puts the values in the places of "%s" and "%i", in order. Safe for texts that come from a
/// translation: places without a value stay, values without a place are left out.
QString fillText(const QString &text, const QStringList &values);
