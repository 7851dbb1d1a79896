import type { FieldChange } from '#contract/manufacturing/amendment.ts';
import { twinsOf } from '#contract/manufacturing/trade-lines.ts';
import { lang } from '#core/language.ts';
import { Facts } from '#ui/display/facts.tsx';
import { detailLabel } from '../history/detail-words.ts';
import { valueText } from './correction-patch.ts';

export const stopsCounting = () =>
  lang(
    'The whole record stops counting towards stock, money and reports.',
    'Rekodi nzima inaacha kuhesabiwa kwenye bidhaa, fedha na ripoti.',
  );

/** What a record of this type holds under two keys is one change. */
export function ChangeRows({ changes, of = '' }: { changes: readonly FieldChange[]; of?: string }) {
  const isTold = (key: string, place: number) =>
    changes.slice(0, place).some(({ field }) => twinsOf(of, key).includes(field));
  const distinct = changes.filter(({ field }, place) => !isTold(field, place));
  const facts = distinct.map(({ field, before, after }) => ({
    label: detailLabel(field),
    value: `${valueText(before, field)} → ${valueText(after, field)}`,
    wide: true,
  }));
  return <Facts facts={facts} />;
}
