/*
 * Shows the team as a table in which an administrator ticks each member's roles in one
 * manufacturing mode, and stores every change at once. A tick runs from MemberTicks to saveRoles,
 * which reads the team again, merges the change into the member's whole role list and sends a
 * single PUT. The table and that fresh read share the teamMembers resource, so the reload after a
 * successful save is what brings the new ticks to the screen. Role keys and labels come from the
 * ModeRoles passed in.
 */
import { useSignal } from '@preact/signals';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { memberDisplayName, memberRoles, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { fail, messageOr, type Result } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { closingApp, notAnswered, openAppTo } from '#features/team/app-access.ts';
import { patchModeRoles } from '#features/team/role-keys.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { ModeRoles } from './mode-roles.ts';
import { withTicks } from './role-changes.ts';

interface TeamRolesProps {
  roles: ModeRoles;
  words: { empty: string; saved: string; failed: string };
}

/**
 * An empty display name falls back to the user id too, which is why this uses || and not ??.
 */
const nameOf = (member: TeamMember) => memberDisplayName(member) || member.userId;

/**
 * Built-in roles come first, then the custom ones. Only active === false marks a role as
 * suspended; a role without that field is labelled as an ordinary custom one.
 */
function roleOptions({ builtIn, customRoles, labelOf }: ModeRoles): Option[] {
  return [
    ...Object.keys(builtIn).map((value) => ({ value, label: labelOf(value) })),
    ...customRoles().map(({ key, active }) => ({
      value: key,
      label:
        labelOf(key) + (active === false ? lang(' (suspended)', ' (limesimamishwa)') : lang(' (custom)', ' (maalum)')),
    })),
  ];
}

/**
 * One click in a member's row: offered holds the keys that had a box, shown those that were ticked
 * when the row was drawn, and picked those ticked after the click. Shown against picked tells what
 * the user changed, even if the stored roles have moved on since.
 */
interface Ticks {
  offered: string[];
  shown: string[];
  picked: string[];
}

/** The request replaces the member's roles in every mode, so without a fresh read of them nothing is sent. */
async function saveRoles({ rules }: ModeRoles, userId: string, { offered, shown, picked }: Ticks): Promise<Result> {
  const team = await teamMembers.reload({ quietly: true });
  const member = team.ok && team.data.find((other) => other.userId === userId);
  // A failed read leaves false here and a member who is gone leaves undefined; both stop before
  // the PUT.
  if (!member) return fail('');
  const held = memberRoles(member);
  // The key of a deleted role goes too, or it would keep the member suspended.
  const ownKeys = [...offered, ...held.filter((key) => key.startsWith(rules.keyPrefix))];
  // Taken from the fresh read, not from the drawn row. With held a, b, x and offered a, b, this
  // gives a, b, while x still reaches patchModeRoles through held.
  const stored = held.filter((key) => offered.includes(key));
  const change = { manufacturingRoles: patchModeRoles(held, ownKeys, withTicks(stored, shown, picked)) };
  // Once the last tick is cleared, closingApp supplies the body instead. It may give none, and
  // then nothing is sent.
  const body = picked.length > 0 ? change : await closingApp(member, 'manufacturing', change);
  if (!body) return notAnswered();
  const saved = await companyData.call('PUT /auth/team/members/:userId', {
    params: { userId },
    body,
  });
  // The outcome of this reload is ignored, so a failed refresh does not turn a stored change into
  // a reported failure.
  if (saved.ok) await teamMembers.reload({ quietly: true });
  return saved;
}

function MemberTicks({ member, roles, words }: TeamRolesProps & { member: TeamMember }) {
  // Holds the picked keys while a save runs and undefined otherwise. The boxes show it in place of
  // the stored roles and stay disabled; an empty list is truthy, so clearing the last tick locks
  // them as well.
  const sending = useSignal<string[]>();
  const options = roleOptions(roles);
  const offered = options.map(({ value }) => value);
  const shown = memberRoles(member).filter((key) => offered.includes(key));
  async function store(picked: string[]) {
    sending.value = picked;
    const isSaved = await runRequest({
      request: () => saveRoles(roles, member.userId, { offered, shown, picked }),
      success: words.saved,
      failure: messageOr(words.failed),
    });
    // Runs only after the roles are stored and at least one remains. The boxes stay locked until
    // it has finished.
    if (isSaved && picked.length > 0) await openAppTo(member.userId, 'manufacturing');
    sending.value = undefined;
  }
  return (
    <CheckboxGroupField
      layout="grid"
      aria-label={nameOf(member)}
      options={options}
      disabled={Boolean(sending.value) || !isAdministrator(actor.value)}
      value={sending.value ?? shown}
      onChange={(picked) => void store(picked)}
    />
  );
}

/** Every member with a tick for each of the mode's roles. A tick is stored at once. */
export function TeamRoles(props: TeamRolesProps) {
  useFresh(teamMembers);
  return (
    <>
      {!isAdministrator(actor.value) && <AdministratorSetsUp />}
      <RecordList<TeamMember>
        source={teamMembers}
        rowKey={({ userId }) => userId}
        empty={props.words.empty}
        columns={[
          textColumn(WORDS.name(), nameOf, { strong: true }),
          textColumn(WORDS.email(), ({ email }) => email, { phone: 'wide' }),
          {
            header: lang('Roles', 'Majukumu'),
            width: '60%',
            phone: 'wide',
            cell: (member) => <MemberTicks {...props} member={member} />,
          },
        ]}
      />
    </>
  );
}
