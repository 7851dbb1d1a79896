/*
 * Provides two form dialogs for a crop project: one that creates or edits it, and one that moves
 * it to another growing stage. The create and edit form turns a stored project, or nothing, into
 * plain field values, shows them in three groups (main fields, location, custom fields), and turns
 * them back into a request body on submit. Custom field definitions have to be loaded before that
 * form can be built, because its starting values depend on them. The location group is saved in
 * two places: the coordinates on the project itself, and how they were found among the custom
 * values.
 */
import { today } from '#contract/calendar-day.ts';
import type { FarmProject } from '#contract/farming/labour/projects.ts';
import { live } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FARM_WORDS } from '../../manage/terms.ts';
import { manageData } from '../../store/farm-requests.ts';
import { farmBlob } from '../../store/farm-store.ts';
import { collectCustomFields, CustomFields, loadFieldDefs, withDefaults } from '../custom-fields/custom-values.tsx';
import { projects } from '../labour-data.ts';
import { FAILED } from '../labour-terms.ts';
import { suggestions } from '../pickers.tsx';
import { commaList, noNumber, sentFields, startingValues } from '../sent-fields.ts';
import { LocationFields, locationKeys, locationOf, locationProblem, pointOf } from './project-location.tsx';
import { PROJECT_WORDS, projectStatuses, stageLabel, STAGES } from './project-terms.ts';

const CROPS = commaList(
  `Maize, Sunflower, Beans, Rice, Cassava, Sorghum, Millet, Coffee, Cotton, Soya, Sesame, Sugarcane, Groundnut, Cashew, Tea,
  Tobacco, Sweet Potato, Banana, Avocado`,
);

/**
 * These keys define the fields that ProjectFields may bind and the values that startingValues
 * fills from a stored project. All of them except name and the two dates reach sentFields through
 * the rest object in submit, so a key added here is passed on without further code but still needs
 * an input to be editable.
 */
const BLANKS = {
  name: '',
  code: '',
  seasonLabel: '',
  cropName: '',
  cropVariety: '',
  areaAcres: noNumber(),
  description: '',
  plannedStartDate: '',
  plannedEndDate: '',
  budgetTzs: noNumber(),
  status: 'draft',
  currentStage: '',
  linkedPlotLabel: '',
  notes: '',
};

/**
 * Takes the fields typed by BLANKS, so binding an input to a key that is not there fails type
 * checking. Location and custom values are drawn by their own components beside this one.
 */
function ProjectFields({ fields }: { fields: Fields<typeof BLANKS> }) {
  // Offers the fixed crops together with the crops and varieties already used in the loaded
  // projects. Until the project list has data, only the fixed crops are passed on.
  const crops = suggestions(
    ...CROPS,
    ...(projects.data ?? []).flatMap(({ cropName, cropVariety }) => [cropName, cropVariety]),
  );
  // The plot is kept on the project as a label, so the suggestions are plot names and not ids.
  const plots = suggestions(...live(farmBlob().plots).map(({ name }) => name));
  return (
    <>
      <TextField
        label={lang('Project name', 'Jina la mradi')}
        required={lang('Project name is required', 'Jina la mradi linahitajika')}
        field={fields.name}
      />
      <TextField label={lang('Code', 'Msimbo')} field={fields.code} />
      <SuggestField label={PROJECT_WORDS.crop()} options={crops} field={fields.cropName} />
      <TextField label={lang('Variety', 'Aina ya mbegu')} field={fields.cropVariety} />
      <SuggestField label={FARM_WORDS.plot()} options={plots} field={fields.linkedPlotLabel} />
      <NumberField label={FARM_WORDS.acres()} nullable min={0} field={fields.areaAcres} />
      <TextAreaField label={WORDS.description()} rows={2} wide field={fields.description} />
      <FieldSet legend={lang('Plan', 'Mpango')}>
        <TextField label={PROJECT_WORDS.season()} field={fields.seasonLabel} />
        <MoneyField label={PROJECT_WORDS.budget()} nullable field={fields.budgetTzs} />
        <DateField label={PROJECT_WORDS.start()} field={fields.plannedStartDate} />
        <DateField label={PROJECT_WORDS.end()} min={fields.plannedStartDate.value} field={fields.plannedEndDate} />
        <SelectField<string> label={WORDS.status()} options={projectStatuses.options()} field={fields.status} />
        <SelectField<string>
          label={PROJECT_WORDS.stage()}
          options={[{ value: '', label: '—' }, ...STAGES]}
          field={fields.currentStage}
        />
        <TextAreaField label={lang('Notes', 'Dondoo')} rows={2} wide field={fields.notes} />
      </FieldSet>
    </>
  );
}

