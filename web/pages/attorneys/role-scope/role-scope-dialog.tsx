/*
 * Builds the dialog in which an administrator previews roles, sets the practice's scope and
 * manages custom roles. openRoleScopeModal renders its panels through Loaded, so all three work
 * from the same loaded firmSettings. The first two also receive the dialog's close function:
 * choosing a role or saving the scope dismisses the dialog, while the custom roles panel is given
 * no way to close it. Previewing ends in viewAs, whereas creating, editing and deleting roles go
 * through the role builder's functions.
 */
import { Plus } from 'lucide-preact';
import type { FirmSettings } from '#contract/attorneys/firm.ts';
import type { CustomFirmRole } from '#contract/attorneys/practice-roles.ts';
import { lang } from '#core/language.ts';
import { CustomRoleList, roleRemoval } from '#features/role-scope/custom-role-list.tsx';
import { ViewAsChoices } from '#features/role-scope/view-as.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { viewedRole } from '../access.ts';
import { firmSettings } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { changeRoles, editRole, openRoleBuilder } from './role-builder.tsx';
import { presetOptions } from './role-words.ts';
import { ScopePanel } from './scope-panel.tsx';
import { viewAs } from './view-as.tsx';

type Props = { settings: FirmSettings };

/**
 * Falls back to the key when the label gives no name to show, so that an unnamed role can still be
 * told apart in the choices, the list and the removal prompt.
 */
const roleName = ({ label, key }: CustomFirmRole) => shownName(label) || key;

/**
 * The empty key is what viewAs takes as the member's own view. That first choice already covers
 * attorneys_admin, so the preset is filtered out. A firm with no customRoles gets just the own
 * view and the remaining presets.
 */
function roleChoices({ customRoles = [] }: FirmSettings) {
  return [
    {
      key: '',
      label: lang('My Admin View (full access)', 'Mwonekano Wangu wa Msimamizi (ruhusa zote)'),
      work: lang('Everything the firm runs', 'Kila kitu ambacho kampuni inaendesha'),
    },
    ...presetOptions()
      .filter(({ value }) => value !== 'attorneys_admin')
      .map(({ value, label }) => ({ key: value, label, work: lang('Built-in role', 'Jukumu lililopo') })),
    ...customRoles.map((role) => ({
      key: role.key,
      label: roleName(role),
      work: lang('Custom role', 'Jukumu maalum'),
    })),
  ];
}

function ViewAsPanel({ settings, onChosen }: Props & { onChosen: () => void }) {
  function choose(role: string) {
    // Closes the dialog first, because viewAs then moves the page to the dashboard and shows a
    // toast there.
    onChosen();
    viewAs(role);
  }
  return (
    <Card
      title={lang('View as role', 'Angalia kwa jukumu lingine')}
      description={lang('Test the job without losing admin rights.', 'Jaribu kazi bila kupoteza haki za msimamizi.')}
    >
      <ViewAsChoices roles={roleChoices(settings)} viewed={viewedRole.value} choose={choose} />
    </Card>
  );
}

function deleteRole(deleted: CustomFirmRole) {
  return runRequest({
    confirm: roleRemoval(roleName(deleted)),
    // Hands changeRoles a function of the role list instead of a finished list. Matching is by
    // key, so another role that happens to share the label stays.
    request: () => changeRoles((roles) => roles.filter(({ key }) => key !== deleted.key)),
    success: lang('Role deleted.', 'Jukumu limefutwa.'),
    failure: firmFailure(),
  });
}

export function CustomRolesPanel({ settings: { customRoles = [] } }: Props) {
  return (
    <Card
      title={lang('Custom roles', 'Majukumu maalum')}
      description={lang(
        'Build a role the way you would describe the job. Assign it in Settings → Team.',
        'Unda jukumu kama ambavyo ungeeleza kazi yenyewe. Ligawe kwenye Mipangilio → Timu.',
      )}
      actions={
        <Button size="small" icon={Plus} onClick={() => void openRoleBuilder()}>
          {lang('Create role', 'Unda jukumu')}
        </Button>
      }
    >
      <CustomRoleList roles={customRoles} nameOf={roleName} edit={editRole} remove={deleteRole} />
    </Card>
  );
}

export function openRoleScopeModal() {
  return openDialog((close) => (
    <Dialog
      size="large"
      title={lang('Role & Scope', 'Majukumu na Upeo')}
      description={lang(
        'Preview each role, choose the practice phases you run, and manage custom access.',
        'Angalia kila jukumu, chagua hatua za kazi mnazoendesha, na simamia ruhusa maalum.',
      )}
      footer={<CancelButton>{WORDS.close()}</CancelButton>}
    >
      <Loaded resource={firmSettings}>
        {(settings) => (
          <Stack>
            <ViewAsPanel settings={settings} onChosen={close} />
            <ScopePanel settings={settings} onSaved={close} />
            <CustomRolesPanel settings={settings} />
          </Stack>
        )}
      </Loaded>
    </Dialog>
  ));
}
