/*
 * Shows the viewer's own hotel access, the roles, their holders and a matrix of tabs against
 * roles. View reads rolesStore once and spreads that one store into the three tables, so they
 * agree with each other in a render, while the access card reads myRole. Adding and editing are
 * offered to role managers, deleting and removing to administrators. These actions load the form
 * module only when they are used.
 */
import { HOTEL_TABS, type HotelRole, type RoleAssignment, roleNamed, type RolesStore } from '#contract/hotel/roles.ts';
import { lang } from '#core/language.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { isAdmin, isRoleManager, myRole, rolesStore } from '../frame/access.ts';
import { tabLabel } from '../frame/sections.ts';
import { staffNames } from '../hotel-data.ts';
import { HOTEL_WORDS } from '../terms.ts';
import { roleDescription, roleName } from './role-words.ts';
import { scopes } from './scopes.ts';

/**
 * `role` is undefined when the stored key matches no role in the store. The table then shows the
 * raw key as the role and gives no scope or tabs.
 */
type Assigned = RoleAssignment & { userId: string; role: HotelRole | undefined };

/**
 * The dynamic import keeps the dialogs out of this screen's own load. Later calls get the module
 * that is already loaded.
 */
const forms = () => import('./role-forms.tsx');

/**
 * The vocabulary is keyed by 'yes' and 'no', so the boolean is translated before the lookup that
 * yields both label and tone.
 */
const scopeOf = (role: HotelRole) => scopes.look(role.hotelOnly ? 'yes' : 'no');
/**
 * A role without tabs joins to an empty string, which the dash replaces so that the cell is not
 * blank.
 */
const tabsOf = (role: HotelRole) => role.tabs.map(tabLabel).join(', ') || '—';
/**
 * This and the two headers below are functions so that `lang` runs at each render. As plain
 * constants they would keep whichever language was current when the module loaded.
 */
const readOnly = () => lang('Read-only', 'Kusoma tu');
const scopeHeader = () => lang('Scope', 'Wigo');
const tabsHeader = () => lang('Allowed tabs', 'Sehemu zinazoruhusiwa');

/**
 * Shown when the viewer has no role. Having no role does not mean having no access: both texts say
 * that every hotel tab is open, and the branches differ in whether that comes from being an
 * administrator or from not being assigned yet.
 */
function WithoutRole() {
  return isAdmin() ? (
    <Row>
      <Badge tone="success">{lang('Administrator', 'Msimamizi')}</Badge>
      {lang(
        'Full access to every hotel tab and to other Vexla modules.',
        'Unaweza kutumia kila sehemu ya hoteli na moduli nyingine za Vexla.',
      )}
    </Row>
  ) : (
    <Row>
      <Badge>{lang('No role assigned', 'Hujapewa jukumu')}</Badge>
      {lang(
        'You currently see every hotel tab. An administrator can lock your access by assigning a role below.',
        'Kwa sasa unaona kila sehemu ya hoteli. Msimamizi anaweza kukuwekea mipaka kwa kukupa jukumu hapa chini.',
      )}
    </Row>
  );
}

function MyAccess() {
  // Reading the signal while rendering subscribes this card, so it redraws when the viewer's role
  // changes. The name badge takes its colour from the scope, and the scope is spelled out in a
  // second badge only for hotel-only roles.
  const role = myRole.value;
  return (
    <Card title={lang('My access', 'Ruhusa zangu')}>
      {role ? (
        <Stack gap="small">
          <Row>
            <Badge tone={scopeOf(role).tone}>{roleName(role)}</Badge>
            {role.hotelOnly && <Badge>{scopeOf(role).label}</Badge>}
            {role.readonly && <Badge>{readOnly()}</Badge>}
          </Row>
          <Text>{roleDescription(role)}</Text>
          <Text tone="neutral">{`${tabsHeader()}: ${tabsOf(role)}`}</Text>
        </Stack>
      ) : (
        <WithoutRole />
      )}
    </Card>
  );
}

