/*
 * Draws the report workspace with its three tabs: overview, compose and library. The section in
 * the page query decides which tab shows, so a link can open one directly. The library list is a
 * shared resource whose loader reads the filters signal. Changing a filter therefore takes two
 * steps, first writing the signal and then reloading, and narrow does both in that order. A
 * finished draft or a choice made on the overview leads into the library by the same path.
 */
import { signal } from '@preact/signals';
import { Plus } from 'lucide-preact';
import type { LibraryFilters } from '#contract/attorneys/client-reports/client-report-requests.ts';
import type { EngagementReport } from '#contract/attorneys/client-reports/engagement-report.ts';
import { inOrder } from '#contract/in-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { sectionQuery, showSection } from '#core/page-navigation.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Toolbar } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { firm } from '../firm-data.ts';
import { textsToSend } from '../form-values.ts';
import { shownName } from '../labels/human-label.ts';
import { ComposePane } from './compose-pane.tsx';
import { OverviewPane } from './overview-pane.tsx';
import { periodInWords, portalLook, reportCategories, reportSources, reportStatuses } from './report-terms.ts';

/**
 * An empty string means the filter is not set; it is also the value of the "any" option in each
 * select.
 */
const NO_FILTERS = { q: '', status: '', category: '', source: '' };
/**
 * Kept at module level, so the choices outlive the library pane when another tab is shown.
 */
const filters = signal(NO_FILTERS);

/**
 * A report that has not been changed since it was made falls back to its creation time. The sort
 * and the Updated column both use this, so the order agrees with the dates shown.
 */
const changedAt = ({ updatedAt, createdAt = '' }: EngagementReport) => updatedAt ?? createdAt;

/** The latest change first. */
const library = follow(
  createResource(async () => {
    // Filtering is left to the server, and at most 200 reports are asked for. The sort below
    // orders just the rows that came back. Using peek reads the filters without subscribing to
    // them, so a reload has to be asked for.
    const query = { ...textsToSend(filters.peek()), limit: 200 };
    // The comparison takes its arguments swapped, second before first, which turns the order round
    // to put the latest first.
    return mapResult(await firm.rows('GET /attorneys/engagement-reports', 'reports?', { query }), (reports) =>
      reports.toSorted((first, second) => inOrder(changedAt(second), changedAt(first))),
    );
  }),
  '/attorneys/engagement-reports',
);

/**
 * The drawer code is imported when a report is first opened. It receives the library resource
 * along with the id.
 */
const openReport = async (reportId: string) =>
  void (await forDialog(import('./report-drawer.tsx')))?.openReportDrawer(library, reportId);

/**
 * The overview is the default tab, so it is written as an empty query instead of a section name.
 */
const showTab = (tab: string) => showSection('create-report', tab === 'overview' ? {} : { section: tab });

/**
 * Merges the changes into the current filters, so those not named keep their value. The signal
 * must be set before the reload, because the loader reads it when it runs.
 */
function narrow(changes: LibraryFilters) {
  filters.value = { ...filters.value, ...changes };
  return library.reload();
}

/**
 * Starts from NO_FILTERS so that earlier choices don't linger. With status 'draft' set, choosing
 * only a category leaves status ''. The reload is started before the tab switches, and its promise
 * is returned for callers that need the fresh list.
 */
function showLibrary(chosen: LibraryFilters) {
  const loading = narrow({ ...NO_FILTERS, ...chosen });
  showTab('library');
  return loading;
}

/** Writing it takes a while, so whoever has moved on meanwhile stays there. */
async function showDraft({ reportId }: EngagementReport) {
  if (sectionQuery.peek().get('section') !== 'compose') return;
  // Clears the filters so that they can't hide the new draft, and waits for the reload before the
  // drawer opens over the list.
  await showLibrary({});
  void openReport(reportId);
}

