/*
 * Draws the reports screen: a toolbar, a choice of categories, and the reports of the chosen one.
 * The chosen category and the search text are module signals, so the rail, the phone dropdown and
 * the search box write them, and the report area is drawn again from them without passing
 * callbacks around. A category is drawn by its own component, by the forms gallery, or as a list
 * of matching registry entries. The report records load alongside, and a failure of theirs shows
 * above the grid without replacing it.
 */
import { signal } from '@preact/signals';
import { ListFilter, Lock } from 'lucide-preact';
import type { ComponentType } from 'preact';
import type { AccessLogEntry } from '#contract/microfinance/reports/report-requests.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { LoadFailure } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Stack, Toolbar } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { BotReturns } from '../../bot-returns/return-list.tsx';
import { say } from '../catalogue/builders.ts';
import { REPORT_REGISTRY } from '../catalogue/registry.ts';
import { FORM_REGISTRY } from '../forms/registry.ts';
import { type Category, mayOpenCategory } from '../report-access.ts';
import { reportRecords, reportRequests } from '../report-data.ts';
import { filterState } from '../report-filters.ts';
import { CustomBuilder } from './custom-builder.tsx';
import { DateRange } from './date-range.tsx';
import { openFilterDrawer } from './filter-drawer.tsx';
import { FormsGallery, noAccess, ReportItem } from './report-items.tsx';
import './workspace.css';

const FRESH_FOR_MS = 30_000;
const HISTORY_LENGTH = 200;

const categories = vocabulary<Category>({
  business: ['Business', 'Biashara'],
  customers: ['Clients', 'Wateja'],
  loans: ['Loans', 'Mikopo'],
  repayments: ['Repayments', 'Marejesho'],
  risk: ['Arrears & Risk', 'Madeni na Hatari'],
  financial: ['Financial', 'Fedha'],
  compliance: ['Compliance', 'Uzingatiaji'],
  forms: ['Forms', 'Fomu'],
  custom: ['Custom', 'Maalum'],
  bot: ['BOT Returns', 'Ripoti za BOT'],
  history: ['History', 'Historia'],
});

/**
 * Kept outside the components, so the category and the search text survive leaving the screen and
 * coming back within the same page load. The text is also kept on a change of category: a word
 * typed under Loans still narrows the list under Risk.
 */
const activeCategory = signal<Category>('business');
const searchText = signal('');

const reportsOf = (wanted: Category) => REPORT_REGISTRY.filter(({ category }) => category === wanted);
/**
 * Counts what the registries hold, regardless of the search text. Forms have a registry of their
 * own; a category without entries gives 0, which the rail shows as a blank.
 */
const countOf = (category: Category) => (category === 'forms' ? FORM_REGISTRY : reportsOf(category)).length;

function History() {
  // Asks the server for up to 200 log entries at once; the table shows what comes back and does
  // not ask for more here.
  const query = { limit: HISTORY_LENGTH };
  return (
    <RecordList<AccessLogEntry>
      heading={<Text strong>{lang('Recent activity', 'Vitendo vya hivi karibuni')}</Text>}
      source={reportRequests.useList('GET /mf/reports/access-log', 'entries?', { query })}
      rowKey={({ at, reportId, action }) => at + reportId + action}
      columns={[
        dateColumn(lang('When', 'Lini'), ({ at }) => at, { withTime: true }),
        textColumn(lang('User', 'Mtumiaji'), ({ userEmail, userId }) => userEmail || userId),
        textColumn(lang('Report', 'Ripoti'), ({ reportId }) => reportId, { phone: 'title' }),
        textColumn(lang('Action', 'Kitendo'), ({ action }) => action),
      ]}
      empty={lang('No activity yet.', 'Hakuna shughuli.')}
      failed={lang('Failed to load.', 'Imeshindwa.')}
    />
  );
}

/**
 * A category missing from this table falls through to the forms gallery or the report list.
 * Workspace looks here too and leaves out the search box for these three, because CategoryView
 * draws them without the search text.
 */
