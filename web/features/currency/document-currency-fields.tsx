import { batch } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { BASE_CURRENCY, currencyCode } from '#contract/money.ts';
import { currentRates, rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import type { DocumentCurrency } from './convert-amount.ts';
import { CurrencyField } from './currency-field.tsx';

export interface CurrencyValues extends DocumentCurrency {
  /** The rate was typed or came with a stored document, so no default rate may replace it. */
  hasOwnRate: boolean;
}

/** A form's first currency values, from a stored document or for a new one. */
export function currencyValues(stored?: Partial<DocumentCurrency>): CurrencyValues {
  const code = currencyCode(stored?.currencyCode);
  const ownRate = code === BASE_CURRENCY ? 0 : (stored?.exchangeRate ?? 0);
  return { currencyCode: code, exchangeRate: ownRate || rateFor(code), hasOwnRate: ownRate > 0 };
}

/** What is saved with the document. */
export function savedCurrency({ currencyCode: code, exchangeRate }: DocumentCurrency): DocumentCurrency {
  return { currencyCode: code, exchangeRate: code === BASE_CURRENCY ? 1 : exchangeRate };
}

interface DocumentCurrencyFieldsProps {
  /** The start of the element ids, as `inv` in `inv_currency`. */
  prefix: string;
  fields: Fields<CurrencyValues>;
  disabled?: boolean;
  /** Asks for the rate in the label, as "Rate (1 USD = ? TZS)". */
  asksInLabel?: boolean;
}

/** A document's currency and, for a foreign one, its rate. */
export function DocumentCurrencyFields({ prefix, fields, disabled, asksInLabel }: DocumentCurrencyFieldsProps) {
  const code = fields.currencyCode.value;
  const defaultRate = rateFor(code);
  const ownRates = useRef(new Map<string, number>());

  useEffect(() => void currentRates.load(), []);
  useEffect(() => {
    if (!fields.hasOwnRate.value) fields.exchangeRate.value = defaultRate;
  }, [defaultRate]);

  /** A dollar's rate says nothing of the euro, but is there again when the dollar is. */
  function choose(next: string) {
    if (fields.hasOwnRate.value) ownRates.current.set(code, fields.exchangeRate.value);
    const ownRate = ownRates.current.get(next) ?? 0;
    batch(() => {
      fields.currencyCode.value = next;
      fields.hasOwnRate.value = ownRate > 0;
      fields.exchangeRate.value = ownRate || rateFor(next);
    });
  }

  return (
    <>
      <CurrencyField
        id={`${prefix}_currency`}
        label={WORDS.currency()}
        value={code}
        onChange={choose}
        disabled={disabled}
      />
      {code !== BASE_CURRENCY && (
        <NumberField
          id={`${prefix}_exchangeRate`}
          field={fields.exchangeRate}
          label={
            asksInLabel
              ? lang(`Rate (1 ${code} = ? TZS)`, `Kiwango (1 ${code} = ? TZS)`)
              : lang('Exchange rate', 'Kiwango cha ubadilishaji')
          }
          prefix={asksInLabel ? undefined : `1 ${code} =`}
          suffix="TZS"
          min={0}
          onChange={() => (fields.hasOwnRate.value = true)}
        />
      )}
    </>
  );
}

/** For a form's `validate`, under `exchangeRate`. */
export function rateProblem({ currencyCode: code, exchangeRate }: DocumentCurrency): string | undefined {
  if (code === BASE_CURRENCY || exchangeRate > 0) return undefined;
  return lang(`Enter a valid exchange rate for ${code}.`, `Weka kiwango sahihi cha ubadilishaji wa ${code}.`);
}
