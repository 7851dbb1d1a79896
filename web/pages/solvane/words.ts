/*
 * Holds the words of the event pages and the functions that choose among them for a guest, a
 * group, a payment method or a saved change. Two languages are in play: `lang` and `language`
 * serve the person at the screen, while `toGuests` follows `guestLanguage` for what is sent out.
 * Most entries are functions or vocabularies, so the text is picked when it is needed.
 * `statusLabel` and `savedWithNotice` do more than look up a word: they decide from the record
 * which statement is true.
 */
import type { FamilyEvent, Notice } from '#contract/solvane/event.ts';
import { type Guest, groupOf, guestGroups, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { methodName, PAYMENT_METHODS } from '#contract/solvane/payment.ts';
import { guestLanguage, lang, language } from '#core/language.ts';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/** As `lang`, in what goes out by SMS or WhatsApp. */
export const toGuests = (english: string, swahili: string) => (guestLanguage.value === 'en' ? english : swahili);

/**
 * Functions, so that a tab's name follows a change of language.
 */
export const TAB_NAMES = {
  guests: () => lang('Guests', 'Waalikwa'),
  calls: () => lang('Calls', 'Kupiga simu'),
  family: () => lang('Family', 'Familia'),
  payments: () => lang('Payments', 'Malipo'),
  preparations: () => lang('Preparations', 'Maandalizi'),
  expenses: () => lang('Expenses', 'Matumizi'),
  paymentOptions: () => lang('Payment options', 'Njia za malipo'),
  claims: () => lang('Claims', 'Madai'),
  invites: () => lang('Invites', 'Mialiko'),
  committees: () => lang('Committees', 'Kamati'),
  admins: () => lang('Admins', 'Wasimamizi'),
};

export const EVENT_WORDS = {
  saved: () => lang('Saved', 'Imehifadhiwa'),
  guest: () => lang('Guest', 'Mwalikwa'),
  allGuests: () => lang('All guests', 'Waalikwa wote'),
  group: () => lang('Group', 'Kundi'),
  allGroups: () => lang('All groups', 'Makundi yote'),
  pledged: () => lang('Pledged', 'Ahadi'),
  paid: () => lang('Paid', 'Alicholipa'),
  collected: () => lang('Collected', 'Imekusanywa'),
  outstanding: () => lang('Outstanding', 'Bado kulipwa'),
  recordPayment: () => lang('Record payment', 'Rekodi malipo'),
  recordedBy: () => lang('Recorded by', 'Alirekodi'),
  heldBy: () => lang('Held by', 'Ziko kwa'),
  newEvent: () => lang('New event', 'Tukio jipya'),
  venue: () => lang('Venue', 'Ukumbi'),
  place: () => lang('Place', 'Mahali'),
  time: () => lang('Time', 'Saa'),
  activity: () => lang('Activity', 'Shughuli'),
  sendReport: () => lang('Send report (WhatsApp)', 'Tuma ripoti (WhatsApp)'),
  enterAmount: () => lang('Enter amount', 'Andika kiasi'),
};

/**
 * The language is passed along, because `methodName` belongs to the shared contract and is told
 * which one to use.
 */
export const methodLabel = (method: string | undefined) => methodName(method, language.value);
/**
 * The options keep the order of the keys in `PAYMENT_METHODS`, so reordering that table reorders
 * the select.
 */
export const methodOptions = () => Object.keys(PAYMENT_METHODS).map((value) => ({ value, label: methodLabel(value) }));

/** A phone's card has room for the local form only. */
export const fitPhone = (shown: string) => (isPhoneLayout.value ? shown.replace(/^\+255 /, '0') : shown);

/**
 * The groups come from the event's settings, so the options can differ from one event to the next.
 */
export function groupOptions(event: FamilyEvent) {
  return guestGroups(event.settings, language.value).map(({ key, name }) => ({ value: key, label: name }));
}

/** Names a group by its key, or a guest's group. A key that names no group is shown as it is. */
export function groupNamer(event: FamilyEvent): (of: string | Guest) => string {
  // The map is built once per namer, so naming many guests does not read the settings again each
  // time. It also fixes the event and the language: take a new namer when either changes.
  const names = new Map(groupOptions(event).map(({ value, label }) => [value, label]));
  return (of) => {
    // A string is taken as a group key; a guest is first reduced to one by `groupOf`.
    const key = typeof of === 'string' ? of : groupOf(of);
    return names.get(key) ?? key;
  };
}

export const eventTypes = vocabulary<string>({
  harusi: ['Wedding', 'Harusi'],
  send_off: ['Send-off', 'Send-off'],
  kitchen_party: ['Kitchen party', 'Kitchen party'],
  mahari: ['Bride price', 'Mahari'],
  kipaimara: ['Confirmation', 'Kipaimara'],
  mahafali: ['Graduation', 'Mahafali'],
  kuzaliwa: ['Birthday', 'Siku ya kuzaliwa'],
  harambee: ['Fundraiser', 'Harambee'],
  msiba: ['Funeral', 'Msiba'],
});

/**
 * Statuses of a single guest. Mind the keys: `partial` means pledged here, and part paid is
 * `partPaid`.
 */
export const guestStatuses = vocabulary({
  paid: ['Paid', 'Amemaliza'],
  partPaid: ['Part paid', 'Amelipa sehemu'],
  gave: ['Gave', 'Ametoa'],
  partial: ['Pledged', 'Ameahidi'],
  unpaid: ['Not yet', 'Bado'],
});

/** The same, of several people. */
export const statusGroups = vocabulary({
  paid: ['Fully paid', 'Waliomaliza'],
  partPaid: ['Part paid', 'Waliolipa sehemu'],
  partial: ['Pledged', 'Walioahidi'],
  unpaid: ['Nothing paid', 'Hawajalipa'],
  no_pledge: ['No pledge', 'Hawajaahidi'],
});

/**
 * Choices of whom to reach or list. Here `partial` is the part paid, unlike in `guestStatuses` and
 * `statusGroups`, so a key from one table must not be looked up in another.
 */
export const audiences = vocabulary({
  all: ['All guests', 'Waalikwa wote'],
  outstanding: ['Still owing', 'Wenye deni'],
  pledged_unpaid: ['Pledged, nothing paid', 'Wameahidi, hawajalipa'],
  partial: ['Part paid', 'Waliolipa sehemu'],
  paid: ['Fully paid', 'Waliomaliza'],
  no_pledge: ['No pledge', 'Hawajaahidi'],
  gave_no_pledge: ['Gave without pledging', 'Wametoa bila ahadi'],
  familia: ['Family still owing', 'Familia wasiomaliza'],
  has_phone: ['With a phone', 'Wenye simu'],
  no_phone: ['Without a phone', 'Wasio na simu'],
  has_email: ['With an email', 'Wenye barua pepe'],
});

/**
 * Names the status of one guest, where the order of the tests matters. The two paid statuses are
 * taken from the record as they are. Then money without a pledge reads "Gave": pledge 0 and 5,000
 * paid, even if the status says `unpaid`. A pledge of 20,000 with status `unpaid` reads "Pledged".
 * A caller that has the pledge at hand can pass it in; otherwise `pledgeOf` works it out.
 */
export function statusLabel(guest: Guest, pledge = pledgeOf(guest)): string {
  const { paymentStatus: status } = guest;
  if (status === 'paid' || status === 'partPaid') return guestStatuses.label(status);
  if (pledge <= 0 && paidOf(guest) > 0) return guestStatuses.label('gave');
  return guestStatuses.label(status === 'partial' || pledge > 0 ? 'partial' : 'unpaid');
}

/**
 * Tells what became of the SMS after a save. A sent notice wins, then a simulated one, which is
 * spelled out as not sent. Without a notice, or with a reason not listed here, it returns an empty
 * string, so the user reads just "Saved".
 */
function noticeSuffix(notice: Notice | undefined): string {
  if (notice?.sent) return lang(' · SMS sent', ' · SMS imetumwa');
  if (notice?.simulated) return lang(' · SMS NOT SENT (no provider)', ' · SMS HAIKUTUMWA (mtoa huduma hajawekwa)');
  if (notice?.reason === 'no_reachable_phone') return lang(' · no phone, no SMS', ' · hana namba, hakuna SMS');
  return notice?.reason === 'send_failed' ? lang(' · SMS failed', ' · SMS imeshindikana') : '';
}

/** A save never suggests that a guest was told when they were not. */
export const savedWithNotice = ({ notice }: { notice?: Notice }) => EVENT_WORDS.saved() + noticeSuffix(notice);

/** The `failure` of a write that the server may refuse for a reason of this page's. */
export const refusals = () => ({
  codes: {
    guest_has_payments: lang(
      'This guest has payments. Delete those first.',
      'Mwalikwa huyu ana malipo. Yafute kwanza.',
    ),
    already_reviewed: lang('This claim was already reviewed.', 'Dai hili limeshakaguliwa.'),
    already_admin: lang('This person is already an admin of the event.', 'Mtu huyu tayari ni msimamizi wa tukio.'),
    member_lacks_events: lang(
      'Give this colleague the Events module in Settings → Team first.',
      'Mpe mwenzako huyu moduli ya Matukio kwenye Mipangilio → Timu kwanza.',
    ),
  },
});
