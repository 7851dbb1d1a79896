/*
 * Works out what a member's role in a shared mode allows, and ties those answers to the correction
 * and viewing rules of manufacturing records. Each mode hands bindModeRoles a function from
 * context to access, which is kept in one module-wide list. The questions about amending and
 * seeing costs go through that list when asked, so a mode counts from the moment it is bound. The
 * schemas here check the role settings that feed this access.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { isAdminRole } from '#contract/company/role-modules.ts';
import { shortText } from '#contract/field-shapes.ts';
import { CATALOGUE_TYPES } from '#contract/manufacturing/action.ts';
import { factoryRoles, rightToRecord } from '#contract/manufacturing/factory-roles.ts';
import {
  type Access,
  accessOf,
  realRole,
  ROLE_ELSEWHERE,
  type RoleRules,
} from '#contract/manufacturing/shared-mode/mode-access.ts';
import type { ModeSettings } from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { shareItems } from '#server/inventory/inventory-modules.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import { can, holdsModule, permissionsOf } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineActionRules } from '../action-rules.ts';

export const textList = v.array(shortText);

export const nonNegative = v.pipe(v.number(), v.finite(), v.minValue(0));

/**
 * Loose, so keys not listed here pass through instead of being dropped. The key may not be empty
 * or match an admin role, which keeps a custom role from posing as one. Uniqueness is checked on
 * the whole list: keys a, b, a make a Set of 2 against 3 roles and are refused.
 */
const customRole = v.looseObject({
  key: v.pipe(
    shortText,
    v.nonEmpty(),
    v.check((key) => !isAdminRole(key), inBoth(['That role key is reserved.', 'Ufunguo huo wa jukumu umehifadhiwa.'])),
  ),
  label: v.optional(shortText),
  permissions: v.optional(textList),
  tabs: v.optional(textList),
  flows: v.optional(textList),
  reports: v.optional(textList),
  kpis: v.optional(textList),
  locations: v.optional(textList),
  active: v.optional(v.boolean()),
  approvalLimitKg: v.optional(nonNegative),
});

const unitMeta = v.object({
  labelEn: v.optional(shortText),
  labelSw: v.optional(shortText),
  sortOrder: v.optional(nonNegative),
});

/** Spread into the shape of a mode's settings. */
export const modeSettingsEntries = {
  enabledScope: v.nullish(textList),
  scopeUnitMeta: v.nullish(v.record(v.string(), unitMeta)),
  customRoles: v.nullish(
    v.pipe(
      v.array(customRole),
      v.check(
        (roles) => new Set(roles.map(({ key }) => key)).size === roles.length,
        inBoth(['Two roles have the same key.', 'Majukumu mawili yana ufunguo mmoja.']),
      ),
    ),
  ),
};

/**
 * Absent or null customRoles count as an empty list. The same list goes to both calls, so a custom
 * role picked by realRole can be looked up by accessOf.
 */
export function memberAccess({ member }: Caller, rules: RoleRules, { customRoles }: ModeSettings): Access {
  return accessOf(rules, realRole(rules, member.roles, customRoles ?? []), customRoles ?? []);
}

export function requireRole(isAllowed: boolean): void {
  if (!isAllowed) refuse(403, 'role_required', ['Your role does not allow this.', 'Jukumu lako haliruhusu hili.']);
}

type AccessFor = (context: MemberContext) => Access;

/**
 * Filled by bindModeRoles and shared by the checks below. One mode that says yes is enough; with
 * none bound, only the factory permissions decide.
 */
const modes: AccessFor[] = [];

/** Tells the correction buttons whether the member may correct anything at all. Each type has its own rule. */
export const mayAmend = (context: MemberContext) =>
  permissionsOf(context, factoryRoles).length > 0 || modes.some((accessFor) => accessFor(context).amends);

/** False for a member whose every role in the plant hides its money. */
const seesPlantMoney = (context: MemberContext) =>
  permissionsOf(context, factoryRoles).length > 0 || modes.some((accessFor) => accessFor(context).seesPrices);

// Both conditions must hold: the manufacturing module, and a role that sees the plant's money. The
// callback runs per question, so registering it before any mode is bound does no harm.
shareItems({ seesCosts: (context) => holdsModule(context, ['manufacturing']) && seesPlantMoney(context) });

/**
 * Holds a mode's roles to the corrections that they may ask for, and keeps the factory's priced records from a member
 * whose role sees no money, unless they write them.
 */
export function bindModeRoles(accessFor: AccessFor, types: readonly string[]): void {
  modes.push(accessFor);
  // Covers the mode's own types, while the loop below adds a viewing rule to the factory's priced
  // types.
  defineActionRules(types, { mayCorrect: (context) => accessFor(context).amends });
  for (const type of ['sale-record', 'expense-record', 'stock-receive', ...CATALOGUE_TYPES]) {
    const right = rightToRecord(type);
    defineActionRules(type, {
      viewFor(context) {
        const { role, seesPrices } = accessFor(context);
        // Any one of three reasons suffices: the role sees prices, the member's role lies outside
        // this mode, or the member may record this type. A type without a right offers no third
        // way. Access is settled once per viewFor call, and the returned function then answers for
        // each record, with undefined to hide it.
        const sees = seesPrices || role === ROLE_ELSEWHERE || (right && can(context, right));
        return (action) => (sees ? action : undefined);
      },
    });
  }
}
