/*
 * Shows a company's project roles and lets administrators change them. The custom roles and the
 * options form are both fed by the one `projectSettings` resource, which `View` refreshes, while
 * the built-in roles come from the contract's constant. Changes leave through `changeSettings` for
 * the options and through `openRoleEditor` for a single role. Anyone who is not an administrator
 * gets the same lists without the buttons and without the options form.
 */
import { isAdministrator } from '#contract/auth/role-access.ts';
import { type ProjectRole, projectRoles, type ProjectSettings } from '#contract/teamwork/project-roles.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actor } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { figureColumn } from '../project-columns.tsx';
import { projectSettings } from '../project-data.ts';
import { refusedAs, savedKeeping } from '../project-forms.tsx';
import { TITLES } from '../project-sections.ts';
import { PROJECT_WORDS } from '../project-terms.ts';
import { changeSettings, limitLabel, openRoleEditor, permissionNames, readSettings } from './role-editor.tsx';

/**
 * Falls back to an empty list when there are no settings or no custom roles in them, so the table
 * can show its empty text instead of handling a missing value.
 */
const customRoles = partOf(projectSettings, ({ settings }) => settings?.customRoles ?? []);

/**
 * The word 'all' stands beside the list form and has to be tested first, as a string has no `map`.
 * A role without permissions takes the empty default and yields an empty text.
 */
function permissionsText(permissions: readonly string[] | 'all' = []): string {
  return permissions === 'all'
    ? lang('Everything', 'Kila kitu')
    : permissions.map((key) => permissionNames.label(key)).join(', ');
}

/**
 * Used for the starting values and handed to `editedSettings`, so both sides have the same shape.
 * An unset retention becomes null, which keeps it apart from 0, a percentage somebody may really
 * choose.
 */
const optionValues = ({ requireProjectOnCost = false, defaultRetentionPercent }: ProjectSettings) => ({
  requireProjectOnCost,
  retention: defaultRetentionPercent ?? null,
});

function Options({ settings }: { settings: ProjectSettings }) {
  const labels = { retention: lang('Default retention', 'Zuio la dhamana la kawaida') };
  const initial = optionValues(settings);
  const form = useForm({
    initial,
    record: editedSettings(readSettings, settings, optionValues),
    // A cleared retention is left out of the change, not sent as null: spreading `false` adds no
    // key. With the switch on and the field blank, only `requireProjectOnCost` goes out, whereas a
    // retention of 0 is sent because the test is against null.
    submit: ({ requireProjectOnCost, retention }) =>
      changeSettings(() => ({
        requireProjectOnCost,
        ...(retention !== null && { defaultRetentionPercent: retention }),
      })),
    failure: refusedAs(PROJECT_WORDS.notSaved()),
    // Since a blank retention was never sent, the form goes back to the earlier figure: starting
    // at 10 and saving a cleared field resets it to 10. The identity check holds only while the
    // form still has the very values that were submitted.
    onSaved(_, values) {
      toast(savedKeeping(initial, values, labels));
      // What was typed since then stays.
      if (form.values === values) form.reset({ ...values, retention: values.retention ?? initial.retention });
    },
  });
  return (
    <Form form={form} columns={1}>
      <SwitchField
        id="pmRequireProject"
        field={form.fields.requireProjectOnCost}
        label={lang('Every cost must carry a project', 'Kila gharama lazima iwe na mradi')}
        hint={lang(
          'Applies to the expenses, bills and journals entered in Accounting.',
          'Inahusu matumizi, bili na majarida yanayoingizwa kwenye Uhasibu.',
        )}
      />
      <NumberField
        id="pmDefaultRetention"
        field={form.fields.retention}
        label={labels.retention}
        hint={lang('For new projects that name none.', 'Kwa miradi mipya isiyotaja lake.')}
        min={0}
        max={100}
        suffix="%"
        nullable
      />
    </Form>
  );
}

/**
 * In the table, a role without a project list reads as "All", while an empty list would show 0,
 * because `??` steps in only for a missing value. In the same way only `active === false` marks a
 * role inactive, so one that lacks the flag counts as active.
 */
export function View() {
  useFresh(projectSettings);
  const isAdmin = isAdministrator(actor.value);
  return (
    <Screen
      title={TITLES.roles()}
      description={lang('Give a member a role in Settings → Team.', 'Mpe mwanatimu jukumu kwenye Mipangilio → Timu.')}
      mainAction={isAdmin && { label: lang('New role', 'Jukumu jipya'), run: () => void openRoleEditor() }}
    >
      <RecordList<ProjectRole>
        source={customRoles}
        rowKey={(role) => role.key}
        search={false}
        paged={false}
        empty={lang('No roles of your own yet.', 'Bado hamna majukumu yenu wenyewe.')}
        rowActions={(role) => [isAdmin && { label: WORDS.edit(), run: () => void openRoleEditor(role) }]}
        columns={[
          textColumn(lang('Role', 'Jukumu'), (role) => role.label, { strong: true, detail: (role) => role.key }),
          textColumn(lang('Permissions', 'Ruhusa'), (role) => permissionsText(role.permissions), { phone: 'wide' }),
          textColumn(lang('Projects', 'Miradi'), (role) => role.projects?.length ?? lang('All', 'Yote')),
          figureColumn(limitLabel(), (role) => role.approvalLimitTzs),
          badgeColumn(WORDS.status(), ({ active }) =>
            active === false
              ? { label: lang('Inactive', 'Halitumiki') }
              : { label: lang('Active', 'Linatumika'), tone: 'success' },
          ),
        ]}
      />
      <Grid align="start">
        <Card title={lang('Built-in roles', 'Majukumu yaliyopo tayari')}>
          <ItemList>
            {Object.values(projectRoles.roles).map(({ label, swahiliLabel = label, permissions }) => (
              <Item title={lang(label, swahiliLabel)} detail={permissionsText(permissions)} />
            ))}
          </ItemList>
        </Card>
        {isAdmin && (
          <Card title={lang('Options', 'Machaguo')}>
            <Loaded resource={projectSettings}>{({ settings = {} }) => <Options settings={settings} />}</Loaded>
          </Card>
        )}
      </Grid>
    </Screen>
  );
}
