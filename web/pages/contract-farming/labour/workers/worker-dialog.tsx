/*
 * Opens the form that adds or edits a worker and saves what it returns. The custom field
 * definitions are loaded first, because the starting values depend on them; then valuesOf turns
 * the worker into form values and submit turns those back into a request body. The photo takes a
 * separate path: it waits in the form as a data URL and is uploaded once the saved worker has an
 * id. A saved worker of type 'vibarua' is finally passed to mirrorWorker.
 */
import { today } from '#contract/calendar-day.ts';
import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { shrinkToFit } from '#widgets/photo-capture/downscale.ts';
import { mirrorWorker } from '../../manage/workers/worker-sync.ts';
import { REGIONS } from '../../scheme/scheme-terms.ts';
import { manageData } from '../../store/farm-requests.ts';
import { collectCustomFields, CustomFields, loadFieldDefs, withDefaults } from '../custom-fields/custom-values.tsx';
import {
  FAILED,
  frequencyOf,
  LABOUR_WORDS,
  MOBILE_WALLETS,
  payBases,
  payFrequencies,
  workerStatuses,
} from '../labour-terms.ts';
import { groupOptions, suggestions } from '../pickers.tsx';
import { commaList, noNumber, sentFields, startingValues } from '../sent-fields.ts';

/**
 * Starting values for the fields that valuesOf copies without converting them. The two amounts use
 * noNumber() because their money fields may stay empty, and a new worker begins on 'piece_rate'.
 */
const BLANKS = {
  fullName: '',
  phoneNumber: '',
  altPhone: '',
  nationalIdType: '',
  nationalIdNumber: '',
  dateOfBirth: '',
  gender: '',
  region: '',
  district: '',
  ward: '',
  village: '',
  nextOfKinName: '',
  nextOfKinPhone: '',
  role: '',
  paymentBasis: 'piece_rate',
  dailyRateTzs: noNumber(),
  baseSalaryTzs: noNumber(),
  mobileMoneyNumber: '',
  mobileMoneyProvider: '',
  defaultGroupId: '',
  notes: '',
};

/**
 * Turns a worker into form values; the worker may be partial, since a new one can arrive with
 * little more than a type. The photo starts empty even when a picture is stored, so a filled photo
 * field means that a new one was picked.
 */
function valuesOf(worker: Partial<FarmWorker>) {
  // Skills are edited as one line of text: ['pruning', 'spraying'] becomes 'pruning, spraying',
  // and submit passes the text through commaList to get a list again.
  const skills = worker.skillTags?.join(', ') ?? '';
  return {
    ...startingValues(BLANKS, worker),
    status: worker.status ?? 'active',
    skills,
    frequency: frequencyOf(worker),
    photo: '',
  };
}

/**
 * Deriving the fields from valuesOf keeps the form sections in step with it: if a value is dropped
 * there, a section still using it no longer compiles.
 */
type WorkerFields = { fields: Fields<ReturnType<typeof valuesOf>> };

/**
 * Serves as the target for shrinking and as the limit checked afterwards. The message below spells
 * out the 4 in both languages, so it has to change together with this number.
 */
const MOST_PHOTO_BYTES = 4 * MEGABYTE;

/**
 * Puts the chosen picture into the photo field as a data URL. Nothing is sent from here; the
 * upload starts after the worker has been saved.
 */
function PhotoPicker({ fields, stored }: WorkerFields & { stored: string | undefined }) {
  async function take([chosen]: File[]) {
    // Only the first file is used, and an empty selection leaves the current picture alone.
    if (!chosen) return;
    const file = await shrinkToFit(chosen, MOST_PHOTO_BYTES);
    // Shrinking may not get the file under the limit, so the size is checked on the result. A file
    // that is still too large brings up a message and the earlier choice stays; one that cannot be
    // read as a data URL empties the field.
    if (file.size > MOST_PHOTO_BYTES)
      toast(lang('Photo too large (max 4MB)', 'Picha ni kubwa mno (isizidi MB 4)'), 'error');
    else fields.photo.value = (await readDataUrl(file)) ?? '';
  }

  // A newly picked photo is shown ahead of the stored one, and an empty photo field falls back to
  // the stored picture.
  return (
    <Row>
      <Avatar size="large" name={fields.fullName.value || '?'} src={fields.photo.value || stored} />
      <ChooseFiles accept="image/*" onFiles={take}>
        {(choose) => (
          <Button size="small" onClick={choose}>
            {lang('Choose photo', 'Chagua picha')}
          </Button>
        )}
      </ChooseFiles>
    </Row>
  );
}

