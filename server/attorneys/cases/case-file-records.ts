import type {
  CaseExpense,
  Compliance,
  Engagement,
  Filing,
  FinanceLink,
  HearingReport,
  Litigation,
  TimeEntry,
  TimelineItem,
  TrustIntent,
} from '#contract/attorneys/case-records.ts';
import { now } from '#contract/clock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineFirmRecords, type WithId } from '../firm-records.ts';

type OfCase<Row> = Row & { matterId: string };

/**
 * Work names the invoice that last took it. With `hasOwnLine` it is billed for as long as a line there names it; work
 * that was billed before lines did so stays with its invoice.
 */
export interface Billed {
  invoiceId?: string;
  hasOwnLine?: boolean;
  isWrittenOff?: boolean;
}

export const litigations = defineFirmRecords<OfCase<Litigation>, 'matterId'>('litigation profile', 'matterId');
/** `renewalDay` is the day of the month that a renewal keeps to, also after a shorter month. */
export const compliances = defineFirmRecords<
  OfCase<Compliance & { complianceId: string; renewalDay?: number | undefined }>,
  'complianceId'
>('compliance profile', 'complianceId', 'matterId');
export const filings = defineFirmRecords<Filing, 'filingId'>('filing', 'filingId', 'matterId');
export const hearingReports = defineFirmRecords<HearingReport, 'reportId'>('hearing report', 'reportId', 'matterId');
export const engagements = defineFirmRecords<WithId<Engagement>, 'id'>('engagement', 'id', 'matterId');
export const timeline = defineFirmRecords<WithId<TimelineItem>, 'id'>('timeline item', 'id', 'matterId');
export const timeEntries = defineFirmRecords<TimeEntry & Billed, 'timeEntryId'>(
  'time entry',
  'timeEntryId',
  'matterId',
);
export const expenses = defineFirmRecords<CaseExpense & Billed, 'expenseId'>('case expense', 'expenseId', 'matterId');

/** `paymentId` is the invoice's payment that the money made. */
export const trustIntents = defineFirmRecords<TrustIntent & { paymentId?: string | undefined }, 'trustIntentId'>(
  'trust intent',
  'trustIntentId',
  'matterId',
);

/** `workIds` are the time entries and expenses of an invoice whose lines do not name them. */
export const financeLinks = defineFirmRecords<
  FinanceLink & { workIds?: string[]; trustIntentId?: string },
  'financeLinkId'
>('finance link', 'financeLinkId', 'matterId');

export function noteOnTimeline(
  context: TenantContext,
  matterId: string,
  item: Omit<TimelineItem, 'matterId' | 'occurredAt'>,
): void {
  timeline.insert(context, { ...item, matterId, occurredAt: now().toISOString() });
}
