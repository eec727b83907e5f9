// A grid, stored row by row, and places on it. x grows to the right, y downwards, as tiles fall.
#pragma once
#include <cstddef>
#include <vector>

namespace game {

template <class T>
class Array2D {
public:
    using Reference = typename std::vector<T>::reference;
    using ConstReference = typename std::vector<T>::const_reference;

    Array2D() = default;
    Array2D(int width, int height, T value = T()) { SetSize(width, height, value); }

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    int Size() const { return m_width * m_height; }
    bool Contains(int x, int y) const { return unsigned(x) < unsigned(m_width) && unsigned(y) < unsigned(m_height); }

    // Cells that the caller knows to be on the grid.
    Reference Get(int index) { return m_array[size_t(index)]; }
    ConstReference Get(int index) const { return m_array[size_t(index)]; }
    Reference Get(int x, int y) { return m_array[size_t(x + y * m_width)]; }
    ConstReference Get(int x, int y) const { return m_array[size_t(x + y * m_width)]; }

    // All cells, row by row.
    auto begin() { return m_array.begin(); }
    auto begin() const { return m_array.begin(); }
    auto end() { return m_array.end(); }
    auto end() const { return m_array.end(); }

    // Outside the grid there is nothing to get, and nothing is stored.
    T SafeGet(int x, int y) const { return Contains(x, y) ? T(Get(x, y)) : T(); }
    void Set(int x, int y, T value) {
        if (Contains(x, y))
            Get(x, y) = value;
    }

    // Drops the old content.
    void SetSize(int width, int height, T value = T()) {
        m_width = width;
        m_height = height;
        m_array.assign(size_t(Size()), value);
    }
    void Clear() { *this = Array2D(); }

private:
    int m_width = 0;
    int m_height = 0;
    std::vector<T> m_array;
};

// A cell of the board; (-1, -1) is none.
struct TileCoord {
    int X = 0;
    int Y = 0;

    bool IsValid() const { return X != -1 || Y != -1; }
    bool operator==(const TileCoord&) const = default;
};

} // namespace game
