/*
 * Reads the coffee records and derives the batches and the release orders from them. The log is
 * sorted oldest first because batchesOf lets later records override earlier ones.
 */
import { COFFEE_TYPES, TAB_FLOWS } from '#contract/manufacturing/coffee/chain.ts';
import { joined } from '#core/requests/joined.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { batchesOf, releasesIn } from './roll-ups.ts';

/**
 * Compares as text, so createdAt must keep a format whose text order is its time order.
 */
const inTextOrder = (one = '', other = '') => Number(one > other) - Number(one < other);

/** The records of these types, oldest first. */
export const coffeeLogOf = (types: readonly string[]) =>
  readFrom(types, (records) => records.toSorted((one, other) => inTextOrder(one.createdAt, other.createdAt)));

export const coffeeLog = coffeeLogOf(COFFEE_TYPES);

/**
 * Counts as no batches until the log has data.
 */
export const batches = joined([coffeeLog], () => batchesOf(coffeeLog.data ?? []));

export const releases = readFrom(TAB_FLOWS['coffee-releases'], (records) => releasesIn(records).toReversed());
