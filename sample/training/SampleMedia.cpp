/*
 * Paints one pin for each entry of riderColors and composes two HTML protocol templates, then
 * saves them all in the media folder. The templates grow from the inside out: small helpers turn
 * lists of cells into table rows, table and section wrap the rows, and page adds styles, title and
 * footer and encodes the whole. Names in braces are placeholders that stay in the written files as
 * they are.
 */
#include "sample/training/SampleMedia.h"

#include "platform/WriteFile.h"

#include <QDir>
#include <QPainter>
#include <QPainterPath>

namespace {

// --- The riders

/// A numbered pin that stands on the middle of its lower edge.
QImage drawRiderPin(int rider)
{
    QImage pin(25, 29, QImage::Format_ARGB32_Premultiplied);
    // A new QImage has undefined pixels, so it must be cleared before anything is painted around
    // the pin.
    pin.fill(Qt::transparent);
    const QRectF head(2, 1, 21, 21);
    // The path starts at the tip. arcTo first draws a line to the circle at -48 degrees, lower
    // right, then runs 276 degrees counterclockwise to 228 degrees, lower left. Both ends lie 42
    // degrees from the lowest point, so the pin is symmetric, and closing the path draws the
    // second edge back to the tip.
    QPainterPath outline({12.5, 28.5});
    outline.arcTo(head, -48, 276);
    outline.closeSubpath();

    QPainter painter(&pin);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::white, 1.2));
    // The colours carry no alpha byte; QColor ignores alpha in a QRgb and makes them opaque.
    painter.setBrush(QColor(riderColors[rider]));
    painter.drawPath(outline);
    QFont font("Arial", -1, QFont::Bold);
    // A size in pixels keeps the number fitting the 21-pixel head whatever the screen resolution.
    font.setPixelSize(13);
    painter.setFont(font);
    // Drawn with the white pen of the outline. Riders count from 0, the pins from 1.
    painter.drawText(head, Qt::AlignCenter, QString::number(rider + 1));
    return pin;
}

// --- The protocols

QString row(const QStringList &cells)
{
    // Cells aren't escaped, so they can hold markup; pwcTemplate puts whole sections into them.
    return "<tr><td>" + cells.join("</td><td>") + "</td></tr>\n";
}

/// The first cell is a label, the others are numbers.
QString figures(const QStringList &cells, const QString &style = "figure")
{
    // The separator closes one cell and opens the next aligned to the right, so the first cell
    // alone keeps the default alignment.
    const QString next = "</td><td class='" + style + "' align='right'>";
    return "<tr><td class='" + style + "'>" + cells.join(next) + "</td></tr>\n";
}

/// Labels and values by turns.
QString facts(const QStringList &cells)
{
    QString text = "<tr>";
    // The list must have an even length, as each step reads a label and the value after it. Two
    // pairs fill 13 + 37 + 13 + 37 = 100 percent; a single pair lets its value span three columns
    // to line up with the four-column rows.
    for (int i = 0; i < cells.size(); i += 2)
        text += "<td width='13%' class='label'>" + cells[i] + "</td><td "
                + (cells.size() == 2 ? "colspan='3'>" : "width='37%'>") + cells[i + 1] + "</td>";
    return text + "</tr>\n";
}

QString table(const QString &rows)
{
    return "<table width='100%' cellspacing='0' cellpadding='4' style='border-collapse: "
           "collapse'>\n"
           + rows + "</table>\n";
}

QString section(const QString &heading, const QString &rows)
{
    return "<h2>" + heading + "</h2>\n" + table(rows);
}

