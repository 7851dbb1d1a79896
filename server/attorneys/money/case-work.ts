import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Activity, BillingStatus } from '#contract/attorneys/case-records.ts';
import { USUAL_HOURLY_RATE } from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { can, requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { type Billed, expenses, financeLinks, timeEntries } from '../cases/case-file-records.ts';

/** Whether an invoice holds the work that it was drafted from. */
const stands = (invoice: AccountingDocument | undefined) =>
  invoice !== undefined && invoice.status !== 'voided' && !invoice.deletedAt;

/** Work is billed for as long as it is on an invoice that stands: voiding that, or removing the line, frees it. */
function billingStatusOf(
  context: TenantContext,
  workId: string,
  { invoiceId, hasOwnLine, isWrittenOff }: Billed,
): BillingStatus {
  if (isWrittenOff) return 'written_off';
  const invoice = documents.find(context, invoiceId);
  const isOnIt = !hasOwnLine || invoice?.lines.some(({ sourceRecordId }) => sourceRecordId === workId);
  return stands(invoice) && isOnIt ? 'on_invoice' : 'unbilled';
}

export function workOn(context: TenantContext, matterId: string) {
  return {
    timeEntries: timeEntries
      .list(context, { matterId }, { orderBy: 'startedAt', descending: true })
      .map((entry) => ({ ...entry, billingStatus: billingStatusOf(context, entry.timeEntryId, entry) })),
    expenses: expenses
      .list(context, { matterId }, { orderBy: 'incurredAt', descending: true })
      .map((expense) => ({ ...expense, billingStatus: billingStatusOf(context, expense.expenseId, expense) })),
  };
}

/** The minutes of a billable activity are time of its case, at the rate at which the member last worked on it. */
export function billActivity(context: MemberContext, activity: Activity): void {
  const {
    matterId,
    billable,
    durationMinutes: minutes,
    purpose: narrative = '',
    occurredAt: startedAt = '',
  } = activity;
  if (!matterId || !billable || !minutes) return;
  const { userId } = context;
  const [last] = timeEntries.list(context, { matterId, userId }, { descending: true });
  const rateSnapshot = last?.rateSnapshot ?? USUAL_HOURLY_RATE;
  timeEntries.insert(context, { matterId, userId, narrative, minutes, rateSnapshot, billable, startedAt });
}

/** What was entered wrongly is written off, and entered again as it should be. Others' work is for whoever bills it. */
export function writeOff(context: MemberContext, matterId: string, workId: string): void {
  const entry = timeEntries.find(context, workId);
  const work = entry ?? expenses.find(context, workId);
  if (work?.matterId !== matterId) refuseAsMissing(entry ? 'time entry' : 'case expense');
  if (!can(context, firmRoles.right('time.write')) || entry?.userId !== context.userId)
    requirePermission(context, firmRoles.right('billing.write'));
  if (billingStatusOf(context, workId, work) === 'on_invoice')
    refuse(409, 'work_on_invoice', [
      'This work is on an invoice. Remove its line there first.',
      'Kazi hii iko kwenye ankara. Ondoa kwanza mstari wake huko.',
    ]);
  if (entry) timeEntries.update(context, workId, { isWrittenOff: true });
  else expenses.update(context, workId, { isWrittenOff: true });
}

const workOnLines = ({ lines }: AccountingDocument) => lines.flatMap(({ sourceRecordId }) => sourceRecordId ?? []);

/** What an invoice charges that it did not charge before. */
function workAdded(context: TenantContext, before: AccountingDocument, after: AccountingDocument): string[] {
  if (!stands(after)) return [];
  if (stands(before)) return workOnLines(after).filter((workId) => !workOnLines(before).includes(workId));
  const { invoiceId } = after;
  const { workIds = [] } = financeLinks.findBy(context, { accountingInvoiceId: invoiceId, kind: 'invoice' }) ?? {};
  return [...workIds, ...workOnLines(after)];
}

/** An invoice that comes back, or gets a removed line back, must not charge what was billed or written off meanwhile. */
export function requireWorkUnclaimed(
  context: TenantContext,
  before: AccountingDocument,
  after: AccountingDocument,
): void {
  const isTaken = (workId: string) => {
    const work = timeEntries.find(context, workId) ?? expenses.find(context, workId);
    return work?.isWrittenOff === true || work?.invoiceId !== after.invoiceId;
  };
  if (workAdded(context, before, after).some(isTaken))
    refuse(409, 'work_billed_again', [
      'The work on this invoice has been put on another invoice or written off since.',
      'Kazi ya ankara hii imeshawekwa kwenye ankara nyingine au malipo yake yamesamehewa.',
    ]);
}
