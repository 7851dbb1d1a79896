import type { OfTenant } from '../requests.ts';
import type { RecurringSchedule, ScheduleChanges, ScheduleInput } from './recurring-schedule.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** Those of invoices, bills and expenses alike. */
    'GET /accounting/recurring-invoices': { query: OfTenant; reply: { recurringInvoices?: RecurringSchedule[] } };
    /** A document that already recurs is answered with status 200, and keeps the schedule it has. */
    'POST /accounting/invoices/:invoiceId/recurring': { body: OfTenant & ScheduleInput };
    'PUT /accounting/recurring-invoices/:recurringId': { body: ScheduleChanges };
    'DELETE /accounting/recurring-invoices/:recurringId': {};
  }
}
