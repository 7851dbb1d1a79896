/*
 * Decides which buttons for starting work a role is offered on the home page, in a section and in
 * a case file's tab. Tables map a section or tab to a candidate call, and each candidate then
 * passes through ctaAllowed, which asks the role view about permission, flow and screen.
 * Candidates that fail are dropped silently, so a lookup that finds nothing and a call that is
 * refused look the same to the functions that choose.
 */
import type { FirmPermission } from '#contract/attorneys/practice-roles.ts';
import { ROLE_HOME_CTAS, ROLE_TAB_PRIMARY } from './role-tables.ts';
import { canViewNav, flowAllowed, holds, roleActionSet, type RoleView } from './role-view.ts';

export interface CallToAction {
  flow: string;
  perm: FirmPermission;
  /** A page action, or a form of the open case. */
  form: string;
  /** The section that the work belongs to. */
  view?: string;
  label: readonly [english: string, swahili: string];
}

/**
 * The form takes the flow's name unless more overrides it, as 'partner' does while still being
 * judged as the referral flow.
 */
function call(
  flow: string,
  perm: FirmPermission,
  label: CallToAction['label'],
  more: Partial<CallToAction>,
): CallToAction {
  return { flow, perm, label, form: flow, ...more };
}

/** What can be started without a case open. */
export const PAGE_CALLS: Partial<Record<string, CallToAction>> = {
  'new-matter': call('new-matter', 'matters.write', ['New case', 'Shauri jipya'], {}),
  appointment: call('appointment', 'appointments.write', ['Book appointment', 'Weka miadi'], { view: 'calendar' }),
  activity: call('activity', 'activities.write', ['Log activity', 'Rekodi shughuli'], { view: 'fieldlog' }),
  client: call('client', 'clients.write', ['Add client', 'Ongeza mteja'], { view: 'clients' }),
  party: call('party', 'parties.write', ['Add party', 'Ongeza mhusika'], { view: 'parties' }),
  referral: call('referral', 'referrals.write', ['New referral', 'Uelekezaji mpya'], { view: 'referrals' }),
  partner: call('referral', 'referrals.write', ['Add partner firm', 'Ongeza kampuni mshirika'], {
    view: 'referrals',
    form: 'partner',
  }),
  'diy-job': call('diy-job', 'diy.write', ['New client request', 'Ombi jipya la mteja'], { view: 'diy' }),
};

/**
 * Values are keys of PAGE_CALLS, not forms or flows.
 */
const TAB_PRIMARY: Partial<Record<string, string>> = {
  matters: 'new-matter',
  calendar: 'appointment',
  fieldlog: 'activity',
  clients: 'client',
  parties: 'party',
  referrals: 'referral',
  diy: 'diy-job',
};

/**
 * An empty flow means that no flow stands for the work: flowAllowed lets it through, and the
 * permission alone decides. None of these calls names a view, so no section is checked either.
 */
const MATTER_TAB_PRIMARY: Partial<Record<string, CallToAction>> = {
  overview: call('engagement', 'engagements.write', ['Add engagement', 'Ongeza mkataba wa ada'], {}),
  parties: call('party', 'parties.write', ['Link party', 'Unganisha mhusika'], { form: 'matter-party' }),
  litigation: call('', 'matters.write', ['Add litigation', 'Ongeza madai'], { form: 'litigation' }),
  compliance: call('', 'compliance.write', ['Add compliance', 'Ongeza uzingatiaji'], { form: 'compliance' }),
  filings: call('filing', 'filings.write', ['Record filing', 'Rekodi wasilisho'], {}),
  documents: call('document', 'documents.write', ['Add document', 'Ongeza waraka'], {}),
  hearings: call('hearing', 'hearings.write', ['Schedule proceeding', 'Panga kikao'], {}),
  activity: call('activity', 'activities.write', ['Log activity', 'Rekodi shughuli'], {}),
  time: call('time', 'time.write', ['Add time', 'Ongeza muda'], {}),
  finance: call('billing', 'billing.write', ['Add expense', 'Ongeza gharama'], { form: 'expense' }),
};

const TRUST = call('trust', 'trust.write', ['Trust intent', 'Amana'], {});

export function ctaAllowed(view: RoleView, cta: CallToAction | undefined): cta is CallToAction {
  if (!cta || !holds(view, cta.perm) || !flowAllowed(view, cta.flow)) return false;
  // A new case can be started from the case list or from its own screen, so either one is enough.
  if (cta.form === 'new-matter') return canViewNav(view, 'matters') || canViewNav(view, 'new');
  return !cta.view || canViewNav(view, cta.view);
}

/**
 * Keys come back in order of preference. An inactive custom role gets none, even though
 * roleActionSet would still add 'appointment'. Flows without a page call, such as 'hearing', are
 * dropped later by allowedOf. A role that is neither custom nor preset falls back to the
 * advocate's list.
 */
function homeCtaKeys(view: RoleView): readonly string[] {
  const { custom, preset, role, isFullAccess } = view;
  if (custom?.active === false) return [];
  if (custom) return custom.flows?.length ? custom.flows : roleActionSet(view);
  return ROLE_HOME_CTAS[preset ?? (isFullAccess && !role ? 'attorneys_admin' : 'attorneys_advocate')];
}

const allowedOf = (view: RoleView, ...ctas: (CallToAction | undefined)[]) =>
  ctas.filter((cta) => ctaAllowed(view, cta));

export function homeCtas(view: RoleView): CallToAction[] {
  // Filtering comes before the cut, so a refused call makes room for the next: of four keys with
  // the second refused, the first, third and fourth remain.
  return allowedOf(view, ...homeCtaKeys(view).map((key) => PAGE_CALLS[key])).slice(0, 3);
}

/** The one primary button of a section. */
export function primaryCta(view: RoleView, section: string): CallToAction | undefined {
  // The role's own choice is tried first. A clerk on 'matters' gets 'activity'; if the practice
  // has fieldlog switched off, that is refused, and the section's 'new-matter' is refused as well
  // because it is not among the clerk's flows, so no button is shown.
  const [ofRole] = allowedOf(view, PAGE_CALLS[ROLE_TAB_PRIMARY[view.role ?? '']?.[section] ?? '']);
  if (ofRole) return ofRole;
  const ofSection = TAB_PRIMARY[section];
  // A section with its own call does not fall back to the home calls when that call is refused.
  if (ofSection) return allowedOf(view, PAGE_CALLS[ofSection])[0];
  return ['create-report', 'reports', 'settings', 'new'].includes(section) ? undefined : homeCtas(view)[0];
}

export interface CaseFileState {
  hasEngagement: boolean;
  hasLitigation: boolean;
  hasCompliance: boolean;
}

/** The one primary button of a case file's tab. */
export function matterPrimaryCta(view: RoleView, tab: string, file: CaseFileState): CallToAction | undefined {
  if (tab === 'overview' && file.hasEngagement) return undefined;
  // On the finance tab the expense comes first, and the trust intent is the fallback for a role
  // that may not write billing.
  const [cta] = allowedOf(view, MATTER_TAB_PRIMARY[tab], tab === 'finance' ? TRUST : undefined);
  // Relabels a copy, since the call in the table is shared by every case file.
  if (cta && tab === 'litigation' && file.hasLitigation) return { ...cta, label: ['Edit litigation', 'Hariri madai'] };
  if (cta && tab === 'compliance' && file.hasCompliance)
    return { ...cta, label: ['Edit compliance', 'Hariri uzingatiaji'] };
  return cta;
}
