import { effect } from '@preact/signals';
import { isPayable } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { memberJson } from '#core/storage/tenant-storage.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { accountingData } from '../accounting-api.ts';
import { isCashierHere } from '../frame/cashier-view.ts';

/** Those of invoices, bills and expenses alike. */
export const schedules = accountingData.list('GET /accounting/recurring-invoices', 'recurringInvoices?');

export interface Replacement {
  /** The schedule that is to end. */
  former: string;
  /** The document that the next one repeats. */
  source: string;
  isPaused: boolean;
}

/** What this member began, and the server was not yet seen to finish. */
export const replacements = memberJson<Replacement[]>('vexla-schedule-replacements:');

effect(() => {
  const listed = schedules.data;
  if (!listed || !replacements.read()?.length) return;
  import('./schedule-requests.ts')
    .then(({ finishReplacements }) => finishReplacements(listed))
    .catch((error: unknown) => console.warn('[recurring] a former schedule may still run', error));
});

const isRunning =
  ({ invoiceId }: AccountingDocument) =>
  ({ sourceInvoiceId, status }: RecurringSchedule) =>
    sourceInvoiceId === invoiceId && status !== 'cancelled';

const mayRecur = ({ documentType }: AccountingDocument) => isPayable(documentType) && !isCashierHere();

/** The schedules that repeat these documents. None where they cannot be read. */
export async function runningSchedules(documents: readonly AccountingDocument[]): Promise<RecurringSchedule[]> {
  const sources = documents.filter(mayRecur);
  const listed = sources.length > 0 && (await schedules.load());
  return listed && listed.ok ? sources.flatMap((source) => listed.data.find(isRunning(source)) ?? []) : [];
}

/** Whether a draft is only the pattern of what its schedule issues. Read while drawing, it follows the schedules. */
export function isPattern(document: AccountingDocument): boolean {
  return document.status === 'draft' && mayRecur(document) && Boolean(schedules.data?.some(isRunning(document)));
}

/** The copies are billed and paid. Issued or paid itself, the pattern would count a month twice. */
export async function refusePattern(document: AccountingDocument): Promise<boolean> {
  const isRefused = document.status === 'draft' && (await runningSchedules([document])).length > 0;
  if (isRefused)
    toast(
      lang(
        `${document.referenceNumber} is the pattern of a recurring document. Its schedule issues the copies.`,
        `${document.referenceNumber} ni kiolezo cha hati inayojirudia. Ratiba yake hutoa nakala.`,
      ),
      'error',
    );
  return isRefused;
}
