import { COFFEE_TYPES, TAB_FLOWS } from '#contract/manufacturing/coffee/chain.ts';
import { joined } from '#core/joined.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { batchesOf, releasesIn } from './roll-ups.ts';

const inTextOrder = (one = '', other = '') => Number(one > other) - Number(one < other);

/** Every coffee record, oldest first. */
export const coffeeLog = readFrom(COFFEE_TYPES, (records) =>
  records.toSorted((one, other) => inTextOrder(one.createdAt, other.createdAt)),
);

export const batches = joined([coffeeLog], () => batchesOf(coffeeLog.data ?? []));

export const releases = readFrom(TAB_FLOWS['coffee-releases'], (records) => releasesIn(records).toReversed());
