import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { roleView } from '../access.ts';
import { firmKpi } from '../figures/firm-kpis.ts';
import { kpisForTab } from '../roles/kpi-choice.ts';

export function figures(): HomeFigures {
  const [headline = { label: '', value: undefined }, pill, ...ticker] = kpisForTab(roleView.value).map((key) => {
    const { label, figure } = firmKpi(key, 'dashboard');
    const loaded = dataOf(figure);
    return { label: lang(...label), value: loaded && formatNumber(loaded.count) };
  });
  return { headline, pill: pill && { ...pill, tone: 'info' }, ticker };
}