/**
 * The day rate and the monthly salary are both offered whatever the payment basis is, and either
 * can be left empty. SelectField is given string as its type where the form value is plain text,
 * as with paymentBasis.
 */
function WorkAndPay({ fields }: WorkerFields) {
  return (
    <FieldSet legend={lang('Work and pay', 'Kazi na malipo')}>
      <TextField label={LABOUR_WORDS.role()} field={fields.role} />
      <SelectField label={WORDS.status()} options={workerStatuses.options()} field={fields.status} />
      <TextField
        label={lang('Skills', 'Ujuzi')}
        hint={lang('Separate them with commas.', 'Tenganisha kwa koma.')}
        field={fields.skills}
      />
      <PickerField
        label={lang('Default group', 'Kikundi chake')}
        placeholder={LABOUR_WORDS.none()}
        options={groupOptions()}
        field={fields.defaultGroupId}
      />
      <SelectField<string>
        label={lang('Payment basis', 'Msingi wa malipo')}
        options={payBases.options()}
        field={fields.paymentBasis}
      />
      <SelectField<string>
        label={lang('Payment frequency', 'Ratiba ya malipo')}
        options={payFrequencies.options()}
        field={fields.frequency}
      />
      <MoneyField label={lang('Day rate', 'Ujira wa siku')} nullable field={fields.dailyRateTzs} />
      <MoneyField label={lang('Monthly salary', 'Mshahara wa mwezi')} nullable field={fields.baseSalaryTzs} />
      <TextField
        label={lang('Mobile money number', 'Namba ya pesa kwa simu')}
        type="tel"
        field={fields.mobileMoneyNumber}
      />
      <SuggestField
        label={lang('Provider', 'Mtandao')}
        options={suggestions(...MOBILE_WALLETS)}
        field={fields.mobileMoneyProvider}
      />
    </FieldSet>
  );
}

function Personal({ fields }: WorkerFields) {
  // The dash option has the same empty value as the blank form, so gender can be left unset or
  // cleared again.
  const genders = [
    { value: '', label: '—' },
    { value: 'female', label: lang('Female', 'Mwanamke') },
    { value: 'male', label: lang('Male', 'Mwanaume') },
  ];
  // These names do not go through lang, so they read the same in both languages.
  const documents = suggestions('NIDA', 'Voter ID', 'Driving licence', 'Passport');
  return (
    <FieldSet legend={lang('Identity and home', 'Utambulisho na makazi')}>
      <SuggestField label={lang('ID type', 'Aina ya kitambulisho')} options={documents} field={fields.nationalIdType} />
      <TextField label={lang('ID number', 'Namba ya kitambulisho')} field={fields.nationalIdNumber} />
      <DateField label={lang('Date of birth', 'Tarehe ya kuzaliwa')} max={today()} field={fields.dateOfBirth} />
      <SelectField<string> label={lang('Gender', 'Jinsia')} options={genders} field={fields.gender} />
      <SuggestField label={lang('Region', 'Mkoa')} options={suggestions(...REGIONS)} field={fields.region} />
      <TextField label={lang('District', 'Wilaya')} field={fields.district} />
      <TextField label={lang('Ward', 'Kata')} field={fields.ward} />
      <TextField label={lang('Village', 'Kijiji')} field={fields.village} />
      <TextField label={lang('Next of kin', 'Ndugu wa karibu')} field={fields.nextOfKinName} />
      <TextField label={lang("Next of kin's phone", 'Simu ya ndugu')} type="tel" field={fields.nextOfKinPhone} />
      <TextAreaField label={WORDS.notes()} rows={2} wide field={fields.notes} />
    </FieldSet>
  );
}

/**
 * Needs the id of a worker who is already saved. If the upload fails, the message says that the
 * worker was kept, so that the user does not enter the whole form again.
 */
function uploadPhoto(workerId: string, dataUrl: string) {
  return runRequest({
    request: () =>
      manageData.call('POST /contract-farming/workers/:workerId/photo', { params: { workerId }, body: { dataUrl } }),
    failure: {
      opening: lang('The worker was saved, but not the photo: ', 'Mfanyakazi amehifadhiwa, lakini si picha: '),
    },
  });
}

