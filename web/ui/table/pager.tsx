/*
 * Draws the bar under a list: which rows are in view, a choice of page size, and buttons to other
 * pages. It keeps no state of its own. `pageWindow` turns the total, the page and the size into a
 * range and buttons, and a press only reports the wish through `onPage` or `onPageSize`, so the
 * bar changes once its owner passes new props.
 */
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { FilterSelect } from '../screen/filter-select.tsx';
import { pageWindow, type PageSize } from './list-rules.ts';
import './pager.css';

interface PagerProps {
  total: number;
  /** From 1. */
  page: number;
  /**
   * 0 stands for all rows on one page.
   */
  pageSize: number;
  /** More rows may follow those that `total` counts. */
  isOpenEnded?: boolean;
  /** The rows are still being loaded: how many there are is not known yet. */
  isCounting?: boolean;
  /** Leaves out "All", for rows that come a page at a time. */
  isLimited?: boolean;
  /** Always has buttons, also for the first and the last page, and says "Rows". */
  isFull?: boolean;
  onPage: (page: number) => void;
  /** Left out where the server fixes the size of a page. */
  onPageSize?: (size: PageSize) => void;
}

export function Pager({
  total,
  pageSize,
  isOpenEnded,
  isCounting,
  isLimited,
  isFull,
  onPage,
  onPageSize,
  ...props
}: PagerProps) {
  // An empty list gets no bar, not even with `isFull`, since there is no first row for a range to
  // start from.
  if (total === 0) return null;
  // The extra row stands for those that may follow, so that a full last page still leads on: 40
  // rows at 20 a page count as 41, which need a third page.
  const { page, pageCount, start, end, buttons } = pageWindow(isOpenEnded ? total + 1 : total, props.page, pageSize);
  // `start` counts from 0, so page 2 at 20 a page starts at 20 and reads 21–40 when it is full.
  const range = `${formatNumber(start + 1)}–${formatNumber(end)}`;
  // Until the count is known, the page buttons stay away too, since they need to know the last
  // page.
  const count = isCounting ? '…' : formatNumber(total);
  const sizes: { value: PageSize; label: string }[] = [
    { value: 10, label: '10' },
    { value: 20, label: '20' },
    { value: 100, label: '100' },
  ];
  // The select falls back to 20 with `??`, not `||`, because this 0 is a real choice that must
  // stay selected.
  if (!isLimited) sizes.push({ value: 0, label: lang('All', 'Zote') });

  return (
    <div class="pagination-bar">
      <div class="pg-info">
        {isOpenEnded
          ? lang(`Showing ${range}`, `Inaonyesha ${range}`)
          : lang(`Showing ${range} of ${count}`, `Inaonyesha ${range} kati ya ${count}`)}
      </div>
      <div class="pg-controls">
        {onPageSize && (
          <div class="pg-per-page">
            <span>{isFull ? lang('Rows', 'Mistari') : lang('Show:', 'Onyesha:')}</span>
            <FilterSelect
              label={lang('Rows per page', 'Mistari kwa ukurasa')}
              options={sizes}
              value={sizes.find((size) => size.value === pageSize)?.value ?? 20}
              onChange={onPageSize}
            />
          </div>
        )}
        {(pageCount > 1 || isFull) && !isCounting && (
          <div class="pg-pages">
            {isFull && (
              <button
                type="button"
                class="pg-btn"
                aria-label={lang('First page', 'Ukurasa wa kwanza')}
                disabled={page === 1}
                onClick={() => onPage(1)}
              >
                «
              </button>
            )}
            <button
              type="button"
              class="pg-btn"
              aria-label={lang('Previous page', 'Ukurasa uliopita')}
              disabled={page === 1}
              onClick={() => onPage(page - 1)}
            >
              {isFull ? '‹' : '«'}
            </button>
            {buttons.map((number) => (
              <button
                key={number}
                type="button"
                class="pg-btn"
                aria-current={number === page ? 'page' : undefined}
                onClick={() => onPage(number)}
              >
                {number}
              </button>
            ))}
            <button
              type="button"
              class="pg-btn"
              aria-label={lang('Next page', 'Ukurasa unaofuata')}
              disabled={page === pageCount}
              onClick={() => onPage(page + 1)}
            >
              {isFull ? '›' : '»'}
            </button>
            {isFull && (
              <button
                type="button"
                class="pg-btn"
                aria-label={lang('Last page', 'Ukurasa wa mwisho')}
                disabled={page === pageCount}
                onClick={() => onPage(pageCount)}
              >
                »
              </button>
            )}
          </div>
        )}
      </div>
    </div>
  );
}
