/*
 * Builds the form for adding or editing a loan and handles what may need saying after the save.
 * loanValues turns a stored loan into form values, the field groups edit them, and loanOf turns
 * them back for saveLoan. The save itself can succeed while its ledger entry fails, so onSaved
 * looks at the reply and either reports the posting error or checks for a debt left in the books.
 */
import type { Loan } from '#contract/accounting/loan.ts';
import { isCashAccount } from '#contract/ledger/cash-account-rules.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { DocumentCurrencyFields, rateProblem } from '#features/currency/document-currency-fields.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { AccountField } from '../chart/account-field.tsx';
import { chargeTimings, frequencies, interestMethods, loanStatuses } from './loan-labels.ts';
import { fetchLoan, saveLoan, readLoan } from './loan-requests.ts';
import { loanOf, loanValues, type ChargeValues, type LoanValues } from './loan-values.ts';

/**
 * The field groups share the form's one set of fields, so what one group changes is seen at once
 * by the others.
 */
interface Props {
  fields: Fields<LoanValues>;
}

/**
 * Only the lender's name is required here; the other three may stay blank.
 */
function Lender({ fields }: Props) {
  return (
    <FieldSet legend={lang('Lender', 'Mkopeshaji')}>
      <TextField
        id="ln_provider"
        label={lang('Lender name', 'Jina la mkopeshaji')}
        field={fields.providerName}
        required={lang('Who lent the money?', 'Nani alitoa mkopo?')}
        autoFocus
      />
      <TextField id="ln_reference" label={WORDS.reference()} field={fields.reference} />
      <TextField id="ln_contact" label={lang('Contact', 'Mawasiliano')} field={fields.providerContact} />
      <TextField id="ln_purpose" label={lang('Purpose', 'Madhumuni')} field={fields.purpose} />
    </FieldSet>
  );
}

/**
 * The currency picked in this group also decides how the principal field is shown. The interest
 * rate is nullable, so a rate not known can be left empty and stays distinct from 0.
 */
function Terms({ fields }: Props) {
  return (
    <FieldSet legend={lang('Terms', 'Masharti')} columns={3}>
      <MoneyField
        id="ln_principal"
        label={lang('Amount borrowed', 'Kiasi kilichokopwa')}
        field={fields.principal}
        currency={fields.currencyCode.value}
        required={lang('How much was borrowed?', 'Kiasi gani kilikopwa?')}
      />
      <DocumentCurrencyFields prefix="ln" fields={fields} />
      <SelectField id="ln_status" label={WORDS.status()} field={fields.status} options={loanStatuses.options()} />
      <PercentField
        id="ln_rate"
        label={lang('Interest a year', 'Riba kwa mwaka')}
        field={fields.ratePercent}
        nullable
      />
      <SelectField
        id="ln_method"
        label={lang('Interest method', 'Njia ya kukokotoa riba')}
        field={fields.interestMethod}
        options={interestMethods.options()}
      />
      <SelectField
        id="ln_freq"
        label={lang('Repaid', 'Hurejeshwa')}
        field={fields.repaymentFrequency}
        options={frequencies.options()}
      />
      <NumberField
        id="ln_term"
        label={lang('Number of repayments', 'Idadi ya marejesho')}
        field={fields.termPeriods}
        whole
        min={0}
        max={1200}
      />
      <DateField id="ln_start" label={lang('Money received on', 'Fedha zilipokelewa')} field={fields.startDate} />
      <DateField
        id="ln_first"
        label={lang('First repayment', 'Rejesho la kwanza')}
        field={fields.firstRepaymentDate}
        hint={lang('Blank: one period later.', 'Tupu: kipindi kimoja baadaye.')}
      />
      <NumberField
        id="ln_grace"
        label={lang('Grace periods', 'Vipindi vya neema')}
        field={fields.gracePeriods}
        whole
        min={0}
        hint={lang('Only interest is paid in them.', 'Ndani yake hulipwa riba tu.')}
      />
    </FieldSet>
  );
}

/**
 * Edits the charges as rows, each with a sum, a percentage of the loan, or both, as nothing here
 * makes one exclude the other. The column words are read once and used for the header and again as
 * the aria-label of the cells, which have no visible label of their own.
 */
function Charges({ field }: { field: Field<ChargeValues[]> }) {
  const [name, amount] = [lang('Charge', 'Tozo'), WORDS.amount()];
  const [percent, when] = [lang('% of loan', '% ya mkopo'), lang('When', 'Lini')];
  return (
    <FieldSet legend={lang('Charges', 'Tozo')} columns={1}>
      <RowsField
        id="ln_charges"
        aria-label={lang('Charges', 'Tozo')}
        field={field}
        newRow={(): ChargeValues => ({ label: '', amount: null, percent: null, timing: 'upfront' })}
        addLabel={lang('Add charge', 'Ongeza tozo')}
        columns={[
          {
            header: name,
            width: '3fr',
            // A name is demanded only once the row has an amount or a percentage that isn't 0. A
            // row just added can thus stay blank without blocking the save, while one with an
            // amount of 5,000 must say what it is for.
            cell: (charge, row) => (
              <TextField
                aria-label={name}
                placeholder={lang('e.g. Arrangement fee', 'mf. Ada ya maandalizi')}
                field={charge.label}
                required={Boolean(row.amount || row.percent)}
              />
            ),
          },
          {
            header: amount,
            width: '2fr',
            cell: (charge) => <MoneyField aria-label={amount} placeholder={amount} field={charge.amount} nullable />,
          },
          {
            header: percent,
            width: '2fr',
            cell: (charge) => (
              <PercentField aria-label={percent} placeholder={percent} field={charge.percent} nullable />
            ),
          },
          {
            header: when,
            width: '3fr',
            // New rows start at `upfront`, so this field has a value from the beginning and needs
            // no check.
            cell: (charge) => <SelectField aria-label={when} field={charge.timing} options={chargeTimings.options()} />,
          },
        ]}
      />
    </FieldSet>
  );
}

