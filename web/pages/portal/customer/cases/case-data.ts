/*
 * Loads the customer's legal matters as one shared resource, passing a successful answer through
 * withoutWithheld before readers get it.
 */
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { portal } from '../session/visit.ts';
import { withoutWithheld } from '../withheld-keys.ts';

export const legalSummary = follow(
  createResource(async () => mapResult(await portal.call('GET /portals/customer/matters'), withoutWithheld)),
  '/portals/customer/matters',
);
