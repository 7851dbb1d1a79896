/*
 * The coffee setup screen, with tabs for the catalog, the operating rules and the people. The
 * chosen tab is held in a module-level signal, so it outlasts the screen being closed and opened
 * again. The first two tabs show parts of one settings form, while the third replaces it with the
 * team's roles and a separate form for approval ceilings. Both forms copy settings() when they
 * mount, so they are rendered inside Loaded, and showSection asks before a move that would unmount
 * one of them.
 */
import { signal } from '@preact/signals';
import { COFFEE_RULES } from '#contract/manufacturing/coffee/roles.ts';
import type { CoffeeSettings } from '#contract/manufacturing/coffee/settings.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { openFlow } from '../../forms/open-flow.ts';
import { TeamRoles } from '../../shared-mode/team-roles.tsx';
import { tabName } from '../frame/tab-names.ts';
import { roles, settings, settingsStore } from '../frame/works.ts';
import { CatalogFields, OperationFields, useSettingsForm } from './settings-form.tsx';
import { withFigure } from './settings-values.ts';

const section = signal('catalog');

/** One box for each role that approves. */
const ceilingsOf = ({ movementApprovalLimitsKg: limits }: CoffeeSettings): Record<string, number | null> =>
  Object.fromEntries(COFFEE_RULES.fullAccess.map((role) => [role, limits?.[role] ?? null]));

/**
 * Kept apart from the main settings form: it edits only movementApprovalLimitsKg, and saves
 * through the same settingsStore.
 */
function Ceilings() {
  const form = useForm({
    initial: ceilingsOf(settings()),
    record: editedSettings(settingsStore.resource, settings(), ceilingsOf),
    // Folds the boxes into the stored limits, one role at a time. If two roles are stored at 500
    // and 200 kg, and the first is cleared while the second is set to 300, only the second
    // remains, at 300. The fold starts from the stored limits and not from an empty record, so a
    // limit for a role that has no box here is kept.
    async submit(ceilings) {
      const saved = await settingsStore.patch(({ movementApprovalLimitsKg: limits }) => ({
        movementApprovalLimitsKg: Object.entries(ceilings).reduce(
          (all, [role, kg]) => withFigure(all, role, kg),
          limits ?? {},
        ),
      }));
      if (saved.ok) return saved;
      // A refusal because of the role is told apart from other failures, as trying again would not
      // help that person.
      return saved.data.error === 'role_required'
        ? lang('You do not have permission to change approval ceilings.', 'Huna ruhusa ya kubadilisha vikomo.')
        : lang('Could not save ceilings.', 'Imeshindwa kuhifadhi vikomo.');
    },
    onSaved: () => toast(lang('Approval ceilings saved.', 'Vikomo vimehifadhiwa.')),
  });
  return (
    <Card
      title={lang('Approval ceilings', 'Vikomo vya idhini')}
      description={lang(
        'The most that a role may approve in one movement. Leave blank for no ceiling.',
        'Kiasi cha juu ambacho jukumu linaweza kuidhinisha kwa uhamishaji mmoja. Acha wazi kama hakuna kikomo.',
      )}
    >
      <Form form={form} columns={3}>
        {COFFEE_RULES.fullAccess.map((role) => {
          // ceilingsOf gives each of these roles a key, with null where no limit is stored, so a
          // role without a ceiling still has a field for its box.
          const field = form.fields[role];
          return (
            field && <NumberField key={role} nullable min={0} suffix="kg" label={roles.labelOf(role)} field={field} />
          );
        })}
      </Form>
    </Card>
  );
}

function People() {
  const words = {
    empty: lang('No team members yet.', 'Hakuna wafanyakazi bado.'),
    saved: lang(
      'Role updated. Takes effect next time they log in.',
      'Jukumu limesasishwa. Litaanza kazi atakapoingia tena.',
    ),
    failed: lang(
      'Could not update role — only an account owner/admin can change this',
      'Imeshindwa kubadilisha nafasi — mmiliki/msimamizi pekee anaweza',
    ),
  };
  return (
    <>
      <TeamRoles roles={roles} words={words} />
      <Ceilings />
    </>
  );
}

/** One form serves both sections, so that edits outlive a change between them. */
function SettingsSections() {
  // No afterSave is passed, as there is no dialog to close. The hook must stay above the choice of
  // section: called inside either branch's component, it would start again on each change of tab.
  const form = useSettingsForm();
  const isCatalog = section.value === 'catalog';
  // The button beside the title belongs to the section on show: grades for the catalog, the
  // value-chain scope for the operating rules.
  const opener = isCatalog ? (
    <Button size="small" onClick={() => openFlow('coffee-manage-grades')}>
      {lang('Manage grades', 'Simamia madaraja')}
    </Button>
  ) : (
    <Button size="small" onClick={() => openFlow('coffee-role-switch', { tab: 'scope' })}>
      {lang('Value-chain scope', 'Upeo wa mnyororo')}
    </Button>
  );
  return (
    <Card
      title={isCatalog ? lang('Coffee catalog', 'Katalogi ya Kahawa') : lang('Operating rules', 'Sheria za uendeshaji')}
      actions={opener}
    >
      <Form form={form} columns={1}>
        {isCatalog ? <CatalogFields fields={form.fields} /> : <OperationFields fields={form.fields} />}
      </Form>
    </Card>
  );
}

async function showSection(value: string): Promise<void> {
  // Catalog to operations keeps the same form mounted, so the tab changes at once. Going from
  // either to people, or back, unmounts a form, so mayLeaveForms is awaited first. If it answers
  // no, the signal is not touched and the old tab stays selected. peek is enough here, as an event
  // handler has nothing to subscribe.
  const keepsForm = ![section.peek(), value].includes('people');
  if (keepsForm || (await mayLeaveForms())) section.value = value;
}

export function View() {
  const title = tabName('coffee-setup');
  return (
    <Screen
      title={title}
      description={lang(
        'Configure the coffee catalog, operating rules and team access. These are live tenant settings, not sample values.',
        'Weka orodha za kahawa, kanuni za uendeshaji na ruhusa za timu. Hii ni mipangilio halisi ya kampuni yako, si mifano.',
      )}
    >
      <Tabs
        label={title}
        value={section.value}
        onChange={showSection}
        options={[
          { value: 'catalog', label: lang('Catalog', 'Katalogi') },
          { value: 'operations', label: lang('Operations', 'Uendeshaji') },
          { value: 'people', label: lang('People', 'Watu') },
        ]}
      />
      <Loaded resource={settingsStore.resource}>
        {() => (section.value === 'people' ? <People /> : <SettingsSections />)}
      </Loaded>
    </Screen>
  );
}
