/*
 * Opens a dialog in which a theme is adjusted beside its preview. The dialog's form owns the
 * draft: the fields and the AI suggestion write to it, and the previews are drawn from it. The
 * store's look stays as it is until the form is submitted through saveTheme.
 */
import { useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import { type BrandColour, harmonise, normalizeHex } from '#contract/ecommerce/colour-harmony.ts';
import { STORE_FONTS, themeOf, type ThemeValues } from '#contract/ecommerce/themes.ts';
import { lang } from '#core/language.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { theme as pageTheme } from '#shell/top-bar/appearance.ts';
import { Button } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { STORE_WORDS } from '../store-words.ts';
import { COLOUR_NAMES, DesignPreview, PaletteChips } from './design-preview.tsx';
import { LivePreview } from './live-preview.tsx';
import {
  saveTheme,
  suggestDesign,
  themeFailure,
  themeSaved,
  valuesOfTheme,
  withDesign,
  editedTheme,
} from './theme-requests.ts';

/**
 * The colours that can be edited here and that are tuned to one another. The danger colour has a
 * chip below the preview but no field.
 */
const BRAND_COLOURS: BrandColour[] = ['primaryColor', 'accentColor', 'secondaryColor'];

/**
 * The part of the form's state that these helpers need: fields to bind, values to read and set to
 * change several at once.
 */
type ThemeForm = Pick<FormState<ThemeValues>, 'fields' | 'values' | 'set'>;

async function suggest(form: ThemeForm): Promise<void> {
  const done = lang('AI suggested theme applied! Review and save.', 'Pendekezo la AI limewekwa! Kagua kisha uhifadhi.');
  // The draft as it was when the request went out, kept to tell later what the user changed while
  // waiting.
  const before = form.values;
  const design = await suggestDesign('general retail', done);
  // The order decides who wins: the suggestion is laid over the present draft, then the fields
  // changed since the request are put back on top. Someone who picks a new accent colour while
  // waiting keeps it, and still gets the suggested primary colour, background and font.
  if (design) form.set({ ...withDesign(form.values, design), ...changedFields(before, form.values) });
}

/**
 * Choosing one brand colour lets harmonise adjust the draft around it. This waits until
 * normalizeHex accepts the text, so a half-typed colour does not disturb the others.
 */
function ThemeFields({ form }: { form: ThemeForm }) {
  const { fields } = form;
  return (
    <Stack gap="small">
      {BRAND_COLOURS.map((colour) => (
        <ColourField
          required
          key={colour}
          field={fields[colour]}
          label={COLOUR_NAMES[colour]()}
          onChange={(chosen) => normalizeHex(chosen) && form.set(harmonise(colour, chosen))}
        />
      ))}
      <Button id="aiThemeBtn" icon={Sparkles} busyLabel={STORE_WORDS.thinking()} onClick={() => suggest(form)}>
        {lang('AI Suggest', 'AI Ipendekeze')}
      </Button>
      <SelectField
        id="themeFontFamily"
        field={fields.fontFamily}
        label={lang('Font', 'Aina ya herufi')}
        options={STORE_FONTS}
      />
      <TextField id="themeTagline" field={fields.tagline} label={lang('Tagline', 'Kaulimbiu')} />
      <TextField
        id="themeHeroSubtitle"
        field={fields.heroSubtitle}
        label={lang('Text under the headline', 'Maelezo chini ya kaulimbiu')}
      />
      <TextField id="themeCta" field={fields.ctaText} label={lang('Call to action', 'Maneno ya kitufe')} />
      <TextField id="themeBannerText" field={fields.bannerText} label={lang('Banner text', 'Maneno ya bango')} />
      <SwitchField id="themeShowBanner" field={fields.showBanner} label={lang('Show banner', 'Onyesha bango')} />
      <SwitchField id="themeDarkMode" field={fields.darkMode} label={lang('Dark mode', 'Mandhari meusi')} />
    </Stack>
  );
}

/**
 * Both kinds of preview take the same two properties, so one tag serves for either. The live one
 * is mounted while its tab is open, and the storefront is not loaded before that.
 */
function Previews({ themeKey, draft }: { themeKey: string; draft: ThemeValues }) {
  const tab = useSignal('design');
  // An admin page in dark mode shows the preview dark as well. This touches a copy: the draft, and
  // so what is saved, keeps the user's own choice.
  const values = { ...draft, darkMode: draft.darkMode || pageTheme.value === 'dark' };
  const Preview = tab.value === 'live' ? LivePreview : DesignPreview;
  return (
    <Stack>
      <Tabs
        label={lang('Preview', 'Mwonekano')}
        value={tab.value}
        onChange={(next) => (tab.value = next)}
        options={[
          { value: 'design', label: lang('Design', 'Muundo') },
          { value: 'live', label: lang('Live preview', 'Mwonekano halisi') },
        ]}
      />
      <Preview themeKey={themeKey} values={values} />
      <PaletteChips values={values} />
    </Stack>
  );
}

/**
 * Opening a theme does not apply it. Its key is fixed for the life of the dialog and goes out with
 * the values when they are saved.
 */
export function openThemeEditor(themeKey: string): void {
  const name = lang(...themeOf(themeKey).name);
  toast(
    lang(
      `Theme "${name}" ready. Review the preview, then save.`,
      `Mandhari "${name}" yako tayari. Yakague, kisha uhifadhi.`,
    ),
    'info',
  );
  // The function returns while the dialog is still open; nothing here waits for its result.
  void openFormDialog({
    id: 'themeEditorOverlay',
    title: `${lang('Theme Editor', 'Kihariri cha Mandhari')} · ${name}`,
    size: 'wide',
    columns: 1,
    submitLabel: lang('Save Theme', 'Hifadhi Mandhari'),
    busyLabel: lang('Saving theme...', 'Inahifadhi mandhari...'),
    initial: valuesOfTheme(themeKey),
    record: editedTheme(themeKey, valuesOfTheme(themeKey)),
    submit: (values) => saveTheme(themeKey, values),
    success: themeSaved(),
    failure: themeFailure(),
    // Called with the live form, so the fields and previews beside each other share one draft.
    body: (form) => (
      <div class="theme-editor">
        <ThemeFields form={form} />
        <Previews themeKey={themeKey} draft={form.values} />
      </div>
    ),
  });
}
