/*
 * Sets out what was agreed: the terms and parties of a contract as a list of facts, then its goods
 * as a table. facts writes down every possible line in display order and lets absent ones come out
 * empty, and Particulars drops those before drawing. A new fact therefore needs only a label and a
 * value, with no condition of its own.
 */
import type { ServedContract } from '#contract/accounting/instalment-requests.ts';
import { cashTotal } from '#contract/accounting/instalment-rules.ts';
import type { ContractItem } from '#contract/accounting/instalment-sale.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { instalmentsText } from '#features/instalments/schedule-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { categories, deliveryTerms } from '../instalment-terms.ts';

/**
 * An optional amount is guarded with `&&`, so a deposit of 0 stays 0 and is dropped later, where
 * formatting it first would give a text that is kept. The handover line prefers the actual
 * delivery date and falls back to the agreed delivery terms. Buyer and guarantor are joined into
 * one wide line each from whatever details are present.
 */
function facts(contract: ServedContract): Fact[] {
  const money = (amount: number) => formatMoney(amount, contract.currency);
  // The total of the items stands in only when `cashPrice` is undefined; a stored price wins even
  // if it differs from that total, and a stored 0 is kept.
  const { items, depositAmount, cashPrice = cashTotal(items) } = contract;
  return [
    { label: lang('Agreement date', 'Tarehe ya mkataba'), value: formatCalendarDate(contract.agreementDate) },
    { label: WORDS.invoice(), value: contract.accountingInvoiceNumber },
    { label: lang('Cash price', 'Bei ya taslimu'), value: money(cashPrice) },
    { label: lang('Deposit', 'Malipo ya awali'), value: depositAmount && money(depositAmount) },
    { label: lang('Contract fee', 'Ada ya mkataba'), value: contract.processingFee && money(contract.processingFee) },
    { label: lang('Instalments', 'Marejesho'), value: instalmentsText(contract) },
    {
      label: lang('Goods handed over', 'Makabidhiano ya bidhaa'),
      value: formatCalendarDate(contract.deliveryDate) || deliveryTerms.label(contract.deliveryTerms),
    },
    {
      label: lang('Ownership', 'Umiliki'),
      value: contract.ownershipRetained
        ? lang('The seller’s until paid in full', 'Wa muuzaji hadi deni liishe')
        : lang('Passes to the buyer', 'Unahamia kwa mnunuzi'),
    },
    { label: lang('Sold by', 'Muuzaji'), value: contract.salesPersonName },
    {
      label: lang('Buyer', 'Mnunuzi'),
      wide: true,
      value: dotted(
        contract.customerName,
        contract.customerPhone,
        contract.customerNationalId,
        contract.customerEmail,
        contract.customerAddress,
        contract.customerOccupation,
        contract.customerEmployer,
      ),
    },
    {
      label: lang('Guarantor', 'Mdhamini'),
      wide: true,
      value: dotted(
        contract.guarantorName,
        contract.guarantorRelationship,
        contract.guarantorPhone,
        contract.guarantorNationalId,
        contract.guarantorAddress,
      ),
    },
    { label: lang('Special terms', 'Masharti maalum'), value: contract.specialTerms, wide: true },
    { label: WORDS.notes(), value: contract.notes, wide: true },
    { label: lang('Why it was closed', 'Sababu ya kufungwa'), value: contract.closingReason, wide: true },
  ];
}

/**
 * The filter removes anything falsy, so a contract without a guarantor or notes has no blank
 * lines. Ownership always has a text and therefore always shows.
 */
export function Particulars({ contract }: { contract: ServedContract }) {
  return (
    <>
      <Facts facts={facts(contract).filter(({ value }) => value)} />
      <Table<ContractItem>
        cards
        label={lang('The goods', 'Bidhaa')}
        rows={contract.items}
        columns={[
          textColumn(WORDS.item(), (item) => item.description, {
            // The category is turned into its label and joined with the item's own details, so an
            // item without details shows the category alone.
            detail: (item) => dotted(categories.label(item.category), item.details),
          }),
          textColumn(lang('Serial / identifier', 'Namba ya utambulisho'), (item) => item.identifier),
          numberColumn(lang('Qty', 'Idadi'), (item) => item.quantity),
          amountColumn(lang('Cash price each', 'Bei ya taslimu'), (item) => item.unitCashPrice, {
            // Goods are priced in the currency of their contract, so the function ignores the item
            // and gives the same answer for every row.
            currency: () => contract.currency,
          }),
        ]}
      />
    </>
  );
}
