/*
 * Creates, edits and deletes a project in one dialog; whether a stored project is passed in
 * decides between the first two. `projectValues` turns a record into form values, `inputOf` turns
 * the values back into a request body, and `save` sends it and yields the project's id. That id
 * becomes the selected project before the dialog closes. Closing with true, after a save or a
 * deletion, is what makes `openProjectForm` refresh the project list used by other modules.
 */
import { Trash2 } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { Project, ProjectInput } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { VexlaProjects } from '#features/projects/project-source.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { may, selectProject } from '../project-data.ts';
import { editTitle, FormNote, given, refusedAs, savedKeeping } from '../project-forms.tsx';
import { PROJECT_WORDS, projectStatuses } from '../project-terms.ts';

/** Other modules' project fields, and the Projects app, follow the list. */
function announceProjects(): void {
  // The old list is invalidated first and then asked for again. The reload isn't awaited, so the
  // caller goes on without it.
  VexlaProjects.invalidate();
  void VexlaProjects.resolve();
}

/**
 * Serves both a new project, where every default applies, and a stored one. Empty texts are '' but
 * empty figures are null, which keeps 'not set' apart from a real 0. A new project starts as
 * 'active', not 'planned'. `templateId` is always blank because it is a choice made at creation
 * and isn't read from the record.
 */
function projectValues(project?: Project) {
  return {
    name: project?.name ?? '',
    code: project?.code ?? '',
    clientName: project?.clientName ?? '',
    status: project?.status ?? 'active',
    startDate: project?.startDate?.slice(0, 10) ?? '',
    endDate: project?.endDate?.slice(0, 10) ?? '',
    description: project?.description ?? '',
    contractValue: project?.contractValue ?? null,
    costBudget: project?.costBudget ?? null,
    retentionPercent: project?.retentionPercent ?? null,
    whtPercent: project?.whtPercent ?? null,
    customerId: project?.customerId ?? '',
    templateId: '',
  };
}

/**
 * Derived from the function above, so a field added there is at once part of the form's type and,
 * unless `inputOf` takes it out, of the texts sent.
 */
type Values = ReturnType<typeof projectValues>;

/**
 * Keyed by the names of the form's nullable figures. The same words label the fields and go to
 * `savedKeeping` after an edit, so a key here must match its field's name.
 */
const figureLabels = () => ({
  contractValue: PROJECT_WORDS.contract(),
  costBudget: PROJECT_WORDS.budget(),
  retentionPercent: PROJECT_WORDS.retention(),
  whtPercent: PROJECT_WORDS.withholdingTax(),
});

/**
 * Fields that need no treatment stay together in `texts` and are copied as they are; the named
 * ones are handled one by one below.
 */
function inputOf(
  { contractValue, costBudget, retentionPercent, whtPercent, customerId, templateId, ...texts }: Values,
  stored?: Project,
): ProjectInput {
  // Without 'setBudget' the spread adds nothing, so both money keys are absent from the body
  // instead of being sent as blanks. The customer id skips `given` when the stored project has
  // one: clearing the field then sends '' itself, which tells the server of the removal.
  return {
    ...texts,
    ...(may('setBudget') && { contractValue: given(contractValue), costBudget: given(costBudget) }),
    retentionPercent: given(retentionPercent),
    whtPercent: given(whtPercent),
    customerId: stored?.customerId ? customerId : given(customerId),
    templateId: given(templateId),
  };
}

/**
 * Choosing a customer can also fill in the client's name. The list is requested from inside this
 * component, which is rendered only for users with access to accounting, so nobody else triggers
 * that request.
 */
function CustomerField({ fields }: { fields: Fields<Values> }) {
  // Kept in state so that one filler lasts for the life of the field instead of being made anew on
  // each render. It starts out knowing the current client name only if a customer is already
  // linked; otherwise that name was not taken from a customer and `filled` is undefined.
  const [fillName] = useState(() =>
    createFillIn<string>({ filled: fields.customerId.value ? fields.clientName.value : undefined }),
  );
  const customers = companyData.useList('GET /accounting/customers', 'customers?');
  return (
    <SearchSelectField
      field={fields.customerId}
      label={lang('Accounting customer', 'Mteja kwenye Uhasibu')}
      hint={lang('Certified claims are invoiced to them.', 'Madai yaliyothibitishwa hutolewa ankara kwake.')}
      madeFrom={customers}
      ofPeople
      options={customers.data?.map(({ customerId, displayName }) => ({ value: customerId, label: displayName }))}
      onSelect={({ label }) => fillName(fields.clientName, label)}
      clearable
    />
  );
}

/**
 * Nothing is drawn while the list is loading or when there are no templates, so the field may
 * appear a moment after the dialog. The blank option keeps the default '' selectable.
 */
function TemplateField({ field }: { field: Field<string> }) {
  const templates = companyData.useList('GET /teamwork/templates', 'templates').data ?? [];
  if (templates.length === 0) return null;
  const options = templates.map(({ templateId, name }) => ({ value: templateId, label: name }));
  return (
    <SelectField<string>
      field={field}
      label={lang('Template', 'Kiolezo')}
      options={[{ value: '', label: lang('Start empty', 'Anza bila kiolezo') }, ...options]}
    />
  );
}

/**
 * Fields depend on who is asking and on what is being done: the customer needs access to
 * accounting, the two money fields need 'setBudget', and the template is offered only for a new
 * project. The 'setBudget' test must agree with the one in `inputOf`, or a visible field would not
 * be sent.
 */
