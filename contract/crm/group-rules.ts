/**
 * Names the conditions a smart group can set, sorted by the kind of value they take: a text, a
 * list of texts, a number or a flag. The types below are read off these lists, so a condition
 * added to one of them becomes an optional key of `GroupRules` with that list's kind of value.
 * `hasRules` then tells whether a set of rules has any key.
 */
export const TEXT_CONDITIONS = [
  'nameStartsWith',
  'nameEndsWith',
  'nameRegex',
  'excludeNameRegex',
  'emailDomain',
  'phoneStartsWith',
  'companyContains',
  'source',
] as const;

export const LIST_CONDITIONS = [
  'nameContainsAny',
  'nameContainsAll',
  'containsWordAny',
  'containsWordAll',
  'excludeWordsAny',
  'tagsAny',
  'excludeNameContainsAny',
] as const;

export const NUMBER_CONDITIONS = ['minWords', 'maxWords', 'minWordLength', 'maxWordLength'] as const;

export const FLAG_CONDITIONS = [
  'allCaps',
  'excludeTitles',
  'phoneAsName',
  'noFirstName',
  'noLastName',
  'hasPhone',
  'noPhone',
  'hasEmail',
  'noEmail',
  'hasCompany',
  'noCompany',
] as const;

export type TextCondition = (typeof TEXT_CONDITIONS)[number];
export type ListCondition = (typeof LIST_CONDITIONS)[number];
export type NumberCondition = (typeof NUMBER_CONDITIONS)[number];
export type FlagCondition = (typeof FLAG_CONDITIONS)[number];

/** A smart group holds the contacts that meet every condition that is set. */
export type GroupRules = { [Key in TextCondition]?: string | undefined } & {
  [Key in ListCondition]?: string[] | undefined;
} & {
  [Key in NumberCondition]?: number | undefined;
} & { [Key in FlagCondition]?: boolean | undefined };

/**
 * Counts keys, not values: `undefined` and `{}` give false, while `{ allCaps: false }` gives true.
 */
export function hasRules(rules: GroupRules | undefined): rules is GroupRules {
  return Object.keys(rules ?? {}).length > 0;
}
