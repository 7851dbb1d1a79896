/*
 * Builds the menu entries for one group, used by the rows of the list and by the group's drawer.
 * An entry whose right mfCan refuses leaves a false value in the array, which the return type
 * allows for. Deleting asks for confirmation first, and whyNotDeleted words a refusal.
 */
import type { Group } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { mfCan } from '../access.ts';
import { historyAction } from '../audit/history-action.ts';
import { errorAndReason, lendingData } from '../lending-data.ts';

function whyNotDeleted(failure: Failure): string {
  // The whole answer is searched as text, so it doesn't matter which field holds the code or the
  // sentence. Without data the result is undefined, which neither pattern matches.
  const said = JSON.stringify(failure.data);
  // Tested before the status, so that a 403 which speaks of members still tells the person what to
  // do first.
  if (/group_has_members|member\(s\)/i.test(said)) {
    return lang(
      'Cannot delete a group that has members. Remove the members first.',
      'Huwezi kufuta kikundi chenye wanachama. Ondoa wanachama kwanza.',
    );
  }
  if (failure.status !== 403 && !/privileged/i.test(said)) return failureText(failure, errorAndReason());
  return lang(
    'You are not allowed to delete groups (directors/owner only).',
    'Huna ruhusa ya kufuta kikundi (wakurugenzi/owner pekee).',
  );
}

function deleteGroup({ groupId, groupName }: Group) {
  const message = lang(`Send the group ${groupName} to Trash?`, `Tuma kikundi ${groupName} kwenye Tupio?`);
  return runRequest({
    confirm: { message, okText: WORDS.delete(), danger: true },
    request: () => lendingData.call('DELETE /mf/groups/:groupId', { bare: true, params: { groupId } }),
    success: lang('Group moved to Trash.', 'Kikundi kimehamishiwa Tupio.'),
    failure: whyNotDeleted,
  });
}

export function groupActions(group: Group, onDeleted?: () => void): OptionalItems<Action> {
  // A function, because groupActions runs for each row: the form is imported when an entry is
  // chosen, not when the menu is built.
  const forms = () => import('./group-form.tsx');
  const mayManage = mfCan('manage_clients');
  return [
    mayManage && {
      label: lang('Add member', 'Ongeza mwanachama'),
      run: async () => void (await forDialog(forms()))?.addMember(group),
    },
    mayManage && { label: WORDS.edit(), run: async () => void (await forDialog(forms()))?.editGroup(group) },
    historyAction({ title: group.groupName, entityIds: [group.groupId] }),
    mfCan('delete_group') && {
      label: WORDS.delete(),
      danger: true,
      // onDeleted runs only after a deletion with a truthy result. The drawer passes its own close
      // here, while the list passes nothing.
      run: async () => (await deleteGroup(group)) && onDeleted?.(),
    },
  ];
}
