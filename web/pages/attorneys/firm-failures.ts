/*
 * Turns the failures of the firm's requests into words a user can act on, in the language in use.
 * `firmFailure` gathers a general fallback and one text for each known error code, and forms hand
 * the result to their request as its failure options. The smaller functions hold sentences that
 * are exported so that other code can show the same wording. All of them are functions, so the
 * language is read at the call and not at load.
 */
import { lang } from '#core/language.ts';
import type { FailureOptions } from '#core/requests/request.ts';

/**
 * The `conflict_blocked` code below uses this same text, so a change here reaches both that
 * failure and whatever else shows it.
 */
export const conflictBlockedText = () =>
  lang(
    'Conflict blocked — resolve or change the screened name before opening the file.',
    'Kuna mgongano wa maslahi — utatue au badilisha jina lililokaguliwa kabla ya kufungua faili.',
  );

/**
 * The label is joined on as it stands, so it must already be in the language shown. The space at
 * the end of both phrases separates the two: 'Client' gives "Please select Client".
 */
export const pleaseSelect = (label: string) => lang('Please select ', 'Tafadhali chagua ') + label;

/**
 * Also serves the `title_required` code, so a check made before sending can read the same as the
 * server's refusal.
 */
export const titleNeeded = () => lang('Title is required.', 'Kichwa kinahitajika.');

/**
 * The general answer when no better text is known. `firm-data.ts` passes the function itself,
 * uncalled, as the failure of a read that takes longer than 15 seconds, so its language is settled
 * when it is needed.
 */
export const tryAgainText = () =>
  lang(
    'Something went wrong. Try again, or refresh the page.',
    'Hitilafu imetokea. Jaribu tena, au pakia upya ukurasa.',
  );

/** The `failure` of every form and request of the firm. */
export function firmFailure(fallback?: string): FailureOptions {
  // Everything here is built anew on each call, and the texts are then fixed: options kept across
  // a change of language would still show the old one, so call this where the form or request is
  // made. `??` replaces a missing fallback alone, so an empty string passed by a caller is kept.
  // The keys under `codes` are matched as written, so renaming one cuts its text off from its
  // error. A code without an entry has no text of its own here, and a new entry reaches each
  // caller of this function at once.
  return {
    fallback: fallback ?? tryAgainText(),
    order: ['message', 'error', 'detail'],
    codes: {
      no_billable_lines: lang(
        'No billable time or expenses to invoice on this case yet.',
        'Bado hakuna muda wala gharama za kutoza kwenye shauri hili.',
      ),
      gateway_not_configured: lang(
        'Set up and verify a payment gateway in Payments first.',
        'Weka na uthibitishe kwanza njia ya kupokea malipo kwenye Malipo.',
      ),
      invoice_not_sent: lang(
        'Send this invoice before asking for its payment.',
        'Tuma ankara hii kabla ya kuomba malipo yake.',
      ),
      overpayment: lang(
        'The amount is more than what is left to pay on this invoice.',
        'Kiasi kinazidi deni lililobaki kwenye ankara hii.',
      ),
      trust_held: lang(
        'This case holds its client’s money in trust. Refund it before you change the client.',
        'Shauri hili lina amana ya mteja wake. Irejeshe kabla ya kubadilisha mteja.',
      ),
      invoice_of_former_client: lang(
        'This invoice was billed to the case’s former client.',
        'Ankara hii alitozwa mteja wa awali wa shauri hili.',
      ),
      matter_not_found: lang('Case not found.', 'Shauri halikupatikana.'),
      service_type_not_found: lang('Service not found.', 'Huduma haikupatikana.'),
      invalid_task_id: lang('Choose a task from the list.', 'Chagua kazi kutoka kwenye orodha.'),
      client_not_found: lang('Client not found.', 'Mteja hajapatikana.'),
      party_not_found: lang('Party not found.', 'Mhusika hakupatikana.'),
      proceeding_type_unknown: lang(
        'Choose a proceeding type from the list, or add a new one.',
        'Chagua aina ya kikao kutoka kwenye orodha, au ongeza mpya.',
      ),
      proceeding_not_upcoming: lang(
        'This proceeding is not upcoming, so there is nothing to remind the client about.',
        'Kikao hiki si kijacho, hivyo hakuna cha kumkumbusha mteja.',
      ),
      deadline_not_upcoming: lang('This date has passed or is already met.', 'Tarehe hii imepita au imeshatimizwa.'),
      case_has_no_client: lang('Link a client to this case first.', 'Unganisha mteja na shauri hili kwanza.'),
      client_has_no_contact: lang(
        'The client has no phone or email on file.',
        'Mteja hana simu wala barua pepe iliyorekodiwa.',
      ),
      appointment_cancelled: lang(
        'This appointment is cancelled, so the assignment notice is not sent.',
        'Miadi hii imeghairiwa, hivyo taarifa haitumwi.',
      ),
      notify_failed: lang(
        "The reminder could not be delivered. Check the client's phone and email, and Settings → Integrations.",
        'Kikumbusho hakikufika. Kagua simu na barua pepe ya mteja, na Mipangilio → Miunganisho.',
      ),
      label_required: lang('Enter a name.', 'Weka jina.'),
      conflict_blocked: conflictBlockedText(),
      conflict_query_required: lang(
        'Enter a name (and optionally phone or TIN) to run the check.',
        'Weka jina (na simu au TIN ukipenda) ili kukagua.',
      ),
      title_required: titleNeeded(),
      name_required: lang('Name is required.', 'Jina linahitajika.'),
      display_name_required: lang('Customer name is required.', 'Jina la mteja linahitajika.'),
      portal_not_enabled: lang(
        'Client portal is not enabled for this customer.',
        'Portal ya mteja haijawashwa kwa mteja huyu.',
      ),
      portal_contact_required: lang(
        'Add an email or phone to send the portal invite.',
        'Weka barua pepe au simu ili kutuma mwaliko.',
      ),
    },
  };
}
