import { follow } from '#core/changes.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { portal } from '../session/visit.ts';
import { withoutWithheld } from '../withheld-keys.ts';

export const legalSummary = follow(
  createResource(async () => mapResult(await portal.call('GET /portals/customer/matters'), withoutWithheld)),
  '/portals/customer/matters',
);
