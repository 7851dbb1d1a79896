/*
 * Builds the drawer that lists what was done in an event. The loader fetches the entries, rowOf
 * turns each one into a row of icon, name, meta and note, and whatChanged writes the note's first
 * lines from the entry's detail. The function that names guest groups is made once from the event
 * and handed down through these steps, because a stored group is only a key. The vocabularies hold
 * each wording in English and Swahili.
 */
import { formatPhone } from '#contract/phone-number.ts';
import type { ActivityDetail, ActivityEntry } from '#contract/solvane/event.ts';
import { capitalise } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { AdDrawer } from '#widgets/activity-drawer/activity-drawer.tsx';
import type { ActivityRow } from '#widgets/activity-drawer/activity-entry.tsx';
import { callOutcomes } from '../calls/call-rules.ts';
import { eventData, withWorkspace } from '../event-data.ts';
import { expenseCategories } from '../expenses/categories.ts';
import { EVENT_WORDS, eventTypes, groupNamer, guestStatuses, methodLabel } from '../words.ts';

/**
 * Keyed by the action string stored with the entry. The ending after the dot also matters, since
 * iconOf picks the icon from it.
 */
const actions = vocabulary({
  'event.create': ['Event created', 'Tukio limeundwa'],
  'event.update': ['Event edited', 'Tukio limehaririwa'],
  'event.delete': ['Event moved to Trash', 'Tukio limehamishiwa kwenye Takataka'],
  'event.restore': ['Event restored', 'Tukio limerejeshwa'],
  'settings.update': ['Settings changed', 'Mipangilio imebadilishwa'],
  'plan.update': ['Preparations changed', 'Maandalizi yamebadilishwa'],
  'meeting.create': ['Meeting scheduled', 'Kikao kimepangwa'],
  'group.create': ['Group added', 'Kundi limeongezwa'],
  'guest.create': ['Guest added', 'Mwalikwa ameongezwa'],
  'guest.update': ['Guest edited', 'Mwalikwa amehaririwa'],
  'guest.delete': ['Guest deleted', 'Mwalikwa amefutwa'],
  'guest.import': ['Guests imported', 'Waalikwa wameingizwa'],
  'guest.move': ['Guests moved', 'Waalikwa wamehamishwa'],
  'guest.apply_minimum': ['Minimum set as pledge', 'Kima cha chini kimewekwa kuwa ahadi'],
  'payment.create': ['Payment recorded', 'Malipo yamerekodiwa'],
  'payment.update': ['Payment edited', 'Malipo yamehaririwa'],
  'payment.delete': ['Payment deleted', 'Malipo yamefutwa'],
  'expense.create': ['Expense added', 'Matumizi yameongezwa'],
  'expense.update': ['Expense edited', 'Matumizi yamehaririwa'],
  'expense.delete': ['Expense deleted', 'Matumizi yamefutwa'],
  'payment_option.create': ['Payment option added', 'Njia ya malipo imeongezwa'],
  'payment_option.update': ['Payment option edited', 'Njia ya malipo imehaririwa'],
  'payment_option.delete': ['Payment option deleted', 'Njia ya malipo imefutwa'],
  'call.create': ['Guest called', 'Mwalikwa amepigiwa'],
  'call.update': ['Call outcome noted', 'Matokeo ya simu yameandikwa'],
  'call.delete': ['Call taken back', 'Alama ya simu imeondolewa'],
  'committee.create': ['Committee added', 'Kamati imeongezwa'],
  'committee_member.create': ['Committee member added', 'Mjumbe ameongezwa'],
  'committee_member.delete': ['Committee member removed', 'Mjumbe ameondolewa'],
  'admin.create': ['Admin added', 'Msimamizi ameongezwa'],
  'admin.delete': ['Admin removed', 'Msimamizi ameondolewa'],
  'claim.create': ['Claim received', 'Dai limepokelewa'],
  'claim.review': ['Claim reviewed', 'Dai limekaguliwa'],
  'sms.send': ['SMS sent', 'SMS zimetumwa'],
  'sms.schedule': ['SMS scheduled', 'SMS imepangwa'],
  'sms.cancel': ['Scheduled SMS cancelled', 'SMS iliyopangwa imeghairiwa'],
});

