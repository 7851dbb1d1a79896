import type { StockMovement } from '#contract/inventory/stock.ts';
import { CATALOGUE_TYPES, detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { detailNames } from '#contract/manufacturing/detail-names.ts';
import { factoryRoles, rightToRecord } from '#contract/manufacturing/factory-roles.ts';
import { vatRateIn } from '#contract/manufacturing/trade-lines.ts';
import { MAX_AMOUNT } from '#contract/money.ts';
import { isRequired } from '#contract/wording.ts';
import { hotelRights } from '#server/hotel/hotel-rights.ts';
import { can, permissionsOf, requireModule, requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { ActionRecord } from './action-records.ts';

/** A record as it was before its correction, with the stock that it had moved. That is taken back by now. */
export interface CorrectedRecord extends ActionRecord {
  moved: StockMovement[];
}

/** What the server does with one type of record. A type without rules is only stored. */
export interface ActionRules {
  /** Refuses a member who may not write such a record, or ask for its correction. */
  admit?: (context: MemberContext, details: Details) => void;
  /** True for a member whom another mode lets write a type of the factory's. */
  alsoAdmits?: (context: MemberContext, actionType: string) => boolean;
  /** False for a member who may write such a record but not ask for its correction. */
  mayCorrect?: (context: MemberContext) => boolean;
  /** Refuses details that make no sense, on a save and on a request for a correction. */
  check?: (details: Details) => void;
  /** The details that the server adds or works out: a number, a weight. `before` is given on a correction. */
  complete?: (context: MemberContext, details: Details, before?: CorrectedRecord) => Details;
  /** Its effects, once it is stored. Before a correction the stock that it moved is taken back. */
  apply?: (context: MemberContext, action: ActionRecord, before?: CorrectedRecord, patch?: Details) => void;
  /** Once it is cancelled. Its stock and its documents are taken back without this. */
  reverse?: (context: MemberContext, action: ActionRecord) => void;
  /** After a correction or a cancellation, once it is known what its stock has cost. */
  settle?: (context: MemberContext, action: ActionRecord) => void;
  /** Asked once for a list: what this member sees of each record, or nothing to leave it out. */
  viewFor?: (context: MemberContext) => (action: ActionRecord) => ActionRecord | undefined;
}

const rulesByType = new Map<string, ActionRules[]>();

/** Call this from a file that an `*-area.ts` imports. Several calls for one type all count, in their order. */
export function defineActionRules(types: string | readonly string[], rules: ActionRules): void {
  for (const type of [types].flat()) rulesByType.set(type, [...rulesOf(type), rules]);
}

export function rulesOf(actionType: string): ActionRules[] {
  return rulesByType.get(actionType) ?? [];
}

/** A hotel shares the catalogue, and nothing else. */
export function admitWriter(context: MemberContext, actionType: string, details: Details): void {
  if (CATALOGUE_TYPES.includes(actionType) && can(context, hotelRights.right('catalogue.write'))) return;
  requireModule(context, ['manufacturing']);
  const right = rightToRecord(actionType);
  const rules = rulesOf(actionType);
  const isLetIn = rules.some(({ alsoAdmits }) => alsoAdmits?.(context, actionType));
  if (right && !isLetIn) requirePermission(context, right);
  for (const { admit } of rules) admit?.(context, details);
  // A type that no mode declares counts as the factory's.
  if (!right && rules.length === 0 && permissionsOf(context, factoryRoles).length === 0) {
    refuse(403, 'role_required', ['Your role does not allow this.', 'Jukumu lako haliruhusu hili.']);
  }
}

export function requireText(details: Details, ...keys: [string, ...string[]]): string {
  return (
    detailText(details, ...keys) || refuse(400, 'detail_required', isRequired(detailNames(keys[0])), { field: keys[0] })
  );
}

export function requireVatRate(details: Details): void {
  const rate = vatRateIn(details);
  if (rate < 0 || rate > 1)
    refuse(400, 'invalid_number', ['The VAT is a percentage from 0 to 100.', 'VAT ni asilimia kuanzia 0 hadi 100.']);
}

export function requirePositive(details: Details, ...keys: [string, ...string[]]): number {
  const value = detailNumber(details, ...keys);
  if (value > 0 && value <= MAX_AMOUNT) return value;
  const [english, swahili] = detailNames(keys[0]);
  return refuse(
    400,
    'invalid_number',
    [`${english} must be a number above 0.`, `Weka namba inayozidi 0 kwenye “${swahili}”.`],
    { field: keys[0] },
  );
}
