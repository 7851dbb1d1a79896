/*
 * Serves what a project is planned to cost and what it has cost: its boq items, its budget lines
 * and the journal entries tagged to it. Handlers open the project with the right they need before
 * they change its records, while listing costs without a project asks for tag_cost alone.
 */
import * as v from 'valibot';
import {
  type BoqItem,
  boqItemInput,
  budgetInput,
  currentBudget,
  valueOfWork,
} from '#contract/teamwork/project-money.ts';
import { UNTAGGED } from '#contract/teamwork/project.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { defineArea } from '#server/platform/area.ts';
import { branchesInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { openProject, projectRights, requireProjectOnCost, requireRight } from './project-access.ts';
import { findCosts, retagEntry } from './project-costs.ts';
import { boqItems, budgetLines, projects, requireBookable } from './project-records.ts';

const MOST_ENTRIES = 200;

/**
 * A null projectId stands for no project; an empty list of entries is refused.
 */
const retagInput = v.object({
  journalEntryIds: v.pipe(v.array(v.string()), v.nonEmpty()),
  projectId: v.nullable(v.string()),
});

const withoutRate = (item: BoqItem): BoqItem => ({ ...item, rate: undefined });

/** The cost that carries no project is the whole company's spending, which only those who tag it may read. */
function listedCost(context: MemberContext, projectId: string, search: string | undefined) {
  const scope = { branchIds: branchesInView(context, 'all'), search };
  if (projectId !== UNTAGGED) {
    openProject(context, projectId, 'view_cost');
    return findCosts(context, { ...scope, projectId }, MOST_ENTRIES);
  }
  requireRight(context, 'tag_cost');
  return findCosts(context, { ...scope, isUntagged: true }, MOST_ENTRIES);
}

function retag(context: MemberContext, { journalEntryIds, projectId }: v.InferOutput<typeof retagInput>): number {
  requireRight(context, 'tag_cost');
  if (projectId) openProject(context, projectId, 'tag_cost');
  else requireProjectOnCost(context, projectId);
  const branchIds = branchesInView(context, 'all');
  // The set drops repeated ids, so a repeated entry counts once. Every id is looked up before the
  // first change, and one that is not found within the branches in view refuses the request.
  // Entries already on the target are left out: with a on P1 and b on P2, moving both to P2
  // touches a and returns 1.
  const moving = [...new Set(journalEntryIds)]
    .map((journalEntryId) => listEntries(context, { journalEntryId, branchIds })[0] ?? refuseAsMissing('journal entry'))
    .filter((entry) => entry.projectId !== projectId);
  for (const entry of moving) {
    // Taking a cost away from a project needs the same right there as giving it to the target.
    const carried = projects.find(context, entry.projectId ?? undefined);
    if (carried) openProject(context, carried.projectId, 'tag_cost');
    retagEntry(context, entry, projectId);
  }
  return moving.length;
}

export const budgetArea = defineArea({
  modules: ['teamwork'],
  routes: [
    serve('GET /teamwork/projects/:projectId/boq', (context) => {
      const { projectId } = openProject(context, context.params.projectId);
      // A member who may open the project but holds neither right gets the items with the rate
      // left out.
      const seesRates = projectRights(context)(projectId).some(
        (right) => right === 'view_cost' || right === 'set_budget',
      );
      const items = boqItems.list(context, { projectId });
      return { items: seesRates ? items : items.map(withoutRate) };
    }),

    serve('POST /teamwork/projects/:projectId/boq', { body: boqItemInput }, (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'set_budget');
      requireBookable(valueOfWork(context.body));
      return reply(201, { item: boqItems.insert(context, { ...context.body, projectId }) });
    }),

    serve('PUT /teamwork/boq/:boqItemId', { body: boqItemInput }, (context) => {
      // The path names no project, so the stored item tells which one the caller must have the
      // right to change.
      const stored = boqItems.get(context, context.params.boqItemId);
      const { boqItemId, projectId } = stored;
      openProject(context, projectId, 'set_budget');
      // Checked on the merged item, so that the value tested is the one the item will have once
      // the update is stored.
      requireBookable(valueOfWork({ ...stored, ...context.body }));
      return { item: boqItems.update(context, boqItemId, context.body) };
    }),

    serve('GET /teamwork/projects/:projectId/budget', (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'view_cost');
      return { lines: budgetLines.list(context, { projectId }) };
    }),

    serve('PUT /teamwork/projects/:projectId/budget', { body: budgetInput }, (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'set_budget');
      // Lines that the body leaves out stay as they are. A known cost code keeps its first
      // budgetAmount and takes the new figure as revisedAmount: 500 stored and 700 sent leaves 500
      // and 700. An unchanged figure writes nothing.
      for (const { costCode, budgetAmount } of context.body.lines) {
        const line = budgetLines.findBy(context, { projectId, costCode });
        if (!line) budgetLines.insert(context, { projectId, costCode, budgetAmount });
        else if (currentBudget(line) !== budgetAmount)
          budgetLines.update(context, line.id, { revisedAmount: budgetAmount });
      }
      return { ok: true };
    }),

    serve('GET /teamwork/projects/cost-entries', (context) => {
      const { projectId = UNTAGGED, search } = context.query;
      return listedCost(context, projectId, search);
    }),

    serve('POST /teamwork/projects/cost-entries/retag', { body: retagInput }, (context) => ({
      journalEntriesMatched: retag(context, context.body),
    })),
  ],
});
