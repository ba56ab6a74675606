#include "core/XmlProlog.h"

#include <QXmlStreamReader>
#include <limits>

bool skipXmlProlog(QXmlStreamReader &reader)
{
    // The document type can use its entities itself, before we get to see it. The predefined ones
    // do not count against the limit.
    reader.setEntityExpansionLimit(std::numeric_limits<int>::min());
    while (!reader.atEnd() && !reader.isStartElement()) {
        if (reader.readNext() == QXmlStreamReader::DTD && !reader.entityDeclarations().isEmpty())
            reader.raiseError("The document declares entities.");
    }
    return reader.isStartElement();
}
