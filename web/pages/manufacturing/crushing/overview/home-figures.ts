/*
 * Feeds the phone home screen: the first key figure in force becomes the headline and the rest the
 * ticker.
 */
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { allBranches } from '../../frame/records-place.ts';
import { crushingLog, kpisInForce } from './kpis.ts';

export function figures(): HomeFigures {
  const log = crushingLog.data;
  // Labels show before the log has loaded, with their values undefined until then. The default
  // headline covers a role with no figures, such as a suspended one.
  const [headline = { label: lang('Crushing', 'Machimbo na kokoto'), value: undefined }, ...ticker] = kpisInForce().map(
    ({ label, compute }) => ({ label: lang(...label), value: log && compute(log).value?.toString() }),
  );
  return { headline: { ...headline, label: dotted(headline.label, allBranches()) }, ticker };
}
