/*
 * Changes many guests at once: gives the unpledged the committee's minimum pledge, moves guests
 * between groups, and adds a group to the event's settings. Guests are named to the server either
 * by their ids, when picked in the list, or by a group whose members the server works out. Each
 * action takes the open workspace for its event and params. The group that the list is narrowed
 * to, held in groupChoice, is the starting point for the group actions and is set to a newly added
 * group.
 */
import { COMMITTEE_GROUP, DEFAULT_GROUP, groupOf, type Guest, pledgeOf, slugOf } from '#contract/solvane/guest.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { eventData, saveSettings, signed, withWorkspace, type Workspace } from '../event-data.ts';
import { EVENT_WORDS, groupNamer, groupOptions } from '../words.ts';
import { groupChoice } from './guest-filters.ts';

type Moved = { moved?: number };
/**
 * Goes into the request body as it stands, so the server gets either ids or a group, not both.
 */
type Whom = { guestIds: string[] } | { guestGroup: string };

/**
 * A pledge of zero counts as none.
 */
const isUnpledged = (guest: Guest) => pledgeOf(guest) <= 0;
const idsOf = (guests: readonly Guest[]) => guests.map((guest) => guest.id);
const sourceGroup = () => groupChoice.peek() || COMMITTEE_GROUP;

/**
 * Asks the given question, then sends. The pledge is not in the body; the message afterwards
 * quotes the amount and the count from the reply.
 */
export function sendMinimum({ params }: Workspace, whom: Whom, confirm: string): Promise<boolean> {
  return runRequest({
    confirm,
    request: () =>
      eventData.call('POST /solvane/events/:eventId/guests/apply-min-pledge', { params, body: signed(whom) }),
    success: ({ applied = 0, amountTzs }) =>
      lang(`${applied} set to ${formatMoney(amountTzs)}`, `${applied} wamewekwa ahadi ya ${formatMoney(amountTzs)}`),
  });
}

/**
 * Checks what can be known on the device before asking. The pool decides whether there is anyone
 * to ask about, while `whom` is what the server receives, so the two must describe the same
 * guests.
 */
async function applyMinimum(workspace: Workspace, pool: readonly Guest[], whom: Whom, who: string): Promise<boolean> {
  const minimum = workspace.event.settings?.committeeMinPledgeTzs ?? 0;
  // Missing settings count as 0 and end here too. False tells the caller that nothing was sent.
  if (minimum <= 0) {
    toast(
      lang(
        'Set the committee minimum in Settings first',
        'Weka kima cha chini cha wanakamati kwenye Mipangilio kwanza',
      ),
      'info',
    );
    return false;
  }
  if (!pool.some(isUnpledged)) {
    toast(lang('No unpledged guests in this group', 'Hakuna wasioahidi kwenye kundi hili'), 'info');
    return false;
  }
  const question = lang(
    `Set the committee minimum (${formatMoney(minimum)}) as the pledge for unpledged ${who}? Existing pledges stay as they are.`,
    `Weka ahadi ya kima cha chini (${formatMoney(minimum)}) kwa ${who} wasioahidi? Ahadi zilizopo hazibadilishwi.`,
  );
  return sendMinimum(workspace, whom, question);
}

export function applyMinimumToPicked(workspace: Workspace, picked: readonly Guest[]): Promise<boolean> {
  // The question counts the unpledged alone, while the request carries the id of each picked
  // guest. Of 5 picked with 2 already pledged, it says "3 selected" and sends 5 ids.
  const who = `${picked.filter(isUnpledged).length} ${lang('selected', 'waliochaguliwa')}`;
  return applyMinimum(workspace, picked, { guestIds: idsOf(picked) }, who);
}

/** For the group that the list is narrowed to, else for the committee. */
export function applyMinimumToGroup(workspace: Workspace, listed: readonly Guest[]): Promise<boolean> {
  // Read once, so the pool, the request and the question speak of the same group even if the list
  // is narrowed anew meanwhile.
  const guestGroup = sourceGroup();
  const pool = listed.filter((guest) => groupOf(guest) === guestGroup);
  return applyMinimum(workspace, pool, { guestGroup }, groupNamer(workspace.event)(guestGroup));
}

/**
 * Shared by both move dialogs. Their forms must have a `target` field, since the closing message
 * takes the group's name from it.
 */
