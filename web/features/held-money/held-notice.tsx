import type { AccountingDocument, PaymentInput } from '#contract/accounting/document.ts';
import { isSameParty, useOfHeld } from '#contract/accounting/held-money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { type Held, readHeldBooks, sideOf } from './held-books.ts';

/** What is held for the party of a document that is being paid, in its currency. */
async function readHeldFor(document: AccountingDocument) {
  const counts = (holder: AccountingDocument) =>
    isSameParty(holder, document) && holder.currencyCode === document.currencyCode;
  const books = await readHeldBooks(sideOf(document), { customerId: document.customerId, counts });
  return mapResult(books, ({ money }) => money.filter(({ holder, left }) => left > 0 && counts(holder)));
}

interface HeldNoticeProps {
  document: AccountingDocument;
  /** Gets the payment that takes the money from there. */
  onUse: (payment: PaymentInput, money: Held) => void;
}

/** Says beside a payment what is held for whoever pays. Nothing, while nothing is known to be. */
export function HeldNotice({ document, onUse }: HeldNoticeProps) {
  const held = useResource(() => readHeldFor(document), [document.invoiceId]);
  return (held.data ?? []).map((money) => {
    const { holder, left } = money;
    const [amount, reference] = [formatMoney(left, holder.currencyCode), holder.referenceNumber];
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
          : lang(
              `This supplier owes you ${amount} (${reference}).`,
              `Unamdai msambazaji huyu ${amount} (${reference}).`,
            )}
      </Notice>
    );
  });
}
