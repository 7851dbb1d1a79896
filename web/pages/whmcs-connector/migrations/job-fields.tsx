import { lang } from '#core/language.ts';
import type { Fields } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';

export const BLANK_JOB = { label: '', whmcsClientId: '' };

export const notCreated = () => lang('Could not create the job', 'Imeshindwa kuunda kazi');

export function JobFields({ fields }: { fields: Fields<typeof BLANK_JOB> }) {
  return (
    <>
      <TextField field={fields.label} label={lang('Job label', 'Jina la kazi')} />
      <TextField
        field={fields.whmcsClientId}
        label={lang('WHMCS client number', 'Namba ya mteja WHMCS')}
        inputMode="numeric"
      />
    </>
  );
}
