/*
 * A button that shows whether a text field holds a file, and opens a dialog whose result is
 * written back to that field on submit.
 */
import { Check, Paperclip } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FilesField } from './files-field.tsx';

/** One file of a row in a form, which has no room for a drop zone of its own. */
export function AttachButton({ title, field }: { title: string; field: Field<string> }) {
  const attach = () =>
    openFormDialog({
      title,
      size: 'small',
      submitLabel: lang('Done', 'Tayari'),
      initial: { files: field.value ? [field.value] : [] },
      // The dialog works with a list, the field with one string. An emptied list gives '', so
      // removing the file in the dialog clears the field.
      submit: ({ files: [file = ''] }) => succeed(file),
      onSaved: (file) => (field.value = file),
      body: ({ fields }) => <FilesField single label={lang('Photo or PDF', 'Picha au PDF')} field={fields.files} />,
    });
  return (
    <Button icon={field.value ? Check : Paperclip} onClick={attach}>
      {field.value ? lang('Attached', 'Imeambatishwa') : lang('Attach', 'Ambatisha')}
    </Button>
  );
}
