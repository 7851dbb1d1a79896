/*
 * Shows the advances as a screen with two key figures above a filterable table. The figures and
 * the table read the same advances resource, so they describe the same rows. A row opens the
 * advance's dashboard, and its menu offers cancelling when the status and the user's rights allow
 * it. Issuing a new advance is handed to the form opened from the main button, under the same
 * mayPay check.
 */
import { today } from '#contract/calendar-day.ts';
import { type Advance, isOpenAdvance, outstandingOf } from '#contract/farming/labour/pay.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { addAction } from '../../manage/actions.ts';
import { mayPay } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { advances, subjectName } from '../labour-data.ts';
import { advanceMethods, advancePurposes, advanceStatuses, FAILED, LABOUR_WORDS } from '../labour-terms.ts';
import { openAdvanceForm } from '../open.ts';

/**
 * The sum takes what is still owed on each open advance, not the amount first issued. An advance
 * of 50,000 with 20,000 recovered adds 30,000 if it still counts as open.
 */
function outstandingFigures(all: Advance[]) {
  const open = all.filter(isOpenAdvance);
  // Swahili changes both noun and verb between one and many, so its caption has two full forms,
  // while the English one leaves the plural to counted.
  return {
    value: formatMoney(sumBy(open, outstandingOf)),
    caption: lang(
      counted(open.length, 'open advance'),
      open.length === 1 ? 'mkopo 1 haujaisha' : `mikopo ${open.length} haijaisha`,
    ),
  };
}

function monthFigures(all: Advance[]) {
  // The first seven characters of a day are its year and month, so on 2025-03-14 the prefix is
  // 2025-03 and any day in that month matches. An advance without a date is left out, as is a
  // cancelled one.
  const issued = all.filter(
    ({ advanceDate, status }) => status !== 'cancelled' && advanceDate?.startsWith(today().slice(0, 7)),
  );
  // Counted over the whole list, whatever the date, while the value above it covers the current
  // month.
  const recovered = all.filter(({ status }) => status === 'recovered').length;
  return {
    value: formatMoney(sumBy(issued, ({ amountTzs }) => amountTzs)),
    caption: lang(`${recovered} fully recovered`, `${recovered} imerejeshwa yote`),
  };
}

/** One that was typed wrong, as long as no settlement has deducted any of it. */
function cancelStep(advance: Advance): Action | false {
  // A missing status is read as outstanding, the same default the badge column uses, so such a row
  // can be cancelled too.
  const { advanceId, amountTzs, status = 'outstanding' } = advance;
  const sum = formatMoney(amountTzs);
  // Names the sum and the person because the row menu can be opened on the wrong line, and this
  // text is the last check before the entry is taken back.
  const question = lang(
    `Cancel the advance of ${sum} to ${subjectName(advance)}? Its entry in the books is taken back.`,
    `Ghairi mkopo wa awali wa ${sum} kwa ${subjectName(advance)}? Ingizo lake kwenye vitabu litaondolewa.`,
  );
  const run = () =>
    runRequest({
      confirm: { message: question, danger: true },
      // Passed as a function so that nothing is sent at the moment the action is built; the table
      // builds one for each row.
      request: () =>
        manageData.call('POST /contract-farming/advances/:advanceId/cancel', { params: { advanceId }, body: {} }),
      success: lang('Advance cancelled', 'Mkopo wa awali umeghairiwa'),
      failure: FAILED.action(),
    });
  // Gives false for any other status or when the user may not pay, and the row then has no cancel
  // action.
  return status === 'outstanding' && mayPay() && { label: WORDS.cancel(), danger: true, run };
}

/**
 * For a cancelled advance the Amount column gets null instead of the sum, so that money which was
 * taken back does not appear as issued.
 */
export function View() {
  return (
    <Screen
      id="cf-tab-advances"
      title={LABOUR_WORDS.advances()}
      description={lang('Recovered automatically through weekly settlements', 'Hukatwa yenyewe kwenye malipo ya wiki')}
      mainAction={mayPay() && addAction(lang('Issue advance', 'Toa mkopo wa awali'), () => openAdvanceForm())}
    >
      <KpiStrip>
        <LoadedKpi
          label={lang('Outstanding total', 'Jumla isiyorejeshwa')}
          resource={advances}
          figures={outstandingFigures}
        />
        <LoadedKpi
          label={lang('Issued this month', 'Iliyotolewa mwezi huu')}
          resource={advances}
          figures={monthFigures}
        />
      </KpiStrip>
      <RecordList<Advance>
        source={advances}
        rowKey={({ advanceId }) => advanceId}
        filters={[statusFilter(advanceStatuses.options())]}
        columns={[
          textColumn<Advance>(LABOUR_WORDS.subject(), subjectName, {
            strong: true,
            // The purpose is stored as a code or as free text from the dialog, so it goes through
            // the label lookup before it is shown.
            detail: ({ purpose }) => advancePurposes.label(purpose),
          }),
          dateColumn(WORDS.date(), (advance) => advance.advanceDate),
          textColumn(WORDS.method(), (advance) => advanceMethods.label(advance.paymentMethod), { phone: 'hidden' }),
          amountColumn(WORDS.amount(), (advance) => (advance.status === 'cancelled' ? null : advance.amountTzs), {
            total: true,
          }),
          amountColumn(lang('Outstanding', 'Bado'), outstandingOf, { total: true }),
          badgeColumn(WORDS.status(), ({ status = 'outstanding' }) => advanceStatuses.look(status)),
        ]}
        onRowClick={({ advanceId }) => openDashboard('advance', advanceId)}
        rowActions={(advance) => [cancelStep(advance)]}
        empty={lang('No advances issued', 'Hakuna mikopo ya awali iliyotolewa')}
      />
    </Screen>
  );
}
