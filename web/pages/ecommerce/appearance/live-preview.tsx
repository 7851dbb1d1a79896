/*
 * Shows the real storefront in a frame with the unsaved theme values carried in its address. Each
 * change of values makes a new address, and the frame follows after a short pause. A store without
 * an address of its own gets a hint instead.
 */
import { useEffect, useState } from 'preact/hooks';
import { getStorefrontPath } from '#contract/ecommerce/store-address.ts';
import { DEFAULT_CALL_TO_ACTION, type ThemeValues } from '#contract/ecommerce/themes.ts';
import { lang } from '#core/language.ts';
import { withQuery } from '#core/requests/request.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { storeSetup } from '../store-data.ts';

/** A burst of changes loads the storefront once. */
const RELOAD_PAUSE_MS = 120;

/**
 * The switches are written out as words or digits for the query. An empty button text becomes the
 * default, as it does on saving.
 */
function previewAddress(slug: string, themeKey: string, values: ThemeValues): string {
  const { primaryColor, accentColor, secondaryColor, dangerColor, backgroundColor, fontFamily } = values;
  return withQuery(getStorefrontPath(slug), {
    preview: 1,
    mode: values.darkMode ? 'dark' : 'light',
    themeKey,
    primaryColor,
    accentColor,
    secondaryColor,
    dangerColor,
    backgroundColor,
    fontFamily,
    showBanner: values.showBanner ? '1' : '0',
    bannerText: values.bannerText,
    tagline: values.tagline,
    heroSubtitle: values.heroSubtitle,
    ctaText: values.ctaText || DEFAULT_CALL_TO_ACTION,
  });
}

/**
 * The time makes the address new at each load. Joining with & relies on the query that
 * previewAddress has already begun.
 */
const fresh = (address: string) => `${address}&t=${Date.now()}`;

function StorefrontFrame({ address }: { address: string }) {
  const [shown, setShown] = useState(() => fresh(address));
  useEffect(() => {
    // Nothing to do when the frame already shows this address. The comparison includes "&t=", so
    // an address that is merely the beginning of the shown one still causes a reload.
    if (shown.startsWith(`${address}&t=`)) return undefined;
    const timer = setTimeout(() => setShown(fresh(address)), RELOAD_PAUSE_MS);
    // Each new address cancels the waiting timer: changes at 0, 50 and 100 ms lead to one load, at
    // about 220 ms.
    return () => clearTimeout(timer);
  }, [address, shown]);
  // A new frame for each address, or every change would add a step to the browser's history.
  return (
    <iframe
      key={shown}
      id="themeEditorLiveFrame"
      class="live-preview"
      title={lang('Live preview', 'Mwonekano halisi')}
      sandbox="allow-scripts allow-same-origin allow-forms"
      src={shown}
    />
  );
}

export function LivePreview({ themeKey, values }: { themeKey: string; values: ThemeValues }) {
  const slug = storeSetup.data?.store?.store_slug;
  if (slug) return <StorefrontFrame address={previewAddress(slug, themeKey, values)} />;
  return (
    <EmptyState>
      {lang('Give your store an address to see it here.', 'Lipe duka lako anwani ili ulione hapa.')}
    </EmptyState>
  );
}
