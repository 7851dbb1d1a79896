/*
 * Draws the shop's appearance screen once the store setup has loaded. The gallery opens a theme in
 * the editor dialog, a short form changes the colours and font of the theme in use, and a third
 * card asks the AI for a design. They all start from the applied theme's key and its values in the
 * shared storeSetup, while unsaved edits and suggestions stay inside their own card.
 */
import { useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import {
  STORE_FONTS,
  type ThemeDefinition,
  type ThemeDesign,
  themeProperties,
  THEMES,
  type ThemeValues,
} from '#contract/ecommerce/themes.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { PictureChoice, PictureChoices } from '#ui/display/picture-choice.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { Form } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useStored } from '#ui/form/use-stored.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { buttonFor } from '../actions.ts';
import { storeSetup } from '../store-data.ts';
import { STORE_WORDS } from '../store-words.ts';
import { COLOUR_NAMES, DesignPreview } from './design-preview.tsx';
import {
  appliedThemeKey,
  applyAiDesign,
  saveTheme,
  suggestDesign,
  themeFailure,
  themeSaved,
  valuesOfTheme,
  withDesign,
  editedTheme,
} from './theme-requests.ts';

/**
 * A theme together with the values it is shown with. The two travel as a pair because the previews
 * and the save need both.
 */
interface Look {
  themeKey: string;
  values: ThemeValues;
}

/**
 * The small picture uses the theme's own properties and the values saved for the store, or sample
 * texts. A click loads the editor's code first; if forDialog gives nothing back, no editor opens.
 */
function GalleryTheme({ theme: { id, name } }: { theme: ThemeDefinition }) {
  const values = valuesOfTheme(id);
  return (
    <PictureChoice
      picture={
        <span class="shop-mock-hero" style={themeProperties(id, values)} aria-hidden="true">
          <strong>{values.tagline}</strong>
          <span class="shop-mock-button">{values.ctaText}</span>
        </span>
      }
      name={lang(...name)}
      badge={id === appliedThemeKey() && <Badge tone="success">{lang('In use', 'Yanatumika')}</Badge>}
      onClick={async () => (await forDialog(import('./theme-editor.tsx')))?.openThemeEditor(id)}
    />
  );
}

/**
 * Shows four of the theme's values as fields, but the form holds the whole set. Saving therefore
 * sends the tagline, banner and other texts along unchanged.
 */
function CurrentLook({ themeKey, values }: Look) {
  const form = useForm({
    initial: values,
    record: editedTheme(themeKey, values),
    // saveTheme may return a text instead of a request, when there is no store to save to yet.
    submit: (typed) => saveTheme(themeKey, typed),
    onSaved: () => toast(themeSaved()),
    failure: themeFailure(),
  });
  // Passes the form the stored values again at each drawing, since the initial ones above count
  // for its start. This covers a change of values under the same theme key, where the form is not
  // built anew.
  useStored(form, values);
  const { fields } = form;
  return (
    <Card title={lang('Colours and font', 'Rangi na aina ya herufi')}>
      <Form form={form} submitLabel={lang('Save Appearance', 'Hifadhi Muonekano')}>
        <ColourField required field={fields.primaryColor} label={COLOUR_NAMES.primaryColor()} />
        <ColourField required field={fields.accentColor} label={COLOUR_NAMES.accentColor()} />
        <ColourField required field={fields.backgroundColor} label={lang('Background', 'Rangi ya nyuma')} />
        <SelectField field={fields.fontFamily} label={lang('Font', 'Aina ya herufi')} options={STORE_FONTS} />
        <DesignPreview themeKey={themeKey} values={form.values} />
      </Form>
    </Card>
  );
}

/**
 * The suggestion lives in a signal of this card and is not saved until Apply Design is pressed.
 * The preview lays it over the current values with dark mode off, in keeping with applyAiDesign,
 * which sends no dark colours.
 */
function AiDesign({ themeKey, values }: Look) {
  const trade = useSignal('');
  const design = useSignal<ThemeDesign | undefined>(undefined);

  async function generate() {
    const done = lang('Design ready. Review it, then apply.', 'Muundo uko tayari. Ukague, kisha uutumie.');
    // A failed attempt gives undefined, and the design shown before it then stays. An empty or
    // blank answer to the question is sent as 'general retail'.
    design.value = (await suggestDesign(trade.value.trim() || 'general retail', done)) ?? design.value;
  }

  // Read once, so that the Apply button sends the same design that the preview beside it shows.
  const shown = design.value;
  return (
    <Card
      title={lang('AI Design', 'Muundo wa AI')}
      description={lang('Colours and a font to suit what you sell.', 'Rangi na aina ya herufi inayofaa unachouza.')}
    >
      <TextField
        field={trade}
        label={lang('What do you sell?', 'Unauza nini?')}
        placeholder={lang('Clothes, food, phones…', 'Nguo, chakula, simu…')}
      />
      <Row>
        <Button icon={Sparkles} busyLabel={STORE_WORDS.thinking()} onClick={generate}>
          {lang('Generate Design', 'Buni Muundo')}
        </Button>
        {shown && <Button onClick={() => applyAiDesign(shown)}>{lang('Apply Design', 'Tumia Muundo')}</Button>}
      </Row>
      {shown && <DesignPreview themeKey={themeKey} values={withDesign({ ...values, darkMode: false }, shown)} />}
    </Card>
  );
}

/**
 * The key on CurrentLook is the theme's key: when another theme is applied, the form is thrown
 * away and started with that theme's values. Without it, edits to the old theme could be saved
 * under the new key.
 */
function Studio() {
  const themeKey = appliedThemeKey();
  const values = valuesOfTheme(themeKey);
  const themes = lang('Themes', 'Mandhari');
  return (
    <>
      <Card
        title={themes}
        description={lang('Choose one to adjust and preview it.', 'Chagua moja ili kuyarekebisha na kuyaona.')}
      >
        <PictureChoices label={themes} width={300}>
          {THEMES.map((theme) => (
            <GalleryTheme key={theme.id} theme={theme} />
          ))}
        </PictureChoices>
      </Card>
      <Grid align="start">
        <CurrentLook key={themeKey} themeKey={themeKey} values={values} />
        <AiDesign themeKey={themeKey} values={values} />
      </Grid>
    </>
  );
}

/**
 * Studio is drawn inside Loaded, because the applied theme and its values are read from
 * storeSetup.
 */
export function View() {
  return (
    <Screen id="tab-appearance" title={STORE_WORDS.appearance()} moreActions={[buttonFor('ecPreviewStore')]}>
      <Loaded resource={storeSetup}>{() => <Studio />}</Loaded>
    </Screen>
  );
}
