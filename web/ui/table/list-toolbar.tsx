/*
 * Lays out a list's heading, search, filters and actions, and decides from the phone layout and
 * the number of filters whether the filters fold behind a button. The choices live in the filters
 * it is given and change through their `choose`; only whether the filters are unfolded is kept
 * here. The search and its toggle are built once, then placed either straight in the toolbar or in
 * a row shared with the actions.
 */
import { ListFilter as FilterIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '../actions/button.tsx';
import { classNames } from '../class-names.ts';
import { FilterSelect } from '../screen/filter-select.tsx';
import { Toolbar } from '../screen/layout.tsx';
import { MoreActions, type ScreenAction } from '../screen/screen-actions.tsx';
import { Segmented } from '../screen/tabs.tsx';
import { isPhoneLayout } from '../theme/phone-layout.ts';
import type { ChosenFilter } from './list-filters.ts';

const MOST_ABREAST = 2;

function FilterControl<Row>({ filter }: { filter: ChosenFilter<Row> }) {
  const { label, all, id, choice, choose } = filter;
  const Control = filter.tabs && !isPhoneLayout.value ? Segmented : FilterSelect;
  // The empty value stands for `all`: `passesFilter` lets every row through on it.
  const options = all ? [{ value: '', label: all }, ...filter.options] : filter.options;
  return <Control<string> id={id} label={label} options={options} value={choice} onChange={choose} />;
}

interface ListToolbarProps<Row> {
  heading?: ComponentChildren;
  searchBox?: ComponentChildren;
  filters: ChosenFilter<Row>[];
  controls?: ComponentChildren;
  /** Whether `controls` leave rows out. */
  isNarrowed?: boolean | undefined;
  /** Of a period that folds away with the filters, so that it stays in sight. */
  periodName?: string | undefined;
  moreActions: ScreenAction[];
  actions?: ComponentChildren;
}

/** One row on a phone, where the filters fold away behind a button beside the search. */
export function ListToolbar<Row>({
  heading,
  searchBox,
  filters,
  controls,
  periodName,
  moreActions,
  ...props
}: ListToolbarProps<Row>) {
  const actions =
    moreActions.length > 0 ? (
      <>
        {props.actions}
        <MoreActions actions={moreActions} />
      </>
    ) : (
      props.actions
    );
  // The hook must run before the early return below, or the order of hooks would change when an
  // empty toolbar gains content.
  const [isUnfolded, setUnfolded] = useState(false);
  const hasFilters = filters.length > 0 || Boolean(controls);
  if (!heading && !searchBox && !hasFilters && !actions) return null;

  // Beside a search box even one filter folds on a phone. Without one, two filters stay in sight,
  // while three, or two with `controls`, fold; `controls` count as one however much they hold.
  const folds =
    isPhoneLayout.value && hasFilters && (Boolean(searchBox) || filters.length + (controls ? 1 : 0) > MOST_ABREAST);
  const filtersLabel = lang('Filters', 'Vichujio');
  // A filter without `all` has no neutral choice, so it does not mark the toggle as set. Nor does
  // one that stands at `all`, whose choice is empty.
  const isNarrowed = props.isNarrowed || filters.some(({ all, choice }) => all && choice);
  const search = (
    <>
      {searchBox}
      {folds && (
        <Button
          class={classNames(
            'filter-toggle',
            Boolean(searchBox) && !periodName && 'button-icon-only',
            isNarrowed && 'filter-toggle-set',
          )}
          icon={FilterIcon}
          aria-label={periodName ? `${filtersLabel}: ${periodName}` : filtersLabel}
          aria-expanded={isUnfolded}
          onClick={() => setUnfolded(!isUnfolded)}
        >
          {periodName || (!searchBox && filtersLabel)}
        </Button>
      )}
    </>
  );
  // Beside a heading, what doesn't fit on a phone goes to the next row together.
  const keepsTogether = isPhoneLayout.value && Boolean(heading && searchBox);
  // When the search and the actions share a row of their own, the toolbar gets no actions, or they
  // would be drawn twice. Filters that do not fold show whatever `isUnfolded` says, so leaving the
  // phone layout cannot hide them.
  return (
    <Toolbar actions={!keepsTogether && actions}>
      {heading}
      {keepsTogether ? (
        <div class="toolbar list-search-row">
          {search}
          {actions}
        </div>
      ) : (
        search
      )}
      {hasFilters && (isUnfolded || !folds) && (
        <div class={folds ? 'toolbar list-filters-unfolded' : 'list-filters'}>
          {filters.map((filter) => (
            <FilterControl filter={filter} />
          ))}
          {controls}
        </div>
      )}
    </Toolbar>
  );
}
