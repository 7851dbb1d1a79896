/*
 * Draws a sample plan on one demo farm through the application's own API, after farmsDemo has run.
 * Corners are written in metres, turned into coordinates by path, and shaped into zones, lines and
 * points that are posted as a single import. The returned zone ids then link the first shapes to
 * plots, and the same boundary is merged into the farm's own record.
 */
import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import { closeRing, type Point, zoneAreaSqm } from '#contract/farming/map/geometry.ts';
import { guessUse } from '#contract/farming/map/land-use.ts';
import type { LandZone, NewZone } from '#contract/farming/map/land-zone.ts';
import { surveyedBoundary } from '#contract/farming/map/surveyed-land.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { farmsDemo } from '../manage/farms-demo.ts';

/**
 * The farm must exist under this id in the farm data, or the last step changes no farm.
 */
const FARM_ID = 'farm-dakawa';

/** Reads "0,0 110,4" as metres east and north of the farm's south-western beacon. */
function path(corners: string): Point[] {
  return corners.split(' ').map((corner) => {
    const [east = 0, north = 0] = corner.split(',').map(Number);
    // Metres are divided by the metres in one degree. The corner "255,-8" becomes about 37.536305
    // east and -6.451072 north.
    return { lat: -6.451 + north / 110_590, lng: 37.534 + east / 110_620 };
  });
}

function area(name: string, corners: string, layer = 'Land-use zones'): NewZone {
  // The ring is closed before the area is measured, because the corners are written without
  // repeating the first.
  const geometry = [closeRing(path(corners))];
  return { kind: 'zone', name, layer, useType: guessUse(name), geometry, areaSqm: zoneAreaSqm(geometry) };
}

function mark(kind: NewZone['kind'], layer: string, name: string, corners: string): NewZone {
  return { kind, name, layer, useType: kind === 'line' ? 'roads' : 'other', geometry: [path(corners)] };
}

/**
 * One outline serves the title parcel, the beacons B1 to B5 and the surveyed boundary, so a change
 * here moves them together.
 */
const BOUNDARY = '0,0 255,-8 268,182 120,196 -6,176';

/**
 * The first three entries are paired by position with PLOT_IDS; moving them would link plots to
 * the wrong shapes.
 */
const PLAN = [
  area('Maize – Plot A1', '4,4 118,1 120,91 2,90'),
  area('Rice – Mtoni', '128,0 222,-3 226,85 130,88'),
  area('Vegetables – Bustani', '2,100 62,100 61,168 -1,166'),
  area('Mango orchard', '70,100 150,99 152,186 120,190 69,180'),
  area('Cleared land', '160,98 227,96 231,178 162,185'),
  area('Riparian buffer', '230,-4 252,-5 264,179 238,180'),
  area('Store and office', '72,104 94,104 94,120 72,120', 'Structures'),
  area('Neema Mushi – 14MVR/204518 – 12 ac', BOUNDARY, 'Title parcels'),
  mark('line', 'Roads', 'Farm track', '-4,95 124,95 228,91'),
  mark('line', 'Contours', '370', '20,0 48,70 44,130 70,186'),
  mark('line', 'Contours', '368', '150,-4 170,60 166,120 190,188'),
  ...BOUNDARY.split(' ').map((corner, index) => mark('point', 'Beacons', `B${index + 1}`, corner)),
];

const PLOT_IDS = ['plot-a1', 'plot-mtoni', 'plot-bustani'];

export const farmMapDemo = defineDemo({
  name: 'farming-map',
  needs: [farmsDemo],
  async fill({ api }) {
    const { zones } = await api.post<{ zones: LandZone[] }>('/api/contract-farming/land-zones', {
      farmId: FARM_ID,
      zones: PLAN,
    });
    // The import answers its zones in the order they were sent, which is why an index is enough
    // here.
    for (const [index, plotId] of PLOT_IDS.entries()) {
      await api.patch(`/api/contract-farming/land-zones/${zones[index]?.zoneId}`, { plotId });
    }
    // The whole blob is read, one farm in it is replaced, and the whole is written back, so the
    // other farms' data survives the PUT.
    const { data } = await api.get<{ data: FarmBlob }>('/api/contract-farming/fm-blob');
    const boundary = surveyedBoundary(closeRing(path(BOUNDARY)), { notes: 'Surveyed by GNSS.', updateSize: false });
    const farms = data.farms.map((farm) => (farm.id === FARM_ID ? { ...farm, ...boundary } : farm));
    await api.put('/api/contract-farming/fm-blob', { data: { ...data, farms } });
  },
});
