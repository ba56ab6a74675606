#pragma once

#include <QString>
#include <optional>

struct StoredTraining;

/// The protocol of a training as an HTML page: the installation's template for a PWC test or for
/// any other training, filled in. In the host's language, else in German, else nothing.
std::optional<QString> makeProtocol(const StoredTraining &stored);

/// Replaces the words in braces, such as "{name}", that a template of this training's kind knows.
QString fillProtocol(const QString &page, const StoredTraining &stored);
