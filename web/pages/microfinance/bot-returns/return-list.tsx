/*
 * Lists the BOT returns in a table and offers for each row a detail dialog, an Excel download and,
 * where allowed, a submission. One list resource feeds the table in both places it is shown: as a
 * part without a screen of its own and as a full screen, which differ in where the button for a
 * new return sits. The detail dialog shows its headline figures from the row it was opened on and
 * fetches the whole return for the report beneath them. Generating and submitting hang on the same
 * permission, while viewing and exporting are offered without that check.
 */
import type { ComponentChildren } from 'preact';
import { type BotReturn, HEALTHY_PAR_30 } from '#contract/microfinance/reports/bot-return.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { serverReason } from '../lending-data.ts';
import { ownName } from '../names.ts';
import { PresentedReport } from '../reports/generated/presentation.tsx';
import { formatReportMetricValue } from '../reports/generated/report-text.ts';
import { reportRequests } from '../reports/report-data.ts';
import { saveExport } from '../reports/save-export.ts';

const returns = reportRequests.list('GET /mf/bot-returns', 'returns?');

/**
 * Shared by the card in the dialog and the column in the table, so both print the ratio in the
 * same way.
 */
const asPercent = (value: number) => formatReportMetricValue(value, 'percent');
/**
 * The comparison is strict: a ratio exactly at HEALTHY_PAR_30 is still a success, and only one
 * above it turns to danger.
 */
const riskTone = ({ par30Ratio }: BotReturn) => (par30Ratio > HEALTHY_PAR_30 ? 'danger' : 'success');

/**
 * A function and not a constant, so that lang is asked again on each render instead of once when
 * the module loads. The cards and the column headings both take their labels from here and so
 * cannot drift apart.
 */
const words = () => ({
  portfolio: lang('Closing portfolio', 'Mikopo mwishoni'),
  loans: lang('Active loans', 'Mikopo hai'),
  borrowers: lang('Borrowers', 'Wakopaji'),
});

const generateAction = () => ({
  label: lang('Generate return', 'Tengeneza ripoti'),
  // The form module is imported when the button is pressed, so this list does not load it up
  // front.
  run: async () => (await import('./return-form.tsx')).openReturnForm(),
});

/**
 * Hands saveExport the request as a function, together with the file name and the texts for its
 * start, success and failure. The failure text ends in a colon and a space because it is written
 * as the lead-in to a reason.
 */
function exportExcel({ returnId }: BotReturn) {
  return saveExport({
    request: () =>
      reportRequests.call('GET /mf/bot-returns/:returnId/excel', { bare: true, params: { returnId }, as: 'file' }),
    // Takes the first eight characters of the id: a returnId of "a1b2c3d4-e5f6" gives
    // BOT-MSP-a1b2c3d4.xls. Two returns whose ids begin with the same eight characters would get
    // the same name.
    nameOf: () => `BOT-MSP-${returnId.slice(0, 8)}.xls`,
    words: {
      started: lang('Generating BOT MSP Excel report...', 'Inatengeneza ripoti ya BOT MSP (Excel)...'),
      done: lang('BOT MSP Excel downloaded!', 'Ripoti ya BOT MSP (Excel) imepakuliwa!'),
      failed: lang('Excel export error: ', 'Hitilafu ya kutoa Excel: '),
    },
  });
}

function submit({ returnId }: BotReturn) {
  // The user id is read when the row action runs, before the question is put, so the body keeps
  // the user of that moment.
  const body = { submittedByUserId: actingUserId() };
  return runRequest({
    confirm: {
      title: lang('Submit BOT Return', 'Wasilisha Ripoti ya BOT'),
      message: lang(
        `Mark this BOT return as submitted by you (${ownName()})?`,
        `Wasilisha ripoti hii ya BOT kama wewe (${ownName()})?`,
      ),
      okText: lang('Submit', 'Wasilisha'),
    },
    request: () =>
      reportRequests.call('POST /mf/bot-returns/:returnId/submit', { bare: true, params: { returnId }, body }),
    success: lang('Report submitted!', 'Ripoti imewasilishwa!'),
    failure: serverReason(),
  });
}

