import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import { COFFEE_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import { CRUSHING_TYPES } from '#contract/manufacturing/crushing/chain.ts';
import { shareItems } from '#server/inventory/inventory-modules.ts';
import { mayRecord } from '#server/manufacturing/coffee/coffee-rights.ts';
import { crushingAccess } from '#server/manufacturing/crushing/crushing-rights.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import { can, holdsModule } from '#server/platform/company/rights.ts';

// A form picks people, vehicles and goods from other modules, and adds what it does not find. So whoever reaches those
// modules only through a form adds there what it needs, and whoever fills in no such form adds nothing.

export const keepsFleetRecords = (context: Caller): boolean =>
  fleetRoles.permissions.some((key) => key.endsWith('.manage') && can(context, fleetRoles.right(key)));

/** Of a plant's forms, the coffee chain's and the quarry's name drivers and vehicles. */
export const fillsHaulageForms = (context: Caller): boolean =>
  holdsModule(context, ['manufacturing']) &&
  (CRUSHING_TYPES.some(crushingAccess(context).records) || COFFEE_TYPES.some((type) => mayRecord(context, type)));

/** A quarry's products are items, which its settings add. */
const setsUpQuarry = (context: Caller): boolean =>
  holdsModule(context, ['manufacturing']) && !crushingAccess(context).role;

shareItems({ adds: keepsFleetRecords });
shareItems({ adds: setsUpQuarry });
