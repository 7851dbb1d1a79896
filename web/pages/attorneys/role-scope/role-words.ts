/*
 * Holds the bilingual wording for roles, permissions, flows, screens and scope units, and turns
 * the plain ids of SCOPE_UNITS into the two lists that the scope editor shows. The tables are
 * keyed by the same ids that the role tables use, so an id that is renamed there has to be renamed
 * here too. Text for a unit comes from two places: its label from SCREENS and its description from
 * UNIT_WORK. The two unit lists are built once, when the module loads, and keep both languages
 * side by side.
 */
import { firmRoles, type FirmPermission } from '#contract/attorneys/practice-roles.ts';
import type { ScopeUnit } from '#contract/company/scope-units.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { SCOPE_UNITS } from '../roles/role-tables.ts';

/**
 * A function and not a constant, so that lang runs on each call instead of once at load. A role
 * without a Swahili label shows its ordinary label in both languages.
 */
export const presetOptions = () =>
  Object.entries(firmRoles.roles).map(([value, { label, swahiliLabel = label }]) => ({
    value,
    label: lang(label, swahiliLabel),
  }));

export const permissionNames = vocabulary<FirmPermission>({
  'matters.write': ['Open and update cases', 'Kufungua na kuhariri mashauri'],
  'clients.write': ['Manage clients', 'Kusimamia wateja'],
  'parties.write': ['Manage parties', 'Kusimamia wahusika'],
  'conflict.write': ['Run conflict checks', 'Kukagua mgongano'],
  'appointments.write': ['Book appointments', 'Kuweka miadi'],
  'hearings.write': ['Schedule proceedings', 'Kupanga vikao'],
  'activities.write': ['Log activity', 'Kurekodi shughuli'],
  'activities.read': ['See everyone’s field log', 'Kuona kumbukumbu zote za kazi za nje'],
  'filings.write': ['Record filings', 'Kurekodi mawasilisho'],
  'documents.write': ['Add documents', 'Kuongeza nyaraka'],
  'time.write': ['Record time', 'Kurekodi muda'],
  'billing.write': ['Billing & invoices', 'Bili na ankara'],
  'trust.write': ['Trust intents', 'Amana'],
  'engagements.write': ['Engagements / retainers', 'Makubaliano ya ada'],
  'referrals.write': ['Referrals & fee share', 'Uelekezaji na mgao'],
  'diy.write': ['Legal shop / Blog / Website', 'Duka / Blogu / Tovuti'],
  'compliance.write': ['Compliance profiles', 'Wasifu wa uzingatiaji'],
  'reports.read': ['Run reports', 'Kutumia ripoti'],
  'settings.write': ['Change firm settings', 'Kubadilisha mipangilio'],
});

/**
 * Splits the permissions named above into headed groups, each permission in exactly one of them.
 * The type does not demand completeness: a permission added to permissionNames but to no group
 * here would compile and yet be missing from the groups.
 */
export const PERMISSION_GROUPS: [english: string, swahili: string, permissions: FirmPermission[]][] = [
  ['Litigation / Cases', 'Mashauri', ['matters.write']],
  ['People', 'Watu', ['clients.write', 'parties.write', 'conflict.write']],
  ['Diary', 'Kalenda', ['appointments.write', 'hearings.write']],
  ['File work', 'Kazi ya faili', ['activities.write', 'activities.read', 'filings.write', 'documents.write']],
  ['Money', 'Pesa', ['time.write', 'billing.write', 'trust.write', 'engagements.write']],
  ['Growth', 'Ukuaji', ['referrals.write', 'diy.write']],
  ['Administration', 'Utawala', ['compliance.write', 'reports.read', 'settings.write']],
];

/**
 * Has the same keys as FLOW_TAB in the role tables. Because the vocabulary is typed by plain
 * string, the compiler will not notice a flow that is added in one place only.
 */
export const flowNames = vocabulary<string>({
  'new-matter': ['Open a case', 'Fungua shauri'],
  appointment: ['Book appointment', 'Weka miadi'],
  hearing: ['Schedule proceeding', 'Panga kikao'],
  client: ['Add client', 'Ongeza mteja'],
  party: ['Add party', 'Ongeza mhusika'],
  conflict: ['Conflict check', 'Ukaguzi wa mgongano'],
  filing: ['Record filing', 'Rekodi wasilisho'],
  document: ['Add document', 'Ongeza waraka'],
  activity: ['Log activity', 'Rekodi shughuli'],
  time: ['Add time', 'Ongeza muda'],
  billing: ['Invoice / expense', 'Ankara / gharama'],
  trust: ['Trust intent', 'Amana'],
  engagement: ['Engagement', 'Mkataba wa ada'],
  referral: ['Referral', 'Uelekezaji'],
  'diy-job': ['Document request', 'Ombi la nyaraka'],
  website: ['Website Studio', 'Studio ya tovuti'],
});

