/*
 * Shows the hits for the typed text in a card, with the server's search running beside it.
 * SearchResults waits for the record lists and the tasks through Loaded, then Hits collects from
 * them on each render. ServerSearch stands outside Loaded, so it can ask the server while the
 * lists are still loading.
 */
import type { Signal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { firmTasks } from '../tasks/task-data.ts';
import { collectSmartHits, firmSearches } from './firm-hits.ts';
import { ServerSearch } from './server-search.tsx';

function Hits({ query }: { query: Signal<string> }) {
  const text = query.value.trim();
  const { total, hits } = collectSmartHits(text);
  const clear = () => (query.value = '');
  return (
    <Card
      title={lang(`${counted(total, 'result')} for “${text}”`, `Matokeo ${total} ya “${text}”`)}
      description={
        total > hits.length &&
        lang('The first of each kind. Type more to narrow them.', 'Ya kwanza ya kila aina. Andika zaidi kuyapunguza.')
      }
      actions={
        <Button size="small" onClick={clear}>
          {lang('Clear search', 'Futa utafutaji')}
        </Button>
      }
    >
      <ShortList most={hits.length} empty={lang(`Nothing matches “${text}”.`, `Hakuna kinacholingana na “${text}”.`)}>
        {hits.map((hit, index) => (
          <Item
            key={index}
            title={hit.title}
            detail={hit.sub}
            trailing={<Badge>{hit.badge}</Badge>}
            onClick={() => {
              // The text is cleared before the hit opens, which ends the search and brings the
              // dashboard back. Task hits skip this, so the results are still there afterwards.
              if (!hit.keepsQuery) clear();
              void hit.open();
            }}
          />
        ))}
      </ShortList>
    </Card>
  );
}

export function SearchResults({ query }: { query: Signal<string> }) {
  const among = firmSearches();
  // firmSearches returns a new array on each render, so the memo hangs on its length instead;
  // otherwise the joined resource would be built anew each time. Its value is just true, because
  // Hits reads the lists themselves.
  const lists = useMemo(() => joined([...among.map(({ list }) => list), firmTasks], () => true), [among.length]);
  return (
    <>
      <ServerSearch query={query} among={among} />
      <Loaded resource={lists}>{() => <Hits query={query} />}</Loaded>
    </>
  );
}
