// A binary glTF file: its document, and the numbers that this speaks of.
#pragma once
#include "piece.h"
#include <cstdint>
#include <nlohmann/json.hpp>

class GltfFile {
public:
    explicit GltfFile(const std::string& generator);
    nlohmann::json document;

    // Returns the accessor. What vertices and triangles are made of says so.
    enum Target { None = 0, Vertices = 34962, Triangles = 34963 };
    template <class T>
    int add(const std::vector<T>& numbers, int perItem, Target target = None, bool isNormalized = false) {
        constexpr int type = std::is_same_v<T, uint8_t>    ? 5121
                             : std::is_same_v<T, uint16_t> ? 5123
                             : std::is_same_v<T, uint32_t> ? 5125
                                                           : 5126;
        return add(numbers.data(), numbers.size() * sizeof(T), numbers.size() / size_t(perItem), type, perItem, target,
                   isNormalized);
    }
    int addBounded(const std::vector<float>& numbers, int perItem, Target target = None); // with the least and the largest
    int addColours(const std::vector<Rgba>& colours, Target target = None);
    int material(Surface surface);
    void write(const std::string& file);

private:
    int add(const void* data, size_t size, size_t count, int type, int perItem, Target target, bool isNormalized);
    std::vector<uint8_t> m_bytes;
};
