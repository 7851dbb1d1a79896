/*
 * Looks up clients of the WHMCS roster for a search and opens the one chosen. The connection
 * status is loaded first, since isUnconnected is asked right after it; without a connection the
 * result is empty and the roster is not loaded.
 */
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { roster } from './clients/roster.ts';
import { connectionStatus, isUnconnected } from './frame/connector.ts';
import { showClient } from './frame/openers.ts';

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  await connectionStatus.load();
  if (isUnconnected()) return [];
  return searchList(query, {
    list: { load: async () => mapResult(await roster.load(), ({ clients }) => clients) },
    badge: () => lang('Client', 'Mteja'),
    texts: (client) => [client.name, client.companyName, client.email, client.phoneNumber, `#${client.whmcsClientId}`],
    open: (client) => showClient(client.whmcsClientId),
  });
}
