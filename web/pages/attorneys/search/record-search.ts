/*
 * Builds one search each for clients, matters and parties from a description of where their rows
 * come from, which words count and how a hit looks. Typing is answered at once from the loaded
 * list through hits, while fill asks the server and merges its rows into that same list. Because
 * the search is computed from the list, merged rows turn up in the next hits without further
 * wiring. Prepared texts are kept per row and thrown away when a list they depend on changes.
 */
import { computed } from '@preact/signals';
import type { FirmClient, Party } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { plainLetters } from '#contract/search-text.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { narrowingSearch } from '#ui/table/list-rules.ts';
import { may } from '../access.ts';
import { clients, firm, matters, parties, serviceTypes } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';
import { caseStatusTerms } from '../labels/own-terms.ts';
import { clientName, clientsById, partyName } from '../labels/record-names.ts';
import { entityKinds } from '../labels/terms.ts';
import { openCase } from '../open-case.ts';

const SEARCH_LIMIT = 500;

interface Searchable<Row> {
  list: Resource<Row[]>;
  /** The server's own search; without a text, its broad list. */
  ask: (query: { q?: string; limit: number }) => Promise<Result<Row[]>>;
  /**
   * Identifies a row when lists are merged; a fetched row with an empty id is left out.
   */
  idOf: (row: Row) => string;
  words: (row: Row) => (string | undefined)[];
  /** The other lists that `words` reads. */
  dependsOn?: readonly Resource<unknown>[];
  hit: (row: Row) => SearchRecord;
}

/**
 * Known rows keep their places and new ones follow. A row that has been read again since the server was `asked` is the
 * newer one, and stays. A list that learns nothing stays the same list.
 */
function mergeRows<Row>(loaded: Row[], fetched: readonly Row[], asked: ReadonlySet<Row>, idOf: (row: Row) => string) {
  // A Map keeps the place of a key that is set again. Loaded rows A and B with fetched rows B2 (a
  // changed B) and C give A, B2, C.
  const byId = new Map(loaded.map((row) => [idOf(row), row]));
  // A fetched row counts as news if its id is unknown, or if the known row is the very object held
  // when the request began and its content differs. A known row that is not in `asked` was
  // replaced in the meantime and wins.
  const news = fetched.filter((row) => {
    const known = byId.get(idOf(row));
    return idOf(row) && (!known || (asked.has(known) && JSON.stringify(row) !== JSON.stringify(known)));
  });
  for (const row of news) byId.set(idOf(row), row);
  // Handing back the same array lets fill tell by identity that there is nothing to update.
  return news.length > 0 ? [...byId.values()] : loaded;
}

export interface RecordSearch {
  list: Resource<unknown>;
  /** A list may be cut off, so what the server finds for a text is added to it. */
  fill(text: string): Promise<Result>;
  hits(text: string, most: number): { total: number; first: SearchRecord[] };
}

function recordSearch<Row extends object>({ list, ask, idOf, words, dependsOn = [], hit }: Searchable<Row>) {
  // Reading the data of the other lists makes this recompute when one of them changes, which
  // starts an empty WeakMap. Without that, a matter would still be found under its client's old
  // name. A replaced row is a new object and so gets a new text by itself.
  const cache = computed(() => ({ from: dependsOn.map(({ data }) => data), texts: new WeakMap<Row, string>() }));

  function textOf(row: Row): string {
    const { texts } = cache.value;
    const text = texts.get(row) ?? plainLetters(words(row).join(' '));
    texts.set(row, text);
    return text;
  }

  // Reading the cache here rebuilds the search when a list in dependsOn changes, even if the rows
  // of this list stay the same.
  const search = computed(() => ({ from: cache.value, among: narrowingSearch(list.data ?? [], textOf) }));
  const find = (text: string) => search.value.among(text);

  async function fill(q: string): Promise<Result> {
    // Must be taken before the requests start, since mergeRows uses it to spot rows that were
    // replaced while they ran. It is empty if nothing is loaded yet.
    const asked = new Set(list.data);
    const replies = await Promise.all([list.load(), ask({ limit: SEARCH_LIMIT }), ask({ q, limit: SEARCH_LIMIT })]);
    // The first reply belongs to the list's own load and is skipped. Failed replies add no rows,
    // so one failing request does not lose what the other found.
    const fetched = replies.slice(1).flatMap((reply) => (reply.ok ? reply.data : []));
    const merged = list.data && mergeRows(list.data, fetched, asked, idOf);
    if (merged && merged !== list.data) list.update(() => merged);
    // The first failure is reported even though the rows of the successful replies have been
    // merged by now.
    return replies.find(({ ok }) => !ok) ?? succeed(undefined);
  }

  function hits(text: string, most: number) {
    const found = find(text);
    return { total: found.length, first: found.slice(0, most).map(hit) };
  }

  return { list, textOf, find, fill, hits };
}

