import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const ruleMetrics = vocabulary({
  spend: ['Spend (TSh)', 'Matumizi (TSh)'],
  impressions: ['Impressions', 'Maonyesho'],
  clicks: ['Clicks', 'Mibofyo'],
  results: ['Results', 'Matokeo'],
  ctr: ['CTR (%)', 'CTR (%)'],
  cpc: ['Cost per click (TSh)', 'Gharama kwa mbofyo (TSh)'],
  cpr: ['Cost per result (TSh)', 'Gharama kwa tokeo (TSh)'],
  roas: ['ROAS', 'ROAS'],
});

export const ruleOperators = vocabulary({
  '>': ['is above', 'ni zaidi ya'],
  '>=': ['is at least', 'ni angalau'],
  '<': ['is below', 'ni chini ya'],
  '<=': ['is at most', 'haizidi'],
});

export const ruleActions = vocabulary({
  pause: ['Pause the campaign', 'Sitisha kampeni'],
  increase_budget: ['Raise the budget (%)', 'Ongeza bajeti (%)'],
  decrease_budget: ['Lower the budget (%)', 'Punguza bajeti (%)'],
  notify: ['Only tell me', 'Nijulishe tu'],
});

export const ruleSchedules = vocabulary({
  continuous: ['Every hour', 'Kila saa'],
  daily: ['Once a day', 'Mara moja kwa siku'],
});

const scopeLevels = vocabulary({ account: ['account', 'akaunti'], campaign: ['campaign', 'kampeni'] });

export const ruleModes = vocabulary({ manual: ['manual', 'kwa mkono'] });

export const scopeText = (level = 'account', entityId = '') =>
  `${scopeLevels.label(level)} / ${entityId || lang('all', 'zote')}`;
