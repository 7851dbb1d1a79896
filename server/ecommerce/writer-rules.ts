/*
 * Writes store texts and picks designs by fixed rules, with no call to anything outside. Words in
 * the request are matched against ordered tables, and the first matching row supplies the theme or
 * page text, with a general answer when no row fits. Texts come in English and Swahili, chosen by
 * the reader's language.
 */
import { html } from 'hono/html';
import { type ThemeDesign, themeOf } from '#contract/ecommerce/themes.ts';
import { inWords, type Words } from '#contract/wording.ts';
import { readersLanguage, say } from '#server/platform/language.ts';

/**
 * Order matters, because the first match wins: 'health food' fits both the grocery and the beauty
 * row and becomes grocery. The patterns match inside words and ignore case, so 'Smartphones'
 * counts as electronics.
 */
const TRADES: [words: RegExp, themeKey: string, font: string][] = [
  [/hardware|build|cement|ujenzi/iu, 'hardware', 'Roboto'],
  [/food|grocer|farm|rice|chakula|mboga/iu, 'grocery', 'Poppins'],
  [/fashion|cloth|boutique|nguo|mitindo/iu, 'fashion', 'Georgia'],
  [/phone|electr|computer|simu/iu, 'electronics', 'Inter'],
  [/beauty|health|pharma|urembo|dawa/iu, 'beauty', 'Trebuchet MS'],
];

/**
 * The business type is tried before the store name, which is used when the type says nothing. Type
 * 'shop' with the name 'Mama Rice' gives grocery and Poppins, while type 'phones' with the same
 * name gives electronics and Inter.
 */
export function suggestTheme({ businessType, storeName }: { businessType: string; storeName: string }): ThemeDesign {
  const tradeIn = (text: string) => TRADES.find(([words]) => words.test(text));
  // With no match the theme key is undefined and the font is Inter, and themeOf is left to choose
  // the colours.
  const [, themeKey, fontFamily = 'Inter'] = tradeIn(businessType) ?? tradeIn(storeName) ?? [];
  const { colors, light } = themeOf(themeKey);
  return { primaryColor: colors.primary, accentColor: colors.accent, backgroundColor: light.bg, fontFamily };
}

/**
 * An empty category drops out of the sentence: title 'Rice' reads 'Rice, from our Food range.'
 * with category 'Food' and 'Rice, from our range.' without one. The search texts are cut at 60 and
 * 160 characters, even in the middle of a word, so a title of 58 characters leaves no room for the
 * store name.
 */
export function describeProduct({ title, category, storeName }: Record<'title' | 'category' | 'storeName', string>) {
  if (readersLanguage() === 'sw') {
    const range = category ? `bidhaa zetu za ${category}` : 'bidhaa zetu';
    return {
      shortDescription: `${title}, kati ya ${range}.`,
      fullDescription: `${title} ni moja ya ${range} kwenye ${storeName}. Agiza mtandaoni na uchague njia ya kuletewa inayokufaa.`,
      seoTitle: `${title} | ${storeName}`.slice(0, 60),
      seoDescription: `Nunua ${title} mtandaoni kutoka ${storeName}, tunakuletea popote Tanzania.`.slice(0, 160),
    };
  }
  const range = category ? `our ${category} range` : 'our range';
  return {
    shortDescription: `${title}, from ${range}.`,
    fullDescription: `${title} is part of ${range} at ${storeName}. Order it online and choose the delivery that suits you.`,
    seoTitle: `${title} | ${storeName}`.slice(0, 60),
    seoDescription: `Buy ${title} online from ${storeName}, with delivery in Tanzania.`.slice(0, 160),
  };
}

/**
 * The patterns have no ignore-case flag, so they expect page types in lower case, such as
 * 'about-us'. The first match wins here too: 'shipping-returns' gets the shipping text.
 */
const PAGES: [words: RegExp, title: Words, text: Words][] = [
  [
    /about/u,
    ['About Us', 'Kutuhusu'],
    [
      'We are a Tanzanian business that sells goods we trust, at fair prices.',
      'Sisi ni biashara ya Kitanzania inayouza bidhaa tunazoziamini, kwa bei nafuu.',
    ],
  ],
  [
    /contact/u,
    ['Contact Us', 'Wasiliana Nasi'],
    ['Call or write to us. We answer on every working day.', 'Tupigie au tuandikie. Tunajibu kila siku ya kazi.'],
  ],
  [
    /faq/u,
    ['Frequently Asked Questions', 'Maswali Yanayoulizwa Mara kwa Mara'],
    [
      'To order, enter the quantities and your phone number. We call to confirm.',
      'Ili kuagiza, weka idadi na namba yako ya simu. Tutakupigia kuthibitisha.',
    ],
  ],
  [
    /shipping/u,
    ['Shipping', 'Usafirishaji'],
    [
      'The price and the time of delivery depend on your area, and are shown when you order.',
      'Bei na muda wa kuletewa hutegemea eneo lako, na huonyeshwa unapoagiza.',
    ],
  ],
  [
    /return/u,
    ['Returns', 'Kurudisha Bidhaa'],
    [
      'Keep your invoice, and tell us at once if anything arrives damaged or wrong.',
      'Tunza ankara yako, na utuambie mara moja kitu kikifika kimeharibika au si sahihi.',
    ],
  ],
  [
    /privacy/u,
    ['Privacy Policy', 'Sera ya Faragha'],
    [
      'We use your name and phone number only to fulfil your order.',
      'Tunatumia jina na namba yako ya simu kutimiza oda yako tu.',
    ],
  ],
  [
    /terms/u,
    ['Terms and Conditions', 'Vigezo na Masharti'],
    [
      'Prices are in Tanzanian shillings. An order stands once we have confirmed it.',
      'Bei ni kwa shilingi za Tanzania. Oda inakuwa halali tukishaithibitisha.',
    ],
  ],
];

const OTHER_PAGE: Words = [
  'Tell your customers what they should know here.',
  'Waeleze wateja wanachopaswa kujua hapa.',
];

/**
 * An empty title counts as none, so the usual title of the page is used, or the page type in words
 * when no row fits.
 */
export function writePage(asked: { pageType: string; title?: string | undefined; storeName: string }) {
  const [, usualTitle, text = OTHER_PAGE] = PAGES.find(([words]) => words.test(asked.pageType)) ?? [];
  const title = asked.title || (usualTitle && say(usualTitle)) || inWords(asked.pageType);
  // The html tag escapes the values put into it, so a store name with an ampersand or angle
  // bracket shows as text. The returned title is the plain string.
  const content = html`<h1>${title}</h1>
    <p>${say([`Welcome to ${asked.storeName}.`, `Karibu ${asked.storeName}.`])}</p>
    <p>${say(text)}</p>`;
  // The html tag may be typed as a promise, so the check is needed before the result can be read
  // as a string.
  return { title, content: content instanceof Promise ? '' : content.toString() };
}