/**
 * Keyed by the field names found in an entry's changes, so a newly recorded field needs its words
 * here, and an entry in VALUE_WORDS if its raw value does not read well.
 */
const fields = vocabulary({
  amountTzs: ['Amount', 'Kiasi'],
  title: ['Item', 'Maelezo'],
  category: ['Category', 'Aina'],
  paidAt: ['Date', 'Tarehe'],
  notes: ['Notes', 'Maelezo'],
  fullName: ['Name', 'Jina'],
  phone: ['Phone', 'Simu'],
  pledgeAmountTzs: ['Pledge', 'Ahadi'],
  guestGroup: ['Group', 'Kundi'],
  paymentStatus: ['Status', 'Hali'],
  markedPaidFull: ['Marked paid', 'Amemaliza'],
  ticketType: ['Ticket', 'Tiketi'],
  guest: ['Guest', 'Mwalikwa'],
  method: ['Method', 'Njia'],
  reference: ['Reference', 'Kumbukumbu'],
  recordedByName: ['Recorded by', 'Alirekodi'],
  collectorName: ['Held by', 'Ziko kwa'],
  outcome: ['Outcome', 'Matokeo'],
  email: ['Email', 'Barua pepe'],
  companionName: ['Companion', 'Mwenza'],
  companionPhone: ["Companion's phone", 'Simu ya mwenza'],
  accountName: ['Account name', 'Jina la akaunti'],
  accountNumber: ['Account number', 'Namba ya akaunti'],
  coupleNames: ['Couple or hosts', 'Maharusi au wenyeji'],
  eventType: ['Type', 'Aina'],
  eventDate: ['Date', 'Tarehe'],
  venue: ['Venue', 'Ukumbi'],
  familyPledgeAmountTzs: ['Family pledge', 'Ahadi ya familia'],
  familyPaidAmountTzs: ['Family paid', 'Familia imelipa'],
  committeeMinPledgeTzs: ['Committee minimum', 'Kima cha chini cha wanakamati'],
  cardSingleFromTzs: ['Single card from', 'Kadi ya Single kuanzia'],
  cardDoubleFromTzs: ['Double card from', 'Kadi ya Double kuanzia'],
});

/**
 * Words for the decision of a reviewed claim, used by the last case of whatChanged.
 */
const decisions = vocabulary({ approved: ['Approved', 'Limeidhinishwa'], rejected: ['Rejected', 'Limekataliwa'] });

/** How a stored value reads, by its field. */
const VALUE_WORDS = new Map<string, (value: string) => string>([
  ['method', methodLabel],
  ['category', expenseCategories.label],
  ['paymentStatus', guestStatuses.label],
  ['ticketType', capitalise],
  ['outcome', callOutcomes.label],
  ['eventType', eventTypes.label],
  ['paidAt', formatCalendarDate],
  ['eventDate', formatCalendarDate],
  ['phone', formatPhone],
  ['companionPhone', formatPhone],
]);

/**
 * Turns a stored group key into the name people see.
 */
type GroupName = (key: string) => string;

/**
 * Makes one stored value readable. The checks run from general to specific: blank, money, yes or
 * no, other non-text values, group, and then the words for the field. Text without an entry in
 * VALUE_WORDS is shown as it was stored.
 */
function activityValue(field: string, value: unknown, groupName: GroupName): string {
  // Only these three count as blank, so an amount of 0 still reads as money and false still reads
  // as "no".
  if (value === undefined || value === null || value === '') return '—';
  // Amount fields are known by their ending alone, such as pledgeAmountTzs or cardSingleFromTzs. A
  // new amount field must end in Tzs to be formatted as money.
  if (field.endsWith('Tzs')) return formatMoney(Number(value));
  if (typeof value === 'boolean') return value ? WORDS.yes() : WORDS.no();
  // Past this line the value is text, which the group lookup and the VALUE_WORDS functions
  // require. A plain number such as 3 comes out as "3".
  if (typeof value !== 'string') return JSON.stringify(value);
  // Group names depend on the event, so they cannot sit in the fixed VALUE_WORDS map.
  if (field === 'guestGroup') return groupName(value);
  return VALUE_WORDS.get(field)?.(value) ?? value;
}