function ProjectFields({ fields, isNew }: { fields: Fields<Values>; isNew: boolean }) {
  const labels = figureLabels();
  // Shared by retention and withholding tax, so both accept blank or a number from 0 to 100.
  const percent = { nullable: true, min: 0, max: 100, suffix: '%' } as const;
  return (
    <>
      <TextField
        id="pmpName"
        field={fields.name}
        label={WORDS.name()}
        required={lang('A project needs a name.', 'Mradi unahitaji jina.')}
        maxLength={300}
        wide
        autoFocus
      />
      <TextField
        id="pmpCode"
        field={fields.code}
        label={lang('Code', 'Namba')}
        placeholder={lang('e.g. LND335', 'mf. LND335')}
        maxLength={80}
      />
      <SelectField id="pmpStatus" field={fields.status} label={WORDS.status()} options={projectStatuses.options()} />
      <TextField id="pmpClient" field={fields.clientName} label={PROJECT_WORDS.client()} maxLength={300} />
      {hasAppAccess('accounting') && <CustomerField fields={fields} />}
      <DateField id="pmpStart" field={fields.startDate} label={lang('Start date', 'Tarehe ya kuanza')} />
      <DateField id="pmpEnd" field={fields.endDate} label={lang('End date', 'Tarehe ya kumaliza')} />
      {may('setBudget') && (
        <>
          <MoneyField
            id="pmpContract"
            field={fields.contractValue}
            label={labels.contractValue}
            placeholder={lang('leave blank if not agreed yet', 'acha wazi kama haujakubaliwa')}
            nullable
          />
          <MoneyField
            id="pmpBudget"
            field={fields.costBudget}
            label={labels.costBudget}
            placeholder={lang('leave blank if not set', 'acha wazi kama haijawekwa')}
            nullable
          />
        </>
      )}
      <NumberField
        id="pmpRetention"
        field={fields.retentionPercent}
        label={labels.retentionPercent}
        placeholder={lang('e.g. 10', 'mf. 10')}
        {...percent}
      />
      <NumberField
        field={fields.whtPercent}
        label={labels.whtPercent}
        placeholder={lang('e.g. 5', 'mf. 5')}
        {...percent}
      />
      {isNew && <TemplateField field={fields.templateId} />}
      <TextAreaField id="pmpDesc" field={fields.description} label={WORDS.description()} rows={3} wide />
      <FormNote>
        {lang(
          'A blank money field is recorded and reported as not set. It is not treated as zero.',
          'Kiasi kilichoachwa wazi hurekodiwa kuwa hakijawekwa. Hakihesabiwi kama sifuri.',
        )}
      </FormNote>
    </>
  );
}

/**
 * Asks for confirmation by name before the request. The boolean matters to the form, which closes
 * only when it is true and otherwise stays open.
 */
function deleteProject(project: Project): Promise<boolean> {
  const message = lang(
    `Delete ${project.name}, with its plan, priced work and site records?`,
    `Futa ${project.name}, pamoja na mpango, bei na kumbukumbu zake?`,
  );
  return runRequest({
    confirm: { message, danger: true, okText: WORDS.delete() },
    request: () => companyData.call('DELETE /teamwork/projects/:projectId', { params: project }),
    success: lang('Project deleted.', 'Mradi umefutwa.'),
  });
}

/**
 * Both branches end in the same shape, a result holding the project's id. An update uses the id it
 * already has, while a creation must take it from the reply.
 */
async function save(body: ProjectInput, stored?: Project) {
  return stored
    ? mapResult(
        await companyData.call('PUT /teamwork/projects/:projectId', { params: stored, body }),
        () => stored.projectId,
      )
    : mapResult(await companyData.call('POST /teamwork/projects', { body }), ({ project }) => project.projectId);
}

/**
 * Unwraps the reply to the bare project, the shape that `projectValues` accepts when the form
 * reads the record again.
 */
const readProject = async (projectId: string) =>
  mapResult(
    await companyData.call('GET /teamwork/projects/:projectId', { params: { projectId } }),
    ({ project }) => project,
  );

/**
 * `finish` is called on two paths, after a save and after a deletion, and not when the dialog is
 * cancelled.
 */
function ProjectForm({ stored, finish }: { stored: Project | undefined; finish: () => void }) {
  const initial = projectValues(stored);
  const form = useForm({
    initial,
    record: editedRecord(readProject, 'projectId', stored, projectValues),
    submit: (values) => save(inputOf(values, stored), stored),
    failure: refusedAs(
      stored
        ? lang('Could not save the project', 'Imeshindwa kuhifadhi mradi')
        : lang('Could not create the project', 'Imeshindwa kuunda mradi'),
    ),
    // `initial` still holds the values the dialog opened with, so the message after an edit can
    // compare them with what was submitted.
    onSaved(projectId, values) {
      toast(stored ? savedKeeping(initial, values, figureLabels()) : lang('Project created.', 'Mradi umeundwa.'));
      selectProject(projectId);
      finish();
    },
  });
  // Undefined for a new project, so the footer has no delete button. `finish` runs only if
  // `deleteProject` resolves to true.
  const remove = stored && (
    <Button variant="ghost" icon={Trash2} onClick={async () => (await deleteProject(stored)) && finish()}>
      {WORDS.delete()}
    </Button>
  );
  return (
    <FormDialog
      form={form}
      size="large"
      title={stored ? editTitle(stored.name) : PROJECT_WORDS.newProject()}
      footer={remove}
    >
      <ProjectFields fields={form.fields} isNew={!stored} />
    </FormDialog>
  );
}

/**
 * Resolves once the dialog has closed. A cancelled dialog gives no true, and the shared project
 * list is then left alone.
 */
export async function openProjectForm(stored?: Project): Promise<void> {
  if (await openDialog<boolean>((close) => <ProjectForm stored={stored} finish={() => close(true)} />))
    announceProjects();
}
