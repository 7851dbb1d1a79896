/*
 * Describes what the side drawer shows for each kind of sales record: its figures, facts, actions
 * and extra content. The describers only read records and build descriptions; changes happen when
 * an action is run and opens a form or calls one of the contract adjustments. Related records are
 * looked up among those already loaded, and drawers link to one another through openRecord. Which
 * actions appear depends on the state of the record and, for changes to agreements and receipts,
 * on mayKeep.
 */
import { Banknote, Printer } from 'lucide-preact';
import type { SaleLine, SalesAgreement, SalesPayment, SalesVehicle } from '#contract/fleet/sales/sales-records.ts';
import {
  isForSale,
  isLive,
  isPaidOff,
  pos,
  salesVehicleTitle,
  takesPayments,
} from '#contract/fleet/sales/sales-rules.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { showPrint } from '#features/instalments/prints/print-contract.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { amountColumn, dateColumn, numberColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { Drawers, Particulars } from '../drawer/drawer-spec.ts';
import { statusLook } from '../register/display.ts';
import { customerLoginLink } from '../register/login-link.ts';
import { newAction, openForm, openRecord } from '../register/openers.ts';
import { RecordLines } from '../register/panels.tsx';
import { findRecord, mayKeep, rowsOf } from '../register/records.ts';
import { statusColumn } from '../register/register-list.tsx';
import { TRADE } from '../register/trade-words.ts';
import {
  cancelContract,
  openSalesReschedule,
  openSalesReverse,
  openSalesSignature,
  openSalesWaive,
  retryAccounting,
  salesTransfer,
} from './contracts/adjustments.tsx';
import { positionFacts } from './contracts/position-facts.ts';
import { proposedPayment } from './sales-figures.ts';
import { freqText, newestReceiptsFirst, nextDueText } from './sales-words.ts';

/**
 * Imported on demand, so the code of the printed papers is fetched at the first print and reused
 * by later ones.
 */
const papers = () => import('./papers/sale-papers.tsx');

/**
 * The error Accounting gave for a receipt, or undefined. It serves both as a test and as the text
 * of the notice.
 */
const refusalOf = ({ accountingSync }: SalesPayment) => accountingSync?.error;

/**
 * Gives false without an agreement id, which the lists of actions accept as an entry that is not
 * there.
 */
function openContract(agreementId: string | undefined): Action | false {
  return (
    !!agreementId && {
      label: lang('Open contract', 'Fungua mkataba'),
      run: () => openRecord('sales_agreement', agreementId),
    }
  );
}

/**
 * The actions that change an agreement, each false when its state rules it out. A paid-off
 * contract that is signed, not yet transferred, no longer live, closed to payments and free of
 * late fees and refused receipts is left with two: release ownership and cancel.
 */
function adjustments(agreement: SalesAgreement, receipts: SalesPayment[]): OptionalItems<Action> {
  const { agreementId, saleType, signedAt, ownershipTransferredAt } = agreement;
  const isOpen = takesPayments(agreement);
  return [
    isOpen && {
      label: TRADE.receivePayment(),
      icon: Banknote,
      // A proposal of 0 becomes undefined, so the form opens without an amount rather than with a
      // zero.
      run: () => openForm('salesPayment', { agreementId, amount: proposedPayment(agreement) || undefined }),
    },
    isPaidOff(agreement) &&
      !ownershipTransferredAt && {
        label: lang('Release ownership', 'Hamisha umiliki'),
        run: () => salesTransfer(agreement),
      },
    (isOpen || isPaidOff(agreement)) &&
      !signedAt && { label: lang('Sign contract', 'Saini mkataba'), run: () => openSalesSignature(agreement) },
    isLive(agreement) &&
      saleType !== 'cash' && { label: lang('Reschedule', 'Panga upya'), run: () => openSalesReschedule(agreement) },
    !!pos(agreement).penaltyOutstanding && {
      label: lang('Waive late fee', 'Samehe ada ya kuchelewa'),
      // Depends on the outstanding fee alone, not on whether the contract is still open.
      run: () => openSalesWaive(agreement),
    },
    isLive(agreement) && {
      label: lang('Repossession notice', 'Notisi ya kurejesha chombo'),
      run: () => openForm('repossession', { agreementId }),
    },
    receipts.some(refusalOf) && {
      label: lang('Retry Accounting', 'Tuma tena kwenye Uhasibu'),
      run: () => retryAccounting(agreement),
    },
    (isOpen || (isPaidOff(agreement) && !ownershipTransferredAt)) && {
      label: lang('Cancel contract', 'Ghairi mkataba'),
      danger: true,
      // For a contract closed to payments, cancelling is offered only if it is paid off and
      // ownership has not passed to the buyer.
      run: () => cancelContract(agreement),
    },
  ];
}

