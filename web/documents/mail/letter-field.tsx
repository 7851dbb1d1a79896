import { sanitizeArticleHtml } from '#core/outside-text/sanitise-article.ts';
import type { Binding } from '#ui/form/field.ts';
import { RichTextField, type RichTextProps } from '#ui/form/rich-text/rich-text-field.tsx';
import { richTextTools } from '#ui/form/rich-text/rich-text-tools.ts';

export function sanitiseLetter(html: string): string {
  return sanitizeArticleHtml(html, ['data-vdm-sign']);
}

/** Puts a new sign-off in place of the letter's own, or at its end when the member deleted that. */
export function replaceSignOff(letterHtml: string, signOffHtml: string): string {
  const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html').body;
  const letter = parse(letterHtml);
  const closing = [...parse(signOffHtml).childNodes];
  const current = letter.querySelector('[data-vdm-sign]');
  if (current) current.replaceWith(...closing);
  else letter.append(...closing);
  // oxlint-disable-next-line no-restricted-properties -- read only, and sanitised at once
  return sanitiseLetter(letter.innerHTML);
}

export function LetterField(props: RichTextProps & Binding<string>) {
  return (
    <RichTextField
      sanitise={sanitiseLetter}
      tools={richTextTools('underline', 'bullets', 'numbers', 'link')}
      {...props}
    />
  );
}
