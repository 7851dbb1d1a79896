import { runPageAction } from '#core/page-navigation.ts';
import { may, mayOpen, roleView } from './access.ts';
import { humanLabel, looksLikeBackendId } from './labels/human-label.ts';
import { clientLabel } from './labels/record-names.ts';
import { openCase } from './open-case.ts';
import { personLabel, teamMemberName } from './pickers/team.ts';
import { type CallToAction, ctaAllowed, homeCtas, PAGE_CALLS, primaryCta } from './roles/calls-to-action.ts';
import { kpisForTab } from './roles/kpi-choice.ts';
import {
  canManageRoles,
  canSeeAllBookings,
  canSeeAllFieldLog,
  canViewMatterTab,
  flowAllowed,
  roleActionSet,
  type RoleView,
  scopeUnitOn,
} from './roles/role-view.ts';

/** A rule, asked about the member who is signed in. */
function ofMember<Given extends unknown[], Answer>(rule: (view: RoleView, ...given: Given) => Answer) {
  return (...given: Given) => rule(roleView.peek(), ...given);
}

export const VexlaAttPractice = {
  effectiveRole: ofMember((view) => view.role),
  effectivePermissions: ofMember((view) => view.permissions),
  roleTabs: ofMember((view) => view.tabs),
  roleFlows: ofMember((view) => view.flows),
  roleActionSet: ofMember(roleActionSet),
  scopeUnitOn: ofMember(scopeUnitOn),
  flowAllowed: ofMember(flowAllowed),
  canViewNav: mayOpen,
  canViewMatterTab: ofMember(canViewMatterTab),
  canSeeAllBookings: ofMember(canSeeAllBookings),
  canSeeAllFieldLog: ofMember(canSeeAllFieldLog),
  canManageRoles: ofMember(canManageRoles),
  kpisForTab: ofMember(kpisForTab),
  ctaFromKey: (key: string) => PAGE_CALLS[key],
  ctaAllowed: ofMember(ctaAllowed),
  homeCtas: ofMember(homeCtas),
  primaryCta: ofMember(primaryCta),
};

export const VexlaAttorneys = { activateCta: ({ form }: CallToAction) => runPageAction(form), openMatter: openCase };

export const VexlaAttorneysHost = {
  can: may,
  canSeeAllFieldLog: VexlaAttPractice.canSeeAllFieldLog,
  teamMemberName,
  personLabel,
  clientLabel,
  humanLabel,
  looksLikeBackendId,
};
