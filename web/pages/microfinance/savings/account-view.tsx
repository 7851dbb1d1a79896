/*
 * Shows one savings account in a drawer with its balances, actions and transactions. Opening the
 * drawer starts from the account id alone; the account is read from the server, and describe turns
 * the reply into title, badge, facts, actions and a tab. The table in that tab offers editing and
 * reversal for each transaction, both of which open dialogs of their own.
 */
import { type SavingsTransaction, signedAmount } from '#contract/microfinance/office/savings.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { savingsKinds } from '#features/microfinance/office-terms.ts';
import { paymentMethods, statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { mfCan } from '../access.ts';
import { historyAction } from '../audit/history-action.ts';
import { lendingData } from '../lending-data.ts';
import { clientName, clientNumbers, clientsById } from '../names.ts';
import { editAction, moneyActions } from './account-actions.ts';
import { SAVINGS_WORDS } from './savings-words.ts';
import { editSavingsTransaction, reverseSavingsTransaction } from './transaction-forms.tsx';

/**
 * Deposits and withdrawals can be recorded through the form; recordSavingsTransaction does not
 * accept the other three kinds, which are just shown here.
 */
const transactionKinds = vocabulary({
  deposit: ['Deposit', 'Amana'],
  withdrawal: ['Withdrawal', 'Utoaji'],
  interest_credit: ['Interest', 'Riba'],
  transfer_in: ['Transfer in', 'Uhamisho ulioingia'],
  transfer_out: ['Transfer out', 'Uhamisho uliotoka'],
});

/** Their ids travel in an address. */
const MOST_IN_HISTORY = 100;

/**
 * Decides three things in the table: the neutral tone of the amount, the label under it, and
 * whether Reverse is offered. A reversed transaction therefore stays visible and can still have
 * its paperwork edited, but it cannot be reversed a second time from here.
 */
const isReversed = ({ status }: SavingsTransaction) => status === 'reversed';

/**
 * The rows come ready from the drawer's own reply, so the table sends no request. Edit and Reverse
 * hang on separate permissions, and a user may see one without the other.
 */
function Transactions({ rows }: { rows: SavingsTransaction[] }) {
  return (
    <RecordList<SavingsTransaction>
      source={rows}
      search={false}
      rowKey={({ transactionId }) => transactionId}
      columns={[
        textColumn<SavingsTransaction>(WORDS.type(), (one) => transactionKinds.label(one.transactionType), {
          strong: true,
          detail: (one) => one.transactionNumber,
        }),
        dateColumn(WORDS.date(), (one) => one.transactionDate),
        textColumn(WORDS.method(), (one) => one.method && paymentMethods.label(one.method), {
          detail: (one) => one.reference,
        }),
        amountColumn<SavingsTransaction>(WORDS.amount(), signedAmount, {
          tone: (one) => isReversed(one) && 'neutral',
          detail: (one) => (isReversed(one) ? statusLook('reversed').label : undefined),
        }),
      ]}
      rowActions={(one) => [
        mfCan('record_payment') && { label: WORDS.edit(), run: () => void editSavingsTransaction(one) },
        mfCan('reverse_payment') &&
          !isReversed(one) && {
            label: lang('Reverse', 'Batilisha'),
            danger: true,
            run: () => void reverseSavingsTransaction(one),
          },
      ]}
      empty={lang('No transactions yet.', 'Bado hakuna miamala.')}
    />
  );
}

/**
 * Works from the reply alone, apart from the client numbers, which are looked up in clientsById.
 * That map may lack the client, so clientNumbers must cope with undefined. A reply without
 * transactions counts as an empty list, giving a tab with a count of 0.
 */
function describe({ account, transactions = [] }: ReplyOf<'GET /mf/savings/accounts/:savingsAccountId'>): RecordLook {
  // The ids whose history is shown: the account first, then its transactions that have a method.
  // Filtering comes before the cut, so entries without a method use up no places. Of 130
  // transactions with 10 lacking a method, 120 remain, the first 100 in reply order are taken, and
  // 101 ids go out.
  const entityIds = [
    account.savingsAccountId,
    ...transactions
      .filter(({ method }) => method)
      .slice(0, MOST_IN_HISTORY)
      .map(({ transactionId }) => transactionId),
  ];
  // Entries that do not apply are given as false: Edit without the permission, and the compulsory
  // amount when it is 0 or missing. The money actions are spread, as they come as a list that may
  // be empty.
  return {
    name: clientName(account),
    description: dotted(
      clientNumbers(clientsById.value.get(account.clientId)),
      account.accountNumber,
      savingsKinds.label(account.accountType),
    ),
    badge: statusLook(account.status),
    actions: [
      ...moneyActions(account),
      editAction(account),
      historyAction({ title: account.accountNumber, entityIds }),
    ],
    summary: (
      <Facts
        facts={[
          { label: WORDS.balance(), value: formatMoney(account.currentBalance), strong: true },
          { label: SAVINGS_WORDS.available(), value: formatMoney(account.availableBalance) },
          { label: SAVINGS_WORDS.deposits(), value: formatMoney(account.totalDeposits) },
          { label: SAVINGS_WORDS.minimum(), value: formatMoney(account.minimumBalance) },
          { label: SAVINGS_WORDS.rate(), value: account.interestRatePerAnnum },
          Boolean(account.compulsoryAmount) && {
            label: SAVINGS_WORDS.compulsory(),
            value: formatMoney(account.compulsoryAmount),
          },
        ]}
      />
    ),
    tabs: [
      {
        id: 'transactions',
        label: lang('Transactions', 'Miamala'),
        count: transactions.length,
        content: <Transactions rows={transactions} />,
      },
    ],
  };
}

/**
 * useResource is a hook, so it is called inside the function that draws the dialog and not before
 * openDialog. The caller gets nothing to wait for.
 */
export function viewSavingsAccount(savingsAccountId: string): void {
  void openDialog(() => (
    <RecordDrawer
      kind={lang('Savings account', 'Akaunti ya akiba')}
      source={lendingData.useResource('GET /mf/savings/accounts/:savingsAccountId', {
        bare: true,
        params: { savingsAccountId },
      })}
      describe={describe}
    />
  ));
}
