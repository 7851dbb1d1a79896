import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { Badge } from '#ui/display/badge.tsx';
import { openListSheet } from './list-sheet.tsx';
import { SEARCHED_LISTS, searchMatches } from './search-records.ts';

const MOST_MATCHES = 30;

const ready = joined(SEARCHED_LISTS, () => []);

function find(query: string) {
  return searchMatches(query)
    .slice(0, MOST_MATCHES)
    .map(({ title, sub, badge, open }) => ({ title, detail: sub, trailing: <Badge>{badge}</Badge>, choose: open }));
}

export function openSearchSheet(): void {
  openListSheet({
    title: lang('Search records', 'Tafuta rekodi'),
    source: ready,
    find,
    empty: '',
    placeholder: lang('Search…', 'Tafuta…'),
  });
}
