/*
 * Edits the questions of an application form next to a preview of it. The draft belongs to the
 * caller and is changed by assigning to title.value and fields.value; the only state kept here is
 * the id of the selected question. Adding, changing and reordering each assign a new array, and
 * both the cards and the preview are drawn from that array, so the two cannot drift apart.
 */
import { Eye, Plus } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { GeneratedField } from '#contract/recruiting/library-requests.ts';
import type { FormField } from '#contract/recruiting/library.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { ApplicationField } from '#features/job-posting/application-field.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { fieldsOf, type Field } from '#ui/form/field.ts';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import {
  defaultFormTitle,
  FIELD_TYPES,
  hasOptions,
  newField,
  savedFields,
  withGeneratedFields,
  type FormDraft,
} from './form-draft.ts';
import { GenerateButton, type JobBrief, titleForAi } from './generate-button.tsx';
import { OrderedCards } from './ordered-cards.tsx';

/**
 * Questions answered by typing. Only these get a Placeholder input, as a choice, a file or a
 * consent has no text box to show one in.
 */
const TYPED_IN = new Set<FormField['type']>(['short_text', 'long_text', 'email', 'phone', 'url', 'number']);

function FieldEditor({ field, onChange }: { field: FormField; onChange: (changes: Partial<FormField>) => void }) {
  const { type } = field;
  // Connects one text property to an input. A property that is not set shows as empty, and a
  // change reports that property alone, for the caller to merge into the question.
  const text = (name: 'label' | 'placeholder' | 'helpText' | 'accept') => ({
    value: field[name] ?? '',
    onChange: (value: string) => onChange({ [name]: value }),
  });
  // Options are edited as one text and split at each line break without any tidying. Pressing
  // Enter after 'A' gives 'A' and an empty option; dropping the empty one here would take away the
  // new line before anything could be typed on it. savedFields does the tidying later.
  return (
    <Stack gap="small">
      <TextField label={lang('Label', 'Swali')} {...text('label')} />
      {TYPED_IN.has(type) && <TextField label={lang('Placeholder', 'Mfano wa jibu')} {...text('placeholder')} />}
      {hasOptions(field) && (
        <TextAreaField
          label={lang('Options, one on each line', 'Machaguo, moja kwa kila mstari')}
          value={field.options?.join('\n') ?? ''}
          onChange={(lines) => onChange({ options: lines.split('\n') })}
        />
      )}
      {type === 'file' && (
        <TextField
          label={lang('Accepted files', 'Mafaili yanayokubalika')}
          placeholder=".pdf,.docx,image/*"
          {...text('accept')}
        />
      )}
      {type !== 'section' && type !== 'consent' && (
        <TextField label={lang('Help text', 'Maelezo ya msaada')} {...text('helpText')} />
      )}
      {type !== 'section' && (
        <SwitchField
          label={lang('Required', 'Ni lazima')}
          value={field.required ?? false}
          onChange={(required) => onChange({ required })}
        />
      )}
    </Stack>
  );
}

/**
 * Draws the fields as savedFields would store them, so blank or repeated options do not appear
 * even while they are still in the draft. The inert wrapper keeps the sample inputs from taking
 * focus or clicks.
 */
function FormPreview({ title, fields }: FormDraft) {
  return (
    <div id="wz-form-preview" class="form-preview">
      <Badge tone="info" icon={Eye}>
        {lang('Live preview — what applicants see', 'Mwonekano — wanachoona waombaji')}
      </Badge>
      <div inert>
        <Card title={title}>
          {savedFields(fields).map((field) => (
            <ApplicationField key={field.fieldId} field={field} />
          ))}
          <Button variant="primary" fullWidth disabled>
            {lang('Submit application', 'Tuma maombi')}
          </Button>
        </Card>
      </div>
    </div>
  );
}

