/*
 * Runs the dialog that hands the workspace to another member. Opening it creates a resource for
 * the member list, which is turned into select options without the signed-in user. The chosen
 * option's value is the form's single field, and submitting posts it as the new owner. A refusal
 * comes back as text for the form, while a success shows a message and schedules a page reload.
 */
import type { WorkspaceUser } from '#contract/tenants/workspace-requests.ts';
import { lang } from '#core/language.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { failureText, mapResult, messageOr, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { tryAgainText } from '../frame/try-again-text.ts';

/**
 * Keeps the success message, which announces the reload, on screen for two seconds before the page
 * goes.
 */
const RELOAD_AFTER_MS = 2000;

function optionOf({ id, userId, displayName, fullName, name, email = '' }: WorkspaceUser): Option {
  const shownName = displayName || fullName || name || email || lang('Unknown', 'Hajulikani');
  return { value: id ?? userId ?? '', label: `${shownName} (${email})` };
}

async function readColleagues(): Promise<Result<Option[]>> {
  const ownId = actor.peek()?.userId;
  return mapResult(await companyData.call('GET /tenants/users'), (reply) => {
    const users = rowsOf(reply, 'users', 'data');
    // A row may carry its user under either key, so one match is enough to drop it: with own id
    // u7, a row with id m1 and userId u7 goes.
    return users.filter(({ id, userId }) => ![id, userId].includes(ownId)).map(optionOf);
  });
}

export function openTransferOwnershipModal() {
  // Created here and not inside body, so every render of one dialog shares the same read, and the
  // next opening gets its own.
  const colleagues = createResource(readColleagues);
  return openFormDialog({
    id: 'transfer-ownership-modal',
    size: 'small',
    danger: true,
    title: lang('Transfer ownership', 'Hamisha umiliki'),
    description: lang(
      'The new owner gets full control. Only they can hand it back.',
      'Mmiliki mpya anapata mamlaka yote. Ni yeye pekee anayeweza kuurudisha.',
    ),
    initial: { newOwnerId: '' },
    async submit({ newOwnerId }) {
      const result = await companyData.call('POST /tenants/transfer-ownership', { body: { newOwnerId } });
      // The unreachable text stands after the spread, so it wins over a key of that name from
      // messageOr.
      return result.ok
        ? result
        : failureText(result, {
            ...messageOr(lang('Failed to transfer ownership.', 'Imeshindwa kuhamisha umiliki.')),
            unreachable: tryAgainText(),
          });
    },
    submitLabel: lang('Transfer ownership', 'Hamisha umiliki'),
    success: lang('Ownership transferred successfully. Reloading...', 'Umiliki umehamishwa. Inapakia upya...'),
    // The callback only sets the timer and returns, so the dialog does not wait for the reload.
    onSaved: () => setTimeout(() => void leaveUnasked(() => location.reload()), RELOAD_AFTER_MS),
    // The select is built only from loaded options. Its field starts as an empty string, which is
    // why it carries a required message.
    body: ({ fields }) => (
      <Loaded
        resource={colleagues}
        loading={<Text tone="neutral">{lang('Loading team members...', 'Inapakia wanatimu...')}</Text>}
        failed={lang('Failed to load team members', 'Imeshindwa kupakia wanatimu')}
      >
        {(options) => (
          <SelectField
            id="transfer-owner-select"
            field={fields.newOwnerId}
            required={lang('Please select a team member.', 'Tafadhali chagua mwanatimu.')}
            label={lang('New owner', 'Mmiliki mpya')}
            placeholder={lang('Select a team member...', 'Chagua mwanatimu...')}
            options={options}
          />
        )}
      </Loaded>
    ),
  });
}
