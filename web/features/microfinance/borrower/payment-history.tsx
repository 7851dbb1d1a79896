/*
 * Lists the borrower's payments in a table. Payments are joined with whatever loans are held at
 * the time, so that a loan shows by number where one is known and by a shortened id otherwise.
 */
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { asWords, paymentMethods } from '../terms.ts';
import { ownLoans, ownPayments } from './borrower-data.ts';
import { BORROWER_WORDS } from './borrower-words.ts';
import { type PaymentLine, paymentLines } from './payment-lines.ts';

const SHORT_ID = 8;

export function PaymentHistory() {
  useFresh(ownPayments);
  // paymentLines returns one line per payment in the same order, so the index of a line also finds
  // its payment. The index becomes the row key as well, because a PaymentLine has no id of its
  // own.
  const lines = partOf(ownPayments, (payments) =>
    paymentLines(payments, ownLoans.data ?? []).map((line, place) => {
      // A loan text equal to the loanId means no number was found; 'a1b2c3d4e5f6' is then cut to
      // 'a1b2c3d4'. Real numbers stay whole.
      const hasNoNumber = line.loan === payments[place]?.loanId;
      return { ...line, place, loan: hasNoNumber ? line.loan.slice(0, SHORT_ID) : line.loan };
    }),
  );
  return (
    <RecordList<PaymentLine & { place: number }>
      id="payments-table"
      source={lines}
      search={false}
      rowKey={({ place }) => String(place)}
      columns={[
        dateColumn(WORDS.date(), (line) => line.date),
        amountColumn(WORDS.amount(), (line) => line.amount, { strong: true, phone: 'status' }),
        textColumn(BORROWER_WORDS.loan(), (line) => line.loan),
        textColumn(WORDS.method(), (line) => asWords(paymentMethods.label(line.method))),
        textColumn(BORROWER_WORDS.reference(), (line) => line.reference),
      ]}
      empty={lang('No payments yet.', 'Bado hakuna malipo.')}
    />
  );
}
