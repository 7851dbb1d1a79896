import type { html } from 'hono/html';
import type { DocTemplate } from '#contract/attorneys/shop/shop.ts';
import { sitePath, type Website } from '#contract/attorneys/website/site.ts';
import { fieldsOf } from '#contract/fields.ts';

export type Markup = ReturnType<typeof html>;

/** One look at a firm's site. */
export interface Visit {
  slug: string;
  tenantId: string;
  website: Website;
  catalogue: DocTemplate[];
  isSwahili: boolean;
  /** What every link within the site carries on: the language, and a preview's token and values. */
  query: Record<string, string>;
}

export const say = ({ isSwahili }: Visit, english: string, swahili: string) => (isSwahili ? swahili : english);

/** A record's text in the visitor's language, else in the one that it was written in. */
export function textOf({ isSwahili }: Visit, record: object | undefined, ...keys: string[]): string {
  const texts: Record<string, unknown> = fieldsOf(record);
  const found = keys.map((key) => (isSwahili && texts[`${key}Sw`]) || texts[key] || texts[`${key}Sw`]).find(Boolean);
  return typeof found === 'string' ? found : '';
}

export function pageLink({ slug, query }: Visit, path = ''): string {
  const search = new URLSearchParams(query).toString();
  return `${sitePath(slug)}${path}${search && `?${search}`}`;
}

export function shopLink(visit: Visit, doc?: string): string {
  const query = { tenantId: visit.tenantId, lang: say(visit, 'en', 'sw'), ...(doc && { doc }) };
  return `/attorneys/public/?${new URLSearchParams(query)}`;
}

/** A path such as `/contact` names a page of the site. Any other scheme than these leads home. */
export function safeLink(visit: Visit, address: string): string {
  if (/^(?:https?:\/\/|mailto:|tel:)/iu.test(address)) return address;
  return pageLink(visit, /^\/[\w/-]*$/u.test(address) ? address.slice(1) : '');
}

export const safePicture = (address = '') => (/^(?:https:\/\/|\/api\/media\/)/iu.test(address) ? address : '');
