/*
 * Lists the guarantors of one application and lets staff add, edit, release or decline them, or
 * record their consent. The card loads its own rows by application id and hands them to
 * SecurityCard, which calls describe for each one. Status changes all go through sendStatus,
 * either directly from the menu or by way of the decline dialog. Adding and editing share one form
 * and report through announceStored, so files that failed to upload are named even though the
 * guarantor was saved.
 */
import type { GuarantorStatus } from '#contract/microfinance/applications/application-requests.ts';
import type { Guarantor } from '#contract/microfinance/applications/application.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { relationships } from '#features/microfinance/client-terms.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { withEditReason } from '../ask-reason.tsx';
import { DocumentStrip } from '../files/stored-file.tsx';
import { lendingData, serverReason } from '../lending-data.ts';
import { consentMethods, openConsent } from './guarantor-consent.tsx';
import { SecurityCard } from './security-card.tsx';
import { announceStored, openGuarantorForm } from './security-forms.tsx';
import { addGuarantor, fileForGuarantor } from './security-requests.ts';

/** An edit starts from these, so that a box emptied in the form clears what is stored. */
const CLEARED = { employer: null, monthlyIncome: null, collateralDescription: null, collateralValue: null };

/**
 * A function and not a constant, so that lang runs when the message is shown and not once when the
 * module loads.
 */
const saved = () => lang('Guarantor saved!', 'Mdhamini amehifadhiwa!');
const statusUpdated = () => lang('Guarantor status updated', 'Hali ya mdhamini imebadilishwa');

async function editGuarantor(guarantor: Guarantor) {
  const { guarantorId } = guarantor;
  const failures = await openGuarantorForm(
    { body: guarantor },
    withEditReason(lang('this guarantor', 'mdhamini huyu'), async ({ body, files }, editReason) => {
      // The order of the spreads matters. The form leaves out an emptied optional field, so the
      // null from CLEARED remains, while a filled one replaces it: with the employer emptied and
      // an income of 500000, the body holds employer null and monthlyIncome 500000. With body
      // first, the nulls would wipe every value typed in these four fields.
      const input = { bare: true, params: { guarantorId }, body: { ...CLEARED, ...body, editReason } } as const;
      const updated = await lendingData.call('PUT /mf/guarantors/:guarantorId', input);
      // The files wait for the update to succeed. Their failures are wrapped in a successful
      // result, so the dialog treats the edit as saved and the lost files are announced
      // afterwards.
      return updated.ok ? succeed(await fileForGuarantor(guarantorId, files)) : updated;
    }),
    guarantor,
  );
  announceStored(failures, saved());
}

/**
 * Only decline passes a reason; for the other moves declineReason is undefined.
 */
function sendStatus({ guarantorId }: Guarantor, status: GuarantorStatus, declineReason?: string) {
  return lendingData.call('PATCH /mf/guarantors/:guarantorId/status', {
    bare: true,
    params: { guarantorId },
    body: { status, declineReason },
  });
}

/**
 * Submitting this form is what changes the status, so closing it without submitting leaves the
 * guarantor as it was.
 */
function decline(guarantor: Guarantor) {
  return openFormDialog({
    title: lang('Reason for declining (optional)', 'Weka sababu ya kukataa (hiari)'),
    size: 'small',
    submitLabel: lang('Continue', 'Endelea'),
    initial: { reason: '' },
    // The reason is optional: a box left empty or holding only spaces becomes undefined and not an
    // empty string.
    submit: ({ reason }) => sendStatus(guarantor, 'declined', reason.trim() || undefined),
    success: statusUpdated(),
    failure: serverReason(),
    body: ({ fields }) => <TextField label={WORDS.reason()} field={fields.reason} />,
  });
}

function describe(guarantor: Guarantor) {
  const { guarantorId, status, consentMethod, consentAt } = guarantor;
  // Decides which moves the menu offers. A pending or confirmed guarantor can be released or
  // declined, and one in another status can only be put back to pending. Recording consent and
  // editing do not depend on it. A move that does not apply leaves false in the actions list.
  const isStanding = status === 'pending' || status === 'confirmed';
  const moveTo = (next: GuarantorStatus) =>
    runRequest({ request: () => sendStatus(guarantor, next), success: statusUpdated(), failure: serverReason() });
  return {
    id: guarantorId,
    title: `${guarantor.firstName} ${guarantor.lastName}`,
    detail: dotted(
      relationships.label(guarantor.relationship),
      formatPhone(guarantor.phoneNumber),
      guarantor.occupation,
      consentMethod &&
        `${lang('Consent', 'Ridhaa')}: ${consentMethods.label(consentMethod)}, ${formatCalendarDate(consentAt)}`,
      guarantor.declineReason,
    ),
    files: <DocumentStrip entityType="guarantor" entityId={guarantorId} />,
    actions: [
      { label: lang('Record consent', 'Rekodi ridhaa'), run: () => void openConsent(guarantor) },
      { label: WORDS.edit(), run: () => void editGuarantor(guarantor) },
      !isStanding && { label: lang('Back to pending', 'Rudisha kusubiri'), run: () => moveTo('pending') },
      isStanding && { label: lang('Release', 'Mwondolee udhamini'), run: () => moveTo('released') },
      isStanding && { label: lang('Declined', 'Amekataa'), danger: true, run: () => void decline(guarantor) },
    ],
  };
}

export function GuarantorsCard({ applicationId }: { applicationId: string }) {
  // A cancelled form gives undefined, for which announceStored stays silent.
  const add = async () =>
    announceStored(await openGuarantorForm({}, (entry) => addGuarantor(applicationId, entry)), saved());
  return (
    <SecurityCard
      title={lang('Guarantors', 'Wadhamini')}
      source={lendingData.useList('GET /mf/guarantors', 'guarantors?', { bare: true, query: { applicationId } })}
      empty={lang('No guarantors recorded.', 'Hakuna wadhamini waliorekodiwa.')}
      add={{ label: lang('Add guarantor', 'Ongeza mdhamini'), run: add }}
      describe={describe}
    />
  );
}
