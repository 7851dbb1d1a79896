/*
 * Turns an audit record into one English and one Swahili sentence for the activity feed. The
 * action picks a verb from DEEDS, the kind of record picks a noun through thingOf, and the summary
 * names the record itself. Each pair of words holds English at 0 and Swahili at 1, so both
 * sentences are built by the same steps. An action that DEEDS does not list still gets a sentence,
 * but its own words then stay untranslated.
 */
import { capitalise, type Words } from '#contract/wording.ts';
import type { AuditRecord } from '#server/platform/audit.ts';
import { spaced, thingOf } from './audited-things.ts';

/** What the person did. The thing it was done to follows, so no Swahili verb has to agree with a noun. */
const DEEDS: Partial<Record<string, Words>> = {
  created: ['Added', 'Ameongeza'],
  updated: ['Changed', 'Amebadilisha'],
  deleted: ['Deleted', 'Amefuta'],
  restored: ['Restored', 'Amerejesha'],
  reinstated: ['Reinstated', 'Amerudisha'],
  purged: ['Permanently deleted', 'Amefuta kabisa'],
  approved: ['Approved', 'Ameidhinisha'],
  sent: ['Sent', 'Ametuma'],
  cancelled: ['Cancelled', 'Ameghairi'],
  voided: ['Voided', 'Amebatilisha'],
  processed: ['Processed', 'Amechakata'],
  received: ['Received goods on', 'Amepokea bidhaa za'],
  invoiced: ['Recorded an invoice for', 'Amerekodi ankara ya'],
  paid: ['Recorded a payment on', 'Amerekodi malipo ya'],
  'partly paid': ['Recorded a part payment on', 'Amerekodi sehemu ya malipo ya'],
  repaid: ['Recorded a repayment on', 'Amerekodi marejesho ya'],
  'payment reversed': ['Reversed a payment on', 'Amebatilisha malipo ya'],
  'payments deleted': ['Deleted the payments on', 'Amefuta malipo ya'],
  correction_approved: ['Approved a correction to', 'Ameidhinisha marekebisho ya'],
  correction_rejected: ['Rejected a correction to', 'Amekataa marekebisho ya'],
  password_reset: ['Reset the password of', 'Ameweka upya nenosiri la'],
  transferred: ['Handed over', 'Amekabidhi'],
  activated: ['Activated', 'Amewasha'],
  deactivated: ['Deactivated', 'Amezima'],
  opened: ['Opened', 'Amefungua'],
  closed: ['Closed', 'Amefunga'],
  completed: ['Completed', 'Amekamilisha'],
  done: ['Completed', 'Amekamilisha'],
  'in-progress': ['Started', 'Ameanza'],
  resolved: ['Resolved', 'Ametatua'],
  rejected: ['Rejected', 'Amekataa'],
  submitted: ['Submitted', 'Amewasilisha'],
  filed: ['Filed', 'Amewasilisha'],
  confirmed: ['Confirmed', 'Amethibitisha'],
  certified: ['Certified', 'Amethibitisha'],
  returned: ['Returned for correction', 'Amerudisha kwa marekebisho'],
  priced: ['Priced', 'Ameweka bei ya'],
  pending: ['Reopened', 'Amefungua tena'],
  processing: ['Started preparing', 'Ameanza kuandaa'],
  shipped: ['Shipped', 'Amesafirisha'],
  delivered: ['Delivered', 'Amefikisha'],
  reversed: ['Reversed', 'Amebatilisha'],
  charged: ['Added a charge to', 'Ameongeza gharama kwenye'],
  split: ['Split', 'Amegawanya'],
  'checked in': ['Checked in the guest of', 'Amempokea mgeni wa'],
  'deposit taken': ['Took a deposit on', 'Amepokea amana ya'],
  'marked as no-show': ['Recorded a no-show on', 'Amerekodi kutofika kwa mgeni wa'],
  'room assigned': ['Assigned a room to', 'Amepanga chumba cha'],
  appraised: ['Appraised', 'Ametathmini'],
  disbursed: ['Paid out', 'Ametoa fedha za'],
  payment: ['Recorded a payment on', 'Amerekodi malipo ya'],
  settlement: ['Settled', 'Amefunga'],
  written_off: ['Wrote off', 'Amefuta deni la'],
  rescheduled: ['Rescheduled', 'Amepanga upya'],
  revalued: ['Revalued', 'Amethamini upya'],
  penalty_charged: ['Charged a penalty on', 'Ametoza faini kwenye'],
  penalty_waived: ['Waived a penalty on', 'Amesamehe faini ya'],
  payment_reversed: ['Reversed a payment on', 'Amebatilisha malipo ya'],
  kyc_approved: ['Approved the identity of', 'Ameidhinisha utambulisho wa'],
  kyc_updated: ['Changed the identity check of', 'Amebadilisha uhakiki wa utambulisho wa'],
  consented: ['Recorded the consent of', 'Amerekodi ridhaa ya'],
  joined_group: ['Added to a group:', 'Ameongeza kwenye kikundi:'],
  left_group: ['Took out of a group:', 'Ametoa kwenye kikundi:'],
  blacklisted: ['Blacklisted', 'Ameweka kwenye orodha nyeusi'],
  unblacklisted: ['Took off the blacklist:', 'Ametoa kwenye orodha nyeusi:'],
  portal_opened_as_client: ['Viewed the portal of', 'Ametazama portal ya'],
  'portal opened as': ['Viewed the portal of', 'Ametazama portal ya'],
  portal_password_set: ['Set the portal password of', 'Ameweka nenosiri la portal la'],
  'portal link created': ['Made a portal link for', 'Ametengeneza kiungo cha portal cha'],
  'portal login created': ['Opened a portal login for', 'Amefungua akaunti ya'],
  'portal viewed': ['Viewed the portal of', 'Ametazama portal ya'],
  adjustment_in: ['Added stock of', 'Ameongeza stoki ya'],
  adjustment_out: ['Took out stock of', 'Amepunguza stoki ya'],
  transfer_in: ['Moved in stock of', 'Amehamishia stoki ya'],
  transfer_out: ['Moved out stock of', 'Amehamisha stoki ya'],
};

