/*
 * Serves the console's funnel and journey endpoints, and gives the platform the due work that
 * moves running funnels on. A handler whose path names a pipeline looks it up in the caller's
 * scope and hands the record, not the raw id, to the run or journey code. Creation works the other
 * way round: the account is looked up first, and the funnel takes its platform from it.
 */
import * as v from 'valibot';
import { funnelInput } from '#contract/ads-manager/automation.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { logActivity } from './activity-log.ts';
import { funnelEvents, runDueFunnels, runFunnel } from './funnel-runs.ts';
import { createFollowJourney, createStory, followBody, publishStory, storyBody, syncContacts } from './journeys.ts';
import { accounts, campaigns, funnels } from './records.ts';
import { type AdsContext, getInScope, inScope, onlyScope, scopedBody } from './scope.ts';

const named = (context: AdsContext & { params: { pipelineId: string } }) =>
  getInScope(context, funnels, context.params.pipelineId);

export const adsFunnelsArea = defineArea({
  modules: ['ads_manager'],
  dueWork: [runDueFunnels],
  routes: [
    serve('GET /ads-manager/pipelines', (context) => ({
      pipelines: inScope(context, funnels.list(context)).toReversed(),
    })),

    serve('POST /ads-manager/pipelines', { body: scopedBody(funnelInput.entries) }, (context) => {
      // The client id goes no further than the request: what is logged and stored is the rest of
      // the body.
      const { clientId: _chosen, ...input } = context.body;
      const { platform } = getInScope(context, accounts, input.adAccountId);
      // Looked up only for the scope check, since the result is dropped. The id matters later,
      // when a run counts that campaign's clicks as newcomers.
      if (input.campaignId) getInScope(context, campaigns, input.campaignId);
      logActivity(context, 'Funnel created', input);
      return funnels.insert(context, { ...input, platform });
    }),

    serve(
      'POST /ads-manager/pipelines/:pipelineId/status',
      { body: scopedBody({ status: v.picklist(['running', 'paused']) }) },
      (context) => {
        const { status } = context.body;
        // The lookup runs while the log's arguments are built, so it comes before the update
        // below.
        logActivity(context, status === 'running' ? 'Funnel started' : 'Funnel paused', named(context));
        return funnels.update(context, context.params.pipelineId, { status });
      },
    ),

    serve('POST /ads-manager/pipelines/:pipelineId/run', onlyScope, (context) => {
      // A run by hand does not look at the status or the journey; the due work does.
      const funnel = named(context);
      logActivity(context, 'Funnel run', funnel);
      return { advanced: runFunnel(context, funnel) };
    }),

    serve('GET /ads-manager/pipelines/:pipelineId/events', (context) => ({
      events: funnelEvents.latest(context, 30, { pipelineId: named(context).pipelineId }),
    })),

    serve('POST /ads-manager/journeys/video-sequence', { body: storyBody }, (context) =>
      createStory(context, context.body),
    ),
    serve('POST /ads-manager/journeys/follow', { body: followBody }, (context) =>
      createFollowJourney(context, context.body),
    ),
    serve('POST /ads-manager/journeys/:pipelineId/publish', onlyScope, (context) =>
      publishStory(context, named(context)),
    ),
    serve('POST /ads-manager/journeys/:pipelineId/sync', onlyScope, (context) => syncContacts(context, named(context))),
  ],
});
