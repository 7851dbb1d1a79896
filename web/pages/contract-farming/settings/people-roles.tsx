/*
 * Lists team members, HR employees and permanent workers in one table, with the farming role of
 * each, and lets whoever may manage the settings change it. The role shown comes from roleOf,
 * which weighs the platform role against what is saved in the farm blob under the person's key.
 * RoleChooser saves a new role there and then opens the farming app to a matching team member. The
 * table waits until none of the three sources is loading, but one that failed does not hold back
 * the others.
 */
import { useState } from 'preact/hooks';
import { mapPlatformRole, memberKey } from '#contract/farming/roles.ts';
import { lang } from '#core/language.ts';
import { openAppTo } from '#features/team/app-access.ts';
import { roleName } from '#features/team/role-keys.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { may } from '../oversight/rights.ts';
import { farmingRoles } from '../oversight/role-words.ts';
import { manageData } from '../store/farm-requests.ts';
import { farmBlob, farmStore } from '../store/farm-store.ts';
import { hrEmployees } from '../store/farm-view.ts';
import { holdsNoRole, peopleOf, type Person, roleFromPlatform } from './people.ts';
import { assignFarmingRole } from './security-changes.ts';

const permanentWorkers = manageData.list('GET /contract-farming/workers', 'workers', {
  query: { type: 'permanent', limit: 500 },
});
/**
 * Serves the loading check and the retry button. The table's rows are put together from the three
 * by name in PeopleRoles, so a further source has to be added in both places.
 */
const SOURCES = [teamMembers, hrEmployees, permanentWorkers];

const sources = vocabulary<Person['source']>({
  'Team member': ['Team member', 'Mwanatimu'],
  'HR employee': ['HR employee', 'Mwajiriwa'],
  'Permanent worker': ['Permanent worker', 'Mfanyakazi wa kudumu'],
});

/** Every device holds all the records, so a role limits what may be changed, and never what is seen. */
const dataAccess = vocabulary({
  own_records: ['Sees everything, records work', 'Huona vyote, hurekodi kazi'],
  assigned_farms: ['Sees everything, keeps farms and work', 'Huona vyote, husimamia mashamba na kazi'],
  farm_operations: [
    'Sees everything, keeps farms, work and workers',
    'Huona vyote, husimamia mashamba, kazi na wafanyakazi',
  ],
  financial_records: ['Sees everything, pays and approves', 'Huona vyote, hulipa na kuidhinisha'],
  all_records: ['Sees and changes everything', 'Huona na kubadilisha vyote'],
  read_only_summary: ['Sees everything, changes nothing', 'Huona vyote, habadilishi chochote'],
});

/** An administrator of the company is its farms' owner/admin, whatever is assigned. */
const isAdministrator = (person: Person) =>
  person.source === 'Team member' && mapPlatformRole(person.platformRole) === 'owner_admin';

/**
 * For an administrator the first half is false, so a role saved under their key is passed over and
 * the platform decides. For others the saved role wins, and the platform role only fills in where
 * nothing is saved.
 */
const roleOf = (person: Person) =>
  (!isAdministrator(person) && farmBlob().security.memberRoles[person.key]) || roleFromPlatform(person);

/**
 * Saving a role under the person's key ends the suggestion, even where holdsNoRole still holds.
 */
const isOnlySuggested = (person: Person) => holdsNoRole(person) && !farmBlob().security.memberRoles[person.key];

function roleLook(person: Person): BadgeLook {
  const look = farmingRoles.look(roleOf(person));
  // The suggestion gets a look with nothing but a label, so it does not carry the tone of a role
  // that is really held.
  return isOnlySuggested(person) ? { label: lang(`Suggested: ${look.label}`, `Pendekezo: ${look.label}`) } : look;
}

function RoleChooser({ person }: { person: Person }) {
  const [chosen, setChosen] = useState<string>();
  // Undefined means that nothing was picked, and the select follows roleOf. Pressing the button
  // then saves the role on display, which is how a suggestion is accepted as it stands.
  const role = chosen ?? roleOf(person);
  async function save() {
    // The farm store is loaded first, and the role is assigned only if that succeeded, so the
    // change is made on records that were just loaded.
    if ((await farmStore.load()).ok) assignFarmingRole(person.key, role);
    // Back to undefined, so the select shows the stored role again instead of the local choice.
    setChosen(undefined);
    const member = teamMembers.data?.find(({ userId }) => memberKey(userId) === person.key);
    // Opening the app needs a userId, which comes from the team list; a person whose key matches
    // no team member is done here.
    if (member) await openAppTo(member.userId, 'contract_farming');
  }
  return (
    <Row wrap={false}>
      <FilterSelect
        label={lang(`Role of ${person.name}`, `Jukumu la ${person.name}`)}
        options={farmingRoles.options()}
        value={role}
        onChange={setChosen}
      />
      <Button size="small" variant={chosen ? 'primary' : 'secondary'} onClick={save}>
        {lang('Save role', 'Hifadhi')}
      </Button>
    </Row>
  );
}

export function PeopleRoles() {
  const states = SOURCES.map((source) => source.state.value.status);
  const { roles } = farmBlob().security;
  const mayManage = may('settings.manage');
  // Waits for all three, so that the list does not grow while somebody is choosing a role. After a
  // failure the page goes on with the people it has, and the notice offers to load every source
  // again.
  if (states.includes('loading')) return <Skeleton />;
  return (
    <>
      {states.includes('failed') && (
        <Notice
          tone="warning"
          actions={
            <Button size="small" onClick={() => Promise.all(SOURCES.map((source) => source.load()))}>
              {WORDS.retry()}
            </Button>
          }
        >
          {lang(
            'Some people could not be loaded, and are missing here.',
            'Baadhi ya watu hawakupakiwa, hivyo hawapo hapa.',
          )}
        </Notice>
      )}
      {!mayManage && (
        <Notice>
          {lang('Role can only be changed by owner/admin.', 'Jukumu hubadilishwa na mmiliki/msimamizi pekee.')}
        </Notice>
      )}
      <RecordList<Person>
        source={peopleOf(teamMembers.data ?? [], hrEmployees.data ?? [], permanentWorkers.data ?? [])}
        rowKey={({ key }) => key}
        searchText={(person) => [person.name, person.contact, person.source, person.platformRole, roleOf(person)]}
        columns={[
          textColumn(WORDS.name(), ({ name }) => name, {
            strong: true,
            // Leaves out a missing contact, so that no bullet trails behind the source.
            detail: ({ source, contact }) => [sources.label(source), contact].filter(Boolean).join(' • '),
          }),
          textColumn(lang('Platform role', 'Cheo'), ({ platformRole }) => roleName(platformRole || 'staff')),
          textColumn(
            lang('Access', 'Ufikiaji'),
            (person) =>
              isOnlySuggested(person)
                ? lang('Changes nothing until saved', 'Habadilishi chochote hadi uhifadhi')
                : dataAccess.label(roles[roleOf(person)]?.dataAccess || 'module'),
            { phone: 'double' },
          ),
          badgeColumn(lang('Farming role', 'Jukumu la kilimo'), roleLook),
          mayManage && {
            header: lang('Change', 'Badilisha'),
            // An administrator gets no chooser, since roleOf would ignore what it saved. The key
            // ties an unsaved choice to its person, so it cannot pass to someone else when the
            // rows change.
            cell: (person) => (isAdministrator(person) ? '—' : <RoleChooser key={person.key} person={person} />),
            phone: 'wide',
          },
        ]}
        empty={lang('Nobody to give a role to yet.', 'Bado hakuna wa kupewa jukumu.')}
      />
    </>
  );
}