function Schedule({ agreement: { schedule = [] } }: { agreement: SalesAgreement }) {
  // An agreement with a missing or an empty schedule shows no heading and no table.
  if (schedule.length === 0) return null;
  return (
    <RecordList<SaleLine>
      heading={lang('Schedule', 'Ratiba')}
      source={schedule}
      rowKey={(line) => String(line.installmentNo)}
      search={false}
      columns={[
        numberColumn('#', (line) => line.installmentNo, { align: 'start' }),
        dateColumn(lang('Due date', 'Tarehe'), (line) => line.dueDate),
        amountColumn(WORDS.amount(), (line) => line.amount),
        amountColumn(TRADE.paid(), (line) => line.paidAmount || undefined),
        statusColumn(),
      ]}
    />
  );
}

/**
 * Builds the drawer of an agreement. Without mayKeep the adjustments are left out, but both prints
 * and the customer login entry stay in the list.
 */
function describeAgreement(agreement: SalesAgreement): Particulars {
  // The loaded payments cover all agreements, so they are narrowed to this one first. The order
  // made here is used again for the refusal and for the statement.
  const receipts = newestReceiptsFirst(
    rowsOf('sales_payment').filter(({ agreementId }) => agreementId === agreement.agreementId),
  );
  // The first refusal in that order is the one shown, even if several receipts were refused;
  // retryAccounting is handed the whole agreement, not a single receipt.
  const refusal = receipts.map(refusalOf).find(Boolean);
  const unit = findRecord('sales_vehicle', agreement.salesVehicleId);
  // The next-due figure is dropped when its text is empty, while the other figures stay even at
  // zero.
  return {
    figures: [
      { label: TRADE.paid(), value: formatMoney(pos(agreement).totalPaid) },
      ...positionFacts(agreement).filter((fact) => fact.label !== TRADE.nextDue() || nextDueText(agreement)),
    ],
    facts: [
      { label: TRADE.vehicle(), value: agreement.vehicleLabel },
      { label: TRADE.plan(), value: freqText(agreement) },
      { label: TRADE.contractPrice(), value: formatMoney(agreement.contractPrice) },
      agreement.saleType !== 'cash' && { label: TRADE.downPayment(), value: formatMoney(agreement.depositAmount) },
      { label: lang('Handover date', 'Tarehe ya makabidhiano'), value: formatCalendarDate(agreement.handoverDate) },
      { label: WORDS.invoice(), value: agreement.accountingInvoiceNumber },
      {
        label: lang('Signed', 'Umesainiwa'),
        value: dotted(agreement.signedByName, formatCalendarDate(agreement.signedAt)),
      },
      {
        label: lang('Ownership released', 'Umiliki umehamishwa'),
        value: formatCalendarDate(agreement.ownershipTransferredAt),
      },
    ],
    actions: [
      ...(mayKeep('sales_agreement') ? adjustments(agreement, receipts) : []),
      {
        label: lang('Print statement', 'Chapisha taarifa'),
        icon: Printer,
        startsGroup: true,
        // The statement runs in the opposite order to the list on screen. toReversed copies, so
        // the receipts in the drawer keep theirs.
        run: () => showPrint(async () => (await papers()).salesStatement(agreement, receipts.toReversed())),
      },
      {
        label: lang('Print contract', 'Chapisha mkataba'),
        icon: Printer,
        run: () => showPrint(async () => (await papers()).salesContract(agreement, unit)),
      },
      customerLoginLink(agreement.customerId, agreement.customerName),
    ],
    extra: (
      <>
        {refusal && (
          <Notice
            tone="warning"
            title={lang('A receipt has not reached Accounting', 'Risiti haijafika kwenye Uhasibu')}
          >
            {refusal}
          </Notice>
        )}
        <h3>{lang('Receipts', 'Risiti')}</h3>
        <RecordLines
          most={receipts.length}
          empty={lang('No receipts yet.', 'Bado hakuna risiti.')}
          lines={receipts.map(({ paymentId, receiptNumber, paidAt, amount, status }) => ({
            type: 'sales_payment',
            id: paymentId,
            text: receiptNumber,
            detail: dotted(formatCalendarDate(paidAt), formatMoney(amount)),
            badge: statusLook(status),
          }))}
        />
        <Schedule agreement={agreement} />
      </>
    ),
  };
}

