/*
 * Holds what the filing screens share: the request client, the loaded lists, the status
 * vocabulary, the known kinds of filing and the functions that open dialogs. The server's filings
 * and its overdue list are fetched separately and merged into filings, from which the lists, the
 * calendar-style deadlines, the detail drawer and the search read. Importing the detail and form
 * modules on demand matters here, since both of them import this module statically.
 */
import { type Filing, filingIdOf, withOverdue } from '#contract/filing-pro/filing.ts';
import { joined } from '#core/requests/joined.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { FILING_WORDS } from '../words.ts';

/**
 * The other filing modules send their changes through this same client instead of making their
 * own, and the lists below are created from it too.
 */
export const filingData = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  changes: {
    '/filing-pro/documents': ['/filing-pro/documents'],
    '/filing-pro/documents/preview-text': [],
    '/filing-pro/uploaded-docs': ['/filing-pro/uploaded-docs'],
    '/filing-pro/recipients': [],
    '/filing-pro/signatures': [],
  },
});

const listed = filingData.list('GET /filing-pro/filings', 'filings');
/**
 * Kept as a separate resource because filings and overdueFilings depend on it in different ways.
 */
const overdue = filingData.list('GET /filing-pro/overdue', 'filings?');

/** Without the list of the overdue ones, the rest still shows. */
export const filings = joined([listed], () => withOverdue(listed.data ?? [], overdue.data ?? []), [overdue]);
export const isOverdue = (filing: Filing) => filing.status === 'overdue';
/**
 * Filters the merged list, so a filing counts by the status withOverdue left it with. The overdue
 * list stands among the main sources here, whereas filings passes it apart as its third argument.
 */
export const overdueFilings = joined([filings, overdue], () => (filings.data ?? []).filter(isOverdue));
export const summary = filingData.resource('GET /filing-pro/summary');
export const filingTasks = filingData.list('GET /filing-pro/tasks', 'tasks');

export const filingStatuses = vocabulary({
  draft: ['Draft', 'Rasimu', 'neutral'],
  pending: ['Pending', 'Inasubiri', 'warning'],
  overdue: ['Overdue', 'Imechelewa', 'danger'],
  submitted: ['Submitted', 'Imewasilishwa', 'info'],
  accepted: ['Accepted', 'Imekubaliwa', 'success'],
});

/**
 * The authority and isAnnual values prefill the new filing form, and the tone colours the date
 * block of a deadline. The form also uses the authorities to tell a prefilled one from one the
 * user typed.
 */
export const FILING_KINDS: { name: string; authority: string; tone: Tone; isAnnual?: boolean }[] = [
  { name: 'VAT', authority: 'TRA', tone: 'info' },
  { name: 'PAYE', authority: 'TRA', tone: 'success' },
  { name: 'SDL', authority: 'TRA', tone: 'success' },
  { name: 'NSSF', authority: 'NSSF', tone: 'highlight' },
  { name: 'WCF', authority: 'WCF', tone: 'highlight' },
  { name: 'Withholding Tax', authority: 'TRA', tone: 'warning' },
  { name: 'Income Tax', authority: 'TRA', tone: 'warning', isAnnual: true },
  { name: 'Annual Return', authority: 'BRELA', tone: 'neutral', isAnnual: true },
];

/**
 * An empty string falls through like a missing value, so filingType wins, then type, then the
 * general word for a filing.
 */
export const filingName = (filing: Filing) => filing.filingType || filing.type || FILING_WORDS.filing();
/**
 * Ignores case, so 'vat' finds VAT. A name outside the list gives undefined, which callers must
 * handle, as filingTone does by falling back to 'info'.
 */
export const kindNamed = (name: string) => FILING_KINDS.find((kind) => kind.name.toLowerCase() === name.toLowerCase());
export const filingTone = (filing: Filing) => kindNamed(filingName(filing))?.tone ?? 'info';

/**
 * Passes just the id, because the drawer finds the row itself in the shared list.
 */
export const showFiling = async (filing: Filing) =>
  void (await forDialog(import('./filing-detail.tsx')))?.openFilingDetail(filingIdOf(filing));
/**
 * Without a date, undefined reaches openFilingForm, whose default turns it into an empty due date.
 */
export const addFiling = async (dueDate?: string) =>
  void (await forDialog(import('./filing-form.tsx')))?.openFilingForm(dueDate);
