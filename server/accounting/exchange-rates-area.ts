import { today } from '#contract/calendar-day.ts';
import { SANDBOX_RATES } from '#server/outside/central-bank.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';

/** Every module restates foreign amounts, so any member may ask. */
export const exchangeRatesArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /accounting/exchange-rates/current', ({ query }) => {
      const rateDate = query.on ?? today();
      const rates = Object.entries(SANDBOX_RATES).map(([code, mean]) => [code, { mean, rateDate }]);
      return { sandbox: true, rates: Object.fromEntries(rates) };
    }),
  ],
});