const OWN_VIEWS: Partial<Record<Category, ComponentType>> = {
  custom: CustomBuilder,
  bot: BotReturns,
  history: History,
};

function CategoryView({ category }: { category: Category }) {
  const OwnView = OWN_VIEWS[category];
  // For a closed category the lock message takes the place of the component, so that component is
  // not mounted. History, for one, then sends no request for the log.
  if (OwnView) return mayOpenCategory(category) ? <OwnView /> : <EmptyState icon={Lock} title={noAccess()} />;

  // Both sides are compared in lower case, so " Arrears " finds a title with "arrears" in it. An
  // empty text is contained in every string, so without a search the whole category is listed.
  const wanted = searchText.value.trim().toLowerCase();
  if (category === 'forms') return <FormsGallery wanted={wanted} />;
  const reports = reportsOf(category).filter(({ title, description }) =>
    `${say(title)} ${say(description)}`.toLowerCase().includes(wanted),
  );
  // Reached in two cases: the category has no reports, or the search text matches none of them.
  if (reports.length === 0)
    return <EmptyState>{lang('No reports in this category yet.', 'Hakuna ripoti.')}</EmptyState>;
  // The phone layout leaves out the card title, since the dropdown in the toolbar already shows
  // the category.
  return (
    <Card title={isPhoneLayout.value ? undefined : categories.label(category)} flush>
      <ItemList label={categories.label(category)}>
        {reports.map((report) => (
          <ReportItem key={report.id} report={report} />
        ))}
      </ItemList>
    </Card>
  );
}

/**
 * Stands in for the dropdown on wide layouts and writes the same signal. The lock is a mark and
 * does not disable the item: clicking it still selects the category.
 */
function Rail() {
  return (
    <Card id="mfRptRail" flush>
      <ItemList label={lang('Categories', 'Makundi')}>
        {categories.values.map((category) => (
          <Item
            key={category}
            title={categories.label(category)}
            selected={category === activeCategory.value}
            onClick={() => (activeCategory.value = category)}
            trailing={
              <>
                {!mayOpenCategory(category) && <Lock size={14} aria-label={noAccess()} />}
                <Text tone="neutral">{countOf(category) || ''}</Text>
              </>
            }
          />
        ))}
      </ItemList>
    </Card>
  );
}

/** Watching the records starts their load, so that the first report opens at once. */
function RecordsFailure() {
  useFresh(reportRecords, FRESH_FOR_MS);
  const state = reportRecords.state.value;
  // Loading and success both draw nothing, so the space above the grid is used just for a failure
  // and its retry.
  return state.status === 'failed' ? (
    <LoadFailure failure={state.failure} onRetry={() => reportRecords.reload()} />
  ) : null;
}

export function Workspace() {
  // The two dates are taken out before counting because DateRange has its own place in the
  // toolbar. What is left counts when it is truthy: dates plus two other filters give "Filters
  // (2)", and dates alone give plain "Filters".
  const { dateFrom: _from, dateTo: _to, ...others } = filterState.value;
  const setCount = Object.values(others).filter(Boolean).length;
  const filters = (
    <Button icon={ListFilter} onClick={() => void openFilterDrawer()}>
      {lang('Filters', 'Vichujio') + (setCount > 0 ? ` (${setCount})` : '')}
    </Button>
  );
  return (
    <Stack>
      <Toolbar>
        {!OWN_VIEWS[activeCategory.value] && (
          <SearchBox value={searchText.value} onInput={(text) => (searchText.value = text)} />
        )}
        {isPhoneLayout.value && (
          <FilterSelect
            label={lang('Category', 'Kundi')}
            options={categories.options()}
            value={activeCategory.value}
            onChange={(category) => (activeCategory.value = category)}
          />
        )}
        <DateRange />
        {filters}
      </Toolbar>
      <RecordsFailure />
      <div class="report-workspace">
        {!isPhoneLayout.value && <Rail />}
        <div id="mfRptGrid">
          <CategoryView category={activeCategory.value} />
        </div>
      </div>
    </Stack>
  );
}
