import { startOfMonth, today } from '#contract/calendar-day.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';
import { reportScope } from './report-scope.ts';
import { balanceSheet, cashFlow, profitAndLoss, trialBalance } from './statements.ts';

export const statementsArea = defineArea({
  prefix: '/api/accounting',
  modules: ['accounting'],
  readModules: ['dashboard', 'reporting', 'ai_cpa', 'filing_pro'],
  routes: [
    // A trial balance is a position: it holds everything up to the period's last day.
    route('GET /trial-balance', (context) =>
      trialBalance(context, { ...reportScope(context, context.query), from: undefined }),
    ),

    route('GET /reports/profit-loss', (context) => profitAndLoss(context, reportScope(context, context.query))),

    route('GET /reports/balance-sheet', (context) => balanceSheet(context, reportScope(context, context.query))),

    route('GET /reports/cash-flow', (context) => {
      const { from = startOfMonth(today()), to = today(), ...scope } = reportScope(context, context.query);
      return { ...cashFlow(context, { ...scope, from, to }), periodStart: from, periodEnd: to };
    }),
  ],
});
