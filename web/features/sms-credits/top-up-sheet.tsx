/*
 * Sells SMS credits in a small dialog that shows the price while the quantity is being chosen. The
 * number field and the row of common amounts write the same form value, and the price is worked
 * out again from it on each render. Submitting starts the checkout, and the sheet closes only once
 * that has succeeded.
 */
import { BASE_CURRENCY } from '#contract/money.ts';
import { quoteSms, type SmsScheme } from '#contract/sms-credits/sms-pricing.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { succeed } from '#core/requests/request.ts';
import { absoluteUrl } from '#documents/output/addresses.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { smsBalance, smsBalanceText } from './sms-balance.ts';
import { smsRateCard, startSmsCheckout } from './sms-checkout.ts';

/**
 * Shortcuts only; the number field accepts other quantities as well.
 */
const COMMON_QUANTITIES = [500, 1000, 5000, 10_000];

function priceTexts(scheme: SmsScheme | undefined, quantity: number): { unit?: string; total?: string } {
  if (quantity < 1) return {};
  // Without tiers there is nothing to quote from, yet the order can still be placed, so the row
  // points to the payment page.
  if (!scheme?.tiers?.length) return { unit: lang('Shown at payment', 'Itaonyeshwa wakati wa malipo') };
  const quote = quoteSms(scheme.tiers, quantity);
  if (!quote) return { unit: lang('Out of range', 'Nje ya viwango') };
  // A message can cost 17.5 shillings, so these amounts keep their decimals.
  const currency = !scheme.currency || scheme.currency === BASE_CURRENCY ? 'TSh' : scheme.currency;
  // A scheme without a currency is shown in shillings.
  const amount = (value: number) => `${currency} ${formatNumber(value, 2)}`;
  return { unit: amount(quote.pricePerSms), total: amount(quote.total) };
}

function TopUpSheet({ close }: { close: () => void }) {
  const form = useForm({
    initial: { quantity: 1000 },
    // The checkout answers a text on failure and `undefined` on success. `??` passes the text on
    // as the form's error and turns `undefined` into a successful result, which the form needs in
    // order to call `onSaved`.
    submit: async ({ quantity }) =>
      (await startSmsCheckout(quantity, absoluteUrl(location.pathname + location.search))) ?? succeed({}),
    onSaved: close,
  });
  const { quantity } = form.values;
  const price = priceTexts(smsRateCard.data, quantity);
  const balance = smsBalance.data;

  return (
    <FormDialog
      form={form}
      size="small"
      title={lang('Buy SMS credits', 'Nunua salio la SMS')}
      description={balance && `${WORDS.balance()}: ${smsBalanceText(balance)}`}
      submitLabel={lang('Pay →', 'Lipa →')}
      busyLabel={lang('Starting…', 'Inaanza…')}
    >
      <NumberField field={form.fields.quantity} label={lang('Number of SMS', 'Idadi ya SMS')} />
      <Segmented
        label={lang('Common amounts', 'Idadi za kawaida')}
        options={COMMON_QUANTITIES.map((value) => ({ value, label: formatNumber(value) }))}
        value={quantity}
        onChange={(value) => form.set({ quantity: value })}
      />
      <Facts
        layout="rows"
        facts={[
          { label: lang('Price per SMS', 'Bei kwa SMS'), value: price.unit },
          { label: WORDS.total(), value: price.total, strong: true },
        ]}
      />
    </FormDialog>
  );
}

export function openSmsTopUp(): Promise<void> {
  // Covers both a card that has not loaded and one without tiers, so that the sheet does not
  // settle for an earlier empty answer.
  if (!smsRateCard.data?.tiers?.length) smsRateCard.invalidate();
  return openDialog((close) => <TopUpSheet close={() => close()} />);
}
