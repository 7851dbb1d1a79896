/*
 * Opens the dialog that proposes a new amount or method for a recorded debt payment. The form
 * starts from a waiting correction if there is one, else from the booked values. Submitting posts
 * an amendment, and the reply decides whether the user reads that it is approved or that it waits.
 * The dashboard is the source for both the payment and its amendments, and it is reloaded after a
 * save.
 */
import { POS_PAYMENT_METHODS, type DebtPayment } from '#contract/pos/pos-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { randomUuid } from '#core/uuid.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { dashboard, reloadDashboard } from '../report/pos-data.ts';
import { methodLabel } from '../sales/sale-labels.ts';

export const approvedText = () => lang('Approved and books updated.', 'Imeidhinishwa na vitabu vimesahihishwa.');

/** As a correction that waits would have it, else as it is booked. */
function correctedValues({ amount, paymentMethod, pendingAmendment: pending }: DebtPayment) {
  // A dashboard without data yields an empty list, and the method then falls back to the booked
  // one.
  const { amendments = [] } = dashboard.peek().data ?? {};
  // The payment's own pending entry supplies the amount and reason, but the proposed method is
  // looked up in the dashboard's amendments by id.
  const proposed = pending && amendments.find(({ amendmentId }) => amendmentId === pending.amendmentId);
  return {
    amount: pending?.proposedAmount ?? amount,
    paymentMethod: proposed?.proposedPaymentMethod ?? paymentMethod,
    reason: pending?.reason ?? '',
  };
}

export function editDebtPayment(payment: DebtPayment) {
  // Made once for each opened dialog, so a second try after a failed save carries the same id
  // instead of creating another amendment id.
  const newId = randomUuid();
  // The latest known state of the payment. readPayment renews it and submit reads the waiting
  // correction from it, so a correction found by a reload is taken into account.
  let current = payment;
  async function readPayment(): Promise<Result<DebtPayment>> {
    const found = await dashboard.peek().reload({ quietly: true });
    return mapResult(found, ({ debtPayments, debtActivity }) => {
      const isSame = ({ collectionId }: DebtPayment) => collectionId === payment.collectionId;
      // The payment may stand in either list, and debtPayments is searched first. If it is in
      // neither, the last known state is kept.
      return (current = [...debtPayments, ...debtActivity].find(isSame) ?? current);
    });
  }

  return openFormDialog({
    title: lang('Correct payment', 'Rekebisha malipo'),
    description: dotted(payment.invoiceNumber, payment.customerName),
    size: 'small',
    initial: correctedValues(payment),
    record: editedRecord(readPayment, 'collectionId', payment, correctedValues),
    // Zero and negative amounts are refused, so a payment cannot be corrected down to nothing
    // here.
    validate: ({ amount }) => ({ amount: amount <= 0 && lang('Enter a valid amount.', 'Weka kiasi sahihi.') }),
    async submit({ reason, ...correction }) {
      // A second correction goes under the id of the one that is waiting, and so replaces it.
      const amendmentId = current.pendingAmendment?.amendmentId ?? newId;
      const result = await companyData.call('POST /pos/debts/payments/:collectionId/amendments', {
        params: { collectionId: payment.collectionId },
        body: { ...correction, amendmentId, reason: reason.trim() || undefined },
        bare: true,
      });
      // A failure is returned as a text that puts the reason behind a fixed opening.
      return result.ok
        ? result
        : lang('Could not save this edit: ', 'Imeshindikana kuhifadhi marekebisho: ') + failureText(result);
    },
    // Any status but approved, or a reply without an amendment, is reported as waiting.
    success: ({ amendment }) =>
      amendment?.status === 'approved'
        ? approvedText()
        : lang('Edit saved — waiting for approval', 'Marekebisho yamehifadhiwa — yanasubiri idhini'),
    onSaved: () => void reloadDashboard(),
    body: ({ fields }) => (
      <>
        <MoneyField
          label={lang(
            'New amount (books stay unchanged until approved):',
            'Kiasi kipya (vitabu havibadiliki hadi idhini):',
          )}
          field={fields.amount}
          required
        />
        <SelectField
          label={lang('Payment method', 'Njia ya malipo')}
          options={POS_PAYMENT_METHODS.map((value) => ({ value, label: methodLabel(value) }))}
          field={fields.paymentMethod}
        />
        <TextAreaField
          label={lang('Why is this being corrected?', 'Kwa nini unarekebisha?')}
          rows={2}
          field={fields.reason}
        />
      </>
    ),
  });
}
