/*
 * Keeps the company's pool of people and equipment, with one table and one form for both adding
 * and editing. The table, the refresh in `View` and the edit form's record lookup all use the
 * shared `pool` list. Form values come from `resourceValues` and leave through `save`, which
 * decides between creating and updating. Two rights matter: `manageResources` opens the form at
 * all, and `viewCost` governs the cost rate in the table, the form and the request alike.
 */
import type { SiteResource } from '#contract/teamwork/project-site.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { team, teammateOptions } from '../../tasks/team.ts';
import { figureColumn, qty } from '../project-columns.tsx';
import { may } from '../project-data.ts';
import { editTitle, given, refusedAs, savedKeeping } from '../project-forms.tsx';
import { TITLES } from '../project-sections.ts';
import { PROJECT_WORDS } from '../project-terms.ts';

/**
 * Created once for the module and belongs to the company, not to a project, so there is no project
 * id in its path.
 */
const pool = companyData.list('GET /teamwork/resources', 'resources');

const kinds = vocabulary<SiteResource['kind']>({
  person: ['Person', 'Mtu'],
  plant: ['Plant', 'Mtambo'],
  vehicle: ['Vehicle', 'Gari'],
  subcontractor: ['Subcontractor', 'Mkandarasi mdogo'],
  other: ['Other', 'Nyingine'],
});

/**
 * The third word is the badge's tone, used when `look` draws the status column. Kinds have none
 * because the table shows them as plain text through `label`.
 */
const states = vocabulary<SiteResource['status']>({
  active: ['Active', 'Inatumika', 'success'],
  inactive: ['Inactive', 'Haitumiki', 'neutral'],
});

const kindLabel = () => lang('Kind', 'Aina');
const addLabel = () => lang('Add Resources', 'Ongeza Rasilimali');
/**
 * Covers just the two figures that can be left blank, keyed by their value names, because
 * `savedKeeping` receives this object along with the values.
 */
const figureLabels = () => ({
  costRate: lang('Cost rate (TZS/hour)', 'Gharama (TZS/saa)'),
  capacityHoursPerDay: lang('Capacity (hours/day)', 'Uwezo (saa/siku)'),
});

/**
 * The named defaults apply when a property is missing, so a bare call yields an active person with
 * blank links. Everything else lands in `figures`, from which only two figures are copied; an id
 * or other extra property of a stored resource therefore never enters the form's values. A missing
 * figure becomes null, so that 0 remains a value of its own.
 */
function resourceValues({
  name = '',
  kind = 'person',
  status = 'active',
  employeeId = '',
  vehicleId = '',
  ...figures
}: Partial<SiteResource> = {}) {
  return {
    name,
    kind,
    status,
    employeeId,
    vehicleId,
    costRate: figures.costRate ?? null,
    capacityHoursPerDay: figures.capacityHoursPerDay ?? null,
  };
}

function save(values: ReturnType<typeof resourceValues>, stored?: SiteResource): Promise<Result> {
  // Without `viewCost` the rate field is not on the form, so its value was never seen by the user;
  // `undefined` replaces it whatever the form holds. The key must come after the spread, or the
  // raw value would win.
  const body = {
    ...values,
    costRate: may('viewCost') ? given(values.costRate) : undefined,
    capacityHoursPerDay: given(values.capacityHoursPerDay),
  };
  // An update sends the employee and vehicle ids just as they stand, so a link cleared in the form
  // still appears in the body as an empty text. A new resource has no earlier link to clear, and
  // there both ids pass through `given` first.
  return stored
    ? companyData.call('PUT /teamwork/resources/:resourceId', { params: stored, body })
    : companyData.call('POST /teamwork/resources', {
        body: { ...body, employeeId: given(body.employeeId), vehicleId: given(body.vehicleId) },
      });
}

/**
 * Called with no argument for a new resource. Callers wrap it in an arrow function, so that no
 * stray event or other argument can arrive as `stored`.
 */
