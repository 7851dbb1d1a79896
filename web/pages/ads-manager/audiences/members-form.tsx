/*
 * Opens the dialog that uploads people into one audience. The pasted text stays one string in the
 * form, and `readMembers` turns it into members for the check, the upload and the fallback count,
 * so the three can't differ.
 */
import { lang } from '#core/language.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { adsData } from '../ads-data.ts';
import { worded } from '../frame/failures.ts';
import { readMembers } from './audience-rules.ts';

export function openMembersForm({ audienceId, name }: { audienceId: string; name: string }) {
  return openFormDialog({
    title: `${lang('Add members', 'Ongeza watu')} · ${name}`,
    columns: 1,
    submitLabel: lang('Upload', 'Pakia'),
    initial: { lines: '' },
    // One usable line is enough to pass. Lines without an e-mail or phone are left out of the
    // upload and don't block it.
    validate: ({ lines }) => ({
      lines:
        readMembers(lines).length === 0 &&
        lang('Add at least one e-mail address or phone number.', 'Weka angalau barua pepe moja au namba ya simu.'),
    }),
    submit: ({ lines }) =>
      worded(
        adsData.call('POST /ads-manager/audiences/:audienceId/members', {
          params: { audienceId },
          body: { members: readMembers(lines) },
        }),
      ),
    success: ({ dryRun, hashed, added = 0 }, { lines }) => {
      // If the reply gives no `hashed`, the lines are counted again here; the three lines of the
      // placeholder would give 3.
      const count = hashed ?? readMembers(lines).length;
      // A dry run must not read as an upload, so it tells what was prepared instead of what was
      // added.
      return dryRun
        ? lang(
            `${count} member(s) prepared; nothing was sent while live publishing is off`,
            `Watu ${count} wameandaliwa; hawajatumwa kwa kuwa uchapishaji umezimwa`,
          )
        : lang(`${added} member(s) added`, `Watu ${added} wameongezwa`);
    },
    body: ({ fields }) => (
      <TextAreaField
        label={lang('Members', 'Watu')}
        hint={lang(
          'One person a line. Details are hashed before they reach the platform.',
          'Mtu mmoja kila mstari. Taarifa hufichwa kabla ya kufika jukwaani.',
        )}
        placeholder={'asha@example.com, +255 754 100 200, Asha, Mrisho\njuma@example.com\n0713 552 890'}
        rows={8}
        field={fields.lines}
      />
    ),
  });
}
