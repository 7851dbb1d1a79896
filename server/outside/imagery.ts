/*
 * Draws the sandbox's map imagery by arithmetic: flat PNG tiles of coloured fields, and a 3D
 * tileset with a hilly patch of ground under each place. A tile depends on its zoom, column and
 * row alone, so neighbouring tiles fit together without shared state. The ground takes two
 * requests: a path ending in `root.json` gets the tileset, whose matrices from `frameAt` set the
 * patches on the globe, and any other path gets the one model from `hills` that all patches share.
 */
import type { Point } from '#contract/farming/map/geometry.ts';
import { paintPng, type Rgb } from './plain-picture.ts';

const TILE_PIXELS = 64;
const FIELD_COLOURS: Rgb[] = [
  [74, 96, 56],
  [88, 106, 62],
  [106, 104, 70],
  [66, 88, 54],
  [97, 112, 68],
];

/** Made-up fields of about 150 m, the same at every zoom. */
export function sandboxTile(zoom: number, column: number, row: number): Response {
  // Each zoom step halves a tile's width and this count with it, so a field stays put: 8 to a
  // tile's side at zoom 15, 4 at zoom 16. Below zoom 14 the cap of 16 holds. Above zoom 18 the
  // count is a fraction, and one field spans several tiles.
  const fieldsPerTile = Math.min(16, 2 ** (18 - zoom));
  const png = paintPng(TILE_PIXELS, TILE_PIXELS, (x, y) => {
    // Counted from the edge of the whole map, not of the tile, so a field that crosses a border
    // keeps its colour: column 3, x 32 and 4 fields give floor(3.5 * 4) = 14.
    const across = Math.floor((column + x / TILE_PIXELS) * fieldsPerTile);
    const down = Math.floor((row + y / TILE_PIXELS) * fieldsPerTile);
    const pick = Math.floor(Math.abs(Math.sin(across * 12.99 + down * 78.23)) * 1000);
    return FIELD_COLOURS[pick % FIELD_COLOURS.length] ?? [0, 0, 0];
  });
  const headers = { 'content-type': 'image/png', 'cache-control': 'private, max-age=86400' };
  return new Response(new Uint8Array(png), { headers });
}

const GROUND_REACH_M = 2500;
const GROUND_STEPS = 24;
const GROUND_HEIGHT_M = 230;

/** East, north and up at a place, and where on the WGS 84 ellipsoid it is, as the columns of a matrix. */
function frameAt({ lat, lng }: Point): number[] {
  const [sinLat, cosLat] = [Math.sin((lat * Math.PI) / 180), Math.cos((lat * Math.PI) / 180)];
  const [sinLng, cosLng] = [Math.sin((lng * Math.PI) / 180), Math.cos((lng * Math.PI) / 180)];
  const radius = 6_378_137 / Math.sqrt(1 - 0.00669438 * sinLat ** 2);
  const fromAxis = (radius + GROUND_HEIGHT_M) * cosLat;
  // Each row written here is one column of the matrix, since 3D Tiles reads the 16 numbers column
  // by column.
  return [
    [-sinLng, cosLng, 0, 0],
    [-sinLat * cosLng, -sinLat * sinLng, cosLat, 0],
    [cosLat * cosLng, cosLat * sinLng, sinLat, 0],
    [fromAxis * cosLng, fromAxis * sinLng, (radius * 0.99330562 + GROUND_HEIGHT_M) * sinLat, 1],
  ].flat();
}

/** Gentle hills, lighter on their tops, as a glTF model. Its y axis points up. */
function hills(): object {
  const side = GROUND_STEPS + 1;
  const metres = (step: number) => ((2 * step) / GROUND_STEPS - 1) * GROUND_REACH_M;
  const corners = Array.from({ length: side * side }, (_, index) => {
    const [x, z] = [metres(index % side), metres(Math.floor(index / side))];
    return { x, z, rise: Math.sin(x / 420) * Math.cos(z / 330) };
  });
  // Corners on the two far edges start no square, as they have no neighbour beyond them. The other
  // 24 * 24 give two triangles each.
  const triangles = corners.flatMap(({ x, z }, at) =>
    Math.max(x, z) < GROUND_REACH_M ? [at, at + side, at + 1, at + 1, at + side, at + side + 1] : [],
  );
  // The order is fixed: attributes, accessors and buffer views below refer to positions, colours
  // and indices as 0, 1 and 2.
  const parts = [
    Float32Array.from(corners.flatMap(({ x, z, rise }) => [x, rise * 25, z])),
    Float32Array.from(corners.flatMap(({ rise }) => [0.11 + rise * 0.06, 0.16 + rise * 0.05, 0.05])),
    Uint16Array.from(triangles),
  ].map(({ buffer }) => Buffer.from(buffer));
  const vectors = { componentType: 5126, count: corners.length, type: 'VEC3' };
  return {
    asset: { version: '2.0', copyright: 'Sandbox ground' },
    extensionsUsed: ['KHR_materials_unlit'],
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0 }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0, COLOR_0: 1 }, indices: 2, material: 0 }] }],
    materials: [{ doubleSided: true, extensions: { KHR_materials_unlit: {} } }],
    buffers: parts.map((part) => ({
      byteLength: part.length,
      uri: `data:application/octet-stream;base64,${part.toString('base64')}`,
    })),
    bufferViews: parts.map((part, buffer) => ({ buffer, byteLength: part.length })),
    accessors: [
      {
        bufferView: 0,
        ...vectors,
        min: [-GROUND_REACH_M, -25, -GROUND_REACH_M],
        max: [GROUND_REACH_M, 25, GROUND_REACH_M],
      },
      { bufferView: 1, ...vectors },
      { bufferView: 2, componentType: 5123, count: triangles.length, type: 'SCALAR' },
    ],
  };
}

/** Stands in for the 3D tile service, with one patch of ground under each of the places. */
export function sandboxGround(path: string, places: Point[]): Response {
  if (!path.endsWith('root.json')) return Response.json(hills());
  const children = places.map((place) => ({
    transform: frameAt(place),
    boundingVolume: { box: [0, 0, 0, GROUND_REACH_M, 0, 0, 0, GROUND_REACH_M, 0, 0, 0, 25] },
    geometricError: 0,
    content: { uri: 'ground.gltf' },
  }));
  const root = { boundingVolume: { sphere: [0, 0, 0, 6_400_000] }, geometricError: 1e7, refine: 'ADD', children };
  return Response.json({ asset: { version: '1.1' }, geometricError: 1e8, root });
}
