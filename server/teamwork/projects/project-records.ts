/*
 * Defines the stored collections and company settings that the project code shares, with two small
 * rules for new records. Rows other than the project itself are tied to it by a projectId that
 * callers pass when they list, so removing a project means removing its rows collection by
 * collection. nextInProject numbers new records and requireBookable caps their value.
 */
import { MAX_AMOUNT } from '#contract/money.ts';
import type { Noun, TableWords } from '#contract/record-names.ts';
import type { BoqItem, BudgetLine, Claim, Variation } from '#contract/teamwork/project-money.ts';
import type { ProjectSettings } from '#contract/teamwork/project-roles.ts';
import type { DiaryEntry, SiteResource, Snag } from '#contract/teamwork/project-site.ts';
import type { Project } from '#contract/teamwork/project.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { nextCount } from '#server/platform/store/counters.ts';

const named = (name: TableWords, noun: Noun) => ({ name: `teamwork-${name}`, module: 'teamwork', noun }) as const;

export const projects = defineCollection<Project, 'projectId'>({
  ...named('projects', 'project'),
  idField: 'projectId',
});

export const boqItems = defineCollection<BoqItem, 'boqItemId'>({
  ...named('boq', 'priced item'),
  idField: 'boqItemId',
});

/**
 * The added id and projectId let budget lines be listed by project and removed one at a time.
 */
export const budgetLines = defineCollection<BudgetLine & { id: string; projectId: string }, 'id'>({
  ...named('budget-lines', 'budget line'),
  idField: 'id',
});

export const claims = defineCollection<Claim, 'claimId'>({ ...named('claims', 'claim'), idField: 'claimId' });

export const variations = defineCollection<Variation, 'variationId'>({
  ...named('variations', 'variation'),
  idField: 'variationId',
});

export const resources = defineCollection<SiteResource, 'resourceId'>({
  ...named('resources', 'resource'),
  idField: 'resourceId',
});

export const diaryEntries = defineCollection<DiaryEntry, 'diaryId'>({
  ...named('site-diary', 'diary entry'),
  idField: 'diaryId',
});

export const snags = defineCollection<Snag, 'snagId'>({ ...named('snags', 'snag'), idField: 'snagId' });

export const projectSettings = defineCompanyValue<ProjectSettings>(
  'teamwork-project-settings',
  { customRoles: [], requireProjectOnCost: false },
  { module: 'teamwork' },
);

/** Each project counts its own: IPC-001, VO-001, SNG-001. */
export function nextInProject(context: TenantContext, projectId: string, prefix: string): string {
  // The key joins project and prefix, so certificates and variations count apart within one
  // project. A count of 7 gives 007, while 1000 keeps its four digits, since padding never
  // shortens.
  return `${prefix}-${String(nextCount(context, `${projectId}:${prefix}`)).padStart(3, '0')}`;
}

/** A claim of the work must still fit in an invoice. */
export function requireBookable(value = 0): void {
  // A missing value counts as 0 and passes, and a value equal to MAX_AMOUNT is still accepted.
  if (value > MAX_AMOUNT)
    refuse(400, 'amount_too_large', [
      'Quantity times rate is more than can be invoiced.',
      'Idadi mara bei inazidi kiasi kinachoweza kuwekwa kwenye ankara.',
    ]);
}
