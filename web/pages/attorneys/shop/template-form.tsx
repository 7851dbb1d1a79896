/*
 * Builds the dialog in which a firm creates or edits a document template: its facts, its interview
 * questions and the text the answers go into. valuesOf turns a stored template, or the defaults
 * for a new one, into form values; the dialog's submit turns them back into a template body and
 * hands it to saveTemplate, which posts it. Values without a field in the form travel along, so
 * that a save sends them back as they were. Sample files take a separate path: they upload as soon
 * as they are chosen and need the id of a template that is already stored.
 */
import { Upload } from 'lucide-preact';
import type { TemplateBody } from '#contract/attorneys/shop/shop-requests.ts';
import type { DocTemplate, InterviewField } from '#contract/attorneys/shop/shop.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField, SwitchField } from '#ui/form/tick-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { countries } from '../labels/terms.ts';
import { uploadInTurn } from '../stored-files.ts';
import { docTemplates, templateOf } from './shop-data.ts';

/**
 * Shared by the upload, which sends this many, and by the message that names the rest, so the two
 * can't drift apart.
 */
const MOST_SAMPLES = 5;

/**
 * The keys are the values stored as a question's type. 'text' has to stay among them, because
 * questionOf falls back to it.
 */
const answerTypes = vocabulary<string>({
  text: ['Short text', 'Maandishi mafupi'],
  textarea: ['Long text', 'Maandishi marefu'],
  number: ['Number', 'Namba'],
  date: ['Date', 'Tarehe'],
});

/**
 * Fills the gaps in a stored question, so that each row of the form has a label, a type and a tick
 * to bind to. The key and any further properties pass through in rest and so survive a save. For
 * example { key: 'amount' } becomes { key: 'amount', label: '', type: 'text', required: false }.
 */
const questionOf = ({ label = '', type = 'text', required = false, ...rest }: InterviewField) => ({
  ...rest,
  label,
  type,
  required,
});
type Question = ReturnType<typeof questionOf>;

/**
 * A function, so that lang runs when a form opens and not once when the module loads. The two keys
 * are the ones usualBody writes as {{partyName}} and {{details}}; rename a key there as well as
 * here, or its answer has no place in the text.
 */
const usualQuestions = (): InterviewField[] => [
  { key: 'partyName', label: lang('Party name', 'Jina la mhusika'), type: 'text', required: true },
  { key: 'details', label: lang('Details', 'Maelezo'), type: 'textarea', required: true },
];

const usualBody = () =>
  lang(
    'DOCUMENT\n\nParty: {{partyName}}\n\nDetails:\n{{details}}\n\nThis document is a draft and is not legal advice.',
    'WARAKA\n\nMhusika: {{partyName}}\n\nMaelezo:\n{{details}}\n\nWaraka huu ni rasimu na si ushauri wa kisheria.',
  );

/** The whole template, so that a small change keeps all the rest. */
export function saveTemplate(template: TemplateBody) {
  const { templateId, title, slug, description, bodyTemplate, promptPack, sortOrder } = template;
  // These defaults replace only undefined. A price of 0 and an active of false pass through, so a
  // template that is hidden from the shop stays hidden after a save.
  const { jurisdiction, priceTzs = 0, interviewSchema = { fields: [] }, active = true } = template;
  const optional = {
    slug: slug || undefined,
    description: description || undefined,
    bodyTemplate,
    promptPack,
    sortOrder,
  };
  // One route both creates and edits: a templateId makes it an update, and updates says which of
  // the two it is. An empty jurisdiction counts as a missing one and becomes 'TZ'.
  return firm.call('POST /attorneys/doc-templates', {
    body: { ...optional, templateId, title, jurisdiction: jurisdiction || 'TZ', priceTzs, interviewSchema, active },
    updates: !!templateId,
  });
}

/**
 * Cuts the list at the same place as the upload does, from the other side. Of seven files the
 * first five are sent and the last two are named here; with five or fewer the slice is empty and
 * so is the answer, which the success message then filters out.
 */
function leftOutText(files: readonly File[]): string {
  const names = files.slice(MOST_SAMPLES).map(({ name }) => name);
  const [english, swahili] = [`at most ${MOST_SAMPLES} at a time`, `yasizidi ${MOST_SAMPLES} kwa mara moja`];
  return names.length > 0
    ? lang(`Left out, ${english}: ${names.join(', ')}`, `Yaliyoachwa, ${swahili}: ${names.join(', ')}`)
    : '';
}

