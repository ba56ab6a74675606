/*
 * Works out where an installation gets its updates and where it puts them, checks a file against
 * its signature and starts an installer. ofInstallation() gathers addresses, folders and key;
 * urlOf() and isSigned() build on these. startInstaller() checks no signature itself, so that step
 * belongs before it.
 */
#include "HalcyonGui/main/update/UpdateSource.h"

#include "core/VersionControl.h"
#include "platform/InstallValues.h"
#include "platform/KnownFolders.h"
#include "platform/OpenDocument.h"

#include <QDir>
#include <cryptopp/xed25519.h>
#include <fstream>

UpdateSource UpdateSource::ofInstallation()
{
    const VersionControl &installation = *VersionControl::instance();
    const QString key = findEdition(installation.getEdition()).registryKey + "\\Aerolux\\2.0";
    // The current directory has to be the program folder when this runs.
    const QString programFolder = QDir::currentPath() + '/';
    // Downloads go to the common data folder if the program folder is read-only; the local list is
    // looked for in the program folder either way.
    const QString writableFolder =
        QFileInfo(programFolder).isWritable() ? programFolder : commonDataFolder() + "aerolux/";

    UpdateSource source;
    source.list = "https://" + installation.getUpdateHost() + installation.getUpdateListPath();
    source.productName = installation.getUpdateProductName();
    // The key is stored as hex text, two digits to a byte. Without it isSigned() refuses every
    // file.
    source.publicKey =
        QByteArray::fromHex(InstallValues::installed().text(key, "UPDATEKEY").toLatin1());
    source.localList = programFolder + installation.getUpdateFile();
    source.downloadFolder = writableFolder + installation.getUpdateFolderName();
    return source;
}

QUrl UpdateSource::urlOf(const QString &pathOnServer) const
{
    // Scheme and host stay those of the list; only the path changes. "files/a.run" becomes
    // "/files/a.run", as a path after a host must begin with a slash.
    QUrl url = list;
    url.setPath(pathOnServer.startsWith('/') ? pathOnServer : '/' + pathOnServer,
                QUrl::TolerantMode);
    return url;
}

bool UpdateSource::isSigned(const QString &fileName, const QByteArray &signature) const
{
    using Verifier = CryptoPP::ed25519::Verifier;
    // The verifier reads fixed lengths from bare pointers, 32 bytes of key and 64 of signature, so
    // shorter arrays must not reach it.
    if (publicKey.size() != Verifier::PUBLIC_KEYLENGTH
        || signature.size() != Verifier::SIGNATURE_LENGTH)
        return false;
    const auto bytes = [](const QByteArray &array) {
        return reinterpret_cast<const CryptoPP::byte *>(array.constData());
    };
    std::ifstream file(QFile::encodeName(fileName).constData(), std::ios::binary);
    // A file that can't be opened counts as not signed.
    return file
           && Verifier(bytes(publicKey)).VerifyStream(file, bytes(signature), signature.size());
}

bool startInstaller(const QString &fileName)
{
    QFile file(fileName);
    // A file that can't be read gives an empty head and so goes to openDocument().
    const QByteArray head = file.open(QIODevice::ReadOnly) ? file.read(4) : QByteArray();
    // Scripts begin with "#!" and Linux programs with the ELF mark; these are started directly.
    if (!head.startsWith("#!") && head != "\177ELF")
        return openDocument(fileName);
    // A downloaded file usually lacks the right to be executed. If that can't be granted, nothing
    // is started.
    return file.setPermissions(file.permissions() | QFile::ExeOwner) && startProgram(fileName);
}