/// Templates are Latin-1.
QByteArray page(const QString &title, const QString &body)
{
    // The outer table serves as a page margin through its padding; its cell stays open here and is
    // closed by the foot.
    const QString head = R"(<html><head><style>
td, p, h1, h2 { font-family: Arial; color: #1d2935 }
h1 { color: #2f4358 }
h2 { color: #2f4358; font-size: large; margin-top: 18px; margin-bottom: 4px }
.label { color: #5d6f82 }
.head { background-color: #cfe2f4; font-weight: bold }
.figure { border-bottom: 1px solid #cfe2f4 }
</style></head><body>
<table width='100%' cellspacing='0' cellpadding='44'><tr><td>
)";
    const QString foot = "<p class='label' align='right'><br><small>VELMONT TrailMotion "
                         "{tm_version}</small></p>\n</td></tr></table></body></html>\n";
    // toLatin1 can't keep characters beyond Latin-1, so titles and texts must stay within that
    // set.
    return (head + "<h1>" + title + "</h1><hr>\n" + body + foot).toLatin1();
}

// Returns bare rows, not a table, so that both templates can append their own facts to the same
// table.
QString personFacts()
{
    return facts({"Name", "<b>{firstname} {name}</b>", "Datum", "{date}, {time} Uhr"})
           + facts({"Anschrift", "{street}<br>{city}", "Gerät", "{device}"});
}

QByteArray trainingTemplate()
{
    // Puts markers around rows: "Gear" gives {useGearbegin} and {useGearend}. The fitness note
    // below has its markers written out, since they have a capital Begin and End and enclose a
    // whole section.
    const auto optional = [](const QString &name, const QString &rows) {
        return "{use" + name + "begin}" + rows + "{use" + name + "end}\n";
    };
    return page(
        "Trainingsprotokoll",
        table(personFacts() + facts({"Kurs", "<b>{course}</b><br>{comment1} {comment2}"}))
            + section("Gesamt",
                      figures({"Trainingszeit", "Strecke", "Energieverbrauch"}, "head")
                          + figures({"{trainingtime}", "{trainingdistance} {distanceUnit}",
                                     "{energyUse} {energyUnit}"}))
            + section("Messwerte",
                      figures({"Größe", "Durchschnitt", "Maximum"}, "head")
                          + optional("Power", figures({"Leistung (W)", "{avgPower}", "{maxPower}"}))
                          + figures({"Puls (1/min)", "{avgPulse}", "{maxPulse}"})
                          + optional("RPM", figures({"Drehzahl (1/min)", "{avgRPM}", "{maxRPM}"}))
                          + figures({"Geschwindigkeit ({speedUnit})", "{avgSpeed}", "{maxSpeed}"})
                          + optional("Pitch", figures({"Steigung (%)", "{avgPitch}", "{maxPitch}"}))
                          + optional("Gear", figures({"Gang", "{avgGear}", "{maxGear}"})))
            + "{useFitnessNoteBegin}"
            + section("Erholung nach einer Minute",
                      figures({"Fitnessnote", "Startpuls", "Endpuls", "Differenz"}, "head")
                          + figures({"<b>{fitnessNote}</b>", "{fitnessStart}", "{fitnessEnd}",
                                     "{fitnessDiff}"}))
            + "{useFitnessNoteEnd}");
}

QByteArray pwcTemplate()
{
    QString stages = figures({"Ende der Stufe", "Minute", "Puls (1/min)"}, "head");
    // Slot 0 is the rest before the test, and slot 16 is 400 W. Each slot number also goes into
    // the placeholders, so slot 4 reads "100 W", {min4} and {pulse4}.
    for (int slot = 0; slot <= 16; ++slot)
        stages += figures({slot == 0 ? "Ruhe" : QString::number(25 * slot) + " W",
                           QString("{min%1}").arg(slot), QString("{pulse%1}").arg(slot)});
    QString rating = figures({"Sollleistung erreicht zu", "Note"}, "head");
    int band = 0;
    // The band is raised before use, so "++" belongs to {percent1} and "--" to {percent5}.
    for (const char *mark : {"++", "+", "normal", "-", "--"})
        rating += figures({QString("{percent%1}").arg(++band), mark});

    return page(
        "Testprotokoll {resultMode}",
        table(personFacts() + facts({"Alter", "{age} Jahre, {gender}", "Gewicht", "{weight} kg"})
              + facts({"Programm", "{program}", "Drehzahl", "im Mittel {avgRPM} 1/min"})
              + facts({"Belastung", "ab {startWatt} W, alle {stepWidth} min {stepHeight} W mehr",
                       "Gedruckt", "{printdate}"}))
            + "<br>"
            + table(row(
                {section("Verlauf", stages), "&nbsp;", section("Ergebnis: {result}", rating)})));
}

} // namespace

bool writeSampleMedia(const QString &installDir)
{
    const QString folder = installDir + "Media/";
    if (!QDir().mkpath(folder))
        return false;
    for (int rider = 0; rider < int(std::size(riderColors)); ++rider) {
        // The suffix makes QImage save a PNG. Rider 0 becomes "position1.png", in step with the
        // number on the pin.
        if (!drawRiderPin(rider).save(folder + QString("position%1.png").arg(rider + 1)))
            return false;
    }
    return writeFile(folder + "TrainingTemplate1031.templ", trainingTemplate())
           && writeFile(folder + "PWCTemplate1031.templ", pwcTemplate());
}
