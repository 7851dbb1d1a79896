/*
 * Holds the map's shared wording in English and Swahili, and turns areas, lengths and land-use
 * keys into text. The larger texts build on the smaller ones: measureOf picks by kind and hands
 * over to areaText or lengthText, and areaText puts acres before square metres.
 */
import { pointText } from '#contract/farming/map/coordinates.ts';
import { pathLengthM, SQM_PER_ACRE } from '#contract/farming/map/geometry.ts';
import { landUse } from '#contract/farming/map/land-use.ts';
import type { NewZone } from '#contract/farming/map/land-zone.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { word } from '#ui/common-words.ts';

export const MAP_WORDS = {
  map: word('Map', 'Ramani'),
  farmMap: word('Farm map', 'Ramani ya shamba'),
  boundary: word('Farm boundary', 'Mpaka wa shamba'),
  landUse: word('Land use', 'Matumizi ya ardhi'),
  area: word('Area', 'Eneo'),
  layers: word('Layers & legend', 'Tabaka na vielelezo'),
  summary: word('Farm summary', 'Muhtasari wa shamba'),
  upload: word('Upload KMZ', 'Pakia KMZ'),
};

export function acresOf(sqm = 0): string {
  // Singular or plural is decided on the rounded text, so the word agrees with the figure shown. A
  // missing area counts as 0.
  const acres = formatNumber(sqm / SQM_PER_ACRE, 2);
  return lang(`${acres} ${acres === '1' ? 'acre' : 'acres'}`, `ekari ${acres}`);
}

export const areaText = (sqm = 0) => `${acresOf(sqm)} · ${formatNumber(sqm)} m²`;

/**
 * 999 stays in metres, while 1,500 is divided to 1.5 and shown in km.
 */
export const lengthText = (metres: number) =>
  metres < 1000 ? `${formatNumber(metres)} m` : `${formatNumber(metres / 1000, 2)} km`;

export function landUseLabel(key: string): string {
  const { english, swahili } = landUse(key);
  return lang(english, swahili);
}

export function kindLabel({ kind, useType }: NewZone): string {
  if (kind === 'zone') return landUseLabel(useType);
  return kind === 'line' ? lang('Survey line', 'Mstari wa upimaji') : lang('Survey point', 'Nukta ya upimaji');
}

/** An area's size, a line's length or a point's place. */
export function measureOf({ kind, geometry, areaSqm }: NewZone): string {
  if (kind === 'zone') return areaText(areaSqm);
  // A line's paths are added together. A point without coordinates falls back to 0, 0.
  return kind === 'line' ? lengthText(sumBy(geometry, pathLengthM)) : pointText(geometry[0]?.[0] ?? { lat: 0, lng: 0 });
}
