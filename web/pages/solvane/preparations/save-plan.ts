import type { Plan } from '#contract/solvane/plan.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { readSettings, saveSettings, type Workspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';
import { planOf } from './plan-rules.ts';

/** One of the plan's lists as it is stored now. */
export const readPlanned =
  <List extends keyof Plan>(workspace: Workspace, list: List) =>
  async (): Promise<Result<Plan[List]>> =>
    mapResult(await readSettings(workspace), ({ maandalizi }) => planOf(maandalizi)[list]);

type PlanChange = (plan: Plan) => Partial<Plan>;

export const shownPlan = ({ event }: Workspace) => planOf(event.settings?.maandalizi);

/** The change is given the plan as it is stored now. */
export function savePlan(workspace: Workspace, change: PlanChange, headers?: Record<string, string>): Promise<Result> {
  return saveSettings(
    workspace,
    ({ maandalizi }) => {
      const plan = planOf(maandalizi);
      return { maandalizi: { ...plan, ...change(plan), updatedAt: new Date().toISOString() } };
    },
    headers,
  );
}

/** For a change without a form: asks if there is a question, saves, and says how it went. */
export function changePlan(workspace: Workspace, change: PlanChange, confirm?: string): Promise<boolean> {
  return runRequest({ confirm, request: () => savePlan(workspace, change), success: EVENT_WORDS.saved() });
}

/** In the place of its namesake by id, else at the end. */
export function withRecord<Row extends { id: string }>(rows: readonly Row[], record: Row): Row[] {
  return rows.some(({ id }) => id === record.id)
    ? rows.map((row) => (row.id === record.id ? record : row))
    : [...rows, record];
}

/** Like `withRecord`, but what another organiser has changed since the form opened on `before` stays. */
export function withEdited<Row extends { id: string }>(
  rows: readonly Row[],
  before: Row | undefined,
  after: Row,
): Row[] {
  const stored = before && rows.find(({ id }) => id === after.id);
  return withRecord(rows, stored ? { ...stored, ...changedFields(before, after) } : after);
}

export function withoutRecord<Row extends { id: string }>(rows: readonly Row[], id: string): Row[] {
  return rows.filter((row) => row.id !== id);
}
