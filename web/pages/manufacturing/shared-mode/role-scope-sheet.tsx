/*
 * Shows the dialog in which an administrator picks a role to view the page as, sets the
 * value-chain scope and keeps the company's own roles. The opener draws the sheet, which waits for
 * the mode's settings before any panel appears. Picking a role closes the dialog and hands its key
 * to the page, while adding, editing and deleting roles go through the settings patch. The scope
 * panel waits for a second, fresh read of the same settings, so the other two can be used before
 * it is ready.
 */
import { useSignal } from '@preact/signals';
import { Plus } from 'lucide-preact';
import type { ModeRole } from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { messageOr } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { CustomRoleList, roleRemoval } from '#features/role-scope/custom-role-list.tsx';
import { ScopeEditor, type ScopeTable } from '#features/role-scope/scope-editor.tsx';
import { ViewAsChoices } from '#features/role-scope/view-as.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import type { ModeRoles } from './mode-roles.ts';
import { openRoleBuilder, type RoleChoices } from './role-builder.tsx';
import { roleAndScope } from './view-as.tsx';

interface RoleScopeProps {
  roles: ModeRoles;
  scope: ScopeTable;
  choices: RoleChoices;
  /** Empty for the administrator's own view. */
  viewAs: (role: string) => unknown;
  /**
   * Without confirmDelete, the question asked before a deletion is made from the role's name.
   */
  words: { adminWork: string; tabs: string; deleteFailed: string; confirmDelete?: string };
  /**
   * One of 'view-as', 'scope' or 'roles', the values of the tabs; with another text no panel would
   * show. Left out, the sheet starts on 'view-as'.
   */
  startOn?: string | undefined;
}

function ViewAsList({ roles, viewAs, words }: RoleScopeProps) {
  const dialog = useDialog();
  // Full access comes first, then the built-in roles in the order they are declared, then the
  // company's own. A custom role stored without tabs counts as having 0.
  const options = [
    {
      key: '',
      label: lang('My Admin View (full access)', 'Mwonekano wangu wa msimamizi (ruhusa zote)'),
      work: words.adminWork,
    },
    ...Object.entries(roles.builtIn).map(([key, { label, work }]) => ({
      key,
      label: lang(...label),
      work: lang(...work),
    })),
    ...roles.customRoles().map(({ key, label, tabs = [] }) => ({
      key,
      label: label || key,
      work: dotted(lang('Custom role', 'Jukumu maalum'), `${tabs.length} ${words.tabs}`),
    })),
  ];
  function choose(key: string) {
    dialog.dismiss();
    viewAs(key);
  }
  // The viewed key is empty while no role is viewed as, which is the key of the first option.
  return <ViewAsChoices roles={options} viewed={roles.viewed.value} choose={choose} />;
}

/**
 * Sums up what a role holds besides its tabs. Two flows, no reports, three locations and a ceiling
 * of 500 give a part for 2 actions, false for the reports, a part for 3 sites and one for the
 * ceiling. Boolean turns a ceiling of 0 into false, where a bare && would pass on the number 0.
 */
function alsoGiven({ flows = [], reports = [], locations = [], approvalLimitKg }: ModeRole): string {
  const ifAny = (list: string[], name: string) => list.length > 0 && `${list.length} ${name}`;
  return dotted(
    ifAny(flows, lang('actions', 'vitendo')),
    ifAny(reports, lang('reports', 'ripoti')),
    ifAny(locations, lang('sites', 'maeneo')),
    Boolean(approvalLimitKg) && `≤${formatQuantity(approvalLimitKg)} kg`,
  );
}

/**
 * A role stored with an empty label is still told apart by its key.
 */
const nameOf = ({ key, label }: ModeRole) => label || key;

function CustomRoles({ roles, choices, words }: RoleScopeProps) {
  const remove = (role: ModeRole) =>
    runRequest({
      confirm: words.confirmDelete ?? roleRemoval(nameOf(role)),
      // The filter runs on the list as stored at that moment, so roles that a colleague added
      // meanwhile stay. If the role is already gone the list is written back as it was, and the
      // deletion still counts as done.
      request: () =>
        roles.settings.patch(({ customRoles }) => ({
          customRoles: customRoles?.filter(({ key }) => key !== role.key),
        })),
      success: lang('Role deleted.', 'Jukumu limefutwa.'),
      failure: messageOr(words.deleteFailed),
    });
  return (
    <>
      <CustomRoleList
        roles={roles.customRoles()}
        nameOf={nameOf}
        alsoGiven={alsoGiven}
        edit={(role) => openRoleBuilder(roles, choices, role)}
        remove={remove}
      />
      <Row justify="end">
        <Button variant="primary" icon={Plus} onClick={() => openRoleBuilder(roles, choices)}>
          {lang('New role', 'Jukumu jipya')}
        </Button>
      </Row>
    </>
  );
}

/**
 * Holds the chosen tab and the fresh read for all panels. The view-as and roles panels are mounted
 * only while their tab is chosen.
 */
function RoleScopeSheet(props: RoleScopeProps) {
  const { roles, scope, startOn = 'view-as' } = props;
  // Only the first draw uses startOn; after that the signal keeps the tab that was picked.
  const tab = useSignal(startOn);
  // What a colleague changed since the page opened is shown from the start.
  const fresh = useResource(() => roles.settings.resource.reload({ quietly: true }));
  const options = [
    { value: 'view-as', label: lang('View as', 'Ona kama') },
    { value: 'scope', label: lang('Value-chain scope', 'Upeo wa mnyororo') },
    { value: 'roles', label: lang('Custom roles', 'Majukumu maalum') },
  ];
  // A function, so that Loaded builds the panels only once there are settings to show.
  const panels = () => (
    <Stack>
      <Tabs label={roleAndScope()} options={options} value={tab.value} onChange={(value) => (tab.value = value)} />
      {tab.value === 'view-as' && <ViewAsList {...props} />}
      {tab.value === 'roles' && <CustomRoles {...props} />}
      {/* It stays mounted, so that its unsaved ticks outlive a look at another tab. */}
      <div hidden={tab.value !== 'scope'}>
        <Loaded resource={fresh}>
          {(settings) => <ScopeEditor table={scope} settings={settings} source={roles.settings.resource} />}
        </Loaded>
      </div>
    </Stack>
  );
  return (
    <Dialog title={roleAndScope()} size="large">
      {/* Nothing is edited until the mode's settings have loaded. */}
      <Loaded resource={roles.settings.resource}>{panels}</Loaded>
    </Dialog>
  );
}

/** Makes a mode's call that opens its View-as, its value-chain scope and the company's own roles. */
export function roleScopeOpener(content: () => Omit<RoleScopeProps, 'startOn'>) {
  // The content is asked for while the dialog is drawn, not when the opener is made, so it may
  // depend on what has changed in between.
  return (startOn?: string) => void openDialog(() => <RoleScopeSheet {...content()} startOn={startOn} />);
}
