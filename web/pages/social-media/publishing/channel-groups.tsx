/*
 * Keeps named groups of social media accounts and lets the user pick one in a dialog. The list
 * lives in two places: a copy on the device, which the dialog draws from at once, and a server
 * preference, which is read when the dialog shows. Editing and deleting build a whole new list and
 * pass it through one save path, which reads the server first and writes the device copy only
 * after the server has accepted. Editing stays locked until the server's list has been read, while
 * choosing a group works without it.
 */
import { Pencil, Plus, Trash2 } from 'lucide-preact';
import type { ChannelGroup, SocialConnection } from '#contract/social-media/connection.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { saveEntries } from '#core/saves/save-entries.ts';
import { outlivesFullDevice, tenantJson } from '#core/storage/tenant-storage.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { profileLabel } from '../connections/providers.tsx';
import { socialData } from '../social-data.ts';

/**
 * Reading and writing must use the same key, since the server files the whole list as one
 * preference under it.
 */
const KEY = 'channel_groups';

const stored = outlivesFullDevice(tenantJson<ChannelGroup[]>('vexla_sm_groups_'));
/**
 * Read anew at each call, so that a list written a moment ago is the one drawn or edited. A device
 * without a stored list counts as having no groups.
 */
const groups = () => stored.read() ?? [];

const readGroups = () => socialData.call('GET /social-media/preferences', { query: { key: KEY } });

const sendGroups = (value: ChannelGroup[]) =>
  socialData.call('PUT /social-media/preferences', { body: { key: KEY, value } });

/** The list is sent whole, so that a colleague's groups are read first. */
async function saveGroups(mine: ChannelGroup[]) {
  // Taken before the request goes out: the difference between this and `mine` is what tells which
  // groups the user changed.
  const before = groups();
  return saveEntries({
    before,
    mine,
    idField: 'name',
    // An empty or absent server list falls back to the device's list. With two groups on the
    // device and `[]` on the server, the change is put on those two instead of on nothing. A
    // failed read passes through as a failure.
    read: async () =>
      mapResult(await readGroups(), ({ value }) => (Array.isArray(value) && value.length > 0 ? value : before)),
    async send(value) {
      const result = await sendGroups(value);
      // Written only after the server accepted, so a refused save leaves the device's list as it
      // was.
      if (result.ok) stored.write(value);
      return result;
    },
  });
}

/** Read once for a page. The longer list stands, and a device that alone has groups hands them to the server. */
const inStep = createResource(async () => {
  // A failed read is returned as it is, which leaves `inStep` without data and the edit buttons
  // locked.
  const result = await readGroups();
  const value = result.ok && result.data.value;
  // Covers a failed read as well as a preference that holds no list; neither touches the device's
  // copy.
  if (!Array.isArray(value)) return result;
  // Only the lengths are compared. With 3 groups on the server and 2 here, the server's list
  // replaces the device's; with 2 on both sides, both stay as they are.
  if (value.length > groups().length) stored.write(value);
  else if (value.length === 0 && groups().length > 0) void sendGroups(groups());
  // The groups themselves are read through `groups()`, so an empty object is enough to mark the
  // reading as done.
  return succeed({});
});

/** Until the server's list has been read, a save could overwrite it. The device's groups can still be chosen. */
const isLocked = () => !inStep.data;

/**
 * Without a position the index is one past the end, so `group` is undefined and the form becomes
 * one for a new group.
 */
function editGroup(accounts: readonly SocialConnection[], position = groups().length) {
  const group = groups()[position];
  return openFormDialog({
    // `saveGroups` puts only what was changed on the stored list.
    // oxlint-disable-next-line vexla/edited-forms-name-their-record
    title: group ? lang('Edit group', 'Hariri kundi') : lang('New group', 'Kundi jipya'),
    columns: 1,
    initial: group ?? { name: '', connectionIds: [] },
    // One call serves both cases: with 3 groups, position 1 replaces the second, while position 3
    // finds nothing to remove and appends a fourth. A name of spaces only falls back to the
    // group's former name, which is why the field is required just for a new group.
    submit: ({ name, connectionIds }) =>
      saveGroups(groups().toSpliced(position, 1, { name: name.trim() || (group?.name ?? ''), connectionIds })),
    body: ({ fields }) => (
      <>
        <TextField
          autoFocus
          required={!group}
          field={fields.name}
          label={lang('Group name', 'Jina la kundi')}
          placeholder={lang('Shop, Offers, Church', 'Duka, Ofa, Kanisa')}
        />
        <CheckboxGroupField
          layout="column"
          field={fields.connectionIds}
          label={lang('Channels', 'Akaunti')}
          options={accounts.map((account) => ({
            value: account.connectionId,
            label: profileLabel(account),
          }))}
        />
      </>
    ),
  });
}

/**
 * The position tells which entry goes; the name is used for the question alone.
 */
async function deleteGroup({ name }: ChannelGroup, position: number): Promise<void> {
  if (!(await vxConfirm(lang(`Delete group “${name}”?`, `Futa kundi “${name}”?`), { danger: true }))) return;
  // `toSpliced` copies, so the present list stays whole for the comparison in `saveGroups`.
  await runRequest({ request: () => saveGroups(groups().toSpliced(position, 1)) });
}

interface GroupListProps {
  accounts: readonly SocialConnection[];
  choose: (group: ChannelGroup) => void;
}

function GroupList({ accounts, choose }: GroupListProps) {
  // The hint for an empty list is left to `GroupManager`, which shows it only when the server has
  // answered.
  if (groups().length === 0) return null;
  return (
    <ItemList>
      {groups().map((group, position) => (
        <Item
          title={group.name}
          detail={lang(counted(group.connectionIds.length, 'channel'), `Akaunti ${group.connectionIds.length}`)}
          trailing={
            <Row gap="tight" wrap={false}>
              <Button size="small" onClick={() => choose(group)}>
                {lang('Select', 'Chagua')}
              </Button>
              <IconButton
                size="small"
                icon={Pencil}
                disabled={isLocked()}
                label={WORDS.edit()}
                onClick={() => editGroup(accounts, position)}
              />
              <IconButton
                size="small"
                icon={Trash2}
                disabled={isLocked()}
                label={WORDS.delete()}
                onClick={() => deleteGroup(group, position)}
              />
            </Row>
          }
        />
      ))}
    </ItemList>
  );
}

function GroupManager(props: GroupListProps) {
  const newGroup = (
    <Button icon={Plus} disabled={isLocked()} onClick={() => editGroup(props.accounts)}>
      {lang('New group', 'Kundi jipya')}
    </Button>
  );
  // The list stands outside `Loaded`, so the device's groups can be chosen while the server is
  // still being read or when that failed.
  return (
    <Dialog flush id="smGroupOverlay" title={lang('Channel groups', 'Makundi ya akaunti')} footer={newGroup}>
      <GroupList {...props} />
      <Loaded resource={inStep}>
        {() =>
          groups().length === 0 && (
            <EmptyState compact>
              {lang('A group ticks several accounts in one step.', 'Kundi huchagua akaunti kadhaa kwa mara moja.')}
            </EmptyState>
          )
        }
      </Loaded>
    </Dialog>
  );
}

export function chooseChannelGroup(accounts: readonly SocialConnection[]): Promise<ChannelGroup | undefined> {
  // Choosing a group closes the dialog with it; the promise gives undefined when none was chosen.
  return openDialog<ChannelGroup>((choose) => <GroupManager accounts={accounts} choose={choose} />);
}
