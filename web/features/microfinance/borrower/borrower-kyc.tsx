/*
 * Builds the form in which borrowers give their own identity details, from stored client to
 * request body. `borrowerKyc` makes the starting values, `BorrowerKycFields` edits them in
 * whichever parts the screen asks for, and `borrowerKycInput` turns them into what is sent.
 * `BureauConsent` is separate: a screen that wants the consent ticked has to show it itself.
 */
import { Camera } from 'lucide-preact';
import { birthDateOfNida, isNida } from '#contract/microfinance/clients/identity.ts';
import type { Borrower } from '#contract/microfinance/portal/borrower-portal.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type FieldMode, FieldModes } from '#ui/form/use-control.ts';
import { Row } from '#ui/screen/layout.tsx';
import type { IdentityWords } from '../../identity/identity-fields.tsx';
import { PicturePreview } from '../../workspace-images/picture-preview.tsx';
import { ContactFields, NextOfKinFields, PersonFields, WorkFields } from '../kyc/kyc-fields.tsx';
import { kycInput, kycValues, type KycValues, workSectionsOf } from '../kyc/kyc-values.ts';
import { usePicture } from '../use-picture.ts';

/**
 * `newPhoto` holds only a picture taken in this form, and is empty otherwise; the stored one
 * reaches the fields as `photoUrl`.
 */
export type BorrowerKyc = KycValues & { newPhoto: string; crbConsentGiven: boolean };

/** What a borrower must tell, beyond a name and a phone. */
const REQUIRED: Record<string, FieldMode> = {
  nationalId: 'required',
  dateOfBirth: 'required',
  region: 'required',
  district: 'required',
  employmentStatus: 'required',
};

/**
 * Without a client, as for a new borrower, the form starts from the defaults of `kycValues`.
 */
export function borrowerKyc(client: Partial<Borrower> = {}): BorrowerKyc {
  const stored = kycValues(client);
  // A stored birth date wins; the one within the number is read only for a NIDA identity.
  const dateOfBirth = stored.dateOfBirth || (isNida(stored.nationalIdType) ? birthDateOfNida(stored.nationalId) : '');
  // Consent must be exactly `true`: a missing or null answer leaves the box unticked.
  return { ...stored, dateOfBirth, newPhoto: '', crbConsentGiven: client.crbConsentGiven === true };
}

/** The photo is sent only when a new one was taken. */
export function borrowerKycInput(values: BorrowerKyc) {
  // An empty `newPhoto` becomes undefined, so that it isn't given as an empty address.
  return { ...kycInput(values), photoUrl: values.newPhoto || undefined, crbConsentGiven: values.crbConsentGiven };
}

function PhotoField({ field, stored }: { field: Field<string>; stored: string | null | undefined }) {
  const title = lang('Passport photo', 'Picha ya pasipoti');
  // Shown until a new photo is taken, which then takes its place in the preview.
  const onFile = usePicture(stored);
  async function capture() {
    const { capturePhoto } = await import('#widgets/photo-capture/photo-capture.tsx');
    // The camera code is loaded only on the press. When no photo comes back, an earlier one stays.
    field.value = (await capturePhoto({ title })) ?? field.value;
  }
  return (
    <FieldSet legend={title}>
      <Row gap="medium">
        <PicturePreview
          address={field.value || onFile}
          alt={title}
          shape="seal"
          empty={lang('No photo', 'Hakuna picha')}
        />
        <Button icon={Camera} onClick={capture}>
          {lang('Take photo', 'Piga picha')}
        </Button>
      </Row>
    </FieldSet>
  );
}

/**
 * The default for `parts`; a form in steps can pass one name at a time.
 */
const KYC_PARTS = ['person', 'contact', 'work', 'kin'] as const;

export interface KycWording {
  idPlaceholder?: IdentityWords['placeholder'];
}

interface KycFormProps extends KycWording {
  fields: Fields<BorrowerKyc>;
  /** All of them unless said. */
  parts?: readonly string[];
  photoUrl?: string | null | undefined;
}

/**
 * The provider makes the fields named in `REQUIRED` required without passing that through each
 * group. The work sections are worked out again from the employment status as it changes. The
 * photo belongs to the `kin` part, so a form without that part can't take one.
 */
export function BorrowerKycFields({ fields, parts = KYC_PARTS, photoUrl, idPlaceholder }: KycFormProps) {
  const identityWords = {
    placeholder: idPlaceholder,
    badDate: lang(
      'The first 8 NIDA digits must be a valid birth date.',
      'Tarakimu 8 za mwanzo za NIDA ziwe tarehe halali ya kuzaliwa.',
    ),
    dateRead: lang(
      'DOB was read from NIDA. You can edit it if needed.',
      'Tarehe ya kuzaliwa imesomwa kutoka NIDA. Unaweza kuibadilisha ikihitajika.',
    ),
  };
  return (
    <FieldModes.Provider value={REQUIRED}>
      {parts.includes('person') && <PersonFields fields={fields} identityWords={identityWords} />}
      {parts.includes('contact') && <ContactFields fields={fields} />}
      {parts.includes('work') && (
        <WorkFields fields={fields} sections={workSectionsOf(fields.employmentStatus.value)} />
      )}
      {parts.includes('kin') && (
        <>
          <NextOfKinFields fields={fields} />
          <PhotoField field={fields.newPhoto} stored={photoUrl} />
        </>
      )}
    </FieldModes.Provider>
  );
}

/**
 * Its field is `crbConsentGiven`, which `BorrowerKycFields` doesn't show.
 */
export function BureauConsent({ field }: { field: Field<boolean> }) {
  const label = lang(
    'I agree that my credit record may be checked with, and reported to, a credit reference bureau.',
    'Nakubali historia yangu ya mikopo ikaguliwe na kuripotiwa kwa taasisi ya taarifa za mikopo (CRB).',
  );
  return <CheckboxField label={label} wide field={field} />;
}
