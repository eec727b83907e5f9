#!/usr/bin/env python3
"""Writes what stands behind the dancers while they try on clothes (content/scenery/Mirrors.glb): a mirror for each, and a rail of dresses."""
import json
import math
import pathlib
import random
import struct

FILE = pathlib.Path(__file__).resolve().parents[3] / "content/scenery/Mirrors.glb"
HERS, HIS = (-0.33, 1.13), (1.63, 1.2)  # middles of the mirrors
RADIUS = 0.76
DRESSES = ["F2564F", "FFCB3D", "6FCF57", "4A8FE8", "A97DF2", "FF9C86", "2898A6", "FF7FB0", "FFA820", "FFF3DF"]
random.seed(3)


def colour(text, alpha=1.0):
    """Display colours, as the shaders want them."""
    parts = [int(text[i:i + 2], 16) / 255 for i in (0, 2, 4)]
    return [((c + 0.055) / 1.055) ** 2.4 if c > 0.04045 else c / 12.92 for c in parts] + [alpha]


def mix(a, b, part):
    return [x + (y - x) * part for x, y in zip(a, b)]


def cross(a, b):
    return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]


def find_normal(point, u, v):
    """Where a surface meets itself in a point, it has that of a place beside it."""
    for beside in (0, 0.01):
        u, v = u + beside * (0.5 - u), v + beside * (0.5 - v)
        along, up = ([b - a for a, b in zip(point(u - d, v - e)[0], point(u + d, v + e)[0])] for d, e in ((1e-3, 0), (0, 1e-3)))
        normal = cross(along, up)
        length = math.sqrt(sum(n * n for n in normal))
        if length > 1e-15:
            return [n / length for n in normal]
    raise ValueError("a surface without a front")


