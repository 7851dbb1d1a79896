import type { PresetRole } from '#contract/attorneys/practice-roles.ts';

const words = (text: string) => text.trim().split(/\s+/);

/** Each kind of work that a member starts, with the screen that it lives on. */
export const FLOW_TAB: Record<string, string> = {
  'new-matter': 'new',
  appointment: 'calendar',
  hearing: 'hearings',
  client: 'clients',
  party: 'parties',
  conflict: 'conflict',
  filing: 'filings',
  document: 'documents',
  activity: 'activity',
  time: 'time',
  billing: 'finance',
  trust: 'finance',
  engagement: 'finance',
  referral: 'referrals',
  'diy-job': 'diy',
  website: 'website',
};

const EVERYDAY = 'dashboard today tasks matters calendar fieldlog overview activity timeline';
const INTAKE = 'new clients parties conflict';
const FILE = 'litigation filings documents hearings';
const ADVOCATE = `${EVERYDAY} ${INTAKE} ${FILE} compliance time finance portal referrals reports create-report`;

export const ALL_TABS = words(`${ADVOCATE} diy website blog settings`);

export const TABS_BY_ROLE: Record<PresetRole, string[]> = {
  attorneys_admin: ALL_TABS,
  attorneys_partner: words(`${ADVOCATE} diy website blog`),
  attorneys_advocate: words(ADVOCATE),
  attorneys_paralegal: words(`${EVERYDAY} ${INTAKE} ${FILE} compliance time reports`),
  attorneys_clerk: words(`${EVERYDAY} ${FILE} parties`),
  attorneys_reception: words(`${EVERYDAY} ${INTAKE} hearings portal`),
  attorneys_accountant: words(`${EVERYDAY} clients time finance referrals reports`),
};

const FILE_FLOWS = 'new-matter appointment hearing client party conflict filing document activity time';

export const FLOWS_BY_ROLE: Record<PresetRole, string[]> = {
  attorneys_admin: Object.keys(FLOW_TAB),
  attorneys_partner: Object.keys(FLOW_TAB),
  attorneys_advocate: words(`${FILE_FLOWS} billing engagement referral`),
  attorneys_paralegal: words(FILE_FLOWS),
  attorneys_clerk: words('hearing filing document activity'),
  attorneys_reception: words('new-matter appointment client party conflict activity'),
  attorneys_accountant: words('time billing trust engagement activity'),
};

/** A role without a row runs the reports that go with its flows. */
export const REPORTS_BY_ROLE: Partial<Record<string, string[]>> = { attorneys_clerk: [], attorneys_reception: [] };

/** The phases and operations that a practice may leave out. A screen that is none of them is always there. */
export const SCOPE_UNITS = words(`conflict litigation compliance filings hearings
  calendar parties documents fieldlog time finance portal referrals diy`);

/** Units that came after practices had begun to save their scope, and the mark of a scope saved since. */
export const SCOPE_LATE = ['fieldlog', 'diy'];
export const LATE = 'late-units';

/** The screens that belong to a unit of another name. */
export const UNIT_OF_SCREEN: Partial<Record<string, string>> = { website: 'diy', blog: 'diy', activity: 'fieldlog' };

export const ROLE_KPI_PRESETS: Record<PresetRole, string[]> = {
  attorneys_admin: words('open-matters hearings-today unpaid-invoices pending-tasks'),
  attorneys_partner: words('open-matters hearings-today unpaid-invoices pending-tasks'),
  attorneys_advocate: words('hearings-today open-matters appointments-today pending-tasks'),
  attorneys_paralegal: words('open-matters hearings-today renewals pending-tasks'),
  attorneys_clerk: words('hearings-today appointments-today open-matters pending-tasks'),
  attorneys_reception: words('appointments-today intake-queue clients-count pending-tasks'),
  attorneys_accountant: words('unpaid-invoices open-matters pending-tasks'),
};

export const ROLE_HOME_CTAS: Record<PresetRole, string[]> = {
  attorneys_admin: words('new-matter appointment activity'),
  attorneys_partner: words('new-matter appointment activity'),
  attorneys_advocate: words('activity new-matter appointment'),
  attorneys_paralegal: words('activity new-matter appointment'),
  attorneys_clerk: words('activity appointment'),
  attorneys_reception: words('appointment client new-matter'),
  attorneys_accountant: words('activity appointment'),
};

export const ROLE_TAB_PRIMARY: Partial<Record<string, Partial<Record<string, string>>>> = {
  attorneys_clerk: { matters: 'activity' },
};
