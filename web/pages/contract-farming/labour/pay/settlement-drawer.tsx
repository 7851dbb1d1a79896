/*
 * Shows one weekly settlement in a drawer and defines the steps that move it on: a draft is
 * approved, an approved one is paid, and one not yet cancelled can be cancelled, each subject to
 * the user's rights. The settlement list uses the same step functions, so both places offer the
 * same actions under the same rules. The drawer is given just an id and reads the settlement and
 * its work-log entries itself. Each step posts to its own endpoint; no status is changed in the
 * local object.
 */
import { today } from '#contract/calendar-day.ts';
import type { MemberSplit, SettlementLine, WeeklySettlement } from '#contract/farming/labour/pay.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { printEntity } from '../../dashboards/open-dashboard.ts';
import { FARM_WORDS } from '../../manage/terms.ts';
import { may } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { subjectName } from '../labour-data.ts';
import { FAILED, LABOUR_WORDS, postingStatuses, quantityIn, spanText } from '../labour-terms.ts';
import { EntryList } from '../work-log/entry-list.tsx';

/**
 * One wording for the menu action, the dialog title and the submit button.
 */
const markPaid = () => lang('Mark paid', 'Weka kuwa imelipwa');

/**
 * Paying gets a form instead of a plain confirmation because the payment date can differ from the
 * day it is recorded. The title carries the net amount, so the user sees what is being paid.
 */
const openPayment = ({ settlementId, netPayableTzs }: WeeklySettlement) =>
  openFormDialog({
    title: dotted(markPaid(), formatMoney(netPayableTzs)),
    description: lang(
      'Mark as paid (creates a single accounting entry)?',
      'Weka kuwa imelipwa (inaunda ingizo moja la uhasibu)?',
    ),
    size: 'small',
    submitLabel: markPaid(),
    initial: { payDate: today() },
    // A payment can be dated back but not ahead, since today is the latest day the field takes.
    body: ({ fields }) => (
      <DateField label={lang('Payment Date', 'Tarehe ya Malipo')} field={fields.payDate} required max={today()} />
    ),
    // The date is sent only when it differs from today. If today is 2025-03-14, choosing that day
    // sends an empty body, while 2025-03-12 sends it as payDate.
    submit: ({ payDate }) =>
      manageData.call('POST /contract-farming/weekly-settlements/:settlementId/pay', {
        params: { settlementId },
        body: payDate === today() ? {} : { payDate },
      }),
    success: lang('Marked paid — accounting entry created', 'Imelipwa — ingizo la uhasibu limeundwa'),
    failure: FAILED.action(),
  });

/**
 * At most one forward step exists for a settlement: approve for a draft, pay for an approved one.
 * Other statuses give false, so callers can put the result straight into their list of actions.
 */
export function nextStep(settlement: WeeklySettlement): Action | false {
  // Both forward steps need the same right, so it is checked once before the status is looked at.
  if (!may('settlement.post')) return false;
  if (settlement.status === 'approved') return { label: markPaid(), run: () => openPayment(settlement) };
  return (
    settlement.status === 'draft' && {
      label: WORDS.approve(),
      // Approving needs no further input, so a short confirmation is enough here, unlike paying.
      run: () =>
        runRequest({
          confirm: `${WORDS.approve()}?`,
          // The whole settlement is passed as params; the path needs settlementId, which is one of
          // its fields.
          request: () =>
            manageData.call('POST /contract-farming/weekly-settlements/:settlementId/approve', {
              params: settlement,
              body: {},
            }),
          success: lang('Status updated', 'Hali imesasishwa'),
          failure: FAILED.action(),
        }),
    }
  );
}

/** For a run with a wrong quantity in it. The entries can then be corrected and settled again. */
export function cancelStep({ settlementId, status = 'draft', netPayableTzs }: WeeklySettlement): Action | false {
  // The right needed depends on how far the settlement has come: a draft can be cancelled with the
  // right to approve work logs, while any later status asks for the right to post settlements. A
  // missing status counts as a draft.
  if (status === 'cancelled' || !may(status === 'draft' ? 'worklog.approve' : 'settlement.post')) return false;
  const net = formatMoney(netPayableTzs);
  // Starts with a space because it is joined to the end of the question, and only for a paid
  // settlement, the one case where the user is told of an expense in the books.
  const books = lang(' Its expense leaves the books.', ' Matumizi yake yanatoka kwenye vitabu.');
  return {
    label: WORDS.cancel(),
    danger: true,
    // The question is put together when the action is run, with the net amount and status the
    // settlement had when the action was built.
    run: () =>
      runRequest({
        confirm: {
          message:
            lang(
              `Cancel this settlement of ${net}? Its work and advances can then be settled again.`,
              `Ghairi malipo haya ya ${net}? Kazi zake zitaweza kulipwa upya, na mikopo yake kukatwa upya.`,
            ) + (status === 'paid' ? books : ''),
          danger: true,
        },
        // The body is empty because the id in the path says all that is needed.
        request: () =>
          manageData.call('POST /contract-farming/weekly-settlements/:settlementId/cancel', {
            params: { settlementId },
            body: {},
          }),
        success: lang('Settlement cancelled', 'Malipo yameghairiwa'),
        failure: FAILED.action(),
      }),
  };
}

