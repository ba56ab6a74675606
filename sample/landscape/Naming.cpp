/*
 * Gives names and numbers to a landscape whose shapes are finished. Names come from fixed lists
 * and are taken off the front, so none is handed out twice from one list; what is shuffled or
 * scattered uses fixed seeds and comes out the same each time. Later steps read earlier results:
 * the lake and the through roads need the names of settlements, and house numbers need the names
 * of streets. Names of the land are spread by distance, summits first, then woods and fields at
 * random places.
 */
#include "sample/landscape/Naming.h"

#include "base/Random.h"
#include "sample/landscape/LandCover.h"
#include "sample/landscape/PointsOfInterest.h"
#include "sample/landscape/TownPlan.h"

#include <algorithm>
#include <map>
#include <utility>

namespace {

// Lists are split at the bars. There must be at least as many village and hamlet names as such
// settlements, because nameSettlements() takes them without asking whether any are left.
const char villageNames[] =
    "Haselbach|Altenrode|Birkenhain|Finkenberg|Sommerau|Kaltenborn|Rabenstein|Grünthal|Tannheim|"
    "Mühlried|Eschenau|Dornfeld|Niederwies|Lindach|Ulmenroth|Kirchbrunn|Hohenlohr|Wiesenfurt|"
    "Steinfeld|Ahornberg";
const char hamletNames[] =
    "Sonnhof|Neumühle|Waldhaus|Ziegelhütte|Birkenhof|Talmühle|Schäferei|Rehwinkel|Oberhof|"
    "Lehmgruben|Untere Mühle|Fuchsbau|Lerchenhof|Grundmühle|Eichhof|Am Stein|Forsthaus Hart|"
    "Kuckuckshof|Brandhof|Hammermühle|Heidehof|Wolfsgrube|Einöd|Bergwirtshaus|Moosmühle";
const char brookNames[] = "Steinbach|Krebsbach|Wolfsbach|Schwarzbach|Goldbach|Aubach|Otterbach|"
                          "Rotbach|Weidenbach|Mühlbach|Sulzbach|Kaltbach|Forellenbach|Ilmbach";
const char summitNames[] =
    "Hoher Stein|Rehberg|Kahler Kopf|Hirschkopf|Galgenberg|Wartberg|"
    "Eichberg|Schlossberg|Kuhberg|Rabenkuppe|Sandberg|Großer Hart|Hohe Warte|"
    "Lerchenberg|Kesselberg|Dachsberg|Ochsenkopf|Kreuzberg|Silberkuppe|Spitzberg";
const char woodNames[] =
    "Stadtwald|Buchwald|Hintere Hart|Eichenloh|Fuchsholz|Tiergarten|Kohlwald|Finsterholz|"
    "Pfarrholz|Brandschlag|Tannenwinkel|Herrenwald|Vordere Hart|Birkenschlag|Dachsholz|Salzleite";
const char fieldNames[] =
    "Langes Feld|In der Au|Krummer Acker|Auf der Höhe|Steinäcker|Hinter den Gärten|Kreuzfeld|"
    "Breite Wiesen|Lehmäcker|Am Galgen|Hutweide|Saure Wiesen|Unterm Berg|Heufeld|Ochsenweide|"
    "Mittelfeld|Kleefeld|Schafweide|Bei der Linde|Rübenacker|Im Grund|Haferfeld|Bachwiesen|"
    "Sandäcker";

const char villageStreets[] =
    "Kirchgasse|Schulstraße|Gartenstraße|Mühlweg|Brunnengasse|Wiesenweg|Bergstraße|Am Anger|"
    "Lindenstraße|Feldstraße|Hintergasse|Ringstraße|Waldstraße|Schmiedgasse|Am Sportplatz|"
    "Friedhofsweg|Birkenweg|Obergasse|Untergasse|Im Winkel|Neue Straße|Am Bach|Backhausgasse|"
    "Steinweg|Rosenweg|Hohlweg|Am Hang|Siedlungsstraße|Talstraße|Quellenweg|Ziegeleiweg|"
    "Sonnenhang|Lerchenweg|Auf der Höhe|Kastanienweg|Fliederweg";
const char townStreets[] =
    "Marktstraße|Rathausgasse|Burggasse|Gerbergasse|Fischergasse|Klosterstraße|Brückenstraße|"
    "Postgasse|Brauhausgasse|Töpfergasse|Turmstraße|Torgasse|Badergasse|Webergasse|Salzgasse|"
    "Parkstraße|Uferstraße|Wehrgasse|Stadtgraben|Bleichstraße";
const char workStreets[] = "Industriestraße|Gewerbering|Güterstraße|Werkstraße|Am Güterbahnhof|"
                           "Lagerstraße|Handwerkerring|Gießereistraße|Schlosserweg|Speicherstraße";
const char plants[] =
    "Ahorn|Akazien|Anemonen|Buchen|Dahlien|Eichen|Erlen|Eschen|Farn|Fichten|Ginster|Hasel|"
    "Holunder|Iris|Jasmin|Kiefern|Kirschen|Lärchen|Lavendel|Lilien|Malven|Mohn|Nelken|Nussbaum|"
    "Pappel|Primel|Schlehen|Tannen|Tulpen|Ulmen|Veilchen|Wacholder|Weiden|Weißdorn";
const char birds[] = "Amsel|Bussard|Drossel|Elster|Falken|Finken|Habicht|Kiebitz|Kranich|Meisen|"
                     "Milan|Pirol|Reiher|Schwalben|Spatzen|Specht|Storchen|Zeisig";

// Fisher-Yates: each place from the back is swapped with a random one at or before it. Lists of
// one or no entry stay as they are and draw no number.
template <class T>
void shuffle(QList<T> &list, Random &random)
{
    for (int i = list.size() - 1; i > 0; --i)
        list.swapItemsAt(i, random.next() % (i + 1));
}

double length(const Polyline &line)
{
    double sum = 0;
    for (std::size_t i = 1; i < line.size(); ++i)
        sum += distance(line[i - 1], line[i]);
    return sum;
}

void nameSettlements(std::vector<Settlement> &settlements)
{
    QStringList villages = words(villageNames), hamlets = words(hamletNames);
    int postcode = 36901;
    // Hamlets have to come after the town and the villages, since they copy a postcode that must
    // have been given already.
    for (Settlement &settlement : settlements) {
        if (settlement.kind == Settlement::Town)
            settlement.name = "Erlenbrück";
        else
            settlement.name =
                (settlement.kind == Settlement::Village ? villages : hamlets).takeFirst();
        // exchange() returns the old value and moves on by 2: 36901, 36903, 36905.
        if (settlement.kind != Settlement::Hamlet)
            settlement.postcode = std::exchange(postcode, postcode + 2);
        else
            settlement.postcode = nearestPlace(settlements, settlement.centre).postcode;
    }
}

void nameWaters(Landscape &landscape)
{
    QStringList brooks = words(brookNames);
    for (Watercourse &water : landscape.watercourses) {
        // The river is known by its place at the front of the list. Other waters get a name only
        // if longer than 2500 m and while names last; the rest stay nameless.
        if (&water == &landscape.watercourses.front())
            water.name = "Erle";
        else if (!brooks.isEmpty() && length(water.line) > 2500)
            water.name = brooks.takeFirst();
    }
    // The settlements must have their names by now: a lake nearest to Tannheim becomes "Tannheimer
    // See".
    landscape.lake.name =
        nearestPlace(landscape.settlements, landscape.lake.centre).name + "er See";
}

void numberRoads(std::vector<Road> &roads)
{
    int district = 11;
    for (Road &road : roads) {
        // All federal roads share one number, as do all state roads; district roads count up from
        // K 11. Short pieces and those that belong to a settlement get none and use up no number.
        if (road.kind == Road::Federal)
            road.number = "B 318";
        else if (road.kind == Road::State)
            road.number = "L 2071";
        else if (road.kind == Road::District && road.settlement < 0 && length(road.line) > 600)
            road.number = QString("K %1").arg(district++);
    }
}

// Names the streets of one settlement. The constructor fills the stocks of names, run() uses them
// up, so an object serves for a single run.
class StreetNaming
{
public:
    // The seed depends on the settlement, so each has its own order of names, the same at every
    // start. place() is usable in the body because m_landscape and m_settlement are set by then.
    StreetNaming(Landscape &landscape, int settlement)
        : m_landscape(landscape), m_settlement(settlement), m_random(std::uint32_t(settlement) + 3)
    {
        m_free = words(villageStreets);
        if (place().kind == Settlement::Town) {
            m_central = words(townStreets);
            m_work = words(workStreets);
        }
        // Common village names are shuffled among themselves and stay in front. Behind them come
        // 52 plants and birds with each of four endings, 208 names more, which are reached only
        // when the common ones are used up.
        shuffle(m_free, m_random);
        for (const char *ending : {"weg", "straße", "gasse", "ring"}) {
            QStringList names = words(plants) + words(birds);
            shuffle(names, m_random);
            for (const QString &name : names)
                m_free << name + ending;
        }
    }

