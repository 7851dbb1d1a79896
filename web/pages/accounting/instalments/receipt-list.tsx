/*
 * Lists the instalment receipts of a chosen period, with a total per currency, a link to each
 * contract and a print action. The period lives in a module-level signal: the date fields write it
 * and then reload `receipts`, whose fetcher reads it. The list draws from that same resource, and
 * the totals are worked out from the rows it hands back to `actions`.
 */
import { signal, useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { ServedReceipt } from '#contract/accounting/instalment-requests.ts';
import { startOfMonth, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { printReceipt } from '#features/instalments/prints/print-contract.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf } from '#ui/form/field.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { booksResource } from '../accounting-api.ts';
import { openContract } from './contract/contract-detail.tsx';
import { contracts, fetchReceipts } from './instalment-requests.ts';
import { receiptColumns } from './receipt-columns.tsx';

/**
 * The starting days are computed once, when the module loads: on 17 March that gives 1 to 17
 * March. Being outside the component, a chosen period survives leaving the list and coming back.
 */
const period = signal({ from: startOfMonth(today()), to: today() });
const receipts = booksResource(() => fetchReceipts(period.value));

/** One total for each currency, without the reversed receipts. */
function totalsText(rows: readonly ServedReceipt[]): string {
  const posted = rows.filter(({ status }) => status === 'posted');
  return [...new Set(posted.map(({ currency }) => currency))]
    .map((currency) => {
      // Rows in another currency count as 0, so amounts are never mixed: TZS 100, USD 5 and TZS 50
      // give TZS 150 and USD 5.
      const total = sumBy(posted, (row) => (row.currency === currency ? row.amount : 0));
      return formatMoney(total, currency);
    })
    .join(' · ');
}

/** An empty day leaves that end of the period open. */
function PeriodFields() {
  const typed = useSignal(period.value);
  const { from, to } = fieldsOf(typed);
  const { from: start, to: end } = typed.value;

  useEffect(() => {
    // On mount both signals hold the same object, so this stops a needless reload before anything
    // was typed.
    if (typed.value === period.value) return;
    // Must come before the reload, because the fetcher takes the period from this signal.
    period.value = typed.value;
    void receipts.reload();
  }, [start, end]);

  return (
    <div class="period-days">
      <DateField id="csRFrom" label={lang('From', 'Kuanzia')} field={from} />
      <DateField id="csRTo" label={lang('To', 'Hadi')} field={to} />
    </div>
  );
}

function contractLink(receipt: ServedReceipt) {
  return (
    <>
      {receipt.customerName}
      <div class="cell-detail">
        <Button variant="link" size="small" onClick={() => void openContract(receipt)}>
          {receipt.contractNumber}
        </Button>
        {` · ${receipt.title}`}
      </div>
    </>
  );
}

export function ReceiptList() {
  // Undefined while the contracts are not loaded or when none matches; printing then goes ahead
  // without the contract.
  const contractOf = (receipt: ServedReceipt) =>
    contracts.data?.find(({ contractId }) => contractId === receipt.contractId);
  return (
    <RecordList
      label={lang('Receipts', 'Risiti')}
      source={receipts}
      rowKey={(receipt) => receipt.paymentId}
      search={false}
      controls={<PeriodFields />}
      actions={(rows) => (
        <Text strong size="large">
          {totalsText(rows)}
        </Text>
      )}
      columns={receiptColumns({ header: lang('Buyer / contract', 'Mnunuzi / mkataba'), cell: contractLink })}
      rowKind={({ status }) => status === 'reversed' && 'muted'}
      rowActions={(receipt) => [{ label: WORDS.print(), run: () => printReceipt(contractOf(receipt), receipt) }]}
      empty={lang('No receipts in this period.', 'Hakuna risiti kipindi hiki.')}
    />
  );
}