function LibraryControls() {
  // The first item of each row is a key of the filters signal. The const assertion keeps it a
  // literal type, so it can index filters.value below.
  const selects = [
    ['status', WORDS.status(), lang('Any status', 'Hali yoyote'), reportStatuses.options()],
    [
      'category',
      lang('Service type', 'Aina ya huduma'),
      lang('Any service', 'Huduma yoyote'),
      reportCategories.options(),
    ],
    [
      'source',
      lang('Source', 'Chanzo'),
      lang('Generated or attached', 'Iliyotengenezwa au kuambatishwa'),
      reportSources.options(),
    ],
  ] as const;
  // Typing updates only the signal, which keeps the box in step. The request goes out when the box
  // reports a search, through narrow.
  return (
    <Toolbar>
      <SearchBox
        value={filters.value.q}
        placeholder={lang('Search customer or period…', 'Tafuta mteja au kipindi…')}
        onInput={(q) => (filters.value = { ...filters.value, q })}
        onSearch={(q) => void narrow({ q })}
      />
      {selects.map(([name, label, all, options]) => (
        <FilterSelect
          key={name}
          label={label}
          options={[{ value: '', label: all }, ...options]}
          value={filters.value[name]}
          onChange={(choice: string) => void narrow({ [name]: choice })}
        />
      ))}
    </Toolbar>
  );
}

/**
 * The list's own search is turned off because LibraryControls above it sends the search text to
 * the server.
 */
function LibraryPane() {
  return (
    <>
      <LibraryControls />
      <RecordList<EngagementReport>
        source={library}
        rowKey={(report) => report.reportId}
        search={false}
        failed={lang('Could not load client reports', 'Imeshindwa kupakia ripoti za wateja')}
        empty={lang('No reports match these filters.', 'Hakuna ripoti zinazolingana na vichujio hivi.')}
        columns={[
          textColumn(WORDS.customer(), (report) => shownName(report.clientDisplayName), {
            strong: true,
            // A report without a source counts as generated. The word "sent" appears as soon as
            // one delivery has that status, even if others do not.
            detail: ({ source = 'generated', v2, deliveries = [] }) =>
              dotted(
                reportSources.label(source),
                v2?.reference,
                deliveries.some(({ status }) => status === 'sent') && lang('sent', 'imetumwa'),
              ),
          }),
          textColumn(WORDS.period(), periodInWords, { phone: 'wide' }),
          textColumn(lang('Service type', 'Aina ya huduma'), (report) =>
            reportCategories.label(report.categoryRollups?.[0]?.category ?? 'uncategorized'),
          ),
          dateColumn(lang('Updated', 'Imesasishwa'), changedAt),
          dateColumn(lang('Last published', 'Ilichapishwa'), (report) => report.publishedAt, { phone: 'hidden' }),
          badgeColumn(WORDS.status(), portalLook),
        ]}
        onRowClick={({ reportId }) => void openReport(reportId)}
      />
    </>
  );
}

export function View() {
  const linked = sectionQuery.value.get('section') ?? '';
  // An absent or unknown section falls back to the overview, so a mistyped link still shows a tab.
  const tab = ['compose', 'library'].includes(linked) ? linked : 'overview';
  const title = lang('Create Report', 'Unda Ripoti');
  const newWord = lang('New report', 'Ripoti mpya');
  return (
    <Screen
      title={title}
      description={lang(
        'What the firm did for each client, period by period',
        'Kazi ya kampuni kwa kila mteja, kipindi kwa kipindi',
      )}
      mainAction={tab !== 'compose' && { label: newWord, icon: Plus, run: () => showTab('compose') }}
    >
      <Tabs
        label={title}
        value={tab}
        onChange={showTab}
        options={[
          { value: 'overview', label: WORDS.overview() },
          { value: 'compose', label: newWord },
          { value: 'library', label: lang('All reports', 'Ripoti zote') },
        ]}
      />
      {tab === 'overview' && <OverviewPane onLibrary={(chosen) => void showLibrary(chosen)} />}
      {tab === 'compose' && <ComposePane onDraft={showDraft} />}
      {tab === 'library' && <LibraryPane />}
    </Screen>
  );
}
