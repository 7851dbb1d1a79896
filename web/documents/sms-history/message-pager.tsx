/*
 * Draws the bar below the messages: a choice of page size, the range on show and buttons to the
 * neighbouring pages. It keeps no state and reports each change to its parent, which passes the
 * new values back in.
 */
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { pageWindow, type PageSize } from '#ui/table/list-rules.ts';
import '#ui/table/pager.css';

interface MessagePagerProps {
  total: number;
  page: number;
  /**
   * Zero stands for all messages on one page, as the last option in the select shows.
   */
  size: PageSize;
  onPage: (page: number) => void;
  onSize: (size: PageSize) => void;
}

/** A history is read page by page, also an empty one, so it says where one stands in it. */
export function MessagePager({ total, size, onPage, onSize, ...props }: MessagePagerProps) {
  // The page is the one pageWindow returns, not the one passed in, so buttons, label and range
  // agree. The start counts from zero: 20 and 23 are shown as 21–23.
  const { page, pageCount, start, end } = pageWindow(total, props.page, size);
  const sizes = ([10, 50, 100] as const).map((value) => ({
    value: value as PageSize,
    label: lang(`${value} per page`, `${value} kwa ukurasa`),
  }));
  return (
    <div class="pagination-bar">
      <FilterSelect<PageSize>
        label={lang('Messages per page', 'Jumbe kwa ukurasa')}
        options={[...sizes, { value: 0, label: lang('All', 'Zote') }]}
        value={size}
        onChange={onSize}
      />
      <div class="pg-info">
        {total === 0
          ? lang('No messages', 'Hakuna jumbe')
          : lang(`Showing ${start + 1}–${end} of ${total}`, `Inaonyesha ${start + 1}–${end} kati ya ${total}`)}
      </div>
      <div class="pg-controls">
        <Button size="small" disabled={page === 1} onClick={() => onPage(page - 1)}>
          {lang('Prev', 'Nyuma')}
        </Button>
        <span>{lang(`Page ${page} of ${pageCount}`, `Ukurasa ${page} kati ya ${pageCount}`)}</span>
        <Button size="small" disabled={page === pageCount} onClick={() => onPage(page + 1)}>
          {lang('Next', 'Mbele')}
        </Button>
      </div>
    </div>
  );
}
