/*
 * Tells, beside a payment, what money is already held for the party concerned. Both components
 * read through `readHeldFor`, which narrows the books to one party and one currency and keeps the
 * holders with something left. `HeldNotice` hands a prepared payment to its parent through
 * `onUse`, whereas `OwedBySupplier` only says where to go. No payment is posted from here.
 */
import type { AccountingDocument, PaymentInput } from '#contract/accounting/document.ts';
import { isSameParty, useOfHeld } from '#contract/accounting/held-money.ts';
import type { LedgerSide } from '#contract/accounting/open-items.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { type Held, readHeldBooks, sideOf } from './held-books.ts';

type Payer = Pick<AccountingDocument, 'customerId' | 'customerName' | 'currencyCode'>;

/** What is held for a customer or by a supplier, in the currency of what is being paid. */
async function readHeldFor(side: LedgerSide, payer: Payer) {
  // The test runs twice. Inside `readHeldBooks` it decides whether the invoices need reading at
  // all, and below it drops holders of another party or currency that the server sent along.
  const counts = (holder: AccountingDocument) =>
    isSameParty(holder, payer) && holder.currencyCode === payer.currencyCode;
  const books = await readHeldBooks(side, { customerId: payer.customerId, counts });
  return mapResult(books, ({ money }) => money.filter(({ holder, left }) => left > 0 && counts(holder)));
}

const owedText = (amount: string, reference: string) =>
  lang(`This supplier owes you ${amount} (${reference}).`, `Unamdai msambazaji huyu ${amount} (${reference}).`);

interface HeldNoticeProps {
  document: AccountingDocument;
  /** Gets the payment that takes the money from there. */
  onUse: (payment: PaymentInput, money: Held) => void;
}

/** Says beside a payment what is held for whoever pays. Nothing, while nothing is known to be. */
export function HeldNotice({ document, onUse }: HeldNoticeProps) {
  // Another invoice id starts a new read. The side comes from the document's type, so a bill looks
  // among purchases and an invoice among sales.
  const held = useResource(() => readHeldFor(sideOf(document), document), [document.invoiceId]);
  return (held.data ?? []).map((money) => {
    const { holder, left } = money;
    const [amount, reference] = [formatMoney(left, holder.currencyCode), holder.referenceNumber];
    // The smaller sum is used, so neither the holder nor the document is overdrawn: with 500 left
    // and 300 outstanding the payment is 300, and with 200 left it is 200.
    const use = () => onUse(useOfHeld(holder, { amount: Math.min(left, document.outstandingAmount) }), money);
    return (
      <Notice
        key={holder.invoiceId}
        tone="info"
        actions={
          <Button size="small" onClick={use}>
            {lang('Use it', 'Tumia')}
          </Button>
        }
      >
        {sideOf(holder) === 'sales'
          ? lang(
              `${amount} is held for this customer (${reference}).`,
              `${amount} zimeshikiliwa kwa ajili ya mteja huyu (${reference}).`,
            )
          : owedText(amount, reference)}
      </Notice>
    );
  });
}

/** The same beside the payment of an order, which always takes cash. */
export function OwedBySupplier({ supplier }: { supplier: Payer }) {
  // A `Payer` carries no invoice id, so the supplier's id and name together tell when to read
  // again.
  const held = useResource(() => readHeldFor('purchases', supplier), [supplier.customerId, supplier.customerName]);
  return (held.data ?? []).map(({ holder, left }) => (
    <Notice key={holder.invoiceId} tone="warning">
      {`${owedText(formatMoney(left, holder.currencyCode), holder.referenceNumber)} `}
      {lang(
        'To pay with that instead, open Accounting, Supplier Credits.',
        'Ili kulipa kwa fedha hizo, fungua Uhasibu, Krediti za Wasambazaji.',
      )}
    </Notice>
  ));
}
