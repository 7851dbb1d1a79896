import { isLedgerSource, ledgerSource, sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { lang } from '#core/language.ts';
import { accountNames } from '#features/financial-data/account-name.ts';
import type { Field } from '#ui/form/field.ts';
import type { PickerProps } from '#ui/form/options/combobox.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { accountCreator } from '../chart/account-field.tsx';
import { isCashierHere } from '../frame/cashier-view.ts';
import { useBalances } from './account-balances.ts';
import {
  chartAccounts,
  chartFailure,
  getCashLedgerAccounts,
  paymentMethodLabel,
  paymentMethods,
} from './cash-accounts.ts';

interface SourceFieldProps extends Omit<PickerProps<Option>, 'options'> {
  /** A method such as `cash`, or `account:` and a ledger code. Fill it through `normalisePaymentSource`. */
  field: Field<string>;
  onChange?: (source: string) => void;
}

const PAID_AHEAD: readonly string[] = [ACCOUNT.supplierAdvances, ACCOUNT.staffAdvances];

/** What suppliers were paid ahead, and what staff were given to spend, pay bills and expenses while some of it is left. */
function usePaidAhead(): string[] {
  return useBalances()
    .filter(({ accountCode, signedBalance }) => PAID_AHEAD.includes(accountCode) && signedBalance > 0)
    .map(({ accountCode }) => ledgerSource(accountCode));
}

const storedName = (source: string) =>
  chartAccounts.data?.find(({ accountCode }) => accountCode === sourceAccountCode(source))?.name ?? '';

/** A stored account stays on offer while the chart is loading, and when it is no longer listed. */
function ledgerOptions(chosen: string, more: string[] = []): Option[] {
  const listed = [...getCashLedgerAccounts().map(({ accountCode }) => ledgerSource(accountCode)), ...more];
  const sources = isLedgerSource(chosen) && !listed.includes(chosen) ? [...listed, chosen] : listed;
  return sources.map((value) => ({
    value,
    label: paymentMethodLabel(value, { withCode: true }),
    keywords: accountNames(storedName(value)).join(' '),
    group: lang('Ledger accounts', 'Akaunti za leja'),
  }));
}

const createAccount = accountCreator({ scope: 'cash', base: 1000 }, ({ accountCode }) => ledgerSource(accountCode));

/** The cash or bank account that money went into or came from. */
export function DepositAccountField({ options, ...props }: SourceFieldProps & { options?: Option[] }) {
  return (
    <SearchSelectField
      required
      placeholder={lang('Choose account…', 'Chagua akaunti…')}
      error={chartFailure()}
      create={isCashierHere() ? undefined : createAccount}
      {...props}
      options={options ?? ledgerOptions(props.field.value)}
    />
  );
}

/** The account that a bill or an expense is paid from. */
export function PayingAccountField(props: SourceFieldProps) {
  const paidAhead = usePaidAhead();
  return (
    <DepositAccountField
      label={lang('Paid From', 'Imelipwa Kutoka')}
      {...props}
      options={ledgerOptions(props.field.value, paidAhead)}
    />
  );
}

/** A payment method, or a named ledger account. */
export function PaidFromField(props: SourceFieldProps) {
  const paidAhead = usePaidAhead();
  const methods = paymentMethods().map((method) => ({ ...method, group: lang('Payment method', 'Njia ya malipo') }));
  return (
    <SearchSelectField
      label={lang('Paid From', 'Imelipwa Kutoka')}
      create={createAccount}
      {...props}
      options={[...methods, ...ledgerOptions(props.field.value, paidAhead)]}
    />
  );
}
