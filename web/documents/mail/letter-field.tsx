import { Link, List, ListOrdered, Underline } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { sanitizeArticleHtml } from '#core/sanitise-article.ts';
import type { Binding } from '#ui/form/field.ts';
import { RichTextField, type RichTextProps, type RichTextTool } from '#ui/form/rich-text-field.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';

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

async function askForLink(): Promise<string | null> {
  const address = (
    await vxPrompt(lang('Link address (https://…)', 'Anwani ya kiungo (https://…)'), 'https://')
  )?.trim();
  return address && /^(?:https?|mailto):/i.test(address) ? address : null;
}

export function LetterField(props: RichTextProps & Binding<string>) {
  const tools: RichTextTool[] = [
    { icon: Underline, label: lang('Underline', 'Pigia mstari'), command: 'underline' },
    { icon: List, label: lang('Bulleted list', 'Orodha ya vitone'), command: 'insertUnorderedList' },
    { icon: ListOrdered, label: lang('Numbered list', 'Orodha ya namba'), command: 'insertOrderedList' },
    { icon: Link, label: lang('Link', 'Kiungo'), command: 'createLink', argument: askForLink },
  ];
  return <RichTextField sanitise={sanitiseLetter} tools={tools} {...props} />;
}
