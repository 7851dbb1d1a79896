import { html } from 'hono/html';
import { type ThemeDesign, themeOf } from '#contract/ecommerce/themes.ts';
import { inWords } from '#contract/wording.ts';

const TRADES: [words: RegExp, themeKey: string, font: string][] = [
  [/hardware|build|cement|ujenzi/iu, 'hardware', 'Roboto'],
  [/food|grocer|farm|rice|chakula|mboga/iu, 'grocery', 'Poppins'],
  [/fashion|cloth|boutique|nguo|mitindo/iu, 'fashion', 'Georgia'],
  [/phone|electr|computer|simu/iu, 'electronics', 'Inter'],
  [/beauty|health|pharma|urembo|dawa/iu, 'beauty', 'Trebuchet MS'],
];

export function suggestTheme({ businessType, storeName }: { businessType: string; storeName: string }): ThemeDesign {
  const tradeIn = (text: string) => TRADES.find(([words]) => words.test(text));
  const [, themeKey, fontFamily = 'Inter'] = tradeIn(businessType) ?? tradeIn(storeName) ?? [];
  const { colors, light } = themeOf(themeKey);
  return { primaryColor: colors.primary, accentColor: colors.accent, backgroundColor: light.bg, fontFamily };
}

export function describeProduct({ title, category, storeName }: Record<'title' | 'category' | 'storeName', string>) {
  const range = category ? `our ${category} range` : 'our range';
  return {
    shortDescription: `${title}, from ${range}.`,
    fullDescription: `${title} is part of ${range} at ${storeName}. Order it online and choose the delivery that suits you.`,
    seoTitle: `${title} | ${storeName}`.slice(0, 60),
    seoDescription: `Buy ${title} online from ${storeName}, with delivery in Tanzania.`.slice(0, 160),
  };
}

const PAGES: [words: RegExp, title: string, text: string][] = [
  [/about/u, 'About Us', 'We are a Tanzanian business that sells goods we trust, at fair prices.'],
  [/contact/u, 'Contact Us', 'Call or write to us. We answer on every working day.'],
  [/faq/u, 'Frequently Asked Questions', 'To order, enter the quantities and your phone number. We call to confirm.'],
  [/shipping/u, 'Shipping', 'The price and the time of delivery depend on your area, and are shown when you order.'],
  [/return/u, 'Returns', 'Keep your invoice, and tell us at once if anything arrives damaged or wrong.'],
  [/privacy/u, 'Privacy Policy', 'We use your name and phone number only to fulfil your order.'],
  [/terms/u, 'Terms and Conditions', 'Prices are in Tanzanian shillings. An order stands once we have confirmed it.'],
];

export function writePage(asked: { pageType: string; title?: string | undefined; storeName: string }) {
  const [, usualTitle, text = 'Tell your customers what they should know here.'] =
    PAGES.find(([words]) => words.test(asked.pageType)) ?? [];
  const title = asked.title || usualTitle || inWords(asked.pageType);
  const content = html`<h1>${title}</h1>
    <p>Welcome to ${asked.storeName}.</p>
    <p>${text}</p>`;
  return { title, content: content instanceof Promise ? '' : content.toString() };
}
