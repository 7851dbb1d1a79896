import { useSignal } from '@preact/signals';
import { Plus, X } from 'lucide-preact';
import type { ModeRole } from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { Badge } from '#ui/badge.tsx';
import { Button, IconButton } from '#ui/button.tsx';
import { Tile } from '#ui/card.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/empty-state.tsx';
import { Item, ItemList } from '#ui/item-list.tsx';
import { Grid, Row, Stack } from '#ui/layout.tsx';
import { type Loadable, Loaded } from '#ui/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { useDialog } from '#ui/overlay/open-dialog.tsx';
import { runRequest } from '#ui/run-request.ts';
import { Tabs } from '#ui/tabs.tsx';
import type { ModeRoles } from './mode-roles.ts';
import { openRoleBuilder, type RoleChoices } from './role-builder.tsx';
import { ScopeEditor, type ScopeTable } from './scope-editor.tsx';
import { roleAndScope } from './view-as.tsx';

interface RoleScopeProps {
  roles: ModeRoles;
  /** The mode's settings. Nothing is edited until they have loaded. */
  source: Loadable<unknown>;
  scope: ScopeTable;
  choices: RoleChoices;
  /** Empty for the administrator's own view. */
  viewAs: (role: string) => unknown;
  words: { adminWork: string; tabs: string; deleteFailed: string; confirmDelete?: string };
  startOn?: string | undefined;
}

function ViewAsList({ roles, viewAs, words }: RoleScopeProps) {
  const dialog = useDialog();
  const options = [
    { key: '', label: lang('My Admin View (full access)', 'Muonekano wa Admin (kamili)'), work: words.adminWork },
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
  return (
    <Grid gap="small">
      {options.map(({ key, label, work }) => (
        <Tile
          key={key}
          title={label}
          description={work}
          selected={key === roles.viewed.value}
          onClick={() => choose(key)}
        />
      ))}
    </Grid>
  );
}

function summaryOf({
  permissions = [],
  tabs = [],
  flows = [],
  reports = [],
  locations = [],
  approvalLimitKg,
}: ModeRole): string {
  const ifAny = (list: string[], name: string) => list.length > 0 && `${list.length} ${name}`;
  return dotted(
    `${permissions.length} ${lang('permissions', 'ruhusa')}`,
    `${tabs.length} ${lang('screens', 'skrini')}`,
    ifAny(flows, lang('actions', 'vitendo')),
    ifAny(reports, lang('reports', 'ripoti')),
    ifAny(locations, lang('sites', 'maeneo')),
    Boolean(approvalLimitKg) && `≤${formatQuantity(approvalLimitKg)} kg`,
  );
}

function CustomRoleList({ roles, choices, words }: RoleScopeProps) {
  const remove = (role: ModeRole) =>
    runRequest({
      confirm: words.confirmDelete,
      request: () =>
        roles.settings.patch(({ customRoles }) => ({
          customRoles: customRoles?.filter(({ key }) => key !== role.key),
        })),
      success: lang('Role deleted.', 'Jukumu limefutwa.'),
      failure: () => words.deleteFailed,
    });
  const items = roles.customRoles().map((role) => (
    <Item
      key={role.key}
      title={
        <>
          {role.label || role.key}{' '}
          {role.active === false && <Badge tone="warning">{lang('suspended', 'limesimamishwa')}</Badge>}
        </>
      }
      detail={dotted(role.description, summaryOf(role))}
      trailing={
        <Row wrap={false}>
          <Button size="small" onClick={() => openRoleBuilder(roles, choices, role)}>
            {WORDS.edit()}
          </Button>
          <IconButton
            size="small"
            icon={X}
            label={`${WORDS.delete()} ${role.label || role.key}`}
            onClick={() => remove(role)}
          />
        </Row>
      }
    />
  ));
  return (
    <>
      {items.length > 0 ? (
        <ItemList>{items}</ItemList>
      ) : (
        <EmptyState compact>{lang('No custom roles yet.', 'Bado hakuna majukumu maalum.')}</EmptyState>
      )}
      <Row justify="end">
        <Button variant="primary" icon={Plus} onClick={() => openRoleBuilder(roles, choices)}>
          {lang('New role', 'Jukumu jipya')}
        </Button>
      </Row>
    </>
  );
}

/** View-as, the value-chain scope and the company's own roles. Show it with `openDialog`. */
export function RoleScopeSheet(props: RoleScopeProps) {
  const { roles, source, scope, startOn = 'view-as' } = props;
  const tab = useSignal(startOn);
  const options = [
    { value: 'view-as', label: lang('View as', 'Ona kama') },
    { value: 'scope', label: lang('Value-chain scope', 'Upeo wa mnyororo') },
    { value: 'roles', label: lang('Custom roles', 'Majukumu maalum') },
  ];
  const panels = () => (
    <Stack>
      <Tabs label={roleAndScope()} options={options} value={tab.value} onChange={(value) => (tab.value = value)} />
      {tab.value === 'view-as' && <ViewAsList {...props} />}
      {tab.value === 'roles' && <CustomRoleList {...props} />}
      {/* It stays mounted, so that its unsaved ticks outlive a look at another tab. */}
      <div hidden={tab.value !== 'scope'}>
        <ScopeEditor table={scope} settings={roles.settings.resource.data ?? {}} />
      </div>
    </Stack>
  );
  return (
    <Dialog title={roleAndScope()} size="large">
      <Loaded resource={source}>{panels}</Loaded>
    </Dialog>
  );
}
