import { dayOfBound } from '#contract/ledger/report-period.ts';
import { branchesInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { LedgerScope } from './journal-tables.ts';

type ReportRequest = Partial<Record<'periodStart' | 'periodEnd' | 'branchId' | 'projectId', string>>;

function dayOf(bound: string | undefined): string | undefined {
  if (!bound) return undefined;
  const day = dayOfBound(bound);
  return Number.isNaN(Date.parse(day))
    ? refuse(400, 'invalid_period', ['The period is not valid.', 'Kipindi si sahihi.'])
    : day;
}

/** The part of the books that a report request asks for, within the member's branches. */
export function reportScope(context: MemberContext, request: ReportRequest): LedgerScope {
  return {
    from: dayOf(request.periodStart),
    to: dayOf(request.periodEnd),
    branchIds: branchesInView(context, request.branchId),
    projectId: request.projectId || undefined,
  };
}
