#pragma once

class QXmlStreamReader;

/// How every reader of XML begins: it leaves \a reader at the root element. False, with an error in
/// the reader, without one and for a document that declares entities: a few hundred bytes of them
/// expand to more than any computer holds.
bool skipXmlProlog(QXmlStreamReader &reader);
