/*
 * Turns the raw text and delivery statuses around receipt tasks into values a screen can show. One
 * half reads tasks: it finds document numbers and amounts, filters by age and rewrites machine
 * notes. The other half reads channel reports: `stateOf` reduces each status to a row state, on
 * which both `rowState` and `settledOutcome` build. The functions keep no state, so a caller
 * following a message must hold on to the previous report itself.
 */
import { calendarDay, daysBetween } from '#contract/calendar-day.ts';
import type { Channel } from '#contract/documents/sending.ts';
import type { ChannelReport, TrackedMessage } from '#contract/notifications/tracking-requests.ts';
import { lang } from '#core/language.ts';
import { fileCount, isDone, type LocalTask } from '../tasks/local-task.ts';

/**
 * The title comes first in the joined text, so its number wins over one in the description. A
 * prefix needs at least one dashed part: "Receipt for inv-2024-15" gives "INV-2024-15", a bare
 * "INV" gives an empty text.
 */
export function documentNumberOf({ title, description }: Pick<LocalTask, 'title' | 'description'>): string {
  return /\b(?:INV|BILL|EXP|PO|RCT)(?:-[A-Z\d]+)+\b/iu.exec(`${title}\n${description}`)?.[0].toUpperCase() ?? '';
}

/**
 * The figure must end in a digit, so "TZS 1,250, paid" yields "TZS 1,250" without the trailing
 * comma.
 */
export function amountOf({ description }: Pick<LocalTask, 'description'>): string {
  const figure = /TZS\s*([\d,]*\d(?:\.\d+)?)/u.exec(description)?.[1];
  return figure ? `TZS ${figure}` : '—';
}

/**
 * Any choice besides 'overdue' and 'today' means the last seven days, ages 0 to 6: a task from 1
 * March still matches on 7 March, but not on 8 March. A missing day or a future one matches
 * nothing.
 */
export function createdMatches(task: LocalTask, choice: string, today: string): boolean {
  const day = calendarDay(task.createdAt);
  if (!day) return false;
  const age = daysBetween(day, today);
  if (choice === 'overdue') return age > 0 && fileCount(task) === 0 && !isDone(task);
  return choice === 'today' ? age === 0 : age >= 0 && age <= 6;
}

const notIssued = () => lang('Automatic TRA receipt was not issued', 'Risiti ya TRA haikutolewa yenyewe');
const issueIt = () =>
  lang('Issue the receipt in TRA and attach the PDF here.', 'Toa risiti kwenye TRA, kisha ambatisha PDF hapa.');

const KNOWN_CAUSES = {
  tra_vfd_private_key_not_configured: () =>
    lang(
      'the TRA VFD profile is missing its private key. Add the key under TRA VFD settings, then issue the receipt and attach the PDF here.',
      'wasifu wa TRA VFD hauna ufunguo wake wa siri. Weka ufunguo kwenye mipangilio ya TRA VFD, kisha toa risiti na uambatishe PDF hapa.',
    ),
  tra_vfd_no_profile_configured: () =>
    `${lang('this company has no TRA VFD profile yet.', 'kampuni hii bado haina wasifu wa TRA VFD.')} ${issueIt()}`,
  'profiles.find is not a function': () =>
    `${lang('the invoice or TRA profile could not be loaded.', 'ankara au wasifu wa TRA haukupatikana.')} ${issueIt()}`,
};

/** Older tasks carry the server's machine notes. */
export function humanizeTaskNote(note: string): string {
  if (!/EFD|tra_vfd_/iu.test(note)) return note;
  let text = note;
  for (const [cause, explain] of Object.entries(KNOWN_CAUSES)) {
    if (!text.includes(cause)) continue;
    // The lazy match stops at the first closing sentence, and the `s` flag lets it span line
    // breaks, so text after it survives.
    text = text.replace(/Auto EFD failed:.*?Manual receipt creation required\./su, `${notIssued()}: ${explain()}`);
  }
  // Order matters: the known causes are already explained, the first pattern here catches other
  // failures by their code, and the last one blanks leftover codes. Run earlier, that last step
  // would remove the codes the first pattern looks for.
  return text
    .replaceAll(/Auto EFD failed:.*(?:tra_vfd_\w+|invoice_fetch_failed).*/giu, `${notIssued()}. ${issueIt()}`)
    .replaceAll(
      'Backfilled — auto EFD submission required.',
      lang(
        'This paid invoice still needs a TRA receipt. Issue it in TRA and attach the PDF here.',
        'Ankara hii iliyolipwa bado inahitaji risiti ya TRA. Itoe kwenye TRA, kisha ambatisha PDF hapa.',
      ),
    )
    .replaceAll(
      /EFD prepared but submission failed \((\d+)\)\. Manual submission required\./gu,
      lang(
        'The receipt was prepared but TRA did not accept it (HTTP $1). Issue it manually and attach the PDF here.',
        'Risiti iliandaliwa lakini TRA haikuikubali (HTTP $1). Itoe mwenyewe, kisha ambatisha PDF hapa.',
      ),
    )
    .replaceAll(/tra_vfd_[a-z\d_]+/gu, lang('a TRA setup problem', 'tatizo la mipangilio ya TRA'));
}

export type SendOutcome = 'ok' | 'failed' | 'nothing' | 'slow';
export type RowState = 'waiting' | 'sending' | 'ok' | 'failed' | 'skipped' | 'none';

/**
 * Any status not recognised counts as still sending, so an unfamiliar one keeps the outcome open.
 */
function stateOf({ status }: TrackedMessage): RowState {
  if (status === 'sent' || status === 'delivered' || status === 'read') return 'ok';
  if (status.startsWith('skip')) return 'skipped';
  return status === 'failed' ? 'failed' : 'sending';
}

/**
 * A channel's own message always decides. Without one, the row waits until a final outcome is
 * known.
 */
export function rowState(report: ChannelReport, channel: Channel, outcome?: SendOutcome): RowState {
  const message = report[channel];
  if (message) return stateOf(message);
  if (!outcome || outcome === 'slow') return 'waiting';
  return channel === 'whatsapp' ? 'none' : 'skipped';
}

/**
 * Sorted, so two reports with the same statuses compare equal whatever order their keys came in.
 */
const signatureOf = (report: ChannelReport) =>
  Object.entries(report)
    .map(([channel, { status }]) => `${channel}:${status}`)
    .sort()
    .join('|');

/** WhatsApp is never tried without a phone, so a report without it must hold for two looks in a row. */
export function settledOutcome(report: ChannelReport, previous: ChannelReport): SendOutcome | undefined {
  const states = Object.values(report).map(stateOf);
  // Undefined means "look again": both SMS and email must be reported and nothing may still be
  // sending.
  if (!report.sms || !report.email || states.includes('sending')) return undefined;
  // With SMS skipped, email sent and no WhatsApp entry, the first look stays undecided; an
  // identical second report gives 'ok'.
  const hasNoPhone = stateOf(report.sms) === 'skipped' && signatureOf(report) === signatureOf(previous);
  if (!report.whatsapp && !hasNoPhone) return undefined;
  // One failure outweighs any success, so a delivered SMS with a failed email is 'failed'.
  if (states.includes('failed')) return 'failed';
  return states.includes('ok') ? 'ok' : 'nothing';
}