/**
 * Shows how gross pay, less recovered advances, comes to the net. The minus sign is written before
 * a nonzero recovery only, so a settlement without one shows a plain zero amount. The cards for
 * lines and splits and the invoice notice appear only when there is something to put in them.
 */
function Breakdown({ settlement }: { settlement: WeeklySettlement }) {
  // A settlement may come without a breakdown, or with one of its two lists absent; an empty list
  // stands in, and the length checks below then leave the card out.
  const lines = settlement.breakdownJson?.lines ?? [];
  const splits = settlement.breakdownJson?.splits ?? [];
  return (
    <>
      <KpiStrip compact>
        <KpiCard label={LABOUR_WORDS.gross()} value={formatMoney(settlement.grossEarningsTzs)} />
        <KpiCard
          label={LABOUR_WORDS.advances()}
          value={(settlement.advancesRecoveredTzs ? '- ' : '') + formatMoney(settlement.advancesRecoveredTzs)}
        />
        <KpiCard label={LABOUR_WORDS.net()} value={formatMoney(settlement.netPayableTzs)} />
      </KpiStrip>
      {lines.length > 0 && (
        <Card title={lang('Lines', 'Mistari')} flush>
          <Table<SettlementLine>
            rows={lines}
            columns={[
              textColumn(LABOUR_WORDS.job(), (line) => line.pieceRateJobName, {
                // The quantity stands under the job name, so that quantity, rate and amount can be
                // checked against each other in one row.
                detail: (line) => quantityIn(line.unitQty, line.unit),
              }),
              amountColumn(LABOUR_WORDS.rate(), (line) => line.rateTzs),
              amountColumn(WORDS.amount(), (line) => line.amountTzs),
            ]}
          />
        </Card>
      )}
      {splits.length > 0 && (
        <Card title={lang('Per-member split', 'Mgao wa kila mwanachama')} flush>
          <Table<MemberSplit>
            rows={splits}
            columns={[
              textColumn(FARM_WORDS.worker(), (split) => split.workerName || split.workerId, {
                // Number accepts a weight given as text as well as a number, and toFixed gives two
                // decimals: 1.5 shows as 1.50, and a missing weight as 0.00.
                detail: ({ shareWeight }) => `${lang('Weight', 'Uzito')} ${Number(shareWeight ?? 0).toFixed(2)}`,
              }),
              amountColumn(WORDS.amount(), (split) => split.amountTzs),
              amountColumn(LABOUR_WORDS.net(), (split) => split.netTzs),
            ]}
          />
        </Card>
      )}
      {settlement.accountingInvoiceId && (
        <Notice tone="success">
          {lang('Posted to accounting as invoice ', 'Imeingizwa kwenye uhasibu kama ankara ')}
          <strong>{settlement.accountingInvoiceId}</strong>
        </Notice>
      )}
    </>
  );
}

function SettlementDrawer({ settlementId }: { settlementId: string }) {
  // The reply holds both the settlement and its logs. Only the settlement part is handed to the
  // drawer as its source; the logs are read separately below.
  const detail = manageData.useResource('GET /contract-farming/weekly-settlements/:settlementId', {
    params: { settlementId },
  });
  // Until the reply has arrived, or when it has no logs, this is an empty list and the entries tab
  // is left out.
  const logs = detail.data?.logs ?? [];
  const kind = lang('Settlement detail', 'Maelezo ya malipo');
  // The actions are worked out from the settlement that was read here, not from the row that was
  // clicked, so they follow the status in that reading.
  return (
    <RecordDrawer
      kind={kind}
      missing={lang('Not found', 'Haikupatikana')}
      source={partOf(detail, ({ settlement }) => settlement)}
      describe={(settlement) => ({
        name: subjectName(settlement),
        description: dotted(
          settlement.settlementNumber,
          spanText(settlement.periodStartDate, settlement.periodEndDate),
        ),
        badge: postingStatuses.look(settlement.status ?? 'draft'),
        actions: [
          nextStep(settlement),
          { label: WORDS.print(), run: () => printEntity('weekly_settlement', settlementId) },
          cancelStep(settlement),
        ],
        tabs: [
          { id: 'pay', label: WORDS.overview(), content: <Breakdown settlement={settlement} /> },
          logs.length > 0 && {
            id: 'entries',
            label: lang('Settled work-log entries', 'Kazi zilizojumuishwa'),
            count: logs.length,
            content: <EntryList source={logs} />,
          },
        ],
      })}
    />
  );
}

/**
 * Takes a whole settlement so that it can serve directly as a row click handler, but passes on the
 * id alone. The dialog's result is dropped on purpose, which void makes plain.
 */
export function openSettlement({ settlementId }: WeeklySettlement): void {
  void openDialog(() => <SettlementDrawer settlementId={settlementId} />);
}
