import { type Signal, useSignal, useSignalEffect } from '@preact/signals';
import type { HostingClient } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { searchRows } from '#ui/table/list-rules.ts';
import { connector } from '../frame/connector.ts';
import { clientSearchText, nameOf, roster } from './roster.ts';

const PAUSE_MS = 600;
const NAMES_SHOWN = 8;

function foundText(term: string, clients: HostingClient[]): string {
  if (clients.length === 0)
    return lang(`WHMCS itself has no client matching “${term}”.`, `WHMCS yenyewe haina mteja “${term}”.`);
  const names = clients.slice(0, NAMES_SHOWN).map(nameOf).join(', ');
  return lang(
    `WHMCS has ${counted(clients.length, 'client')} matching “${term}” that the rolled-up roster does not carry: ${names}. Press Refresh to re-read the roster.`,
    `WHMCS ina wateja ${clients.length} wa “${term}” wasio kwenye orodha hii: ${names}. Bonyeza Onyesha upya.`,
  );
}

function Answer({ term }: { term: string }) {
  const state = useResource(
    () => connector.rows('GET /whmcs-connector/clients', 'clients?', { query: { limit: 25, search: term } }),
    [term],
  ).state.value;
  if (state.status === 'loaded') return <>{foundText(term, state.data)}</>;
  return (
    <>
      {state.status === 'loading'
        ? lang(
            `Nothing in the loaded roster matches “${term}” — asking WHMCS…`,
            `“${term}” hayupo kwenye orodha — inauliza WHMCS…`,
          )
        : lang(
            `No match for “${term}” in the loaded roster, and WHMCS could not be searched just now.`,
            `“${term}” hayupo kwenye orodha, na WHMCS haikupatikana kwa sasa.`,
          )}
    </>
  );
}

/** The roster is a snapshot, so a search that finds nobody in it is put to the billing system. */
export function WhmcsSearch({ query, onClear }: { query: Signal<string>; onClear: () => void }) {
  const unmatched = useSignal('');
  useSignalEffect(() => {
    const term = query.value.trim();
    const clients = roster.data?.clients;
    unmatched.value = '';
    const timer = setTimeout(() => {
      if (clients && searchRows(clients, term, clientSearchText).length === 0) unmatched.value = term;
    }, PAUSE_MS);
    return () => clearTimeout(timer);
  });

  if (!unmatched.value) return null;
  return (
    <Notice
      actions={
        <Button size="small" onClick={onClear}>
          {lang('Clear search and filters', 'Ondoa utafutaji na vichujio')}
        </Button>
      }
    >
      <Answer term={unmatched.value} />
    </Notice>
  );
}