function Samples({ templateId }: { templateId: string }) {
  const upload = (files: File[]) =>
    runRequest({
      // Renames the file's properties to the ones this route takes and puts the type in front of
      // the base64 text, as in data:image/png;base64, followed by the content.
      request: () =>
        uploadInTurn(files.slice(0, MOST_SAMPLES), ({ fileName: name, contentType: mimeType, fileData }) =>
          firm.call('POST /attorneys/doc-templates/:templateId/samples', {
            params: { templateId },
            body: { name, mimeType, dataBase64: `data:${mimeType};base64,${fileData}` },
          }),
        ),
      success: [lang('Sample documents uploaded', 'Nyaraka za mfano zimepakiwa'), leftOutText(files)]
        .filter(Boolean)
        .join('. '),
      failure: firmFailure(lang('Upload failed', 'Imeshindwa kupakia')),
    });
  return (
    <Row>
      <ChooseFiles multiple accept=".pdf,image/*" onFiles={upload}>
        {(open) => (
          <Button size="small" icon={Upload} onClick={open}>
            {lang('Upload samples', 'Pakia mifano')}
          </Button>
        )}
      </ChooseFiles>
      {templateOf(templateId)?.samples?.map(({ name }) => (
        <Badge>{name}</Badge>
      ))}
    </Row>
  );
}

function Questions({ field }: { field: Field<Question[]> }) {
  // Each text serves twice, as column header and as the aria-label of the cells below it, since
  // the fields in the cells have no visible label.
  const [question, key, needed] = [lang('Question', 'Swali'), lang('Key', 'Ufunguo'), lang('Required', 'Lazima')];
  return (
    <RowsField
      wide
      reorder
      field={field}
      label={lang('Interview', 'Maswali')}
      addLabel={lang('Add question', 'Ongeza swali')}
      newRow={() => questionOf({ key: '' })}
      columns={[
        { header: question, cell: (row) => <TextField required aria-label={question} field={row.label} /> },
        { header: key, cell: (row) => <TextField required aria-label={key} field={row.key} /> },
        {
          header: WORDS.type(),
          cell: (row) => <SelectField aria-label={WORDS.type()} field={row.type} options={answerTypes.options()} />,
        },
        { header: needed, width: '5rem', cell: (row) => <CheckboxField aria-label={needed} field={row.required} /> },
      ]}
    />
  );
}

/**
 * Serves both as the dialog's initial values and as the way editedRecord reads a record, so both
 * give the form the same shape.
 */
function valuesOf(stored?: DocTemplate) {
  const { title = '', slug = '', description = '', jurisdiction = 'TZ', priceTzs = 0, active = true } = stored ?? {};
  // Only a new template gets the usual questions. A stored one without any keeps an empty list;
  // otherwise opening and saving it would add questions nobody asked for. The body below follows
  // the same rule.
  const questions = (stored ? (stored.interviewSchema?.fields ?? []) : usualQuestions()).map(questionOf);
  const body = (stored ? stored.bodyTemplate : usualBody()) ?? '';
  // Neither has a field in the form. They are carried so that submit finds them among the facts
  // and saveTemplate sends them again.
  const { promptPack, sortOrder } = stored ?? {};
  return { title, slug, description, jurisdiction, priceTzs, active, questions, body, promptPack, sortOrder };
}

export function openTemplateForm(stored?: DocTemplate) {
  return openFormDialog({
    size: 'large',
    title: stored ? lang('Edit template', 'Hariri kiolezo') : lang('New template', 'Kiolezo kipya'),
    initial: valuesOf(stored),
    record: editedRecord(docTemplates, 'templateId', stored, valuesOf, { entries: { questions: 'key' } }),
    // A body that is empty or only white space is replaced by before.body. Any other body is sent
    // untrimmed, so its own line breaks at the start and end are kept.
    submit: ({ questions: fields, body, ...facts }, before) =>
      saveTemplate({
        templateId: stored?.templateId,
        ...facts,
        interviewSchema: { fields },
        bodyTemplate: body.trim() ? body : before.body,
      }),
    success: lang('Template saved', 'Kiolezo kimehifadhiwa'),
    failure: firmFailure(),
    // Samples appear only for a stored template, because their upload route has the templateId in
    // its path.
    body: ({ fields }) => (
      <>
        <TextField required field={fields.title} label={lang('Title', 'Kichwa')} />
        <TextField field={fields.slug} label={lang('Web address', 'Anwani ya mtandao')} />
        <MoneyField min={0} field={fields.priceTzs} label={WORDS.price()} />
        <SelectField field={fields.jurisdiction} label={lang('Jurisdiction', 'Nchi')} options={countries.options()} />
        <TextField wide field={fields.description} label={WORDS.description()} />
        <Questions field={fields.questions} />
        <TextAreaField
          wide
          rows={9}
          field={fields.body}
          label={lang('Document text', 'Maandishi ya waraka')}
          hint={lang('Write {{key}} where an answer goes.', 'Andika {{ufunguo}} mahali pa jibu.')}
        />
        <SwitchField field={fields.active} label={lang('Shown in the shop', 'Kinaonekana dukani')} />
        {stored && <Samples templateId={stored.templateId} />}
      </>
    ),
  });
}