/** The screens that a custom role may be given. A unit of the practice's scope is named after its screen. */
export const SCREENS: Record<string, [english: string, swahili: string]> = {
  matters: ['Litigation / Cases', 'Mashauri'],
  new: ['New case', 'Shauri jipya'],
  calendar: ['Bookings', 'Miadi'],
  fieldlog: ['Activity log', 'Kumbukumbu za shughuli'],
  clients: ['Clients', 'Wateja'],
  parties: ['Parties', 'Wahusika'],
  conflict: ['Conflict checks', 'Ukaguzi wa mgongano'],
  litigation: ['Litigation', 'Madai'],
  compliance: ['Compliance', 'Uzingatiaji'],
  filings: ['Filings', 'Mawasilisho'],
  documents: ['Documents', 'Nyaraka'],
  hearings: ['Proceedings', 'Vikao'],
  activity: ['Case activity', 'Shughuli za shauri'],
  time: ['Time', 'Muda'],
  finance: ['Finance', 'Fedha'],
  portal: ['Client portal', 'Portal ya mteja'],
  referrals: ['Referrals', 'Uelekezaji'],
  diy: ['Legal shop', 'Duka la sheria'],
  website: ['Website', 'Tovuti'],
  blog: ['Blog', 'Blogu'],
  reports: ['Reports', 'Ripoti'],
  'create-report': ['Create Report', 'Unda Ripoti'],
  settings: ['Settings', 'Mipangilio'],
};

/**
 * One line on what each scope unit covers. Each id in SCOPE_UNITS has an entry at present; a new
 * unit without one would simply get an undefined description.
 */
const UNIT_WORK: Record<string, [english: string, swahili: string]> = {
  conflict: ['Screening names before a file is opened', 'Kukagua majina kabla ya kufungua faili'],
  litigation: ['The court, case number and claim', 'Mahakama, namba ya shauri na madai'],
  compliance: ['Licences, returns and their renewals', 'Leseni, ritani na uhuishaji wake'],
  filings: ['Pleadings, service and deadlines', 'Hati, uwasilishaji na tarehe za mwisho'],
  hearings: ['Mentions, hearings and rulings', 'Kutajwa, kusikilizwa na maamuzi'],
  calendar: ['The firm’s diary', 'Kalenda ya kampuni'],
  parties: ['Opponents, witnesses and institutions', 'Wapinzani, mashahidi na taasisi'],
  documents: ['The papers of each case', 'Nyaraka za kila shauri'],
  fieldlog: ['Calls, visits and errands', 'Simu, ziara na kutumwa'],
  time: ['Time entries', 'Muda uliorekodiwa'],
  finance: ['Invoices, retainers and trust money', 'Ankara, ada na amana'],
  portal: ['What clients follow online', 'Ambacho wateja hufuatilia mtandaoni'],
  referrals: ['Partner firms and shared fees', 'Kampuni washirika na mgao wa ada'],
  diy: ['Documents for sale, the website and the blog', 'Nyaraka za kuuza, tovuti na blogu'],
};

/**
 * An id that SCREENS does not know is shown as itself in both languages, so a new unit appears
 * under its raw id until it is given a label.
 */
const scopeUnit = (id: string): ScopeUnit => ({ id, label: SCREENS[id] ?? [id, id], description: UNIT_WORK[id] });
/**
 * The order of SCOPE_UNITS carries meaning: what stands before 'calendar' is a practice phase, the
 * rest is supporting work. The id must stay in that list, because an index of -1 would make the
 * slices below put everything but the last unit among the phases.
 */
const firstSupporting = SCOPE_UNITS.indexOf('calendar');

/**
 * With 'calendar' at index 5 this gives conflict, litigation, compliance, filings and hearings.
 */
export const PRACTICE_PHASES = SCOPE_UNITS.slice(0, firstSupporting).map(scopeUnit);
/**
 * The nine units from calendar to diy. A unit appended to SCOPE_UNITS lands here, and one inserted
 * before 'calendar' becomes a phase.
 */
export const SUPPORTING_OPERATIONS = SCOPE_UNITS.slice(firstSupporting).map(scopeUnit);
