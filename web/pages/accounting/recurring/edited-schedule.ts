/*
 * Joins a schedule to the editing record of its document, so that one form can compare both with
 * what is stored now. The joined record holds the starting values of both, can put a differing
 * schedule into words, and reads the two afresh together. The version it reports is that of the
 * document.
 */
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { type EditedRecord, editedRecord } from '#ui/form/edited-record.ts';
import type { DocumentValues } from '../documents/document-values.ts';
import { schedules } from './running-schedules.ts';
import { billingCycles, scheduleValues, type ScheduleValues } from './schedule-values.ts';

/**
 * Puts the schedule's terms into one line of text. Terms that do not apply are passed on as falsy
 * values; a custom cycle of 10 days adds 'every 10 days' after its label.
 */
function otherSchedule({ billingCycle, customDays, billingDate, autoSend, cc, bcc }: ScheduleValues): string {
  const cycle = billingCycles().find(({ value }) => value === billingCycle)?.label;
  return dotted(
    cycle && lang(`The other schedule: ${cycle}`, `Ratiba nyingine: ${cycle}`),
    billingCycle === 'custom' && lang(`every ${customDays} days`, `kila siku ${customDays}`),
    billingDate && lang(`next on ${formatCalendarDate(billingDate)}`, `inayofuata ${formatCalendarDate(billingDate)}`),
    autoSend && lang('emailed to the customer', 'hutumwa kwa mteja'),
    cc && `CC ${cc}`,
    bcc && `BCC ${bcc}`,
  );
}

/** A schedule is edited along with its document: what a colleague has changed in either is seen before it is saved. */
export const alongWithSchedule =
  (stored: RecurringSchedule) =>
  (document: EditedRecord<DocumentValues>): EditedRecord<DocumentValues> => {
    // Nests the values under `schedule`, the name of that field in the form, so that spreading
    // them below does not mix them with the document's fields.
    const schedule = editedRecord(schedules, 'recurringId', stored, (row) => ({ schedule: scheduleValues(row) }));
    return {
      ...document,
      before: { ...document.before, ...schedule?.before },
      inWords: { ...document.inWords, schedule: otherSchedule },
      async read() {
        const [read, listed] = await Promise.all([document.read(), schedule?.read()]);
        // The document's failure is reported before the schedule's. Without a schedule record
        // `listed` is undefined, and the document's result is returned alone.
        if (!read.ok || !listed?.ok) return read.ok && listed ? listed : read;
        return mapResult(read, ({ values, version }) => ({ values: { ...values, ...listed.data.values }, version }));
      },
    };
  };
