import { startOfMonth, today } from '#contract/calendar-day.ts';
import { defineArea } from '#server/platform/area.ts';
import { LongAnswer } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { reportScope } from './report-scope.ts';
import { balanceSheet, cashFlow, profitAndLoss, trialBalance } from './statements.ts';

export const statementsArea = defineArea({
  modules: ['accounting'],
  readModules: ['dashboard', 'reporting', 'ai_cpa', 'filing_pro'],
  closedToCashiers: true,
  routes: [
    // A trial balance is a position: it holds everything up to the period's last day.
    serve('GET /accounting/trial-balance', (context) =>
      trialBalance(context, { ...reportScope(context, context.query), from: undefined }),
    ),

    serve('GET /accounting/reports/profit-loss', (context) =>
      profitAndLoss(context, reportScope(context, context.query)),
    ),

    serve('GET /accounting/reports/balance-sheet', (context) =>
      balanceSheet(context, reportScope(context, context.query)),
    ),

    serve('GET /accounting/reports/cash-flow', (context) => {
      const { from = startOfMonth(today()), to = today(), ...scope } = reportScope(context, context.query);
      return new LongAnswer(async () => ({
        ...(await cashFlow(context, { ...scope, from, to })),
        periodStart: from,
        periodEnd: to,
      }));
    }),
  ],
});
