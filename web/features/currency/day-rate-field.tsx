/*
 * Shows an exchange rate field and fills it with the mean rate that the server gives for the
 * chosen day. Typing marks the rate as the user's own, and from then on no answer replaces it.
 */
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';

interface Props {
  id: string;
  form: Pick<FormState<{ exchangeRate: number; hasOwnRate: boolean }>, 'fields' | 'prefill'>;
  currency: string;
  /**
   * When empty, the request carries no day.
   */
  on: string;
  /** What is paid, where a form may turn to another one. */
  paid?: string;
}

/** Starts at the central bank's rate for the day of the payment. */
export function DayRateField({ id, form, currency, on, paid }: Props) {
  const { fields, prefill } = form;
  useEffect(() => {
    const asking = new AbortController();
    void serverData
      .call('GET /accounting/exchange-rates/current', { query: { on: on || undefined }, signal: asking.signal })
      .then((result) => {
        const mean = result.ok && result.data.rates?.[currency]?.mean;
        // Checked when the answer arrives, so a rate typed in the meantime stays.
        if (mean && !fields.hasOwnRate.value) prefill({ exchangeRate: mean });
      });
    // Stops the earlier request when the day changes or the field goes away, so a late answer
    // cannot overwrite a newer one.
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
