import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { companyWealth } from '#features/business-overview/wealth-rules.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { dashboardSources } from './dashboard-sources.ts';
import { nextStep } from './next-step.ts';

const money = (amount: number | undefined) => (amount === undefined ? undefined : formatMoney(amount));

export function figures(): HomeFigures {
  const sources = dashboardSources();
  const books = dataOf(sources.books);
  const worth = books && companyWealth(books, dataOf(sources.stock)?.value);
  return {
    headline: { label: lang('Company Wealth', 'Utajiri wa Kampuni'), value: money(worth?.wealth) },
    nextStep: nextStep(),
    pill: { label: lang('Net profit', 'Faida halisi'), value: money(books?.netProfit) },
    ticker: [
      { label: lang('Cash & bank', 'Fedha na benki'), value: money(books?.cashBalance) },
      { label: lang('Inventory', 'Stoki'), value: money(worth?.inventory) },
      { label: lang('Receivables', 'Madeni ya wateja'), value: money(books?.accountsReceivable) },
      { label: lang('Payables', 'Madeni ya wasambazaji'), value: money(books?.accountsPayable) },
    ],
  };
}
