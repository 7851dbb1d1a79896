/*
 * Works out where a project stands from its stored records: totals, progress, stages, what blocks
 * handover, and a timeline. Nothing is written here and no result is kept, so a changed claim,
 * task or cost shows at the next call. The functions take a project or its id as given and ask for
 * no rights; the routes must open the project first and hide what the member may not see.
 */
import { roundMoney, sumBy } from '#contract/money.ts';
import { awaitsDecision, currentBudget, isPriced } from '#contract/teamwork/project-money.ts';
import { isOpenSnag } from '#contract/teamwork/project-site.ts';
import type { PROJECT_STAGES } from '#contract/teamwork/project-words.ts';
import type { HandoverCheck, Project, ProjectEvent, ProjectFigures, ProjectStage } from '#contract/teamwork/project.ts';
import { projectProgress } from '#contract/teamwork/task-plan.ts';
import { isOpenTask } from '#contract/teamwork/task-state.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { isShown } from '../task-access.ts';
import { tasks } from '../tasks.ts';
import { actualCost } from './project-costs.ts';
import { boqItems, budgetLines, claims, diaryEntries, snags, variations } from './project-records.ts';

/**
 * Goes by the present status, so a certified claim that is later rejected drops out of the total.
 */
export function certifiedTotal(context: TenantContext, projectId: string): number {
  return roundMoney(sumBy(claims.list(context, { projectId, status: 'certified' }), (claim) => claim.grossThisPeriod));
}

export function approvedTotal(context: TenantContext, projectId: string): number {
  return roundMoney(sumBy(variations.list(context, { projectId, status: 'approved' }), ({ value }) => value));
}

export function workFigures(context: TenantContext, { projectId }: Project): ProjectFigures {
  const planned = tasks.list(context, { projectId });
  return {
    percentComplete: projectProgress(planned),
    openTaskCount: planned.filter(isOpenTask).length,
    openSnagCount: snags.list(context, { projectId }).filter(isOpenSnag).length,
  };
}

/** Purchase orders carry no project, so committed cost is not known and stays unset. */
export function moneyFigures(context: TenantContext, { projectId, contractValue, costBudget }: Project) {
  const approvedVariations = approvedTotal(context, projectId);
  // An unset contract value is kept apart from 0: without it both the revised contract and the
  // profit stay undefined. With 1,000,000 in contract, 150,000 in approved variations and 900,000
  // in cost, the revised contract is 1,150,000 and the profit 250,000.
  const revisedContract = contractValue === undefined ? undefined : roundMoney(contractValue + approvedVariations);
  // Once a project has budget lines, their sum replaces costBudget, even if that sum is 0. The two
  // are never added together.
  const lines = budgetLines.list(context, { projectId });
  const cost = actualCost(context, projectId);
  return {
    approvedVariations,
    revisedContract,
    budget: lines.length > 0 ? roundMoney(sumBy(lines, currentBudget)) : costBudget,
    certifiedTotal: certifiedTotal(context, projectId),
    actualCost: cost,
    profit: revisedContract === undefined ? undefined : roundMoney(revisedContract - cost),
  };
}

/** The stage after the furthest one reached is the active one. */
export function stagesOf(context: TenantContext, project: Stored<Project>): ProjectStage[] {
  const { projectId } = project;
  const planned = tasks.list(context, { projectId });
  const priced = boqItems.list(context, { projectId }).find(isPriced);
  const [firstDay] = diaryEntries.list(context, { projectId }, { orderBy: 'entryDate', limit: 1 });
  const certified = claims.findBy(context, { projectId, status: 'certified' });
  // Progress can be undefined, which counts here as not started.
  const progress = projectProgress(planned) ?? 0;
  // The order of this list is the order of the stages, and the position of an entry decides its
  // state below. 'Set up' is always reached, so a furthest stage always exists. 'Work finished'
  // asks for at least one task, because an empty plan has no open tasks either.
  const milestones: { label: keyof typeof PROJECT_STAGES; reached: boolean; at?: string | undefined }[] = [
    { label: 'Set up', reached: true, at: project.startDate || project.createdAt },
    { label: 'Priced', reached: Boolean(priced) },
    { label: 'Work started', reached: Boolean(firstDay) || progress > 0, at: firstDay?.entryDate },
    { label: 'First certificate', reached: Boolean(certified), at: certified?.certifiedAt },
    { label: 'Work finished', reached: planned.length > 0 && !planned.some(isOpenTask) },
    { label: 'Handed over', reached: project.status === 'completed' },
  ];
  // With 'Set up' and 'First certificate' reached but 'Priced' not, the furthest index is 3:
  // stages 0 to 3 are done, 4 is active and 5 is ahead. A skipped stage therefore counts as done,
  // with no date. After 'Handed over' no stage is active.
  const furthest = milestones.findLastIndex(({ reached }) => reached);
  return milestones.map(({ label, at }, index) => {
    if (index <= furthest) return { label, at, state: 'done' };
    return { label, state: index === furthest + 1 ? 'active' : 'ahead' };
  });
}

export function handoverCheck(context: TenantContext, projectId: string): HandoverCheck {
  const openSnags = snags.list(context, { projectId }).filter(isOpenSnag);
  // The filter runs before titles are copied into the blockers, so a task that isShown leaves out
  // is not named to this caller.
  const openTasks = tasks.list(context, { projectId }).filter(isOpenTask).filter(isShown(context));
  const openClaims = claims.list(context, { projectId }).filter(awaitsDecision);
  const blockers = [
    ...openSnags.map(({ description }) => ({ kind: 'snag', description })),
    ...openTasks.map(({ title }) => ({ kind: 'task', description: title })),
    ...openClaims.map(({ certificateNo }) => ({ kind: 'claim', description: certificateNo })),
  ];
  // The counts come from the same lists as the blockers, so they add up to the number of blockers.
  return {
    ready: blockers.length === 0,
    openSnagCount: openSnags.length,
    openTaskCount: openTasks.length,
    uncertifiedClaimCount: openClaims.length,
    blockers,
  };
}

/** Latest first. */
export function eventsOf(context: TenantContext, project: Stored<Project>): ProjectEvent[] {
  const { projectId } = project;
  // A missing date becomes an empty string, which keeps the sort from failing and puts the event
  // at the end.
  const event = (kind: ProjectEvent['kind'], at = '', text = ''): ProjectEvent => ({ kind, at, text });
  // Claims appear only while certified, but variations appear whatever their status. Dates are
  // compared as text, and some are bare days while others are full timestamps; a bare day comes
  // after the timestamps of that same day.
  return [
    event('created', project.startDate || project.createdAt, project.name),
    ...tasks
      .list(context, { projectId, status: 'completed' })
      .filter(isShown(context))
      .map((task) => event('task', task.completedAt, task.title)),
    ...claims
      .list(context, { projectId, status: 'certified' })
      .map((claim) => event('claim', claim.certifiedAt, claim.certificateNo)),
    ...variations.list(context, { projectId }).map((change) => event('variation', change.raisedAt, change.description)),
    ...diaryEntries.list(context, { projectId }).map((entry) => event('diary', entry.entryDate, entry.narrative)),
    ...snags.list(context, { projectId }).map((snag) => event('snag', snag.createdAt, snag.description)),
  ].sort((first, second) => second.at.localeCompare(first.at));
}