    void run()
    {
        // A hamlet has no street names of its own; its addresses carry the name of the hamlet.
        if (place().kind == Settlement::Hamlet) {
            forStreets([&](Road &street) { street.name = place().name; });
            return;
        }
        // Through roads go first, so that the second round finds their names set and spends stock
        // only on the rest.
        nameThoroughfares();
        forStreets([&](Road &street) {
            if (street.name.isEmpty())
                street.name = nextName(street);
        });
    }

private:
    const Settlement &place() const { return m_landscape.settlements[std::size_t(m_settlement)]; }

    template <class Use>
    void forStreets(Use use)
    {
        for (Road &road : m_landscape.roads) {
            // Relies on the order in Road::Kind: Federal, State, District and Street pass, Track
            // and Path do not.
            if (road.settlement == m_settlement && road.kind <= Road::Street)
                use(road);
        }
    }

    /// The road through the centre is the main street; the others are named after where they lead.
    void nameThoroughfares()
    {
        forStreets([&](Road &street) {
            if (street.kind == Road::Street)
                return;
            const double start = distance(street.line.front(), place().centre);
            const double end = distance(street.line.back(), place().centre);
            // The end farther from the centre is taken as the way out of the place.
            const P2D &exit = start > end ? street.line.front() : street.line.back();
            // Roads that come within 150 m of the centre share "Hauptstraße", except state roads,
            // which are named after their destination in any case. Parts with equal names are
            // numbered as one street later.
            street.name = std::min(start, end) < 150 && street.kind != Road::State
                              ? "Hauptstraße"
                              : neighbourTowards(exit) + "er Straße";
        });
    }

