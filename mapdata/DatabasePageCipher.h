#pragma once

#include <string>

class StreamCipher;
struct sqlite3;

/// SQLite files that are enciphered on disk. Every byte is combined with the keystream byte of its
/// own file position, so single pages are read and written without touching others; no plain copy
/// exists anywhere. Plain SQLite files open through the same call.
///
/// Before the first open a program calls dbPageCipherInit() and installs the hooks:
///     setDbPageCipherHooks(dbPageKeystreamSeek, dbPageTransform, dbPageTransform);

/// Prepares the key and memory for the pages. May be called again, from any thread.
void dbPageCipherInit();

/// Positions the keystream at a byte of the file.
void dbPageKeystreamSeek(StreamCipher &cipher, long long offset);
/// Combines the buffer in place with the keystream from there on: enciphers and deciphers.
void dbPageTransform(StreamCipher &cipher, void *buffer, int length);

using DbPageSeekHook = void (*)(StreamCipher &cipher, long long offset);
using DbPageTransformHook = void (*)(StreamCipher &cipher, void *buffer, int length);

/// What every enciphered file passes through, each with a cipher of its own. Without the hooks
/// files are read and written as they stand.
void setDbPageCipherHooks(DbPageSeekHook seek, DbPageTransformHook readTransform,
                          DbPageTransformHook writeTransform);

/// Opens a database like sqlite3_open. The requests also hold for files attached to it later.
/// \a readOnly: no file is created or changed; a database in memory can be written all the same.
/// \a encipherNew: a new file is enciphered. Existing ones tell by their first bytes.
int openDatabase(const std::string &path, sqlite3 **connection, bool readOnly, bool encipherNew);
/// The name of the SQLite file layer that does so, for who opens his database himself.
const char *dbPageCipherLayer(bool readOnly, bool encipherNew);
