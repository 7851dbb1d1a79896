/*
 * Takes in what vehicles report about themselves and manages the key that their devices use. A
 * reported position is stored under a uniform UTC moment, and the same request then trims that
 * vehicle's history. Renewing the key revokes the former one first and issues the next in the name
 * of the member who asks.
 */
import { now } from '#contract/clock.ts';
import { positionInput } from '#contract/fleet/fleet-records.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import { defineArea } from '#server/platform/area.ts';
import { issueToken, revokeToken, tokenGrants } from '#server/platform/company/tokens.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { requireRight } from './fleet-access.ts';
import { recordsOf } from './fleet-store.ts';
import { defineRegister, readInput } from './register.ts';

/**
 * Five years of 365 days, 1825 days in milliseconds; leap days aren't added.
 */
const KEY_LIFETIME_MS = 5 * 365 * 86_400_000;
const POSITIONS_KEPT = 500;
const FEEDS = ['POST /api/tarvolt360/telematics/ingest', 'POST /api/tarvolt360/vehicle-diagnostics'];

/**
 * Turns '10:00+03:00' into '07:00Z' of the same day, so that moments sort by time even as text. A
 * moment that can't be parsed throws a RangeError.
 */
const asInstant = (moment: string | undefined) => (moment ? new Date(moment) : now()).toISOString();

/** The company has one key, which opens the two feeds alone. Only its hash is kept, so it is shown once. */
function renewDeviceKey(context: MemberContext): string {
  // Must run before the new key is issued: that one carries the same 'telematics' mark and would
  // be revoked along with the old.
  for (const grant of tokenGrants.list(context).filter(({ details }) => details?.use === 'telematics'))
    revokeToken(context, grant);
  return issueToken(context, context.userId, {
    routes: FEEDS,
    lifetimeMs: KEY_LIFETIME_MS,
    details: { use: 'telematics' },
  }).token;
}

export const trackingArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    defineRegister('geofence', { status: 'active' }),
    defineRegister('vehicle_diagnostic', {
      status: 'active',
      prepare: (_context, { recordedAt }) => ({ recordedAt: asInstant(recordedAt) }),
    }),
    defineRegister('vehicle_position', {}),
    serve('POST /tarvolt360/telematics/ingest', (context) => {
      requireRight(context, 'vehicle_position', 'write');
      const input = readInput(context, positionInput, context.body);
      const positions = recordsOf('vehicle_position');
      const position = positions.insert(context, { ...input, recordedAt: asInstant(input.recordedAt) });
      // Skips the 500 newest and fetches what lies beyond: with 501 stored, one is removed. The
      // limit caps a single request at 500 removals, so a longer backlog shrinks over several. A
      // late report that is older than 500 others is itself removed.
      const old = positions.list(
        context,
        { vehicleId: input.vehicleId },
        { orderBy: 'recordedAt', descending: true, offset: POSITIONS_KEPT, limit: POSITIONS_KEPT },
      );
      for (const { vehiclePositionId } of old) positions.remove(context, vehiclePositionId);
      return position;
    }),
    serve('POST /tarvolt360/telematics/key', { permission: fleetRoles.right('access.manage') }, (context) => ({
      deviceKey: renewDeviceKey(context),
    })),
  ],
});
