import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import type { Fields } from '#ui/form/field.ts';
import { NumberField } from '#ui/form/number-field.tsx';

interface Props {
  id: string;
  fields: Pick<Fields<{ exchangeRate: number; hasOwnRate: boolean }>, 'exchangeRate' | 'hasOwnRate'>;
  currency: string;
  on: string;
  /** What is paid, where a form may turn to another one. */
  paid?: string;
}

/** Starts at the central bank's rate for the day of the payment. */
export function DayRateField({ id, fields, currency, on, paid }: Props) {
  useEffect(() => {
    const asking = new AbortController();
    void serverData
      .call('GET /accounting/exchange-rates/current', { query: { on: on || undefined }, signal: asking.signal })
      .then((result) => {
        const mean = result.ok && result.data.rates?.[currency]?.mean;
        if (mean && !fields.hasOwnRate.value) fields.exchangeRate.value = mean;
      });
    return () => asking.abort();
  }, [on, paid]);

  return (
    <NumberField
      id={id}
      field={fields.exchangeRate}
      label={lang('Exchange rate on the day', 'Kiwango cha siku ya malipo')}
      prefix={`1 ${currency} =`}
      suffix="TZS"
      onChange={() => (fields.hasOwnRate.value = true)}
    />
  );
}
