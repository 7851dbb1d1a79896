import { useSignal } from '@preact/signals';
import { SearchX } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useMemo } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { type ResourceState, useFresh } from '#core/requests/resource.ts';
import { ActionButtons } from '../actions/action-buttons.tsx';
import type { Action } from '../actions/menu.tsx';
import { EmptyState } from '../feedback/empty-state.tsx';
import { dataOf, LoadFailure, type Loadable, MissingPart } from '../feedback/loaded.tsx';
import { Skeleton } from '../feedback/skeleton.tsx';
import { present, type OptionalItems } from '../present.ts';
import { ActionButton, MainButton, type ScreenAction } from '../screen/screen-actions.tsx';
import { useScreenOffer } from '../screen/screen-context.ts';
import type { GrowingList } from './growing-list.ts';
import { narrowsInPage } from './list-filters.ts';
import { ListSearch } from './list-search.tsx';
import { ListToolbar } from './list-toolbar.tsx';
import type { PagedSource } from './paged-source.ts';
import { Pager } from './pager.tsx';
import { Table, type TableOptions } from './table.tsx';
import { useListRows, type ListOptions } from './use-list-rows.ts';
import { useListView } from './use-list-view.ts';
import { usePagedRows } from './use-paged-rows.ts';
import { useTickedRows } from './use-ticked-rows.ts';
import '../display/card.css';
import './record-list.css';

export interface RecordListProps<Row> extends TableOptions<Row>, ListOptions<Row> {
  /** Its pager also leads to the first and the last page. */
  hasFullPager?: boolean;
  /** A resource of rows (see also `partOf`), the rows themselves, `createGrowingList`, or `createPagedSource`. */
  source: RowsInHand<Row> | PagedSource<Row> | GrowingList<Row>;
  /**
   * The first of a long list's rows, which come sooner. They stand in while the rest is on its way, wherever they fill
   * the page in view. Not for lists with totals or tick boxes, which need every row.
   */
  firstRows?: Loadable<readonly Row[]>;
  rowKey: (row: Row) => string;
  searchId?: string;
  /** At the toolbar's left, for one of several lists on a screen. */
  heading?: ComponentChildren;
  /** Beside `filters`, for what is no choice among options, such as a day. They work through `filter` and `filterKey`. */
  controls?: ComponentChildren;
  /** Whether `controls` leave rows out, which a phone tells on the button that folds them away. */
  isNarrowed?: boolean;
  /** What can be done with the rows that match, such as an export. A phone folds it into a menu beside the search. */
  moreActions?: (rows: readonly Row[]) => OptionalItems<ScreenAction>;
  /** Anything else at the toolbar's right. A function gets the rows that match. */
  actions?: ComponentChildren | ((rows: readonly Row[]) => ComponentChildren);
  /** Adds tick boxes and a bar. `untick` takes rows out of the selection: all of them unless some are given. */
  bulkActions?: (rows: Row[], untick: (rows?: readonly Row[]) => void) => OptionalItems<Action>;
  /** What was ticked stays so in the next search, where found rows are gathered for one action. */
  keepsTicks?: boolean;
  /** The bar's words, "3 selected" unless said. */
  bulkLabel?: (rows: Row[]) => string;
  /** The button under the text of `empty`: the screen's main action unless said. */
  emptyAction?: Action | false;
  /** Shown when there are rows but none passes the search and the filters. */
  noMatch?: string;
  /** Says what could not be loaded. */
  failed?: string;
  /** In its place when the server could not be reached. */
  unreachable?: string;
  retryLabel?: string;
  /** False shows every row and no pager. */
  paged?: boolean;
  /** The columns' footers are of all pages, though the source gives one at a time. */
  knowsTotals?: boolean;
}

type RowsInHand<Row> = Loadable<readonly Row[]> | readonly Row[];

const NO_ROWS: readonly never[] = [];
const FRESH_FOR_MS = 30_000;

function stateOf<Row>(source: RowsInHand<Row> | PagedSource<Row>): ResourceState<readonly Row[]> {
  if (!('state' in source)) return { status: 'loaded', data: source };
  if (!('show' in source)) return source.state.value;
  const state = source.state.value;
  return state.status === 'loaded' ? { status: 'loaded', data: state.data.rows } : state;
}

function NoMatch({ text }: { text?: string }) {
  return (
    <EmptyState icon={SearchX}>{text ?? lang('No matching results.', 'Hakuna matokeo yanayolingana.')}</EmptyState>
  );
}

