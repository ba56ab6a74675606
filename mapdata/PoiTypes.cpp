#include "mapdata/PoiTypes.h"

#include <QCoreApplication>
#include <algorithm>

namespace {

struct PoiType
{
    int code;
    const char *name;
};

constexpr PoiType namedTypes[] = {
    {2084, QT_TRANSLATE_NOOP("FeatureFactory", "Weinkellerei")},
    {3578, QT_TRANSLATE_NOOP("FeatureFactory", "Geldautomat")},
    {4013, QT_TRANSLATE_NOOP("FeatureFactory", "Bahnhof")},
    {4100, QT_TRANSLATE_NOOP("FeatureFactory", "Pendlerbahnhof")},
    {4170, QT_TRANSLATE_NOOP("FeatureFactory", "Busbahnhof")},
    {4444, QT_TRANSLATE_NOOP("FeatureFactory", "Platz")},
    {4482, QT_TRANSLATE_NOOP("FeatureFactory", "Fährterminal")},
    {4493, QT_TRANSLATE_NOOP("FeatureFactory", "Jachthafen")},
    {4580, QT_TRANSLATE_NOOP("FeatureFactory", "Sportflughafen")},
    {4581, QT_TRANSLATE_NOOP("FeatureFactory", "Flughafen")},
    {5000, QT_TRANSLATE_NOOP("FeatureFactory", "Gewerbebetrieb")},
    {5400, QT_TRANSLATE_NOOP("FeatureFactory", "Lebensmittel")},
    {5511, QT_TRANSLATE_NOOP("FeatureFactory", "Autohändler")},
    {5540, QT_TRANSLATE_NOOP("FeatureFactory", "Tankstelle")},
    {5571, QT_TRANSLATE_NOOP("FeatureFactory", "Motorradhändler")},
    {5800, QT_TRANSLATE_NOOP("FeatureFactory", "Gaststätte")},
    {5813, QT_TRANSLATE_NOOP("FeatureFactory", "Nachtleben")},
    {5999, QT_TRANSLATE_NOOP("FeatureFactory", "Denkmal")},
    {6000, QT_TRANSLATE_NOOP("FeatureFactory", "Bank")},
    {6512, QT_TRANSLATE_NOOP("FeatureFactory", "Einkaufen")},
    {7011, QT_TRANSLATE_NOOP("FeatureFactory", "Hotel")},
    {7012, QT_TRANSLATE_NOOP("FeatureFactory", "Skiort")},
    {7389, QT_TRANSLATE_NOOP("FeatureFactory", "Fremdenverkehrsamt")},
    {7510, QT_TRANSLATE_NOOP("FeatureFactory", "Autoverleih")},
    {7520, QT_TRANSLATE_NOOP("FeatureFactory", "Parkplatz")},
    {7521, QT_TRANSLATE_NOOP("FeatureFactory", "Parkhaus")},
    {7522, QT_TRANSLATE_NOOP("FeatureFactory", "Park And Ride")},
    {7538, QT_TRANSLATE_NOOP("FeatureFactory", "Werkstatt")},
    {7832, QT_TRANSLATE_NOOP("FeatureFactory", "Kino")},
    {7897, QT_TRANSLATE_NOOP("FeatureFactory", "Rastplatz")},
    {7929, QT_TRANSLATE_NOOP("FeatureFactory", "Theater")},
    {7933, QT_TRANSLATE_NOOP("FeatureFactory", "Bowling Center")},
    {7940, QT_TRANSLATE_NOOP("FeatureFactory", "Sportkomplex")},
    {7947, QT_TRANSLATE_NOOP("FeatureFactory", "Naherholungsgebiet")},
    {7985, QT_TRANSLATE_NOOP("FeatureFactory", "Spielcasino")},
    {7990, QT_TRANSLATE_NOOP("FeatureFactory", "Kongresszentrum")},
    {7992, QT_TRANSLATE_NOOP("FeatureFactory", "Golfplatz")},
    {7994, QT_TRANSLATE_NOOP("FeatureFactory", "Gemeindezentrum")},
    {7996, QT_TRANSLATE_NOOP("FeatureFactory", "Freizeitpark")},
    {7997, QT_TRANSLATE_NOOP("FeatureFactory", "Sportzentrum")},
    {7998, QT_TRANSLATE_NOOP("FeatureFactory", "Eislaufbahn")},
    {7999, QT_TRANSLATE_NOOP("FeatureFactory", "Touristenattraktion")},
    {8060, QT_TRANSLATE_NOOP("FeatureFactory", "Krankenhaus")},
    {8200, QT_TRANSLATE_NOOP("FeatureFactory", "Hochschule")},
    {8211, QT_TRANSLATE_NOOP("FeatureFactory", "Schule")},
    {8231, QT_TRANSLATE_NOOP("FeatureFactory", "Bibliothek")},
    {8410, QT_TRANSLATE_NOOP("FeatureFactory", "Museum")},
    {9121, QT_TRANSLATE_NOOP("FeatureFactory", "Rathaus")},
    {9221, QT_TRANSLATE_NOOP("FeatureFactory", "Polizei")},
    {9530, QT_TRANSLATE_NOOP("FeatureFactory", "Post")},
    {9565, QT_TRANSLATE_NOOP("FeatureFactory", "Apotheke")},
    {9583, QT_TRANSLATE_NOOP("FeatureFactory", "Klinik")},
    {9591, QT_TRANSLATE_NOOP("FeatureFactory", "Friedhof")},
    {9992, QT_TRANSLATE_NOOP("FeatureFactory", "Gotteshaus")},
    {9993, QT_TRANSLATE_NOOP("FeatureFactory", "Botschaft")},
    {9995, QT_TRANSLATE_NOOP("FeatureFactory", "Buchladen")},
    {9999, QT_TRANSLATE_NOOP("FeatureFactory", "Grenzübergang")},
};

} // namespace

QString getPoiTypeName(int type)
{
    const auto found =
        std::find_if(std::begin(namedTypes), std::end(namedTypes),
                     [&](const PoiType &candidate) { return candidate.code == type; });
    const char *name = found != std::end(namedTypes)
                           ? found->name
                           : QT_TRANSLATE_NOOP("FeatureFactory", "Nicht Definiert");
    return QCoreApplication::translate("FeatureFactory", name);
}

std::vector<int> poiTypes()
{
    std::vector<int> codes;
    for (const PoiType &type : namedTypes)
        codes.push_back(type.code);
    return codes;
}