/**
 * Gives the note lines for the first kind of detail that is present: field changes, then a move,
 * then a decision. An entry with none of them gives an empty list.
 */
function whatChanged({ changes, moved, guestGroup = '', decision }: ActivityDetail, groupName: GroupName): string[] {
  if (changes) {
    // One line per field, old value first. A pledge set for the first time reads as the field's
    // label, then "— →" and the new amount.
    return Object.entries(changes).map(
      ([field, { from, to }]) =>
        `${fields.label(field)}: ${activityValue(field, from, groupName)} → ${activityValue(field, to, groupName)}`,
    );
  }
  // Compared with undefined so that a move of 0 guests still gets its line.
  if (moved !== undefined) return [`${moved} ${lang('moved to', 'wamehamishiwa')} ${groupName(guestGroup)}`];
  return decision ? [`${lang('Decision', 'Uamuzi')}: ${decisions.label(decision)}`] : [];
}

/**
 * Looks at the ending only, so guest.create gives "+", while event.restore and sms.send fall
 * through to the pencil.
 */
function iconOf(action: string): string {
  if (action.endsWith('.delete')) return '✕';
  return action.endsWith('.create') ? '+' : '✎';
}

/**
 * Puts one entry into the drawer's shape. An entry without detail gets an empty object, so the
 * lookups below find undefined instead of failing.
 */
function rowOf({ action, userId, createdAt, detail = {} }: ActivityEntry, groupName: GroupName): ActivityRow {
  const { reason, recordedByName } = detail;
  // A claim's amount is used only when amountTzs is absent. An amount of 0 counts as present.
  const amount = detail.amountTzs ?? detail.claimedAmountTzs;
  // Meta names the person who acted before the one who recorded the payment, so for an edited or
  // deleted payment the note names the recorder as well.
  const correctsPayment = action === 'payment.update' || action === 'payment.delete';
  // Parts that do not apply are left here as undefined, false or '' and are filtered out before
  // the lines are joined.
  const notes = [
    ...whatChanged(detail, groupName),
    reason && `${WORDS.reason()}: ${reason}`,
    correctsPayment && recordedByName && `${EVENT_WORDS.recordedBy()}: ${recordedByName}`,
  ];
  // The subject is the first non-empty of title, full name, label and claimant name. The person in
  // meta falls back in the same way, from actor to recorder to user id to "system".
  return {
    icon: iconOf(action),
    name: dotted(
      actions.label(action),
      detail.title || detail.fullName || detail.label || detail.claimantName,
      amount !== undefined && formatMoney(amount),
    ),
    meta: dotted(detail.actorName || recordedByName || userId || 'system', formatDateTime(createdAt)),
    note: notes.filter(Boolean).join('\n'),
  };
}

export const openActivityDrawer = withWorkspace(({ event, params }) => {
  const groupName = groupNamer(event);
  const look = {
    title: EVENT_WORDS.activity(),
    sectionTitle: event.title,
    emptyText: lang('No activity yet', 'Hakuna shughuli bado'),
  };
  // The title and the empty text are ready before the request starts; only the rows wait for the
  // loader.
  return AdDrawer.openWithLoader(look, async () => {
    // Asks for at most 200 entries, and nothing here loads further ones.
    const trail = await eventData.rows('GET /solvane/events/:eventId/activity', 'entries?', {
      params,
      query: { limit: 200 },
    });
    // The rows are built inside mapResult, so the loader still returns a request result and not a
    // bare list.
    return mapResult(trail, (entries) => ({ rows: entries.map((entry) => rowOf(entry, groupName)) }));
  });
});
