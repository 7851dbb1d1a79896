/*
 * Shows the sales contracts as a searchable register under a row of key-figure cards. Facts fixed
 * by the sale, such as buyer and price, are read straight from the agreement, while paid, balance
 * and next due come from its position through pos. The two actions start a contract sale and a
 * cash sale.
 */
import type { SalesAgreement } from '#contract/fleet/sales/sales-records.ts';
import { pos } from '#contract/fleet/sales/sales-rules.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { optionsOf } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { salesCards } from '../sales-cards.ts';
import { freqText } from '../sales-words.ts';

/**
 * The choices of the status filter, written out by hand. A status missing here cannot be picked
 * there, so a new one has to be added to this list as well.
 */
const STATUSES = ['draft', 'active', 'in_arrears', 'defaulted', 'completed', 'settled', 'repossessed', 'cancelled'];

/**
 * Second line of the next-due cell. Without a next due date the && hands back that empty value
 * itself, so no amount stands beside a missing date.
 */
function nextAmount(agreement: SalesAgreement) {
  const { nextDueDate, nextDueAmount } = pos(agreement);
  return nextDueDate && formatMoney(nextDueAmount);
}

export function View() {
  return (
    <Screen
      title={lang('Contracts (mikataba)', 'Mikataba')}
      mainAction={newAction('salesAgreement', TRADE.sellOnContract())}
      moreActions={[newAction('salesCash', TRADE.cashSale())]}
    >
      <Kpis cards={salesCards()} />
      <RegisterList<'sales_agreement'>
        type="sales_agreement"
        search={lang('Search contract, buyer, phone, NIDA, vehicle…', 'Tafuta mkataba, mnunuzi, simu, NIDA, chombo…')}
        searchText={(agreement) => [
          agreement.customerPhone,
          agreement.customerNationalId,
          agreement.guarantorName,
          agreement.vehicleLabel,
        ]}
        filters={[statusFilter(optionsOf(STATUSES))]}
        columns={[
          textColumn(TRADE.contract(), (agreement) => agreement.agreementNumber, { nowrap: true }),
          textColumn(TRADE.buyer(), (agreement) => agreement.customerName, {
            strong: true,
            phone: 'title',
            // Puts the vehicle under the buyer's name instead of in a column of its own; the
            // search text above includes it too.
            detail: (agreement) => agreement.vehicleLabel,
          }),
          textColumn(TRADE.plan(), freqText, { phone: 'hidden' }),
          amountColumn(TRADE.contractPrice(), (agreement) => agreement.contractPrice, { phone: 'hidden' }),
          amountColumn(TRADE.paid(), (agreement) => pos(agreement).totalPaid ?? 0),
          amountColumn(WORDS.balance(), (agreement) => pos(agreement).balance ?? 0, { strong: true }),
          dateColumn(TRADE.nextDue(), (agreement) => pos(agreement).nextDueDate, {
            phone: 'hidden',
            detail: nextAmount,
          }),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
