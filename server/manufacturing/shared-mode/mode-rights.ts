import * as v from 'valibot';
import { isAdminRole } from '#contract/company/role-modules.ts';
import { shortText } from '#contract/field-shapes.ts';
import { CATALOGUE_TYPES } from '#contract/manufacturing/action.ts';
import { rightToRecord } from '#contract/manufacturing/factory-roles.ts';
import { type Access, accessOf, realRole, type RoleRules } from '#contract/manufacturing/shared-mode/mode-access.ts';
import type { ModeSettings } from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { can } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineActionRules } from '../action-rules.ts';

export const textList = v.array(shortText);

export const nonNegative = v.pipe(v.number(), v.finite(), v.minValue(0));

const customRole = v.looseObject({
  key: v.pipe(
    shortText,
    v.nonEmpty(),
    v.check((key) => !isAdminRole(key), 'That role key is reserved.'),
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
      v.check((roles) => new Set(roles.map(({ key }) => key)).size === roles.length, 'Two roles have one key.'),
    ),
  ),
};

export function memberAccess({ member }: MemberContext, rules: RoleRules, { customRoles }: ModeSettings): Access {
  return accessOf(rules, realRole(rules, member.roles, customRoles ?? []), customRoles ?? []);
}

export function requireRole(isAllowed: boolean): void {
  if (!isAllowed) refuse(403, 'role_required', 'Your role does not allow this.');
}

/** Keeps the factory's priced records from a member whose role in another mode sees no money, unless they write them. */
export function hideFactoryMoney(accessFor: (context: MemberContext) => Access): void {
  for (const type of ['sale-record', 'expense-record', 'stock-receive', ...CATALOGUE_TYPES]) {
    const right = rightToRecord(type);
    defineActionRules(type, {
      viewFor(context) {
        const sees = accessFor(context).seesPrices || (right && can(context, right));
        return (action) => (sees ? action : undefined);
      },
    });
  }
}
