/*
 * Draws the four statements for the chosen periods, each in a panel with its own period picker. A
 * pick writes to the shared choices, statements then yields new resources, and View, which reads
 * that signal, draws again with them. Each panel waits for its own resource, so a slow or failed
 * report does not hold up the others. Cash flow alone has a substitute: when its resource fails,
 * an estimate is worked out from the books of the same period.
 */
import type { ComponentChildren } from 'preact';
import {
  balanceSheetStatement,
  cashFlowStatement,
  profitAndLossStatement,
  type Statement,
} from '#contract/ledger/statement-rows.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { computeKPIs, type FinancialKpis } from '#features/financial-data/financial-kpis.ts';
import { snapshotResult, loadDataForRange } from '#features/financial-data/snapshot.ts';
import type { StatementKind } from '#features/financial-data/statement-export.ts';
import { StatementTable, TrialBalanceTable } from '#features/financial-data/statement-tables.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { CpaScreen } from '../cpa-screen.tsx';
import { choices, periodChoices, periodOf, statements, type Panel } from './chosen-statements.ts';
import { exportStatements } from './export-statements.ts';
import './financial-statements.css';

/**
 * A panel without exports gets no CSV button, as with the cash flow, for which there is no export
 * kind.
 */
interface StatementPanelProps {
  panel: Panel;
  title: string;
  /** What its CSV button saves. */
  exports?: StatementKind;
  children: ComponentChildren;
}

/**
 * The picker shows what periodOf settles on and not the raw choice, so an untouched panel displays
 * the default that its figures are for. The spread keeps the year and the other panels' periods.
 * Although one entry changes, statements is computed from the whole object and so makes new
 * resources for all the panels.
 */
function StatementPanel({ panel, title, exports, children }: StatementPanelProps) {
  const actions = (
    <>
      <FilterSelect
        id={`cpa-${panel}-period`}
        label={WORDS.period()}
        options={periodChoices(panel)}
        value={periodOf(panel).value}
        onChange={(value) => (choices.value = { ...choices.value, [panel]: value })}
      />
      {exports && <Button onClick={() => exportStatements(exports)}>CSV</Button>}
    </>
  );
  return (
    <Card flush class="statement-panel" id={`cpa-${panel}-table`} title={title} actions={actions}>
      {children}
    </Card>
  );
}

/**
 * Builds the rows from the key figures alone. Receivables are money not yet received, so they
 * count against cash, while payables are money not yet paid out and count towards it. With a net
 * profit of 500, receivables of 120 and payables of 80, the rows read 500, -120 and 80, and the
 * subtotal is 500 - 120 + 80 = 460. The cash position is taken from the books as it is and is not
 * the sum of the rows above it.
 */
function approximateCashFlow({
  netProfit,
  accountsReceivable,
  accountsPayable,
  cashBalance,
}: FinancialKpis): Statement {
  return {
    headers: [lang('Item', 'Kipengele'), lang('Amount (TSh)', 'Kiasi (TSh)')],
    rows: [
      { label: lang('Operating Activities', 'Shughuli za Uendeshaji'), amounts: [null], kind: 'heading' },
      { label: lang('Net Profit', 'Faida Halisi'), amounts: [netProfit] },
      { label: lang('Change in Receivables', 'Mabadiliko ya Madeni ya Wateja'), amounts: [-accountsReceivable] },
      { label: lang('Change in Payables', 'Mabadiliko ya Madeni ya Wasambazaji'), amounts: [accountsPayable] },
      {
        label: lang('Approx. Net Cash from Operations', 'Makadirio ya Fedha Kutoka Uendeshaji'),
        amounts: [netProfit - accountsReceivable + accountsPayable],
        kind: 'subtotal',
      },
      { label: lang('Cash Position', 'Fedha Zilizopo'), amounts: [cashBalance], kind: 'total' },
    ],
  };
}

/** Stands in, and says that it does, when the server's own statement cannot be had. */
function CashFlowFallback() {
  // The books are read for the cash flow panel's own period. The dependency is the choices object
  // itself, which is replaced on every pick, so a change in any panel or of the year counts as a
  // new dependency here.
  const books = useResource(() => loadDataForRange(periodOf('cf')).then(snapshotResult), [choices.value]);
  return (
    <Loaded resource={books}>
      {(snapshot) => (
        <>
          <StatementTable statement={approximateCashFlow(computeKPIs(snapshot))} />
          <p class="statement-verdict" data-tone="warning">
            {lang(
              'An estimate: the cash flow statement could not be loaded.',
              'Ni makadirio: taarifa ya mtiririko wa fedha haikupatikana.',
            )}
          </p>
        </>
      )}
    </Loaded>
  );
}

/**
 * The resources are taken from one reading of statements, so the panels belong to the same set of
 * choices. The cash flow's state is looked at before Loaded gets it, because a failure there has
 * to lead to the estimate and not to an error text. New resources after another pick start afresh,
 * so the server's own statement gets another chance.
 */
export function View() {
  const { profitLoss, balanceSheet, cashFlow, trialBalance } = statements.value;
  const loading = (label: string) => <Skeleton lines={6} label={label} />;
  return (
    <CpaScreen isStatements title={lang('Financial Statements', 'Taarifa za Fedha')}>
      <Grid>
        <Stack>
          <StatementPanel
            panel="pl"
            exports="pnl"
            title={lang('Income Statement (P&L)', 'Taarifa ya Mapato (Faida na Hasara)')}
          >
            <Loaded
              resource={profitLoss}
              loading={loading(lang('Loading income statement...', 'Inapakia taarifa ya mapato...'))}
              failed={lang('Failed to load P&L', 'Imeshindwa kupakia faida na hasara')}
            >
              {(report) => <StatementTable statement={profitAndLossStatement(report, lang)} />}
            </Loaded>
          </StatementPanel>
          <StatementPanel panel="cf" title={lang('Cash Flow Statement', 'Taarifa ya Mtiririko wa Fedha')}>
            {cashFlow.state.value.status === 'failed' ? (
              <CashFlowFallback />
            ) : (
              <Loaded
                resource={cashFlow}
                loading={loading(lang('Loading cash flow...', 'Inapakia mtiririko wa fedha...'))}
              >
                {(report) => <StatementTable statement={cashFlowStatement(report, lang)} />}
              </Loaded>
            )}
          </StatementPanel>
        </Stack>
        <Stack>
          <StatementPanel panel="bs" exports="bs" title={lang('Balance Sheet', 'Mizania')}>
            <Loaded
              resource={balanceSheet}
              loading={loading(lang('Loading balance sheet...', 'Inapakia mizania...'))}
              failed={lang('Failed to load Balance Sheet', 'Imeshindwa kupakia mizania')}
            >
              {(report) => <StatementTable statement={balanceSheetStatement(report, lang)} />}
            </Loaded>
          </StatementPanel>
          <StatementPanel panel="tb" exports="tb" title={lang('Trial Balance', 'Urari')}>
            <Loaded
              resource={trialBalance}
              loading={loading(lang('Loading trial balance...', 'Inapakia urari...'))}
              failed={lang('Failed to load Trial Balance', 'Imeshindwa kupakia urari')}
            >
              {(report) => <TrialBalanceTable trialBalance={report} />}
            </Loaded>
          </StatementPanel>
        </Stack>
      </Grid>
    </CpaScreen>
  );
}