function Roles({ roles, assignments }: RolesStore) {
  // Scans the assignments once for each role. An assignment whose key matches no listed role adds
  // to no row's count, so the counts can sum to less than the number of assignments.
  const membersOf = ({ key }: HotelRole) => Object.values(assignments).filter(({ roleKey }) => roleKey === key).length;
  return (
    <Card title={tabLabel('roles')} flush>
      <Table<HotelRole>
        cards
        rows={Object.values(roles)}
        rowKey={(role) => role.key}
        empty={lang('No roles defined', 'Hakuna majukumu')}
        columns={[
          textColumn(WORDS.name(), roleName, {
            strong: true,
            detail: (role) => (role.builtin ? lang('built-in', 'la mfumo') : ''),
          }),
          textColumn(WORDS.description(), roleDescription, { phone: 'wide' }),
          badgeColumn(scopeHeader(), scopeOf, { detail: (role) => (role.readonly ? readOnly() : '') }),
          textColumn(tabsHeader(), tabsOf, { phone: 'wide', width: '34%' }),
          numberColumn(lang('Members', 'Watumiaji'), membersOf),
        ]}
        rowActions={(role) => [
          isRoleManager() && {
            label: WORDS.edit(),
            // `forDialog` may resolve to nothing, and `?.` then skips opening the editor. `void`
            // drops the dialog's return value, so `run` resolves to undefined.
            run: async () => void (await forDialog(forms()))?.openRoleEditor(role),
          },
          isAdmin() &&
            !role.builtin && {
              label: HOTEL_WORDS.del(),
              danger: true,
              // Built-in roles can be edited but get no delete action. The returned promise
              // settles only when deleteRole has finished, and deleteRole checks for an
              // administrator again itself.
              run: async () => (await forms()).deleteRole(role),
            },
        ]}
      />
    </Card>
  );
}

/**
 * The user cell prefers the name saved with the assignment, then the name from the staff list,
 * then the email. The fallbacks use `||`, so a display name saved as empty text also gives way to
 * the next one.
 */
function Assignments(store: RolesStore) {
  // The id is lifted out of the object key because rows are identified by it and both row actions
  // need it. The role is resolved here once, so that the columns can share it.
  const rows = Object.entries(store.assignments).map(([userId, held]) => ({
    ...held,
    userId,
    role: roleNamed(store, held.roleKey),
  }));
  return (
    <Card title={lang('Assignments', 'Waliopewa majukumu')} flush>
      <Table<Assigned>
        cards
        rows={rows}
        rowKey={(row) => row.userId}
        empty={lang(
          'No assignments yet. Use "+ Assign user" to lock a team member to a role.',
          'Bado hakuna aliyepewa jukumu. Tumia "+ Mpe mtumiaji jukumu".',
        )}
        columns={[
          textColumn(
            lang('User', 'Mtumiaji'),
            (row) => row.displayName || staffNames.value.get(row.userId) || row.email,
            {
              strong: true,
              detail: (row) => row.email,
            },
          ),
          textColumn(lang('Role', 'Jukumu'), ({ role, roleKey }) => (role ? roleName(role) : roleKey)),
          badgeColumn(scopeHeader(), ({ role }) => role && scopeOf(role)),
          textColumn(tabsHeader(), ({ role }) => role && tabsOf(role), { phone: 'double' }),
        ]}
        rowActions={(row) => [
          isRoleManager() && {
            label: WORDS.edit(),
            // The row also carries `userId`, which is what puts the editor into edit mode for this
            // person.
            run: async () => void (await forDialog(forms()))?.openAssignmentEditor(row),
          },
          isAdmin() && {
            label: WORDS.remove(),
            danger: true,
            run: async () => (await forms()).removeAssignment(row.userId),
          },
        ]}
      />
    </Card>
  );
}

/**
 * Turns the store on its side: the tabs are the rows, and a column is built for each role at
 * render time, so a new role adds a column with no change here. A role allowed only the rooms tab
 * shows a tick in that row and a dash in the others.
 */
function Matrix({ roles }: RolesStore) {
  const title = lang('Role matrix', 'Jedwali la majukumu');
  return (
    <Card title={title} flush>
      <Table<string>
        label={title}
        rows={HOTEL_TABS}
        columns={[
          textColumn(lang('Tab', 'Sehemu'), tabLabel, { nowrap: true }),
          ...Object.values(roles).map((role) =>
            textColumn(roleName(role), (tab: string) => (role.tabs.includes(tab) ? '✓' : '—'), {
              align: 'center',
              // Repeats the test that picks the mark, so a tick is coloured as success and a dash
              // as neutral. Both tests have to change together.
              tone: (tab) => (role.tabs.includes(tab) ? 'success' : 'neutral'),
            }),
          ),
        ]}
      />
    </Card>
  );
}

export function View() {
  // The signal is read here, in View's own render, so a change to the store redraws the three
  // tables together.
  const store = rolesStore.value;
  return (
    <Screen
      id="tab-roles"
      title={tabLabel('roles')}
      mainAction={
        isRoleManager() && {
          label: lang('Assign user', 'Mpe mtumiaji jukumu'),
          // Called without an argument, the editor starts empty and shows the team member picker.
          run: async () => void (await forms()).openAssignmentEditor(),
        }
      }
      moreActions={[
        isRoleManager() && {
          label: lang('New role', 'Jukumu jipya'),
          run: async () => void (await forms()).openRoleEditor(),
        },
      ]}
    >
      <Loaded resource={tenantSettings}>
        {() => (
          <>
            <MyAccess />
            <Roles {...store} />
            <Assignments {...store} />
            <Matrix {...store} />
          </>
        )}
      </Loaded>
    </Screen>
  );
}
