/*
 * Decides who may record a coffee step and where, and who sees the money on it. Roles and
 * switched-on steps both depend on the company's stored settings, which the checks read at the
 * time of asking. The loop gives every coffee type the same two rules: admit refuses a new record,
 * and viewFor trims what a member reads. The other coffee modules use the same helpers, so their
 * refusals carry the same codes.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { COFFEE_TYPES, FLOW_TAB, isFlowOn, MOVEMENT_TYPES, TAB_FLOWS } from '#contract/manufacturing/coffee/chain.ts';
import { ACCOUNT_TYPES } from '#contract/manufacturing/coffee/growers.ts';
import { COFFEE_RULES, coffeeRoles, REPORT_RULES } from '#contract/manufacturing/coffee/roles.ts';
import { type CoffeeSettings, withDefaults } from '#contract/manufacturing/coffee/settings.ts';
import { type Access, isRoleOf } from '#contract/manufacturing/shared-mode/mode-access.ts';
import { type Caller, defineStoredRoles } from '#server/platform/company/module-roles.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import type { ActionRecord } from '../action-records.ts';
import { defineActionRules } from '../action-rules.ts';
import { bindModeRoles, memberAccess, requireRole } from '../shared-mode/mode-rights.ts';

export const storedSettings = defineCompanyValue<{ settings?: CoffeeSettings }>(
  'coffee-settings',
  {},
  { module: 'manufacturing' },
);

export const coffeeSettings = (context: TenantContext) => withDefaults(storedSettings.read(context).settings);

export const coffeeAccess = (context: Caller) => memberAccess(context, COFFEE_RULES, coffeeSettings(context));

defineStoredRoles(coffeeRoles, { customRoles: (context) => coffeeSettings(context).customRoles ?? [] });

export function requireInScope(isOn: boolean): void {
  if (!isOn)
    refuse(409, 'step_switched_off', [
      'This step is switched off for your value chain.',
      'Hatua hii imezimwa kwenye upeo wako.',
    ]);
}

export function requireSite(access: Access, locationId: string): void {
  if (!access.worksAt(locationId))
    refuse(403, 'location_not_allowed', [
      'Your role does not work at this location.',
      'Jukumu lako halifanyi kazi eneo hili.',
    ]);
}

/**
 * Both are needed: the right to record the step, and the tab that it belongs to.
 */
export function mayRecord(context: Caller, flow: string): boolean {
  const access = coffeeAccess(context);
  return access.records(flow) && access.opens(FLOW_TAB[flow] ?? '');
}

/** Where a money report shows the amounts of other records than those that earn it. */
const AMOUNTS_SHOWN: Partial<Record<string, string[]>> = { 'cost-recovery': ACCOUNT_TYPES, 'stock-valuation': [] };

/**
 * A role that does not see prices may still run a money report, and then sees the amounts of the
 * records listed for it. An empty list in AMOUNTS_SHOWN is not replaced by the sources: running
 * that report opens no record's amounts.
 */
function seesAmountsOf(access: Access, type: string): boolean {
  const shows = ({ key, money, sources }: (typeof REPORT_RULES)[number]) =>
    money && access.runs(key) && (AMOUNTS_SHOWN[key] ?? sources).includes(type);
  return access.seesPrices || REPORT_RULES.some(shows);
}

/**
 * Goes by the name of the field: Price per kg (TZS) is hidden, Kg sold is not. A new field with
 * money in it needs (TZS) in its name or a place in this list.
 */
const isAmount = (key: string) => key.includes('(TZS)') || ['_payoutPool', '_settlementBreakdown'].includes(key);

function withoutAmounts(action: ActionRecord): ActionRecord {
  return { ...action, details: Object.fromEntries(Object.entries(action.details).filter(([key]) => !isAmount(key))) };
}

for (const type of COFFEE_TYPES) {
  defineActionRules(type, {
    admit(context, details) {
      // The role is tested first, so a member without it gets role_required even where the step is
      // switched off.
      requireRole(mayRecord(context, type));
      requireInScope(isFlowOn(coffeeSettings(context), type));
      // A movement names its own sites, whichever location the page was on.
      if (!MOVEMENT_TYPES.includes(type)) requireSite(coffeeAccess(context), detailText(details, 'locationId'));
    },
    viewFor(context) {
      const access = coffeeAccess(context);
      // A suspended member gets no record at all, not even one without its amounts.
      if (access.isSuspended) return () => undefined;
      return seesAmountsOf(access, type) ? (action) => action : withoutAmounts;
    },
  });
}

// A coffee works has machines too. Having no coffee role at all opens nothing of the factory's.
defineActionRules(TAB_FLOWS.maintenance, {
  alsoAdmits(context, type) {
    const settings = coffeeSettings(context);
    // A key that neither the rules nor the custom roles know, such as that of a deleted role, does
    // not count.
    const hasRole = context.member.roles.some((key) => isRoleOf(COFFEE_RULES, key, settings.customRoles ?? []));
    return hasRole && mayRecord(context, type);
  },
});

bindModeRoles(coffeeAccess, COFFEE_TYPES);