function describePayment(payment: SalesPayment): Particulars {
  // Allocations may be missing, and the empty default then gives an empty text. Two of them read
  // like "#3 50,000, #4 20,000", in whatever form formatMoney writes the amounts.
  const { penaltyAmount, depositAmount, allocations = [], agreementId } = payment;
  // May find nothing, which is why the buyer's name is read with ?. below.
  const agreement = findRecord('sales_agreement', agreementId);
  return {
    figures: [
      { label: WORDS.amount(), value: formatMoney(payment.amount), strong: true },
      { label: TRADE.buyer(), value: agreement?.customerName },
    ],
    facts: [
      !!depositAmount && { label: TRADE.downPayment(), value: formatMoney(depositAmount) },
      !!penaltyAmount && { label: TRADE.lateFees(), value: formatMoney(penaltyAmount) },
      {
        label: lang('Instalments', 'Marejesho'),
        value: allocations.map(({ installmentNo, amount }) => `#${installmentNo} ${formatMoney(amount)}`).join(', '),
        wide: true,
      },
      { label: lang('Received by', 'Amepokea'), value: payment.receivedByName },
      { label: lang('Reason for reversal', 'Sababu ya kufutwa'), value: payment.reversalReason },
    ],
    actions: [
      {
        label: lang('Print receipt', 'Chapisha risiti'),
        icon: Printer,
        run: () => showPrint(async () => (await papers()).salesReceipt(agreement, payment)),
      },
      openContract(agreementId),
      payment.status === 'posted' &&
        mayKeep('sales_payment') && {
          label: lang('Reverse receipt', 'Futa risiti'),
          danger: true,
          // Offered only while the receipt is posted, so one already reversed cannot be reversed
          // again from here.
          run: () => openSalesReverse(payment),
        },
    ],
  };
}

/**
 * A unit for sale offers both ways of selling it, with its id passed along. Any other unit links
 * to its current contract, or offers nothing if it has none.
 */
function describeUnit(unit: SalesVehicle): Particulars {
  const { salesVehicleId, currentAgreementId } = unit;
  return {
    name: salesVehicleTitle(unit),
    figures: [
      { label: TRADE.cashPrice(), value: formatMoney(unit.cashPrice), strong: true },
      !!currentAgreementId && {
        label: TRADE.buyer(),
        value: findRecord('sales_agreement', currentAgreementId)?.customerName,
      },
    ],
    actions: isForSale(unit)
      ? [
          newAction('salesAgreement', TRADE.sellOnContract(), { salesVehicleId }),
          newAction('salesCash', TRADE.cashSale(), { salesVehicleId }),
        ]
      : [openContract(currentAgreementId)],
  };
}

/**
 * Maps each record type to the function that describes it. For agreements, payments and vehicles,
 * needs names the other record types that their describers look up, so a new lookup there calls
 * for a new entry.
 */
export const drawers: Drawers = {
  sales_agreement: { needs: ['sales_payment', 'sales_vehicle'], describe: describeAgreement },
  sales_payment: { needs: ['sales_agreement'], describe: describePayment },
  sales_vehicle: { needs: ['sales_agreement'], describe: describeUnit },
  installment_plan: {
    needs: ['sales_agreement'],
    // Counts all loaded agreements made from this plan whatever their status, so cancelled and
    // completed ones are included.
    describe: ({ planId }) => ({
      figures: [
        {
          label: lang('Contracts', 'Mikataba'),
          value: rowsOf('sales_agreement').filter((sale) => sale.planId === planId).length,
        },
      ],
    }),
  },
  repossession: {
    // The balance comes from the repossession record itself, not from the agreement's position, so
    // later changes to the agreement do not alter the figure.
    describe: ({ agreementId, balanceAtRepossession }) => ({
      figures: [
        { label: TRADE.buyer(), value: findRecord('sales_agreement', agreementId)?.customerName },
        { label: lang('Balance then', 'Salio wakati huo'), value: formatMoney(balanceAtRepossession), strong: true },
      ],
      actions: [openContract(agreementId)],
    }),
  },
};
