/*
 * Builds the home screen's coffee figures from the preset in force: the first KPI the viewer may
 * see becomes the headline, the others the ticker.
 */
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { allBranches } from '../../frame/records-place.ts';
import { seesPrices } from '../frame/works.ts';
import { kpiContext, kpisInScope, presetInForce } from './kpis.ts';

export function figures(): HomeFigures {
  const context = kpiContext.data;
  // If no KPI is left, the default supplies a labelled headline without a value. Before the
  // context has data, labels appear with undefined values.
  const [headline = { label: lang('Coffee', 'Kahawa'), value: undefined }, ...ticker] = kpisInScope(
    presetInForce().kpis,
  )
    .filter(({ money }) => seesPrices() || !money)
    .map(({ label, compute }) => ({ label: lang(...label), value: context && compute(context).value?.toString() }));
  return { headline: { ...headline, label: dotted(headline.label, allBranches()) }, ticker };
}
