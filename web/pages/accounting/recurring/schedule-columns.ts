/*
 * Words and draws what the tables show of a schedule: its source, cycle, billing dates and status.
 * Both recurring lists use the cycle text, the next date and the status badge, so a change here
 * shows in both. The source text alone looks beyond the schedule, filling gaps from the invoices
 * that the page has already loaded.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule, ScheduleStatus } from '#contract/accounting/recurring-schedule.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { listedInvoices } from '../invoices/listed-invoices.ts';
import { billingCycles } from './schedule-values.ts';

/**
 * Eight hexadecimal digits and a hyphen, as a UUID begins. 'INV-0042' does not match and is kept
 * as a number.
 */
const RECORD_ID = /^[\da-f]{8}-/i;

function listedInvoice(invoiceId: string): AccountingDocument | undefined {
  // Looks only at what is already there: `peek` reads a signal without subscribing to it, and
  // while the invoices are not loaded the answer is undefined.
  const invoices = listedInvoices.current.state.peek();
  if (invoices.status !== 'loaded') return undefined;
  // The loaded data comes in two shapes, an object with `rows` or the plain array.
  const rows = 'rows' in invoices.data ? invoices.data.rows : invoices.data;
  return rows.find((invoice) => invoice.invoiceId === invoiceId);
}

/**
 * The number, the customer and the first item of what a schedule repeats. A record id is no number.
 * What a schedule does not say itself comes from the list of invoices, where the page has it.
 */
export function recurringSourceText({ sourceInvoiceId, sourceLabel, ...schedule }: RecurringSchedule): string {
  const reference = schedule.sourceReferenceNumber?.trim() ?? '';
  const number = RECORD_ID.test(reference) ? '' : reference;
  const { sourceCustomerName: customer, sourceDescription: item } = schedule;
  // The list is searched only if the schedule lacks one of the three; a reference that looks like
  // a record id counts as lacking.
  const invoice = number && customer && item ? undefined : listedInvoice(sourceInvoiceId);
  const parts = [
    number || (RECORD_ID.test(invoice?.referenceNumber ?? '') ? '' : invoice?.referenceNumber),
    customer || invoice?.customerName,
    item || invoice?.lines[0]?.itemName,
  ];
  // The Set drops a part that repeats another, such as an item named like the customer. When no
  // part is left, the schedule's label is used, and after it the word for an invoice.
  return dotted(...new Set(parts.map((part) => part?.trim()))) || sourceLabel || WORDS.invoice();
}

export function scheduleStatus(status: ScheduleStatus): BadgeLook {
  const looks = {
    active: { label: lang('Active', 'Inaendelea'), tone: 'success' },
    paused: { label: lang('Paused', 'Imesitishwa'), tone: 'warning' },
    cancelled: { label: lang('Cancelled', 'Imeghairiwa'), tone: 'neutral' },
  } as const;
  // A status outside the three is shown as its raw value, without a tone.
  return looks[status] ?? { label: status };
}

export function cycleText({ billingCycle, customDays = 0 }: RecurringSchedule): string {
  // A custom cycle is worded from its day count, taken as 0 when undefined. Another cycle uses its
  // label, or its raw value if billingCycles does not know it.
  if (billingCycle === 'custom') return lang(`Every ${counted(customDays, 'day')}`, `Kila siku ${customDays}`);
  return billingCycles().find(({ value }) => value === billingCycle)?.label ?? billingCycle;
}

export function nextBillingColumn(header: string): Column<RecurringSchedule> {
  // A cancelled schedule keeps its row but shows no next date, even if one is still stored. The
  // last error appears as the detail and turns the cell to the danger tone.
  return dateColumn(header, ({ status, nextBillingAt }) => (status === 'cancelled' ? '' : nextBillingAt), {
    detail: ({ lastError }) => lastError,
    tone: ({ lastError }) => Boolean(lastError) && 'danger',
  });
}

export function cycleColumns(): Column<RecurringSchedule>[] {
  return [
    textColumn(lang('Cycle', 'Mzunguko'), cycleText, { nowrap: true }),
    nextBillingColumn(lang('Next Billing', 'Inayofuata')),
    dateColumn(lang('Last Billed', 'Iliyopita'), (schedule) => schedule.lastBilledAt),
  ];
}

export function scheduleStatusColumn(): Column<RecurringSchedule> {
  return badgeColumn(WORDS.status(), ({ status }) => scheduleStatus(status));
}