/** Edits the worker, or adds one of the given type when there is no id. */
export async function openWorkerDialog(stored: Partial<FarmWorker>): Promise<void> {
  // The presence of workerId separates editing from adding throughout this function. A missing
  // type becomes 'vibarua', which is then sent with the body and decides about mirroring at the
  // end.
  const { workerId, workerType = 'vibarua' } = stored;
  const defs = await forDialog(loadFieldDefs('worker'));
  // Without the definitions the custom values cannot be built, so no form opens.
  if (!defs) return;
  // Used for the opening values and again by editedSettings for a worker read from the server, so
  // both have the same shape.
  const withCustom = (worker: Partial<FarmWorker>) => ({
    ...valuesOf(worker),
    // The payment frequency is kept among them, and has a field of its own.
    custom: withDefaults(defs, { ...worker.customFields, paymentFrequency: undefined }),
  });
  // Fetches the worker and unwraps it from the reply, in the form editedSettings takes. The empty
  // id only satisfies the type, since this reader is handed over only when there is a workerId.
  const readWorker = async () =>
    mapResult(
      await manageData.call('GET /contract-farming/workers/:workerId', { params: { workerId: workerId ?? '' } }),
      ({ worker }): Partial<FarmWorker> => worker,
    );
  const saved = await openFormDialog({
    title: workerId ? lang('Edit worker', 'Hariri mfanyakazi') : lang('New worker', 'Mfanyakazi mpya'),
    size: 'large',
    initial: withCustom(stored),
    record: workerId ? editedSettings(readWorker, stored, withCustom) : undefined,
    // Values that need converting are taken out by name and the others pass through sentFields as
    // they are. The photo is taken out just to keep it from the body, because it has a request of
    // its own.
    submit({ fullName, skills, frequency, custom, dateOfBirth, photo: _photo, ...rest }) {
      // Keys written after the spread win over those from sentFields. Likewise paymentFrequency
      // follows the collected custom values, so the choice made in the form's own field is the one
      // that is sent.
      const body = {
        ...sentFields({ ...rest, dateOfBirth: dateOfBirth || null }, stored),
        workerType,
        fullName: fullName.trim(),
        skillTags: commaList(skills),
        customFields: { ...collectCustomFields(defs, custom), paymentFrequency: frequency },
      };
      return workerId
        ? manageData.call('PATCH /contract-farming/workers/:workerId', { params: { workerId }, body })
        : manageData.call('POST /contract-farming/workers', { body });
    },
    body: ({ fields }) => (
      <>
        <PhotoPicker fields={fields} stored={stored.photoUrl} />
        <TextField
          label={lang('Full name', 'Jina kamili')}
          required={lang('Full name is required', 'Jina kamili linahitajika')}
          wide
          field={fields.fullName}
        />
        <TextField label={WORDS.phone()} type="tel" field={fields.phoneNumber} />
        <TextField label={lang('Second phone', 'Simu ya pili')} type="tel" field={fields.altPhone} />
        <WorkAndPay fields={fields} />
        <Personal fields={fields} />
        <CustomFields entityType="worker" defs={defs} field={fields.custom} />
      </>
    ),
    failure: workerId ? FAILED.update() : FAILED.create(),
    success(_reply, { fullName }) {
      // Trimming comes first because leading spaces would otherwise make the first piece empty: '
      // Jane  Doe ' gives 'Jane'.
      const [firstName] = fullName.trim().split(/\s+/);
      return workerId
        ? lang('Worker updated', 'Mfanyakazi amesasishwa')
        : lang(`Welcome, ${firstName}!`, `Karibu, ${firstName}!`);
    },
    // Uploads only when a new photo was picked and the reply has a worker id. With void the
    // callback returns nothing, so the upload runs on its own and reports its own failure.
    onSaved: ({ worker }, { photo }) => void (photo && worker?.workerId && uploadPhoto(worker.workerId, photo)),
  });
  // Uses the worker from the reply and not the form values, so a newly added worker is mirrored
  // with the id it was given. Without a saved worker nothing is mirrored.
  if (saved?.worker && workerType === 'vibarua') mirrorWorker(saved.worker);
}
