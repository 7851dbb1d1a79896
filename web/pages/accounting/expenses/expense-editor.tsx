/*
 * Opens the dialog that records a new expense or edits a stored one. `openNewExpenseModal` fetches
 * the line accounts of a stored expense, turns it into form values and hands them to the shared
 * form dialog; on submit, `expenseInputOf` turns them back into a document. In between, `Amount`
 * switches between one sum and several lines, and `Payment` is left out once later payments exist.
 * Typing the name of a debt in the account field leads to paying that debt instead, which ends the
 * form without saving an expense.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { lang } from '#core/language.ts';
import { ProcessField } from '#features/crushing/process-field.tsx';
import { DocumentCurrencyFields, rateProblem } from '#features/currency/document-currency-fields.tsx';
import { ProjectField } from '#features/projects/project-field.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { useDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { NegativeCashWarning } from '../cash-accounts/negative-cash.tsx';
import { PaidFromField } from '../cash-accounts/payment-source-fields.tsx';
import { saveDocument } from '../documents/document-changes.ts';
import { fetchWithLineAccounts, withLineAccounts } from '../purchases/posted-account.ts';
import { createPostingAccount, PostingAccountField, SupplierField } from '../purchases/purchase-fields.tsx';
import { buysGoods, offerToAddGoods } from './bought-goods.ts';
import {
  blankLine,
  expenseInputOf,
  type ExpenseLine,
  expenseTotal,
  type ExpenseValues,
  expenseValues,
  hasLaterPayments,
  toggleSplit,
} from './expense-values.ts';
import { debtNamed, payDebt, payDebtLabel } from './pay-debt.tsx';

interface Props {
  form: FormState<ExpenseValues, AccountingDocument>;
  stored?: AccountingDocument | undefined;
}

/**
 * Removing the last row puts a blank one in its place, so there is always a row to type in. Rows
 * with neither a description nor an amount are dropped by `expenseInputOf` on saving.
 */
function SplitLines({ form: { fields } }: Props) {
  const [description, amount] = [
    lang('Line description', 'Maelezo ya mstari'),
    lang('Line amount', 'Kiasi cha mstari'),
  ];
  return (
    <RowsField<ExpenseLine>
      id="exp_linesHost"
      aria-label={lang('Lines', 'Mistari')}
      value={fields.lines.value}
      onChange={(lines) => (fields.lines.value = lines.length > 0 ? lines : [blankLine()])}
      newRow={blankLine}
      addLabel={lang('Add line', 'Ongeza mstari')}
      columns={[
        {
          header: WORDS.description(),
          width: '3fr',
          // The description is required only beside an amount, so an unused row does not hold up
          // the save.
          cell: (line, row) => (
            <TextField
              field={line.description}
              aria-label={description}
              placeholder={description}
              required={Boolean(row.amount)}
            />
          ),
        },
        {
          header: WORDS.amount(),
          align: 'end',
          cell: (line) => <MoneyField field={line.amount} aria-label={amount} placeholder="0" nullable />,
        },
      ]}
    />
  );
}

/**
 * When split, the amount becomes a read-only sum of the lines: 1,000 and 500 show as 1,500. Both
 * forms share `look`, so the id, the label and the link that switches between them stay the same.
 * `toggleSplit` carries what was typed across in either direction.
 */
function Amount({ form }: Props) {
  const { fields, values } = form;
  const look = {
    id: 'exp_amount',
    label: WORDS.amount(),
    currency: values.currencyCode,
    labelAction: (
      <Button variant="link" onClick={() => form.set(toggleSplit(form.values))}>
        {values.isSplit
          ? lang('Use single amount', 'Tumia kiasi kimoja')
          : lang('Split into lines', 'Gawa kwa mistari')}
      </Button>
    ),
  };
  return (
    <>
      {values.isSplit ? (
        <SplitLines form={form} />
      ) : (
        <TextField id="exp_description" field={fields.description} label={WORDS.description()} required wide />
      )}
      {values.isSplit ? (
        <MoneyField {...look} nullable readOnly value={expenseTotal(values)} onChange={() => undefined} />
      ) : (
        <MoneyField
          {...look}
          nullable
          field={fields.amount}
          required={lang('Enter a valid amount.', 'Weka kiasi sahihi.')}
        />
      )}
    </>
  );
}

function Payment({ form: { fields, values }, stored }: Props) {
  // What the stored expense has already taken from the account now chosen. If the user picks a
  // different account there is no match, and nothing is deducted.
  const paidBefore = stored?.payments.find(({ paymentMethod }) => paymentMethod === values.paymentMethod)?.amount ?? 0;
  // Only the extra spending is tested against the balance. Raising a paid expense from 1,000 to
  // 1,500 at a rate of 1 gives 500; moving it to another account as well gives the full 1,500.
  const shillings = ((expenseTotal(values) ?? 0) - paidBefore) * values.exchangeRate;
  // Once the stored expense has a payment its status is locked, though the account it was paid
  // from can still be changed.
  return (
    <>
      <SelectField
        field={fields.status}
        label={WORDS.status()}
        disabled={Boolean(stored?.payments.length)}
        options={[
          { value: 'paid', label: lang('Paid', 'Imelipwa') },
          { value: 'approved', label: lang('Approved, to pay later', 'Imeidhinishwa, italipwa baadaye') },
          { value: 'draft', label: lang('Draft', 'Rasimu') },
        ]}
      />
      {values.status === 'paid' && (
        <>
          <PaidFromField id="exp_paidFrom" field={fields.paymentMethod} />
          <NegativeCashWarning source={values.paymentMethod} shillings={shillings} />
        </>
      )}
    </>
  );
}