/**
 * The row passed in as filed is enough for the title, the status and the four cards, so they do
 * not wait for a request. Only the presented report depends on the second read, which is why
 * Loaded wraps that part alone.
 */
function ReturnDetail({ filed }: { filed: BotReturn }) {
  const whole = reportRequests.useResource('GET /mf/bot-returns/:returnId', {
    bare: true,
    params: { returnId: filed.returnId },
  });
  const { portfolio, loans, borrowers } = words();
  return (
    <Dialog title={`BOT MSP · ${filed.reportingPeriod}`} description={statusLook(filed.status).label} size="large">
      <Stack>
        <KpiStrip compact>
          <KpiCard label={portfolio} value={formatMoney(filed.closingGrossLoanPortfolio)} />
          <KpiCard label="PAR30" value={asPercent(filed.par30Ratio)} tone={riskTone(filed)} />
          <KpiCard label={loans} value={formatNumber(filed.activeLoansCount)} />
          <KpiCard label={borrowers} value={formatNumber(filed.activeBorrowers)} />
        </KpiStrip>
        <Loaded resource={whole}>{({ presentation }) => <PresentedReport {...presentation} />}</Loaded>
      </Stack>
    </Dialog>
  );
}

/**
 * The optional actions are for a caller that has no other place for a button. A caller that has
 * one leaves them out.
 */
function ReturnList({ actions }: { actions?: ComponentChildren }) {
  useFresh(returns);
  const { portfolio, loans, borrowers } = words();
  // Row actions are worked out from each row's own record. The submit entry comes out as false
  // without the permission or once the status is "submitted", so a return already handed in has no
  // second submission on offer here.
  return (
    <RecordList<BotReturn>
      id="bot-returns-table"
      source={returns}
      actions={actions}
      rowKey={({ returnId }) => returnId}
      columns={[
        textColumn(WORDS.period(), (filed) => filed.reportingPeriod, { strong: true, nowrap: true }),
        badgeColumn(WORDS.status(), ({ status }) => statusLook(status)),
        amountColumn(portfolio, (filed) => filed.closingGrossLoanPortfolio),
        numberColumn(loans, (filed) => filed.activeLoansCount),
        numberColumn('PAR30', (filed) => filed.par30Ratio, { format: asPercent, tone: riskTone }),
        numberColumn(borrowers, (filed) => filed.activeBorrowers),
        dateColumn(lang('Generated', 'Imetolewa'), (filed) => filed.generatedAt),
      ]}
      rowActions={(filed) => [
        { label: WORDS.view(), run: () => void openDialog(() => <ReturnDetail filed={filed} />) },
        { label: 'Excel', run: () => exportExcel(filed) },
        mfCan('keep:bot-returns') &&
          filed.status !== 'submitted' && { label: lang('Submit BOT', 'Wasilisha BOT'), run: () => submit(filed) },
      ]}
      empty={lang('No reports yet.', 'Bado hakuna ripoti.')}
    />
  );
}

/** For the report workspace, whose screen has no button of its own for a return. */
export function BotReturns() {
  // Without the permission this is false rather than an element, and the list then shows no
  // button.
  const actions = mfCan('keep:bot-returns') && (
    <ActionButtons actions={[generateAction()]} variant="primary" size="medium" />
  );
  return <ReturnList actions={actions} />;
}

/**
 * Puts the generate action on the screen itself and gives ReturnList no actions. Passing them here
 * too would show the same button twice.
 */
export function View() {
  return (
    <Screen
      title={lang('BOT Returns (MSP)', 'Ripoti za BOT (MSP)')}
      mainAction={mfCan('keep:bot-returns') && generateAction()}
    >
      <ReturnList />
    </Screen>
  );
}