    QString neighbourTowards(const P2D &exit) const
    {
        const V2D direction = (exit - place().centre).getNormalized();
        QString name;
        double best = -1e9;
        for (const Settlement &other : m_landscape.settlements) {
            const V2D way = other.centre - place().centre;
            if (&other == &place() || other.kind == Settlement::Hamlet)
                continue;
            // Direction weighs more than distance: a place straight ahead at 10 km gets 3 - 2 = 1,
            // one 60 degrees aside at 2 km gets 1.5 - 0.4 = 1.1 and wins.
            const double fit = 3 * dot(direction, way.getNormalized()) - way.length() / 5000;
            if (fit > best) {
                best = fit;
                name = other.name;
            }
        }
        // The caller appends "er", so a final e has to go: "Altenrode" leads to "Altenroder
        // Straße".
        return name.endsWith('e') ? name.chopped(1) : name;
    }

    QString nextName(const Road &street)
    {
        // The middle point stands for the whole street; of five points it is the third.
        const P2D &middle = street.line[street.line.size() / 2];
        QStringList *names = &m_free;
        // Villages have neither central nor work names and always draw from m_free. In the town, a
        // stock that has run out is passed over and the next test decides.
        if (!m_central.isEmpty() && edgeDistance(place(), middle) < 0.35)
            names = &m_central;
        else if (!m_work.isEmpty() && isAmongHalls(middle))
            names = &m_work;
        return names->isEmpty() ? m_free.takeFirst() : names->takeFirst();
    }

    bool isAmongHalls(const P2D &p) const
    {
        // Goes through all buildings, so they must stand before streets are named. nextName() asks
        // only while work names are left, which limits this to the town.
        return std::any_of(m_landscape.buildings.begin(), m_landscape.buildings.end(),
                           [&](const Building &building) {
                               return building.kind == Building::Hall
                                      && distance(building.centre, p) < 60;
                           });
    }