/**
 * Gives advice only: `validate` does not refuse these accounts. `false` means there is nothing to
 * say.
 */
function accountHint(values: ExpenseValues): string | false {
  if (values.accountCode === ACCOUNT.depreciation || values.accountCode === ACCOUNT.badDebts)
    return lang(
      'No money is paid for this cost: record it as a journal entry.',
      'Gharama hii hailipwi kwa fedha: irekodi kama ingizo la jarida.',
    );
  return (
    buysGoods(values) &&
    lang('The goods must still be added to the stock.', 'Bidhaa bado zinahitaji kuongezwa kwenye stoki.')
  );
}

function ExpenseFields({ form, stored }: Props) {
  const { fields } = form;
  const dialog = useDialog();

  // Handles text in the account field that the user asks to create. Ordinary text becomes a new
  // posting account; text that names a debt opens the payment of that debt, and `undefined` is
  // returned because there is no new account to select.
  async function createOrPay(typed: string) {
    const debt = debtNamed(typed);
    if (!debt) return createPostingAccount(typed);
    // The payment starts from what the form holds so far. If it comes to nothing, the form stays
    // as it was and the user can go on with the expense.
    if (await dialog.hideWhile(payDebt(debt, form.values))) {
      // The debt payment has replaced this expense, so the typed values are discarded and the
      // dialog closes without submitting.
      form.reset();
      dialog.dismiss();
    }
    return undefined;
  }

  // `Payment` is hidden under the same condition by which `expenseInputOf` leaves out the status
  // and the payment. Keep the two in step, or the form would offer a choice that is never sent.
  return (
    <>
      <PostingAccountField
        id="exp_accountCode"
        field={fields.accountCode}
        label={lang('Expense Account', 'Akaunti ya Matumizi')}
        required={lang('Choose an account.', 'Chagua akaunti.')}
        hint={!stored && accountHint(form.values)}
        create={createOrPay}
        createLabel={(typed) => {
          // This must ask the same question as `createOrPay`, so that the label names what
          // choosing it will do.
          const debt = debtNamed(typed);
          return debt && payDebtLabel(debt);
        }}
      />
      <DateField id="exp_date" field={fields.issueDate} label={WORDS.date()} required />
      <Amount form={form} />
      <DocumentCurrencyFields prefix="exp" fields={fields} />
      {!(stored && hasLaterPayments(stored)) && <Payment form={form} stored={stored} />}
      <SupplierField id="exp_vendorId" fields={fields} required={false} />
      <TextField
        id="exp_ref"
        field={fields.referenceNumber}
        label={lang('Ref #', 'Namba')}
        placeholder={lang('Receipt number, if any', 'Namba ya risiti, kama ipo')}
      />
      <ProjectField id="exp_projectId" field={fields.projectId} />
      <ProcessField field={fields.crushingProcessId} />
      <TextAreaField id="exp_notes" field={fields.notes} label={lang('Notes', 'Maelezo ya ziada')} rows={2} />
    </>
  );
}

export async function openNewExpenseModal(expense?: AccountingDocument): Promise<void> {
  const stored = expense && (await forDialog(withLineAccounts(expense)));
  // Without this, an expense whose accounts did not arrive would open as an empty new form, and
  // saving would record a second expense.
  if (expense && !stored) return;
  void openFormDialog<ExpenseValues, AccountingDocument>({
    id: 'newExpenseModal',
    title: stored ? lang('Edit Expense', 'Hariri Matumizi') : lang('New Expense', 'Matumizi Mapya'),
    submitLabel: stored ? lang('Update Expense', 'Sasisha Matumizi') : lang('Save Expense', 'Hifadhi Matumizi'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    initial: expenseValues(stored),
    record: editedRecord(fetchWithLineAccounts, 'invoiceId', stored, expenseValues, {
      together: ['isSplit', 'lines', 'amount', 'description', 'currencyCode', 'exchangeRate', 'hasOwnRate'],
      // The sum is paired with its currency, because the same figure in another currency is a
      // different total.
      total: (values) => [expenseTotal(values), values.currencyCode],
    }),
    // The `required` rule sits on the single amount field only, so split lines that add up to
    // nothing are caught here. A total that is missing, zero or negative is refused.
    validate: (values) => ({
      amount: (expenseTotal(values) ?? 0) <= 0 && lang('Enter a valid amount.', 'Weka kiasi sahihi.'),
      exchangeRate: rateProblem(values),
    }),
    // `stored` goes along so that line details the form does not show, such as quantity and tax,
    // are kept.
    submit: (values) => saveDocument(stored, expenseInputOf(values, stored)),
    // An edit does not offer to add stock, since the goods may have been added after the first
    // save.
    onSaved(_saved, values) {
      if (stored) toast(lang('Expense updated.', 'Matumizi yamesasishwa.'));
      else if (buysGoods(values)) offerToAddGoods(values);
      else toast(lang('Expense recorded.', 'Matumizi yamerekodiwa.'));
    },
    failure: lang('Failed to save expense.', 'Imeshindwa kuhifadhi matumizi.'),
    body: (form) => <ExpenseFields form={form} stored={stored} />,
  });
}
