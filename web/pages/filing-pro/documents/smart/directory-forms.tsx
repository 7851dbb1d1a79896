/*
 * Holds the dialogs that add a recipient, a signatory or a witness to the saved directory. The
 * recipient form posts its values directly, while the other two share one set of values and go
 * through savePerson, which reads the chosen pictures before posting. Each dialog hands its
 * outcome back to the code that opened it, and the pickers use the saved entry from there as the
 * new choice.
 */
import { isEmailAddress } from '#contract/email-address.ts';
import type { NewSignatureEntry } from '#contract/filing-pro/business-document.ts';
import { noticePhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { type FailureOptions, mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { readTransparentImage, TransparencyHint } from '#widgets/transparent-image/transparent-image.tsx';
import { filingData } from '../../filings/filing-data.ts';

/**
 * One shape serves both the signatory and the witness form. The pictures are lists because the
 * file field works with lists, but just the first file of each is read.
 */
interface PersonValues {
  personName: string;
  title: string;
  postalAddress: string;
  signature: File[];
  seal: File[];
}

/**
 * Fields that a form does not draw keep these blank values, so savePerson can read all five for
 * either kind.
 */
const NOBODY: PersonValues = { personName: '', title: '', postalAddress: '', signature: [], seal: [] };

export function openRecipientForm() {
  // The name and the address block share this message, so whichever is missing, the person learns
  // that both are needed.
  const bothNeeded = lang('Fill in both name and address', 'Jaza jina na anwani');
  const notAnAddress = lang('Please enter a valid email address', 'Tafadhali weka barua pepe sahihi');
  const notTanzanian = lang(
    'Phone must be a Tanzanian number (e.g. 0712 345 678)',
    'Simu iwe namba ya Tanzania (mf. 0712 345 678)',
  );
  return openFormDialog({
    title: lang('Add recipient', 'Ongeza mpokeaji'),
    columns: 1,
    initial: { displayName: '', rawBlock: '', email: '', phone: '' },
    // The name and address block are sent as typed. A blank email or phone becomes undefined
    // instead of an empty string. The phone is converted here again, since the form can be
    // submitted without the field having been left first.
    submit: ({ email, phone, ...named }) =>
      filingData.call('POST /filing-pro/recipients', {
        body: { ...named, email: email.trim() || undefined, phone: noticePhone(phone) || undefined },
      }),
    success: lang('Recipient saved', 'Mpokeaji amehifadhiwa'),
    failure: lang('Failed to save', 'Imeshindwa kuhifadhi'),
    // Leaving the phone field rewrites it in the converted form. A number that cannot be converted
    // stays as typed, so the person can correct it under the message, and nothing is rewritten
    // while a save is running.
    body: ({ fields, busy }) => (
      <>
        <TextField
          required={bothNeeded}
          field={fields.displayName}
          label={lang('Display name', 'Jina la kuonyesha')}
          placeholder="NMB Bank, Kariakoo"
        />
        <TextAreaField
          rows={5}
          required={bothNeeded}
          field={fields.rawBlock}
          label={lang(
            'Address block (as it should appear on the letter)',
            'Anwani (kama itakavyoonekana kwenye barua)',
          )}
          placeholder={'The Branch Manager\nNMB Bank\nKariakoo Branch\nP.O. Box 9213\nDar es Salaam'}
        />
        <TextField
          type="email"
          field={fields.email}
          label={lang(
            'Contact email (optional — used when sending the PDF)',
            'Barua pepe (si lazima — hutumika kutuma PDF)',
          )}
          placeholder="manager@example.co.tz"
          problem={(text) => (text.trim() && !isEmailAddress(text.trim()) ? notAnAddress : undefined)}
        />
        <TextField
          type="tel"
          field={fields.phone}
          label={lang(
            'Contact phone (optional — TZ, used for SMS notification)',
            'Simu (si lazima — ya Tanzania, hutumika kwa SMS)',
          )}
          placeholder="0712 345 678"
          hint={lang('Auto-formatted to 255XXXXXXXXX on save.', 'Hubadilishwa kuwa 255XXXXXXXXX ukihifadhi.')}
          problem={(text) => (text.trim() && !noticePhone(text) ? notTanzanian : undefined)}
          onBlur={() => busy.value || (fields.phone.value = noticePhone(fields.phone.value) || fields.phone.value)}
        />
      </>
    ),
  });
}

/**
 * The keys under codes are the server's error codes or an HTTP status such as 403; a failure that
 * matches none gets the caller's fallback. Being a function, it picks the language when a form is
 * opened.
 */
function saveFailure(fallback: string): FailureOptions {
  const tooLarge = lang(
    'That signature image is too large (max 500 KB). Crop or compress it and try again.',
    'Picha ya sahihi ni kubwa mno (mwisho KB 500). Ipunguze kisha ujaribu tena.',
  );
  return {
    fallback,
    codes: {
      image_too_large: tooLarge,
      missing_fields: lang('Name is required.', 'Jina linahitajika.'),
      403: lang('You do not have access to save this.', 'Huna ruhusa ya kuhifadhi hili.'),
    },
  };
}

/**
 * Two empty outcomes must be told apart: an empty string means no file was chosen, while null
 * means the picture was refused.
 */
const artworkIn = async ([file]: File[], label: string) => (file ? readTransparentImage(file, label) : '');

/** A picture that is refused abandons the save; the check has said why. */
async function savePerson(
  kind: NewSignatureEntry['kind'],
  { personName, title, postalAddress, signature, seal }: PersonValues,
) {
  // The pictures are read one after the other. A refused signature skips the seal, so the person
  // is told about one picture at a time.
  const signatureImage = await artworkIn(signature, lang('Signature image', 'Picha ya sahihi'));
  const sealImage = signatureImage === null ? null : await artworkIn(seal, lang('Advocate seal', 'Muhuri wa wakili'));
  // Compared with null on purpose: a test for falsy values would also stop a save without
  // pictures, which is allowed.
  if (signatureImage === null || sealImage === null) return undefined;
  // For a signatory this is false, and spreading false adds nothing to the body. A witness's title
  // is sent twice, as title and as qualification.
  const ofWitness = kind === 'witness' && { qualification: title, postalAddress, sealImage };
  const saved = await filingData.call('POST /filing-pro/signatures', {
    body: { kind, personName, title, signatureImage, ...ofWitness },
  });
  // If the reply carries no image, the one just read is put in its place, so a new entry can be
  // used with its signature straight away.
  return mapResult(saved, (entry) => ({ ...entry, signatureImage: entry.signatureImage || signatureImage }));
}

/** Takes any picture, so that a refusal stops the save and says why. */
function ArtworkField({ field, label }: { field: Field<File[]>; label: string }) {
  return <FileField field={field} label={label} accept="image/*" hint={<TransparencyHint />} />;
}

function NameField({ field, example }: { field: Field<string>; example: string }) {
  return (
    <TextField
      required={lang('Name is required', 'Jina linahitajika')}
      field={field}
      label={WORDS.name()}
      placeholder={example}
    />
  );
}

/**
 * With `signs` false the picture field is not drawn, the signature list stays empty, and the
 * person is saved with an empty image. The attendee picker opens it this way.
 */
export function openSignatoryForm({ signs }: { signs: boolean }) {
  return openFormDialog({
    title: lang('Add signatory', 'Ongeza msaini'),
    columns: 1,
    initial: NOBODY,
    submit: (values) => savePerson('signatory', values),
    success: lang('Saved', 'Imehifadhiwa'),
    failure: saveFailure(lang('Failed to save signatory', 'Imeshindwa kuhifadhi msaini')),
    body: ({ fields }) => (
      <>
        <NameField field={fields.personName} example="Amina Juma Hassan" />
        <TextField
          field={fields.title}
          label={lang('Title / Role', 'Cheo / Wadhifa')}
          placeholder={lang('e.g. Managing Director', 'mf. Mkurugenzi Mtendaji')}
        />
        {signs && (
          <ArtworkField
            field={fields.signature}
            label={lang(
              'Signature image (transparent PNG, optional — appears on signature card)',
              'Picha ya sahihi (PNG isiyo na mandharinyuma, si lazima)',
            )}
          />
        )}
      </>
    ),
  });
}

export function openWitnessForm() {
  return openFormDialog({
    title: lang('Add witness', 'Ongeza shahidi'),
    columns: 1,
    initial: NOBODY,
    // Of the two forms, this one alone fills in the postal address and seal, and the 'witness'
    // kind is what makes savePerson send them.
    submit: (values) => savePerson('witness', values),
    success: lang('Witness saved', 'Shahidi amehifadhiwa'),
    failure: saveFailure(lang('Failed to save witness', 'Imeshindwa kuhifadhi shahidi')),
    // The field labelled as the qualification is bound to `title`; savePerson copies it into
    // `qualification`.
    body: ({ fields }) => (
      <>
        <NameField field={fields.personName} example="Adv. Rehema Mushi" />
        <TextField
          field={fields.title}
          label={lang('Qualification', 'Sifa')}
          placeholder={lang(
            'e.g. Advocate of the High Court / Commissioner for Oaths',
            'mf. Wakili wa Mahakama Kuu / Kamishna wa Viapo',
          )}
        />
        <TextAreaField
          rows={2}
          field={fields.postalAddress}
          label={lang('Postal address', 'Anwani ya posta')}
          placeholder="P.O. Box 123, Dar es Salaam"
        />
        <ArtworkField
          field={fields.signature}
          label={lang(
            'Signature image (transparent PNG, optional)',
            'Picha ya sahihi (PNG isiyo na mandharinyuma, si lazima)',
          )}
        />
        <ArtworkField
          field={fields.seal}
          label={lang(
            'Advocate seal image (transparent PNG, optional)',
            'Muhuri wa wakili (PNG isiyo na mandharinyuma, si lazima)',
          )}
        />
      </>
    ),
  });
}