export const clientSearch = recordSearch<FirmClient>({
  list: clients,
  ask: (query) => firm.rows('GET /attorneys/clients', 'clients?', { query }),
  idOf: (client) => client.clientId,
  words: ({ displayName, name, phone, email, notes, tin }) => [displayName, name, phone, email, notes, tin],
  hit: (client) => ({
    badge: lang('Clients', 'Wateja'),
    title: clientName(client),
    sub: dotted(entityKinds.label(client.clientKind), client.phone, client.email),
    // Whoever may write clients gets the editing dialog, and others the client-360 view. Either
    // one is imported only when a hit is opened.
    async open() {
      showSection('clients');
      if (may('clients.write'))
        void (await forDialog(import('../clients/client-dialog.tsx')))?.openClientDialog(client);
      else void (await forDialog(import('../clients/client-360.tsx')))?.openClient360(client.clientId);
    },
  }),
});

/**
 * A matter without a client id is looked up under an empty id, and the callers cope with finding
 * no client.
 */
const clientOf = ({ clientId = '' }: Matter) => clientsById.value.get(clientId);
const serviceOf = ({ serviceTypeId }: Matter) =>
  serviceTypes.data?.find((type) => type.serviceTypeId === serviceTypeId);

export const matterSearch = recordSearch<Matter>({
  list: matters,
  ask: (query) => firm.rows('GET /attorneys/matters', 'matters?', { query }),
  idOf: (matter) => matter.matterId,
  dependsOn: [clients, serviceTypes],
  // The client's name and phone are among the words, so a case can be found through its client.
  // That is why both lists stand in dependsOn.
  words(matter) {
    const client = clientOf(matter);
    return [
      matter.title,
      matter.matterNo,
      client && clientName(client),
      client?.phone,
      matter.status,
      serviceOf(matter)?.name,
    ];
  },
  hit(matter) {
    const client = clientOf(matter);
    return {
      badge: lang('Litigation / Cases', 'Mashauri'),
      title: shownName(matter.title) || '—',
      sub: dotted(matter.matterNo, client && clientName(client), caseStatusTerms.label(matter.status)),
      open: () => openCase(matter.matterId),
    };
  },
});

export const partySearch = recordSearch<Party>({
  list: parties,
  ask: (query) => firm.rows('GET /attorneys/parties', 'parties?', { query }),
  idOf: (party) => party.partyId,
  words: (party) => [partyName(party), party.phone, party.tin, party.email, party.nationalId, party.notes, party.kind],
  hit: (party) => ({
    badge: lang('Parties', 'Wahusika'),
    title: partyName(party),
    sub: dotted(entityKinds.label(party.kind), party.phone, vxTaxIdLine('TIN', party.tin, ' ')),
    // Without the right to write parties, opening a hit leads to the section and no further.
    async open() {
      showSection('parties');
      if (may('parties.write')) void (await forDialog(import('../parties/party-dialog.tsx')))?.openPartyDialog(party);
    },
  }),
});
