/*
 * Shows who is on the team, lets an administrator change each member's role and ads access, and
 * adds new members. Every edit of an existing member goes through change, which queues behind the
 * edit before it, reads the member again, and sends the full result. The role picker and the
 * access switch differ only in the function they give it. A second table sums up what the offered
 * roles may do, using the same administrator test that guards the controls.
 */
import { Plus, ShieldCheck, Users } from 'lucide-preact';
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { memberDisplayName, memberRoles, type MemberAccess, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import type { Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { accessWithRole, modulesOf } from '#features/team/app-access.ts';
import { roleCatalogs } from '#features/team/role-catalogs.ts';
import { microfinanceRoles, readableKey } from '#features/team/role-keys.ts';
import { teamMembers, readMember } from '#features/team/team-members.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { savedText } from '../frame/failures.ts';
import { useChosen } from '../frame/use-chosen.ts';
import { ADS_MODULE, withAdsAccess } from './member-access.ts';

/**
 * The roles that can be handed out here. The role picker, the new-member form and the capabilities
 * table all draw on this list, so an entry added here appears in all three.
 */
const roles = vocabulary({
  company_admin: ['Administrator', 'Msimamizi'],
  marketing: ['Marketing', 'Masoko'],
  sales_ops: ['Sales', 'Mauzo'],
  cpa: ['Accountant', 'Mhasibu'],
  staff: ['Staff', 'Mfanyakazi'],
});

/**
 * The rows come from the members alone, though the role catalogues are a source as well. Missing
 * member data gives an empty list.
 */
const team = joined([teamMembers, roleCatalogs], () => teamMembers.data ?? []);

/** Not offered here, but held by members whom another module took on. */
const otherRoles = vocabulary({
  hr_manager: ['HR Manager', 'Meneja Rasilimali Watu'],
  cashier: ['Cashier', 'Keshia'],
  employee: ['Employee', 'Mfanyakazi'],
});

/**
 * Tries the lender's own roles first, then the two lists above, and last makes the raw key
 * readable, so an unknown role still gets a text. A "cashier" isn't in roles, so it is found in
 * otherRoles and reads "Cashier", unless a lender role uses the same key.
 */
function roleLabel(role: string): string {
  const lenderRole = microfinanceRoles().find(({ key }) => key === role);
  const known = [roles, otherRoles].find(({ values }) => values.some((value) => value === role));
  return lenderRole?.label ?? known?.label(role) ?? readableKey(role);
}

export const teamWord = () => lang('Team & access', 'Timu na ruhusa');
const roleWord = () => lang('Role', 'Jukumu');
const accessWord = () => lang('Ads Manager access', 'Ruhusa ya Usimamizi wa Matangazo');
/**
 * Checked at each call against the current actor, so the controls follow the session. It decides
 * what is shown or enabled here and makes no request.
 */
const mayManage = () => isAdministrator(actor.value);

/**
 * The tail of the queue of member changes, shared by all rows of the table. It starts out resolved
 * so that the first change can run at once.
 */
let latestChange: Promise<unknown> = Promise.resolve();

/**
 * The part of a member that a change may replace. The access switch returns moduleAccess alone,
 * and request fills in the role.
 */
type Access = Pick<MemberAccess, 'role' | 'moduleAccess' | 'manufacturingRoles'>;

/** Works a change out from the member as they stand now, after the change before it. */
function change({ userId }: TeamMember, changed: (current: TeamMember) => Access, success: string) {
  // Set inside request and read again in send, so the row is updated with exactly what was sent.
  let body: Access;
  async function request(): Promise<Result> {
    // The member in the table may be older than the last saved change. Reading again first keeps
    // the new payload from being built on stale modules; if the read fails, its result is returned
    // and nothing is written.
    const current = await readMember(userId);
    if (!current.ok) return current;
    body = changed(current.data);
    // The current role comes first and the change is spread over it. A role picked by the user
    // therefore wins, while an access change, which has no role, sends the role the member already
    // has.
    return companyData.call('PUT /auth/team/members/:userId', {
      params: { userId },
      body: { role: current.data.role, ...body },
    });
  }
  async function send(): Promise<boolean> {
    const isDone = await runRequest({ request, success, reload: teamMembers });
    // After success the sent fields are merged into the matching row by userId, and the other rows
    // are kept as they are.
    if (isDone) teamMembers.update((all) => all.map((one) => (one.userId === userId ? { ...one, ...body } : one)));
    return isDone;
  }
  // Starts only once the previous change has finished. If a user grants access and then picks a
  // role straight away, the second read happens after the first write, so the role change starts
  // from the modules that include the new grant.
  const sent = latestChange.then(send);
  // The new change becomes the tail before this function returns, so the next call lines up behind
  // it.
  latestChange = sent;
  return sent;
}

/**
 * Picking a role recomputes the member's access with accessWithRole, starting from the freshly
 * read member and not from the one drawn in the row.
 */
function RoleChoice({ member }: { member: TeamMember }) {
  const { role } = member;
  // The hook has to stay above the early return below, so that each render calls the same hooks in
  // the same order.
  const binding = useChosen(member, role, (chosen) =>
    change(member, (current) => accessWithRole(current, chosen), savedText()),
  );
  // Plain text for those who may not manage the team, and also on the user's own row:
  // administrators can't change their own role here.
  if (!mayManage() || member.userId === actingUserId()) return <>{roleLabel(role)}</>;
  // The current role is put first, so a member with a role that isn't offered still sees it
  // selected: "cashier" is followed by the offered roles. For "staff" the Set drops the second
  // copy, and it is listed once.
  return (
    <FilterSelect
      label={`${roleWord()}: ${memberDisplayName(member)}`}
      options={[...new Set([role, ...roles.values])].map((value) => ({ value, label: roleLabel(value) }))}
      {...binding}
    />
  );
}

function AccessSwitch({ member }: { member: TeamMember }) {
  // On or off is read from the member's module list. As in RoleChoice, the hook is called before
  // any early return.
  const binding = useChosen(member, modulesOf(member).includes(ADS_MODULE), (isGranted) => {
    const done = isGranted
      ? lang('Ads Manager access granted', 'Ruhusa imetolewa')
      : lang('Access removed', 'Ruhusa imeondolewa');
    // isGranted is the wanted state, not a flip, and it is applied to the member as just read.
    // Modules granted elsewhere in the meantime are therefore kept.
    return change(member, (current) => ({ moduleAccess: withAdsAccess(current, isGranted) }), done);
  });
  // Looks at all of the member's roles. An administrator gets a badge in place of the switch,
  // because their access doesn't hang on the module list.
  if (isAdministrator({ roles: memberRoles(member) }))
    return <Badge tone="success">{lang('Full access', 'Ruhusa kamili')}</Badge>;
  // Shown to everyone but disabled for those who may not manage the team, so they can still see
  // who has access.
  return (
    <SwitchField aria-label={`${accessWord()}: ${memberDisplayName(member)}`} disabled={!mayManage()} {...binding} />
  );
}

/**
 * A new member starts as "staff" with ads access switched on. The access choice is kept as the
 * text "1" or "0", since it is a select field, and becomes a module list on submit.
 */
function openMemberForm() {
  const required = lang('Full name and email are required.', 'Jina kamili na barua pepe vinahitajika.');
  return openFormDialog({
    title: lang('Add team member', 'Ongeza mwanatimu'),
    description: lang(
      'A welcome email is sent automatically. Owners/admins always have full access regardless of the toggle.',
      'Barua pepe ya ukaribisho hutumwa yenyewe. Wamiliki na wasimamizi wana ruhusa kamili daima.',
    ),
    submitLabel: lang('Create member', 'Unda mwanatimu'),
    initial: { fullName: '', email: '', phone: '', password: '', role: 'staff', access: '1' },
    // Gives the message when the password is too short and false when it passes. The 8 in the
    // message and in the placeholder is plain text, so it has to be kept in step with
    // SHORTEST_PASSWORD.
    validate: ({ password }) => ({
      password:
        password.length < SHORTEST_PASSWORD &&
        lang('Password must be at least 8 characters.', 'Nenosiri liwe na angalau herufi 8.'),
    }),
    body: ({ fields }) => (
      <>
        <TextField field={fields.fullName} label={lang('Full name', 'Jina kamili')} required={required} />
        <TextField field={fields.email} type="email" label={WORDS.email()} required={required} />
        <TextField field={fields.phone} type="tel" label={lang('Phone (optional)', 'Simu (si lazima)')} />
        <PasswordField
          field={fields.password}
          autoComplete="new-password"
          label={lang('Temporary password', 'Nenosiri la muda')}
          placeholder={lang('min 8 characters', 'angalau herufi 8')}
        />
        <SelectField field={fields.role} label={roleWord()} options={roles.options()} />
        <SelectField
          field={fields.access}
          label={accessWord()}
          options={[
            { value: '1', label: lang('Yes — can use Ads Manager', 'Ndiyo — anaweza kuitumia') },
            { value: '0', label: WORDS.no() },
          ]}
        />
      </>
    ),
    // Name, email and phone are trimmed, and a blank phone becomes undefined instead of an empty
    // string. The password is sent exactly as typed, spaces included. Access "1" sends a list with
    // the ads module, any other value an empty list.
    submit: ({ fullName, email, phone, password, role, access }) =>
      companyData.call('POST /auth/team/members', {
        body: {
          fullName: fullName.trim(),
          email: email.trim(),
          phone: phone.trim() || undefined,
          password,
          role,
          moduleAccess: access === '1' ? [ADS_MODULE] : [],
        },
      }),
    failure: lang('Failed to create member.', 'Imeshindwa kuunda mwanatimu.'),
    success: lang('Team member created', 'Mwanatimu ameundwa'),
    // The new member isn't added to the list by hand; the list is invalidated instead, unlike in
    // change, which merges what it sent.
    onSaved: () => teamMembers.invalidate(),
  });
}

export function TeamAccess() {
  // Wraps a single role key in the shape isAdministrator takes, so the capabilities table follows
  // the same rule as the controls above it.
  const isAdminRole = (role: string) => isAdministrator({ roles: [role] });
  return (
    <>
      <Card
        flush
        title={teamWord()}
        icon={Users}
        description={
          <>
            {lang(
              'Everyone on your tenant. Owners, admins and directors have access to every module; for other roles, toggle ',
              'Wote katika kampuni yako. Wamiliki, wasimamizi na wakurugenzi hufungua kila moduli; kwa wengine, washa ruhusa ya ',
            )}
            <strong>{lang('Ads Manager', 'Usimamizi wa Matangazo')}</strong>{' '}
            {lang('access per person.', 'kwa kila mtu.')}
          </>
        }
        actions={
          mayManage() && (
            <Button variant="primary" icon={Plus} onClick={() => void openMemberForm()}>
              {lang('Add member', 'Ongeza mwanatimu')}
            </Button>
          )
        }
      >
        <Loaded resource={team}>
          {(members) => (
            <Table<TeamMember>
              id="setTeamList"
              cards
              rows={members}
              rowKey={({ userId }) => userId}
              columns={[
                textColumn(WORDS.name(), memberDisplayName, { strong: true, detail: ({ email }) => email }),
                { header: roleWord(), phone: 'double', cell: (member) => <RoleChoice member={member} /> },
                { header: accessWord(), phone: 'status', cell: (member) => <AccessSwitch member={member} /> },
              ]}
            />
          )}
        </Loaded>
      </Card>
      <Card
        flush
        title={lang('Roles & capabilities', 'Majukumu na uwezo')}
        icon={ShieldCheck}
        description={lang(
          'What each tenant role can do in Ads Manager. Roles are managed for the whole workspace; assign them per member above.',
          'Kila jukumu linaweza kufanya nini hapa. Majukumu husimamiwa kwa kampuni nzima; yagawe kwa kila mtu hapo juu.',
        )}
      >
        <Table<string>
          rows={roles.values}
          columns={[
            textColumn(roleWord(), (role) => roles.label(role), { strong: true }),
            textColumn(lang('Run and approve ads', 'Kuendesha na kuidhinisha'), (role) =>
              isAdminRole(role) ? WORDS.yes() : lang('With access', 'Akiwa na ruhusa'),
            ),
            textColumn(lang('Manage the team', 'Kusimamia timu'), (role) =>
              isAdminRole(role) ? WORDS.yes() : WORDS.no(),
            ),
          ]}
        />
      </Card>
    </>
  );
}
