/*
 * Shows a dialog in which the custom fields of one entity type are listed, added and removed. The
 * entity type given to openDefinitions passes unchanged to both halves: the form puts it into the
 * body of its POST, and the list uses it to choose which definitions to read. Additions and
 * removals both go out through manageData, and a removal asks for confirmation first. After a
 * successful save the form returns to its blank values while the dialog stays open, so several
 * fields can be added in one sitting.
 */
import type { CustomFieldDef } from '#contract/farming/labour/projects.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { codeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { manageData } from '../../store/farm-requests.ts';
import { FAILED } from '../labour-terms.ts';
import { commaList, sentFields } from '../sent-fields.ts';
import { useFieldDefs } from './custom-values.tsx';

/**
 * The keys are what the form submits as fieldType and what the list looks up again; beside each
 * stands its English and Swahili wording. Renaming a key would leave definitions stored under the
 * old one without an entry here.
 */
const fieldTypes = vocabulary({
  text: ['Text', 'Maandishi'],
  long_text: ['Long text', 'Maandishi marefu'],
  number: ['Number', 'Namba'],
  money: ['Money (TZS)', 'Fedha (TZS)'],
  date: ['Date', 'Tarehe'],
  flag: ['Yes / No', 'Ndiyo / Hapana'],
  select: ['Single select', 'Chaguo moja'],
  multi_select: ['Multi select', 'Chaguo nyingi'],
  duration: ['Duration (days)', 'Muda (siku)'],
});

/**
 * Supplies the wording in the dialog's title. The requests and the English description use the raw
 * key instead.
 */
const owners = vocabulary({ project: ['project', 'mradi'], worker: ['worker', 'mfanyakazi'] });

/**
 * Serves both as the starting values and as what the form is reset to after a save, so the two
 * cannot drift apart. The type starts at 'text', which gives the select a valid choice before the
 * user touches it.
 */
const BLANK = { fieldLabel: '', fieldLabelSw: '', fieldType: 'text', isRequired: false, options: '', defaultValue: '' };

function NewField({ entityType }: { entityType: string }) {
  const form = useForm({
    initial: BLANK,
    // Three values are taken out because they need their own handling. What stays in rest is
    // fieldLabelSw, fieldType and defaultValue, and these go through sentFields.
    submit({ options, fieldLabel, isRequired, ...rest }) {
      // The options are typed as one line, so 'red, yellow, green' becomes a list of three for
      // optionsJson. With no choices the key is absent from the body, because spreading false adds
      // nothing to an object.
      const choices = commaList(options);
      const body = {
        entityType,
        fieldLabel: fieldLabel.trim(),
        isRequired,
        ...sentFields(rest),
        ...(choices.length > 0 && { optionsJson: choices }),
      };
      return manageData.call('POST /contract-farming/custom-fields', { body });
    },
    failure: FAILED.action(),
    onSaved() {
      toast(lang('Field added', 'Sehemu imeongezwa'));
      form.reset(BLANK);
    },
  });
  // The guard receives a function, not a value, so it can read the form's dirty state when it
  // needs it and not just as it was at this render.
  useUnsavedGuard(() => form.dirty.value);
  const { fields } = form;
  const footer = (
    <Row justify="between">
      <CheckboxField label={lang('Required?', 'Ni lazima?')} field={fields.isRequired} />
      <SubmitButton of={form}>{lang('+ Add field', '+ Ongeza sehemu')}</SubmitButton>
    </Row>
  );
  return (
    <Form form={form} footer={footer}>
      <TextField
        label={lang('Field Label', 'Jina la Sehemu')}
        placeholder={lang('e.g. Soil type', 'mf. Aina ya udongo')}
        required={lang('Field label required', 'Jina la sehemu linahitajika')}
        field={fields.fieldLabel}
      />
      <TextField
        label={lang('Field Label (SW)', 'Jina kwa Kiswahili')}
        placeholder={lang('e.g. Aina ya udongo', 'mf. Aina ya udongo')}
        field={fields.fieldLabelSw}
      />
      <SelectField<string>
        label={lang('Field Type', 'Aina ya Sehemu')}
        options={fieldTypes.options()}
        field={fields.fieldType}
      />
      <TextField
        label={lang('Default value', 'Thamani ya kuanzia')}
        placeholder={lang('optional', 'si lazima')}
        field={fields.defaultValue}
      />
      <TextField
        label={lang('Options (comma for select / multi_select)', 'Machaguo (tenganisha kwa koma)')}
        placeholder={lang('red, yellow, green', 'nyekundu, njano, kijani')}
        wide
        field={fields.options}
      />
    </Form>
  );
}

/**
 * The request is wrapped in a function, so nothing is sent merely by building these options;
 * runRequest can hold it back until the question is answered.
 */
function removeField({ fieldDefId }: CustomFieldDef) {
  return runRequest({
    confirm: { message: lang('Remove this field?', 'Ondoa sehemu hii?'), danger: true },
    request: () => manageData.call('DELETE /contract-farming/custom-fields/:fieldDefId', { params: { fieldDefId } }),
    success: lang('Removed', 'Imeondolewa'),
    failure: FAILED.action(),
  });
}

/**
 * The list takes its rows from useFieldDefs alone; neither the form nor removeField hands it a
 * result. That call runs during rendering, so by the rules of hooks it has to stay unconditional.
 */
function Definitions({ entityType }: { entityType: string }) {
  return (
    <Dialog
      size="large"
      title={`${lang('Custom fields', 'Sehemu maalum')} — ${owners.label(entityType)}`}
      description={lang(
        `Define custom fields for ${entityType}. They appear in detail forms automatically.`,
        'Sehemu unazoongeza hapa zitaonekana kwenye fomu zenyewe.',
      )}
      footer={<CancelButton>{WORDS.close()}</CancelButton>}
    >
      <NewField entityType={entityType} />
      <RecordList<CustomFieldDef>
        heading={<h3>{lang('Defined fields', 'Sehemu zilizopo')}</h3>}
        search={false}
        source={useFieldDefs(entityType)}
        rowKey={({ fieldDefId }) => fieldDefId}
        columns={[
          textColumn(WORDS.name(), (def) => def.fieldLabel, { strong: true, detail: (def) => def.fieldLabelSw }),
          codeColumn(lang('Key', 'Ufunguo'), (def) => def.fieldKey),
          textColumn(WORDS.type(), (def) => fieldTypes.label(def.fieldType)),
          textColumn(lang('Required', 'Lazima'), (def) => (def.isRequired ? WORDS.yes() : WORDS.no())),
        ]}
        rowActions={(def) => [{ label: WORDS.remove(), run: () => removeField(def) }]}
        empty={lang('No custom fields defined yet.', 'Bado hakuna sehemu maalum.')}
      />
    </Dialog>
  );
}

/**
 * Accepts a plain string, but the title has wording just for 'project' and 'worker', so a new
 * entity type needs an entry in owners. The promise from openDialog is dropped, which means a
 * caller cannot wait for the dialog to close.
 */
export function openDefinitions(entityType: string): void {
  void openDialog(() => <Definitions entityType={entityType} />);
}
