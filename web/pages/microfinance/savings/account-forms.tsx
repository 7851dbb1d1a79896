/*
 * Holds the form that opens a savings account and the form that edits one. Both draw the same term
 * fields and lean on USUAL_TERMS: a new account starts from those values, and an old one has its
 * gaps filled from them. Opening posts the terms with a client and perhaps a loan, while editing
 * sends terms and status together with a reason.
 */
import { SAVINGS_STATUSES, type SavingsAccount, type SavingsTerms } from '#contract/microfinance/office/savings.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { savingsKinds } from '#features/microfinance/office-terms.ts';
import { statusOptions } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { saveChanges, withEditReason } from '../ask-reason.tsx';
import { newClientOption } from '../clients/client-form.tsx';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { clientInFull } from '../names.ts';
import { ClientField, LoanField } from '../pickers/record-pickers.tsx';
import { SAVINGS_WORDS } from './savings-words.ts';

/**
 * Required forces a value for each term, so a term added to SavingsTerms must get a default here
 * before the forms compile.
 */
const USUAL_TERMS: Required<SavingsTerms> = {
  accountType: 'voluntary',
  minimumBalance: 0,
  interestRatePerAnnum: 0,
  compulsoryAmount: 0,
};

function TermFields({ fields }: { fields: Fields<Required<SavingsTerms>> }) {
  return (
    <>
      <SelectField label={WORDS.type()} options={savingsKinds.options()} field={fields.accountType} />
      <NumberField label={SAVINGS_WORDS.rate()} min={0} max={100} field={fields.interestRatePerAnnum} />
      <MoneyField label={SAVINGS_WORDS.minimum()} field={fields.minimumBalance} />
      <MoneyField label={SAVINGS_WORDS.compulsory()} field={fields.compulsoryAmount} />
    </>
  );
}

export function openSavingsAccount() {
  // Remembers the last client really chosen, even while the client field is empty. Choose client A
  // and a loan, then disturb the name so that the id becomes empty: the loan stays, and choosing A
  // again keeps it. Choosing B clears it, because a loan of A must not be linked to an account of
  // B.
  let ownerId = '';
  return openFormDialog({
    title: lang('Open savings account', 'Fungua akaunti ya akiba'),
    submitLabel: lang('Open account', 'Fungua akaunti'),
    initial: { ...USUAL_TERMS, clientId: '', linkedLoanId: '' },
    // No compulsory amount and no linked loan are sent as undefined instead of 0 and an empty
    // string. A minimum balance or interest rate of 0 goes out as it is.
    submit: ({ compulsoryAmount, linkedLoanId, ...terms }) =>
      lendingData.call('POST /mf/savings/accounts', {
        body: { ...terms, compulsoryAmount: compulsoryAmount || undefined, linkedLoanId: linkedLoanId || undefined },
      }),
    // The number comes from the reply, as the form has no field for it.
    success: ({ accountNumber }) =>
      lang(`Savings account opened! ${accountNumber}`, `Akaunti ya akiba imefunguliwa! ${accountNumber}`),
    failure: errorAndReason(),
    body: ({ fields, values }) => (
      <>
        <ClientField
          required
          create={newClientOption}
          field={fields.clientId}
          onChange={(clientId) => {
            // A slip in the client's name is no other client.
            if (clientId && clientId !== ownerId) fields.linkedLoanId.value = '';
            // An empty id leaves the remembered client in place; overwriting it here would make
            // choosing the same client again look like a change and lose the loan.
            ownerId = clientId || ownerId;
          }}
        />
        <LoanField
          dependsOn={values.clientId}
          label={lang('Linked loan', 'Mkopo unaohusika')}
          disabled={!values.clientId}
          clientId={values.clientId}
          field={fields.linkedLoanId}
        />
        <TermFields fields={fields} />
      </>
    ),
  });
}

/** An old account may lack some of its terms. */
function termsOf(account: SavingsAccount) {
  // The account is spread last, so its own values win and a default remains just where a key is
  // absent: an account without compulsoryAmount gets 0. Status has no default and comes from the
  // account. Picking five names keeps the other account fields, such as balances, out of the form
  // values.
  const { accountType, minimumBalance, interestRatePerAnnum, compulsoryAmount, status } = {
    ...USUAL_TERMS,
    ...account,
  };
  return { accountType, minimumBalance, interestRatePerAnnum, compulsoryAmount, status };
}

/**
 * The reply wraps the account together with its transactions; unwrapping it gives termsOf the same
 * shape as the account the dialog was opened with.
 */
async function readAccount(savingsAccountId: string) {
  const input = { params: { savingsAccountId }, bare: true } as const;
  return mapResult(
    await lendingData.call('GET /mf/savings/accounts/:savingsAccountId', input),
    ({ account }) => account,
  );
}

/**
 * The client and the linked loan are not among the values of termsOf, so this form cannot move an
 * account to another client or loan.
 */
export function editSavingsAccount(account: SavingsAccount) {
  const { accountNumber } = account;
  return openFormDialog({
    title: lang(`Edit ${accountNumber}`, `Hariri ${accountNumber}`),
    description: clientInFull(account),
    submitLabel: saveChanges(),
    initial: termsOf(account),
    record: editedRecord(readAccount, 'savingsAccountId', account, termsOf),
    submit: withEditReason(lang(`account ${accountNumber}`, `akaunti ${accountNumber}`), (values, editReason) =>
      lendingData.call('PUT /mf/savings/accounts/:savingsAccountId', {
        bare: true,
        params: account,
        body: { ...values, editReason },
      }),
    ),
    success: lang('Savings account updated.', 'Akaunti ya akiba imesasishwa.'),
    failure: errorAndReason(),
    // Status can be chosen here but not on opening, where the form sends none.
    body: ({ fields }) => (
      <>
        <TermFields fields={fields} />
        <SelectField label={WORDS.status()} options={statusOptions(SAVINGS_STATUSES)} field={fields.status} />
      </>
    ),
  });
}