/**
 * Unwraps the project from the detail response, so that a fresh read has the same shape as the
 * stored project and valuesOf can take either.
 */
const readProject = async (projectId: string) =>
  mapResult(
    await manageData.call('GET /contract-farming/projects/:projectId', { params: { projectId } }),
    ({ project }) => project,
  );

/**
 * Edits the given project, or creates one when called without an argument. That single choice
 * decides the title, the request and the messages.
 */
export async function openProjectDialog(stored?: FarmProject): Promise<unknown> {
  const defs = await forDialog(loadFieldDefs('project'));
  // Without the definitions the custom part can neither be filled nor collected, so no form opens
  // and the caller gets undefined.
  if (!defs) return undefined;
  // Used both for the starting values and, through editedRecord, for the project being edited, so
  // the two are built by the same rules. Called without a project it gives the values of an empty
  // form.
  const valuesOf = (project?: FarmProject) => ({
    ...startingValues(BLANKS, project),
    location: locationOf(project),
    custom: withDefaults(defs, project?.customFields),
  });
  return openFormDialog({
    title: stored ? lang('Edit project', 'Hariri mradi') : lang('New project', 'Mradi mpya'),
    size: 'large',
    initial: valuesOf(stored),
    record: editedRecord(readProject, 'projectId', stored, valuesOf),
    body: ({ fields }) => (
      <>
        <ProjectFields fields={fields} />
        <LocationFields field={fields.location} />
        <CustomFields entityType="project" defs={defs} field={fields.custom} />
      </>
    ),
    validate: ({ location }) => locationProblem(location),
    // Name, location, custom values and the two dates are taken out because each needs its own
    // conversion; what is left in rest goes to sentFields unchanged.
    submit({ name, location, custom, plannedStartDate, plannedEndDate, ...rest }) {
      const point = pointOf(location);
      // An emptied date or place is passed on as null, not as an empty string or undefined. With
      // both coordinates blank there is no point, so gpsLat and gpsLng both become null; a typed
      // latitude of 0 stays 0 because ?? replaces only null and undefined.
      const clearable = {
        plannedStartDate: plannedStartDate || null,
        plannedEndDate: plannedEndDate || null,
        gpsLat: point?.lat ?? null,
        gpsLng: point?.lng ?? null,
      };
      // The location keys are spread last, so they replace collected custom values of the same
      // name. Without a point they are undefined, which overrides an older source, time or
      // accuracy.
      const customFields = { ...collectCustomFields(defs, custom), ...locationKeys(location) };
      // Name and customFields stand after the spread and so are in the body whatever sentFields
      // returns for the other values.
      const body = { ...sentFields({ ...rest, ...clearable }, stored), name: name.trim(), customFields };
      return stored
        ? manageData.call('PATCH /contract-farming/projects/:projectId', { params: stored, body })
        : manageData.call('POST /contract-farming/projects', { body });
    },
    failure: stored ? FAILED.update() : FAILED.create(),
    success: stored ? lang('Project updated', 'Mradi umesasishwa') : lang('Project created', 'Mradi umeundwa'),
  });
}

export function openAdvanceStage(projectId: string) {
  return openFormDialog({
    title: lang('Advance stage', 'Nenda hatua inayofuata'),
    submitLabel: lang('Advance', 'Songa mbele'),
    description: lang(
      'Move this project to the next agronomic stage. A timeline event is appended automatically.',
      'Peleka mradi huu hatua inayofuata. Tukio huongezwa lenyewe kwenye ratiba.',
    ),
    size: 'small',
    initial: { stage: 'planting', description: '', eventDate: today() },
    body: ({ fields }) => (
      <>
        <SelectField<string>
          label={lang('Next stage', 'Hatua inayofuata')}
          required
          options={STAGES}
          field={fields.stage}
        />
        <TextField
          label={lang('Note (optional)', 'Dondoo (si lazima)')}
          placeholder={lang('e.g. Mvua za vuli zimeanza', 'mf. Mvua za vuli zimeanza')}
          field={fields.description}
        />
        <DateField label={lang('Effective date', 'Tarehe ya kuanza')} field={fields.eventDate} />
      </>
    ),
    // The event title is built from the label of the chosen stage. The note passes through
    // sentFields, and an emptied date falls back to today, so the request does not carry a blank
    // event date.
    submit: ({ stage, description, eventDate }) =>
      manageData.call('POST /contract-farming/projects/:projectId/advance-stage', {
        params: { projectId },
        body: {
          stage,
          title: `Entered ${stageLabel(stage)}`,
          ...sentFields({ description }),
          eventDate: eventDate || today(),
        },
      }),
    failure: FAILED.action(),
    success: lang('Stage advanced', 'Hatua imesonga'),
  });
}
