/*
 * Two date fields side by side that write straight into the caller's signals. The same words serve
 * as placeholder and as the accessible name.
 */
import type { Signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { DateField } from '#ui/form/date-field.tsx';

export function DueRange({ from, to }: { from: Signal<string>; to: Signal<string> }) {
  const [first, last] = [lang('Due from', 'Deni tangu'), lang('Due to', 'Deni hadi')];
  return (
    <>
      <DateField field={from} aria-label={first} placeholder={first} />
      <DateField field={to} aria-label={last} placeholder={last} />
    </>
  );
}
