/*
 * Lists tracking objects, creates them and takes test events for them. The `externalId` marks an
 * object as being on the platform: a dry run creates a draft without one, and events are refused
 * until there is one. The first accepted event turns 'pending' into 'verified'.
 */
import { randomUUID } from 'node:crypto';
import * as v from 'valibot';
import { trackingInput } from '#contract/ads-manager/automation.ts';
import { amount, shortText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { logActivity } from './activity-log.ts';
import { sandboxId } from './delivery.ts';
import { isDryRun } from './guardrails.ts';
import { accounts, trackingObjects } from './records.ts';
import { getInScope, inScope, refuseAds, scopedBody } from './scope.ts';

const eventsBody = scopedBody({
  events: v.pipe(v.array(v.object({ eventName: shortText, value: amount })), v.nonEmpty()),
});

export const adsTrackingArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/tracking', (context) => ({ tracking: inScope(context, trackingObjects.list(context)) })),

    serve('POST /ads-manager/tracking', { body: scopedBody(trackingInput.entries) }, (context) => {
      // The client is not stored, because the scope test goes by the ad account when a record has
      // one.
      const { clientId: _chosen, ...input } = context.body;
      const { platform } = getInScope(context, accounts, input.adAccountId);
      const made = isDryRun() ? { status: 'draft' } : { status: 'pending', externalId: sandboxId(randomUUID()) };
      logActivity(context, 'Tracking created', { ...input, platform });
      // `platform` comes last, so the account's own platform wins over anything in the input.
      return trackingObjects.insert(context, { ...input, ...made, platform });
    }),

    serve('POST /ads-manager/tracking/:trackingId/events', { body: eventsBody }, (context) => {
      const tracking = getInScope(context, trackingObjects, context.params.trackingId);
      // Checked before the dry run, so a draft is refused in either mode.
      if (!tracking.externalId)
        refuseAds(422, 'ads_not_published', ['It is not on the platform yet.', 'Bado haipo kwenye jukwaa.']);
      // Leaves before the update and the log, so a dry run changes nothing.
      if (isDryRun()) return { dryRun: true };
      trackingObjects.update(context, tracking.trackingId, { status: 'verified' });
      logActivity(context, 'Test event sent', tracking);
      // The events are only counted here; their names and values are not kept.
      return { received: context.body.events.length };
    }),
  ],
});
