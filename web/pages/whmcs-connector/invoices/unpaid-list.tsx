import { signal } from '@preact/signals';
import { daysBetween, today } from '#contract/calendar-day.ts';
import { ageingBucket } from '#contract/hosting/billing.ts';
import type { UnpaidInvoice } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { ActiveFilters } from '../frame/active-filters.tsx';
import { ageingOptions, dueFilters, isDueBetween } from '../frame/ageing.ts';
import { ConnectedScreen } from '../frame/connected-screen.tsx';
import { connector, createSnapshot, refreshAction } from '../frame/connector.ts';
import { DueRange } from '../frame/due-range.tsx';
import { totalsByCurrency } from '../frame/rules.ts';
import { cancelInvoice, openMarkPaid } from './invoice-actions.ts';
import { reminderMarks, ReminderProgress, sendReminders } from './reminders.tsx';

const secondsTaken = signal(0);
const unpaid = createSnapshot(async (query) => {
  const start = performance.now();
  const reply = await connector.rows('GET /whmcs-connector/invoices/unpaid', 'invoices?', { query });
  secondsTaken.value = (performance.now() - start) / 1000;
  return reply;
});
const dueFrom = signal('');
const dueTo = signal('');
const ageing = signal('');

const markStates = vocabulary({
  sending: ['Sending…', 'Inatuma…', 'info'],
  sent: ['Reminded', 'Amekumbushwa', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
});

const dueDayOf = ({ dueDate = '' }: UnpaidInvoice) => dueDate.slice(0, 10);
const daysOverdue = (invoice: UnpaidInvoice) => (invoice.dueDate ? daysBetween(dueDayOf(invoice), today()) : 0);
/** After a part payment this is less than the total. */
const owedOn = ({ balance, total }: UnpaidInvoice) => balance ?? total;
const notYetDue = () => lang('Not yet due', 'Muda haujafika');

function standingOf(invoice: UnpaidInvoice): BadgeLook {
  const days = daysOverdue(invoice);
  return days > 0
    ? { label: lang(`${days}d overdue`, `Imechelewa siku ${days}`), tone: 'danger' }
    : { label: notYetDue() };
}

function Standing({ invoice }: { invoice: UnpaidInvoice }) {
  const mark = reminderMarks.value.get(invoice.whmcsInvoiceId);
  const looks = [standingOf(invoice), ...(mark ? [markStates.look(mark.state)] : [])];
  return (
    <Row gap="tight">
      {looks.map(({ label, tone }) => (
        <Badge key={label} tone={tone}>
          {label}
        </Badge>
      ))}
    </Row>
  );
}

function loadedText({ length }: UnpaidInvoice[]): string {
  const seconds = secondsTaken.value.toFixed(1);
  return lang(
    `${length} unpaid invoice(s) loaded in ${seconds}s.`,
    `Ankara ${length} ambazo hazijalipwa zimepakiwa kwa sekunde ${seconds}.`,
  );
}

function selectedSummary(invoices: UnpaidInvoice[]): string {
  const total = totalsByCurrency(invoices, owedOn);
  return lang(
    `${invoices.length} invoice(s) selected — total ${total}`,
    `Ankara ${invoices.length} zimechaguliwa — jumla ${total}`,
  );
}

/** It leaves the list at once, and not only when the billing system has told its own. */
async function cancelListed({ whmcsInvoiceId: id }: UnpaidInvoice) {
  const isDone = await writeInBulk(async () => {
    const reply = await cancelInvoice(id);
    if (reply) unpaid.update((invoices) => invoices.filter(({ whmcsInvoiceId }) => whmcsInvoiceId !== id));
    return Boolean(reply);
  });
  if (isDone) await unpaid.refresh();
}

const ages = () => [{ value: 'current', label: notYetDue() }, ...ageingOptions()];

const activeFilters = () => [
  {
    label: lang('Ageing', 'Umri wa deni'),
    value: ages().find(({ value }) => value === ageing.value)?.label,
    remove: () => (ageing.value = ''),
  },
  ...dueFilters(dueFrom, dueTo),
];

export function View() {
  return (
    <ConnectedScreen
      id="tab-invoices"
      title={lang('Unpaid Invoices', 'Ankara Zisizolipwa')}
      description={unpaid.data && loadedText(unpaid.data)}
      moreActions={[refreshAction(unpaid.refresh)]}
    >
      <ReminderProgress />
      <ActiveFilters list="unpaid" filters={activeFilters()} />
      <RecordList<UnpaidInvoice>
        id="unpaidRows"
        searchId="unpaidSearch"
        source={unpaid}
        rowKey={(invoice) => String(invoice.whmcsInvoiceId)}
        failed={lang('Failed to load unpaid invoices', 'Imeshindwa kupakia ankara')}
        empty={lang('No unpaid invoices.', 'Hakuna ankara isiyolipwa.')}
        searchText={(invoice) => [invoice.invoiceNumber, invoice.customerName, invoice.customerEmail]}
        filters={[
          {
            label: lang('Ageing', 'Umri wa deni'),
            all: lang('Any age', 'Umri wowote'),
            options: ages(),
            chosen: ageing,
            value: (invoice) => ageingBucket(daysOverdue(invoice)),
          },
        ]}
        controls={<DueRange from={dueFrom} to={dueTo} />}
        isNarrowed={Boolean(dueFrom.value || dueTo.value)}
        filterKey={dueFrom.value + dueTo.value}
        filter={(invoice) => isDueBetween(dueDayOf(invoice), dueFrom.value, dueTo.value)}
        columns={[
          textColumn(WORDS.customer(), (invoice) => invoice.customerName, {
            strong: true,
            detail: (invoice) => invoice.customerEmail,
          }),
          textColumn(WORDS.invoice(), (invoice) => `#${invoice.invoiceNumber || invoice.whmcsInvoiceId}`, {
            detail: (invoice) => reminderMarks.value.get(invoice.whmcsInvoiceId)?.reason,
          }),
          dateColumn(lang('Due', 'Inadaiwa'), dueDayOf),
          amountColumn(WORDS.balance(), owedOn, { currency: (invoice) => invoice.currencyCode }),
          { ...badgeColumn(WORDS.status(), standingOf), cell: (invoice) => <Standing invoice={invoice} /> },
        ]}
        rowActions={(invoice) => [
          { label: lang('Mark paid', 'Weka kuwa imelipwa'), run: () => openMarkPaid(invoice) },
          {
            label: lang('Cancel invoice', 'Ghairi ankara'),
            danger: true,
            run: () => cancelListed(invoice),
          },
        ]}
        bulkLabel={selectedSummary}
        bulkActions={(invoices, untick) => [
          {
            label: lang('Remind by email', 'Kumbusha kwa barua pepe'),
            run: () => sendReminders(invoices, false, untick),
          },
          {
            label: lang('Remind by email and SMS', 'Kumbusha kwa barua pepe na SMS'),
            run: () => sendReminders(invoices, true, untick),
          },
        ]}
      />
    </ConnectedScreen>
  );
}
