/*
 * Lists the account's invoices and offers payment for those that can still be paid. The small
 * helpers above the view settle the gaps in a record, such as a missing balance or number, so that
 * the columns and the Pay action judge an invoice alike.
 */
import type { AccountInvoice } from '#contract/hosting/account-requests.ts';
import { toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { buyAction, dayOf, emptyText, invoices, isAccountMissing, isPayable } from './account.ts';
import { payInvoice } from './sign-on.ts';

const totalOf = ({ total }: AccountInvoice) => toAmount(total);
/**
 * An invoice that is not payable owes 0 whatever its record says. A payable one shows its balance,
 * or its total when the balance is absent: a total of 50000 without a balance shows 50000, while a
 * balance of 0 stays 0, because ?? replaces just null and undefined.
 */
const owedOn = (invoice: AccountInvoice) => (isPayable(invoice) ? (invoice.balance ?? totalOf(invoice)) : 0);
const currency = ({ currencycode }: AccountInvoice) => currencycode;
/**
 * Turns either id field into a number, "12" into 12. A missing or unreadable id becomes 0, which
 * stands for no number: the title then shows a dash and Pay is withheld.
 */
const idOf = (invoice: AccountInvoice) => Number(invoice.id ?? invoice.invoiceid) || 0;

export function View() {
  return (
    <Screen title={lang('Billing', 'Malipo')}>
      <RecordList<AccountInvoice>
        source={invoices}
        rowKey={(invoice) => String(idOf(invoice))}
        failed={lang('Could not load invoices', 'Imeshindwa kupakia ankara')}
        empty={emptyText(lang('No invoices yet.', 'Bado hakuna ankara.'))}
        emptyAction={isAccountMissing.value && buyAction()}
        columns={[
          textColumn(WORDS.invoice(), (invoice) => `${WORDS.invoice()} #${idOf(invoice) || '—'}`, { strong: true }),
          dateColumn(lang('Due', 'Inadaiwa'), (invoice) => dayOf(invoice.duedate)),
          amountColumn(WORDS.total(), totalOf, { currency }),
          amountColumn(WORDS.balance(), owedOn, { currency }),
          badgeColumn(WORDS.status(), (invoice) => statusLook(invoice.status)),
        ]}
        rowActions={(invoice) => [
          isPayable(invoice) &&
            idOf(invoice) > 0 && { label: lang('Pay', 'Lipa'), run: () => payInvoice(idOf(invoice)) },
        ]}
      />
    </Screen>
  );
}
