/*
 * Lists a case's proceedings, followed by their reports and the log of client reminders. The rows
 * come from the loaded pack, and the right to write hearings opens the row actions. Updating loads
 * its dialog when chosen, reporting opens the hearing report, and reminding is offered just for a
 * proceeding still to come. All three sections get the same pack.
 */
import type { Hearing } from '#contract/attorneys/case-records.ts';
import { now } from '#contract/clock.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../../access.ts';
import { openHearingReport, ProceedingReports, proceedingReportWord } from '../../field-log/proceeding-report.tsx';
import { shownName } from '../../labels/human-label.ts';
import { proceedingTitle } from '../../labels/own-terms.ts';
import { hearingStatuses } from '../../labels/terms.ts';
import { EmptyTab, type TabProps } from '../case-actions.tsx';
import { remindAction, ReminderLog } from './reminder-log.tsx';

/**
 * Decides whether a reminder still makes sense. Both parts must hold: an adjourned proceeding with
 * a future date isn't upcoming, nor is a scheduled one whose time has passed. A missing status
 * counts as scheduled, the same fallback the status badge uses.
 */
const isUpcoming = ({ status = 'scheduled', scheduledAt }: Hearing) =>
  status === 'scheduled' && new Date(scheduledAt) > now();

export function ProceedingsTab({ pack }: TabProps) {
  // Read once per render and used for all the row actions; without it a row has none.
  const mayChange = may('hearings.write');
  // Hearings with a deletedAt are still in the pack and are filtered out here. A pack without
  // hearings gives an empty table and its EmptyTab.
  return (
    <>
      <RecordList<Hearing>
        label={lang('Proceedings', 'Vikao')}
        source={pack.hearings?.filter(({ deletedAt }) => !deletedAt) ?? []}
        rowKey={(hearing) => hearing.hearingId}
        search={false}
        empty={
          <EmptyTab pack={pack} tab="hearings">
            {lang('No proceedings', 'Hakuna vikao')}
          </EmptyTab>
        }
        columns={[
          textColumn(lang('Proceeding', 'Kikao'), (hearing) => proceedingTitle(hearing), {
            strong: true,
            detail: (hearing) => shownName(hearing.venue),
          }),
          dateColumn(lang('When', 'Lini'), (hearing) => hearing.scheduledAt, { withTime: true, phone: 'wide' }),
          textColumn(lang('Outcome', 'Matokeo'), (hearing) => shownName(hearing.outcome), {
            phone: 'wide',
            // The date is tested first, so a hearing with no next date gets no detail line instead
            // of a label with nothing after it.
            detail: ({ nextHearingAt }) =>
              nextHearingAt && `${lang('Next date', 'Tarehe ijayo')}: ${formatDateTime(nextHearingAt)}`,
          }),
          badgeColumn(WORDS.status(), (hearing) => hearingStatuses.look(hearing.status ?? 'scheduled')),
        ]}
        rowActions={(hearing) => [
          mayChange && {
            label: lang('Update', 'Sasisha'),
            // The dialog gets the whole pack as well as the hearing, because it needs the matter's
            // id to read the case again.
            run: async () =>
              void (await forDialog(import('./proceeding-forms.tsx')))?.openProceedingUpdate(pack, hearing),
          },
          mayChange && { label: proceedingReportWord(), run: () => void openHearingReport(hearing) },
          mayChange &&
            Boolean(pack.detail.clientId) &&
            isUpcoming(hearing) &&
            remindAction('hearing_reminder', hearing.hearingId),
        ]}
      />
      <ProceedingReports pack={pack} />
      <ReminderLog pack={pack} />
    </>
  );
}