export function openResourceForm(stored?: SiteResource): void {
  // The values as they were on opening; the success message sets them against the submitted ones
  // after an edit.
  const initial = resourceValues(stored);
  const labels = figureLabels();
  void openFormDialog({
    title: stored ? editTitle(stored.name) : addLabel(),
    initial,
    record: editedRecord(pool, 'resourceId', stored, resourceValues),
    // `stored` travels beside the values because they carry no `resourceId`; without it `save`
    // would create a second resource instead of updating this one.
    submit: (values) => save(values, stored),
    success: (_, values) =>
      stored ? savedKeeping(initial, values, labels) : lang('Resource added.', 'Rasilimali imeongezwa.'),
    failure: refusedAs(
      stored ? PROJECT_WORDS.notSaved() : lang('Could not add the resource', 'Imeshindwa kuongeza rasilimali'),
    ),
    // The cost field is drawn under the same right that `save` checks, and the two conditions have
    // to change together. The employee id now in the field is handed to `teammateOptions`, so the
    // choices are built with the current link in view.
    body: ({ fields }) => (
      <>
        <TextField
          id="pmrName"
          field={fields.name}
          label={WORDS.name()}
          required={lang('A resource needs a name.', 'Rasilimali inahitaji jina.')}
          maxLength={300}
          wide
          autoFocus
        />
        <SelectField id="pmrKind" field={fields.kind} label={kindLabel()} options={kinds.options()} />
        <SelectField id="pmrStatus" field={fields.status} label={WORDS.status()} options={states.options()} />
        <SearchSelectField
          id="pmrEmployee"
          field={fields.employeeId}
          label={lang('HR employee', 'Mfanyakazi')}
          placeholder={lang('links time to payroll cost', 'huunganisha muda na mshahara')}
          options={teammateOptions([fields.employeeId.value])}
          madeFrom={team}
          ofPeople
          clearable
        />
        <TextField
          id="pmrVehicle"
          field={fields.vehicleId}
          label={lang('Tarvolt vehicle id', 'Namba ya gari la Tarvolt')}
          placeholder={lang('links trips to plant cost', 'huunganisha safari na gharama')}
        />
        {may('viewCost') && (
          <MoneyField
            id="pmrRate"
            field={fields.costRate}
            label={labels.costRate}
            placeholder={lang('blank = not costed', 'wazi = haina gharama')}
            nullable
          />
        )}
        <NumberField
          id="pmrCapacity"
          field={fields.capacityHoursPerDay}
          label={labels.capacityHoursPerDay}
          placeholder={lang('e.g. 8', 'mf. 8')}
          min={0}
          nullable
        />
      </>
    ),
  });
}

export function View() {
  useFresh(pool);
  const labels = figureLabels();
  // Read once for both the add button and each row's edit action. Where a right is missing, the
  // entry in the actions or columns array is simply `false`, so viewers without `viewCost` have no
  // rate column.
  const manages = may('manageResources');
  return (
    <Screen title={TITLES.resources()} mainAction={manages && { label: addLabel(), run: () => openResourceForm() }}>
      <RecordList<SiteResource>
        source={pool}
        rowKey={(resource) => resource.resourceId}
        filters={[
          {
            label: kindLabel(),
            all: lang('All Kinds', 'Aina Zote'),
            options: kinds.options(),
            // Must return the kind's key and not its translated label, as the options come from
            // the `kinds` vocabulary, whose keys are the stored kinds.
            value: (resource) => resource.kind,
          },
        ]}
        empty={lang('No people or equipment yet.', 'Bado hakuna watu wala vifaa.')}
        rowActions={(resource) => [manages && { label: WORDS.edit(), run: () => openResourceForm(resource) }]}
        columns={[
          textColumn(WORDS.name(), (resource) => resource.name, { strong: true }),
          textColumn(kindLabel(), (resource) => kinds.label(resource.kind)),
          may('viewCost') && figureColumn(labels.costRate, (resource) => resource.costRate),
          figureColumn(labels.capacityHoursPerDay, (resource) => resource.capacityHoursPerDay, {
            format: qty,
            phone: 'hidden',
          }),
          badgeColumn(WORDS.status(), (resource) => states.look(resource.status)),
        ]}
      />
    </Screen>
  );
}
