/*
 * Saves the rows chosen in a map import. The included rows are stored as zones in one request, and
 * the stored zones are then paired with their rows and grouped into shapes. Shapes without a
 * record get a plot or sub-plot, the zones are linked to those records, and the farm's boundary is
 * set last. The shapes are shared, changeable state: makeRecords writes the plotId that linkShapes
 * reads.
 */
import { centroid, pointInZone, simplifyToMax } from '#contract/farming/map/geometry.ts';
import { isArea, type LandZone, largestOf, MOST_PATH_POINTS, type NewZone } from '#contract/farming/map/land-zone.ts';
import { surveyedBoundary } from '#contract/farming/map/surveyed-land.ts';
import { sumBy } from '#contract/money.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { manageData } from '../../store/farm-requests.ts';
import { changeRecord, findRecord } from '../../store/farm-store.ts';
import { createPlotFromZone, createSubPlotFromZone, isLiveRecord, landOf, linkZone } from '../zone-actions.ts';
import type { ImportFeature } from './parse-kml.ts';

export interface ImportRow {
  feature: ImportFeature;
  isIncluded: boolean;
  name: string;
  useType: string;
  asRecord: '' | 'plot' | 'subplot';
}

export interface ImportChoices {
  rows: ImportRow[];
  /** The place of the row that is the farm's boundary; -1 for none. */
  boundary: number;
  /**
   * Handed on to surveyedBoundary, so it matters only when a boundary row is chosen.
   */
  updateSize: boolean;
}

export interface ImportOutcome {
  features: number;
  plots: number;
  subPlots: number;
  boundary: 'none' | 'set' | 'refused';
  /** The names of plots whose zones could not be linked to them. */
  unlinked: string[];
}

function zoneOf({ feature, name, useType }: ImportRow): NewZone {
  const { kind, layer, notes, areaSqm } = feature;
  const geometry = feature.geometry.map((path) => simplifyToMax(path, MOST_PATH_POINTS));
  // The file's colour is kept only while the use is the one read from the file; after a change of
  // use the zone is sent without a colour.
  const color = useType === feature.useType ? feature.color : undefined;
  return { kind, name: name.trim() || feature.name, useType, layer, geometry, areaSqm, notes, color };
}

/** A shape that was drawn in several pieces becomes one record. */
function shapesOf(rows: ImportRow[], stored: LandZone[]) {
  // Rows and zones are paired by position, so `rows` must be the very list that was sent, and the
  // reply must keep its order. Lines, points and rows without a record kind drop out here.
  const chosen = rows.flatMap((row, index) => {
    const zone = stored[index];
    return zone && row.asRecord && isArea(row.feature) ? { row, zone } : [];
  });
  return [...Map.groupBy(chosen, ({ row }) => row.feature.group).values()].map((members) => {
    const pieces = members.map(({ zone }) => zone);
    const first = members[0]?.row;
    // A name the user typed wins; an untouched or blank one gives way to the group's baseName.
    const isRenamed = first && first.name.trim() && first.name !== first.feature.name;
    // Pieces of 4,000 and 6,000 m² make one record of 10,000 m² that carries only the larger
    // piece's geometry. If a piece already belongs to a record, its id is taken over and no new
    // record is made.
    return {
      pieces,
      asRecord: first?.asRecord,
      name: (isRenamed ? first.name.trim() : first?.feature.baseName) ?? '',
      geometry: largestOf(pieces)?.geometry ?? [],
      areaSqm: sumBy(pieces, ({ areaSqm }) => areaSqm),
      plotId: pieces.map(landOf).find(Boolean)?.id,
    };
  });
}

type Shape = ReturnType<typeof shapesOf>[number];

/** Gives each shape its `plotId`. A sub-plot's parent is the smallest of the plots that hold its centre. */
function makeRecords(farmId: string, shapes: Shape[]) {
  const wanted = (kind: string) => shapes.filter(({ asRecord, plotId }) => asRecord === kind && !plotId);
  // Both lists are fixed before any plotId is assigned, so the counts below cover only records
  // made in this run.
  const [plots, subPlots] = [wanted('plot'), wanted('subplot')];
  // Plots come first, since a sub-plot needs its parent's plotId.
  for (const plot of plots) plot.plotId = createPlotFromZone(farmId, plot);
  // Includes plots that existed before the import. With the smallest area first, `find` picks the
  // innermost of nested plots.
  const parents = shapes
    .filter(({ asRecord }) => asRecord === 'plot')
    .toSorted((one, other) => one.areaSqm - other.areaSqm);
  for (const subPlot of subPlots) {
    const centre = centroid(subPlot.geometry[0] ?? []);
    const parent = parents.find(({ pieces }) => centre && pieces.some(({ geometry }) => pointInZone(centre, geometry)));
    // Without a parent the plotId stays undefined: the sub-plot is neither made nor counted, and
    // linkShapes passes it over.
    subPlot.plotId = parent?.plotId && createSubPlotFromZone(parent.plotId, subPlot);
  }
  const made = (some: Shape[]) => some.filter(({ plotId }) => plotId).length;
  return { plots: made(plots), subPlots: made(subPlots) };
}

async function linkShapes(shapes: Shape[]): Promise<string[]> {
  // A set, so a shape with several failed pieces is named once.
  const unlinked = new Set<string>();
  for (const { name, pieces, plotId } of shapes) {
    for (const { zoneId } of pieces) if (plotId && !(await linkZone(zoneId, plotId))) unlinked.add(name);
  }
  return [...unlinked];
}

function setBoundary(
  farmId: string,
  feature: ImportFeature | undefined,
  updateSize: boolean,
): ImportOutcome['boundary'] {
  if (!feature) return 'none';
  if (!isLiveRecord(findRecord('farms', farmId))) return 'refused';
  changeRecord(
    'farms',
    farmId,
    surveyedBoundary(feature.geometry[0] ?? [], { notes: feature.notes ?? '', updateSize }),
  );
  return 'set';
}

export function saveImport(
  farmId: string,
  { rows, boundary, updateSize }: ImportChoices,
): Promise<Result<ImportOutcome>> {
  return writeInBulk(async () => {
    const included = rows.filter(({ isIncluded }) => isIncluded);
    const stored = await manageData.call('POST /contract-farming/land-zones', {
      body: { farmId, zones: included.map(zoneOf) },
    });
    // Leaves before any record is made, so a failed store changes neither plots nor boundary.
    if (!stored.ok) return stored;
    const shapes = shapesOf(included, stored.data.zones);
    // The order of these properties is the order of work: makeRecords must run before linkShapes.
    // The boundary is looked up in all rows, not just the included ones, so a row left out of the
    // zones can still be the boundary; -1 finds nothing and gives 'none'.
    return succeed({
      features: included.length,
      ...makeRecords(farmId, shapes),
      unlinked: await linkShapes(shapes),
      boundary: setBoundary(farmId, rows[boundary]?.feature, updateSize),
    });
  });
}
