/*
 * Opens a dialog with the people of one audience group, from which contacts can be moved to the
 * trash one by one or in bulk. The group is looked up in the shared audienceGroups data by its
 * key, and its people get row keys that double as contact ids wherever they have one. Ticking and
 * trashing are limited to those with an id, and both trash functions ask for confirmation before
 * they send anything.
 */
import { useSignal } from '@preact/signals';
import { type AudiencePerson, phoneOf } from '#contract/messaging/audience.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { audienceGroups } from '#features/audience/audience-groups.ts';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';

/**
 * A person with a row key, needed because not everyone in a group has an id.
 */
type Member = AudiencePerson & { key: string };

/**
 * Sends all ids in one request. The result tells the caller whether to clear the ticks.
 */
function trashMany(contactIds: string[]): Promise<boolean> {
  const message = lang(
    `Move ${counted(contactIds.length, 'contact')} to Trash?\n\nThey stop receiving campaigns straight away and can be restored from CRM > Trash for 30 days.`,
    `Hamishia anwani ${contactIds.length} Tupioni?\n\nZitaacha kupokea kampeni mara moja na zinaweza kurejeshwa kutoka CRM > Tupio kwa siku 30.`,
  );
  return runRequest({
    confirm: { message, danger: true },
    request: () => messagingData.call('POST /crm/contacts/bulk-delete', { body: { contactIds } }),
    // Reports the number the server says it deleted, which can differ from the number ticked; a
    // missing number reads as 0.
    success: ({ deleted = 0 }) =>
      lang(`Moved ${deleted} contact(s) to Trash`, `Anwani ${deleted} ${haveBeen(deleted, 'hamishiwa')} Tupioni`),
    failure: failedWith({ opening: lang('Delete failed: ', 'Imeshindwa kufuta: ') }),
  });
}

function trashOne(contactId: string): Promise<boolean> {
  const message = lang(
    'Move this contact to Trash?\n\nIt stops receiving campaigns straight away and can be restored from CRM > Trash for 30 days.',
    'Hamishia anwani hii Tupioni?\n\nItaacha kupokea kampeni mara moja na inaweza kurejeshwa kutoka CRM > Tupio kwa siku 30.',
  );
  return runRequest({
    confirm: { message, danger: true },
    request: () => messagingData.call('DELETE /crm/contacts/:contactId', { params: { contactId } }),
    success: lang('Moved to Trash', 'Imehamishiwa Tupioni'),
    failure: failedWith({ opening: lang('Failed to delete: ', 'Imeshindwa kufuta: ') }),
  });
}

function GroupDetail({ groupKey }: { groupKey: string }) {
  const ticked = useSignal<ReadonlySet<string>>(new Set());
  // Looked up on every render, so the open dialog follows the shared data. If the group is gone,
  // the title falls back to a general one and the list is empty.
  const group = audienceGroups.data?.find(({ key }) => key === groupKey);
  // The position stands in for a missing id: a first person with id c7 and a second without one
  // get the keys c7 and 1. A key like 1 is not a contact id and must not reach the trash requests.
  const members = (group?.contacts ?? []).map((person, index) => ({ ...person, key: person.id ?? String(index) }));
  // Only the CRM's own contacts have an id there, and only they can go to its trash.
  const contactIds = members.flatMap(({ id }) => id ?? []);
  const trashLabel = lang('Move to Trash', 'Hamishia Tupioni');

  return (
    <Dialog size="large" title={group?.label ?? lang('Contact Groups', 'Makundi ya Anwani')}>
      <RecordList<Member>
        source={partOf(audienceGroups, () => members)}
        rowKey={(member) => member.key}
        empty={lang('Nobody is in this group.', 'Hakuna mtu kwenye kundi hili.')}
        columns={[
          textColumn(WORDS.name(), (member) => member.name, { strong: true }),
          phoneColumn((member) => phoneOf(member), { phone: 'wide' }),
          textColumn(WORDS.email(), (member) => member.email, { phone: 'wide' }),
        ]}
        {...(contactIds.length > 0 && {
          selection: ticked,
          // Keeps persons without an id from being ticked. The bulk action depends on this,
          // because it sends row keys as contact ids.
          canSelect: ({ id }) => id !== undefined,
          actions: (
            <Button size="small" onClick={() => (ticked.value = new Set(contactIds))}>
              {lang('Tick all', 'Chagua wote')}
            </Button>
          ),
          bulkLabel: ({ length }) => lang(`${counted(length, 'contact')} selected`, `${length} wamechaguliwa`),
          bulkActions: (rows, untick) => [
            {
              label: trashLabel,
              danger: true,
              // The ticks are cleared only when trashMany gives true, so after a refusal or a
              // failure the same rows are still ticked for another try.
              run: async () => (await trashMany(rows.map(({ key }) => key))) && untick(),
            },
          ],
          // A row without an id gets false in place of the action.
          rowActions: ({ id }) => [id !== undefined && { label: trashLabel, danger: true, run: () => trashOne(id) }],
        })}
      />
    </Dialog>
  );
}

/**
 * Takes the key and not the group, so the dialog reads the current data itself.
 */
export function openGroupDetail(groupKey: string): Promise<void> {
  return openDialog(() => <GroupDetail groupKey={groupKey} />);
}
