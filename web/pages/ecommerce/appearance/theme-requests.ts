/*
 * Reads theme values from the shared store setup and sends changes and AI requests to the server.
 * The screens take their starting values from here, let the user edit a copy, and hand it back to
 * saveTheme. A suggestion goes another way: suggestDesign cleans up the answer, then withDesign
 * lays it over existing values or applyAiDesign saves it as a theme of its own.
 */
import { normalizeHex } from '#contract/ecommerce/colour-harmony.ts';
import {
  DEFAULT_CALL_TO_ACTION,
  DEFAULT_FONT,
  STORE_FONTS,
  type ThemeDesign,
  themeOf,
  type ThemeValues,
  themeValues,
} from '#contract/ecommerce/themes.ts';
import { lang, language } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { storeData, storeSetup } from '../store-data.ts';
import { withNote } from '../store-words.ts';

/**
 * The saved theme record comes first, then the key on the store, then the default theme. Empty
 * keys are passed over like missing ones.
 */
export function appliedThemeKey(): string {
  return storeSetup.data?.theme?.theme_key || storeSetup.data?.store?.theme_key || themeOf(undefined).id;
}

/** As it was saved for the store, else with sample texts in the reader's language. */
export const valuesOfTheme = (themeKey: string) => themeValues(themeKey, storeSetup.data?.theme, language.value);

/** For a form on this look. Another theme that was chosen meanwhile has values of its own. */
export const editedTheme = (themeKey: string, shown: ThemeValues) =>
  editedSettings(storeSetup, storeSetup.data ?? {}, ({ theme }): Partial<ThemeValues> =>
    theme?.theme_key === themeKey ? themeValues(themeKey, theme, language.value) : shown,
  );

/**
 * A function, like themeSaved, so that the message is in the language in use when the form is
 * opened.
 */
export const themeFailure = () => ({
  opening: lang('Failed to save theme: ', 'Imeshindwa kuhifadhi mandhari: '),
  fallback: lang('Unknown error', 'Hitilafu isiyojulikana'),
});

export const themeSaved = () => lang('Theme saved and applied! ✓', 'Mandhari yamehifadhiwa na kutumika! ✓');

/** A form's `submit`: a text says why nothing was sent. */
export function saveTheme(themeKey: string, { darkMode, ...values }: ThemeValues) {
  // The request is addressed by the store's id, so without one the function returns a text and
  // sends nothing.
  const storeId = storeSetup.data?.store?.store_id;
  if (!storeId)
    return lang('Save your store setup first (Store Setup tab)', 'Hifadhi usanidi wa duka kwanza (Usanidi wa Duka)');
  // darkMode is taken out of the values and is not sent itself. The server gets the outcome as
  // three colours, which come from the theme and not from the form.
  const { bg, fg, card } = darkMode ? themeOf(themeKey).dark : { bg: '', fg: '', card: '' };
  const ctaText = values.ctaText || DEFAULT_CALL_TO_ACTION;
  return storeData.call('PUT /ecommerce/stores/:storeId/theme', {
    params: { storeId },
    body: { themeKey, ...values, ctaText, darkModeBg: bg, darkModeFg: fg, darkModeCardBg: card },
  });
}

/** The offered font that holds the first family of a suggestion such as "Poppins, sans-serif". */
function offeredFont(suggested = ''): string | undefined {
  // "Poppins, sans-serif" becomes "poppins", which is then looked for inside each offered font's
  // name. An empty family has to be stopped here, since an empty text is contained in every name
  // and would pick the first font.
  const family = suggested.split(',')[0]?.trim().toLowerCase();
  return family ? STORE_FONTS.find((font) => font.toLowerCase().includes(family)) : undefined;
}

/** Nothing when it failed, which has then been said. */
export async function suggestDesign(businessType: string, done: string): Promise<ThemeDesign | undefined> {
  toast(lang('AI suggesting theme colors...', 'AI inapendekeza rangi za mandhari...'), 'info');
  // An empty store name is turned into undefined, so that it counts as not given.
  const storeName = storeSetup.data?.store?.store_name || undefined;
  const result = await storeData.call('POST /ecommerce/suggest-theme', {
    body: { businessType, storeName },
    bare: true,
  });
  // The failure is reported here and not thrown; callers need only check for undefined.
  if (!result.ok) {
    toast(failureText(result, lang('AI theme suggestion failed', 'AI imeshindwa kupendekeza mandhari')), 'error');
    return undefined;
  }
  toast(withNote(done, result.data));
  const { primaryColor, accentColor, backgroundColor, fontFamily } = result.data;
  // A colour that cannot be read or a font that is not offered leaves its field undefined, which
  // the users of the design treat as not suggested.
  return {
    primaryColor: normalizeHex(primaryColor),
    accentColor: normalizeHex(accentColor),
    backgroundColor: normalizeHex(backgroundColor),
    fontFamily: offeredFont(fontFamily),
  };
}

/**
 * Returns a new set and leaves the given one alone. Where the design has no value the old one
 * stays, and so do the texts, the switches and the two colours that a design does not cover.
 */
export function withDesign(values: ThemeValues, design: ThemeDesign): ThemeValues {
  return {
    ...values,
    primaryColor: design.primaryColor ?? values.primaryColor,
    accentColor: design.accentColor ?? values.accentColor,
    backgroundColor: design.backgroundColor ?? values.backgroundColor,
    fontFamily: design.fontFamily ?? values.fontFamily,
  };
}

export async function applyAiDesign(design: ThemeDesign): Promise<unknown> {
  const storeId = storeSetup.data?.store?.store_id;
  // Unlike saveTheme, this is called from a button and not a form, so it shows the reason itself.
  if (!storeId) return toast(lang('Save your store setup first', 'Hifadhi usanidi wa duka kwanza'), 'error');
  // Background and font get fixed defaults when the suggestion lacks them. The texts and dark
  // colours that saveTheme sends are not part of this body.
  const { primaryColor, accentColor, backgroundColor = '#FFFFFF', fontFamily = DEFAULT_FONT } = design;
  const body = { themeKey: 'ai-generated', primaryColor, accentColor, backgroundColor, fontFamily };
  return runRequest({
    request: () => storeData.call('PUT /ecommerce/stores/:storeId/theme', { params: { storeId }, body }),
    success: lang('AI design applied and saved!', 'Muundo wa AI umetumika na kuhifadhiwa!'),
    failure: lang('Failed to save theme', 'Imeshindwa kuhifadhi mandhari'),
  });
}
