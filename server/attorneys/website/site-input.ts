/*
 * Describes with valibot what a firm may send when it saves its site or uploads a picture. The
 * shapes nest: siteInput holds a website, which holds pages, which hold sections. Steps in a pipe
 * run in order, so each pattern sees the text already changed by the steps before it.
 */
import * as v from 'valibot';
import { LIST_KEYS, PAGE_TEXTS, WEBSITE_TEXTS } from '#contract/attorneys/website/site.ts';
import { inBoth } from '#contract/both-languages.ts';
import { optionalText, requiredName, shortText } from '#contract/field-shapes.ts';

const text = v.pipe(v.string(), v.maxLength(200_000));
const flag = v.optional(v.boolean());
const textRows = v.pipe(v.array(v.record(v.string(), text)), v.maxLength(200));

/**
 * Fields beyond slides are kept whatever their name, provided that they hold a text or rows of
 * texts; a number or a nested object is refused.
 */
const section = v.object({
  type: shortText,
  enabled: v.boolean(),
  fields: v.optional(v.objectWithRest({ slides: v.optional(textRows) }, v.optional(v.union([text, textRows])))),
});

/**
 * valibot's object leaves out keys that are not named here, so a new page property must be added
 * to this shape or it is lost on saving.
 */
const page = v.object({
  ...v.entriesFromList(PAGE_TEXTS, v.optional(text)),
  showInNav: flag,
  showInFooter: flag,
  isPublished: flag,
  sections: v.optional(v.pipe(v.array(section), v.maxLength(60))),
});

const website = v.object({
  ...v.entriesFromList(WEBSITE_TEXTS, text),
  ...v.entriesFromList(LIST_KEYS, textRows),
  socialLinks: v.array(v.object({ platform: shortText, url: text })),
  pages: v.pipe(v.array(page), v.maxLength(100)),
});

/**
 * A slug is empty or has 1 to 63 characters with a letter or digit at both ends: 'my-firm' passes,
 * '-firm' does not. An empty one leaves the choice to storeSite. A domain loses its scheme and one
 * closing slash before the test, needs at least one dot, and may also be empty.
 */
export const siteInput = v.object({
  slug: v.pipe(
    shortText,
    v.toLowerCase(),
    v.regex(
      /^(?:[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?)?$/u,
      inBoth([
        'A site name holds only letters, digits and hyphens.',
        'Jina la tovuti lina herufi, tarakimu na vistari pekee.',
      ]),
    ),
  ),
  status: v.pipe(v.string(), v.picklist(['draft', 'live'])),
  customDomain: v.pipe(
    shortText,
    v.transform((domain) =>
      domain
        .toLowerCase()
        .replace(/^https?:\/\//u, '')
        .replace(/\/$/u, ''),
    ),
    v.regex(
      /^(?:[a-z\d-]+(?:\.[a-z\d-]+)+)?$/u,
      inBoth(['Enter a domain such as example.co.tz.', 'Weka kikoa kama example.co.tz.']),
    ),
  ),
  branding: v.object({ title: optionalText, tagline: optionalText, primaryColor: optionalText, logoUrl: optionalText }),
  website: v.optional(website),
});

export const pictureInput = v.object({ filename: requiredName(), dataBase64: v.string() });
