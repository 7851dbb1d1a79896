import { lang } from '#core/language.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import type { EditorDescription } from '../documents/document-editor.tsx';
import { ScheduleFields } from './schedule-fields.tsx';

/** A document's editor, with the fields of its schedule under the totals. */
export function withSchedule({ More, ...editor }: EditorDescription): EditorDescription {
  return {
    ...editor,
    footerNote: undefined,
    More: ({ form }) => (
      <>
        <FieldSet legend={lang('Schedule', 'Ratiba')} columns={4}>
          <ScheduleFields
            field={form.fields.schedule}
            isStored={Boolean(editor.stored)}
            sends={editor.documentType === 'invoice'}
          />
        </FieldSet>
        {More && <More form={form} />}
      </>
    ),
  };
}
