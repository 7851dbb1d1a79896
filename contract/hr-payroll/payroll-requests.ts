import type { OfTenant } from '../requests.ts';
import type { PayrollSettings } from './hr-settings.ts';
import type { StatutoryDefaults, StatutoryPack, StatutoryRates } from './pay-rules.ts';
import type { IssuedPayslip, NewPayrollRun, PayslipSending, RemittanceCalendar, ServedRun } from './payroll-run.ts';

type Rates = Record<keyof StatutoryRates, number | null>;

/** A rate that was left empty is null or absent. */
export type ServedDefaults = Partial<Rates> & { nssfEmployeeShare?: string };

declare module '#contract/requests.ts' {
  interface Requests {
    /** Newest first. */
    'GET /hr-payroll/payroll-runs': { query: OfTenant; reply: { payrollRuns?: ServedRun[] } };
    /**
     * Production: a draft follows HR's records until it is processed, here and in the list: pay, unpaid leave, joiners and
     * leavers. The allowances, overtime and deductions typed for it stay.
     */
    'GET /hr-payroll/payroll-runs/:payrollRunId': { reply: ServedRun };
    /**
     * Makes a draft. The server works out the payslips. Production: whoever's contract ends in the month is paid up to
     * that day, whatever their status, here and in the run of the month's end. An allowance below zero is for days that
     * were not worked: NHIF and HESLB are then shares of what is left of the basic salary.
     */
    'POST /hr-payroll/payroll-runs': {
      body: OfTenant & NewPayrollRun & { createdByUserId: string };
      reply: { payrollRunId: string };
      own: true;
    };
    'POST /hr-payroll/payroll-runs/:payrollRunId/process': { body: OfTenant };
    /**
     * Production: cancels a run whatever is paid of it. The salary expense and the journal of deductions of a paid one
     * leave the books in the same step, and a locked period refuses the whole.
     */
    'POST /hr-payroll/payroll-runs/:payrollRunId/cancel': { body: OfTenant };
    /**
     * Production: the payment that settles the run books the net pay as an expense from Bank Account. In the journal of
     * deductions, the other deductions are a line of their own in Accrued Expenses. Both are booked for each branch, with
     * the pay of its employees; whoever's branch is unknown belongs to the head office. Their day is today or, where a
     * paid run of the same month was cancelled, the day on which that one was paid, unless it has been locked since.
     * `payDate` is our own field: wages that were paid on another day are booked on that one.
     */
    'POST /hr-payroll/payroll-runs/:payrollRunId/pay': {
      body: OfTenant & { amount: number; payDate?: string };
      reply: { status?: string; payDate?: string };
    };
    /**
     * Production: where the SMS credits don't cover every SMS, and somebody has no e-mail address, nothing is sent, and the
     * refusal's `message` gives both numbers.
     */
    'POST /hr-payroll/payroll-runs/:payrollRunId/send-payslips': {
      body: OfTenant;
      reply: PayslipSending;
      sends: true;
    };
    /** CSV, or JSON whose `csv` is the file. */
    'GET /hr-payroll/payroll-runs/:payrollRunId/exports/:type': { query: { format: 'csv' }; reply: Blob };
    'GET /hr-payroll/employees/:employeeId/payslips': {
      query: OfTenant;
      reply: { payslips?: IssuedPayslip[] };
      own: true;
    };

    'GET /hr-payroll/statutory/packs': { reply: { packs?: StatutoryPack[] } };
    'GET /hr-payroll/statutory/defaults': { query: OfTenant; reply: ServedDefaults };
    /** Changes only what is sent. */
    'PUT /hr-payroll/statutory/defaults': {
      body: OfTenant & (Rates | Pick<StatutoryDefaults, 'nssfEmployeeShare'>);
      reply: ServedDefaults;
    };
    'GET /hr-payroll/payroll-settings': { reply: Partial<PayrollSettings> };
    'PUT /hr-payroll/payroll-settings': { body: PayrollSettings; reply: Partial<PayrollSettings> };
    'GET /hr-payroll/remittance-calendar': { query: OfTenant & { month: string }; reply: RemittanceCalendar };
  }
}
