/*
 * Opens the two dialogs that edit a case's court details and its compliance details. Each one
 * turns the stored pack into flat form values, with an empty value or a default for whatever is
 * absent, and gives that same conversion to editedSettings along with a way to read the case.
 * Validation insists on a detail only while the stored profile has none, and submit reshapes the
 * values into the body of a PUT request.
 */
import type { Litigation, MatterPack } from '#contract/attorneys/case-records.ts';
import { dayAndTimeOf, instantOf } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { toOptions } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { currentCourtPack, firm, firmSettings, readCase } from '../../firm-data.ts';
import { firmFailure } from '../../firm-failures.ts';
import { textsToSend } from '../../form-values.ts';
import { countries } from '../../labels/terms.ts';
import { InstitutionsPicker } from '../../pickers/court-pickers.tsx';
import { UserPicker } from '../../pickers/user-picker.tsx';
import { courtTerms, renewalFrequencies } from '../case-terms.ts';
import { hasComplianceDetails, hasCourtDetails, nothingFilledIn } from './profile-details.ts';

/** A new profile starts in the country of the firm's bar. */
function countryOf(profile: Pick<Litigation, 'countryCode'> | undefined) {
  // A stored profile decides by its own code, even if that code is missing; the bar's country
  // counts only when the case has no profile. Either one must be among the listed countries, so an
  // unlisted code, or firm settings that have no data yet, ends in 'TZ'.
  const wanted = profile ? profile.countryCode : firmSettings.data?.barCountry;
  return countries.values.find((code) => code === wanted) ?? 'TZ';
}

/** The pack's keys, and the stored one where the pack lacks it. */
function courtOptions(keys: readonly string[] = [], chosen: string) {
  // The Set drops repeats and keeps the order of first appearance. Keys 'High' and 'District' with
  // 'High' chosen give '', 'High', 'District'; with 'Ward' chosen, 'Ward' is added at the end. The
  // leading '' lets the choice be cleared, and an empty choice adds no second blank.
  return [...new Set(['', ...keys, chosen])].map((value) => ({ value, label: courtTerms.label(value) }));
}

const litigationValues = ({ litigation }: MatterPack) => ({
  countryCode: countryOf(litigation),
  caseNumber: litigation?.caseNumber ?? '',
  courtName: litigation?.courtName ?? '',
  courtLevel: litigation?.courtLevel ?? '',
  registry: litigation?.registry ?? '',
  division: litigation?.division ?? '',
  judgeName: litigation?.judgeName ?? '',
  natureOfClaim: litigation?.natureOfClaim ?? '',
});

export function openLitigationForm(pack: MatterPack) {
  const { detail, litigation } = pack;
  return openFormDialog({
    title: lang('Edit litigation', 'Hariri madai'),
    initial: litigationValues(pack),
    record: editedSettings(() => readCase(detail.matterId), pack, litigationValues),
    // Gives false as soon as the stored or the typed profile has a detail, and the message
    // otherwise. A case with court details may therefore be saved blank, while a case without them
    // needs at least one. Changing only the country does not pass.
    validate: (values) => !hasCourtDetails(litigation) && !hasCourtDetails(values) && nothingFilledIn(),
    submit: ({ countryCode, ...texts }) =>
      firm.call('PUT /attorneys/matters/:matterId/litigation', {
        params: { matterId: detail.matterId },
        body: { ...textsToSend(texts), countryCode },
      }),
    success: lang('Litigation saved', 'Madai yamehifadhiwa'),
    failure: firmFailure(),
    body({ fields, values }) {
      // Uses the live country, not the stored one, so another choice brings other courts, levels,
      // divisions and registries. Without a pack the suggestions are empty, and the two selects
      // still offer a blank and the value they hold.
      const courts = currentCourtPack(values.countryCode);
      return (
        <>
          <TextField field={fields.caseNumber} label={lang('Case number', 'Namba ya shauri')} />
          <SelectField field={fields.countryCode} label={lang('Country', 'Nchi')} options={countries.options()} />
          <SuggestField
            wide
            field={fields.courtName}
            label={lang('Court name', 'Jina la mahakama')}
            options={toOptions(courts?.sampleCourtNames ?? [])}
          />
          <SelectField
            field={fields.courtLevel}
            label={lang('Court level', 'Ngazi ya mahakama')}
            options={courtOptions(courts?.courtLevels, values.courtLevel)}
          />
          <SelectField
            field={fields.division}
            label={lang('Division', 'Divisheni')}
            options={courtOptions(courts?.divisions, values.division)}
          />
          <SuggestField
            field={fields.registry}
            label={lang('Registry', 'Masjala')}
            options={toOptions(courts?.registries ?? [])}
          />
          <TextField field={fields.judgeName} label={lang('Judge', 'Jaji')} />
          <TextAreaField wide field={fields.natureOfClaim} label={lang('Nature of claim', 'Aina ya dai')} />
        </>
      );
    },
  });
}

