/*
 * Registers the routes of contract farming: one POST that applies an action, and GETs that list
 * records or build the workspace and the trace. The body of the POST has to fit actionInput before
 * its type and details reach applyAction. The workspace and the trace are each worked out from one
 * result of readScheme, while the lists come straight from their collections. Apart from the
 * farmers, the lists are reversed, so the last record of a collection comes first in the reply.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { ACTION_TYPES } from '#contract/farming/scheme.ts';
import { WORKSPACE_VIEWS } from '#contract/farming/workspace.ts';
import { longText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { keptRecords } from '../farming-rights.ts';
import { applyAction } from './apply-action.ts';
import { readScheme } from './scheme-figures.ts';
import { contracts, farmers, inputIssues, intakes, settlements, visits } from './scheme-records.ts';
import { withWorth } from './settlement-books.ts';
import { traceChain } from './traceability.ts';
import { workspaceOf } from './workspace.ts';

const MOST_DETAILS = 40;

/**
 * Only the size of the details is bounded here, not their names: a misspelt field passes this
 * check and is left for the action to deal with.
 */
const actionInput = v.object({
  actionType: v.picklist(ACTION_TYPES),
  details: v.pipe(v.record(v.pipe(v.string(), v.maxLength(80)), longText), v.maxEntries(MOST_DETAILS)),
});

function viewNamed(primary: string, secondary: string) {
  // An unknown primary finds no entry, and the two defaults turn that into an empty list, so it is
  // refused in the same way as an unknown secondary.
  const [, views = []] = Object.entries(WORKSPACE_VIEWS).find(([name]) => name === primary) ?? [];
  return (
    views.find((view) => view === secondary) ??
    refuse(400, 'unknown_view', ['There is no such view.', 'Mwonekano huo haupo.'])
  );
}

defineArea({
  modules: ['contract_farming'],
  routes: keptRecords([
    serve('POST /contract-farming/actions', { body: actionInput }, (context) => ({
      record: applyAction(context, context.body.actionType, context.body.details),
    })),
    serve('GET /contract-farming/farmers', (context) => ({ farmers: farmers.list(context) })),
    serve('GET /contract-farming/contracts', (context) => ({ contracts: contracts.list(context).toReversed() })),
    serve('GET /contract-farming/input-issues', (context) => ({ inputIssues: inputIssues.list(context).toReversed() })),
    serve('GET /contract-farming/visits', (context) => ({ visits: visits.list(context).toReversed() })),
    serve('GET /contract-farming/intakes', (context) => ({ intakes: intakes.list(context).toReversed() })),
    serve('GET /contract-farming/settlements', (context) => {
      // Without a status in the query nothing is filtered out, and a status that no settlement has
      // gives an empty list, not a refusal. The worth is added after the filter, so it is worked
      // out just for the settlements in the reply.
      const wanted = context.query.status;
      return {
        settlements: listInView(context, settlements)
          .filter(({ status }) => !wanted || status === wanted)
          .map((settlement) => withWorth(context, settlement))
          .toReversed(),
      };
    }),
    serve('GET /contract-farming/workspace', (context) => {
      // The defaults apply one by one: a query with primary=farmers alone asks for the pair
      // farmers and overview, which viewNamed refuses unless farmers lists such a view.
      const { primary = 'overview', secondary = 'overview', role = '' } = context.query;
      return { primary, secondary, ...workspaceOf(readScheme(context), viewNamed(primary, secondary), role) };
    }),
    serve('GET /contract-farming/traceability', (context) => {
      const { entityType = 'farmer', entityId = '' } = context.query;
      return { chain: traceChain(readScheme(context), entityType, entityId), generatedAt: now().toISOString() };
    }),
  ]),
});
