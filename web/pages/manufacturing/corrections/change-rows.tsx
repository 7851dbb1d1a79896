/*
 * Turns field changes into rows that read before → after. `ChangeRows` leaves out a change that
 * another one in the same list already expresses, then words the rest with location names in place
 * of ids.
 */
import type { FieldChange } from '#contract/manufacturing/amendment.ts';
import { twinsOf } from '#contract/manufacturing/trade-lines.ts';
import { lang } from '#core/language.ts';
import { Facts } from '#ui/display/facts.tsx';
import { detailLabel } from '../history/detail-words.ts';
import { locations } from '../locations/locations.ts';
import { valueText } from './correction-patch.ts';

export const stopsCounting = () =>
  lang(
    'The whole record stops counting towards stock, money and reports.',
    'Rekodi nzima inaacha kuhesabiwa kwenye bidhaa, fedha na ripoti.',
  );

/** The change that says the same in words. */
const NAMED_BY = new Map([
  ['locationId', 'locationName'],
  ['locationKind', 'locationName'],
  ['Location ID', 'Location name'],
]);

/**
 * An id without a known location is shown as it is.
 */
const placeName = (value: unknown) => locations().find(({ id }) => id === value)?.name ?? value;

/** What a record of this type holds under two keys, one for each language, is one change. */
export function ChangeRows({ changes, of = '' }: { changes: readonly FieldChange[]; of?: string }) {
  const facts = changes.flatMap(({ field, before, after }) => {
    // If both language keys changed, the row of the first stands for the two and the other is
    // dropped. If only one changed, it becomes `first`, and `detailLabel` names it.
    const [first, english] = twinsOf(of, field).filter((twin) => changes.some((change) => change.field === twin));
    if (field !== first || changes.some((change) => change.field === NAMED_BY.get(field))) return [];
    const label = english ? lang(english, first) : detailLabel(field);
    return {
      label,
      value: `${valueText(placeName(before), field)} → ${valueText(placeName(after), field)}`,
      wide: true,
    };
  });
  return <Facts facts={facts} />;
}
