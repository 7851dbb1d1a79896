/*
 * Holds the words of the hotel pages in English and Swahili, so that lists, badges, filters and
 * forms name a thing alike. Single words are functions that ask for the language when they are
 * called. Coded values such as statuses and room types of work are vocabularies: each key is the
 * value found in a record, followed by its two labels and, for some, a tone. Pages take a select's
 * options, a column's label or a badge's look from the same vocabulary, so a new key has to be
 * added only here to be named everywhere.
 */
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The entries are functions because lang picks the text when it is called. A plain string would
 * keep the language that was set when the module loaded.
 */
export const HOTEL_WORDS = {
  guest: () => lang('Guest', 'Mgeni'),
  room: () => lang('Room', 'Chumba'),
  roomType: () => lang('Room type', 'Aina ya chumba'),
  ratePlan: () => lang('Rate plan', 'Mpango wa bei'),
  reservation: () => lang('Reservation', 'Nafasi'),
  code: () => lang('Code', 'Namba'),
  checkIn: () => lang('Check-in', 'Kuingia'),
  checkOut: () => lang('Check-out', 'Kuondoka'),
  source: () => lang('Source', 'Chanzo'),
  deposit: () => lang('Deposit', 'Amana'),
  charges: () => lang('Charges', 'Gharama'),
  paid: () => lang('Paid', 'Imelipwa'),
  severity: () => lang('Severity', 'Uzito'),
  occupancy: () => lang('Occupancy', 'Ujazo wa vyumba'),
  changeRoom: () => lang('Change room', 'Badilisha chumba'),
  assignedTo: () => lang('Assigned to', 'Amepewa'),
  failed: () => lang('Failed', 'Imeshindwa'),
  saveChanges: () => lang('Save changes', 'Hifadhi mabadiliko'),
  del: () => lang('Del', 'Futa'),
};

/** "Failed: " and the server's reason. */
export const failedWithReason = () => ({ opening: `${HOTEL_WORDS.failed()}: `, fallback: '' });

/** For a request that another server need not know, with what can be done there in its place. */
export const failedElsewhere = (instead: string) => ({
  fallback: HOTEL_WORDS.failed(),
  codes: { 404: instead, 405: instead },
});

/**
 * An empty room number shows a dash: '101' gives "Room 101" and '' gives "Room —".
 */
export const roomName = (roomNumber: string) => `${HOTEL_WORDS.room()} ${roomNumber || '—'}`;

export const stayStatuses = vocabulary({
  booked: ['Booked', 'Imewekwa', 'info'],
  'checked-in': ['Checked in', 'Ameingia', 'success'],
  'checked-out': ['Checked out', 'Ameondoka'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'danger'],
  'no-show': ['No-show', 'Hakufika', 'warning'],
});

export const depositStatuses = vocabulary({
  none: ['None', 'Hakuna'],
  pending: ['Pending', 'Inasubiri', 'warning'],
  paid: ['Paid', 'Imelipwa', 'success'],
});

export const sources = vocabulary({
  'walk-in': ['Walk-in', 'Amefika mwenyewe'],
  phone: ['Phone', 'Simu'],
  website: ['Website', 'Tovuti'],
  agent: ['Travel agent', 'Wakala wa safari'],
  corporate: ['Corporate', 'Kampuni'],
});

/**
 * The keys are the snake_case values, while PAID_BY uses camelCase names, so mobile_money has to
 * be paired with mobileMoney by hand.
 */
export const paymentMethods = vocabulary({
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  card: PAID_BY.card,
  bank_transfer: PAID_BY.bankTransfer,
});

export const idDocuments = vocabulary({
  nida: ['National ID (NIDA)', 'Kitambulisho cha Taifa (NIDA)'],
  passport: ['Passport', 'Pasipoti'],
  'driving-licence': ['Driving licence', 'Leseni ya udereva'],
  'voter-id': ['Voter ID', 'Kadi ya mpiga kura'],
});

/**
 * High and urgent share the danger tone, so only the label tells them apart.
 */
export const severities = vocabulary({
  low: ['Low', 'Mdogo'],
  medium: ['Medium', 'Wastani', 'warning'],
  high: ['High', 'Mkubwa', 'danger'],
  urgent: ['Urgent', 'Dharura', 'danger'],
});

export const roomStatuses = vocabulary({
  clean: ['Clean', 'Safi', 'success'],
  dirty: ['Dirty', 'Kichafu', 'warning'],
  inspected: ['Inspected', 'Kimekaguliwa', 'info'],
  ooo: ['Out of order', 'Hakitumiki', 'danger'],
});

export const folioStatuses = vocabulary({ open: ['Open', 'Wazi', 'success'], closed: ['Closed', 'Imefungwa'] });

export const lineTypes = vocabulary({
  pos: ['POS', 'POS'],
  minibar: ['Minibar', 'Baa ya chumbani'],
  service: ['Service', 'Huduma'],
  laundry: ['Laundry', 'Udobi'],
  room: ['Room', 'Chumba'],
});

/** Who pays a share of a line, where no name was typed. */
export const payers = vocabulary({ Guest: ['Guest', 'Mgeni'], Company: ['Company', 'Kampuni'] });

/**
 * The form for a new task starts with 'cleaning', so that key cannot be renamed here alone.
 */
export const taskTypes = vocabulary({
  cleaning: ['Cleaning', 'Usafi'],
  'deep-clean': ['Deep clean', 'Usafi wa kina'],
  turndown: ['Turndown', 'Maandalizi ya jioni'],
  'linen-change': ['Linen change', 'Kubadili mashuka'],
  inspection: ['Inspection', 'Ukaguzi'],
});

/**
 * The task list compares a task's status with these same keys to choose its row actions: pending
 * can be started, in-progress completed and done reopened.
 */
export const taskStatuses = vocabulary({
  pending: ['Pending', 'Inasubiri', 'warning'],
  'in-progress': ['In progress', 'Inaendelea', 'info'],
  done: ['Done', 'Imekamilika', 'success'],
});

/**
 * An open ticket is work still to do and has the warning tone, unlike an open folio, which has the
 * success tone.
 */
export const ticketStatuses = vocabulary({
  open: ['Open', 'Wazi', 'warning'],
  'in-progress': ['In progress', 'Inaendelea', 'info'],
  resolved: ['Resolved', 'Imetatuliwa', 'success'],
});
