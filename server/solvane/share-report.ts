/*
 * Makes the contribution report that an event's organisers can paste into a chat, in Swahili or
 * English. Each style has a built-in wording, and an event may store its own, which is laid over
 * the built-in one at every read, so listing, rewording and the route all agree on the current
 * text. The route opens the event, picks the wording, works out the figures from the event's
 * standing, fills the placeholders and returns the text both whole and cut into parts.
 */
import { today, formatDayFirst } from '#contract/calendar-day.ts';
import { eventTotals, owedBy } from '#contract/solvane/event-totals.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import {
  byRankAndName,
  FAMILY_GROUP,
  groupOf,
  type Guest,
  guestAudienceTest,
  paidOf,
  pledgeOf,
} from '#contract/solvane/guest.ts';
import { methodName } from '#contract/solvane/payment.ts';
import type { Wording } from '#contract/solvane/sms-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { fillPlaceholders, shillingsText } from './messages.ts';
import { defineEventValue, openEvent, paymentOptions } from './records.ts';
import { standingOf } from './standing.ts';

/** What a chat message holds comfortably. */
const PART_LENGTH = 3500;

/**
 * The ids are also the keys under which an event's own wordings are stored, so renaming one cuts
 * off what was saved for it. The names in braces must match the keys that the route fills in, and
 * they are the same in both languages.
 */
const TEMPLATES = [
  {
    id: 'muhtasari',
    labelSw: 'Muhtasari',
    labelEn: 'Summary',
    bodySw:
      '*{title}*\n{couple}\n{date}\n{venue}\n\nAhadi: {ahadi}\nZilizokusanywa: {zilizokusanywa}\nBado: {bado}\n\n{akaunti}\n\n_Hadi {stamp}_',
    bodyEn:
      '*{title}*\n{couple}\n{date}\n{venue}\n\nPledged: {ahadi}\nCollected: {zilizokusanywa}\nOutstanding: {bado}\n\n{akaunti}\n\n_As of {stamp}_',
  },
  {
    id: 'orodha',
    labelSw: 'Orodha',
    labelEn: 'List',
    bodySw:
      '*Michango: {title}*\n\n{orodha}\n\nAhadi: {ahadi}\nZilizokusanywa: {zilizokusanywa}\n\n{akaunti}\n\n_Hadi {stamp}_',
    bodyEn:
      '*Contributions: {title}*\n\n{orodha}\n\nPledged: {ahadi}\nCollected: {zilizokusanywa}\n\n{akaunti}\n\n_As of {stamp}_',
  },
  {
    id: 'kumbusho',
    labelSw: 'Kumbusho',
    labelEn: 'Reminder',
    bodySw:
      'Ndugu wapendwa, *{title}* ni tarehe {date}. Tumekusanya {zilizokusanywa}; bado {bado}. Tunaomba tukamilishe ahadi zetu.\n\n{akaunti}',
    bodyEn:
      'Dear friends, *{title}* is on {date}. We have collected {zilizokusanywa}, with {bado} to go. Please complete your pledges.\n\n{akaunti}',
  },
  {
    id: 'shukrani',
    labelSw: 'Shukrani',
    labelEn: 'Thanks',
    bodySw:
      'Asanteni sana! Kwa upendo wenu tumekusanya {zilizokusanywa} kwa ajili ya *{title}*. Mungu awabariki.\n\n{couple}',
    bodyEn:
      'Thank you all! With your kindness we have collected {zilizokusanywa} for *{title}*. God bless you.\n\n{couple}',
  },
];

/**
 * Undefined is a real value here: merging it over a stored wording is how a style goes back to its
 * built-in text.
 */
type OwnWording = Required<Wording> | undefined;

/** By style. */
const ownWordings = defineEventValue<Record<string, OwnWording>>('report-wordings', {});

export function reportTemplatesOf(context: TenantContext, event: FamilyEvent) {
  const own = ownWordings.read(context, event);
  // The event's wording is spread last, so its fields win over the built-in ones. A style without
  // one spreads undefined, which adds nothing.
  return TEMPLATES.map((template) => ({ ...template, ...own[template.id], isCustom: Boolean(own[template.id]) }));
}