export function FormBuilder({ draft, brief }: { draft: Field<FormDraft>; brief: JobBrief }) {
  // Splits the draft into one field for each property, so that assigning to fields.value leaves
  // the title as it is.
  const { title, fields } = fieldsOf(draft);
  const [selectedId, setSelectedId] = useState('');
  // When no question has the selected id, as at the start or after that question was deleted, the
  // first one is selected. With an empty list this is undefined and no editor is drawn.
  const selected = fields.value.find(({ fieldId }) => fieldId === selectedId) ?? fields.value[0];
  const { jobTitle, jobDescription, requirements } = brief;

  /** A new question goes above a closing consent. */
  function add(type: FormField['type']) {
    const field = newField(type);
    // Position -1 inserts before the last entry, while Infinity is cut down to the length and
    // appends. A name and a consent become name, new question, consent; an empty list simply
    // receives the question.
    fields.value = fields.value.toSpliced(fields.value.at(-1)?.type === 'consent' ? -1 : Infinity, 0, field);
    // Selecting the new question opens its editor at once.
    setSelectedId(field.fieldId);
  }

  function changeSelected(changes: Partial<FormField>) {
    // Compares ids, not objects, because each change replaces the question with a new object. The
    // other questions keep theirs.
    fields.value = fields.value.map((field) =>
      field.fieldId === selected?.fieldId ? { ...field, ...changes } : field,
    );
  }

  // Leaves the draft untouched and only returns the result. GenerateButton receives the title, the
  // fields and the conversion as props, so applying the outcome is left to it.
  async function generate() {
    const body = { jobTitle: titleForAi(brief), jobDescription, requirements };
    const result = await hrData.call('POST /ai-agent/recruiting/generate-form', { body });
    // Renames title and fields to name and items; under their own names they would shadow the
    // draft's title and fields.
    return mapResult(result, ({ title: name, fields: items, sandboxNote }) => ({ name, items, sandboxNote }));
  }

  // The comparison by identity works because selected is taken out of the same array that the
  // cards are drawn from.
  const summary = (field: FormField) => (
    <button
      type="button"
      class="field-summary"
      aria-expanded={field === selected}
      onClick={() => setSelectedId(field.fieldId)}
    >
      <strong class="truncate">{field.label}</strong>
      <small class="muted">
        {FIELD_TYPES.label(field.type)}
        {field.required && ` · ${lang('Required', 'Ni lazima')}`}
      </small>
    </button>
  );

  // Generated questions go through withGeneratedFields, which sets them among the standard ones. A
  // title that is blank or only spaces shows the default title in the preview, the same text that
  // the name input has as its placeholder.
  return (
    <Grid align="start">
      <Stack>
        <Row>
          <Menu
            icon={Plus}
            label={lang('Add field', 'Ongeza sehemu')}
            actions={FIELD_TYPES.options().map(({ value, label }) => ({ label, run: () => add(value) }))}
          />
          <GenerateButton
            id="wz-form-ai"
            request={generate}
            success={lang('Form generated — edit as needed', 'Fomu imeundwa — irekebishe upendavyo')}
            name={title}
            entries={fields}
            entriesFrom={(generated: GeneratedField[]) => withGeneratedFields(generated)}
          />
        </Row>
        <TextField label={lang('Form name', 'Jina la fomu')} placeholder={defaultFormTitle(jobTitle)} field={title} />
        <OrderedCards
          id="wz-field-list"
          items={fields.value}
          onChange={(next) => (fields.value = next)}
          keyOf={({ fieldId }) => fieldId}
          selected={selected}
          onSelect={({ fieldId }) => setSelectedId(fieldId)}
          deleteLabel={lang('Delete field', 'Futa sehemu')}
          summary={summary}
          editor={selected && <FieldEditor field={selected} onChange={changeSelected} />}
        />
      </Stack>
      <FormPreview title={title.value.trim() || defaultFormTitle(jobTitle)} fields={fields.value} />
    </Grid>
  );
}
