/*
 * Reports on automatic SMS for a chosen period and event, with totals, a table and a CSV download.
 * Edits to the filters stay in a draft, and Apply copies the draft into a module-level signal from
 * which the query is built, so changing a field fetches nothing by itself. The export names its
 * file from that applied signal, and so never from dates that are still waiting in the draft. The
 * table words its statuses as the carrier does, while deliveryBadge uses the second vocabulary.
 */
import { signal, useSignal } from '@preact/signals';
import { Download } from 'lucide-preact';
import { formatPhone } from '#contract/phone-number.ts';
import type { AutomationRun } from '#contract/solvane/automation.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, eventList } from '../event-data.ts';
import { deliverCsv } from '../sharing/deliver-file.ts';

/**
 * Both vocabularies take their entries from these shared ones, so an outcome keeps the same label
 * and colour in either. What differs is the mapping: 'sent' is DELIVERED in the first and SENT in
 * the second.
 */
const DELIVERED = ['Delivered', 'Imefika', 'success'] as const;
const FAILED = ['Failed', 'Imeshindwa', 'danger'] as const;
const UNCONFIRMED = ['Unconfirmed', 'Haijathibitishwa', 'info'] as const;
const SENT = ['Sent', 'Imetumwa', 'info'] as const;
/** The same words went to the same number by another rule. */
const SKIPPED = ['Already sent', 'Imeshatumwa'] as const;
const QUEUED = ['Queued', 'Foleni', 'info'] as const;

/** The carrier's word, for which `sent` means arrived. */
const carrierStatuses = vocabulary({
  queued: UNCONFIRMED,
  pending: UNCONFIRMED,
  sent: DELIVERED,
  delivered: DELIVERED,
  failed: FAILED,
  undeliverable: FAILED,
  expired: FAILED,
  skipped: SKIPPED,
  simulated: ['Simulated', 'Ya majaribio', 'warning'],
});

/** Our own word, which tells handed over from arrived. */
const deliveryStatuses = vocabulary({
  delivered: DELIVERED,
  sent: SENT,
  submitted: SENT,
  accepted: SENT,
  queued: QUEUED,
  pending: QUEUED,
  sending: QUEUED,
  failed: FAILED,
  rejected: FAILED,
  undelivered: FAILED,
  expired: FAILED,
  skipped: SKIPPED,
  simulated: ['Test', 'Jaribio'],
});

/**
 * The keys are in lower case, so 'DELIVERED' has to be lowered to find its entry. A missing or
 * empty status is shown as unknown and is not looked up.
 */
export function deliveryBadge(status = ''): BadgeLook {
  return status ? deliveryStatuses.look(status.toLowerCase()) : { label: lang('Unknown', 'Haijulikani') };
}

export const ruleOfRun = ({ ruleLabelEn = '', ruleLabelSw = '' }: AutomationRun) => lang(ruleLabelEn, ruleLabelSw);

/**
 * Lives outside the component, so the applied filter is still there when the organiser leaves the
 * report and comes back. An empty string means no limit.
 */
const applied = signal({ from: '', to: '', eventId: '' });

function exportRuns(runs: readonly AutomationRun[]): Promise<void> {
  // The cells of a row must keep the order of the header. A run without a dispatch status is
  // written as 'unconfirmed', in line with the table, which shows it as pending and so as
  // Unconfirmed. A segment count of 0 leaves its cell empty. Without dates the file is called
  // sms-report--.csv.
  return deliverCsv(`sms-report-${applied.value.from}-${applied.value.to}.csv`, [
    ['Time', 'Event', 'Rule', 'Recipient', 'Phone', 'SendStatus', 'DeliveryStatus', 'Segments'],
    ...runs.map((run) => [
      run.createdAt,
      run.eventTitle,
      ruleOfRun(run),
      run.targetName,
      run.phone,
      run.runStatus,
      run.dispatchStatus || 'unconfirmed',
      run.segmentCount || '',
    ]),
  ]);
}

export function SmsReport() {
  // Starts as the very object that is applied, not as a copy; apply relies on that identity to
  // tell whether a field was touched.
  const draft = useSignal(applied.value);
  const { from, to, eventId } = applied.value;
  // The times stretch the two dates to whole days, so messages from the last day are included up
  // to 23:59:59. An empty date stays empty and gets no time added to it.
  const report = eventData.useResource('GET /solvane/automation-sms-report', {
    query: { from: from && `${from}T00:00:00`, to: to && `${to}T23:59:59`, eventId: eventId || undefined },
  });
  const { kpis, rows = [] } = report.data ?? {};
  const bound = (name: keyof typeof applied.value) => ({
    value: draft.value[name],
    // Puts a new object in place of the old one. Changing the draft itself would also change the
    // applied filter whenever both are the same object, and the signal would notify nobody.
    onChange: (value: string) => (draft.value = { ...draft.value, [name]: value }),
  });
  const events = (eventList.data ?? []).map(({ id, title }) => ({ value: id, label: title }));

  function apply() {
    // The same object on both sides means that no field was touched since the last Apply.
    // Assigning it again would change nothing, so the report is invalidated instead and the button
    // works as a refresh. The comparison has to come before the assignment, which makes the two
    // equal.
    if (applied.value === draft.value) report.invalidate();
    applied.value = draft.value;
  }

  return (
    <>
      <Grid columns={4}>
        <DateField label={lang('From', 'Kuanzia')} {...bound('from')} />
        <DateField label={lang('To', 'Hadi')} {...bound('to')} />
        <SelectField
          label={lang('Event', 'Tukio')}
          {...bound('eventId')}
          options={[{ value: '', label: lang('All events', 'Matukio yote') }, ...events]}
        />
        <Row align="end">
          <Button variant="primary" onClick={apply}>
            {lang('Apply', 'Tumia')}
          </Button>
          <Button icon={Download} disabled={rows.length === 0} onClick={() => exportRuns(rows)}>
            CSV
          </Button>
        </Row>
      </Grid>
      <KpiStrip compact>
        <KpiCard label={lang('Messages', 'Jumbe')} value={kpis?.total} />
        <KpiCard label={carrierStatuses.label('delivered')} value={kpis?.delivered} />
        <KpiCard label={carrierStatuses.label('failed')} value={kpis?.failed} />
        <KpiCard label={lang('SMS billed', 'SMS zilizotozwa')} value={kpis?.segments} />
      </KpiStrip>
      <RecordList<AutomationRun>
        source={partOf(report, () => rows)}
        rowKey={(run) => String(rows.indexOf(run))}
        columns={[
          textColumn(lang('Recipient', 'Mpokeaji'), (run) => run.targetName, {
            strong: true,
            detail: (run) => formatPhone(run.phone),
          }),
          textColumn(lang('Rule', 'Kanuni'), ruleOfRun, { detail: (run) => run.eventTitle, phone: 'wide' }),
          dateColumn(WORDS.date(), (run) => run.createdAt, { withTime: true, phone: 'double' }),
          numberColumn('SMS', (run) => run.segmentCount),
          badgeColumn(WORDS.status(), (run) => carrierStatuses.look(run.dispatchStatus || 'pending')),
        ]}
        empty={lang('No automatic SMS in this period.', 'Hakuna SMS otomatiki katika kipindi hiki.')}
      />
    </>
  );
}