class Surface:
    """All triangles of one material."""

    def __init__(self):
        self.places, self.normals, self.colours, self.corners = [], [], [], []

    def grid(self, rows, columns, point):
        """point(u, v), both from 0 to 1, gives a place and a colour. Its front is where u x v points to."""
        first = len(self.places)
        for row in range(rows + 1):
            for column in range(columns + 1):
                u, v = column / columns, row / rows
                place, tint = point(u, v)
                self.places.append(place)
                self.normals.append(find_normal(point, u, v))
                self.colours.append(tint)
        for row in range(rows):
            for column in range(columns):
                a = first + row * (columns + 1) + column
                self.corners += [a, a + 1, a + columns + 2, a, a + columns + 2, a + columns + 1]

    def tube(self, start, end, radius, tint, sides=10):
        way = [b - a for a, b in zip(start, end)]
        length = math.sqrt(sum(w * w for w in way))
        way = [w / length for w in way]
        side = [0, 0, 1] if abs(way[2]) < 0.9 else [1, 0, 0]
        across = [way[1] * side[2] - way[2] * side[1], way[2] * side[0] - way[0] * side[2], way[0] * side[1] - way[1] * side[0]]
        size = math.sqrt(sum(a * a for a in across))
        across = [a / size for a in across]
        other = [across[1] * way[2] - across[2] * way[1], across[2] * way[0] - across[0] * way[2], across[0] * way[1] - across[1] * way[0]]

        def point(u, v):
            a = -2 * math.pi * u
            return [s + w * length * v + radius * (math.cos(a) * x + math.sin(a) * y) for s, w, x, y in zip(start, way, across, other)], tint

        self.grid(1, sides, point)

    def ball(self, middle, radius, tint, sides=10):
        def point(u, v):
            a, b = 2 * math.pi * u, math.pi * (v - 0.5)
            return [middle[0] + radius * math.cos(b) * math.sin(a), middle[1] + radius * math.sin(b), middle[2] + radius * math.cos(b) * math.cos(a)], tint

        self.grid(sides // 2, sides, point)


surfaces = {name: Surface() for name in ("brass", "gloss", "bulb", "halo", "cloth", "wood")}


def add_mirror(x, y, z):
    def ring(u, v):
        a, b = 2 * math.pi * u, -2 * math.pi * v
        r = RADIUS + 0.055 * math.cos(b)
        return [x + r * math.cos(a), y + r * math.sin(a), z + 0.035 * math.sin(b)], colour("F3BE62")

    surfaces["brass"].grid(8, 56, ring)

    def glass(u, v):
        a, r = 2 * math.pi * u, RADIUS * (1 - v)
        px, py = r * math.cos(a), r * math.sin(a)
        streak = max(0, 1 - abs(px - py + 0.25) / 0.16, 0.7 - abs(px - py - 0.12) / 0.08)
        tint = mix(colour("9FD6CC"), colour("E9F8EC"), 0.5 + 0.5 * py / RADIUS)
        return [x + px, y + py, z], mix(tint, colour("FFFFFF"), min(streak, 0.75))

    surfaces["gloss"].grid(8, 48, glass)
    for i in range(14):
        a = 2 * math.pi * (i + 0.5) / 14
        bulb = [x + RADIUS * math.cos(a), y + RADIUS * math.sin(a), z + 0.06]

        def glow(u, v):  # a ball that shines by itself looks flat
            b, r = 2 * math.pi * u, 0.042 * (1 - v)
            return [bulb[0] + r * math.cos(b), bulb[1] + r * math.sin(b), bulb[2] + 0.035], mix(colour("FFDF96"), colour("FFFFFF"), min(1, 1.6 * v))

        surfaces["bulb"].grid(2, 20, glow)

        def halo(u, v):
            b, r = 2 * math.pi * u, 0.17 * (1 - v)
            return [bulb[0] + r * math.cos(b), bulb[1] + r * math.sin(b), bulb[2] + 0.03], colour("FFC65C", 0.8 * v * v)

        surfaces["halo"].grid(3, 12, halo)
    for side in (-1, 1):  # its feet
        surfaces["wood"].tube([x + side * 0.42, y - RADIUS * 0.84, z - 0.02], [x + side * 0.56, 0, z + 0.12], 0.028, colour("A8643A"))
        surfaces["wood"].tube([x + side * 0.42, y - RADIUS * 0.84, z - 0.02], [x + side * 0.56, 0, z - 0.3], 0.028, colour("A8643A"))


def add_dress(x, top, z, tint):
    length, width, turn = random.uniform(0.85, 1.15), random.uniform(0.10, 0.15), random.uniform(-0.5, 0.5)
    surfaces["wood"].tube([x - 0.1, top - 0.08, z], [x, top - 0.035, z], 0.008, colour("8A5730"), 6)
    surfaces["wood"].tube([x, top - 0.035, z], [x + 0.1, top - 0.08, z], 0.008, colour("8A5730"), 6)
    surfaces["brass"].tube([x, top - 0.035, z], [x, top + 0.02, z], 0.005, colour("F3BE62"), 6)

    def cloth(u, v):
        a = 2 * math.pi * u
        down = 1 - v
        waist = 0.085 + 0.02 * math.cos(down * 9) if down < 0.35 else 0.07 + (width - 0.03) * ((down - 0.35) / 0.65) ** 0.8
        r = waist * (1 + 0.13 * math.sin(7 * a) * max(0, down - 0.3))
        px, pz = r * math.sin(a), 0.55 * r * math.cos(a)
        shade = mix(tint, [0, 0, 0, 1], 0.25 * down * (0.5 - 0.5 * math.sin(7 * a)))
        return [x + px * math.cos(turn) + pz * math.sin(turn), top - 0.07 - length * down, z + pz * math.cos(turn) - px * math.sin(turn)], shade

    surfaces["cloth"].grid(8, 28, cloth)


def add_rail(left, right, top, z, first):
    for x in (left, right):
        surfaces["brass"].tube([x, 0, z], [x, top, z], 0.022, colour("F3BE62"))
        surfaces["brass"].ball([x, top, z], 0.034, colour("F3BE62"))
    surfaces["brass"].tube([left, top, z], [right, top, z], 0.02, colour("F3BE62"))
    count = int((right - left - 0.1) / 0.26)
    for i in range(count):
        add_dress(left + (right - left) * (i + 0.5) / count, top, z, colour(DRESSES[(first + i) % len(DRESSES)]))


def write():
    blob, views, accessors, primitives, materials = b"", [], [], [], []

    def add(data, form, kind, count, target, **more):
        nonlocal blob
        packed = struct.pack("<" + form * len(data), *data)
        views.append({"buffer": 0, "byteOffset": len(blob), "byteLength": len(packed), "target": target})
        accessors.append({"bufferView": len(views) - 1, "componentType": {"f": 5126, "H": 5123}[form], "count": count, "type": kind, **more})
        blob += packed + b"\0" * (-len(packed) % 4)
        return len(accessors) - 1

    for name, surface in surfaces.items():
        flat = lambda lists: [value for entry in lists for value in entry]
        bounds = {key: [pick(place[axis] for place in surface.places) for axis in range(3)] for key, pick in (("min", min), ("max", max))}
        count = len(surface.places)
        attributes = {
            "POSITION": add(flat(surface.places), "f", "VEC3", count, 34962, **bounds), "NORMAL": add(flat(surface.normals), "f", "VEC3", count, 34962),
            "COLOR_0": add([round(65535 * min(max(c, 0), 1)) for c in flat(surface.colours)], "H", "VEC4", count, 34962, normalized=True),
        }
        primitives.append({"attributes": attributes, "indices": add(surface.corners, "H", "SCALAR", len(surface.corners), 34963), "material": len(materials)})
        materials.append({"name": name})
    scene = {
        "asset": {"generator": "scenery", "version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": [{"name": "Mirrors", "mesh": 0}],
        "meshes": [{"name": "Mirrors", "primitives": primitives}], "materials": materials, "accessors": accessors, "bufferViews": views, "buffers": [{"byteLength": len(blob)}],
    }
    text = json.dumps(scene, separators=(",", ":")).encode()
    text += b" " * (-len(text) % 4)
    FILE.write_bytes(struct.pack("<4sII", b"glTF", 2, 28 + len(text) + len(blob)) + struct.pack("<I4s", len(text), b"JSON") + text + struct.pack("<I4s", len(blob), b"BIN\0") + blob)
    print(FILE.name, sum(len(s.corners) for s in surfaces.values()) // 3, "triangles")


add_mirror(*HERS, -1.05)
add_mirror(*HIS, -1.05)
add_rail(-2.15, -1.02, 1.28, -1.35, 0)
add_rail(0.46, 0.94, 1.28, -1.35, 4)
add_rail(2.5, 3.5, 1.28, -1.35, 6)
write()
