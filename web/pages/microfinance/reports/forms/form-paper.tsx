/*
 * Builds the printable page of one form from a descriptor and the facts gathered about a client.
 * `formPaper` renders `FormPage` inside the branded paper, and `FormPage` lays out the letterhead,
 * the identity strip, the descriptor's own body, then the declaration, signatures, stamp and QR
 * code. The descriptor decides the wording and who signs, while the facts supply the names,
 * numbers and pictures. Nothing is fetched for the facts here, so they must be complete before the
 * call.
 */
import { today, formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { buildDocumentQrUrl } from '#documents/layouts/document-qr.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { brandedPaper, Letterhead, type Paper, SignatureBox } from '#features/microfinance/papers/paper.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { say } from '../catalogue/builders.ts';
import { officerOf } from '../report-records.ts';
import { type FormDescriptor, type FormFacts, grid, para, section } from './form-parts.tsx';
import formStyles from './form-paper.css?inline';

const QR_SIZE = 160;

/**
 * The keys are the names a descriptor may put in its `signatures`. `signatureOf` and `captionOf`
 * test these English keys, not the translated labels, so rewording a key changes which picture and
 * caption a box gets.
 */
const signers = vocabulary({
  Client: ['Client', 'Mteja'],
  Officer: ['Officer', 'Afisa'],
  Manager: ['Manager', 'Meneja'],
  Guarantor: ['Guarantor', 'Mdhamini'],
  Witness: ['Witness', 'Shahidi'],
  Employer: ['Employer', 'Mwajiri'],
  'Client signature': ['Client signature', 'Sahihi ya Mteja'],
  'Officer signature': ['Officer signature', 'Sahihi ya Afisa'],
  'Manager signature': ['Manager signature', 'Sahihi ya Meneja'],
});

/** The first of these members who has stored a signature. */
function staffSignatureUrl(userIds: (string | null | undefined)[]): string | undefined {
  // Without loaded tenant settings the list is empty, and the signature boxes simply stay without
  // a picture.
  const profiles = tenantSettings.data?.mfStaffProfiles ?? [];
  // The order of the ids decides who wins. An id without a profile, or a profile without a usable
  // picture, yields an empty entry that `find(Boolean)` passes over.
  return userIds
    .map((userId) => profiles.find((profile) => profile.userId === userId))
    .map((profile) => safeImageUrl(profile?.signatureUrl || profile?.mfSignatureUrl))
    .find(Boolean);
}

/**
 * Only staff signatures are filled in from storage. Client, guarantor, witness and employer get
 * undefined and sign by hand.
 */
function signatureOf(signer: string, { data, client, loan }: FormFacts): string | undefined {
  // The prefix test covers both 'Officer' and 'Officer signature'. With a loan the officer of that
  // loan signs, otherwise the one assigned to the client.
  if (signer.startsWith('Officer')) return staffSignatureUrl([loan ? officerOf(loan) : client.loanOfficerUserId]);
  if (!signer.startsWith('Manager')) return undefined;
  const managers = data.users.filter(({ role }) => role?.toLowerCase() === 'branch_manager');
  return staffSignatureUrl(managers.map(({ userId }) => userId));
}

/**
 * The match is exact, unlike the prefix test in `signatureOf`: 'Officer signature' gets the
 * caption and plain 'Officer' does not.
 */
function captionOf(signer: string): string | undefined {
  return ['Officer signature', 'Manager signature'].includes(signer)
    ? lang('Full name / Date', 'Jina kamili / Tarehe')
    : undefined;
}

function StampBox({ sealUrl }: { sealUrl: string }) {
  return (
    <div class="mf-form-stamp" data-empty={!sealUrl || undefined}>
      {sealUrl && <img src={sealUrl} alt="seal" />}
      {lang('Institution stamp', 'Muhuri')}
    </div>
  );
}

function Verification({ reference, facts: { branding, client, loan } }: { reference: string; facts: FormFacts }) {
  // The loan id identifies the document when there is a loan, else the client id. Cutting the ISO
  // time to 19 characters drops the milliseconds along with the Z, which is then put back:
  // 2024-05-01T09:30:00.000Z becomes 2024-05-01T09:30:00Z. The last entry is empty without a
  // website and is filtered out before joining.
  const payload = [
    'VEXLA MICROFINANCE',
    `Document: ${reference}`,
    `Audit: ${loan?.loanId ?? client.clientId}`,
    `Generated: ${now().toISOString().slice(0, 19)}Z`,
    branding.website && `Verify: ${branding.website}/verify`,
  ];
  const source = buildDocumentQrUrl(payload.filter(Boolean).join('\n'), QR_SIZE);
  return (
    <div class="mf-form-footer">
      <img src={source} alt="Verification QR" width={56} height={56} />
      <div>{reference.toUpperCase()}</div>
    </div>
  );
}

function FormPage({ form, facts }: { form: FormDescriptor; facts: FormFacts }) {
  const { branding, client, loan, photo } = facts;
  // A descriptor that names no signers gets these two boxes.
  const { signatures = ['Client', 'Officer'] } = form;
  return (
    <>
      <Letterhead branding={branding} />
      <h2 class="mf-rpt-title">{say(form.title)}</h2>
      <div class="mf-form-id-strip">
        {grid([
          ['Client', 'Mteja', clientDisplayName(client)],
          ['Reference', 'Marejeo', [client.clientNumber, loan?.loanNumber].filter(Boolean).join(' · ')],
          ['Date issued', 'Tarehe ya Kutoa', formatDayFirst(today())],
        ])}
        {photo && (
          <div class="mf-form-photo">
            <img src={photo} alt="" />
          </div>
        )}
      </div>
      {form.body(facts)}
      <div class="mf-form-close">
        {form.declaration && section('Declaration', 'Tamko', para(...form.declaration))}
        <div class="mf-form-sigs">
          {signatures.map((signer) => (
            <SignatureBox
              label={signers.label(signer)}
              picture={signatureOf(signer, facts)}
              caption={captionOf(signer)}
            />
          ))}
          <StampBox sealUrl={branding.sealUrl} />
        </div>
        <Verification reference={`${form.id}/${loan?.loanNumber ?? client.clientNumber}`} facts={facts} />
      </div>
    </>
  );
}

export function formPaper(form: FormDescriptor, facts: FormFacts): Paper {
  const paper = brandedPaper(say(form.title), facts.branding, <FormPage form={form} facts={facts} />);
  // The form rules come after those of the paper, so they win where both have equal specificity.
  return { ...paper, styles: paper.styles + formStyles };
}
