/*
 * Translates between stored rules and the strings and ticks of a form. Both directions walk the
 * same condition lists, so a new condition belongs in one of those.
 */
import {
  FLAG_CONDITIONS,
  type FlagCondition,
  type GroupRules,
  LIST_CONDITIONS,
  type ListCondition,
  NUMBER_CONDITIONS,
  type NumberCondition,
  TEXT_CONDITIONS,
  type TextCondition,
} from '#contract/crm/group-rules.ts';

export type TypedCondition = TextCondition | ListCondition | NumberCondition;

/** Rules as the builder's fields hold them. */
export interface RuleForm {
  typed: Partial<Record<TypedCondition, string>>;
  flags: FlagCondition[];
}

export function rulesOf({ typed, flags }: RuleForm): GroupRules {
  const rules: GroupRules = {};
  for (const key of TEXT_CONDITIONS) {
    const text = typed[key]?.trim();
    if (text) rules[key] = text;
  }
  for (const key of LIST_CONDITIONS) {
    // A blank entry becomes [], which flatMap removes: 'vip, ,new ' gives ['vip', 'new'].
    const entries = (typed[key] ?? '').split(',').flatMap((entry) => entry.trim() || []);
    if (entries.length > 0) rules[key] = entries;
  }
  for (const key of NUMBER_CONDITIONS) {
    // '3.7' gives 3; 'x' gives NaN, which fails the comparison below just as 0 does.
    const bound = Number.parseInt(typed[key] ?? '', 10);
    if (bound > 0) rules[key] = bound;
  }
  for (const key of FLAG_CONDITIONS) if (flags.includes(key)) rules[key] = true;
  return rules;
}

export function formOf(rules: GroupRules = {}): RuleForm {
  const typed: RuleForm['typed'] = {};
  // One expression serves three shapes: 3 becomes '3', ['vip', 'new'] becomes 'vip, new', and an
  // unset rule becomes ''.
  for (const key of [...TEXT_CONDITIONS, ...LIST_CONDITIONS, ...NUMBER_CONDITIONS])
    typed[key] = [rules[key] ?? []].flat().join(', ');
  return { typed, flags: FLAG_CONDITIONS.filter((key) => rules[key]) };
}
