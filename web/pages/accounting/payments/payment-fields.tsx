import type { Signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { AccountingDocument, PaymentInput } from '#contract/accounting/document.ts';
import { isFromHeld } from '#contract/accounting/holding-accounts.ts';
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { DayRateField } from '#features/currency/day-rate-field.tsx';
import type { Held } from '#features/held-money/held-books.ts';
import { HeldNotice } from '#features/held-money/held-notice.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import type { Direction } from '../cash-accounts/cash-accounts.ts';
import { NegativeCashWarning } from '../cash-accounts/negative-cash.tsx';
import { DepositAccountField, PayingAccountField } from '../cash-accounts/payment-source-fields.tsx';
import { PaymentPreview } from './payment-preview.tsx';
import { cashAfterWithholding, type PaymentValues, taxOnPart, withoutHeld } from './payment-values.ts';
import { taxToWithhold } from './tax-to-withhold.ts';

interface Props {
  form: FormState<PaymentValues>;
  document: AccountingDocument;
}

function WithholdingFields({ form, document }: Props) {
  const { fields } = form;
  const followWithholding = () => {
    if (!form.values.hasOwnAmount) form.set({ amount: cashAfterWithholding(document.outstandingAmount, form.values) });
  };
  const isOurs = document.documentType === 'invoice';
  const look = {
    currency: document.currencyCode,
    onChange() {
      fields.taxDue.value = 0;
      followWithholding();
    },
  };

  useEffect(() => {
    void taxToWithhold(document).then((taxDue) => {
      const { hasWithholding, hasOwnAmount, amount: typed } = form.values;
      if (taxDue === 0 || hasWithholding || fields.invoiceId.value !== document.invoiceId) return;
      const amount = hasOwnAmount ? typed : roundMoney(document.outstandingAmount - taxDue);
      const withholdingTaxAmount = taxOnPart(amount, document.outstandingAmount, taxDue);
      form.set({ hasWithholding: true, withholdingTaxAmount, taxDue, amount });
    });
  }, [document.invoiceId]);

  function toggle(isOn: boolean) {
    if (isOn || form.values.withholdingTaxAmount + form.values.vatWithheldAmount === 0) return;
    form.set({ withholdingTaxAmount: 0, vatWithheldAmount: 0, taxDue: 0 });
    followWithholding();
  }

  return (
    <>
      <SwitchField
        field={fields.hasWithholding}
        label={
          isOurs
            ? lang('The customer withheld tax', 'Mteja amezuia kodi')
            : lang('We withhold tax from the supplier', 'Tunazuia kodi ya msambazaji')
        }
        onChange={toggle}
        wide
      />
      {fields.hasWithholding.value && (
        <>
          <MoneyField {...look} field={fields.withholdingTaxAmount} label={lang('Withholding tax', 'Kodi ya zuio')} />
          <MoneyField {...look} field={fields.vatWithheldAmount} label={lang('VAT withheld', 'VAT iliyozuiwa')} />
        </>
      )}
    </>
  );
}

interface PaymentFieldsProps extends Pick<Props, 'form'> {
  document: AccountingDocument | undefined;
  direction: Direction;
  /** The advance or credit that the payment is taken from. */
  held: Signal<Held | undefined>;
}

export function PaymentFields({ form, document, direction, held }: PaymentFieldsProps) {
  const { fields, values } = form;
  const fill = (label: string, changes: Partial<PaymentValues>) => (
    <Button variant="link" tabIndex={-1} onClick={() => form.set(changes)}>
      {label}
    </Button>
  );

  function takeFromHeld(
    { paidAmount: amount, paymentMethod: source = '', paymentReference = '' }: PaymentInput,
    money: Held,
  ) {
    held.value = money;
    const { exchangeRate } = money.holder;
    form.set({ amount, hasOwnAmount: true, source, paymentReference, exchangeRate, hasOwnRate: false });
  }

  function leaveHeld(source: string) {
    if (!document || !held.value || isFromHeld({ paymentMethod: source })) return;
    form.set(withoutHeld(form.values, held.value, document));
    held.value = undefined;
  }

  return (
    <>
      {document && <HeldNotice document={document} onUse={takeFromHeld} />}
      <MoneyField
        id="pay_amount"
        field={fields.amount}
        label={WORDS.amount()}
        required={values.withholdingTaxAmount + values.vatWithheldAmount === 0}
        currency={document?.currencyCode}
        labelAction={
          document &&
          fill(lang('Pay in full', 'Lipa yote'), {
            ...(values.taxDue > 0 && { withholdingTaxAmount: values.taxDue }),
            amount: cashAfterWithholding(document.outstandingAmount, {
              ...values,
              withholdingTaxAmount: values.taxDue || values.withholdingTaxAmount,
            }),
            hasOwnAmount: false,
          })
        }
        onChange={(amount) => {
          fields.hasOwnAmount.value = true;
          if (document && values.taxDue > 0)
            fields.withholdingTaxAmount.value = taxOnPart(amount, document.outstandingAmount, values.taxDue);
        }}
      />
      {direction === 'in' ? (
        <DepositAccountField field={fields.source} label={lang('Deposit To', 'Weka Kwenye')} onChange={leaveHeld} />
      ) : (
        <PayingAccountField field={fields.source} onChange={leaveHeld} />
      )}
      <DateField
        id="pay_date"
        field={fields.paymentDate}
        label={lang('Payment Date', 'Tarehe ya Malipo')}
        required
        labelAction={fill(lang('Today', 'Leo'), { paymentDate: today() })}
      />
      <TextField
        field={fields.paymentReference}
        label={WORDS.reference()}
        placeholder={lang('Transaction or cheque number', 'Namba ya muamala au hundi')}
      />
      {document && document.currencyCode !== BASE_CURRENCY && !isFromHeld({ paymentMethod: values.source }) && (
        <DayRateField
          id="pay_rate"
          form={form}
          currency={document.currencyCode}
          on={values.paymentDate}
          paid={document.invoiceId}
        />
      )}
      {document && <WithholdingFields form={form} document={document} />}
      {direction === 'out' && (
        <NegativeCashWarning source={values.source} shillings={values.amount * values.exchangeRate} />
      )}
      {document && <PaymentPreview document={document} values={values} />}
    </>
  );
}
