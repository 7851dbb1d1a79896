/*
 * Derives the blanks of a WhatsApp template and turns what is typed into them into a preview, a
 * problem message or request components. `blanksOf` is the one source of the blanks and their
 * order, and the values are looked up through `blankKey`, so a value stored under another key
 * counts as empty. `messageProblem` is meant to come before sending, because `filledComponents`
 * passes empty values on without complaint.
 */
import type { FilledComponent } from '#contract/social-media/whatsapp-requests.ts';
import {
  fillPlaceholders,
  needsMedia,
  placeholderNumbers,
  splitAtPlaceholders,
  type TemplateShape,
} from '#contract/social-media/whatsapp-template.ts';
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { HeaderMedia } from '../header-media.tsx';

export interface Blank {
  kind: 'header' | 'body' | 'url' | 'code';
  /** A placeholder's number, or a button's position. */
  number: number;
  label: string;
}

/** What is typed into each blank, by `blankKey`. */
export type BlankValues = Record<string, string>;

export interface MessageDraft {
  audience: 'one' | 'groups';
  mode: 'text' | 'template';
  text: string;
  template: TemplateShape | null;
  media: HeaderMedia | null;
  blanks: BlankValues;
}

/**
 * The kind belongs in the key because numbers repeat across kinds: the first blanks of header and
 * body are `header-1` and `body-1`, and the first button's link is `url-0`.
 */
export const blankKey = ({ kind, number }: Pick<Blank, 'kind' | 'number'>) => `${kind}-${number}`;

/**
 * A function, so that the labels are looked up again at each call. `waFilledPreview` uses them
 * too, in lower case, so they must also read well inside a sentence.
 */
export const mergeChoices = () => [
  { value: '', label: lang('Same for everyone', 'Sawa kwa wote') },
  { value: '{first_name}', label: lang('Their name', 'Jina lake') },
  { value: '{company_name}', label: lang('Their company', 'Kampuni yake') },
  { value: '{phone}', label: lang('Their phone', 'Simu yake') },
];

/**
 * The token must be the whole value: `{first_name}` passes, but "Dear {first_name}" and `{Phone}`
 * don't.
 */
export const isMergeToken = (value: string) => /^\{[a-z_]+\}$/.test(value);

/** The last three words before the placeholder: "your code is {{1}}" gives "Your code is". */
export function waBlankLabel(text: string, number: number): string {
  const pieces = splitAtPlaceholders(text);
  // The pieces hold placeholders as numbers and text as strings, so `indexOf` finds the first use
  // of this number. When nothing stands before it the index is -1, which gives undefined and then
  // an empty text.
  const before = String(pieces[pieces.indexOf(number) - 1] ?? '');
  // Takes up to 40 characters back from the placeholder, stopping at a line break or a brace.
  const nearest = /[^\n{}]{0,40}$/.exec(before)?.[0] ?? '';
  // Punctuation at both ends goes before the split. "Hello, your code is: " becomes "Hello, your
  // code is", whose last three words are "your code is".
  const words = nearest
    .replaceAll(/^[\s,.;:!?-]+|[\s,.;:!?-]+$/g, '')
    .split(/\s+/)
    .slice(-3)
    .join(' ');
  return capitalise(words) || lang(`Blank ${number}`, `Nafasi ${number}`);
}

/**
 * The order is header, body, buttons, and within a text that of its placeholder numbers. Values
 * are later sent by position, so changing this order would put them in the wrong places.
 */
export function blanksOf({ headerText, bodyText, buttons }: TemplateShape): Blank[] {
  const inText = (kind: Blank['kind'], text: string) =>
    placeholderNumbers(text).map((number) => ({ kind, number, label: waBlankLabel(text, number) }));
  // `number` is the position among all the buttons, including those without a blank, since the
  // request must name the button by it.
  const inButtons = buttons.flatMap(({ type = '', text, url }, number): Blank[] => {
    if (type.toUpperCase() === 'COPY_CODE') return [{ kind: 'code', number, label: lang('Code', 'Msimbo') }];
    // A link gives one blank at most, however many placeholders its address has.
    return placeholderNumbers(url).length > 0 ? [{ kind: 'url', number, label: text || lang('Link', 'Kiungo') }] : [];
  });
  return [...inText('header', headerText), ...inText('body', bodyText), ...inButtons];
}

