/*
 * Puts payroll on HTTP: runs and their payments, statutory rates, settings, the remittance
 * calendar and final settlements. The routes check the input and load the records, then leave the
 * state changes to the functions that own the runs. A run named in the path is brought up to date
 * before it is shown, changed or exported, so a draft reflects the HR records of that moment. The
 * month-end job is registered here as due work, next to the routes.
 */
import * as v from 'valibot';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { month, optionalDay, positiveAmount } from '#contract/field-shapes.ts';
import { settlementInput } from '#contract/hr-payroll/final-settlement.ts';
import { LEGAL_DEFAULTS, type StatutoryPack, type StatutoryRates } from '#contract/hr-payroll/pay-rules.ts';
import { payrollRunInput, statutoryInput } from '#contract/hr-payroll/payroll-run.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { validate } from '#server/platform/validate.ts';
import { HR_AREA } from '../hr-access.ts';
import { portalLink } from '../notifications/send-notification.ts';
import { employees } from '../people/employees.ts';
import { accruedLeaveOf } from '../time/leave.ts';
import { finalSettlement } from './final-settlement.ts';
import { prepareMonthEndRun, readPayrollSettings, savePayrollSettings } from './month-end.ts';
import { sendPayslips } from './payroll-messages.ts';
import {
  cancelRun,
  createRun,
  isFinalised,
  payRun,
  payrollRuns,
  payslipsOf,
  processRun,
  runOfMonth,
  runsNewestFirst,
  statutoryDefaults,
  upToDate,
} from './payroll-runs.ts';
import { obligationsOf } from './remittances.ts';
import { statutoryExport } from './statutory-exports.ts';

/**
 * How the NSSF share is borne is not a rate. It is split off so that the rest holds just the rates
 * that a `null` can reset below.
 */
const { nssfEmployeeShare: _share, ...LEGAL_RATES } = LEGAL_DEFAULTS;

/** PAYE follows the Tanzanian bands whatever the rates, so no other country has a pack. */
const PACKS: StatutoryPack[] = [{ country: 'TZ', countryName: 'Tanzania', defaults: LEGAL_RATES }];

/**
 * Recalculates a draft for this request without storing the result; a run in any other status
 * comes back as it was stored.
 */
const runIn = (context: TenantContext & { params: { payrollRunId: string } }) =>
  upToDate(context, payrollRuns.get(context, context.params.payrollRunId));

const payment = v.object({ amount: positiveAmount, payDate: optionalDay });

/**
 * The list brings drafts up to date before it drops the payslips, because their totals are
 * computed from those payslips.
 */
const runRoutes = [
  serve('GET /hr-payroll/payroll-runs', (context) => ({
    payrollRuns: runsNewestFirst(context)
      .map((run) => upToDate(context, run))
      .map(({ payslips: _payslips, ...run }) => run),
  })),
  serve('POST /hr-payroll/payroll-runs', { body: payrollRunInput }, (context) =>
    reply(201, createRun(context, context.body)),
  ),
  serve('GET /hr-payroll/payroll-runs/:payrollRunId', runIn),
  serve('POST /hr-payroll/payroll-runs/:payrollRunId/process', (context) => processRun(context, runIn(context))),
  serve('POST /hr-payroll/payroll-runs/:payrollRunId/cancel', (context) => cancelRun(context, runIn(context))),
  serve('POST /hr-payroll/payroll-runs/:payrollRunId/pay', { body: payment }, (context) =>
    payRun(context, runIn(context), context.body.amount, context.body.payDate || undefined),
  ),
  serve('POST /hr-payroll/payroll-runs/:payrollRunId/send-payslips', (context) =>
    sendPayslips(context, runIn(context), portalLink(context)),
  ),
  serve('GET /hr-payroll/payroll-runs/:payrollRunId/exports/:type', (context) =>
    statutoryExport(context, runIn(context), context.params.type),
  ),
  serve('GET /hr-payroll/employees/:employeeId/payslips', (context) => ({
    payslips: payslipsOf(context, context.params.employeeId),
  })),
];

