#include "game/pictures/Artwork.h"

#include <algorithm>

namespace Game {

using GameFramework::Core::StorageManager;

DESCRIBED(Artwork)
DESCRIBED(SerializedStateData)
DESCRIBED(UnlockDate)
DESCRIBED(StateData)
DESCRIBED(CalendarData)

void Artwork::AddValue(std::shared_ptr<IArtworkValue> value) {
    if (std::find(values.begin(), values.end(), value) == values.end()) values.push_back(std::move(value));
}

std::shared_ptr<SerializedStateData> SerializedStateData::Create(Artwork& artwork) {
    auto data = std::make_shared<SerializedStateData>();
    if (auto picture = artwork.GetValue<MeshData>(); picture && picture->mesh)
        data->Progress.resize(picture->mesh->Triangles().size() / 3);
    Save(data, artwork.Name());
    return data;
}

void SerializedStateData::Save(const std::shared_ptr<SerializedStateData>& data, const std::string& id) {
    StorageManager::Instance().AddValue(data, StorageManager::HashOf(id));
    StorageManager::Instance().Save();
}

CalendarData::CalendarData(Engine::DateTime date)
    : year(date.Year()), day(date.Day()), month(MonthNames[date.Month()]) {}

int CalendarData::CompareDates(Engine::DateTime date) const {
    auto found = std::find(MonthNames.begin(), MonthNames.end(), month);
    int number = found == MonthNames.end() ? -1 : static_cast<int>(found - MonthNames.begin());
    auto compare = std::tuple(year, number, day) <=> std::tuple(date.Year(), date.Month(), date.Day());
    return compare < 0 ? -1 : compare > 0 ? 1 : 0;
}

}