const SUBTYPES = [
  'Annual return',
  'BRELA annual return',
  'TRA compliance',
  'Tax compliance',
  'Work permit',
  'Licensing',
];

/**
 * The date is kept as renewal, not renewalAt, because the form holds what dayAndTimeOf makes of
 * the stored instant; submit goes back through instantOf. A missing or unlisted frequency becomes
 * 'annual', and saving the form then sends that.
 */
const complianceValues = ({ compliance }: MatterPack) => ({
  engagementSubtype: compliance?.engagementSubtype ?? '',
  institutions: compliance?.institutions ?? [],
  renewalFrequency: renewalFrequencies.values.find((value) => value === compliance?.renewalFrequency) ?? 'annual',
  responsibleUserId: compliance?.responsibleUserId ?? '',
  notes: compliance?.notes ?? '',
  countryCode: countryOf(compliance),
  renewal: dayAndTimeOf(compliance?.renewalAt),
});

export function openComplianceForm(pack: MatterPack) {
  const { detail, compliance } = pack;
  return openFormDialog({
    title: lang('Edit compliance', 'Hariri uzingatiaji'),
    size: 'large',
    initial: complianceValues(pack),
    record: editedSettings(() => readCase(detail.matterId), pack, complianceValues),
    // The renewal is passed under the name that hasComplianceDetails reads, so a date alone is
    // enough to save. It can stay in the form's notation, since the test only looks for text that
    // is not blank.
    validate: ({ renewal, ...values }) =>
      !hasComplianceDetails(compliance) &&
      !hasComplianceDetails({ ...values, renewalAt: renewal }) &&
      nothingFilledIn(),
    // Only the responsible user and the notes pass through textsToSend. Subtype, institutions,
    // frequency and country go out as the form holds them, so an emptied subtype is sent as '' and
    // an emptied list as [].
    submit: ({ renewal, responsibleUserId: responsible, notes: typedNotes, ...profile }) =>
      firm.call('PUT /attorneys/matters/:matterId/compliance', {
        params: { matterId: detail.matterId },
        body: {
          ...profile,
          ...textsToSend({ responsibleUserId: responsible, notes: typedNotes }),
          renewalAt: instantOf(renewal),
        },
      }),
    success: lang('Compliance profile saved', 'Wasifu wa uzingatiaji umehifadhiwa'),
    failure: firmFailure(),
    // Needs the fields alone: unlike the court dialog, it hands the chosen country to none of its
    // option lists.
    body: ({ fields }) => (
      <>
        <SuggestField
          field={fields.engagementSubtype}
          label={lang('Engagement subtype', 'Aina ya kazi')}
          options={toOptions(SUBTYPES)}
        />
        <SelectField field={fields.countryCode} label={lang('Country', 'Nchi')} options={countries.options()} />
        <InstitutionsPicker wide field={fields.institutions} label={lang('Institutions', 'Taasisi')} />
        <DateTimeField field={fields.renewal} label={lang('Next renewal', 'Uhuishaji ujao')} />
        <SelectField
          field={fields.renewalFrequency}
          label={lang('Frequency', 'Mzunguko')}
          options={renewalFrequencies.options()}
        />
        <UserPicker wide field={fields.responsibleUserId} label={lang('Responsible', 'Mhusika mkuu')} />
        <TextAreaField wide field={fields.notes} label={WORDS.notes()} />
      </>
    ),
  });
}
