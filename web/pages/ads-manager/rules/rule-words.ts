/*
 * Holds the bilingual wording for rules, keyed by the terms the contract uses, so that screens
 * look labels up instead of spelling them out.
 */
import { RULE_METRICS, RULE_OPERATORS } from '#contract/ads-manager/rule-terms.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const ruleMetrics = vocabulary(RULE_METRICS);

export const ruleOperators = vocabulary(RULE_OPERATORS);

/**
 * The keys are the action types stored in a rule. For the two budget actions the label carries the
 * percent sign, and the amount itself is shown apart from it.
 */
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

/**
 * Kept private because scopeText is its one reader.
 */
const scopeLevels = vocabulary({ account: ['account', 'akaunti'], campaign: ['campaign', 'kampeni'] });

export const ruleModes = vocabulary({ manual: ['manual', 'kwa mkono'] });

/**
 * The defaults apply to undefined alone, while an empty entity id also reads as "all". With no
 * arguments the result is "account / all"; with "campaign" and "c7" it is "campaign / c7".
 */
export const scopeText = (level = 'account', entityId = '') =>
  `${scopeLevels.label(level)} / ${entityId || lang('all', 'zote')}`;
