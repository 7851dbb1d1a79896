import type { OfTenant } from '../requests.ts';
import type { RecurringSchedule, ScheduleChanges, ScheduleInput } from './recurring-schedule.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Those of invoices, bills and expenses alike. Production: one that falls due after its document, customer or supplier
     * was deleted becomes `paused`, with the reason in `lastError`, which resuming clears. An invoice that is e-mailed
     * names the present payment details where it holds a copy of one of the settings' `formerPaymentDetails`. A line whose
     * item was deleted sells the one that bears its name by then.
     */
    'GET /accounting/recurring-invoices': { query: OfTenant; reply: { recurringInvoices?: RecurringSchedule[] } };
    /**
     * A document that already recurs is answered with status 200, and keeps the schedule it has. Without a `startDate`, a
     * draft is billed from its own date. Production: our own server ends the schedule that `replaces` names in the same
     * step, so that no month is billed twice or left out. The page ends one that is still running afterwards. Our own also
     * refuses to issue or pay a draft while its schedule runs, and says in `lastError` that a source was deleted or voided.
     */
    'POST /accounting/invoices/:invoiceId/recurring': { body: OfTenant & ScheduleInput };
    'PUT /accounting/recurring-invoices/:recurringId': { body: ScheduleChanges };
    'DELETE /accounting/recurring-invoices/:recurringId': {};
  }
}
