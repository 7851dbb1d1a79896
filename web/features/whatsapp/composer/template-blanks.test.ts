/*
 * Checks the labels, the problem messages, the preview and the request components that are derived
 * from a template's blanks. The cases share one body and one set of values, and each changes only
 * what it is about.
 */
import { expect, test } from 'vitest';
import { describeTemplate, type TemplateComponent } from '#contract/social-media/whatsapp-template.ts';
import {
  filledComponents,
  type MessageDraft,
  messageProblem,
  waBlankLabel,
  waFilledPreview,
} from './template-blanks.ts';

/**
 * The body uses number 1 twice, writes 3 with spaces and skips 2, so each template made here has
 * two body blanks: 1 and 3.
 */
const templateOf = (...more: TemplateComponent[]) =>
  describeTemplate({
    name: 'offer',
    status: 'approved',
    components: [{ type: 'body', text: 'Hi {{1}}, {{ 3 }} for {{1}}' }, ...more],
  });
const LINK = { type: 'BUTTONS', buttons: [{ type: 'URL', text: 'Track', url: 'https://x.test/{{1}}' }] };
/**
 * The link's value is under `url-0` because a button's blank is counted by the button's position,
 * not by the 1 in its address.
 */
const blanks = { 'body-1': '{company_name}', 'body-3': 'cement', 'url-0': '88' };

// In the last case only ", " stands between the two placeholders. Nothing is left of it once the
// punctuation is gone, so the number has to serve as the label.
test.each([
  ['Hello, your code is: {{1}}', 1, 'Your code is'],
  ['{{1}} is ready', 1, 'Blank 1'],
  ['Dear {{1}}, {{2}}', 2, 'Blank 2'],
])('in "%s" blank %i is called "%s"', (text, number, label) => {
  expect(waBlankLabel(text, number)).toBe(label);
});

// The changes are laid over a draft for groups that has no problem. In the link case all blanks
// are filled, so it gets past that check and reaches the one on buttons.
test.each<[Partial<MessageDraft>, string]>([
  [{}, ''],
  [{ mode: 'text' }, 'Groups need an approved template'],
  [{ template: templateOf({ type: 'HEADER', format: 'image' }) }, 'Attach the image this template needs'],
  [{ template: templateOf({ type: 'HEADER', format: 'LOCATION' }) }, ''],
  [{ blanks: { 'body-1': ' ' } }, 'Fill in every template field'],
  [{ template: templateOf(LINK) }, 'This template has a link or code. Send it to one number.'],
])('the message check, case %#', (changes, problem) => {
  expect(
    messageProblem({
      audience: 'groups',
      mode: 'template',
      text: '',
      template: templateOf(),
      media: null,
      blanks,
      ...changes,
    }),
  ).toBe(problem);
});

test('a number used twice takes one value, and a gap in the numbers takes none', () => {
  expect(waFilledPreview(templateOf(), { 'body-1': '{company_name}' })).toBe(
    'Hi their company, ____ for their company',
  );
  // Two body parameters, not three: one for each different number. There is no header entry, as a
  // component without parameters is left out.
  expect(
    filledComponents(templateOf(LINK), blanks, null).map(({ type, parameters }) => [type, parameters.length]),
  ).toEqual([
    ['body', 2],
    ['button', 1],
  ]);
});
