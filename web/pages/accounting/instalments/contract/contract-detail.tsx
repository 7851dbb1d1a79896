/*
 * Shows one contract in a wide dialog, with its standing, receipts, schedule and terms, and its
 * actions in the footer. openContract creates a resource for the contract and opens the dialog
 * with the few facts its caller had; the badge, body and footer follow once the detail is there.
 * While the dialog is open, a change of `booksVersion` invalidates the detail so that it is read
 * again. Body and Actions work from the same fetched contract and payments.
 */
import { useSignal } from '@preact/signals';
import { HandCoins, Printer } from 'lucide-preact';
import type { ServedContract, ServedDetail, ServedReceipt } from '#contract/accounting/instalment-requests.ts';
import { isCalledOff, isOpen } from '#contract/accounting/instalment-rules.ts';
import type { ScheduleLine } from '#contract/accounting/instalment-sale.ts';
import { today } from '#contract/calendar-day.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { createResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { printReceipt, printStatement } from '#features/instalments/prints/print-contract.ts';
import { ScheduleTable } from '#features/instalments/schedule-table.tsx';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { amountColumn, badgeColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { booksVersion } from '../../accounting-api.ts';
import { fetchContract } from '../instalment-requests.ts';
import { statuses } from '../instalment-terms.ts';
import { isOutOfBooks, receiptColumns } from '../receipt-columns.tsx';
import { cancelContract, remindBuyer, retryPosting, reverseReceipt, takeGoodsBack } from './contract-actions.tsx';
import { Particulars } from './contract-particulars.tsx';
import { receivePayment } from './payment-dialog.tsx';

/**
 * Without a position there is nothing to measure, so neither the figures nor the warning are
 * drawn. All amounts are in the contract's currency.
 */
function Standing({ contract: { position, currency, contractPrice } }: { contract: ServedContract }) {
  const money = (amount: number) => formatMoney(amount, currency);
  if (!position) return null;
  const { arrearsAmount, daysPastDue, penaltyOutstanding, nextDueDate, progressPercent } = position;
  // Each comparison gives false instead of 0 when there is nothing to report, and only the parts
  // that apply are joined. Arrears of 5000, three days late and no late fees give a line of two
  // parts; with nothing late, no notice appears.
  const late = dotted(
    arrearsAmount > 0 && `${lang('Overdue', 'Kilichochelewa')} ${money(arrearsAmount)}`,
    daysPastDue > 0 && lang(`${counted(daysPastDue, 'day')} late`, `siku ${daysPastDue} za kuchelewa`),
    penaltyOutstanding > 0 && `${lang('Late fees', 'Ada za kuchelewa')} ${money(penaltyOutstanding)}`,
  );
  return (
    <>
      <KpiStrip compact>
        <KpiCard label={lang('Contract price', 'Bei ya mkataba')} value={money(contractPrice)} />
        <KpiCard label={lang('Paid', 'Kilicholipwa')} value={money(position.totalPaid)} tone="success" />
        <KpiCard label={WORDS.balance()} value={money(position.balance)} />
        <KpiCard
          label={lang('Next due', 'Rejesho lijalo')}
          value={nextDueDate && money(position.nextDueAmount)}
          caption={formatCalendarDate(nextDueDate)}
        />
      </KpiStrip>
      <Progress label={lang('Paid so far', 'Hadi sasa')} value={progressPercent} detail={`${progressPercent}%`} />
      {late && <Notice tone="warning">{late}</Notice>}
    </>
  );
}

/**
 * The badge is worked out per line from what was paid and the date, not from the contract's
 * status, except that a called-off contract silences the unpaid lines.
 */
function Schedule({ contract }: { contract: ServedContract }) {
  function look({ amount, paidAmount = 0, dueDate }: ScheduleLine): BadgeLook | undefined {
    // Comes first so that a fully paid line reads "Paid" even when its date is long past or the
    // contract was called off. A missing paid amount counts as 0.
    if (paidAmount >= amount) return { label: lang('Paid', 'Limelipwa'), tone: 'success' };
    // Must precede the date check, otherwise the unpaid lines of a called-off contract would be
    // marked overdue although nobody expects the money any more.
    if (isCalledOff(contract)) return undefined;
    // Strictly before today: a line due today still reads "To come". A line of 100 with 40 paid is
    // overdue once its date has passed, as part payment earns no badge of its own.
    if (dueDate < today()) return { label: lang('Overdue', 'Limechelewa'), tone: 'danger' };
    return { label: lang('To come', 'Linakuja') };
  }
  const currency = () => contract.currency;
  return (
    <ScheduleTable
      of={contract}
      more={[
        amountColumn(lang('Paid', 'Kilicholipwa'), (line) => line.paidAmount || null, { currency }),
        badgeColumn(WORDS.status(), look),
      ]}
    />
  );
}

/**
 * Reversed receipts stay in the list, muted, and can still be printed. Reverse is offered only for
 * a posted receipt, and not once the contract has been called off.
 */
function Receipts({ contract, payments }: ServedDetail) {
  return (
    <Table<ServedReceipt>
      cards
      label={lang('Receipts', 'Risiti')}
      rows={payments}
      rowKey={(receipt) => receipt.paymentId}
      columns={receiptColumns()}
      rowKind={({ status }) => status === 'reversed' && 'muted'}
      rowActions={(receipt) => [
        { label: WORDS.print(), run: () => printReceipt(contract, receipt) },
        receipt.status === 'posted' &&
          !isCalledOff(contract) && {
            label: lang('Reverse', 'Futa'),
            danger: true,
            run: () => void reverseReceipt(receipt),
          },
      ]}
      empty={lang('Nothing has been received yet.', 'Bado hakuna kilichopokelewa.')}
    />
  );
}

/**
 * One payment out of the books is enough to show the warning, whose button retries posting for the
 * whole contract. The tab counts come from the same data as the tables, so they agree with the
 * rows shown.
 */
function Body({ contract, payments }: ServedDetail) {
  // Kept in the component and not in the module, so each newly opened contract starts on its
  // receipts.
  const shown = useSignal('receipts');
  return (
    <Stack>
      <Standing contract={contract} />
      {payments.some(isOutOfBooks) && (
        <Notice
          tone="warning"
          actions={
            <Button size="small" onClick={() => retryPosting(contract)}>
              {lang('Post to the books', 'Ingiza kwenye hesabu')}
            </Button>
          }
        >
          {lang('The books do not yet match these receipts.', 'Hesabu bado hazilingani na risiti hizi.')}
        </Notice>
      )}
      <Tabs
        label={lang('Contract', 'Mkataba')}
        value={shown.value}
        onChange={(tab) => (shown.value = tab)}
        options={[
          { value: 'receipts', label: lang('Receipts', 'Risiti'), count: payments.length },
          { value: 'schedule', label: lang('Schedule', 'Ratiba'), count: contract.schedule.length },
          { value: 'terms', label: lang('Terms and goods', 'Masharti na bidhaa') },
        ]}
      />
      {shown.value === 'receipts' && <Receipts contract={contract} payments={payments} />}
      {shown.value === 'schedule' && <Schedule contract={contract} />}
      {shown.value === 'terms' && <Particulars contract={contract} />}
    </Stack>
  );
}

/**
 * The statement is built first because both outcomes below use it: alone for a contract that is no
 * longer open, or at the head of the full list.
 */
function Actions({ contract, payments }: ServedDetail) {
  const statement = {
    label: lang('Statement', 'Taarifa'),
    icon: Printer,
    run: () => printStatement(contract, payments),
  };
  // Reminding, returning, cancelling and receiving make sense only for an open contract, so this
  // return keeps all of them out of the footer of a closed one.
  if (!isOpen(contract)) return <ActionButtons size="medium" actions={[statement]} />;
  return (
    <>
      <ActionButtons
        size="medium"
        inline={1}
        actions={[
          statement,
          { label: lang('Send SMS reminder', 'Tuma kikumbusho cha SMS'), run: () => remindBuyer(contract.contractId) },
          { label: lang('Take goods back', 'Rudisha bidhaa'), danger: true, run: () => void takeGoodsBack(contract) },
          { label: lang('Cancel contract', 'Ghairi mkataba'), danger: true, run: () => void cancelContract(contract) },
        ]}
      />
      <Button
        variant="primary"
        icon={HandCoins}
        onClick={() => void receivePayment({ ...contract, ...contract.position })}
      >
        {lang('Receive', 'Pokea')}
      </Button>
    </>
  );
}

/**
 * The least a caller must know: the id to fetch by and the number for the heading. A full contract
 * and a collection row both fit, so every list can open the dialog with its own row.
 */
type Named = Pick<ServedContract, 'contractId' | 'contractNumber'> &
  Partial<Pick<ServedContract, 'customerName' | 'title'>>;

/**
 * The returned promise settles only after openDialog's does, which is why callers that have
 * nothing to do afterwards mark it with `void`.
 */
export async function openContract(opened: Named): Promise<void> {
  // Created anew on each call, so two openings never share data and no earlier contract shows up
  // in this dialog.
  const detail = createResource(() => fetchContract(opened.contractId));
  // Taking or reversing a payment from within this dialog can alter the figures behind it;
  // following the version refreshes them without closing it.
  const stopFollowing = booksVersion.subscribe(() => detail.invalidate());
  await openDialog(() => {
    // Read inside the render function and not before it, so that the dialog is drawn again when
    // the data arrives or changes.
    const contract = detail.data?.contract;
    const status = contract && statuses.look(contract.status);
    // The fetched contract replaces the caller's facts as a whole; until then the heading uses
    // `opened`, where the name and title may be missing.
    const { contractNumber, customerName, title } = contract ?? opened;
    return (
      <Dialog
        id="csSheet"
        size="wide"
        title={dotted(contractNumber, customerName)}
        description={title}
        actions={status && <Badge tone={status.tone}>{status.label}</Badge>}
        footer={detail.data && <Actions {...detail.data} />}
      >
        <Loaded resource={detail}>{(data) => <Body {...data} />}</Loaded>
      </Dialog>
    );
  });
  // Has to wait until the dialog is done. Left out, each opened contract would leave behind a
  // subscription that goes on invalidating a detail nobody sees.
  stopFollowing();
}
