/*
 * Puts the search box above its children and swaps the children for the results while something is
 * typed. The results module is imported on demand through a resource, which Loaded turns into its
 * waiting, failed or ready display. Box and SmartSearch share the query signal, so they need no
 * props between them.
 */
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { isSearching, query } from './dashboard-search.ts';
import './smart-search.css';

const results = createResource(async () => {
  // A failed import becomes an ordinary failure result, which Loaded can show.
  const loaded = await import('./search-results.tsx').catch(() => undefined);
  return loaded ? succeed(loaded) : fail(lang('Could not load the search.', 'Imeshindwa kupakia utafutaji.'));
});

/**
 * Focus already starts the import, giving it a head start on the first typed letter.
 */
function Box() {
  return (
    <div role="search" class="smart-search" onFocusIn={() => results.load()}>
      <SearchBox
        id="attSmartSearch"
        value={query.value}
        onInput={(text) => (query.value = text)}
        placeholder={lang('Search clients, cases, parties and tasks…', 'Tafuta wateja, mashauri, wahusika na kazi…')}
      />
    </div>
  );
}

/** A search over the firm's records, whose hits stand in place of the children. */
export function SmartSearch({ children }: { children: ComponentChildren }) {
  return (
    <>
      <Box />
      {isSearching.value ? (
        <Loaded resource={results}>{({ SearchResults }) => <SearchResults query={query} />}</Loaded>
      ) : (
        children
      )}
    </>
  );
}
