// The short way in which scene files give an object's place.
#pragma once

namespace engine {

class JsonReader;
class Json;
class RectTransform;
class Transform;

// {"position": [0, 1, 0], "rotation": [0, 90, 0], "scale": 2}: only what is named changes.
void ReadTransform(JsonReader& reader, const Json& json, Transform& transform);
// "stretch" or {"anchor": "top", "position": [0, -40], "size": [600, 120], "margins": 20, "pivot": [0, 1], "rotation": 5,
// "scale": 2}
void ReadRect(JsonReader& reader, const Json& json, RectTransform& rect);

} // namespace engine
