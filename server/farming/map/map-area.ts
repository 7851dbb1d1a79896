/*
 * Keeps the shapes drawn on a farm's map and serves the imagery beneath them. An import passes
 * through zoneInput, which checks every point, and then importZones, which updates matching stored
 * shapes or inserts new ones. A separate PATCH ties one shape to a plot. Tiles and 3D ground come
 * from the sandbox functions once the request's numbers or address have been checked.
 */
import * as v from 'valibot';
import { GROUND_SERVICE_URL } from '#contract/app/deployment.ts';
import { inBoth } from '#contract/both-languages.ts';
import { pinOf } from '#contract/farming/map/coordinates.ts';
import { isOnEarth } from '#contract/farming/map/geometry.ts';
import { type LandZone, MOST_PATH_POINTS, type NewZone } from '#contract/farming/map/land-zone.ts';
import { amount, optionalLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import { sandboxGround, sandboxTile } from '#server/outside/imagery.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { keptRecords } from '../farming-rights.ts';
import { farmCollection } from '../labour/labour-collections.ts';
import { farmBlobOf } from '../manage/farm-copy.ts';

export const landZones = farmCollection<LandZone & { farmId: string }, 'zoneId'>('land-zones', 'zone', 'zoneId');

const point = v.pipe(
  v.object({ lat: v.number(), lng: v.number() }),
  v.check(isOnEarth, inBoth(['That place is not on the map.', 'Mahali hapo hapapo kwenye ramani.'])),
);

/**
 * Geometry is a list of paths, each with at least one point and at most MOST_PATH_POINTS. The
 * schema has no plotId, so an import cannot carry one into the store.
 */
const zoneInput = v.object({
  kind: v.picklist(['zone', 'line', 'point']),
  name: requiredName(),
  useType: shortText,
  layer: optionalLongText,
  geometry: v.pipe(v.array(v.pipe(v.array(point), v.nonEmpty(), v.maxLength(MOST_PATH_POINTS))), v.nonEmpty()),
  areaSqm: v.optional(amount),
  notes: optionalLongText,
  color: v.optional(v.pipe(v.string(), v.hexColor())),
});

/** A revised plan replaces the shapes that it names again, and they keep their plots. */
function importZones(context: TenantContext, farmId: string, zones: NewZone[]): LandZone[] {
  // A missing layer and an empty one give the same key. A zone "Maize" on layer "Crops" becomes
  // "zone|Crops|Maize".
  const keyOf = ({ kind, layer = '', name }: NewZone) => `${kind}|${layer}|${name}`;
  // Grouping happens before the first write, so a shape inserted in this run is never taken for an
  // earlier one.
  const earlier = Map.groupBy(landZones.list(context, { farmId }), keyOf);
  return zones.map((zone) => {
    // Each stored shape is used up once. If two contours called "370" are stored and the plan has
    // three, two are updated in list order and the third is inserted. Stored shapes that the plan
    // does not name stay as they are.
    const replaced = earlier.get(keyOf(zone))?.shift();
    // Notes and colour are blanked before the spread, so a plan that omits them does not leave the
    // old ones behind.
    return replaced
      ? landZones.update(context, replaced.zoneId, { notes: undefined, color: undefined, ...zone })
      : landZones.insert(context, { ...zone, farmId });
  });
}

export const farmMapArea = defineArea({
  modules: ['contract_farming'],
  routes: keptRecords([
    serve('GET /contract-farming/land-zones', (context) => ({
      zones: landZones.list(context, { farmId: context.query.farmId ?? '' }),
    })),
    serve(
      'POST /contract-farming/land-zones',
      { body: v.object({ farmId: requiredName(), zones: v.array(zoneInput) }) },
      (context) => ({ zones: importZones(context, context.body.farmId, context.body.zones) }),
    ),
    serve('PATCH /contract-farming/land-zones/:zoneId', { body: v.object({ plotId: requiredName() }) }, (context) =>
      landZones.update(context, context.params.zoneId, context.body),
    ),
    serve('DELETE /contract-farming/land-zones/:zoneId', (context) => {
      landZones.remove(context, context.params.zoneId);
      return { ok: true };
    }),

    serve('GET /contract-farming/map-settings', () => ({ live: true, sandbox: true })),
    serve('GET /contract-farming/map-tiles/:z/:x/:y', ({ params: { z, x, y } }) => {
      // One to seven digits are accepted: "12" passes, while "-1", "1.5" and an empty part are
      // refused. Number therefore yields whole numbers from zero up.
      if (![z, x, y].every((part) => /^\d{1,7}$/.test(part)))
        refuse(400, 'invalid_tile', ['That part of the map does not exist.', 'Kipande hicho cha ramani hakipo.']);
      return sandboxTile(Number(z), Number(x), Number(y));
    }),
    serve('GET /contract-farming/map-3d', (context) => {
      // URL.parse gives null for an unreadable address instead of throwing, so a missing or broken
      // one falls into the refusal below.
      const address = URL.parse(context.query.u ?? '');
      // The whole origin is compared: scheme, host and port. The constant must itself be a bare
      // origin, since a path or a final slash would make every address fail.
      if (address?.origin !== GROUND_SERVICE_URL)
        refuse(400, 'host_not_allowed', [
          'The map cannot be loaded from that address.',
          'Ramani haiwezi kupakiwa kutoka anwani hiyo.',
        ]);
      // A farm without a pin adds nothing to the list.
      const farms = farmBlobOf(context).farms.flatMap((farm) => pinOf(farm) ?? []);
      // Only the path of the address is passed on; its query is dropped.
      return sandboxGround(address.pathname, farms);
    }),
  ]),
});
