#pragma once

#include <QUrl>

/// Where updates come from, whose signature they must bear, and where they go.
///
/// The maker signs the bytes of each update with Ed25519 and publishes the 64 bytes of the
/// signature beside it as "FILE.sig". His public key is the install value "UPDATEKEY" of the
/// program, as 64 hexadecimal digits.
struct UpdateSource
{
    QUrl list; ///< the files lie on the same server
    QString productName;
    QByteArray publicKey; ///< empty: none is configured
    QString localList;    ///< file that names the installed updates
    QString downloadFolder;

    static UpdateSource ofInstallation();

    QUrl urlOf(const QString &pathOnServer) const;
    bool isSigned(const QString &fileName, const QByteArray &signature) const;
};

/// Starts a download whose signature was checked: as a program, or else as a document (a package).
bool startInstaller(const QString &fileName);