/** The list of a screen: loading, failure, search, filters, sorting, paging, selection, totals, and cards on phones. */
export function RecordList<Row>(props: RecordListProps<Row>) {
  const { rowKey, search, controls, actions, bulkActions, empty, emptyAction, paged = true } = props;
  const offer = useScreenOffer();
  const { PageFilter } = offer;
  const longList = 'newest' in props.source ? props.source : undefined;
  const source = 'newest' in props.source ? props.source.current : props.source;
  const pagedSource = 'show' in source ? source : undefined;
  const state = stateOf(source);
  const firstRows = state.status === 'loading' ? (longList?.newest ?? dataOf(props.firstRows)) : undefined;
  // A server may give null for a record's empty list.
  const rows = (state.status === 'loaded' ? state.data : firstRows) ?? NO_ROWS;
  // Colleagues change it while other sections are open.
  useFresh({ renew: (maxAgeMs) => 'renew' in props.source && props.source.renew?.(maxAgeMs) }, FRESH_FOR_MS);
  const isPaged = Boolean(pagedSource);
  const columns = useMemo(() => {
    const all = present(props.columns);
    // One page's sum is no total.
    return isPaged && !props.knowsTotals ? all.map((column) => ({ ...column, footer: undefined })) : all;
  }, [props.columns, isPaged, props.knowsTotals]);
  const view = useListView(paged ? props : { ...props, pageSize: 0 });
  const rowsInHand = useListRows(pagedSource && !firstRows ? NO_ROWS : rows, columns, view, props);
  const pageInView = usePagedRows(pagedSource, columns, view, props.period);
  const list = (!firstRows && pageInView) || rowsInHand;
  const fillsPage = list.page === view.page && list.shown.length === view.pageSize;
  // A sort would bring up rows that are still to come.
  const isCounting = firstRows !== undefined && fillsPage && !view.sort;

  const ownSelection = useSignal<ReadonlySet<string>>(new Set());
  const selection = props.selection ?? (bulkActions && ownSelection);
  const tickedKeys = selection?.value;
  const ticked = useTickedRows(rows, tickedKeys, rowKey, pagedSource);

  function untick(some?: readonly Row[]) {
    if (!selection) return;
    const gone = new Set(some?.map(rowKey) ?? selection.value);
    selection.value = new Set([...selection.value].filter((key) => !gone.has(key)));
  }

  function searchFor(text: string) {
    view.setQuery(text);
    // A bulk action must not reach rows that a new search has put out of sight.
    if (bulkActions && !props.keepsTicks) untick();
  }

  // What the server has narrowed to nothing says nothing of whether there are records. It may also narrow by a choice
  // that the screen holds.
  const isNarrowedByServer =
    view.filters.some((filter) => filter.choice && filter.all && (filter.chosen || !narrowsInPage(filter))) ||
    Boolean(
      pagedSource &&
      (props.isNarrowed ||
        view.query ||
        pagedSource.answered.search ||
        Object.keys(pagedSource.answered.filters).length > 0 ||
        (pagedSource.answered.period && !list.outside)),
    );
  const hidden = state.status === 'loaded' && list.outside?.count ? list.outside : undefined;
  const hasNoRecords = state.status === 'loaded' && rows.length === 0 && !hidden && !isNarrowedByServer;
  const isNarrowed =
    Boolean(hidden || view.query || props.noMatch || props.filterKey) || view.filters.some(({ choice }) => choice);
  const offersSearch = search !== false && (!hasNoRecords || view.query !== '');

  function nothingShown() {
    if (hidden) return <NoMatch text={lang('Nothing in this period.', 'Hakuna kitu katika kipindi hiki.')} />;
    if (!hasNoRecords && isNarrowed) return <NoMatch text={props.noMatch} />;
    if (empty && typeof empty !== 'string') return empty;
    const { mainAction } = offer;
    const repeated = mainAction && <MainButton action={mainAction} repeated />;
    return (
      <EmptyState action={emptyAction === undefined ? repeated : emptyAction && <ActionButton action={emptyAction} />}>
        {empty || lang('Nothing here yet.', 'Bado hakuna kitu hapa.')}
      </EmptyState>
    );
  }

  return (
    <div class="card record-list">
      <ListToolbar
        heading={props.heading}
        searchBox={
          offersSearch && (
            <ListSearch
              id={props.searchId}
              placeholder={search}
              asksServer={isPaged}
              query={view.query}
              onQuery={searchFor}
            />
          )
        }
        filters={hasNoRecords ? view.filters.filter((filter) => !filter.all) : view.filters}
        controls={
          PageFilter ? (
            <>
              {controls}
              <PageFilter />
            </>
          ) : (
            controls
          )
        }
        isNarrowed={props.isNarrowed}
        periodName={PageFilter && props.period?.name()}
        moreActions={hasNoRecords ? [] : present(props.moreActions?.(list.matching) ?? [])}
        actions={typeof actions === 'function' ? actions(list.matching) : actions}
      />
      {state.status === 'loading' && !isCounting && <Skeleton lines={6} />}
      {state.status === 'failed' && (
        <LoadFailure
          failure={state.failure}
          title={props.failed}
          unreachable={props.unreachable}
          retryLabel={props.retryLabel}
          onRetry={() => 'reload' in source && source.reload()}
        />
      )}
      {(state.status === 'loaded' || isCounting) && (
        <Table
          inTurn
          cards
          {...props}
          columns={columns}
          rows={list.shown}
          allRows={list.matching}
          firstIndex={list.start}
          sort={view.sort}
          onSort={view.setSort}
          sortsBy={pagedSource ? 'sortKey' : 'value'}
          selection={selection}
          empty={list.shown.length === 0 && nothingShown()}
        />
      )}
      {'reload' in source && <MissingPart resource={source} class="list-hidden" />}
      {hidden && props.period && <p class="list-hidden">{props.period.hidden(hidden)}</p>}
      {paged && (!firstRows || isCounting) && (
        <Pager
          total={list.total}
          isCounting={isCounting}
          isOpenEnded={list.isOpenEnded}
          isLimited={isPaged}
          isFull={props.hasFullPager}
          page={list.page}
          pageSize={view.pageSize}
          onPage={view.setPage}
          onPageSize={view.setPageSize}
        />
      )}
      {bulkActions && ticked.length > 0 && (
        <div class="bulk-bar" role="group" aria-label={lang('Selected rows', 'Mistari iliyochaguliwa')}>
          <strong>
            {props.bulkLabel?.(ticked) ?? lang(`${ticked.length} selected`, `${ticked.length} zimechaguliwa`)}
          </strong>
          <ActionButtons
            actions={[{ label: lang('Clear', 'Ondoa'), run: () => untick() }, ...bulkActions(ticked, untick)]}
          />
        </div>
      )}
    </div>
  );
}