/** "Approved purchase order PO-2026-00004". A deed without words of its own is named after the thing. */
export function describeActivity({ entityType, kind = entityType, action, summary }: AuditRecord) {
  // The kind is narrower than entityType where a record carries one, and falls back to it
  // otherwise. The ads check below looks at entityType, so a kind does not affect it.
  const thing = thingOf(kind);
  // The lookup is by the exact stored action. Codes with spaces and codes with underscores are
  // different keys, which is why both 'payment reversed' and payment_reversed are listed. A new
  // spelling of an old action needs its own entry, or it takes the fallback form.
  const deed = DEEDS[action];
  // The number is the index into each pair of words. The ads case ignores it, so both languages
  // get the same text there.
  const sentence = (language: 0 | 1) => {
    // The ads log writes what was done in words: "Campaign published".
    if (entityType === 'ads_manager') return [action, summary].filter(Boolean).join(': ');
    // Filtering drops a missing summary, so the sentence does not end in a stray space.
    const subject = [thing[language], summary].filter(Boolean).join(' ');
    // Action 'created' on a contact named Asha gives "Added contact Asha" and "Ameongeza anwani
    // Asha". Without a listed deed the thing comes first: an action `put_on_hold` on a filing
    // called VAT Return gives "Tax filing VAT Return: put on hold". In Swahili that is "Wasilisho
    // la kodi VAT Return: put on hold".
    return deed ? `${deed[language]} ${subject}` : `${capitalise(subject)}: ${spaced(action)}`;
  };
  return { description: sentence(0), descriptionSw: sentence(1) };
}
