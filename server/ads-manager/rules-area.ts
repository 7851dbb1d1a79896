/*
 * Serves the console's routes for automation rules, the proposals they lead to and the brand
 * briefs, and hands `runDueRules` to the platform as due work. A write checks scope or terms
 * first, then logs, then stores, so a request that is refused leaves neither a log line nor a
 * change. Both decisions on a proposal end in `settle`. Rules and proposals are listed through
 * `inScope`, while brand briefs are matched on the exact client.
 */
import * as v from 'valibot';
import { ruleInput } from '#contract/ads-manager/automation.ts';
import { longText, optionalText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { logActivity } from './activity-log.ts';
import { brandBriefs, rules } from './records.ts';
import { applyProposal, proposals, requireKnownTerms, runDueRules, runRule } from './rule-runs.ts';
import { type AdsContext, chosenClientId, getInScope, inScope, onlyScope, refuseAds, scopedBody } from './scope.ts';

/**
 * The limit of 100 counts phrases, not characters, and there is no lower limit, so an empty list
 * passes.
 */
const phrases = v.pipe(v.array(longText), v.maxLength(100));
const briefBody = scopedBody({
  brandBriefId: optionalText,
  voice: longText,
  audience: longText,
  dos: phrases,
  donts: phrases,
  valueProps: phrases,
});

/**
 * Decides a proposal once. Whatever is no longer open is refused with 409, so a proposal that was
 * applied cannot be applied again or dismissed afterwards.
 */
function settle(context: AdsContext, recId: string, status: 'applied' | 'dismissed') {
  const proposal = getInScope(context, proposals, recId);
  if (proposal.status !== 'open')
    refuseAds(409, 'ads_already_decided', [
      `This was ${proposal.status} already.`,
      `Pendekezo hili ${proposal.status === 'applied' ? 'limeshatumika' : 'limeshaondolewa'}.`,
    ]);
  // Comes before the status update: if applying throws, the lines below are not reached and the
  // proposal is not marked as applied here.
  if (status === 'applied') applyProposal(context, proposal);
  logActivity(context, `Proposal ${status}`, { ...proposal, name: proposal.title });
  return proposals.update(context, recId, { status });
}

export const adsRulesArea = defineArea({
  modules: ['ads_manager'],
  dueWork: [runDueRules],
  routes: [
    serve('GET /ads-manager/rules', (context) => ({ rules: inScope(context, rules.list(context)) })),

    serve('POST /ads-manager/rules', { body: scopedBody(ruleInput.entries) }, (context) => {
      // Runs before the log and the insert, so a rule it throws on is neither logged nor stored.
      requireKnownTerms(context.body);
      logActivity(context, 'Rule created', context.body);
      // `clientId` stands after the spread, so the id that `chosenClientId` has looked up replaces
      // the raw one from the body.
      return rules.insert(context, { ...context.body, clientId: chosenClientId(context), status: 'active' });
    }),

    serve('POST /ads-manager/rules/:ruleId/run', onlyScope, (context) => {
      const rule = getInScope(context, rules, context.params.ruleId);
      logActivity(context, 'Rule run', rule);
      return { run: runRule(context, rule) };
    }),

    serve(
      'POST /ads-manager/rules/:ruleId/status',
      { body: scopedBody({ status: v.picklist(['active', 'paused']) }) },
      (context) => {
        const { status } = context.body;
        // The arguments are evaluated first, so `getInScope` refuses another client's rule before
        // anything is logged or updated.
        logActivity(
          context,
          status === 'active' ? 'Rule started' : 'Rule paused',
          getInScope(context, rules, context.params.ruleId),
        );
        return rules.update(context, context.params.ruleId, { status });
      },
    ),

    serve('GET /ads-manager/recommendations', (context) => ({
      recommendations: inScope(context, proposals.list(context)).toReversed(),
    })),
    serve('POST /ads-manager/recommendations/:recId/apply', onlyScope, (context) =>
      settle(context, context.params.recId, 'applied'),
    ),
    serve('POST /ads-manager/recommendations/:recId/dismiss', onlyScope, (context) =>
      settle(context, context.params.recId, 'dismissed'),
    ),

    // The agency's own voice is not a client's, so here it sees only its own.
    serve('GET /ads-manager/brand-briefs', (context) => ({
      briefs: brandBriefs.list(context).filter(({ clientId }) => clientId === chosenClientId(context)),
    })),

    serve('POST /ads-manager/brand-briefs', { body: briefBody }, (context) => {
      // Both ids are taken out, so an update cannot move a brief to another client.
      const { brandBriefId, clientId: _chosen, ...brief } = context.body;
      logActivity(context, 'Brand voice saved', { name: brief.voice });
      return brandBriefId
        ? brandBriefs.update(context, getInScope(context, brandBriefs, brandBriefId).brandBriefId, brief)
        : brandBriefs.insert(context, { ...brief, clientId: chosenClientId(context) });
    }),
  ],
});
