/*
 * Sets what buyers owe against what they have paid, for the person who collects instalments.
 * `totals` computes the four card figures from agreements and payments. Below the cards, two
 * `Worklist` tables show dues up to today and up to seven days ahead, each working out its own
 * rows, and a list of receipts follows.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { newAction } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { fromRecords, rowsOf } from '../../register/records.ts';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { collectedIn, duesUntil } from '../sales-figures.ts';
import { agreementLabel, methodText, newestReceiptsFirst, paymentTypes } from '../sales-words.ts';
import { Worklist } from './worklist.tsx';

const totals = fromRecords(['sales_agreement', 'sales_payment'], () => {
  // Sums the dues up to and including the day that lies `days` from today. There is no lower
  // bound, so late amounts are part of every result.
  const dueWithin = (days: number) =>
    sumBy(duesUntil(rowsOf('sales_agreement'), addDays(today(), days)), (due) => due.amount);
  // Zero days ahead means today's dues plus everything late. It is kept in a variable because it
  // is both shown and subtracted below.
  const due = dueWithin(0);
  // `expected` takes off what is already due, so no amount sits in both cards: with 170,000 due up
  // to day 30 and 50,000 due by today, it is 120,000. `collectedIn` gets a full `YYYY-MM-DD` day
  // for the daily figure and its first seven characters, `YYYY-MM`, for the month.
  return {
    due,
    expected: dueWithin(30) - due,
    day: collectedIn(rowsOf('sales_payment'), today()),
    month: collectedIn(rowsOf('sales_payment'), today().slice(0, 7)),
  };
});

export function View() {
  // Read on each render; until the totals exist the cards show their labels without an amount.
  const { data } = totals;
  // The first worklist passes no `daysAhead` and no `empty`, so it uses the defaults: dues up to
  // today and the text that nobody owes anything.
  return (
    <Screen title={lang('Collections', 'Makusanyo')} mainAction={newAction('salesPayment', TRADE.receivePayment())}>
      <Kpis
        cards={[
          {
            label: lang('Due today + late', 'Ya leo + yaliyochelewa'),
            value: data && formatMoney(data.due),
            tone: 'warning',
          },
          { label: lang('Collected today', 'Makusanyo ya leo'), value: data && formatMoney(data.day), tone: 'success' },
          { label: lang('Expected next 30 days', 'Yanayotarajiwa siku 30'), value: data && formatMoney(data.expected) },
          {
            label: lang('Collected this month', 'Makusanyo ya mwezi huu'),
            value: data && formatMoney(data.month),
            tone: 'success',
          },
        ]}
      />
      <Worklist heading={lang('Due today & late', 'Ya leo na yaliyochelewa')} />
      <Worklist
        heading={lang('Due in the next 7 days', 'Ndani ya siku 7 zijazo')}
        daysAhead={7}
        empty={lang('Nothing falls due this week.', 'Hakuna rejesho wiki hii.')}
      />
      <RegisterList<'sales_payment'>
        type="sales_payment"
        needs={['sales_agreement']}
        heading={lang('Receipts', 'Risiti')}
        rows={newestReceiptsFirst}
        search={lang('Search receipt, reference, payer…', 'Tafuta risiti, kumbukumbu, mlipaji…')}
        searchText={(payment) => payment.payerName}
        empty={lang('No receipts yet.', 'Bado hakuna risiti.')}
        columns={[
          textColumn(WORDS.receipt(), (payment) => payment.receiptNumber, { strong: true, nowrap: true }),
          dateColumn(WORDS.date(), (payment) => payment.paidAt),
          textColumn(TRADE.contract(), (payment) => agreementLabel(payment.agreementId), { phone: 'double' }),
          textColumn(WORDS.type(), (payment) => paymentTypes.label(payment.paymentType)),
          textColumn(WORDS.method(), methodText),
          amountColumn(WORDS.amount(), (payment) => payment.amount),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
