/*
 * Lets members set up recurring client reports and drafts them when they fall due. The routes
 * list, save and delete schedules, and the area's due work picks those whose next run has come.
 * Each run drafts the period that has just ended and moves the schedule on by one period. The
 * stored nextRunAt drives all of this, so it must stay on the morning after a period's end.
 */
import * as v from 'valibot';
import { FREQUENCIES, type Frequency, presetPeriod } from '#contract/attorneys/client-reports/engagement-report.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { addDays, calendarDay, instantOf, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { restoreAtRest } from '#server/backup/restore-rules.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { serve } from '#server/platform/serve.ts';
import { clients, FIRM_AREA } from '../firm-records.ts';
import { reportSchedules } from './report-records.ts';
import { draftReport } from './write-report.ts';

const scheduleInput = v.object({
  clientId: v.string(),
  frequency: v.picklist(FREQUENCIES),
  language: v.picklist(['en', 'sw']),
  polish: v.boolean(),
  includeInternal: v.boolean(),
});

/**
 * When the period around the day ends on 31 March, this gives 1 April at 06:00.
 */
const morningAfter = (frequency: Frequency, day: string) =>
  instantOf(`${addDays(presetPeriod(frequency, day).end, 1)}T06:00`);

// An overdue schedule skips to the end of the period that is running today, so the periods missed
// in between are not drafted one after another. One that is not yet due is left alone.
restoreAtRest(
  reportSchedules,
  ({ frequency, nextRunAt }) => nextRunAt <= now().toISOString() && { nextRunAt: morningAfter(frequency, today()) },
);

/** A round drafts one period of each schedule, within the walls of the member who set it up. */
function draftDueReports(context: TenantContext): void {
  const moment = now().toISOString();
  for (const schedule of reportSchedules.list(context).filter(({ nextRunAt }) => nextRunAt <= moment)) {
    const { scheduleId, frequency, createdByUserId: userId } = schedule;
    // Taken from the planned run and not from the clock, so a late round still drafts the right
    // period. For a monthly schedule planned for 1 April, asOf is 31 March, which lies in the
    // finished month, and the next run is 1 May.
    const day = calendarDay(schedule.nextRunAt);
    const period = { preset: frequency, asOf: addDays(day, -1) };
    // A refusal is caught and kept as lastError. The schedule moves on either way, so a refused
    // period is not tried again in the next round.
    const refusal = attempt(context, () => void draftReport({ ...context, userId }, { ...schedule, period }));
    reportSchedules.update(context, scheduleId, {
      nextRunAt: morningAfter(frequency, day),
      lastRunAt: moment,
      lastError: refusal?.message,
    });
  }
}

const permission = firmRoles.right('reports.read');

export const reportSchedulesArea = defineArea({
  ...FIRM_AREA,
  dueWork: [draftDueReports],
  routes: [
    serve('GET /attorneys/engagement-reports/schedules', { permission }, (context) => ({
      schedules: reportSchedules.list(context),
    })),
    serve('POST /attorneys/engagement-reports/schedules', { body: scheduleInput, permission }, (context) => {
      const { clientId, frequency } = context.body;
      const schedule = { ...context.body, clientName: clients.get(context, clientId).displayName };
      // A client has one schedule per frequency. Saving the same pair again changes its settings
      // and leaves nextRunAt as it was.
      const known = reportSchedules.findBy(context, { clientId, frequency });
      if (known) return reportSchedules.update(context, known.scheduleId, schedule);
      // The first run falls after the end of the current period, so the first draft covers the
      // period in which the schedule was made.
      return reportSchedules.insert(context, { ...schedule, nextRunAt: morningAfter(frequency, today()) });
    }),
    serve('DELETE /attorneys/engagement-reports/schedules/:scheduleId', { permission }, (context) => {
      reportSchedules.remove(context, reportSchedules.get(context, context.params.scheduleId).scheduleId);
      return { ok: true };
    }),
  ],
});