/** Without a wording, the style gets its built-in one back. */
export function rewordReport(context: TenantContext, event: FamilyEvent, style: string, wording: OwnWording) {
  // Checked before the merge, so that no key is stored that matches no style.
  if (!TEMPLATES.some(({ id }) => id === style)) refuseAsMissing('report style');
  ownWordings.merge(context, event, { [style]: wording });
  return reportTemplatesOf(context, event);
}

const figure = (amount: number) => amount.toLocaleString('en-US');

/**
 * With 50,000 pledged and 20,000 paid, the default gives " - 20,000 / 50,000" and 'paid' gives " -
 * 20,000". A guest without a pledge gets the paid figure alone, which avoids "/ 0". An unknown
 * format falls through to the default.
 */
function lineFigures(guest: Guest, lineFormat: string | undefined): string {
  if (lineFormat === 'names') return '';
  if (lineFormat === 'balance') return ` - ${figure(owedBy(guest))}`;
  if (lineFormat === 'paid' || pledgeOf(guest) === 0) return ` - ${figure(paidOf(guest))}`;
  return ` - ${figure(paidOf(guest))} / ${figure(pledgeOf(guest))}`;
}

/**
 * The place counts from zero. The tick follows the payment status, not the figures, so it shows in
 * the 'names' format too.
 */
function listLine(guest: Guest, place: number, lineFormat: string | undefined): string {
  return `${place + 1}. ${guest.fullName}${lineFigures(guest, lineFormat)}${guest.paymentStatus === 'paid' ? ' ✅' : ''}`;
}

/** Splits between lines. */
function partsOf(text: string): string[] {
  // The sum leaves out the newline that joins the two, hence >= and not >. A part of 3,000
  // characters takes a line of 499 and ends at exactly 3,500; a line of 500 starts a new part. A
  // single line above the limit is kept whole in a part of its own.
  const parts: string[] = [];
  for (const line of text.split('\n')) {
    const last = parts.at(-1);
    if (last === undefined || last.length + line.length >= PART_LENGTH) parts.push(line);
    else parts[parts.length - 1] = `${last}\n${line}`;
  }
  return parts;
}

export const shareReportRoute = serve('GET /solvane/events/:eventId/reports/whatsapp-text', (context) => {
  const event = openEvent(context);
  const { style = 'muhtasari', guestGroup = 'all', filter = 'all', lineFormat } = context.query;
  // Anything but 'en' falls back to Swahili.
  const locale = context.query.locale === 'en' ? 'en' : 'sw';
  const template = reportTemplatesOf(context, event).find(({ id }) => id === style) ?? refuseAsMissing('report style');

  const { guests, pot } = standingOf(context, event);
  // The group narrows both the list and the totals, but the filter narrows the list alone. A list
  // of those who still owe therefore stands above the figures of their whole group.
  const inGroup = guests.filter((guest) => guestGroup === 'all' || groupOf(guest) === guestGroup);
  const listed = inGroup.filter(guestAudienceTest(filter)).toSorted(byRankAndName(locale));
  // The pot is handed over only for the whole event or the family group; the totals of another
  // group are made without it.
  const totals = eventTotals(inGroup, ['all', FAMILY_GROUP].includes(guestGroup) ? pot : undefined);
  const accounts = paymentOptions
    .of(context, event)
    .map((option) => `${methodName(option.method, locale)}: ${option.accountNumber} (${option.accountName})`);

  // Missing details are filled with an empty string and leave extra newlines behind. Without a
  // venue the summary has three in a row before the pledged line, and the replacement at the end
  // brings them down to two.
  const text = fillPlaceholders(locale === 'en' ? template.bodyEn : template.bodySw, {
    title: event.title,
    couple: event.coupleNames ?? '',
    date: formatDayFirst(event.eventDate),
    venue: event.venue ?? '',
    ahadi: shillingsText(totals.pledged),
    zilizokusanywa: shillingsText(totals.collected),
    bado: shillingsText(totals.outstanding),
    orodha: listed.map((guest, place) => listLine(guest, place, lineFormat)).join('\n'),
    akaunti: accounts.join('\n'),
    stamp: formatDayFirst(today()),
  })
    .replaceAll(/\n\s*\n/g, '\n\n')
    .trim();
  return { text, parts: partsOf(text) };
});