/**
 * The three accounts matter only when the loan posts to the books, so unticking autoPost disables
 * them. Disabling doesn't clear them here, and ticking the box again brings back the same choices.
 */
function Ledger({ fields }: Props) {
  // Spread first into each account field, so that a prop written after it would win. `as const`
  // keeps 'accountCode' as that exact word and not just any string, in step with the fields, which
  // store codes.
  const account = {
    holds: 'accountCode',
    clearable: true,
    placeholder: '—',
    disabled: !fields.autoPost.value,
  } as const;
  return (
    <FieldSet legend={lang('Ledger', 'Leja')} columns={3}>
      <CheckboxField
        id="ln_autopost"
        label={lang('Post the drawdown and each repayment to the books', 'Ingiza mkopo na kila rejesho kwenye vitabu')}
        field={fields.autoPost}
        wide
      />
      <AccountField
        {...account}
        id="ln_acc_liab"
        label={lang('Loan account', 'Akaunti ya mkopo')}
        field={fields.liabilityAccountCode}
        scope="liability"
        base={2500}
      />
      <AccountField
        {...account}
        id="ln_acc_bank"
        label={lang('Bank or cash account', 'Akaunti ya benki au taslimu')}
        field={fields.bankAccountCode}
        scope="cash"
        base={1100}
        offers={isCashAccount}
      />
      <AccountField
        {...account}
        id="ln_acc_int"
        label={lang('Interest account', 'Akaunti ya riba')}
        field={fields.interestAccountCode}
        scope="expense"
        base={6600}
      />
    </FieldSet>
  );
}

/**
 * By now the loan has been saved, so this only informs and undoes nothing. `void` marks that
 * nobody waits for the alert to be closed.
 */
function reportPostingError(reason: string): void {
  void vxAlert(
    lang(
      `Loan saved, but the ledger entry could not be posted: ${reason}\n\nCheck the account codes and post it by hand.`,
      `Mkopo umehifadhiwa, lakini ingizo la leja halikuingizwa: ${reason}\n\nKagua namba za akaunti kisha uliingize kwa mkono.`,
    ),
  );
}

/** Only a repayment takes a debt out of the books. */
async function tellStillOwed(loan: Loan | undefined, before: Loan | undefined): Promise<void> {
  // Speaks up only when this save is what made the loan settled. A new loan entered as settled
  // passes too, since `before` is then undefined. Loans that don't post to the books have no debt
  // there to warn about.
  if (loan?.status !== 'settled' || before?.status === 'settled' || !loan.autoPost) return;
  // The balance is part of the loan's detail and not of the saved loan, so it has to be fetched.
  const read = await fetchLoan(loan);
  // A failed read, a missing progress and a balance of 0 are all falsy and end quietly. A balance
  // of 250,000 leads to the alert, which names that sum in the loan's currency.
  const owed = read.ok && read.data.progress?.balanceOutstanding;
  if (!owed) return;
  const sum = formatMoney(owed, loan.currencyCode);
  await vxAlert(
    lang(
      `The loan is now marked as settled, but ${sum} of it is still owed in the books. If you have paid it, record that repayment too. If not, set the status back to “${loanStatuses.label('active')}”.`,
      `Mkopo umewekwa kuwa umemalizika, lakini ${sum} bado ni deni kwenye vitabu. Kama umelipa, rekodi pia rejesho hilo. Kama hujalipa, rudisha hali iwe “${loanStatuses.label('active')}”.`,
    ),
  );
}

/**
 * Without a stored loan the form starts from the defaults of loanValues and creates one; with it,
 * the form edits that loan. The returned promise lets a caller such as the loan detail learn
 * whether something was saved.
 */
export function editLoan(stored?: Loan) {
  const failed = stored
    ? lang('Could not update.', 'Imeshindwa kusasisha.')
    : lang('Could not save the loan.', 'Imeshindwa kuhifadhi mkopo.');
  return openFormDialog({
    title: stored ? lang('Edit loan', 'Hariri mkopo') : lang('New loan', 'Mkopo mpya'),
    submitLabel: stored ? lang('Save changes', 'Hifadhi mabadiliko') : lang('Save loan', 'Hifadhi mkopo'),
    size: 'large',
    columns: 1,
    initial: loanValues(stored),
    record: editedRecord(readLoan, 'loanId', stored, loanValues, {
      together: ['principal', 'currencyCode', 'exchangeRate'],
    }),
    // Checks that need more than one field live here; the simple ones are the `required` props on
    // the fields.
    validate: (values) => ({ exchangeRate: rateProblem(values) }),
    submit: (values) => saveLoan(stored, loanOf(values)),
    failure: failed,
    // A posting error takes precedence: when the entry didn't reach the ledger, the balance there
    // is no basis for the other warning. That check runs unawaited, so the form needn't wait for
    // its request.
    onSaved: ({ loan, postingError }) =>
      postingError ? reportPostingError(postingError) : void tellStillOwed(loan, stored),
    body: ({ fields }) => (
      <>
        <Lender fields={fields} />
        <Terms fields={fields} />
        <Charges field={fields.charges} />
        <Ledger fields={fields} />
        <TextAreaField id="ln_notes" label={WORDS.notes()} field={fields.notes} rows={2} />
      </>
    ),
  });
}

/**
 * Wrapped to take no argument, so that a click event passed by a button can't be mistaken for a
 * stored loan.
 */
export const openNewLoan = () => editLoan();
