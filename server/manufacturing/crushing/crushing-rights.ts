/*
 * Works out what a member may record and see in crushing. Stored settings are completed with
 * defaults, a member's access is derived from them, and the rules registered below ask that access
 * whenever a record is admitted or shown. Stock moves get further rules that look at the places
 * where a role works. Registration happens as the module loads, so it has to be imported for the
 * rules to hold.
 */
import { type Details, detailText } from '#contract/manufacturing/action.ts';
import { CRUSHING_TYPES, isFlowOn, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { CRUSHING_RULES, crushingRoles } from '#contract/manufacturing/crushing/roles.ts';
import { type CrushingSettings, withDefaults } from '#contract/manufacturing/crushing/settings.ts';
import type { Access } from '#contract/manufacturing/shared-mode/mode-access.ts';
import { type Caller, defineStoredRoles } from '#server/platform/company/module-roles.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { type ActionRecord, actions } from '../action-records.ts';
import { defineActionRules } from '../action-rules.ts';
import { bindModeRoles, memberAccess, requireRole } from '../shared-mode/mode-rights.ts';

/**
 * `settings` stays absent until something is saved, and `usesCrushing` relies on that.
 */
export const storedSettings = defineCompanyValue<{ settings?: Partial<CrushingSettings> }>(
  'crushing-settings',
  {},
  { module: 'manufacturing' },
);

export const crushingSettings = (context: TenantContext) => withDefaults(storedSettings.read(context).settings);

export const crushingAccess = (context: Caller) => memberAccess(context, CRUSHING_RULES, crushingSettings(context));

/**
 * Looks at the stored value and not at `crushingSettings`, which fills in defaults and would make
 * every company look like a user of crushing.
 */
export const usesCrushing = (context: TenantContext) =>
  Boolean(storedSettings.read(context).settings) || actions.count(context, { actionType: { in: CRUSHING_TYPES } }) > 0;

defineStoredRoles(crushingRoles, { customRoles: (context) => crushingSettings(context).customRoles ?? [] });

/** A stock move names its two places, and a role holds their ids. */
function touchesOwnPlace({ locations }: CrushingSettings, { worksAt }: Access, details: Details): boolean {
  // One of the two places is enough, so a role at the yard may record stone that arrives there
  // from the plant.
  return ['From location', 'To location'].some((key) =>
    worksAt(locations?.find(({ name }) => name === detailText(details, key))?.id ?? ''),
  );
}

/**
 * Goes by the key's text: `Transport amount (TZS)` is dropped and `Quantity (t)` stays. A new
 * money field needs `(TZS)` in its key to be hidden here. The record itself is not changed, as a
 * copy is answered.
 */
function withoutAmounts(action: ActionRecord): ActionRecord {
  const shown = Object.entries(action.details).filter(([key]) => !key.includes('(TZS)') && key !== 'Amount');
  return { ...action, details: Object.fromEntries(shown) };
}

for (const type of CRUSHING_TYPES) {
  defineActionRules(type, {
    // The role is asked first, so someone without the right is refused for that, whether or not
    // the stage is switched on.
    admit(context) {
      requireRole(crushingAccess(context).records(type));
      if (!isFlowOn(crushingSettings(context), type)) {
        refuse(409, 'step_switched_off', [
          'This stage is switched off for your quarry.',
          'Hatua hii imezimwa kwenye wigo wako.',
        ]);
      }
    },
    // Access is worked out once, and the function answered here is then applied to single records.
    // Undefined hides a record altogether, which is what a suspended member gets.
    viewFor(context) {
      const { isSuspended, seesPrices } = crushingAccess(context);
      if (isSuspended) return () => undefined;
      return seesPrices ? (action) => action : withoutAmounts;
    },
  });
}

defineActionRules(TYPE.move, {
  admit(context, details) {
    if (touchesOwnPlace(crushingSettings(context), crushingAccess(context), details)) return;
    refuse(403, 'location_not_allowed', [
      'Your role does not work at this location.',
      'Jukumu lako halifanyi kazi eneo hili.',
    ]);
  },
  // Uses the same test as `admit`, so a member sees the moves that touch a place of his own,
  // including those that others recorded.
  viewFor(context) {
    const [settings, access] = [crushingSettings(context), crushingAccess(context)];
    return (move) => (touchesOwnPlace(settings, access, move.details) ? move : undefined);
  },
});

bindModeRoles(crushingAccess, CRUSHING_TYPES);
