/*
 * Shows report totals, a table of the clients and what they received, and the repeating reports.
 * One overview request feeds the three figures, the category badges and the table, while the
 * schedules come from a request of their own. The report figures and the table rows open nothing
 * themselves: they hand filters to `onLibrary`, and the parent decides what happens with them. The
 * customers figure instead scrolls to the table within this pane.
 */
import { FileCheck, FileText, Users } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import type { LibraryFilters } from '#contract/attorneys/client-reports/client-report-requests.ts';
import type { ClientReceipts, ReportSchedule } from '#contract/attorneys/client-reports/engagement-report.ts';
import { inOrder } from '#contract/in-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { firm } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';
import { clientLabel } from '../labels/record-names.ts';
import { failedAs, periodLengths, repeats, reportCategories } from './report-terms.ts';

type Props = { onLibrary: (filters: LibraryFilters) => void };

/**
 * The same text fills the customer column and becomes the library's search text when a row is
 * clicked, so changing this label changes that search too. If the display name yields nothing to
 * show, a label made from the client id takes its place.
 */
const nameOf = ({ clientDisplayName, clientId }: ClientReceipts) =>
  shownName(clientDisplayName) || clientLabel(clientId);
/**
 * This is the sort key of the table, not what the Last column prints. A client with no publication
 * is placed by `lastReportAt`, while that column reads `lastPublishedAt` alone.
 */
const latestOf = ({ lastPublishedAt, lastReportAt }: ClientReceipts) => lastPublishedAt ?? lastReportAt ?? '';

/**
 * The schedule itself serves as `params`, and the path needs its `scheduleId`. This function
 * leaves the list on screen alone, since that list belongs to the `useList` call in `Schedules`.
 */
function stopRepeat(schedule: ReportSchedule) {
  return runRequest({
    confirm: lang('Stop this repeating report?', 'Sitisha ripoti hii ya kujirudia?'),
    request: () => firm.call('DELETE /attorneys/engagement-reports/schedules/:scheduleId', { params: schedule }),
    success: lang('Repeating report stopped', 'Ripoti ya kujirudia imesitishwa'),
    failure: failedAs('Could not save', 'Imeshindwa kuhifadhi'),
  });
}

function Schedules() {
  // With no data, as before the first answer, the list counts as empty and the whole card is left
  // out, so no loading or error state appears in this place. Further down, `toSorted` orders a
  // copy by next run and leaves the list held by the resource as it was.
  const schedules = firm.useList('GET /attorneys/engagement-reports/schedules', 'schedules?').data ?? [];
  if (schedules.length === 0) return null;
  return (
    <Card title={lang('Repeating reports', 'Ripoti za kujirudia')}>
      <ItemList>
        {schedules
          .toSorted((first, second) => inOrder(first.nextRunAt, second.nextRunAt))
          .map((schedule) => (
            <Item
              key={schedule.scheduleId}
              title={shownName(schedule.clientName)}
              detail={dotted(
                repeats.label(schedule.frequency),
                schedule.includeInternal && lang('with internal items', 'pamoja na mambo ya ndani'),
                `${lang('Next draft', 'Rasimu ijayo')}: ${formatCalendarDate(schedule.nextRunAt)}`,
                schedule.lastRunAt && `${lang('last', 'ya mwisho')}: ${formatCalendarDate(schedule.lastRunAt)}`,
                schedule.lastError && lang('last run failed', 'mara ya mwisho ilishindwa'),
              )}
              trailing={
                <Button size="small" onClick={() => stopRepeat(schedule)}>
                  {lang('Stop', 'Sitisha')}
                </Button>
              }
            />
          ))}
      </ItemList>
    </Card>
  );
}

function Receipts({ clients, onLibrary }: Props & { clients: ClientReceipts[] }) {
  // Sorting comes before grouping because a Map keeps its keys in the order they were first added,
  // so the badges follow the raw category keys and not the translated labels. Clients with ['a',
  // 'b'] and ['b'] flatten to ['a', 'b', 'b'], which gives one badge for a with 1 and one for b
  // with 2.
  const services = Map.groupBy(
    clients.flatMap(({ serviceCategories = [] }) => serviceCategories).toSorted(),
    (key) => key,
  );
  // The table swaps the arguments of `inOrder` compared with the schedules above, which turns the
  // order round and puts the latest client first. `toSorted` is needed here too, since `clients`
  // belongs to the loaded answer.
  return (
    <>
      <Row>
        {[...services].map(([key, { length }]) => (
          <Badge key={key}>{`${reportCategories.label(key)} · ${length}`}</Badge>
        ))}
      </Row>
      <RecordList<ClientReceipts>
        heading={lang('Who received what', 'Nani alipokea nini')}
        source={clients.toSorted((first, second) => inOrder(latestOf(second), latestOf(first)))}
        rowKey={(client) => client.clientId}
        search={false}
        empty={lang(
          'No client reports yet. Generate or attach one below.',
          'Bado hakuna ripoti za wateja. Tengeneza au ambatisha moja.',
        )}
        columns={[
          textColumn(WORDS.customer(), nameOf, {
            strong: true,
            // The periods are joined by commas first, so `dotted` treats them as one part. A
            // client with four categories and two periods gives it four parts: three category
            // labels and one text naming both periods.
            detail: ({ serviceCategories = [], periodPresets = [] }) =>
              dotted(
                ...serviceCategories.slice(0, 3).map((key) => reportCategories.label(key)),
                periodPresets
                  .slice(0, 3)
                  .map((preset) => periodLengths.label(preset))
                  .join(', '),
              ),
          }),
          numberColumn(WORDS.reports(), ({ reportCount = 0 }) => reportCount),
          numberColumn(lang('Published', 'Zilizochapishwa'), ({ publishedCount = 0 }) => publishedCount),
          dateColumn(lang('Last', 'Ya mwisho'), (client) => client.lastPublishedAt),
        ]}
        onRowClick={(client) => onLibrary({ q: nameOf(client) })}
      />
    </>
  );
}

/**
 * The defaults in the destructuring cover fields that the answer leaves out: without `clients`,
 * the customers figure is 0 and the table shows its empty text.
 */
export function OverviewPane({ onLibrary }: Props) {
  // Refers to the wrapper around `Receipts`. It is null until that element is mounted, hence the
  // optional call in the click handler.
  const receipts = useRef<HTMLDivElement>(null);
  return (
    <Loaded
      resource={firm.useResource('GET /attorneys/engagement-reports/overview')}
      failed={lang('Could not load client reports', 'Imeshindwa kupakia ripoti za wateja')}
    >
      {({ totalReports = 0, publishedReports = 0, clients = [] }) => (
        <>
          <KpiStrip>
            <KpiCard
              tone="info"
              icon={FileText}
              label={lang('Total reports', 'Ripoti zote')}
              value={totalReports}
              onClick={() => onLibrary({})}
            />
            <KpiCard
              tone="success"
              icon={FileCheck}
              label={lang('Published to clients', 'Zilizochapishwa kwa wateja')}
              value={publishedReports}
              onClick={() => onLibrary({ status: 'published' })}
            />
            <KpiCard
              tone="warning"
              icon={Users}
              label={lang('Customers with reports', 'Wateja wenye ripoti')}
              value={clients.length}
              onClick={() => receipts.current?.scrollIntoView()}
            />
          </KpiStrip>
          <div ref={receipts} class="stack" data-gap="medium">
            <Receipts clients={clients} onLibrary={onLibrary} />
          </div>
          <Schedules />
        </>
      )}
    </Loaded>
  );
}