const settingRoutes = [
  serve('GET /hr-payroll/statutory/packs', () => ({ packs: PACKS })),
  serve('GET /hr-payroll/statutory/defaults', (context) => statutoryDefaults.read(context)),
  serve('PUT /hr-payroll/statutory/defaults', { body: statutoryInput }, (context) => {
    const { body } = context;
    const stored = statutoryDefaults.read(context);
    // A number replaces the stored rate, `null` goes back to the legal one, and a field left out
    // keeps what is stored. With 0.04 stored for SDL, `null` gives the legal rate, while an empty
    // body leaves 0.04. Existing runs do not change, since each carries the rates it was made
    // with.
    const rate = (name: keyof StatutoryRates) =>
      body[name] === null ? LEGAL_RATES[name] : (body[name] ?? stored[name]);
    return statutoryDefaults.merge(context, {
      nssfEmployeeRate: rate('nssfEmployeeRate'),
      nssfEmployerRate: rate('nssfEmployerRate'),
      sdlRate: rate('sdlRate'),
      wcfRate: rate('wcfRate'),
      nssfEmployeeShare: body.nssfEmployeeShare ?? stored.nssfEmployeeShare,
    });
  }),
  serve('GET /hr-payroll/payroll-settings', readPayrollSettings),
  serve('PUT /hr-payroll/payroll-settings', { body: v.object({ monthEndAutoRun: v.boolean() }) }, (context) =>
    savePayrollSettings(context, context.body),
  ),
];

const remittanceCalendar = serve('GET /hr-payroll/remittance-calendar', (context) => {
  // A month from the query is validated before it is used in the lookup; without one the current
  // month is taken.
  const period = validate(month, context.query.month ?? today().slice(0, 7));
  const run = runOfMonth(context, period);
  // The figures of a draft can still change, so it counts as no run here and the obligations are
  // worked out without it.
  return { period, obligations: obligationsOf(period, run && isFinalised(run) ? run : undefined, today()) };
});

const settlement = serve(
  'POST /hr-payroll/employees/:employeeId/final-settlement',
  { body: settlementInput },
  (context) => {
    const employee = employees.get(context, context.params.employeeId);
    const { reason, accruedLeaveDays, noticePeriodMonths = 0 } = context.body;
    // Without a hire date the day on which the record was created stands in. `||` also covers an
    // empty string, which `??` would let through to the comparison below.
    const hiredAt = employee.hiredAt || calendarDay(employee.createdAt);
    const terminationDate = context.body.terminationDate || today();
    // Calendar days are written year first with fixed widths, so comparing the strings compares
    // the dates. Leaving on the day of hire is accepted.
    if (terminationDate < hiredAt)
      refuse(400, 'termination_before_hire', [
        'The termination date is before the date of hire.',
        'Tarehe ya kuachishwa iko kabla ya tarehe ya kuajiriwa.',
      ]);

    // Can be negative when more leave was taken than earned, so it is floored at zero before it is
    // paid out.
    const left = accruedLeaveOf(context, employee, hiredAt, terminationDate);
    const lastYear = Number(terminationDate.slice(0, 4)) - 1;
    // What was left at the end of the year before the termination. Leave overdrawn since then is
    // taken off it: with 28 days left then, 2 earned and 20 taken in January, `left` is -18 and 10
    // untaken days are reported. If the caller typed the leave days, that figure is final and
    // nothing is reported.
    const leftThen = accruedLeaveOf(context, employee, hiredAt, `${lastYear}-12-31`);
    return finalSettlement({
      baseSalary: employee.baseSalary,
      hiredAt,
      terminationDate,
      reason,
      noticePeriodMonths,
      accruedLeaveDays: accruedLeaveDays ?? Math.max(left, 0),
      untaken:
        accruedLeaveDays === undefined
          ? { year: lastYear, days: Math.max(leftThen, 0) + Math.min(left, 0) }
          : undefined,
    });
  },
);

export const payrollArea = defineArea({
  ...HR_AREA,
  dueWork: [prepareMonthEndRun],
  routes: [runRoutes, settingRoutes, remittanceCalendar, settlement],
});
