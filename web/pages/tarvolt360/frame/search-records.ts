/*
 * Searches the records of the current mode for a text and returns up to twelve hits that open
 * their record. Each mode gets an index of lower-cased texts on its first search, which is kept in
 * `indexes` and asked to load again on each later one.
 */
import { firstTextIn, recordId, type RecordType, textIn } from '#contract/fleet/record-types.ts';
import { dotted } from '#core/dotted.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { label, recordTitle, routeText } from '../register/display.ts';
import { openRecord } from '../register/openers.ts';
import { fromRecords, rowsOf, vehiclePlate } from '../register/records.ts';
import { currentMode } from './modes.ts';

const MOST_HITS = 12;

function entryOf(type: RecordType, record: object) {
  const title = recordTitle(type, record);
  const sub = dotted(
    firstTextIn(record, 'customerName', 'clientName', 'driverName', 'currentDriverName'),
    type === 'vehicle' ? '' : vehiclePlate(textIn(record, 'vehicleId')),
    `${textIn(record, 'make')} ${textIn(record, 'model')}`.trim(),
    routeText(textIn(record, 'origin'), textIn(record, 'destination')),
    firstTextIn(record, 'containerNumber', 'blNumber', 'customerPhone', 'phone'),
  );
  return { type, id: recordId(record, type), title, sub, text: `${title} ${sub}`.toLowerCase() };
}

const indexes = new Map<string, ReturnType<typeof indexOf>>();

/**
 * Vehicles are read along with the searched types, because `entryOf` turns a record's `vehicleId`
 * into a plate.
 */
function indexOf(types: RecordType[]) {
  return fromRecords(['vehicle', ...types], () =>
    types.flatMap((type) => rowsOf(type).map((record) => entryOf(type, record))),
  );
}

/**
 * `query` is compared as it is with lower-cased text, so it has to arrive in lower case: 'Toyota'
 * would match nothing.
 */
export async function searchRecords(query: string): Promise<SearchRecord[]> {
  const { id: mode, searched } = currentMode();
  const index = indexes.get(mode) ?? indexOf(searched);
  indexes.set(mode, index);
  const entries = await index.load();
  // A failed read gives no hits rather than an error.
  if (!entries.ok) return [];
  return entries.data
    .filter(({ text }) => text.includes(query))
    .slice(0, MOST_HITS)
    .map(({ type, id, title, sub }) => ({ title, sub, badge: label(type), open: () => openRecord(type, id) }));
}
