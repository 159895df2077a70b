/*
 * Writes picture names as titles, keeps the player's record of a picture in step with its drawing,
 * and compares a daily picture's day with a date. Create makes a record, fits it to the mesh and
 * stores it under the hash of the picture's name, the key by which Artwork::GetValue finds it.
 * Progress and Places run parallel, one entry for each piece, and History holds indices into them,
 * so FitTo replaces all three together.
 */
#include "game/pictures/Artwork.h"

#include <algorithm>
#include <cctype>

namespace Game {

using GameFramework::Core::StorageManager;

DESCRIBED(Artwork)
DESCRIBED(SerializedStateData)
DESCRIBED(UnlockDate)
DESCRIBED(StateData)
DESCRIBED(CalendarData)

void Artwork::AddValue(std::shared_ptr<IArtworkValue> value) {
    // Only the same object is refused; another value of the same type is added, and GetValue,
    // searching from the back, then prefers it.
    if (std::find(values.begin(), values.end(), value) == values.end()) values.push_back(std::move(value));
}

std::string Artwork::Title() const {
    std::string words;
    for (char letter : name) {
        // The first letter stays as it is, and every later capital starts a word, so "ABTest"
        // becomes "A b test". The cast matters because isupper is undefined for negative
        // characters.
        bool begins = std::isupper(static_cast<unsigned char>(letter)) && !words.empty();
        if (begins) words += ' ';
        words += begins ? static_cast<char>(std::tolower(letter)) : letter;
    }
    return words;
}

float SerializedStateData::PlacedShare() const {
    // A record without pieces gives 0 instead of dividing by zero; 3 placed of 12 give 0.25.
    return Progress.empty() ? 0 : static_cast<float>(CountPlaced(Progress)) / static_cast<float>(Progress.size());
}

// Progress keeps its length and Places stays, so the record still fits its mesh.
// lastCompletionDate stays too, and through it WasEverFinished can still say yes.
void SerializedStateData::BeginAgain() {
    std::fill(Progress.begin(), Progress.end(), 0.0f);
    History.clear();
    startedDate = {};
    startPolygonIndex = -1;
    isEdited = true;
    isCompleted = false;
}

// Every three vertices in a row are one piece, and its place is their mean: (0,0), (3,0) and (0,3)
// give (1,1). One or two left over at the end are ignored.
static std::vector<Engine::Vector2> PlacesOf(const Engine::Mesh& mesh) {
    std::vector<Engine::Vector2> places;
    const auto& corners = mesh.Vertices();
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3)
        places.push_back(Engine::Vector2(corners[i] + corners[i + 1] + corners[i + 2]) / 3.0f);
    return places;
}

// Finds each old piece in the new mesh, carries its progress and history over, then fills up to
// the old share. If more than half are lost, say 6 of 10, all matches are dropped and only the
// share is kept.
void SerializedStateData::FitTo(const Engine::Mesh& mesh) {
    static constexpr float SamePlace = 4; // a hundredth of the picture's width
    std::vector<Engine::Vector2> places = PlacesOf(mesh);
    if (places == Places && places.size() == Progress.size()) return;
    // A finished picture starts with everything placed, so pieces that are new in the drawing
    // don't open it again.
    std::vector<float> progress(places.size(), isCompleted ? 1.0f : 0.0f);
    // Where each of the record's pieces is now, or -1. Records didn't always know the places; then the numbers count.
    std::vector<int> now(Progress.size(), -1);
    for (int piece = 0; piece < static_cast<int>(Progress.size()); piece++) {
        int& found = now[piece];
        if (Places.size() != Progress.size()) {
            if (piece < static_cast<int>(places.size())) found = piece;
        } else {
            // The closest middle less than 4 away wins; at exactly 4 the piece counts as lost.
            float nearest = SamePlace;
            for (int i = 0; i < static_cast<int>(places.size()); i++)
                if (float distance = glm::distance(places[i], Places[piece]); distance < nearest) {
                    nearest = distance;
                    found = i;
                }
        }
    }
    // Where few have stayed it is another drawing, in which they would lie about.
    if (std::count(now.begin(), now.end(), -1) * 2 > std::ssize(now)) std::fill(now.begin(), now.end(), -1);
    // Two old pieces can land on the same new one, which then keeps the greater progress.
    for (std::size_t piece = 0; piece < now.size(); piece++)
        if (now[piece] >= 0) progress[now[piece]] = std::max(progress[now[piece]], Progress[piece]);
    std::vector<int> history;
    for (int piece : History)
        if (piece >= 0 && piece < static_cast<int>(now.size()) && now[piece] >= 0) history.push_back(now[piece]);
    // The player is as far as he was: where his pieces have gone, the first open ones lie instead.
    auto total = static_cast<std::ptrdiff_t>(places.size()), before = std::ssize(Progress);
    // With 30 of 100 placed and 200 pieces now, 60 should lie; if 28 were carried over, 32 are
    // missing. A negative result takes nothing away, as the loop below then doesn't run.
    auto missing = before == 0 ? 0 : CountPlaced(Progress) * total / before - CountPlaced(progress);
    for (int i = 0; i < total && missing > 0; i++)
        if (progress[i] == 0) {
            progress[i] = 1;
            history.push_back(i);
            missing--;
        }
    // The old lists are replaced only here because the steps above still read them.
    History = std::move(history);
    Progress = std::move(progress);
    Places = std::move(places);
}

std::shared_ptr<SerializedStateData> SerializedStateData::Create(Artwork& artwork) {
    auto data = std::make_shared<SerializedStateData>();
    // Without a mesh the record is stored with no pieces, and a later FitTo gives it its size.
    if (auto picture = artwork.GetValue<MeshData>(); picture && picture->Mesh()) data->FitTo(*picture->Mesh());
    Save(data, artwork.Name());
    return data;
}

void SerializedStateData::Save(const std::shared_ptr<SerializedStateData>& data, const std::string& id) {
    StorageManager::Instance().AddValue(data, StorageManager::HashOf(id));
    StorageManager::Instance().SaveInBackground();
}

CalendarData::CalendarData(Engine::DateTime date)
    : year(date.Year()), day(date.Day()), month(MonthNames[date.Month()]) {}

// The month's name is turned back into its number, then year, month and day are compared in that
// order: March 5 comes after February 20 of the same year. An unknown or empty month counts as -1,
// before every real month of its year.
int CalendarData::CompareDates(Engine::DateTime date) const {
    auto found = std::find(MonthNames.begin(), MonthNames.end(), month);
    int number = found == MonthNames.end() ? -1 : static_cast<int>(found - MonthNames.begin());
    auto compare = std::tuple(year, number, day) <=> std::tuple(date.Year(), date.Month(), date.Day());
    return compare < 0 ? -1 : compare > 0 ? 1 : 0;
}

}
