/*
 * Turns the KPI keys chosen for the current role view into labelled, formatted numbers: the first
 * leads, the second is the pill and the rest run in the ticker.
 */
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { roleView } from '../access.ts';
import { EVERY_FIGURE } from '../figures/every-figure.ts';
import { FIRM_KPIS } from '../figures/firm-kpis.ts';
import { kpisForTab } from '../roles/kpi-choice.ts';

export function figures(): HomeFigures {
  const [headline = { label: '', value: undefined }, pill, ...ticker] = kpisForTab(roleView.value).map((key) => {
    const loaded = dataOf(EVERY_FIGURE[key]);
    // A count of zero is still formatted, since the test is on the loaded data.
    return { label: lang(...FIRM_KPIS[key].label), value: loaded && formatNumber(loaded.count) };
  });
  return { headline, pill: pill && { ...pill, tone: 'info' }, ticker };
}
