/*
 * Draws a mock storefront and a row of colour chips from a set of theme values, without a request
 * to the real shop. The look reaches the mock as style properties on its outer element. The
 * store's name and categories come from shared data, with samples in their place while there are
 * none.
 */
import { DEFAULT_CALL_TO_ACTION, themeOf, themeProperties, type ThemeValues } from '#contract/ecommerce/themes.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Text } from '#ui/display/text.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { categories, storeSetup } from '../store-data.ts';
import './appearance.css';

const MOST_CATEGORIES = 8;
/**
 * The prices also serve as keys in the list, so they must differ from one another.
 */
const SAMPLE_PRICES = [12_000, 45_000, 8500];

/**
 * Functions, so that a name is looked up in the current language at each drawing. The form's
 * fields use them too, which keeps a colour's name the same beside its field and its chip.
 */
export const COLOUR_NAMES = {
  primaryColor: () => lang('Primary', 'Rangi kuu'),
  accentColor: () => lang('Accent', 'Rangi ya msisitizo'),
  secondaryColor: () => lang('Secondary', 'Rangi ya pili'),
  dangerColor: () => lang('Danger', 'Rangi ya tahadhari'),
};

export function PaletteChips({ values }: { values: ThemeValues }) {
  return (
    <Row id="themeEditorPalette" gap="medium">
      {(['primaryColor', 'accentColor', 'secondaryColor', 'dangerColor'] as const).map((colour) => (
        <Row key={colour} gap="tight">
          <span class="theme-swatch" style={{ background: values[colour] }} />
          <Text size="small">
            {COLOUR_NAMES[colour]()} <code>{values[colour]}</code>
          </Text>
        </Row>
      ))}
    </Row>
  );
}

function categoryNames(themeKey: string): string[] {
  // A category counts as visible unless is_visible is exactly false, so a missing value keeps it.
  // Those without a name are dropped.
  const own = (categories.data ?? []).flatMap(({ name, is_visible: isVisible }) =>
    name && isVisible !== false ? name : [],
  );
  // Ten visible categories give the first eight. With none, or before they have loaded, the
  // theme's sample names are shown, and the limit does not apply to these.
  return own.length > 0 ? own.slice(0, MOST_CATEGORIES) : themeOf(themeKey).categories.map((name) => lang(...name));
}

/** A mock storefront in the given look. */
export function DesignPreview({ themeKey, values }: { themeKey: string; values: ThemeValues }) {
  // The banner needs both its switch and a text. The button falls back to the same default words
  // that saveTheme would send, so the mock matches what gets saved.
  return (
    <div class="shop-mock" style={themeProperties(themeKey, values)}>
      {values.showBanner && values.bannerText && <p class="shop-mock-banner">{values.bannerText}</p>}
      <div class="shop-mock-body">
        <strong>{storeSetup.data?.store?.store_name || lang('My Store', 'Duka Langu')}</strong>
        <div class="shop-mock-hero">
          <strong>{values.tagline}</strong>
          {values.heroSubtitle && <p>{values.heroSubtitle}</p>}
          <span class="shop-mock-button">{values.ctaText || DEFAULT_CALL_TO_ACTION}</span>
        </div>
        <Row gap="tight">
          {categoryNames(themeKey).map((name) => (
            <span key={name} class="shop-mock-chip">
              {name}
            </span>
          ))}
        </Row>
        <div class="shop-mock-products">
          {SAMPLE_PRICES.map((price) => (
            <strong key={price}>{formatMoney(price)}</strong>
          ))}
        </div>
      </div>
    </div>
  );
}
