import { FileText, History } from 'lucide-preact';
import { shownStatus } from '#contract/accounting/document-status.ts';
import { inOrder } from '#contract/in-order.ts';
import type { ActivityRecord } from '#contract/notifications/activity.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Timeline, type TimelineEntry } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { badgeColumn, numberColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { activityText, activityTime } from '#widgets/notification-bell/activity-rules.ts';
import { statusWords } from './invoice-statuses.ts';
import { fmtTsh, formatDayAndMonth } from './overview-formats.ts';
import type { OverviewInvoice, OverviewProps } from './overview-sources.ts';

function newest(invoices: OverviewInvoice[], count: number, dateOf: (invoice: OverviewInvoice) => string | undefined) {
  return invoices.toSorted((first, second) => inOrder(dateOf(second), dateOf(first))).slice(0, count);
}

const statusOf = ({ status = 'draft', totalAmount = 0, creditedAmount = 0 }: OverviewInvoice) =>
  statusWords(shownStatus({ status, totalAmount, creditedAmount }));

export function RecentInvoicesCard({ sources }: OverviewProps) {
  const columns: Column<OverviewInvoice>[] = [
    textColumn(WORDS.invoice(), (invoice) => invoice.referenceNumber || invoice.invoiceId, {
      strong: true,
      nowrap: true,
    }),
    textColumn(WORDS.customer(), (invoice) => invoice.customerName),
    numberColumn(WORDS.amount(), (invoice) => invoice.totalAmount ?? 0, { format: fmtTsh }),
    badgeColumn(WORDS.status(), statusOf),
    textColumn(lang('Due', 'Mwisho'), (invoice) => formatDayAndMonth(invoice.dueDate), { nowrap: true }),
  ];
  const viewAll = hasAppAccess('accounting') && (
    <LinkButton variant="link" href="/accounting/">
      {WORDS.viewAll()} →
    </LinkButton>
  );
  const empty = (
    <EmptyState compact icon={FileText}>
      {lang('No invoices yet.', 'Bado hakuna ankara.')}
    </EmptyState>
  );
  return (
    <Card flush id="dash-invoices-card" title={lang('Recent Invoices', 'Ankara za Karibuni')} actions={viewAll}>
      <Loaded resource={sources.invoices} loading={<Skeleton lines={3} />}>
        {(invoices) => (
          <Table
            cards
            columns={columns}
            rows={newest(invoices, 2, (invoice) => invoice.issueDate || invoice.createdAt || invoice.updatedAt)}
            empty={empty}
          />
        )}
      </Loaded>
    </Card>
  );
}

function actionTone(action = ''): Tone {
  if (action.startsWith('create') || action === 'paid') return 'success';
  return action.startsWith('delete') ? 'danger' : 'warning';
}

function recordEntry(record: ActivityRecord): TimelineEntry {
  const detail = dotted(record.actorName, formatDateTime(activityTime(record)));
  return { title: activityText(record), detail, tone: actionTone(record.action) };
}

function invoiceEntry(invoice: OverviewInvoice): TimelineEntry {
  const { event, tone } = statusOf(invoice);
  return {
    title: `${event}: ${invoice.referenceNumber || '—'} — ${invoice.customerName || '—'} — ${fmtTsh(invoice.totalAmount)}`,
    detail: formatDateTime(invoice.updatedAt || invoice.createdAt),
    tone: tone === 'info' ? 'warning' : tone,
  };
}

function Entries({ entries }: { entries: TimelineEntry[] }) {
  if (entries.length === 0)
    return (
      <EmptyState compact icon={History}>
        {lang('No activity yet.', 'Bado hakuna shughuli.')}
      </EmptyState>
    );
  return (
    <div class="activity-scroll" tabIndex={0}>
      <Timeline entries={entries} />
    </div>
  );
}

/** The audit trail, or where that has nothing to tell, the invoices last touched. */
export function RecentActivityCard({ sources }: OverviewProps) {
  const hasRecords = Boolean(dataOf(sources.activity)?.length);
  const fallsBack = !hasRecords && sources.activity.state.value.status !== 'loading';
  return (
    <Card id="dash-activity-card" title={lang('Recent Activity', 'Shughuli za Karibuni')}>
      {fallsBack ? (
        <Loaded resource={sources.invoices}>
          {(invoices) => (
            <Entries
              entries={newest(invoices, 5, (invoice) => invoice.updatedAt || invoice.createdAt).map(invoiceEntry)}
            />
          )}
        </Loaded>
      ) : (
        <Loaded resource={sources.activity}>{(records) => <Entries entries={records.map(recordEntry)} />}</Loaded>
      )}
    </Card>
  );
}
