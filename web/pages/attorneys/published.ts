/*
 * Gathers functions of the attorneys pages into a few exported objects, so that callers need not
 * know which module does the work. Rules about roles are written as functions of a RoleView, and
 * ofMember supplies the current one. The rest passes through to page navigation, dialogs and
 * record labels, with the field log drawer imported only when it is opened.
 */
import { runPageAction, showSection } from '#core/page-navigation.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { may, mayOpen, roleView } from './access.ts';
import { openActivity } from './activity/activity-data.ts';
import { openPost } from './blog/blog-data.ts';
import { clientReportAction } from './client-reports/report-action.ts';
import type { LogSeed } from './field-log/log-drawer.tsx';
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

export const VEXLA_MODULE = 'attorneys';

/** A rule, asked about the member who is signed in. */
function ofMember<Given extends unknown[], Answer>(rule: (view: RoleView, ...given: Given) => Answer) {
  // The view is read at each call, so an answer follows a change of role. `peek` reads without
  // subscribing, so a component that calls a rule is not redrawn by such a change.
  return (...given: Given) => rule(roleView.peek(), ...given);
}

/**
 * Members wrapped in ofMember drop the leading view: a rule `(view, x)` is called here as `(x)`.
 */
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
  openRoleScopeModal: () => runPageAction('roles'),
  kpisForTab: ofMember(kpisForTab),
  // A key without an entry gives undefined.
  ctaFromKey: (key: string) => PAGE_CALLS[key],
  ctaAllowed: ofMember(ctaAllowed),
  homeCtas: ofMember(homeCtas),
  primaryCta: ofMember(primaryCta),
};

export const VexlaAttFieldDrawer = {
  // forDialog may yield nothing, in which case no drawer opens. `void` drops the drawer's own
  // result, so callers can only await the opening.
  open: async (seed?: LogSeed) => void (await forDialog(import('./field-log/log-drawer.tsx')))?.openFieldLog(seed),
  openVisit: openActivity,
  // Does nothing when there is no report action for this client.
  openReport: (clientId: string) => clientReportAction(clientId)?.run(),
};

export const VexlaAttBlog = { startNew: ({ ai = false } = {}) => openPost(undefined, ai) };

export const VexlaAttWebsiteStudio = { openPage: (page: string) => showSection('website', { page }) };

export const VexlaAttorneys = { activateCta: ({ form }: CallToAction) => runPageAction(form), openMatter: openCase };

/**
 * Takes canSeeAllFieldLog from VexlaAttPractice, which must therefore stay declared above it.
 */
export const VexlaAttorneysHost = {
  can: may,
  canSeeAllFieldLog: VexlaAttPractice.canSeeAllFieldLog,
  teamMemberName,
  personLabel,
  clientLabel,
  humanLabel,
  looksLikeBackendId,
};
