#pragma once

#include <QCoreApplication>

class QLabel;
class QStatusBar;

/// What the status bar of a map window tells: a text, and in some editions whether map data are
/// still loading or missing.
class MapStatusBar
{
    Q_DECLARE_TR_FUNCTIONS(MapStatusBar)

public:
    explicit MapStatusBar(QStatusBar *bar) : m_bar(bar) {}

    /// What does not fit is left out in the middle: read-outs end with their result.
    void showText(const QString &text);
    void showDataState(bool isLoading, bool isMissing);

private:
    QLabel *addLabel(const char *name, int minimumWidth);

    QStatusBar *m_bar;
    QLabel *m_loading = nullptr, *m_missing = nullptr;
};
