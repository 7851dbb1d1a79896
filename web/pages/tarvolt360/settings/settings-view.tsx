/*
 * Draws the settings page for the current mode: it picks the category from the page's section and
 * shows either a shared panel or the mode's own form. A mode's categories come from the
 * settings.tsx in its folder, loaded on demand, while the stored values are read from the server.
 * SettingsForm turns the groups into fields, saves them in one request and then updates
 * modeSettings, so other readers of those settings see the new values without another load.
 */
import { type Mode, MODE_API } from '#contract/fleet/record-types.ts';
import type { ModeSettings } from '#contract/fleet/register-requests.ts';
import { lang } from '#core/language.ts';
import { activeSection } from '#core/page-navigation.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { heading } from '../forms/fields.tsx';
import type { FormValues } from '../forms/form-spec.ts';
import { firstValues, FormFields, sentValues } from '../forms/record-form.tsx';
import { currentMode, settingsCategories } from '../frame/modes.ts';
import { fleetData, may, modeSettings } from '../register/records.ts';
import { Alerts } from './alerts.tsx';
import type { SettingsGroup, SettingsScreens } from './settings-spec.ts';
import { TeamAndLocations } from './team.tsx';

/**
 * Vite fills this with a map from each matching path to a function that imports it, so a mode's
 * screens are fetched only when its settings are opened. The keys keep the relative form written
 * here, and the lookup in OwnCategory must build the same string.
 */
const folders = import.meta.glob<{ screens: SettingsScreens }>('../*/settings.tsx');

/** An empty number is saved as 0. */
function asSettings(values: FormValues): ModeSettings {
  // Text and switch values pass through as they are; the rest goes through Number, which turns
  // null into 0. A numeric string such as "12" stays text.
  const stored = (value: unknown) => (typeof value === 'string' || typeof value === 'boolean' ? value : Number(value));
  return Object.fromEntries(Object.entries(values).map(([key, value]) => [key, stored(value)]));
}

function SettingsForm({ mode, groups, stored }: { mode: Mode; groups: SettingsGroup[]; stored: ModeSettings }) {
  // Headings separate the groups only when there are several, since a single group already stands
  // under the category's title.
  const fields = groups.flatMap((group) => (groups.length > 1 ? [heading(group.name), ...group.fields] : group.fields));
  // Runs the stored settings through the fields, and serves both the first values and the later
  // comparison with a fresh read, so defaults are applied alike in both.
  const valuesOf = (settings: ModeSettings) => firstValues(fields, settings);
  const readSettings = async () =>
    mapResult(await modeSettings[mode].reload({ quietly: true }), ({ settings = {} }) => settings);
  const form = useForm({
    initial: valuesOf(stored),
    record: editedSettings(readSettings, stored, valuesOf),
    // Only this category's fields are sent. The mode goes out under its MODE_API name, not the id
    // used within the pages.
    submit: (values) =>
      fleetData.call('POST /tarvolt360/mode-settings', {
        body: { mode: MODE_API[mode], settings: asSettings(sentValues(fields, values)) },
        updates: true,
      }),
    staysOpen: true,
    onSaved({ settings }, values) {
      // The server's answer is preferred. Without one, the sent values are laid over the stored
      // ones, so keys from other categories survive: stored a 1 and b 2 with b sent as 3 gives a 1
      // and b 3.
      modeSettings[mode].update(() => ({
        settings: settings ?? { ...stored, ...asSettings(sentValues(fields, values)) },
      }));
      toast(lang('Settings saved.', 'Mipangilio imehifadhiwa.'));
    },
  });
  // Passed as a function so the guard reads the form's state when it asks, not the value at the
  // time of drawing.
  useUnsavedGuard(() => form.dirty.value);
  // Without the permission the fields are still shown, but a note takes the place of the save
  // button.
  const footer = may('settings.manage') ? (
    <Row>
      <SubmitButton of={form}>{lang('Save settings', 'Hifadhi mipangilio')}</SubmitButton>
    </Row>
  ) : (
    <p class="muted">
      {lang('Your role cannot change these settings.', 'Jukumu lako haliruhusu kubadili mipangilio hii.')}
    </p>
  );
  return (
    <Form form={form} footer={footer}>
      <FormFields fields={fields} form={form} />
    </Form>
  );
}

function OwnCategory({ mode, id }: { mode: Mode; id: string }) {
  // The optional call covers a mode without a settings.tsx: the resource then succeeds with
  // undefined and the page draws nothing under its title, instead of failing.
  const folder = useResource(async () => succeed(await folders[`../${mode}/settings.tsx`]?.()), [mode]);
  // Read afresh: the whole category is saved, and would undo what a colleague changed since the page opened. Quietly,
  // since the forms go by these settings too, and would fall back to the defaults when this read fails.
  const present = useResource(() => modeSettings[mode].reload({ quietly: true }), [mode]);
  return (
    <Loaded resource={folder}>
      {(loaded) => {
        // Calling the entry here builds its labels and fields at drawing time. A category may have
        // groups, an extra part or both, and the extra part does not wait for the stored settings
        // to load.
        const { groups, extra } = loaded?.screens[id]?.() ?? {};
        return (
          <>
            {groups && (
              <Card>
                <Loaded resource={present}>
                  {({ settings = {} }) => <SettingsForm mode={mode} groups={groups} stored={settings} />}
                </Loaded>
              </Card>
            )}
            {extra}
          </>
        );
      }}
    </Loaded>
  );
}

export function View() {
  const mode = currentMode();
  const categories = settingsCategories(mode);
  // An unknown or missing section falls back to the first category. With no categories at all the
  // id is empty, which matches no screen, and the title becomes the general word for settings. The
  // key on OwnCategory joins mode and id, so switching either one starts a new form and does not
  // carry typed values over.
  const category = categories.find(({ id }) => `settings:${id}` === activeSection.value) ?? categories[0];
  const id = category?.id ?? '';
  return (
    <Screen title={category?.label() ?? WORDS.settings()} description={category?.description?.()}>
      {id === 'team' && <TeamAndLocations />}
      {id === 'alerts' && <Alerts />}
      {id !== 'team' && id !== 'alerts' && <OwnCategory key={`${mode.id}:${id}`} mode={mode.id} id={id} />}
    </Screen>
  );
}