function moveDialogLook({ event }: Workspace) {
  return {
    size: 'small',
    submitLabel: lang('Move', 'Hamisha'),
    // A reply without a count reads as 0 moved.
    success({ moved = 0 }: Moved, { target }: { target: string }) {
      const group = groupNamer(event)(target);
      return lang(`${moved} moved to ${group}`, `${moved} wamehamishiwa ${group}`);
    },
  } as const;
}

const targetLabel = () => lang('To group', 'Kwenda kundi');

export function movePicked(workspace: Workspace, picked: readonly Guest[], untick: () => void) {
  const { event, params } = workspace;
  return openFormDialog<{ target: string }, Moved>({
    ...moveDialogLook(workspace),
    title: lang('Move to group', 'Hamishia kundi'),
    initial: { target: DEFAULT_GROUP },
    submit: ({ target }) =>
      eventData.call('POST /solvane/events/:eventId/guests/move-group', {
        params,
        body: signed({ guestIds: idsOf(picked), guestGroup: target }),
      }),
    // The ticks go after a successful save, so a failed move keeps the selection for another try.
    onSaved: () => untick(),
    body: ({ fields }) => (
      <SelectField id="bulkGroup" field={fields.target} label={targetLabel()} options={groupOptions(event)} />
    ),
  });
}

export function moveUnpledged(workspace: Workspace) {
  const { event, params } = workspace;
  const name = groupNamer(event);
  return openFormDialog<{ source: string; target: string }, Moved>({
    ...moveDialogLook(workspace),
    title: lang('Move the unpledged', 'Hamisha wasioahidi'),
    initial: { source: sourceGroup(), target: DEFAULT_GROUP },
    // False stands for no error. Moving a group into itself is stopped before the question is
    // asked.
    validate: ({ source, target }) => ({
      target: source === target && lang('Pick a different destination group', 'Chagua kundi lingine la kwenda'),
    }),
    async submit({ source, target }) {
      const question = lang(
        `Move unpledged guests from ${name(source)} to ${name(target)}?`,
        `Hamisha wasioahidi kutoka ${name(source)} kwenda ${name(target)}?`,
      );
      // A declined question ends the submit before any request goes out.
      if (!(await vxConfirm(question))) return undefined;
      // No ids are sent: the server picks the unpledged of the source group itself, so guests
      // missing from this device's list can be moved too.
      const body = signed({ onlyNoPledge: true, fromGuestGroup: source, guestGroup: target });
      return eventData.call('POST /solvane/events/:eventId/guests/move-group', { params, body });
    },
    body: ({ fields }) => (
      <>
        <SelectField field={fields.source} label={lang('From group', 'Kutoka kundi')} options={groupOptions(event)} />
        <SelectField id="bulkGroup" field={fields.target} label={targetLabel()} options={groupOptions(event)} />
      </>
    ),
  });
}

export const showAddGuestGroup = withWorkspace((workspace) => {
  // Taken once when the dialog opens: the last four base-36 digits of the time in milliseconds.
  // They come round again after 36^4 ms, about 28 minutes, so they make a clash unlikely but not
  // impossible.
  const suffix = Date.now().toString(36).slice(-4);
  // A name that leaves an empty slug falls back to "kundi". If the slug "friends" is in use, the
  // key becomes "friends_" and the suffix; "all" is treated as taken even when no group has it.
  function keyOf(name: string): string {
    const key = slugOf(name) || 'kundi';
    const isTaken = key === 'all' || groupOptions(workspace.event).some(({ value }) => value === key);
    return isTaken ? `${key}_${suffix}` : key;
  }
  // Kept, so that a name corrected after a lost reply leaves no second group behind.
  let key = '';
  return openFormDialog({
    title: lang('New group', 'Kundi jipya'),
    size: 'small',
    initial: { name: '' },
    submit(values) {
      const name = values.name.trim();
      key ||= keyOf(name);
      // A group with this key is dropped before the new one is appended, so a repeated submit
      // replaces it. The single typed name fills both languages.
      return saveSettings(workspace, ({ guestGroups = [] }) => ({
        guestGroups: [...guestGroups.filter((group) => group.key !== key), { key, nameSw: name, nameEn: name, name }],
      }));
    },
    // Narrows the list to the new group, which sourceGroup then returns as well.
    onSaved: () => (groupChoice.value = key),
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => (
      <TextField
        field={fields.name}
        label={lang('Group name', 'Jina la kundi')}
        placeholder={lang('Friends', 'Marafiki')}
        autoComplete="off"
        required={lang('Enter group name', 'Andika jina la kundi')}
      />
    ),
  });
});
