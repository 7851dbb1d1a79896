/*
 * Holds the clearing screens' wording: each vocabulary maps a stored key to its English and
 * Swahili labels, and the statuses add a tone as a third item. The keys are the values to match,
 * so a label may be reworded freely, but a renamed key no longer fits records that hold the old
 * one.
 */
import { word } from '#ui/common-words.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/** What a client has paid beyond the charges so far. */
export const paidAhead = word('Paid ahead', 'Malipo ya ziada');

/**
 * The tone follows the job's progress: 'info' when new, 'warning' while something is still
 * awaited, 'success' from the release onwards, and 'danger' for a cancelled job.
 */
export const jobStatuses = vocabulary({
  new_job: ['New job', 'Kazi mpya', 'info'],
  awaiting_documents: ['Awaiting documents', 'Inasubiri nyaraka', 'warning'],
  documents_submitted: ['Documents submitted', 'Nyaraka zimewasilishwa', 'warning'],
  awaiting_assessment: ['Awaiting assessment', 'Inasubiri makadirio', 'warning'],
  customs_processing: ['Customs processing', 'Iko forodhani', 'warning'],
  duty_payment_pending: ['Duty payment pending', 'Inasubiri ushuru', 'warning'],
  release_pending: ['Release pending', 'Inasubiri kuachiwa', 'warning'],
  released: ['Released', 'Imeachiwa', 'success'],
  delivery_arranged: ['Delivery arranged', 'Usafirishaji umepangwa', 'success'],
  completed: ['Completed', 'Imekamilika', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'danger'],
});

/**
 * `released` is a key among the job statuses too, so a lookup must use the vocabulary that fits
 * the record.
 */
export const cargoStatuses = vocabulary({
  expected: ['Expected', 'Inatarajiwa', 'info'],
  in_warehouse: ['In warehouse', 'Iko ghalani', 'info'],
  held: ['Held', 'Imezuiwa', 'danger'],
  released: ['Released', 'Imeachiwa', 'success'],
  delivered: ['Delivered', 'Imefikishwa', 'success'],
});

export const gateStatuses = vocabulary({
  not_received: ['Not received', 'Haijapokelewa', 'neutral'],
  gate_in: ['Gate in', 'Imeingia', 'info'],
  gate_out: ['Gate out', 'Imetoka', 'success'],
});

/**
 * Kinds of milestone carry no tone; how far one has come is told by `milestoneStatuses`.
 */
export const milestoneTypes = vocabulary({
  documents_received: ['Documents received', 'Nyaraka zimepokelewa'],
  declaration_lodged: ['Declaration lodged', 'Tamko limewasilishwa'],
  assessment: ['Assessment', 'Makadirio ya ushuru'],
  duty_paid: ['Duty paid', 'Ushuru umelipwa'],
  inspection: ['Inspection', 'Ukaguzi'],
  customs_release: ['Customs release', 'Kuachiwa na forodha'],
  delivery: ['Delivery', 'Kufikishwa'],
});

export const milestoneStatuses = vocabulary({
  pending: ['Pending', 'Inasubiri', 'warning'],
  in_progress: ['In progress', 'Inaendelea', 'warning'],
  blocked: ['Blocked', 'Imekwama', 'danger'],
  completed: ['Completed', 'Imekamilika', 'success'],
});

/**
 * An approved charge is 'info', because 'success' is kept for one that is paid.
 */
export const chargeStatuses = vocabulary({
  approved: ['Approved', 'Imeidhinishwa', 'info'],
  draft: ['Draft', 'Rasimu', 'warning'],
  paid: ['Paid', 'Imelipwa', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'danger'],
});

export const entryTypes = vocabulary({
  payment: ['Payment', 'Malipo'],
  charge: ['Charge', 'Gharama'],
  disbursement: ['Disbursement', 'Malipo kwa niaba'],
  adjustment: ['Adjustment', 'Marekebisho'],
});
