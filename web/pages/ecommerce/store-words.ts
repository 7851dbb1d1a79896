/*
 * Holds the wording shared by the store screens, in English and Swahili, plus small helpers that
 * build failure messages, notes and badge looks from it. Wordings are kept as functions, so lang
 * runs at each call and not once when the module loads.
 */
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

export const STORE_WORDS = {
  products: () => lang('Products', 'Bidhaa'),
  orders: () => lang('Orders', 'Oda'),
  sales: () => lang('Sales', 'Mauzo'),
  reviews: () => lang('Reviews', 'Maoni'),
  setup: () => lang('Store Setup', 'Usanidi wa Duka'),
  categories: () => lang('Categories', 'Makundi'),
  customers: () => lang('Customers', 'Wateja'),
  coupons: () => lang('Coupons', 'Kuponi'),
  shipping: () => lang('Shipping', 'Usafirishaji'),
  appearance: () => lang('Appearance', 'Mwonekano'),
  pages: () => lang('Pages', 'Kurasa'),
  active: () => lang('Active', 'Hai'),
  slug: () => lang('Web address', 'Anwani ya mtandao'),
  seoTitle: () => lang('SEO title', 'Kichwa cha SEO'),
  seoDescription: () => lang('SEO description', 'Maelezo ya SEO'),
  thinking: () => lang('⏳ AI Thinking...', '⏳ AI Inafikiri...'),
  error: () => lang('Error', 'Hitilafu'),
};

/**
 * Opens a failure message. The trailing space belongs to the text, since the reason is meant to
 * follow it.
 */
export const failed = () => ({ opening: lang('Failed: ', 'Imeshindwa: ') });

export const failedToSave = () => ({
  opening: lang('Failed to save: ', 'Imeshindwa kuhifadhi: '),
  fallback: STORE_WORDS.error(),
});

/** The local server's answers say that no real model wrote them. */
export const withNote = (text: string, { sandboxNote }: { sandboxNote?: string }) =>
  sandboxNote ? `${text} (${sandboxNote})` : text;

/**
 * The label and the tone are chosen together, so a draft can't end up with the success tone.
 */
export function publicationLook(isPublished: boolean): BadgeLook {
  return isPublished
    ? { label: lang('Published', 'Imechapishwa'), tone: 'success' }
    : { label: lang('Draft', 'Rasimu'), tone: 'warning' };
}
