/*
 * Shows what clearing jobs charge and earn, with a currency calculator beneath. The key figures
 * are worked out here from two record lists, so they stay blank until both have loaded, while the
 * register lists get a record type and column definitions and load for themselves. The calculator
 * stands apart: its amount and currency live in signals of its own component, are not saved, and
 * reach the result line on each change.
 */
import { useSignal } from '@preact/signals';
import { chargeTotals } from '#contract/fleet/clearing/charge-rules.ts';
import { currentRates, rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { vatRate } from '../../register/earnings.ts';
import { newAction } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { listOf } from '../../register/records.ts';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { jobColumn } from '../clearing-data.ts';

/**
 * TZS is left out because it is the currency converted into. The list must keep USD, which the
 * converter starts with.
 */
const CURRENCIES = ['USD', 'EUR', 'GBP', 'CNY', 'JPY', 'AED', 'INR', 'ZAR', 'KES', 'UGX'];

/**
 * Works through the states in order: rates loading, no amount, no rate, then the result. An
 * earlier state hides the later ones, so an empty amount gives the prompt even for a currency
 * without a rate.
 */
function Conversion({ amount, currency }: { amount: number | null; currency: string }) {
  const rate = rateFor(currency);
  // Checked before the rate, as a rate that is still loading would otherwise be reported as
  // missing.
  if (currentRates.state.value.status === 'loading') return WORDS.loading();
  // Null and 0 both bring up the prompt, so a conversion of zero is not shown.
  if (!amount)
    return lang(
      'Enter a foreign-currency amount to convert to TZS at the configured rate.',
      'Weka kiasi cha fedha ya kigeni ili kibadilishwe kuwa TZS.',
    );
  if (!rate) return lang(`${currency} has no exchange rate.`, `${currency} haina kiwango cha ubadilishaji.`);
  // The rate is TZS for one unit of the foreign currency, and the product is rounded to a whole
  // shilling: 12.5 at 2,610.3 gives 32,628.75, shown as 32,629.
  return (
    <>
      {`${formatQuantity(amount)} ${currency} @ ${rate} = `}
      <strong>{formatMoney(Math.round(amount * rate))}</strong>
    </>
  );
}

function FxConverter() {
  // Null stands for an emptied field, which NumberField may write back because it is nullable.
  const amount = useSignal<number | null>(null);
  const currency = useSignal('USD');
  return (
    <Card title={lang('Multi-currency / FX converter', 'Kibadilisha sarafu')}>
      <FormGrid>
        <NumberField id="tvFxAmt" label={WORDS.amount()} field={amount} nullable />
        <SelectField
          id="tvFxCcy"
          label={WORDS.currency()}
          field={currency}
          options={CURRENCIES.map((code) => ({ value: code, label: code }))}
        />
      </FormGrid>
      <p id="tvFxOut" role="status">
        <Conversion amount={amount.value} currency={currency.value} />
      </p>
    </Card>
  );
}

export function View() {
  const [charges, jobs] = [listOf('clearing_charge').data, listOf('clearing_job').data];
  // Stays undefined until both lists are there. An empty list is truthy, so a company with no
  // charges gets computed totals and not blanks.
  const totals = charges && jobs && chargeTotals(charges, jobs, vatRate());
  // The four card keys pick both the label and the figure, so each must be a field of the
  // chargeTotals result. The charge list needs the jobs because jobColumn looks up their numbers.
  // A rate card with no transport mode is shown as valid for all modes.
  return (
    <Screen
      title={lang('Charges', 'Tozo')}
      mainAction={newAction('clearingCharge', lang('Charge line', 'Tozo'))}
      moreActions={[newAction('rateCard', lang('Rate card', 'Kadi ya bei'))]}
    >
      <Kpis
        cards={(['revenue', 'disbursement', 'expense', 'margin'] as const).map((key) => ({
          label: label(key),
          value: totals && formatMoney(totals[key]),
        }))}
      />
      <RegisterList<'clearing_charge'>
        type="clearing_charge"
        needs={['clearing_job']}
        heading={lang('Itemized charge heads', 'Tozo kwa vipengele')}
        empty={lang('No charge lines yet.', 'Bado hakuna tozo.')}
        columns={[
          textColumn(TRADE.charge(), (charge) => charge.chargeName, { strong: true }),
          jobColumn(),
          textColumn(WORDS.type(), (charge) => label(charge.chargeType)),
          textColumn(WORDS.category(), (charge) => label(charge.category), { phone: 'hidden' }),
          amountColumn(WORDS.amount(), (charge) => charge.totalAmount),
          textColumn(WORDS.tax(), (charge) => label(charge.taxTreatment), { phone: 'hidden' }),
          statusColumn(),
        ]}
      />
      <RegisterList<'clearing_rate_card'>
        type="clearing_rate_card"
        heading={lang('Rate cards', 'Kadi za bei')}
        search={false}
        emptyAction={false}
        empty={lang('No rate cards yet.', 'Bado hakuna kadi za bei.')}
        columns={[
          textColumn(WORDS.name(), (card) => card.name, { strong: true }),
          textColumn(TRADE.charge(), (card) => card.chargeName),
          textColumn(TRADE.mode(), (card) => label(card.transportMode || 'all')),
          amountColumn(WORDS.amount(), (card) => card.unitAmount),
          textColumn(WORDS.tax(), (card) => label(card.taxTreatment), { phone: 'hidden' }),
          statusColumn(),
        ]}
      />
      <FxConverter />
    </Screen>
  );
}
