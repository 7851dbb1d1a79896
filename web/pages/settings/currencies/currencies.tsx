/*
 * Holds two forms that save separately: the base currency, kept in the settings, and the company's
 * own exchange rates, kept in the accounting lookups. The rates table sets the Bank of Tanzania's
 * mean beside an input for each listed currency. Stored rates become text through ratesIn,
 * parseOwnRates turns the typed text back into numbers, and changeLookups merges them into the
 * lookups. The bank's figures are for display here and are not saved.
 */
import { today } from '#contract/calendar-day.ts';
import { CURRENCIES } from '#contract/currencies.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { currentRates, tenantRates } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import type { TenantBlob } from '#core/storage/tenant-blob.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { changeLookups, type Lookups, readLookups } from '#features/accounting-lookups/lookups.ts';
import { booksInShillings, CurrencyField, currencyName } from '#features/currency/currency-field.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { changesTo } from '../frame/changes-to.ts';
import { SettingsForm } from '../frame/settings-form.tsx';
import { LISTED_CURRENCIES, parseOwnRates, typedRatesOf } from './own-rates.ts';

/**
 * A mean of 0 counts as none, as does a missing one, so callers have just undefined to deal with.
 */
const meanOf = (code: string) => currentRates.data?.rates?.[code]?.mean || undefined;

/**
 * Tells of a failed load, or else the date of the bank's rates; while there is no date the card
 * has no description.
 */
function publicationLine(): string | undefined {
  if (currentRates.state.value.status === 'failed')
    return lang("The Bank of Tanzania's rates could not be loaded.", 'Viwango vya Benki Kuu havikupakiwa.');
  // The date comes from the first listed currency that has a mean. If USD has none and EUR has
  // one, EUR's date is shown; if none has, the empty key is there just to keep the lookup valid.
  const date = currentRates.data?.rates?.[LISTED_CURRENCIES.find(meanOf) ?? '']?.rateDate;
  return (
    date && lang(`Bank of Tanzania: ${formatCalendarDate(date)}`, `Benki Kuu ya Tanzania: ${formatCalendarDate(date)}`)
  );
}

/**
 * Prefers the rates in the lookups and falls back to those in tenantRates when the lookups hold
 * none. It serves both the form's first values and the record that the form is compared with.
 */
const ratesIn = ({ data }: TenantBlob<Lookups>) => typedRatesOf(data?.exchangeRates ?? tenantRates.read());

function RatesForm({ stored }: { stored: TenantBlob<Lookups> }) {
  const form = useForm({
    initial: ratesIn(stored),
    record: editedSettings(readLookups, stored, ratesIn),
    // A returned text is the message for the user. One bad entry refuses the whole table, so no
    // part of it is saved.
    async submit(typed, before) {
      const rates = parseOwnRates(typed);
      if (!rates) {
        return lang(
          'Rates must be positive numbers, or blank for the Bank of Tanzania rate.',
          'Viwango viwe namba chanya, au wazi kutumia kiwango cha Benki Kuu.',
        );
      }
      // Compares numbers and not text, so "2,600" and "2600" count as the same rate.
      const changed = changesTo(parseOwnRates(before) ?? {}, rates);
      // Later spreads win. The typed rates fill gaps, the rates stored by now go over them, and
      // this form's own changes go on top. With changed as { USD: 2650 }, an EUR rate of 2850
      // stored meanwhile survives the 2800 still in this form. The date comes last, so each save
      // is stamped with today.
      const result = await changeLookups(({ exchangeRates }) => ({
        exchangeRates: { ...rates, ...exchangeRates, ...changed, date: today() },
      }));
      const failed = lang('Could not save exchange rates. Try again.', 'Imeshindikana kuhifadhi viwango. Jaribu tena.');
      return result.ok ? result : failureText(result, { fallback: failed, unreachable: failed });
    },
    onSaved: () => toast(lang('Exchange rates saved.', 'Viwango vya kubadilisha fedha vimehifadhiwa.')),
  });

  // The bank's mean is a placeholder and not a value: a field left blank is saved as 0, which
  // means no rate of the company's own.
  function ownRate(code: string) {
    const field = form.fields[code];
    if (!field) return null;
    return (
      <TextField
        id={`fx-rate-${code}`}
        aria-label={lang(`Your ${code} rate`, `Kiwango chako cha ${code}`)}
        inputMode="decimal"
        placeholder={meanOf(code)?.toFixed(2)}
        field={field}
      />
    );
  }

  return (
    <Form form={form} columns={1} submitLabel={lang('Save rates', 'Hifadhi viwango')}>
      <Table<string>
        rows={LISTED_CURRENCIES}
        rowKey={(code) => code}
        columns={[
          textColumn(WORDS.currency(), (code) => code, {
            strong: true,
            // A code missing from CURRENCIES gives an empty list, so the detail is undefined and
            // the row still shows its code.
            detail: (code) => CURRENCIES.filter((currency) => currency.code === code).map(currencyName)[0],
          }),
          numberColumn(lang('Bank of Tanzania', 'Benki Kuu'), meanOf, { format: (mean) => formatNumber(mean, 2) }),
          { header: lang('Your rate (TZS)', 'Kiwango chako (TZS)'), cell: ownRate, width: '44%' },
        ]}
      />
    </Form>
  );
}

/**
 * RatesForm is drawn inside Loaded because it takes its first values from the stored lookups and
 * needs them at once. The currency form above does not wait for them.
 */
export function View() {
  const lookups = useResource(readLookups);
  return (
    <Screen
      narrow
      title={lang('Currencies', 'Sarafu')}
      description={lang(
        'Your own rate is used only when the Bank of Tanzania gives none.',
        'Kiwango chako hutumika tu pale Benki Kuu isipotoa kiwango.',
      )}
    >
      <SettingsForm read={(settings) => ({ currency: settings.currency || BASE_CURRENCY })} write={(values) => values}>
        {({ fields }) => (
          <CurrencyField
            field={fields.currency}
            label={lang('Base currency', 'Sarafu ya msingi')}
            hint={booksInShillings()}
          />
        )}
      </SettingsForm>
      <Card title={lang('Exchange rates', 'Viwango vya kubadilisha fedha')} description={publicationLine()}>
        <Loaded resource={lookups}>{(stored) => <RatesForm stored={stored} />}</Loaded>
      </Card>
    </Screen>
  );
}
