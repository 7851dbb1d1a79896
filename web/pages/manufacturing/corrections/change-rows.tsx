import type { FieldChange } from '#contract/manufacturing/amendment.ts';
import { lang } from '#core/language.ts';
import { Facts } from '#ui/display/facts.tsx';
import { detailLabel } from '../history/detail-words.ts';
import { valueText } from './correction-patch.ts';

export const stopsCounting = () =>
  lang(
    'The whole record stops counting towards stock, money and reports.',
    'Rekodi nzima inaacha kuhesabiwa kwenye bidhaa, fedha na ripoti.',
  );

export function ChangeRows({ changes }: { changes: readonly FieldChange[] }) {
  const facts = changes.map(({ field, before, after }) => ({
    label: detailLabel(field),
    value: `${valueText(before, field)} → ${valueText(after, field)}`,
    wide: true,
  }));
  return <Facts facts={facts} />;
}
