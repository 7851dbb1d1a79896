/*
 * Holds the form fields for entering a purchase: its cost account, its supplier and the supplier's
 * own number. `purchaseSheet` puts the same account field into the cells of a line sheet, so a
 * line is offered the same accounts as a single field. What is typed into that field can become a
 * new account, unless `billedDebt` recognises a debt in it, in which case that debt's account is
 * used.
 */
import { lang } from '#core/language.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import type { SheetOptions } from '#features/line-sheet/line-sheet.tsx';
import { SupplierPicker } from '#features/suppliers/supplier-picker.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import type { PickerProps } from '#ui/form/options/combobox.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { TextField } from '#ui/form/text-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';
import { accountCreator, AccountField, accountLabel } from '../chart/account-field.tsx';
import { billedDebt } from '../expenses/pay-debt.tsx';
import { isPostingAccount } from './posting-accounts.ts';

/**
 * Lies within the 5000 to 6999 that `isPostingAccount` accepts for expense accounts. The creator
 * and the field share it, so change it for both together.
 */
const GENERAL_EXPENSES = 6700;

export const createPostingAccount = accountCreator(
  { scope: 'expense', base: GENERAL_EXPENSES },
  ({ accountCode }) => accountCode,
);

/**
 * The debt is tried first, so that paying it back does not open a cost account in its name. Both
 * branches give a promise, and the debt's value is its account code, as the field holds codes.
 */
function createOrUseDebt(typed: string) {
  const debt = billedDebt(typed);
  return debt ? Promise.resolve({ value: debt.accountCode, label: accountLabel(debt) }) : createPostingAccount(typed);
}

/**
 * Asks `billedDebt` the same question as `createOrUseDebt`, so the label announces what choosing
 * it will do. The two must stay in step.
 */
function createOrUseLabel(typed: string): string | undefined {
  const debt = billedDebt(typed);
  if (!debt) return undefined;
  const name = shownAccountName(debt.name);
  return lang(`Paying “${name}” is no cost: use its account`, `Kulipa “${name}” si gharama: tumia akaunti yake`);
}

/** The cost account that an expense, or a line of a bill, posts to. */
export function PostingAccountField(
  props: FieldProps & { field: Field<string> } & Pick<PickerProps<Option>, 'create' | 'createLabel'>,
) {
  // The props are spread last, so a caller's `create` and `createLabel` replace the handling of
  // debts. The aria-label stands in only where no label is given, as in a table cell.
  return (
    <AccountField
      aria-label={props.label ? undefined : WORDS.account()}
      placeholder={lang('Select ledger account', 'Chagua akaunti ya leja')}
      holds="accountCode"
      scope="expense"
      base={GENERAL_EXPENSES}
      offers={isPostingAccount}
      create={createOrUseDebt}
      createLabel={createOrUseLabel}
      {...props}
    />
  );
}

interface SupplierFieldProps extends FieldProps {
  /** A purchase document keeps its supplier in the customer's fields. */
  fields: Fields<{ customerId: string; customerName: string }>;
}

export function SupplierField({ fields, ...props }: SupplierFieldProps) {
  return (
    <SupplierPicker
      class="is-double"
      field={fields.customerId}
      nameField={fields.customerName}
      allowFreeText
      required={lang('Please select a vendor.', 'Tafadhali chagua msambazaji.')}
      {...props}
    />
  );
}

/** Left empty, the document is numbered for the user. */
export function SupplierNumberField({ field, ...props }: FieldProps & { field: Field<string | null> }) {
  // A null number is shown as empty text, but clearing the field by hand stores '' and not null.
  return (
    <TextField
      {...props}
      placeholder={lang('The supplier’s number', 'Namba ya msambazaji')}
      value={field.value ?? ''}
      onChange={(text) => (field.value = text)}
    />
  );
}

export function purchaseSheet(id: string): SheetOptions {
  return { id, prices: 'cost', AccountCell: PostingAccountField };
}
