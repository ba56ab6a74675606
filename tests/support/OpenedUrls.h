#pragma once

#include <QDesktopServices>
#include <QTextBrowser>

/// While it exists, links and documents are noted instead of opened.
class OpenedUrls
{
public:
    OpenedUrls()
    {
        QObject::connect(&m_handler, &QTextBrowser::anchorClicked,
                         [this](const QUrl &url) { urls << url; });
        for (const char *scheme : schemes)
            QDesktopServices::setUrlHandler(scheme, &m_handler, "anchorClicked");
    }
    ~OpenedUrls()
    {
        for (const char *scheme : schemes)
            QDesktopServices::unsetUrlHandler(scheme);
    }

    QList<QUrl> urls;

private:
    static constexpr const char *schemes[] = {"http", "https", "mailto", "file"};
    QTextBrowser m_handler; ///< any object with a method that takes a URL
};
