import { useSignal } from '@preact/signals';
import { SearchX } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useMemo } from 'preact/hooks';
import { lang } from '#core/language.ts';
import type { ResourceState } from '#core/resource.ts';
import { ActionButtons } from '../action-buttons.tsx';
import { EmptyState } from '../empty-state.tsx';
import { Toolbar } from '../layout.tsx';
import { LoadFailure, type Loadable } from '../loaded.tsx';
import type { Action } from '../menu.tsx';
import { present, type OptionalItems } from '../present.ts';
import { SearchBox } from '../search-box.tsx';
import { Skeleton } from '../skeleton.tsx';
import { Pager } from './pager.tsx';
import { Table, type TableOptions } from './table.tsx';
import { useListRows, type ListOptions } from './use-list-rows.ts';
import '../card.css';
import './record-list.css';

export interface RecordListProps<Row> extends TableOptions<Row>, ListOptions<Row> {
  /** A resource of rows (see also `partOf`), or the rows themselves. */
  source: Loadable<readonly Row[]> | readonly Row[];
  rowKey: (row: Row) => string;
  searchId?: string;
  /** Beside the search box: `FilterSelect`, `Segmented`. They work through `filter` and `filterKey`. */
  filters?: ComponentChildren;
  /** At the toolbar's right. A function gets the rows that match, as an export needs. */
  actions?: ComponentChildren | ((rows: readonly Row[]) => ComponentChildren);
  /** Adds tick boxes and a bar. `untick` takes rows out of the selection: all of them unless some are given. */
  bulkActions?: (rows: Row[], untick: (rows?: readonly Row[]) => void) => OptionalItems<Action>;
  /** The bar's words, "3 selected" unless said. */
  bulkLabel?: (rows: Row[]) => string;
  /** Shown when there are rows but none passes the search and the filters. */
  noMatch?: string;
  /** Says what could not be loaded. */
  failed?: string;
  /** In its place when the server could not be reached. */
  unreachable?: string;
  retryLabel?: string;
  /** False shows every row and no pager. */
  paged?: boolean;
}

function stateOf<Row>(source: RecordListProps<Row>['source']): ResourceState<readonly Row[]> {
  return 'state' in source ? source.state.value : { status: 'loaded', data: source };
}

/** The list of a screen: loading, failure, search, sorting, paging, selection, totals, and cards on phones. */
export function RecordList<Row>(props: RecordListProps<Row>) {
  const { source, rowKey, search, filters, actions, bulkActions, paged = true } = props;
  const state = stateOf(source);
  const rows = state.status === 'loaded' ? state.data : [];
  const columns = useMemo(() => present(props.columns), [props.columns]);
  const list = useListRows(rows, columns, paged ? props : { ...props, pageSize: 0 });

  const ownSelection = useSignal<ReadonlySet<string>>(new Set());
  const selection = props.selection ?? (bulkActions && ownSelection);
  const tickedKeys = selection?.value;
  const ticked = tickedKeys?.size ? rows.filter((row) => tickedKeys.has(rowKey(row))) : [];

  function untick(some?: readonly Row[]) {
    if (!selection) return;
    const gone = new Set(some?.map(rowKey) ?? selection.value);
    selection.value = new Set([...selection.value].filter((key) => !gone.has(key)));
  }

  function searchFor(text: string) {
    list.setQuery(text);
    // A bulk action must not reach rows that a new search has put out of sight.
    if (bulkActions) untick();
  }

  const nothingMatches = (
    <EmptyState icon={SearchX}>
      {props.noMatch ?? lang('No matching results.', 'Hakuna matokeo yanayolingana.')}
    </EmptyState>
  );
  const isNarrowed = rows.length > 0 && Boolean(list.query || props.noMatch || props.filterKey);
  const empty = isNarrowed ? nothingMatches : (props.empty ?? lang('Nothing here yet.', 'Bado hakuna kitu hapa.'));

  return (
    <div class="card record-list">
      {(search !== false || filters || actions) && (
        <Toolbar actions={typeof actions === 'function' ? actions(list.matching) : actions}>
          {search !== false && (
            <SearchBox id={props.searchId} placeholder={search} value={list.query} onInput={searchFor} />
          )}
          {filters}
        </Toolbar>
      )}
      {state.status === 'loading' && <Skeleton lines={6} />}
      {state.status === 'failed' && (
        <LoadFailure
          failure={state.failure}
          title={props.failed}
          unreachable={props.unreachable}
          retryLabel={props.retryLabel}
          onRetry={() => 'reload' in source && source.reload()}
        />
      )}
      {state.status === 'loaded' && (
        <Table
          cards
          {...props}
          rows={list.shown}
          allRows={list.matching}
          firstIndex={list.start}
          sort={list.sort}
          onSort={list.setSort}
          selection={selection}
          empty={empty}
        />
      )}
      {paged && (
        <Pager
          total={list.matching.length}
          page={list.page}
          pageSize={list.pageSize}
          onPage={list.setPage}
          onPageSize={list.setPageSize}
        />
      )}
      {bulkActions && ticked.length > 0 && (
        <div class="bulk-bar" role="group" aria-label={lang('Selected rows', 'Safu zilizochaguliwa')}>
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
