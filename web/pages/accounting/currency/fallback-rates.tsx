/*
 * Shows and saves the rates a company types in for four currencies, next to the published rate
 * where one is known. The stored lookups are loaded first and turned into form values. A save then
 * writes the changed rates and the date back into the same lookups, where other data may live
 * beside them. Published rates appear as hints and are never copied into the fields.
 */
import { today } from '#contract/calendar-day.ts';
import { toAmount } from '#contract/money.ts';
import { platformRates } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { useResource } from '#core/requests/resource.ts';
import type { TenantBlob } from '#core/storage/tenant-blob.ts';
import { changeLookups, type Lookups, readLookups } from '#features/accounting-lookups/lookups.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';

/**
 * The literal types let a code index both the form values and the form fields. A code added here
 * also needs its entry in ratesIn.
 */
const CODES = ['USD', 'EUR', 'GBP', 'KES'] as const;

/**
 * Gives the hint under a rate field, or undefined when the rate is missing or zero, so no hint
 * claims a rate of zero.
 */
function publishedRate(code: string): string | undefined {
  const rate = platformRates.value[code];
  return rate ? lang(`Bank of Tanzania: ${formatNumber(rate, 2)}`, `Benki Kuu: ${formatNumber(rate, 2)}`) : undefined;
}

/**
 * Maps the stored blob to form values. A company that has saved no rates yet goes through the
 * empty object, and its date becomes today. The same function serves as the initial value and as
 * the reader for the record, so both have the same shape.
 */
function ratesIn({ data }: TenantBlob<Lookups>) {
  const { USD, EUR, GBP, KES, date } = data?.exchangeRates ?? {};
  return {
    USD: toAmount(USD),
    EUR: toAmount(EUR),
    GBP: toAmount(GBP),
    KES: toAmount(KES),
    date: String(date || today()),
  };
}

function RatesForm({ stored }: { stored: TenantBlob<Lookups> }) {
  const form = useForm({
    initial: ratesIn(stored),
    record: editedSettings(readLookups, stored, ratesIn),
    // Sends the rates that differ from the values before the edit. If USD was 2,500 and EUR 2,700
    // and the user sets EUR to 2,750, the typed list holds EUR alone. USD then comes from the
    // exchangeRates handed to the callback, not from this form. The spread order matters: typed
    // rates must follow the existing ones to replace them. The date is written at each save, and
    // an empty one becomes today.
    submit(rates, before) {
      const typed = CODES.filter((code) => rates[code] !== before[code]).map((code) => [code, rates[code]]);
      return changeLookups(({ exchangeRates }) => ({
        exchangeRates: { ...exchangeRates, ...Object.fromEntries(typed), date: rates.date || today() },
      }));
    },
    onSaved: () => toast(lang('Exchange rates saved.', 'Viwango vya ubadilishaji vimehifadhiwa.')),
  });

  return (
    <Form form={form} columns={3} submitLabel={lang('Save Exchange Rates', 'Hifadhi Viwango')}>
      <TextField
        label={lang('Base Currency', 'Sarafu ya Msingi')}
        value={lang('TZS (Tanzanian Shilling)', 'TZS (Shilingi ya Tanzania)')}
        disabled
      />
      {CODES.map((code) => (
        <NumberField
          key={code}
          id={`adj_${code.toLowerCase()}`}
          field={form.fields[code]}
          label={lang(`${code} Rate (1 ${code} = ? TZS)`, `Kiwango cha ${code} (1 ${code} = ? TZS)`)}
          placeholder={code === 'USD' ? lang('BoT rate', 'Kiwango cha BoT') : lang('Manual rate', 'Kiwango chako')}
          hint={publishedRate(code)}
          min={0}
        />
      ))}
      <DateField field={form.fields.date} label={lang('Adjustment Date', 'Tarehe ya Marekebisho')} />
    </Form>
  );
}

/**
 * The form takes its starting values from the stored blob, so it is rendered from inside Loaded,
 * which hands that blob over.
 */
export function FallbackRates() {
  const lookups = useResource(readLookups);
  return (
    <Card
      title={lang('Exchange rates', 'Viwango vya ubadilishaji')}
      description={lang(
        'The rates used to state foreign-currency documents in shillings. Every currency the Bank of Tanzania publishes is fetched automatically. The fields below are only a fallback for USD, EUR, GBP and KES when that feed has not arrived yet.',
        'Viwango vinavyotumika kubadilisha hati za fedha za kigeni kuwa shilingi. Kila sarafu inayotangazwa na Benki Kuu ya Tanzania hupatikana yenyewe. Sehemu zilizo hapa chini ni akiba tu kwa USD, EUR, GBP na KES pale taarifa hizo zinapochelewa.',
      )}
    >
      <Loaded resource={lookups}>{(stored) => <RatesForm stored={stored} />}</Loaded>
    </Card>
  );
}
