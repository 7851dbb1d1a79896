import { POS_PAYMENT_METHODS, type DebtPayment } from '#contract/pos/pos-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { randomUuid } from '#core/uuid.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { dashboard, reloadDashboard } from '../report/pos-data.ts';
import { methodLabel } from '../sales/sale-labels.ts';

export const approvedText = () => lang('Approved and books updated.', 'Imeidhinishwa na vitabu vimesahihishwa.');

export function editDebtPayment(payment: DebtPayment) {
  const pending = payment.pendingAmendment;
  // A second correction goes under the id of the one that is waiting, and so replaces it.
  const amendmentId = pending?.amendmentId ?? randomUuid();
  const proposed = dashboard.peek().data?.amendments.find((amendment) => amendment.amendmentId === amendmentId);

  return openFormDialog({
    title: lang('Correct payment', 'Rekebisha malipo'),
    description: dotted(payment.invoiceNumber, payment.customerName),
    size: 'small',
    initial: {
      amount: pending?.proposedAmount ?? payment.amount,
      paymentMethod: proposed?.proposedPaymentMethod ?? payment.paymentMethod,
      reason: pending?.reason ?? '',
    },
    validate: ({ amount }) => ({ amount: amount <= 0 && lang('Enter a valid amount.', 'Weka kiasi sahihi.') }),
    async submit({ reason, ...correction }) {
      const result = await companyData.call('POST /pos/debts/payments/:collectionId/amendments', {
        params: { collectionId: payment.collectionId },
        body: { ...correction, amendmentId, reason: reason.trim() || undefined },
        bare: true,
      });
      return result.ok
        ? result
        : lang('Could not save this edit: ', 'Imeshindikana kuhifadhi marekebisho: ') + failureText(result);
    },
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