    Landscape &m_landscape;
    const int m_settlement;
    Random m_random;
    QStringList m_free, m_central, m_work;
};

/// Streets of several parts have each number once.
void numberHouses(Landscape &landscape)
{
    // One set of counters for even numbers and one for odd, each by settlement and street name.
    // Keyed by name instead of road, the count runs on from one part of a street to the next.
    std::map<std::pair<int, QString>, int> last[2];
    std::vector<int> houses(landscape.settlements.size());
    for (Building &building : landscape.buildings) {
        if (building.road < 0)
            continue;
        const Road &road = landscape.roads[std::size_t(building.road)];
        int &count = last[building.number % 2][{road.settlement, road.name}];
        // The old number only tells the side. On the odd side the counts 1, 2, 3 give 1, 3, 5, on
        // the even side 2, 4, 6.
        building.number = 2 * ++count - building.number % 2;
        // A building's road must belong to a settlement here, as -1 would be no valid index.
        ++houses[std::size_t(road.settlement)];
    }
    for (std::size_t i = 0; i < houses.size(); ++i) {
        Settlement &settlement = landscape.settlements[i];
        // 50 numbered buildings make 150 people in a village and 300 in the town. Buildings
        // without a road do not count.
        settlement.population = houses[i] * (settlement.kind == Settlement::Town ? 6 : 3);
    }
}

/// The highest places around, and woods and fields between the villages.
void nameLand(Landscape &landscape)
{
    const Relief &relief = landscape.relief();
    QStringList summits = words(summitNames), woods = words(woodNames), fields = words(fieldNames);
    const Field &ground = relief.ground();
    std::vector<LandName> &names = landscape.landNames;
    // Looks at all names given so far, whatever their kind, so woods and fields keep away from
    // summits too.
    const auto isNear = [&](const P2D &p, double apart) {
        return std::any_of(names.begin(), names.end(), [&](const LandName &name) {
            return distance(name.position, p) < apart;
        });
    };
    const auto isInside = [](const P2D &p) { return distanceToBorder(p) > 250; };

    std::vector<std::pair<float, int>> heights;
    for (int node = 0; node < ground.count(); ++node) {
        const int size = ground.size();
        // A summit is higher than its four direct neighbours; on a level top of equal nodes none
        // qualifies. isInside() is asked first, which spares the rim of a grid that reaches beyond
        // the data from looking up neighbours it does not have.
        if (isInside(ground.position(node)) && ground[node] > ground[node + 1]
            && ground[node] > ground[node - 1] && ground[node] > ground[node + size]
            && ground[node] > ground[node - size])
            heights.push_back({-ground[node], node});
    }
    // Heights were stored negated, so ascending order puts the highest first; equal heights go by
    // node number.
    std::sort(heights.begin(), heights.end());
    // Going down from the highest, a lower top within 1700 m of a named one is left out, and names
    // go to the most prominent places first.
    for (const auto &[height, node] : heights) {
        if (!summits.isEmpty() && !isNear(ground.position(node), 1700))
            names.push_back({LandName::Summit, summits.takeFirst(), ground.position(node)});
    }

    Random random(17);
    // The limit ends the search when no free place is left for the remaining names.
    for (int i = 0; i < 4000 && !(woods.isEmpty() && fields.isEmpty()); ++i) {
        const P2D p(random.next() * Landscape::size / Random::max,
                    random.next() * Landscape::size / Random::max);
        const auto isSettled = [&](const Settlement &settlement) {
            return distance(settlement.centre, p) < settlement.radius + 400;
        };
        // Rejected places use up a try but no name.
        if (!isInside(p) || isNear(p, 1100) || relief.lakeDepth().at(p) > -20
            || std::any_of(landscape.settlements.begin(), landscape.settlements.end(), isSettled))
            continue;
        QStringList &list = landscape.cover().woods().at(p) > 0 ? woods : fields;
        // If the list for this kind of land is used up, the place stays nameless while the other
        // list can still be served.
        if (!list.isEmpty())
            names.push_back(
                {&list == &woods ? LandName::Wood : LandName::Field, list.takeFirst(), p});
    }
}

} // namespace

// An empty text would give a list with one empty word, not an empty list.
QStringList words(const char *text)
{
    return QString(text).split('|');
}

// Hamlets count as 1e9 m away, so the result is the town or a village as long as there is one;
// with hamlets alone it is the first of them. The settlements must not be empty, since the
// iterator is dereferenced unchecked.
const Settlement &nearestPlace(const std::vector<Settlement> &settlements, const P2D &p)
{
    const auto away = [&](const Settlement &settlement) {
        return settlement.kind == Settlement::Hamlet ? 1e9 : distance(settlement.centre, p);
    };
    return *std::min_element(
        settlements.begin(), settlements.end(),
        [&](const Settlement &a, const Settlement &b) { return away(a) < away(b); });
}

// Buildings and land cover must exist before this call: halls steer the street names, and the
// woods decide between names for woods and for fields.
void nameLandscape(Landscape &landscape)
{
    nameSettlements(landscape.settlements);
    nameWaters(landscape);
    numberRoads(landscape.roads);
    for (std::size_t i = 0; i < landscape.settlements.size(); ++i)
        StreetNaming(landscape, int(i)).run();
    // Needs all streets named, as equal names are what joins the parts of a street.
    numberHouses(landscape);
    nameLand(landscape);
    addPointsOfInterest(landscape);
}