/**
 * Spaces alone count as empty, so they don't get past `messageProblem`.
 */
const valueOf = (blank: Blank, values: BlankValues) => values[blankKey(blank)]?.trim() ?? '';
const isButton = ({ kind }: Blank) => kind === 'url' || kind === 'code';

/**
 * A gap in the numbers leaves no gap here: body blanks 1 and 3 give a list of two values.
 */
export function valuesOfKind(template: TemplateShape, values: BlankValues, kind: Blank['kind']): string[] {
  return blanksOf(template)
    .filter((blank) => blank.kind === kind)
    .map((blank) => valueOf(blank, values));
}

export function waFilledPreview(template: TemplateShape, values: BlankValues): string {
  // Shows a merge token as its label, so `{company_name}` reads "their company", and other text as
  // typed. Empty values must be turned into "____" before this, or they would match the choice
  // whose value is empty and read "same for everyone".
  const inWords = (value: string) =>
    mergeChoices()
      .find((choice) => choice.value === value)
      ?.label.toLowerCase() ?? value;
  return fillPlaceholders(
    template.bodyText,
    valuesOfKind(template, values, 'body').map((value) => (value ? inWords(value) : '____')),
  );
}

/** Why the message cannot go yet; empty when it can. */
export function messageProblem({ audience, mode, text, template, media, blanks }: MessageDraft): string {
  // The checks run in order and the first problem found is the one shown. Text for groups is
  // refused before its content is looked at, and what follows the template check can rely on there
  // being one.
  if (mode === 'text' && audience === 'groups')
    return lang('Groups need an approved template', 'Makundi yanahitaji kiolezo kilichoidhinishwa');
  if (mode === 'text') return text.trim() ? '' : lang('Type a message', 'Andika ujumbe');
  if (!template) return lang('Choose a template', 'Chagua kiolezo');
  if (needsMedia(template.headerFormat) && !media)
    return lang(
      `Attach the ${template.headerFormat.toLowerCase()} this template needs`,
      'Ambatisha faili ambalo kiolezo hiki kinahitaji',
    );
  const all = blanksOf(template);
  if (all.some((blank) => !valueOf(blank, blanks)))
    return lang('Fill in every template field', 'Jaza kila nafasi ya kiolezo');
  // A campaign carries values for the header and body only, so a button's value would be lost.
  // This comes last, when the template is otherwise complete.
  if (audience === 'groups' && all.some(isButton))
    return lang(
      'This template has a link or code. Send it to one number.',
      'Kiolezo hiki kina kiungo au msimbo. Kitume kwa namba moja.',
    );
  return '';
}

/** The values as WhatsApp takes them for one message: header, body, then buttons. */
export function filledComponents(
  template: TemplateShape,
  values: BlankValues,
  media: HeaderMedia | null,
): FilledComponent[] {
  const texts = (kind: Blank['kind']) => valuesOfKind(template, values, kind).map((text) => ({ type: 'text', text }));
  // The kind serves both as the type and as the name of the field that holds the link: `IMAGE`
  // gives `{ type: 'image', image: { link } }`.
  const mediaKind = template.headerFormat.toLowerCase();
  const buttons = blanksOf(template)
    .filter(isButton)
    .map((blank): FilledComponent => {
      const value = valueOf(blank, values);
      const [sub_type, parameter] =
        blank.kind === 'url'
          ? ['url', { type: 'text', text: value }]
          : ['copy_code', { type: 'coupon_code', coupon_code: value }];
      // `index` tells which button the value is for. With a plain button first and a link second,
      // the link's is 1 although it is the only one listed.
      return { type: 'button', sub_type, index: blank.number, parameters: [parameter] };
    });
  // Media takes the header's place whenever there is any, and header texts are used only without
  // it.
  const components: FilledComponent[] = [
    { type: 'header', parameters: media ? [{ type: mediaKind, [mediaKind]: { link: media.url } }] : texts('header') },
    { type: 'body', parameters: texts('body') },
    ...buttons,
  ];
  // A part without blanks or media has nothing to fill in, so it is left out and not sent with an
  // empty list.
  return components.filter(({ parameters }) => parameters.length > 0);
}
