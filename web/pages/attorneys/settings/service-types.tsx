/*
 * Lists the firm's service types and opens one dialog to add or edit them. The list reads the
 * shared serviceTypes resource, and its button and row action both lead to the same editor, with
 * or without a record. The editor turns the milestone template into text with one step per line
 * and back into an array on submit.
 */
import { Plus } from 'lucide-preact';
import type { ServiceType } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { firm, serviceTypes } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { serviceCategories } from '../labels/terms.ts';

/**
 * Serves as both the starting values and the mapper given to editedRecord, so the two share one
 * shape. Called without a type it yields a blank form in category 'other'.
 */
const valuesOf = (type?: ServiceType) => ({
  name: shownName(type?.name),
  category: type?.category ?? 'other',
  steps: type?.milestoneTemplate?.join('\n') ?? '',
});

/**
 * Passing a type means edit and passing none means create; the title, the id in the body and the
 * updates flag all follow from that one argument.
 */
function openServiceTypeEditor(type?: ServiceType) {
  return openFormDialog({
    title: type ? lang('Edit service type', 'Hariri aina ya huduma') : lang('New service type', 'Aina mpya ya huduma'),
    initial: valuesOf(type),
    record: editedRecord(serviceTypes, 'serviceTypeId', type, valuesOf),
    submit({ name, category, steps }) {
      // An empty array flattens to nothing, so blank lines vanish while the others are trimmed:
      // 'Intake\n\n Filing ' becomes ['Intake', 'Filing'].
      const milestoneTemplate = steps.split('\n').flatMap((line) => line.trim() || []);
      // With no type the serviceTypeId is undefined and updates is false, which marks the call as
      // a creation.
      return firm.call('POST /attorneys/service-types', {
        body: { name, category, milestoneTemplate, serviceTypeId: type?.serviceTypeId },
        updates: !!type,
      });
    },
    success: lang('Service type saved', 'Aina ya huduma imehifadhiwa'),
    failure: firmFailure(),
    body: ({ fields }) => (
      <>
        <TextField required field={fields.name} label={WORDS.name()} />
        <SelectField field={fields.category} label={WORDS.category()} options={serviceCategories.options()} />
        <TextAreaField
          wide
          rows={7}
          field={fields.steps}
          label={lang('Progress steps', 'Hatua za maendeleo')}
          hint={lang(
            'One on each line. A new case of this type starts with them.',
            'Moja kwa kila mstari. Shauri jipya la aina hii huanza nazo.',
          )}
        />
      </>
    ),
  });
}

/**
 * Takes no settings although the settings screen passes them to its panes, because the rows come
 * from serviceTypes.
 */
export function ServiceTypeList() {
  const add = { label: lang('New service type', 'Aina mpya ya huduma'), run: () => void openServiceTypeEditor() };
  return (
    <RecordList<ServiceType>
      source={serviceTypes}
      rowKey={(type) => type.serviceTypeId}
      actions={
        <Button variant="primary" icon={Plus} onClick={add.run}>
          {add.label}
        </Button>
      }
      empty={lang('No service types yet.', 'Bado hakuna aina za huduma.')}
      columns={[
        textColumn(WORDS.name(), (type) => shownName(type.name), { strong: true }),
        textColumn(WORDS.category(), (type) => serviceCategories.label(type.category)),
        numberColumn(lang('Progress steps', 'Hatua za maendeleo'), (type) => type.milestoneTemplate?.length ?? 0),
      ]}
      rowActions={(type) => [{ label: WORDS.edit(), run: () => void openServiceTypeEditor(type) }]}
    />
  );
}
